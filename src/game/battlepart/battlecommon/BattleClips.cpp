#include "battlecommon/BattleClips.h"

#include <algorithm>

#include "CharDataAccess.h"
#include "EsoOnePlay.h"
#include "EsoScene.h"
#include "TestTexture.h"
#include "app/Log.h"
#include "battlecommon/BattleChar.h"
#include "battlecommon/BattleObjects.h"

namespace {

constexpr std::int32_t SmallestWindow = 2, LargestWindow = 10;
constexpr std::int32_t AllVariants = -1;
constexpr std::int32_t PicturesOfClips = 3654790;  // their owner in TheEsoTextures

}  // namespace

/// An animation with its player. All that are queued under its name play it, one after the other.
struct CBattleClips::SLoaded {
    SBattleClip clip;
    CEsoOnePlay player;
    bool isLoading = false;
    bool isReady = false;

    HRESULT StartLoading() {
        if (isLoading || isReady) {
            return S_OK;
        }
        player.SetTextureOwner(PicturesOfClips);
        TRY(LogHr(player.LoadTextureList(false, true)));
        isLoading = true;
        return S_OK;
    }
    bool CheckLoad(HRESULT& failure) {
        if (!isReady && isLoading) {
            const HRESULT hr = player.CheckTextureLoad();
            failure = Failed(hr) ? hr : failure;
            isReady = hr == S_OK;
            isLoading = hr == S_FALSE;
        }
        return isReady;
    }
};

struct CBattleClips::SQueued {
    SLoaded* loaded = nullptr;
    bool loops = false;
    bool stops = false;
    bool mirror = false;
    bool hidesShadow = false;
    bool hasEnded = false;
    std::unique_ptr<SQueued> attached{};  ///< Plays together with it.

    template <typename Action>
    void ForEach(Action action) {
        for (SQueued* each = this; each; each = each->attached.get()) {
            action(*each);
        }
    }
    bool CheckLoad(HRESULT& failure) {
        bool isReady = true;
        ForEach([&](SQueued& each) { isReady = each.loaded->CheckLoad(failure) && isReady; });
        return isReady;
    }
    HRESULT StartLoading() {
        HRESULT hr = S_OK;
        ForEach([&hr](SQueued& each) { hr = Failed(hr) ? hr : each.loaded->StartLoading(); });
        return hr;
    }
    void Stop() {
        ForEach([](SQueued& each) {
            each.loaded->player.StopAndEnd();
            each.hasEnded = true;
        });
    }
};

CBattleClips::CBattleClips(CBattleChar& owner) : m_owner(owner) {}

CBattleClips::~CBattleClips() {
    ReleaseClips();
}

CBattleClips::SQueued* CBattleClips::Current(BattleLayer layer) {
    Queue& queue = Layer(layer);
    return queue.empty() ? nullptr : &queue.front();
}

const CBattleClips::SQueued* CBattleClips::Current(BattleLayer layer) const {
    const Queue& queue = Layer(layer);
    return queue.empty() ? nullptr : &queue.front();
}

const SBattleClip* CBattleClips::GetClip(BattleLayer layer) const {
    const SQueued* const current = Current(layer);
    return current ? &current->loaded->clip : nullptr;
}

// Loading.

void CBattleClips::ApplyView(SLoaded& loaded) const {
    loaded.player.SetMode(m_mode);
    loaded.player.SetVariants(m_owner.data && m_owner.data->define ? m_owner.data->define->defineValue : AllVariants);
    loaded.player.SetPosition(m_position);
    if (CTest3DObject* const root = loaded.player.GetRoot()) {
        root->SetAlpha(m_alpha);
    }
    if (CTest3DObject* const shadows = loaded.player.GetSubObject()) {
        constexpr float shadowAlpha = 0.7f;
        shadows->SetAlpha(m_alpha * shadowAlpha);
    }
}

