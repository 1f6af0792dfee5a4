#include "SceneWords.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "text/Text.h"

namespace {

bool Parse(const std::string& word, float& value) {
    std::istringstream stream(word);
    return stream >> value && stream.peek() == std::istringstream::traits_type::eof();
}

}  // namespace

SceneWords::SceneWords(const std::string& line) {
    std::istringstream stream(line.substr(0, line.find('#')));
    for (std::string word; stream >> word;) {
        m_words.push_back(word);
    }
}

std::string SceneWords::Next() {
    if (AtEnd()) {
        throw std::runtime_error("the line ends too early");
    }
    return m_words[m_at++];
}

std::u16string SceneWords::Name() {
    return FromUtf8(Next());
}

bool SceneWords::Take(std::string_view word) {
    const bool isNext = !AtEnd() && m_words[m_at] == word;
    m_at += isNext;
    return isNext;
}

bool SceneWords::IsNumber() const {
    float value = 0;
    return !AtEnd() && Parse(m_words[m_at], value);
}

float SceneWords::Number() {
    const std::string word = Next();
    float value = 0;
    if (!Parse(word, value)) {
        throw std::runtime_error("\"" + word + "\" is no number");
    }
    return value;
}

std::uint8_t SceneWords::Byte() {
    const float value = Number();
    if (value < 0 || value > 255) {
        throw std::runtime_error("a number from 0 to 255 belongs here");
    }
    return static_cast<std::uint8_t>(value);
}

D3DVECTOR SceneWords::Vector() {
    const float x = Number(), y = Number();
    return {x, y, Number()};
}

SVGSColor SceneWords::Color() {
    const std::uint8_t red = Byte(), green = Byte(), blue = Byte();
    return {red, green, blue, IsNumber() ? Byte() : std::uint8_t{255}};
}

void SceneWords::Refuse(const std::string& word) {
    throw std::runtime_error("\"" + word + "\" isn't known here");
}

bool ApplySceneSwitch(std::span<const SceneSwitch> switches, const std::string& word, std::uint32_t& flags) {
    const auto found =
        std::find_if(switches.begin(), switches.end(), [&](const auto& entry) { return entry.word == word; });
    if (found == switches.end()) {
        return false;
    }
    flags = (flags | found->on) & ~found->off;
    return true;
}
