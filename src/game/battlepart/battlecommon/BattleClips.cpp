#include "battlecommon/BattleClips.h"

// Nothing is animated yet: both layers are empty.

HRESULT CBattleClips::QueueClip(BattleLayer /*layer*/, const SBattleClip& /*clip*/, const SBattleClip* /*attached*/) {
    return S_OK;
}

HRESULT CBattleClips::PreloadLayer(BattleLayer /*layer*/) {
    return S_OK;
}

bool CBattleClips::AreClipsLoaded(HRESULT& failure) {
    failure = {};
    return true;
}

bool CBattleClips::IsLayerHeadLoaded(BattleLayer /*layer*/) {
    return false;
}

bool CBattleClips::StepEso(std::uint32_t /*milliseconds*/, bool& stepped, BattleLayer /*layer*/) {
    stepped = {};
    return false;
}

HRESULT CBattleClips::NextClip(BattleLayer /*layer*/) {
    return S_FALSE;
}

HRESULT CBattleClips::RestartNextClip(bool /*restartLast*/, BattleLayer /*layer*/) {
    return S_FALSE;
}

HRESULT CBattleClips::SkipToStopClip(BattleLayer /*layer*/) {
    return S_FALSE;
}

void CBattleClips::TrimLayer(BattleLayer /*layer*/) {}

void CBattleClips::StopMainLayer() {}

HRESULT CBattleClips::PromoteSubClip() {
    return S_OK;
}

void CBattleClips::SwapLayers() {}

void CBattleClips::RestartLayerClip(BattleLayer /*layer*/) {}

void CBattleClips::RewindMainClip() {}

void CBattleClips::RelinkMainClip() {}

HRESULT CBattleClips::AttachLayerTo(BattleLayer /*layer*/, CBattleChar& /*other*/) {
    return S_OK;
}

void CBattleClips::StopLastClip() {}

void CBattleClips::ReleaseClips() {}

void CBattleClips::ReleaseClipsKeepTextures() {}

void CBattleClips::SetEsoPosition(std::int32_t /*x*/, std::int32_t /*y*/, std::int32_t /*z*/) {}

void CBattleClips::SetEsoAlpha(float /*alpha*/) {}

void CBattleClips::FadeIn(std::uint32_t /*milliseconds*/) {}

void CBattleClips::SetPaused(std::uint32_t /*pause*/) {}

void CBattleClips::SetQueueWindow(std::int32_t /*count*/) {}

void CBattleClips::SetExtraWindow(std::int32_t /*count*/) {}

void CBattleClips::SetNewClipFlag(bool /*on*/) {}

void CBattleClips::ShowAsCutin() {}

bool CBattleClips::HasClip(BattleLayer /*layer*/) const {
    return false;
}

bool CBattleClips::HasNextClip(BattleLayer /*layer*/) const {
    return false;
}

bool CBattleClips::IsLastClip(BattleLayer /*layer*/) const {
    return true;
}

bool CBattleClips::IsLayerStopping(BattleLayer /*layer*/) const {
    return false;
}

bool CBattleClips::IsLooping(BattleLayer /*layer*/) const {
    return false;
}

bool CBattleClips::HasEnded(BattleLayer /*layer*/) const {
    return true;
}

bool CBattleClips::HasEvent(BattleClipEvent /*event*/) const {
    return false;
}

bool CBattleClips::GetEsoEventData(D3DVECTOR& offset) const {
    offset = {};
    return false;
}

bool CBattleClips::HasEsoCamera() const {
    return false;
}

bool CBattleClips::GetEsoCamera(D3DVECTOR& eye, D3DVECTOR& at, float& angle) const {
    eye = {};
    at = {};
    angle = {};
    return false;
}

bool CBattleClips::HasCentreObject() const {
    return true;
}

std::int32_t CBattleClips::UpdateCentreX() {
    return 0;
}

std::int32_t CBattleClips::GetPreviousCentreX() const {
    return 0;
}

std::int32_t CBattleClips::GetDamageEventCount(std::int32_t& total) const {
    total = {};
    return 0;
}

std::int32_t CBattleClips::GetHitEventCount() const {
    return 0;
}