CBattleClips::SLoaded* CBattleClips::FindOrLoad(const SBattleClip& clip) {
    const auto isSame = [&clip](const std::unique_ptr<SLoaded>& each) {
        return each->clip.file == clip.file && each->clip.layer == clip.layer;
    };
    const auto found = std::ranges::find_if(m_loaded, isSame);
    if (found != m_loaded.end()) {
        return found->get();
    }
    SBattleObjects* const battle = FindBattleObjects();
    if (battle && battle->missingClips.contains({clip.file, clip.layer})) {
        return nullptr;
    }
    auto loaded = std::make_unique<SLoaded>();
    loaded->clip = clip;
    loaded->player.Initialize();
    CEsoOnePlay::SetArchive(u"besg.arc", u"bscp");
    SEsoNameChange change;
    if (m_owner.data && m_owner.data->HasExtraDefineName()) {
        change = {std::u16string(CharDataGetInfoString1(*m_owner.data)),
                  std::u16string(CharDataGetInfoString2(*m_owner.data))};
    }
    if (Failed(loaded->player.Load(clip.file, clip.layer, &change))) {
        LogPrintHr(E_FAIL, Here(), LogType::Error, u"Load File Error. [%s_%s]", clip.file, clip.layer);
        if (battle) {
            battle->missingClips.emplace(clip.file, clip.layer);
        }
        return nullptr;
    }
    ApplyView(*loaded);
    return m_loaded.emplace_back(std::move(loaded)).get();
}

HRESULT CBattleClips::MakeQueued(const SBattleClip& clip, SQueued& queued) {
    if (clip.file.empty()) {
        return LogFail(E_INVALIDARG);
    }
    queued.loaded = FindOrLoad(clip);
    if (!queued.loaded) {
        return E_FAIL;  // the log has told of it
    }
    queued.loops = clip.loops;
    queued.stops = clip.loops || clip.stops;
    queued.mirror = (m_owner.place.side == 1) != clip.reverse;
    queued.hidesShadow = m_hidesShadows;
    return S_OK;
}

HRESULT CBattleClips::QueueClip(BattleLayer layer, const SBattleClip& clip, const SBattleClip* attached) {
    SQueued queued;
    TRY(MakeQueued(clip, queued));
    if (attached) {
        queued.attached = std::make_unique<SQueued>();
        TRY(MakeQueued(*attached, *queued.attached));
    }
    Layer(layer).push_back(std::move(queued));
    return S_OK;
}

std::size_t CBattleClips::Window(BattleLayer layer) const {
    return std::min(Layer(layer).size(), static_cast<std::size_t>(std::max(m_window + m_extraWindow, 0)));
}

HRESULT CBattleClips::PreloadLayer(BattleLayer layer) {
    for (std::size_t i = 0; i < Window(layer); ++i) {
        TRY(Layer(layer)[i].StartLoading());
    }
    return S_OK;
}

bool CBattleClips::IsWindowLoaded(BattleLayer layer, HRESULT& failure) {
    for (std::size_t i = 0; i < Window(layer); ++i) {
        SQueued& queued = Layer(layer)[i];
        MayFail(queued.StartLoading());  // also one that moved up meanwhile
        if (!queued.CheckLoad(failure)) {
            return false;
        }
    }
    return true;
}

bool CBattleClips::AreClipsLoaded(HRESULT& failure) {
    failure = S_OK;
    return IsWindowLoaded(BattleLayer::Main, failure) && IsWindowLoaded(BattleLayer::Sub, failure);
}

bool CBattleClips::IsLayerHeadLoaded(BattleLayer layer) {
    SQueued* const current = Current(layer);
    HRESULT failure = S_OK;
    return current && current->CheckLoad(failure);
}

// Playing.

bool CBattleClips::Update(SQueued& queued, std::uint32_t milliseconds) {
    if (queued.attached) {
        Update(*queued.attached, milliseconds);
    }
    if (!queued.loaded->isReady) {
        return false;
    }
    CEsoOnePlay& player = queued.loaded->player;
    player.SetLoop(queued.loops);
    player.SetLayerParam(queued.mirror);
    player.SetKeepShownAtEnd(true);  // until the next one takes its place
    queued.hasEnded = player.Update(static_cast<std::int32_t>(milliseconds), false);
    if (queued.hidesShadow) {
        player.HideSubObject();
    }
    if (!queued.hasEnded) {
        player.UpdateCamera();
    }
    return queued.hasEnded;
}

