#include "EsoPlay.h"

#include <algorithm>

#include "app/Log.h"
#include "window/GameWindow.h"

CTestESOPlay::~CTestESOPlay() {
    ForgetTextureLoad();
    m_state.cameras.Clear(m_state.scene.camera);
}

void CTestESOPlay::Reset() {
    m_state.cameras.Clear(m_state.scene.camera);
    m_set.Reset();
    m_state.split = {};
    m_state.mode = m_state.variants = 0;
    m_state.isMuted = m_state.isSkipping = m_state.keepsPivots = m_state.isMarkerReached = false;
    m_state.events = 0;
    m_state.offset = {};
    m_state.center = nullptr;
    m_isPaused = false;
    m_gathered = 0;

    m_root.reset();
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
    return m_state.mode == SecondMode ? m_set.file.markerCountB : m_set.file.markerCountA;
}

SIZE CTestESOPlay::GetFileDimensions() const {
    return m_isStarted ? SIZE{m_set.file.PlayedLayer().width, m_set.file.PlayedLayer().height} : SIZE{};
}

void CTestESOPlay::StopOwnSounds() {
    m_set.ForEachSlot([](const SEsoSlot& slot) {
        if (slot.sound) {
            slot.sound->Stop();
        }
    });
}

void CTestESOPlay::StepFrames(std::int32_t milliseconds, bool mute) {
    if (mute && !m_state.isMuted) {
        StopAllSounds();
    }
    m_state.isMuted = mute;
    m_state.events = 0;
    m_state.isMarkerReached = false;
    const std::int32_t frames = CountFrames(milliseconds);
    if (!m_isStarted || m_isPaused || !PrepareStage()) {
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
        m_skipFinished = m_set.hasEnded || m_set.frame == 0;  // one pass, also of what loops
    } while (!m_skipFinished && !HasNoSkipObject());
    m_state.isSkipping = false;
}

