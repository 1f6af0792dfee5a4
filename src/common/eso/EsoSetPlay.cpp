#include "EsoSetPlay.h"

#include <algorithm>

#include "app/Log.h"

void CEsoSetPlay::Play(SEsoEventSet events, std::u16string_view archive) {
    if (events.layers.size() > LayerLimit) {
        LogFail(E_INVALIDARG);
        events.layers.resize(LayerLimit);
    }
    Reset();
    m_isStarted = m_root && !events.layers.empty();
    if (!m_isStarted) {
        return;
    }
    m_sets.clear();
    for (SEsoEventLayer& layer : events.layers) {
        SEsoLayerSet& set = m_sets.emplace_back();
        set.file = std::move(layer.file);
        set.position = layer.position;
        set.startFrame = layer.startFrame;
        set.mirror = layer.mirror;
        set.keepsPictures = false;
    }
    m_events = std::move(events.events);
    m_sounds.assign(m_events.size(), nullptr);
    m_state.archive = archive;
    m_frame = m_section = m_lastFrame = 0;
    for (const SEsoLayerSet& set : m_sets) {
        m_lastFrame = std::max(m_lastFrame, set.startFrame + set.file.PlayedLayer().length);
    }
    for (const SEsoEventRecord& event : m_events) {
        m_lastFrame = std::max(m_lastFrame, event.startFrame + event.length);
    }
    m_root->SetParent(m_state.scene.root, true);
}

bool CEsoSetPlay::IsPassOver() const {
    return m_frame > m_lastFrame ||
           std::ranges::all_of(m_sets, [](const SEsoLayerSet& set) { return set.hasEnded || set.hasLooped; });
}

bool CEsoSetPlay::Update(std::int32_t milliseconds, bool mute) {
    StepFrames(milliseconds, mute);
    m_state.scene.camera.UpdateShake();
    m_state.scene.camera.UpdateTransition();
    return m_isStarted && IsPassOver();
}

void CEsoSetPlay::StepFrame() {
    m_isActive.assign(m_sets.size(), false);
    WalkEvents();
    for (std::size_t layer = m_sets.size(); layer-- > 0;) {
        SEsoLayerSet& set = m_sets[layer];
        if (set.hasEnded || (m_isActive[layer] && m_frame >= set.startFrame)) {
            StepLayer(set);
        }
    }
    ++m_frame;
}

/// The events lie in the order of their sections. The walk goes up to the event that opens the next section, and runs
/// it when its time has come.
void CEsoSetPlay::WalkEvents() {
    std::int32_t layer = -1, section = 0;
    const std::int32_t current = m_section;
    for (std::size_t index = 0; index < m_events.size() && section <= current; ++index) {
        const SEsoEventRecord& event = m_events[index];
        layer += event.kind == EsoEventKind::Layer ? 1 : 0;
        section += event.kind == EsoEventKind::Section ? 1 : 0;
        SEsoLayerSet* const set = FindLayer(layer);
        if (section < current) {
            if (set) {
                set->loops = set->keepsShown = false;
                set->hasEnded = true;
            }
            continue;
        }
        if (set && event.kind == EsoEventKind::Layer && section == current) {
            m_isActive[static_cast<std::size_t>(layer)] = true;
        }
        const std::int32_t start = event.startFrame - (event.kind == EsoEventKind::Section ? 1 : 0);
        if (start <= m_frame && m_frame <= start + event.length) {
            RunEvent(index);
        }
    }
}

void CEsoSetPlay::RunEvent(std::size_t index) {
    constexpr std::int32_t TransitionFrames = 10;
    const SEsoEventRecord& event = m_events[index];
    const bool isStart = m_frame == event.startFrame;
    SEsoLayerSet* const set = FindLayer(event.target);
    switch (event.kind) {
        case EsoEventKind::Sound:
            m_sounds[index] = isStart ? TheEsoSounds.Get(event.sound) : m_sounds[index];
            if (isStart && m_sounds[index] && !m_state.isMuted) {
                m_sounds[index]->Play();
            }
            return;
        case EsoEventKind::ColorFade:
            return Fade(event);
        case EsoEventKind::CameraShake:
            if (isStart) {
                SEsoShake shake = event.shake;
                shake.length = event.length + 1;
                m_state.scene.camera.SetShake(shake);
            }
            return;
        case EsoEventKind::Loop:
        case EsoEventKind::KeepShown:
        case EsoEventKind::End:
            if (set) {
                set->loops = set->loops || event.kind == EsoEventKind::Loop;
                set->keepsShown = set->keepsShown || event.kind == EsoEventKind::KeepShown;
                set->hasEnded = set->hasEnded || event.kind == EsoEventKind::End;
            }
            return;
        case EsoEventKind::Section:
            ++m_section;
            m_state.scene.camera.StartTransition(TransitionFrames);
            return;
        case EsoEventKind::Layer:
            return;
    }
}

void CEsoSetPlay::Fade(const SEsoEventRecord& event) {
    if (event.target < 0 || static_cast<std::size_t>(event.target) >= SpareObjects) {
        return;
    }
    Spare& spare = m_spares[static_cast<std::size_t>(event.target)];
    if (m_frame == event.startFrame) {
        spare.fadesFrom = spare.object.GetColor();
    }
    const float t =
        event.length > 0 ? static_cast<float>(m_frame - event.startFrame) / static_cast<float>(event.length) : 1;
    const auto mix = [t](std::uint8_t from, std::uint8_t to) {
        return static_cast<std::uint8_t>((1 - t) * from + t * to);
    };
    const D3DCOLOR from = spare.fadesFrom, to = event.color;
    spare.object.SetColor(D3DCOLOR::Argb(mix(from.Alpha(), to.Alpha()), mix(from.Red(), to.Red()),
                                         mix(from.Green(), to.Green()), mix(from.Blue(), to.Blue())));
}

SEsoLayerSet* CEsoSetPlay::FindLayer(std::int32_t number) {
    return number >= 0 && static_cast<std::size_t>(number) < m_sets.size() ? &m_sets[static_cast<std::size_t>(number)]
                                                                           : nullptr;
}