void CBattleClips::Restart(SQueued& queued) {
    queued.ForEach([this](SQueued& each) {
        each.loaded->player.Restart(false);
        ApplyView(*each.loaded);
        each.hasEnded = false;
    });
    Update(queued, 0);
    queued.ForEach([this](SQueued& each) { ApplyView(*each.loaded); });  // also what the first frame has made
}

/// The layer's first clip appears.
void CBattleClips::Begin(BattleLayer layer) {
    SQueued& current = *Current(layer);
    if (current.loaded->player.GetCameraCount() > 0) {
        TheEsoScene.camera.Reset();
    }
    if (layer == BattleLayer::Main) {
        m_centreX = m_previousCentreX = 0;
    }
    Restart(current);
    if (layer == BattleLayer::Main) {
        Carry();
    }
    MayFail(PreloadLayer(layer));
}

bool CBattleClips::StepEso(std::uint32_t milliseconds, bool& stepped, BattleLayer layer) {
    SQueued* const current = Current(layer);
    stepped = current && !m_owner.Has(BattleCharFlag::Frozen);
    if (!stepped) {
        return false;
    }
    if (m_fade.IsRunning()) {
        m_fade.StepMs(milliseconds);
        SetEsoAlpha(m_fade.Value());
    }
    const bool hasEnded = Update(*current, milliseconds);
    if (layer == BattleLayer::Main && current->loaded->isReady) {
        m_hitEvents += HasEvent(BattleClipEvent::Hit) ? 1 : 0;
        m_damageEvents += HasEvent(BattleClipEvent::Damage) ? 1 : 0;
    }
    return hasEnded;
}

HRESULT CBattleClips::NextClip(BattleLayer layer) {
    Queue& queue = Layer(layer);
    if (queue.empty() || queue.front().stops) {
        return S_FALSE;
    }
    queue.front().Stop();
    queue.pop_front();
    if (queue.empty()) {
        return S_FALSE;
    }
    Begin(layer);
    return queue.size() == 1 ? S_FALSE : S_OK;
}

HRESULT CBattleClips::SkipToStopClip(BattleLayer layer) {
    Queue& queue = Layer(layer);
    while (!queue.empty()) {
        queue.front().Stop();
        if (queue.front().stops) {
            return S_OK;
        }
        queue.pop_front();
    }
    return S_FALSE;
}

HRESULT CBattleClips::RestartNextClip(bool restartLast, BattleLayer layer) {
    Queue& queue = Layer(layer);
    if (SkipToStopClip(layer) == S_FALSE) {
        return S_FALSE;
    }
    if (!restartLast || queue.size() > 1) {
        queue.pop_front();
    }
    if (queue.empty()) {
        return S_FALSE;
    }
    Begin(layer);
    return queue.size() == 1 ? S_FALSE : S_OK;
}

void CBattleClips::TrimLayer(BattleLayer layer) {
    Queue& queue = Layer(layer);
    while (queue.size() > 1) {
        queue.pop_back();
    }
}

void CBattleClips::StopMainLayer() {
    Queue& queue = Layer(BattleLayer::Main);
    if (!queue.empty()) {
        queue.front().Stop();
        queue.clear();
    }
}

HRESULT CBattleClips::PromoteSubClip() {
    Queue& sub = Layer(BattleLayer::Sub);
    Queue& main = Layer(BattleLayer::Main);
    if (sub.empty()) {
        return S_OK;
    }
    SQueued taken = std::move(sub.front());
    sub.pop_front();
    if (main.empty()) {
        main.push_back(std::move(taken));
        return S_OK;
    }
    main.front().Stop();
    main.front() = std::move(taken);
    Begin(BattleLayer::Main);
    return S_OK;
}

void CBattleClips::SwapLayers() {
    std::swap(m_layers[0], m_layers[1]);
}

void CBattleClips::RestartLayerClip(BattleLayer layer) {
    if (SQueued* const current = Current(layer)) {
        Restart(*current);
        if (layer == BattleLayer::Main) {
            Carry();
        }
    }
}

