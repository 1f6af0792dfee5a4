// Where the story stands: the scenario file and the position in it, the title under which a save would appear, the font
// of the scenario's text, and the calls that scenarios return through.
#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "app/Md5.h"
#include "base/Result.h"
#include "files/File.h"

/// A scenario call that will be returned from.
struct SSceneRecord {
    std::u16string scenarioName;      ///< Of the caller.
    std::u16string label;             ///< Where it goes on.
    std::uint32_t value = 0;          ///< The caller's line in the source; 0, as compiled scripts don't tell it.
    std::uint8_t withParameters = 0;  ///< 1 when the call has parameters, which its return removes.
    bool operator==(const SSceneRecord&) const = default;
};

class CLocalSceneParam {
public:
    using FileDigest = Md5Digest;
    static constexpr std::size_t TitleLength = 36;
    static constexpr std::size_t NameLength = 128;
    static constexpr std::size_t TitleStackSize = 10;
    static constexpr std::uint32_t NoWindow = 0xFFFFFFFF;

    /// The start of a story: scenario "main", its default font, no calls.
    void Reset();
    HRESULT CopyFrom(const CLocalSceneParam& other) {
        *this = other;
        return S_OK;
    }
    bool operator==(const CLocalSceneParam&) const = default;

    /// At most 36 characters are kept; saves keep the first 18.
    void SetSaveTitle(std::u16string_view title);
    const std::u16string& GetSaveTitle() const { return m_block.title; }
    // Names of up to 128 characters; a longer one is cut and gives E_INSUFFICIENT_BUFFER. Saves keep the first 64.
    HRESULT SetScenarioName(std::u16string_view name);
    const std::u16string& GetScenarioName() const { return m_block.scenarioName; }
    HRESULT SetLabelName(std::u16string_view name);
    const std::u16string& GetLabelName() const { return m_block.labelName; }

    /// The current command's offset in the scenario, and its line in the source (see SSceneRecord).
    void SetCursor(std::uint32_t offset) { m_block.cursor = offset; }
    std::uint32_t GetCursor() const { return m_block.cursor; }
    void SetCursor2(std::uint32_t line) { m_block.cursor2 = line; }
    std::uint32_t GetCursor2() const { return m_block.cursor2; }
    /// Of the scenario file, to notice that it has changed since the save.
    void SetFileDigest(const FileDigest& digest) { m_block.digest = digest; }
    const FileDigest& GetFileDigest() const { return m_block.digest; }
    /// A number that the scenario sets; only kept and saved.
    void SetSceneValue(std::uint32_t value) { m_block.sceneValue = value; }
    std::uint32_t GetSceneValue() const { return m_block.sceneValue; }

    /// Percent, 10 to 1000.
    HRESULT SetFontScale(std::uint32_t percent);
    std::uint32_t GetFontScale() const { return m_block.fontScale; }
    void SetFontColor(std::uint32_t color) { m_block.fontColor = color; }
    std::uint32_t GetFontColor() const { return m_block.fontColor; }
    void SetFontSubColor(std::uint32_t color) { m_block.fontSubColor = color; }
    std::uint32_t GetFontSubColor() const { return m_block.fontSubColor; }
    void SetFontSubColor2(std::uint32_t value) { m_block.fontSubColor2 = value; }

    /// The message window that text goes to. There is only window 0; NoWindow can come from an old save.
    HRESULT SetCurrentWindow(std::uint32_t index);
    std::uint32_t GetCurrentWindow() const { return m_block.currentWindow; }
    /// How the scenario aligns the large figures; only kept and saved.
    void SetTextFlags(std::uint32_t flags) { m_block.textFlags = flags & TextFlagsMask; }
    std::uint32_t GetTextFlags() const { return m_block.textFlags; }

    // A scene that sets a title of its own puts the old one aside.
    HRESULT PushTitle();
    HRESULT PopTitle();
    void ClearTitleStack() { m_block.titles.clear(); }

    void PushScene(const SSceneRecord& scene);
    HRESULT PopScene(SSceneRecord& scene);  ///< The latest call; E_NO_MORE_ITEMS without one.
    void ForgetOldestScene() { m_scenes.pop_front(); }
    std::size_t GetSceneCount() const { return m_scenes.size(); }
    const std::deque<SSceneRecord>& GetScenes() const { return m_scenes; }

    HRESULT WriteChunk(File& file) const;
    HRESULT ReadChunk(File& file);

private:
    static constexpr std::uint32_t TextFlagsMask = 0xF;

    struct Block {
        std::u16string title;
        std::u16string scenarioName;
        std::uint32_t cursor = 0;
        std::uint32_t cursor2 = 0;
        FileDigest digest{};
        std::u16string labelName;
        std::uint32_t spareA = 0;  ///< The spare values are only kept and saved.
        std::uint32_t sceneValue = 0;
        std::uint32_t spareC = 0;
        std::uint32_t spareD = 0;
        std::uint32_t fontScale = 0;
        std::uint32_t fontColor = 0;
        std::uint32_t fontSubColor = 0;
        std::uint32_t fontSubColor2 = 0;
        std::uint32_t spareI = 0;
        std::uint32_t currentWindow = 0;
        std::uint32_t textFlags = 0;
        std::vector<std::u16string> titles;
        bool operator==(const Block&) const = default;
    };

    /// The values that stand in a row in the file.
    static constexpr std::array BlockValues{&Block::spareA,        &Block::sceneValue,    &Block::spareC,
                                            &Block::spareD,        &Block::fontScale,     &Block::fontColor,
                                            &Block::fontSubColor,  &Block::fontSubColor2, &Block::spareI,
                                            &Block::currentWindow, &Block::textFlags};

    HRESULT WriteParameters(File& file) const;
    HRESULT ReadParameters(File& file);
    HRESULT WriteScenes(File& file) const;
    HRESULT ReadScenes(File& file);

    Block m_block;
    std::deque<SSceneRecord> m_scenes;
};
