#include "EsoPlay.h"

#include <algorithm>

#include "app/Log.h"
#include "window/GameWindow.h"

CTestESOPlay::~CTestESOPlay() {
    ForgetTextureLoad();
    Clear();
}

void CTestESOPlay::Clear() {
    m_state.cameras.Clear(m_state.scene.camera);
    std::ranges::for_each(m_sets, &SEsoLayerSet::Reset);
    m_state.split = {};
    m_state.mode = m_state.variants = 0;
    m_state.isMuted = m_state.isSkipping = m_state.keepsPivots = m_state.isMarkerReached = false;
    m_state.events = 0;
    m_state.offset = {};
    m_state.center = nullptr;
    m_isPaused = false;
    m_gathered = 0;

    m_state.lastShown = nullptr;
    m_root.reset();
}

void CTestESOPlay::Reset() {
    Clear();
    m_root = EsoGetNewObject();
    m_state.lastShown = m_root.get();
    if (m_root) {
        m_root->matrix.SetScale(m_scale);
        constexpr D3DVIEWPORT9 WholeScreen{0, 0, GameWindow::ClientWidth, GameWindow::ClientHeight, 0, 1};
        m_root->viewport = std::exchange(m_viewport, std::nullopt).value_or(WholeScreen);
    }
}

void CTestESOPlay::SkipToEnd() {
    StopAllSounds();
    m_state.isSkipping = true;
}

float CTestESOPlay::GetCenterObjectX() const {
    const float x = m_state.center ? m_state.center->matrix.GetPosition().x : 0;
    return m_state.isMirrored ? -x : x;
}

D3DVECTOR CTestESOPlay::GetOffset() const {
    const D3DVECTOR& offset = m_state.offset;
    return {m_state.isMirrored ? -offset.x : offset.x, offset.y, offset.z};
}

std::int32_t CTestESOPlay::GetMarkerCount() const {
    constexpr std::int32_t SecondMode = 2;
    std::int32_t count = 0;
    for (const SEsoLayerSet& set : m_sets) {
        count += m_state.mode == SecondMode ? set.file.markerCountB : set.file.markerCountA;
    }
    return count;
}

SIZE CTestESOPlay::GetFileDimensions() const {
    return m_isStarted ? SIZE{Set().file.PlayedLayer().width, Set().file.PlayedLayer().height} : SIZE{};
}

void CTestESOPlay::StopOwnSounds() {
    for (SEsoLayerSet& set : m_sets) {
        set.ForEachSlot([](const SEsoSlot& slot) {
            if (slot.sound) {
                slot.sound->Stop();
            }
        });
    }
}

void CTestESOPlay::StepFrames(std::int32_t milliseconds, bool mute) {
    if (mute && !m_state.isMuted) {
        StopAllSounds();
    }
    m_state.isMuted = mute;
    m_state.events = 0;
    m_state.isMarkerReached = false;
    const std::int32_t frames = CountFrames(milliseconds);
    if (!m_isStarted || m_isPaused || !PrepareStages()) {
        m_state.isSkipping = false;
        return;
    }
    if (m_state.isSkipping) {
        Skip();
        return;
    }
    for (std::int32_t frame = 0; frame < frames; ++frame) {
        StepFrame();
    }
}

/// How many frames are due. The first update always runs one.
std::int32_t CTestESOPlay::CountFrames(std::int32_t milliseconds) {
    constexpr std::int32_t OneFrame = -1, FrameTime = 33, Second = 1000, Longest = 1000 * Second;
    if (m_gathered == 0) {
        m_gathered = 1;
        return 1;
    }
    if (milliseconds == OneFrame) {
        m_gathered = std::max(m_gathered - 1, 1);
        return 1;
    }
    m_gathered += std::clamp(milliseconds, 0, Longest);
    if (m_gathered <= FrameTime) {
        return 0;
    }
    const std::int32_t frames = m_gathered * EsoFramesPerSecond / Second;
    m_gathered -= frames * FrameTime;
    return frames;
}

void CTestESOPlay::Skip() {
    do {
        StepFrame();
        m_skipFinished = IsPassOver();
    } while (!m_skipFinished && !HasNoSkipObject());
    m_state.isSkipping = false;
}

/// Makes what the objects hang on. False when there is no room for it.
bool CTestESOPlay::PrepareStages() {
    // The last set lies above the others.
    return std::all_of(m_sets.rbegin(), m_sets.rend(), [this](SEsoLayerSet& set) { return PrepareStage(set); });
}

bool CTestESOPlay::PrepareStage(SEsoLayerSet& set) {
    if (!m_root || set.root) {
        return m_root != nullptr;
    }
    EsoObject root = EsoGetNewObject(), shadows = EsoGetNewObject();
    if (!root || !shadows) {
        return false;
    }
    constexpr float ShadowAlpha = 0.7f;
    root->SetParent(*m_root);
    shadows->SetParent(m_state.scene.root);
    shadows->matrix.SetRotation({90, 0, 0});
    shadows->matrix.SetPosition({0, -120, 136});
    shadows->SetAlpha(ShadowAlpha);
    shadows->viewport = m_root->viewport;
    set.root = std::move(root);
    set.shadows = std::move(shadows);
    set.slots = std::make_unique<SEsoSlots>();
    return true;
}

