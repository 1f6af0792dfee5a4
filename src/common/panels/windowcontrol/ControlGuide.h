// The strip of key hints that menus show: the keys of an action, and behind them what it does, as a small picture.
//
//     TheControlGuide.SetPosition({790, 590});
//     TheControlGuide.SetAlign(ControlGuideAlign::End);
//     TheControlGuide.SetEntries({{GuideSelect, GuideDecide, GuideCancel}});
//     ... and in each frame, inside a scene:
//     TheControlGuide.Draw();
//
// All screens share the one guide: whoever opens or comes back sets it up anew.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "app/InputPlus.h"
#include "directgraphics/GsSprite.h"
#include "directgraphics/Texture.h"
#include "windowcontrol/ControlGuideIcon.h"

struct SControlGuideEntry {
    std::uint64_t actions = 0;  ///< Bits of namespace Button; the keys of the first four are shown.
    POINT at;                   ///< The caption's corner, from the end of the keys and the line below them.
    std::int32_t advance = 0;   ///< From the end of the keys to the end of the entry.
    POINT source;               ///< Of the caption: in the image, or without one from CUserControlGuide::Captions.
    SIZE size;
    const CSTexture* image = nullptr;  ///< Holds a caption of the screen's own, which is copied. Null for the guide's.
};

// The guide's own captions stand in columns of five, below the room for those that screens bring.
inline constexpr SControlGuideEntry GuideWords(std::uint64_t actions, std::int32_t number) {
    return {.actions = actions,
            .at = {3, -13},
            .advance = 31,
            .source = {32 * (number / 5), 96 + 16 * (number % 5)},
            .size = {28, 14}};
}
inline constexpr SControlGuideEntry GuideDecide = GuideWords(Button::Confirm, 0);
inline constexpr SControlGuideEntry GuideCancel = GuideWords(Button::Cancel, 1);
inline constexpr SControlGuideEntry GuideSelect = GuideWords(Button::Up | Button::Down, 2);
inline constexpr SControlGuideEntry GuideTurnPage = GuideWords(Button::PreviousPage | Button::NextPage, 3);
inline constexpr SControlGuideEntry GuideDetails = GuideWords(Button::Menu, 4);
inline constexpr SControlGuideEntry GuideZoom = GuideWords(Button::Menu, 5);
inline constexpr SControlGuideEntry GuideTurnMember = GuideWords(Button::PreviousPage | Button::NextPage, 6);
inline constexpr SControlGuideEntry GuideByOne = GuideWords(Button::Up | Button::Down, 7);
inline constexpr SControlGuideEntry GuideByTen = GuideWords(Button::PreviousPage | Button::NextPage, 8);

/// Which point of the strip lies on its position.
enum class ControlGuideAlign : std::uint8_t { Start, End, Centre };

class CUserControlGuide {
public:
    static constexpr std::size_t MaxEntries = 6;
    static constexpr std::size_t MaxIcons = 4;  ///< Of one entry.
    static constexpr POINT Captions{248, 334};  ///< Where they begin in the guide's picture.

    /// On the main thread.
    HRESULT Load();
    void Release();

    void SetPosition(POINT position) { Change(m_position, position); }  ///< Of the line below the keys.
    void SetAlpha(std::uint32_t alpha);                                 ///< Above 255 counts as 255.
    void SetAlign(ControlGuideAlign align) { Change(m_align, align); }

    void ClearEntries();
    /// E_NO_MORE_ITEMS for a seventh entry; E_PENDING before Load.
    HRESULT AddEntry(const SControlGuideEntry& entry);
    /// In place of all others. The image, if any, holds the captions of all of them.
    HRESULT SetEntries(std::span<const SControlGuideEntry> entries, const CSTexture* image = nullptr);

    /// Inside a scene.
    HRESULT Draw(const std::optional<RECT>& clip = std::nullopt);
    /// For screens that draw icons themselves; null before Load.
    const CVTexture* GetTexture() const { return m_texture.get(); }

private:
    template <typename Value>
    void Change(Value& value, Value changed) {
        m_isDirty = m_isDirty || !(value == changed);
        value = changed;
    }
    HRESULT CopyCaption(SControlGuideEntry& entry);
    void Build();
    void AddQuad(POINT at, POINT source, SIZE size);

    CGsSprite m_sprite;
    POINT m_position;
    std::uint16_t m_alpha = 255;
    ControlGuideAlign m_align = ControlGuideAlign::Start;
    std::vector<SControlGuideEntry> m_entries;
    std::int32_t m_captionHeight = 0;  ///< Of all that were copied from the images of screens.
    bool m_isForPad = false;
    bool m_isDirty = false;
    CSTexture m_image;
    std::unique_ptr<CVTexture> m_texture;
};

extern CUserControlGuide TheControlGuide;
