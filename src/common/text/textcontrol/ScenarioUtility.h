// What scripts need from the message window's text state and from the sounds, and the text of a line in the history.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

class CAdvTextInfoPack;

/// At most 1024 bytes in code page 950. What is refused leaves the text as it was.
class CTevString {
public:
    static constexpr std::size_t MaxLength = 1024;

    bool Assign(std::string_view text);
    bool Copy(const CTevString& other);  ///< False for the text itself.
    void Clear() { m_text.clear(); }
    const std::string& Get() const { return m_text; }
    bool operator==(const CTevString&) const = default;

private:
    std::string m_text;
};

inline constexpr std::int32_t AllMessageWindows = -1;

/// The window is 0, the only one there is, or AllMessageWindows.
void ScenarioClearTextInfo(std::int32_t window);
/// Of the scene's current message window. Null, and a log line, when the scene names one that does not exist.
CAdvTextInfoPack* ScenarioGetCurrentTextInfo();
/// Before the staff roll.
void ScenarioDeleteAllSounds();
