// The page that a message window shows, with all that it takes to show it again: text, ruby, fonts, voices, skin, place
// and size. The game state keeps that of the adventure's window; a battle has one of its own.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Geometry.h"
#include "base/Result.h"
#include "files/File.h"
#include "savecontrol/SavePart.h"
#include "textcontrol/TextCharDefColor.h"
#include "textcontrol/TextFont.h"
#include "textcontrol/TextHyperlink.h"
#include "textcontrol/TextIndent.h"
#include "textcontrol/TextRuby.h"
#include "user/TevBinaryTextScript.h"

/// Where the next text joins the page.
struct STextCursor {
    std::uint16_t line = 0;    ///< The page's last record.
    std::uint16_t column = 0;  ///< Characters that it shows.
    std::uint32_t offset = 0;  ///< Its bytes.
    bool operator==(const STextCursor&) const = default;
};

class CAdvTextInfoPack {
public:
    static constexpr std::size_t MaxVoices = 7;
    static constexpr std::size_t MaxScenarioName = 128;
    static constexpr std::size_t MaxSkinName = 64;
    static constexpr std::size_t MaxRecordLength = 1024;
    static constexpr std::int32_t FromSkin = -1;

    /// Empties the page. What scripts have set for the window stays: skin, place, size and feed mode.
    void Clear();
    HRESULT CopyFrom(const CAdvTextInfoPack& other);
    bool operator==(const CAdvTextInfoPack&) const = default;

    /// The text up to now, and what belongs to it, will be saved.
    void Commit();
    void UpdateCursor();

    /// 0 is no voice; one that the page has already is not added again. E_FAIL for an eighth.
    HRESULT AddVoice(std::uint32_t voice);
    std::uint32_t GetVoice(std::size_t index) const { return index < m_voices.size() ? m_voices[index] : 0; }
    std::span<const std::uint32_t> GetVoices() const { return m_voices; }

    /// Under which number of which scenario the text counts as read. A name that is too long is cut and gives
    /// E_INSUFFICIENT_BUFFER.
    HRESULT SetTextRef(std::uint32_t textNumber, std::u16string_view scenarioName);
    std::uint32_t GetTextNumber() const { return m_textNumber; }
    const std::u16string& GetScenarioName() const { return m_scenarioName; }

    HRESULT SetSkinName(std::u16string_view name);  ///< At most 64 characters.
    const std::u16string& GetSkinName() const { return m_skinName; }

    /// Whether the text may be split into pages by itself.
    bool CanBreak() const { return IsAllowed(CanBreakBit); }
    bool CanShowName() const { return IsAllowed(CanShowNameBit); }

    bool isBeingRead = false;     ///< The page has text that the player has not finished reading. Not saved.
    bool startsWithName = false;  ///< The first record is the speaker's name.
    std::uint8_t feedMode = 0;
    std::int32_t textColorId = -1;  ///< For new text; -1: by its speaker.
    std::int32_t textFace = FromSkin;
    POINT windowPosition{0, 436};
    SIZE windowSize{FromSkin, FromSkin};
    std::int32_t facePicture = 0;
    std::int32_t charEffect = 0;
    STextCursor cursor;  ///< Not saved: UpdateCursor finds it again.

    CTbtsStream text{MaxRecordLength};
    CTextRubyInfoBuffer commandRuby;  ///< Added and removed by script commands.
    CTextRubyInfoBuffer lineRuby;     ///< Of the text itself.
    CTextHyperlinkInfoBuffer hyperlinks;
    CTextHyperlinkInfoBuffer spareHyperlinks;  ///< Nothing uses the spare ones; saves keep them.
    CTextFontInfoBuffer fonts;
    CTextFontInfoBuffer spareFonts;
    CTextIndentInfoBuffer indents;
    CTextCharDefColorInfoBuffer defaultColors;

    HRESULT Write(File& file) const;
    HRESULT Read(File& file);  ///< A failure leaves the pack as it was.

private:
    static constexpr std::uint32_t ModeMask = 0xF;
    static constexpr std::uint32_t LimitedMode = 2;
    static constexpr std::uint32_t CanBreakBit = 0x20;
    static constexpr std::uint32_t CanShowNameBit = 0x40;

    bool IsAllowed(std::uint32_t bit) const {
        const std::uint32_t mode = m_modeWord & ModeMask;
        return mode == 0 || (mode == LimitedMode && (m_modeWord & bit) != 0);
    }
    HRESULT ReadFields(const File& file);

    std::vector<std::uint32_t> m_voices;
    std::uint32_t m_textNumber = 0;
    std::u16string m_scenarioName;
    std::uint32_t m_modeWord = 0;  ///< What the page allows. 0 is everything; other values only come from saves.
    std::u16string m_skinName;
};

inline constexpr SavePartKey<CAdvTextInfoPack> TextInfoSavePart{SavePart::TextInfo};
/// At start-up.
void JoinTextInfoSavePart();
