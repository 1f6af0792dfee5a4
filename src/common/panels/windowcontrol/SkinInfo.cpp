#include "windowcontrol/SkinInfo.h"

#include "app/Log.h"
#include "systemoption/SystemInf.h"

namespace {

constexpr SIZE StandardSize{100, 100};

bool IsDrawable(const SWaitIconImage& image) {
    return image.blend >= 0 && image.blend < SWaitIconImage::BlendCount && image.opacity >= 0 &&
           image.opacity < SkinOpacity::Count && image.size.cx >= 0 && image.size.cy >= 0 && image.interval != 0 &&
           image.cellCount != 0;
}

}  // namespace

std::int32_t SkinResolveAlign(std::int32_t start, std::int32_t end, const SSkinAnchor& anchor) {
    switch (anchor.mode) {
        case SkinAlign::Begin:
            return start + anchor.offset;
        case SkinAlign::Center:
            return start + (end - start) / 2 + anchor.offset;
        case SkinAlign::End:
            return end + anchor.offset;
    }
    LogFail(E_INVALIDARG);
    return start + anchor.offset;
}

namespace AdvWindow {

HRESULT CWindowSkinInfo::SetDefaultSize(std::optional<SIZE> size) {
    const SIZE given = size.value_or(StandardSize);
    if (given.cx < 0 || given.cy < 0) {
        return LogFail(E_INVALIDARG);
    }
    m_defaultSize = given;
    return S_OK;
}

std::int32_t CWindowSkinInfo::CalcAutoWait(std::int32_t characters) const {
    const std::int32_t base = textStyle.pageWaitBase < 0 ? TheSystemInf.GetAutoWaitBase() : textStyle.pageWaitBase;
    const std::int32_t perChar =
        textStyle.pageWaitPerChar < 0 ? TheSystemInf.GetAutoWaitPerChar() : textStyle.pageWaitPerChar;
    return base + characters * perChar;
}

HRESULT CSkinInfo::SetImageSetName(std::u16string_view name) {
    if (name.size() > MaxImageSetName) {
        return LogFail(E_INVALIDARG);
    }
    m_imageSetName = name;
    return S_OK;
}

HRESULT CSkinInfo::SetWaitIconImage(bool shown, WaitIconState state, const SWaitIconImage& image) {
    if (state >= WaitIconState::Count || !IsDrawable(image)) {
        return LogFail(E_INVALIDARG);
    }
    m_waitIcons[shown ? 0 : 1][static_cast<std::size_t>(state)] = image;
    return S_OK;
}

}  // namespace AdvWindow
