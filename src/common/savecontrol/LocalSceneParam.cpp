#include "savecontrol/LocalSceneParam.h"

#include "app/Log.h"

namespace {

constexpr std::uint32_t DefaultFontScale = 100;
constexpr std::uint32_t DefaultFontColor = 0xFFFFFF;
constexpr std::uint32_t MinFontScale = 10;
constexpr std::uint32_t MaxFontScale = 1000;

HRESULT SetName(std::u16string& name, std::u16string_view text) {
    name = text.substr(0, CLocalSceneParam::NameLength);
    return name.size() == text.size() ? S_OK : LogFail(E_INSUFFICIENT_BUFFER);
}

}  // namespace

void CLocalSceneParam::Reset() {
    m_block = {};
    m_block.scenarioName = u"main";
    m_block.fontScale = DefaultFontScale;
    m_block.fontColor = DefaultFontColor;
    m_scenes.clear();
    m_initialised = true;
}

void CLocalSceneParam::SetSaveTitle(std::u16string_view title) {
    title = title.substr(0, TitleLength);
    m_block.title = title.substr(0, title.find(u'\0'));
}

HRESULT CLocalSceneParam::SetScenarioName(std::u16string_view name) {
    return SetName(m_block.scenarioName, name);
}

HRESULT CLocalSceneParam::SetLabelName(std::u16string_view name) {
    return SetName(m_block.labelName, name);
}

HRESULT CLocalSceneParam::SetFontScale(std::uint32_t percent) {
    if (percent < MinFontScale || percent > MaxFontScale) {
        return LogFail(E_INVALIDARG);
    }
    m_block.fontScale = percent;
    return S_OK;
}

HRESULT CLocalSceneParam::SetCurrentWindow(std::uint32_t index) {
    if (index != 0) {
        return LogFail(E_INVALIDARG);
    }
    m_block.currentWindow = index;
    return S_OK;
}

HRESULT CLocalSceneParam::PushTitle() {
    if (m_block.titles.size() >= TitleStackSize) {
        return LogFail(E_FAIL);
    }
    m_block.titles.push_back(m_block.title);
    return S_OK;
}

HRESULT CLocalSceneParam::PopTitle() {
    if (m_block.titles.empty()) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    m_block.title = std::move(m_block.titles.back());
    m_block.titles.pop_back();
    return S_OK;
}

void CLocalSceneParam::PushScene(const SSceneRecord& scene) {
    m_scenes.push_back(scene);
}

HRESULT CLocalSceneParam::PopScene(SSceneRecord& scene) {
    if (m_scenes.empty()) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    scene = std::move(m_scenes.back());
    m_scenes.pop_back();
    return S_OK;
}
