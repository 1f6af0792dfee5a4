#include "savecontrol/LocalSceneParam.h"

#include <algorithm>

#include "app/ByteReader.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"

namespace {

constexpr std::uint32_t DefaultFontScale = 100;
constexpr std::uint32_t DefaultFontColor = 0xFFFFFF;
constexpr std::uint32_t MinFontScale = 10;
constexpr std::uint32_t MaxFontScale = 1000;

// Saves keep the beginnings of texts only.
constexpr std::size_t StoredTitleLength = 18;
constexpr std::size_t StoredNameLength = 64;

constexpr SaveTag ParametersTag = MakeTag("LSNP");
constexpr std::uint32_t ParametersVersion = 1;
constexpr std::size_t ParametersSize = 1112;
constexpr SaveTag ScenesTag = MakeTag("CLST");
constexpr std::uint32_t ScenesVersion = 0;
constexpr std::size_t ScenesHeadSize = 12;
constexpr std::size_t SceneSize = 261;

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

HRESULT CLocalSceneParam::WriteChunk(File& file) const {
    TRY(WriteParameters(file));
    return WriteScenes(file);
}

HRESULT CLocalSceneParam::ReadChunk(File& file) {
    TRY(ReadParameters(file));
    return ReadScenes(file);
}

HRESULT CLocalSceneParam::WriteParameters(File& file) const {
    ByteWriter block;
    block.Write(ParametersTag);
    block.Write(ParametersVersion);
    block.WriteFixedText(m_block.title, StoredTitleLength);
    block.WriteFixedText(m_block.scenarioName, StoredNameLength);
    block.Write(m_block.cursor);
    block.Write(m_block.cursor2);
    block.Write(m_block.digest);
    block.WriteFixedText(m_block.labelName, StoredNameLength);
    for (const auto value : BlockValues) {
        block.Write(m_block.*value);
    }
    for (std::size_t index = 0; index < TitleStackSize; ++index) {
        const bool used = index < m_block.titles.size();
        block.WriteFixedText(used ? std::u16string_view(m_block.titles[index]) : u"", TitleLength + 1);
    }
    block.Write(static_cast<std::uint32_t>(m_block.titles.size()));
    return WriteCheckedBlock(file, block);
}

HRESULT CLocalSceneParam::ReadParameters(File& file) {
    std::array<std::byte, ParametersSize> bytes;
    TRY(ReadCheckedBlock(file, bytes, E_BAD_CHUNK));
    ByteReader reader(bytes);
    if (reader.Read<SaveTag>() != ParametersTag) {
        return LogFail(E_BAD_CHUNK);
    }
    if (const auto version = reader.Read<std::uint32_t>(); version != ParametersVersion) {
        return LogPrintHr(E_BAD_CHUNK, Here(), LogType::Error, u"invalid format version : %u", version);
    }
    Block block;
    block.title = reader.ReadFixedText(StoredTitleLength);
    block.scenarioName = reader.ReadFixedText(StoredNameLength);
    block.cursor = reader.Read<std::uint32_t>();
    block.cursor2 = reader.Read<std::uint32_t>();
    block.digest = reader.Read<FileDigest>();
    block.labelName = reader.ReadFixedText(StoredNameLength);
    for (const auto value : BlockValues) {
        block.*value = reader.Read<std::uint32_t>();
    }
    block.fontScale = std::clamp(block.fontScale, MinFontScale, MaxFontScale);
    if (block.currentWindow != 0 && block.currentWindow != NoWindow) {
        block.currentWindow = 0;
    }
    for (std::size_t index = 0; index < TitleStackSize; ++index) {
        block.titles.push_back(reader.ReadFixedText(TitleLength + 1).substr(0, TitleLength));
    }
    const auto depth = reader.Read<std::uint32_t>();
    if (depth > TitleStackSize) {
        return LogFail(E_BAD_CHUNK);
    }
    block.titles.resize(depth);
    m_block = std::move(block);
    return S_OK;
}

HRESULT CLocalSceneParam::WriteScenes(File& file) const {
    ByteWriter head;
    head.Write(ScenesTag);
    head.Write(ScenesVersion);
    head.Write(static_cast<std::uint32_t>(m_scenes.size()));
    TRY(WriteCheckedBlock(file, head));
    for (const SSceneRecord& scene : m_scenes) {
        ByteWriter record;
        record.WriteFixedText(scene.scenarioName, StoredNameLength);
        record.WriteFixedText(scene.label, StoredNameLength);
        record.Write(scene.value);
        record.Write(scene.withParameters);
        TRY(WriteCheckedBlock(file, record));
    }
    return S_OK;
}

HRESULT CLocalSceneParam::ReadScenes(File& file) {
    m_scenes.clear();
    std::array<std::byte, ScenesHeadSize> head;
    TRY(ReadCheckedBlock(file, head));
    ByteReader headReader(head);
    if (headReader.Read<SaveTag>() != ScenesTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    headReader.Read<std::uint32_t>();  // its version says nothing
    for (auto count = headReader.Read<std::uint32_t>(); count > 0; --count) {
        std::array<std::byte, SceneSize> record;
        TRY(ReadCheckedBlock(file, record));
        ByteReader reader(record);
        SSceneRecord scene;
        scene.scenarioName = reader.ReadFixedText(StoredNameLength);
        scene.label = reader.ReadFixedText(StoredNameLength);
        scene.value = reader.Read<std::uint32_t>();
        scene.withParameters = reader.Read<std::uint8_t>();
        PushScene(scene);
    }
    return S_OK;
}
