// The words of a line in a scene's source.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "VGSColor.h"

/// Reads from the front. What is not as expected throws std::runtime_error.
class SceneWords {
public:
    explicit SceneWords(const std::string& line);

    bool AtEnd() const { return m_at == m_words.size(); }
    std::string Next();
    std::u16string Name();
    /// Goes past the word if it comes next.
    bool Take(std::string_view word);
    bool IsNumber() const;
    float Number();
    std::uint8_t Byte();
    D3DVECTOR Vector();
    SVGSColor Color();  ///< Alpha may be missing.

    [[noreturn]] static void Refuse(const std::string& word);

private:
    std::vector<std::string> m_words;
    std::size_t m_at = 0;
};

/// A word that switches flags on and off.
struct SceneSwitch {
    std::string_view word;
    std::uint32_t on = 0, off = 0;
};

/// False for a word that isn't among them.
bool ApplySceneSwitch(std::span<const SceneSwitch> switches, const std::string& word, std::uint32_t& flags);
