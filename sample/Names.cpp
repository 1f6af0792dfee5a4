#include "Names.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "ScenarioTokens.h"
#include "SourceText.h"
#include "gameres/GameRes.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/StaticSe.h"
#include "text/Text.h"

namespace {

constexpr std::string_view VoicesOf = "voices of", From = " from ";

}  // namespace

SampleNames::SampleNames(std::string_view source) {
    for (const char* const list : {"backgrounds", "figures", "music", "sounds", "voices"}) {
        m_lists[list];
    }
    ReadSourceLines(source, [this](std::string_view line, std::size_t /*number*/) {
        line = Trim(line);
        if (line.starts_with('[')) {
            BeginList(Trim(line.substr(1, line.find(']') - 1)));
        } else if (!line.empty() && !line.starts_with('#')) {
            Add(line);
        }
    });
}

void SampleNames::BeginList(std::string_view heading) {
    std::string_view list = heading;
    if (list.starts_with(VoicesOf)) {
        m_speaker = GameResFindSpeaker(FromUtf8(Trim(list.substr(VoicesOf.size()))));
        list = "voices";
    }
    std::size_t from = 1;
    if (const std::size_t at = list.find(From); at != list.npos) {
        const std::string_view number = list.substr(at + From.size());
        if (std::from_chars(number.data(), number.data() + number.size(), from).ec == std::errc() && from > 0) {
            list = list.substr(0, at);
        }
    }
    if (!m_lists.contains(list) || m_speaker < 0) {
        throw std::runtime_error("there is no list \"" + std::string(heading) + "\"");
    }
    m_list = list;
    std::vector<std::string>& names = m_lists[m_list];
    if (from > 1 && names.size() >= from) {
        throw std::runtime_error("only " + std::to_string(from - 1) + " names of [" + m_list +
                                 "] fit above: the others go behind a new [" + m_list + "] at the end of the file");
    }
    names.resize(std::max(names.size(), from - 1));
}

void SampleNames::Add(std::string_view name) {
    const auto list = m_lists.find(m_list);
    if (list == m_lists.end()) {
        throw std::runtime_error("\"" + std::string(name) + "\" stands before the first list");
    }
    if (ScenarioTokens word(name); word.IsNumber() || word.IsText() || word.Next() != name) {
        throw std::runtime_error("\"" + std::string(name) +
                                 "\" can't be a name in scripts: that is one word, and no digit begins it");
    }
    if (!m_names.emplace(name).second) {
        throw std::runtime_error("the name \"" + std::string(name) + "\" is there already");
    }
    list->second.emplace_back(name);
    auto number = static_cast<std::uint32_t>(list->second.size());
    if (m_list == "sounds") {
        number += SystemSeCount;  // the program's own come first
    } else if (m_list == "voices") {
        number = VoiceIdMake(number, static_cast<std::uint32_t>(m_speaker));
    }
    m_constants += "constant " + std::string(name) + " " + std::to_string(number) + "\n";
}