void CTestESOPlay::StepLayer(SEsoLayerSet& set) {
    if (!set.hasEnded) {
        EvaluateLayer(set);
    }
    if (!set.hasEnded) {
        ++set.frame;
        return;
    }
    set.frame = 0;
    if (set.loops) {
        set.hasLooped = true;
        set.hasEnded = false;
    } else if (!set.keepsShown && !std::exchange(set.wasHidden, true)) {
        set.SetVisible(false);
    }
}

void CTestESOPlay::BeginPass(SEsoLayerSet& set) {
    m_state.cameras.ForgetChoice();
    set.root->matrix.SetPosition(set.position);
    set.root->matrix.SetScale({set.mirror ? -1.0f : 1.0f, 1, 1});
    if (!set.hasLooped) {
        return;
    }
    set.SetVisible(false);
    for (const std::unique_ptr<SEsoNestedRun>& run : set.runs) {
        for (const SEsoSlot& slot : *run->slots) {
            if (slot.object) {
                slot.object->isActive = false;
            }
        }
        if (CTest3DObject* const shadow = run->root->object->GetShadow()) {
            shadow->isActive = false;
        }
    }
}

namespace {

/// Commands that count in the first frame though their time was before it: they say where something stands by then.
bool IsCaughtUp(EsoKind kind) {
    return kind == EsoKind::ObjectSet || kind == EsoKind::Position || kind == EsoKind::Visible ||
           kind == EsoKind::Pivot;
}

/// A nested layer gets all its objects and pictures when it starts. That may be in its middle: so it also gets the
/// places, sizes and the like that have been set by then.
bool IsCaughtUpInNested(const SEsoCommand& command, std::int32_t frame) {
    return command.kind == EsoKind::ObjectSet || command.kind == EsoKind::Texture ||
           ((IsCaughtUp(command.kind) || command.kind == EsoKind::Scale) && command.startFrame <= frame);
}

bool TakesNoObject(EsoKind kind) {
    return kind == EsoKind::SoundPlay || kind == EsoKind::SoundStopAll || kind == EsoKind::SoundLoad ||
           kind == EsoKind::CameraShake;
}

}  // namespace

void CTestESOPlay::EvaluateLayer(SEsoLayerSet& set) {
    const std::int32_t frame = set.frame;
    SEsoLayer& layer = set.file.PlayedLayer();
    m_state.isMirrored = set.mirror;
    if (frame == 0) {
        BeginPass(set);
    }
    if (frame >= layer.length) {
        set.hasEnded = true;
        return;
    }
    for (SEsoCommand& command : layer.commands) {
        const bool isCaughtUp = frame == 0 && command.startFrame < 0 && IsCaughtUp(command.kind);
        if (!isCaughtUp && !command.IsAt(frame)) {
            continue;
        }
        SEsoSlot* const slot = command.object < 0 ? nullptr : &(*set.slots)[static_cast<std::size_t>(command.object)];
        if (slot && !TakesNoObject(command.kind)) {
            EsoFillSlot(*slot);
        }
        SEsoContext context{m_state,
                            set,
                            nullptr,
                            *set.slots,
                            command,
                            slot,
                            frame,
                            static_cast<float>(layer.width) / 2,
                            static_cast<float>(layer.height) / 2};
        EsoRunCommand(context);
    }
    if (frame == 0) {
        m_state.cameras.Choose(m_state.scene.camera);
    }
    for (std::size_t run = 0; run < set.runs.size(); ++run) {  // a run can start others
        SEsoNestedRun& nested = *set.runs[run];
        if (nested.startFrame <= frame && frame <= nested.endFrame + 1) {
            RunNestedLayer(set, nested);
        }
    }
}

void CTestESOPlay::RunNestedLayer(SEsoLayerSet& set, SEsoNestedRun& run) {
    const std::int32_t frame = set.frame - run.startFrame;
    const bool isFirst = run.IsFirstFrame(frame), isLast = set.frame == run.endFrame;
    const bool isStart = run.startFrame < 0 ? isFirst : frame == 0;
    if (isFirst) {
        run.shownFor = 0xFFFFFFFF;
    }
    SEsoLayer& layer = set.file.layers[run.layer];
    for (SEsoCommand& command : layer.commands) {
        SEsoSlot& slot = (*run.slots)[static_cast<std::size_t>(command.object < 0 ? EsoObjectIds : command.object)];
        CTest3DObject* const object = EsoFillSlot(slot);
        if (isLast) {
            if (object) {
                object->isActive = false;
            }
            continue;
        }
        if (command.IsAt(frame) || (isStart && IsCaughtUpInNested(command, frame))) {
            SEsoContext context{m_state,
                                set,
                                &run,
                                *run.slots,
                                command,
                                &slot,
                                frame,
                                static_cast<float>(layer.width) / 2,
                                static_cast<float>(layer.height) / 2};
            EsoRunCommand(context);
        }
        if (isFirst && object) {
            object->isActive = true;
        }
    }
    CTest3DObject* const shadow = run.root->object->GetShadow();
    if (shadow && (isFirst || isLast)) {
        shadow->isActive = isFirst;
    }
}