void CBattleClips::RewindMainClip() {
    LetGo();
    if (SQueued* const current = Current(BattleLayer::Main)) {
        current->ForEach([this](SQueued& each) {
            each.loaded->player.Reset();
            ApplyView(*each.loaded);
        });
    }
}

void CBattleClips::RelinkMainClip() {
    if (SQueued* const current = Current(BattleLayer::Main)) {
        current->ForEach([](SQueued& each) {
            if (CTest3DObject* const root = each.loaded->player.GetRoot()) {
                root->SetBaseObject(TheEsoScene.root);
            }
        });
    }
}

// Two characters in one picture.

HRESULT CBattleClips::AttachLayerTo(BattleLayer layer, CBattleChar& other) {
    CBattleClips& carrier = other.clips;
    if (&carrier == this || !Current(layer)) {
        return S_OK;
    }
    if (!carrier.HasClip(BattleLayer::Main)) {
        return LogFail(E_FAIL);
    }
    LetGo();
    carrier.LetGo();
    carrier.m_carried = this;
    carrier.m_carriedLayer = layer;
    m_carrier = &carrier;
    carrier.Carry();
    return S_OK;
}

/// Hangs the other one's clip on the main clip again, which gets a new root each time it starts.
void CBattleClips::Carry() {
    SQueued* const own = Current(BattleLayer::Main);
    SQueued* const other = m_carried ? m_carried->Current(m_carriedLayer) : nullptr;
    if (!own || !other) {
        return;
    }
    CTest3DObject* const base = own->loaded->player.GetRoot();
    CTest3DObject* const root = other->loaded->player.GetRoot();
    if (base && root) {
        root->SetBaseObject(*base);
    }
}

void CBattleClips::LetGo() {
    if (m_carried) {
        if (SQueued* const other = m_carried->Current(m_carriedLayer)) {
            if (CTest3DObject* const root = other->loaded->player.GetRoot()) {
                root->SetBaseObject(TheEsoScene.root);
            }
        }
        m_carried->m_carrier = nullptr;
        m_carried = nullptr;
    }
    if (m_carrier) {
        m_carrier->LetGo();
    }
}

void CBattleClips::StopLastClip() {
    for (Queue& queue : m_layers) {
        if (!queue.empty()) {
            queue.back().stops = true;
        }
    }
}

void CBattleClips::ReleaseClips() {
    LetGo();
    for (Queue& queue : m_layers) {
        queue.clear();
    }
    for (const std::unique_ptr<SLoaded>& loaded : m_loaded) {
        loaded->player.Release();  // waits for a job that still loads its pictures
    }
    m_loaded.clear();
    m_damageEvents = m_hitEvents = 0;
    m_mode = 0;
}

void CBattleClips::ReleasePictures() {
    TheEsoTextures.ReleaseTexturesOf(PicturesOfClips);
}

// What all clips have in common.

