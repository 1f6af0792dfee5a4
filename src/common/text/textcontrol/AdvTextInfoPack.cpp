#include "textcontrol/AdvTextInfoPack.h"

#include <algorithm>

#include "app/DataChunk.h"

namespace {

constexpr std::string_view Tag = "ATxI";
constexpr std::size_t FieldsSize = 441;  ///< With the tag, up to the voices.
constexpr std::size_t VoiceCountOffset = 8;
constexpr std::uint32_t StartsWithNameBit = 1;

/// Calls the function with everything that is a chunk of its own, in the file's order, until one fails.
template <typename Pack, typename Function>
HRESULT ForEachChunk(Pack& pack, Function&& function) {
    HRESULT hr = S_OK;
    const auto next = [&](auto&... chunks) { ((hr = Failed(hr) ? hr : function(chunks)), ...); };
    next(pack.text, pack.commandRuby, pack.lineRuby, pack.hyperlinks, pack.spareHyperlinks, pack.fonts, pack.spareFonts,
         pack.indents, pack.defaultColors);
    return hr;
}

}  // namespace

void CAdvTextInfoPack::Clear() {
    MayFail(ForEachChunk(*this, [](auto& chunk) {
        chunk.Clear();
        return S_OK;
    }));
    startsWithName = false;
    m_voices.clear();
    m_textNumber = 0;
    textColorId = -1;
    textFace = FromSkin;
    facePicture = 0;
    charEffect = 0;
    UpdateCursor();
}

HRESULT CAdvTextInfoPack::CopyFrom(const CAdvTextInfoPack& other) {
    if (&other == this) {
        return LogFail(E_INVALIDARG);
    }
    *this = other;
    return S_OK;
}

void CAdvTextInfoPack::Commit() {
    text.SetMark();
    lineRuby.Commit();
    indents.Commit();
    defaultColors.Commit();
}

void CAdvTextInfoPack::UpdateCursor() {
    cursor = {};
    const std::vector<std::string>& records = text.GetRecords();
    if (!records.empty()) {
        cursor.line = static_cast<std::uint16_t>(records.size() - 1);
        cursor.column = static_cast<std::uint16_t>(std::max(TbtsCountChars(records.back()), 0));
        cursor.offset = static_cast<std::uint32_t>(records.back().size());
    }
}

HRESULT CAdvTextInfoPack::AddVoice(std::uint32_t voice) {
    if (voice == 0 || std::ranges::find(m_voices, voice) != m_voices.end()) {
        return S_OK;
    }
    if (m_voices.size() == MaxVoices) {
        return LogFail(E_FAIL);
    }
    m_voices.push_back(voice);
    return S_OK;
}

HRESULT CAdvTextInfoPack::SetTextRef(std::uint32_t textNumber, std::u16string_view scenarioName) {
    m_textNumber = textNumber;
    m_scenarioName = scenarioName.substr(0, MaxScenarioName);
    return scenarioName.size() > MaxScenarioName ? LogFail(E_INSUFFICIENT_BUFFER) : S_OK;
}

HRESULT CAdvTextInfoPack::SetSkinName(std::u16string_view name) {
    if (name.size() > MaxSkinName) {
        return LogFail(E_INVALIDARG);
    }
    m_skinName = name;
    return S_OK;
}

HRESULT CAdvTextInfoPack::Write(File& file) const {
    ByteWriter fields;
    fields.WriteText(Tag);
    fields.Write(startsWithName ? StartsWithNameBit : 0u);
    fields.Write(static_cast<std::uint32_t>(m_voices.size()));
    fields.Write(m_textNumber);
    fields.WriteFixedText(m_scenarioName, MaxScenarioName + 1);
    fields.Write(m_modeWord);
    fields.Write(feedMode);
    fields.Write(textColorId);
    fields.Write(textFace);
    fields.Write(windowPosition);
    fields.Write(windowSize);
    fields.WriteFixedText(m_skinName, MaxSkinName + 1);
    fields.Write(facePicture);
    fields.Write(charEffect);
    fields.WriteBytes(std::as_bytes(std::span(m_voices)));

    CDataChunk chunk;
    TRY(LogHr(chunk.Begin(file)));
    TRY(LogHr(WriteCheckedBlock(file, fields)));
    TRY(LogHr(ForEachChunk(*this, [&](const auto& part) { return part.Write(file); })));
    TRY(LogHr(chunk.End()));
    return S_OK;
}

HRESULT CAdvTextInfoPack::Read(File& file) {
    CAdvTextInfoPack pack;
    std::uint32_t size = 0;
    TRY(LogHr(CDataChunk::ReadHeader(file, size)));
    TRY(LogHr(pack.ReadFields(file)));
    TRY(LogHr(ForEachChunk(pack, [&](auto& part) { return part.Read(file); })));
    *this = std::move(pack);
    return S_OK;
}

HRESULT CAdvTextInfoPack::ReadFields(const File& file) {
    // The number of voices stands before them, and the CRC behind them.
    std::uint32_t voiceCount = 0;
    TRY(LogHr(file.Seek(VoiceCountOffset, SeekFrom::Current)));
    TRY(LogHr(file.Read(&voiceCount, sizeof(voiceCount))));
    TRY(LogHr(file.Seek(-static_cast<std::int64_t>(VoiceCountOffset + sizeof(voiceCount)), SeekFrom::Current)));
    if (voiceCount > MaxVoices) {
        return LogFail(E_FILE_CORRUPT);
    }
    std::vector<std::byte> block(FieldsSize + voiceCount * sizeof(std::uint32_t));
    TRY(ReadCheckedBlock(file, block));
    ByteReader fields(block);
    if (fields.ReadText(Tag.size()) != Tag) {
        return LogFail(E_FILE_CORRUPT);
    }
    startsWithName = (fields.Read<std::uint32_t>() & StartsWithNameBit) != 0;
    m_voices.resize(fields.Read<std::uint32_t>());
    m_textNumber = fields.Read<std::uint32_t>();
    m_scenarioName = fields.ReadFixedText(MaxScenarioName + 1).substr(0, MaxScenarioName);
    m_modeWord = fields.Read<std::uint32_t>();
    feedMode = fields.Read<std::uint8_t>();
    textColorId = fields.Read<std::int32_t>();
    textFace = fields.Read<std::int32_t>();
    windowPosition = fields.Read<POINT>();
    windowSize = fields.Read<SIZE>();
    m_skinName = fields.ReadFixedText(MaxSkinName + 1).substr(0, MaxSkinName);
    facePicture = fields.Read<std::int32_t>();
    charEffect = fields.Read<std::int32_t>();
    for (std::uint32_t& voice : m_voices) {
        voice = fields.Read<std::uint32_t>();
    }
    return S_OK;
}

void JoinTextInfoSavePart() {
    SavePartJoin(TextInfoSavePart, {.write = &CAdvTextInfoPack::Write,
                                    .read = &CAdvTextInfoPack::Read,
                                    .clear = &CAdvTextInfoPack::Clear,
                                    .copy = &CAdvTextInfoPack::CopyFrom,
                                    .initialise = [](CAdvTextInfoPack& pack) { return pack.SetSkinName(u"Normal"); },
                                    .startStory = &CAdvTextInfoPack::Clear});
}
