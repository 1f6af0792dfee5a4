#include "BattleDrawSong.h"

#include <algorithm>

#include "BattleFlow.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleHudArt.h"
#include "battlecommon/BattleParam.h"
#include "soundcontrol/SoundControl.h"
#include "windowcontrol/AdvWindow.h"

namespace {

constexpr std::uint32_t FadeTime = 1200;

class CWork_BattleDrawSong : public CWork_Battle {
public:
    explicit CWork_BattleDrawSong(std::int32_t ownSide) : m_side(static_cast<std::size_t>(ownSide)) {}

    STaskResult StepStart(CTaskInfo& task) {
        const std::int32_t song = Song();
        m_song = std::ranges::find(SongArt::Songs, song, &SongArt::SSong::track);
        if (song > 0) {
            BattlePlayBgm(song);
        }
        SetFade(FadeTime, 0, 1);
        task.Show();
        task.SetStep(WorkProc<&CWork_BattleDrawSong::StepFadeIn>);
        return TaskResult_Yield;
    }
    STaskResult StepFadeIn(CTaskInfo& task) { return Fade(task, WorkProc<&CWork_BattleDrawSong::StepPlaying>); }
    STaskResult StepPlaying(CTaskInfo& task) {
        if (Song() == 0) {
            RestoreMusic();
            SetFade(FadeTime, 1, 0);
            task.SetStep(WorkProc<&CWork_BattleDrawSong::StepFadeOut>);
        }
        return TaskResult_Yield;
    }
    STaskResult StepFadeOut(CTaskInfo& task) { return Fade(task, WorkProc<&CWork_BattleDrawSong::StepEnd>); }
    STaskResult StepStop(CTaskInfo& task) {
        RestoreMusic();
        return StepEnd(task);
    }
    STaskResult StepEnd(CTaskInfo& task) {
        ClearSong();
        return BattleTaskEndStep(task);
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        if (m_song == SongArt::Songs.end() || IsDrownedOut() || IsPlaceTaken()) {
            return TaskResult_Yield;
        }
        return BattleDrawElement([this]() -> HRESULT {
            constexpr std::int32_t X = 544, Y = 400, Width = 256, Height = 32;
            const std::uint8_t alpha = ToAlpha(fade.Value());
            TRY(BattleDrawOne(BattleImage::SongGradient,
                              BattlePiece(X, Y, BattleCell(0, m_song->stripTop, Width, Height)), alpha));
            return BattleDrawOne(BattleImage::Song, BattlePiece(X, Y, BattleCell(0, m_song->titleTop, Width, Height)),
                                 alpha);
        });
    }

private:
    std::int32_t Song() const {
        const CBattleParam* const param = GetBattleParam();
        return param ? param->song.at(m_side) : 0;
    }
    /// The other side's song plays, and its title has the same place.
    bool IsDrownedOut() const {
        const CBattleParam* const param = GetBattleParam();
        const std::int32_t otherSong = param ? param->song.at(1 - m_side) : 0;
        return otherSong > 0 && SoundIsBgmPlaying(otherSong) && !SoundIsBgmPlaying(m_song->track);
    }
    /// A skill's description stands there, or the picture of whoever speaks or is asked for a reaction.
    static bool IsPlaceTaken() {
        const CTaskInfo* const window = BattleGetTaskSlot(BattleSlot::MessageWindow);
        return BattleGetTaskSlot(BattleSlot::SelectInfo) || BattleGetTaskSlot(BattleSlot::Interrupt) ||
               (window && (AdvWindowIsShown(window) || AdvWindowIsMoving(window)));
    }
    void ClearSong() {
        if (CBattleParam* const param = GetBattleParam()) {
            param->song.at(m_side) = 0;
        }
    }
    void RestoreMusic() {
        if (const CBattleParam* const param = GetBattleParam()) {
            const std::int32_t otherSong = param->song.at(1 - m_side);
            BattlePlayBgm(otherSong > 0 ? otherSong : param->bgm);
        }
        ClearSong();
    }
    STaskResult Fade(CTaskInfo& task, TaskProc next) {
        if (BattleIsSkipPressed(true)) {
            fade.Finish();
        }
        if (!StepAll(fade)) {
            task.SetStep(next);
        }
        return TaskResult_Yield;
    }

    const std::size_t m_side;
    decltype(SongArt::Songs)::const_iterator m_song = SongArt::Songs.end();
};

BattleSlot SlotOf(std::int32_t side) {
    return OfSide(BattleSlot::Song0, BattleSlot::Song1, side);
}

}  // namespace

HRESULT TMake_BattleDrawSong(CTaskInfo& parent, std::int32_t side) {
    const CBattleParam* const param = GetBattleParam();
    if ((side != 0 && side != 1) || !param) {
        return LogFail(E_INVALIDARG);
    }
    const BattleSlot slot = SlotOf(side);
    if (BattleTaskCreate<CWork_BattleDrawSong>(slot, {}, side)) {
        BattleTaskStart<&CWork_BattleDrawSong::StepStart, &CWork_BattleDrawSong::Draw>(parent, slot);
        return S_OK;
    }
    const std::int32_t song = param->song.at(static_cast<std::size_t>(side));
    if (song > 0 && !SoundIsBgmPlaying(song)) {
        CTaskInfo* const task = BattleGetTaskSlot(slot);
        task->SetStep(WorkProc<&CWork_BattleDrawSong::StepStart>);
        task->Hide();
    }
    return S_OK;
}

void TCtrlChild_BattleSong_Switch(std::int32_t side, bool restoreMusic) {
    if (CTaskInfo* const task = BattleGetTaskSlot(SlotOf(side))) {
        task->SetStep(restoreMusic ? WorkProc<&CWork_BattleDrawSong::StepStop>
                                   : WorkProc<&CWork_BattleDrawSong::StepEnd>);
    }
}

bool TCtrlChild_BattleSong_Exists(std::int32_t side) {
    return BattleGetTaskSlot(SlotOf(side)) != nullptr;
}

void TCtrlChild_BattleSong_ClearSong(std::int32_t side) {
    CBattleParam* const param = GetBattleParam();
    if (param && TCtrlChild_BattleSong_Exists(side)) {
        param->song.at(static_cast<std::size_t>(side)) = 0;
    }
}