void CBattleClips::SetEsoPosition(std::int32_t x, std::int32_t y, std::int32_t z) {
    m_position = {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
    for (const std::unique_ptr<SLoaded>& loaded : m_loaded) {
        loaded->player.SetPosition(m_position);
    }
}

void CBattleClips::SetEsoAlpha(float alpha) {
    m_alpha = alpha;
    for (const std::unique_ptr<SLoaded>& loaded : m_loaded) {
        ApplyView(*loaded);
    }
}

void CBattleClips::FadeIn(std::uint32_t milliseconds) {
    m_fade.SetMs(milliseconds, 0, 1);
}

void CBattleClips::SetMode(std::int32_t mode) {
    m_mode = mode;
    for (const std::unique_ptr<SLoaded>& loaded : m_loaded) {
        loaded->player.SetMode(mode);
    }
}

void CBattleClips::SetQueueWindow(std::int32_t count) {
    m_window = std::clamp(count, SmallestWindow, LargestWindow);
}

void CBattleClips::SetExtraWindow(std::int32_t count) {
    m_extraWindow = count;
}

void CBattleClips::SetHidesShadows(bool on) {
    m_hidesShadows = on;
}

void CBattleClips::ShowAsCutin() {
    if (SQueued* const current = Current(BattleLayer::Main)) {
        constexpr D3DVIEWPORT9 band{0, 204, 800, 192, 0, 1};
        CEsoOnePlay& player = current->loaded->player;
        player.SetScale({1, 3.125f, 1});
        player.SetViewport(band);  // for the root that the next restart makes
        if (CTest3DObject* const root = player.GetRoot()) {
            root->viewport = band;
        }
        player.RelinkRoot(true);
    }
}

// What is there.

bool CBattleClips::HasClip(BattleLayer layer) const {
    return Current(layer) != nullptr;
}

bool CBattleClips::HasNextClip(BattleLayer layer) const {
    return Layer(layer).size() > 1;
}

bool CBattleClips::IsLastClip(BattleLayer layer) const {
    return !HasNextClip(layer);
}

bool CBattleClips::IsLayerStopping(BattleLayer layer) const {
    const SQueued* const current = Current(layer);
    return current && current->stops;
}

bool CBattleClips::IsLooping(BattleLayer layer) const {
    const SQueued* const current = Current(layer);
    return current && current->loops;
}

bool CBattleClips::HasEnded(BattleLayer layer) const {
    const SQueued* const current = Current(layer);
    return !current || current->hasEnded;
}

bool CBattleClips::HasEvent(BattleClipEvent event) const {
    const SQueued* const current = Current(BattleLayer::Main);
    if (!current || !current->loaded->isReady) {
        return false;
    }
    const CEsoOnePlay& player = current->loaded->player;
    switch (event) {
        case BattleClipEvent::Damage:
            return player.IsMarkerReached();
        case BattleClipEvent::Hit:
            return player.HasMarkerObject1();
        case BattleClipEvent::SecondHit:
            return player.HasMarkerObject2();
        case BattleClipEvent::Offset:
            return player.HasFlag11Object();
        case BattleClipEvent::Stop:
            return player.HasFlag18Object();
        case BattleClipEvent::Flash:
            return player.HasFlag19Object();
        case BattleClipEvent::HideHud:
            return player.HasFlag22Object();
        case BattleClipEvent::ShowHud:
            return player.HasFlag23Object();
    }
    return false;
}

bool CBattleClips::GetEsoEventData(D3DVECTOR& offset) const {
    if (!HasEvent(BattleClipEvent::Offset)) {
        offset = {};
        return false;
    }
    const SQueued& current = *Current(BattleLayer::Main);
    offset = current.loaded->player.GetOffset();
    if (current.mirror) {  // it counts from the right
        offset.x += static_cast<float>(current.loaded->player.GetFileDimensions().cx);
    }
    return true;
}

bool CBattleClips::HasEsoCamera() const {
    const SQueued* const current = Current(BattleLayer::Main);
    return current && current->loaded->player.GetCameraCount() > 0;
}

bool CBattleClips::GetEsoCamera(D3DVECTOR& eye, D3DVECTOR& at, float& angle) const {
    eye = TheEsoScene.camera.GetComputedEye();
    at = TheEsoScene.camera.GetComputedAt();
    angle = TheEsoScene.camera.GetComputedRoll();
    return HasClip(BattleLayer::Main);
}

bool CBattleClips::HasCentreObject() const {
    const SQueued* const current = Current(BattleLayer::Main);
    return !current || current->loaded->player.HasCenterObject();
}

std::int32_t CBattleClips::UpdateCentreX() {
    if (HasCentreObject()) {
        const SQueued* const current = Current(BattleLayer::Main);
        m_previousCentreX = m_centreX;
        m_centreX = current ? static_cast<std::int32_t>(current->loaded->player.GetCenterObjectX()) : 1;
    }
    return m_centreX;
}

std::int32_t CBattleClips::GetDamageEventCount(std::int32_t& total) const {
    total = 0;
    for (const std::unique_ptr<SLoaded>& loaded : m_loaded) {
        total += loaded->player.GetMarkerCount();
    }
    return m_damageEvents;
}

std::int32_t CBattleClips::GetHitEventCount() const {
    return m_hitEvents;
}
