// The records of a scene's source of which one at a time is in use: background, light, fog, camera and glow.
#pragma once

#include <set>
#include <string>

#include "SceneWords.h"
#include "SceneWriter.h"

class SceneSettings {
public:
    explicit SceneSettings(SceneWriter& writer) : m_writer(writer) {}

    /// The first of a kind is in use.
    void Read(const std::string& kind, SceneWords& words);

private:
    template <typename Record, typename ReadOption>
    void Add(SceneWords& words, ReadOption&& readOption);

    SceneWriter& m_writer;
    std::set<std::uint32_t> m_kinds;
};
