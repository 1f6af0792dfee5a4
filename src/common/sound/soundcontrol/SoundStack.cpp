#include "soundcontrol/SoundStack.h"

#include "app/ByteReader.h"
#include "app/CheckedBlock.h"
#include "app/Log.h"

AdvSound::CSoundStack TheSoundStack;

namespace AdvSound {

namespace {

constexpr std::string_view Tag = "ASSk";
constexpr std::size_t HeadSize = 8;

}  // namespace

HRESULT CSoundStack::Push(const CSndManager& sounds) {
    if (m_states.size() >= MaxCount) {
        return LogFail(E_FAIL);
    }
    m_states.push_back(sounds.SaveState());
    return S_OK;
}

HRESULT CSoundStack::Pop(CSndManager& sounds, std::uint32_t restore, std::uint32_t fade) {
    if (m_states.empty()) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    sounds.ReturnTo(m_states.back(), restore, fade);
    m_states.pop_back();
    return S_OK;
}

HRESULT CSoundStack::WriteChunk(File& file) const {
    ByteWriter head;
    head.WriteText(Tag);
    head.Write(static_cast<std::uint32_t>(m_states.size()));
    TRY(WriteCheckedBlock(file, head));
    for (const CSndSnapshot& state : m_states) {
        TRY(state.WriteChunk(file));
    }
    return S_OK;
}

HRESULT CSoundStack::ReadChunk(File& file) {
    std::array<std::byte, HeadSize> head;
    TRY(ReadCheckedBlock(file, head));
    ByteReader reader(head);
    const bool known = reader.ReadText(Tag.size()) == Tag;
    const auto count = reader.Read<std::uint32_t>();
    if (!known || count > MaxCount) {
        return LogFail(E_FILE_CORRUPT);
    }
    std::vector<CSndSnapshot> states(count);
    for (CSndSnapshot& state : states) {
        TRY(state.ReadChunk(file));
    }
    m_states = std::move(states);
    return S_OK;
}

}  // namespace AdvSound

void JoinSoundStackSavePart() {
    SavePartJoin(SoundStackSavePart, {.write = &AdvSound::CSoundStack::WriteChunk,
                                      .read = &AdvSound::CSoundStack::ReadChunk,
                                      .clear = &AdvSound::CSoundStack::ClearSlots,
                                      .copy = &AdvSound::CSoundStack::CopyFrom,
                                      .startStory = &AdvSound::CSoundStack::ClearSlots});
}