/// What the animation's objects hang on, from its first frame on. False when there is no room for it.
bool CTestESOPlay::PrepareStage() {
    if (!m_root || m_set.root) {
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
    m_set.root = std::move(root);
    m_set.shadows = std::move(shadows);
    m_set.slots = std::make_unique<SEsoSlots>();
    return true;
}

void CTestESOPlay::StepFrame() {
    if (!m_set.hasEnded) {
        EvaluateLayer();
    }
    if (m_set.hasEnded) {
        EndPass();
    } else {
        ++m_set.frame;
    }
}

void CTestESOPlay::EndPass() {
    m_set.frame = 0;
    if (m_set.loops) {
        m_set.hasLooped = true;
        m_set.hasEnded = false;
    } else if (!m_set.keepsShown && !std::exchange(m_set.wasHidden, true)) {
        m_set.SetVisible(false);
    }
}

void CTestESOPlay::BeginPass() {
    m_state.cameras.ForgetChoice();
    m_set.root->matrix.SetScale({m_set.mirror ? -1.0f : 1.0f, 1, 1});
    if (!m_set.hasLooped) {
        return;
    }
    m_set.SetVisible(false);
    for (const std::unique_ptr<SEsoNestedRun>& run : m_set.runs) {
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

/// Where something stands at the beginning, though its time was before it.
bool IsCaughtUp(EsoKind kind) {
    return kind == EsoKind::ObjectSet || kind == EsoKind::Position || kind == EsoKind::Visible ||
           kind == EsoKind::Pivot;
}

/// A nested layer starts with everything that it has by then, whatever its times.
bool IsCaughtUpInNested(const SEsoCommand& command, std::int32_t frame) {
    return command.kind == EsoKind::ObjectSet || command.kind == EsoKind::Texture ||
           ((IsCaughtUp(command.kind) || command.kind == EsoKind::Scale) && command.startFrame <= frame);
}

bool TakesNoObject(EsoKind kind) {
    return kind == EsoKind::SoundPlay || kind == EsoKind::SoundStopAll || kind == EsoKind::SoundLoad ||
           kind == EsoKind::CameraShake;
}

}  // namespace

void CTestESOPlay::EvaluateLayer() {
    const std::int32_t frame = m_set.frame;
    SEsoLayer& layer = m_set.file.PlayedLayer();
    m_state.isMirrored = m_set.mirror;
    if (frame == 0) {
        BeginPass();
    }
    if (frame >= layer.length) {
        m_set.hasEnded = true;
        return;
    }
    for (SEsoCommand& command : layer.commands) {
        const bool isCaughtUp = frame == 0 && command.startFrame < 0 && IsCaughtUp(command.kind);
        if (!isCaughtUp && !command.IsAt(frame)) {
            continue;
        }
        SEsoSlot* const slot = command.object < 0 ? nullptr : &(*m_set.slots)[static_cast<std::size_t>(command.object)];
        if (slot && !TakesNoObject(command.kind)) {
            EsoTakeObject(*slot);
        }
        SEsoContext context{m_state,
                            m_set,
                            nullptr,
                            *m_set.slots,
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
    for (std::size_t run = 0; run < m_set.runs.size(); ++run) {  // a run can start others
        SEsoNestedRun& nested = *m_set.runs[run];
        if (nested.startFrame <= frame && frame <= nested.endFrame + 1) {
            RunNestedLayer(nested);
        }
    }
}

void CTestESOPlay::RunNestedLayer(SEsoNestedRun& run) {
    const std::int32_t frame = m_set.frame - run.startFrame;
    const bool isFirst = run.IsFirstFrame(frame), isLast = m_set.frame == run.endFrame;
    const bool isStart = run.startFrame < 0 ? isFirst : frame == 0;
    if (isFirst) {
        run.shownFor = 0xFFFFFFFF;
    }
    SEsoLayer& layer = m_set.file.layers[run.layer];
    for (SEsoCommand& command : layer.commands) {
        SEsoSlot& slot = (*run.slots)[static_cast<std::size_t>(command.object < 0 ? EsoObjectIds : command.object)];
        CTest3DObject* const object = EsoTakeObject(slot);
        if (isLast) {
            if (object) {
                object->isActive = false;
            }
            continue;
        }
        if (command.IsAt(frame) || (isStart && IsCaughtUpInNested(command, frame))) {
            SEsoContext context{m_state,
                                m_set,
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

// Pictures.

namespace {

/// What one job loads. A picture that is needed at once meanwhile is loaded by whoever comes first.
class CThreadJob_LoadEsoTextures final : public IThreadJob {
public:
    explicit CThreadJob_LoadEsoTextures(std::vector<std::shared_ptr<CTestTexture>> textures)
        : m_textures(std::move(textures)) {}

    HRESULT Run(IThreadJobHandlerInterface& handler) override {
        for (const std::shared_ptr<CTestTexture>& texture : m_textures) {
            if (texture->Load([&handler] { return handler.IsCancelRequested(); }) == E_CANCELLED) {
                return E_CANCELLED;
            }
        }
        return S_OK;
    }
    std::u16string GetInfo() const override { return Format(u"count=%u", m_textures.size()); }

private:
    const std::vector<std::shared_ptr<CTestTexture>> m_textures;
};

/// Which layers show pictures: the played one and those that it plays inside.
std::vector<std::size_t> FindShownLayers(const SEsoFileData& file) {
    std::vector<std::size_t> layers{file.played};
    for (const SEsoCommand& command : file.PlayedLayer().commands) {
        const auto* const set = std::get_if<SEsoObjectSet>(&command.data);
        const std::int32_t nested = set ? set->nestedLayer : -1;
        if (nested >= 0 && std::ranges::find(layers, static_cast<std::size_t>(nested)) == layers.end()) {
            layers.push_back(static_cast<std::size_t>(nested));
        }
    }
    return layers;
}

}  // namespace

HRESULT CTestESOPlay::LoadTextureList(bool shared, bool inBackground) {
    ForgetTextureLoad();
    if (!m_isStarted) {
        return LogFail(E_NOT_INITIALISED);
    }
    std::vector<std::shared_ptr<CTestTexture>> textures;
    const std::int32_t owner = shared ? CTestTexture::Shared : m_state.textureOwner;
    for (const std::size_t layer : FindShownLayers(m_set.file)) {
        for (const SEsoCommand& command : m_set.file.layers[layer].commands) {
            if (command.kind == EsoKind::Texture) {
                textures.push_back(TheEsoTextures.Get(m_state.archive, std::get<std::u16string>(command.data), owner));
            }
        }
    }
    std::erase(textures, nullptr);
    if (inBackground) {
        constexpr std::uint32_t Budget = 1000;
        return JobAdd(&m_textureJob, std::make_unique<CThreadJob_LoadEsoTextures>(std::move(textures)), Budget);
    }
    for (const std::shared_ptr<CTestTexture>& texture : textures) {
        MayFail(texture->Load());
    }
    return S_OK;
}

HRESULT CTestESOPlay::CheckTextureLoad() {
    const HRESULT hr = m_textureJob == 0 ? S_OK : JobPoll(m_textureJob);
    if (hr != S_FALSE) {
        m_textureJob = 0;
    }
    return hr;
}

void CTestESOPlay::ForgetTextureLoad() {
    if (m_textureJob != 0) {
        MayFail(JobRemove(std::exchange(m_textureJob, 0)));
    }
}

void CTestESOPlay::ReleaseOwnTextures() {
    ForgetTextureLoad();
    TheEsoTextures.ReleaseTexturesOf(m_state.textureOwner);
}
