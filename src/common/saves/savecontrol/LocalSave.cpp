#include "savecontrol/LocalSave.h"

#include <algorithm>

#include "AppFolders.h"
#include "AppStrings.h"
#include "ExitErrorReport.h"
#include "MsgBox.h"
#include "app/CheckedBlock.h"
#include "app/Log.h"
#include "app/PlayTime.h"
#include "savecontrol/GlobalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "savecontrol/LocalSaveDeque.h"
#include "savecontrol/LocalSaveFile.h"
#include "savecontrol/SaveThumbnail.h"
#include "savecontrol/SaveTime.h"
#include "savecontrol/SaveWriter.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"

std::uint32_t TheRestoreSlot = 0;

namespace {

constexpr std::uint32_t HighestDifficulty = 3;
constexpr std::int32_t NoNewestSlot = -1;

CLocalSaveData* registered = nullptr;
SLocalSaveHeader currentHeader;
bool isAnotherKept = false;  ///< InterruptSlot may hold a game that was left for the running one.
/// How often the game was kept since keeping last failed. The latest time may still fail: from 2 on it has worked in
/// between, and the player is told of the next failure, too.
std::uint32_t keptSinceFailure = 2;

/// Nothing can be saved without the running game, or without tasks that know how it stands.
HRESULT CheckReady() {
    return registered && TheTaskController ? S_OK : LogFail(E_NOT_INITIALISED);
}

/// The running game as a slot's file. Every task stores its state first.
HRESULT PackGame(CSSurface* thumbnail, std::vector<std::byte>& content) {
    TRY(CheckReady());
    currentHeader.saveTime = SaveTimeFrom(Clock::LocalTime());
    TRY(LogHr(TheTaskController->BroadcastSave()));
    TRY(registered->SetSaveInfo(currentHeader));
    return LocalSavePackFile(currentHeader, thumbnail, *registered, content);
}

/// A game that was left for the running one becomes the newest automatic save. While that fails, nothing may take its
/// slot; only a damaged one is given up.
HRESULT MoveEarlierGame() {
    TheSaveWriter.Wait();
    const HRESULT hr = LocalSaveIsSlotFile(InterruptSlot) ? TheAutoSaves.TakeOver(InterruptSlot) : S_OK;
    isAnotherKept = Failed(hr) && !IsDamage(hr);
    return isAnotherKept ? hr : S_OK;
}

void TellFailure(HRESULT hr) {
    if (std::exchange(keptSinceFailure, 0) > 1) {
        LocalSaveReportError(hr, -1);
    }
}

std::u16string_view Reason(HRESULT hr) {
    switch (hr) {
        case E_ACCESS_DENIED:
            return u"儲存檔案的權限不足。\n";
        case E_SHARING_VIOLATION:
            return u"檔案正被其他程式使用中，因此無法進行更改。\n";
        case E_DISK_FULL:
            return u"儲存硬碟的容量不足。\n";
        case E_READ_ONLY:
            return u"儲存檔案為唯讀。\n";
        default:
            return u"";
    }
}

}  // namespace

Path LocalSaveGetSlotPath(std::uint32_t slot) {
    return AppFolders().save + Format(SlotSaveFilePattern, slot);
}

SSlotAttributes LocalSaveGetAttributes(std::uint32_t slot) {
    if (slot == 0) {
        return {};
    }
    const Path path = LocalSaveGetSlotPath(slot);
    const bool isFolder = FolderExists(path);
    return {isFolder || FileExists(path), isFolder, FileIsReadOnly(path)};
}

bool LocalSaveIsSlotFile(std::uint32_t slot) {
    const SSlotAttributes attributes = LocalSaveGetAttributes(slot);
    return attributes.exists && !attributes.isFolder;
}

HRESULT LocalSaveOpenSlotFile(File& file, std::uint32_t slot) {
    return slot == 0 ? LogFail(E_INVALIDARG) : LogHr(file.Open(LocalSaveGetSlotPath(slot), FileMode::Read));
}

HRESULT LocalSaveVerifySlot(std::uint32_t slot) {
    return slot == 0 ? LogFail(E_INVALIDARG) : LocalSaveVerifyFile(LocalSaveGetSlotPath(slot));
}

bool LocalSaveCheckSlot(std::uint32_t slot) {
    if (Succeeded(LocalSaveVerifySlot(slot))) {
        return true;
    }
    MsgBox(MB_ICONSTOP, u"儲存進度的讀取失敗。\n儲存進度檔案可能已經損壞。\nfile=%u\n", slot);
    return false;
}

bool LocalSaveHoldSameGame(std::uint32_t first, std::uint32_t second) {
    std::vector<std::byte> game, other;
    return LocalSaveIsSlotFile(first) && LocalSaveIsSlotFile(second) &&
           Succeeded(LocalSaveReadForComparison(LocalSaveGetSlotPath(first), game)) &&
           Succeeded(LocalSaveReadForComparison(LocalSaveGetSlotPath(second), other)) && game == other;
}

bool LocalSaveDeleteSlot(std::uint32_t slot) {
    if (slot == 0) {
        LogFail(E_INVALIDARG);
        return false;
    }
    if (TheSystemInf.GetNewestSlot() == static_cast<std::int32_t>(slot)) {
        TheSystemInf.SetNewestSlot(NoNewestSlot);
    }
    const bool isDeleted = Succeeded(LogHr(DeleteFile(LocalSaveGetSlotPath(slot))));
    if (isDeleted) {
        TheAutoSaves.Forget(slot);
        TheQuickSaves.Forget(slot);
    }
    return isDeleted;
}

HRESULT LocalSaveRegisterData(CLocalSaveData& data) {
    TRY(LogHr(data.Initialize()));
    registered = &data;
    return S_OK;
}

void LocalSaveReleaseData() {
    if (registered) {
        LogHr(registered->Reset());
        registered = nullptr;
    }
    SaveDataReleaseThumbnails();
    LocalSaveFinishKeeping();
}

void LocalSaveResetState() {
    if (registered) {
        CLocalSavePrivateData& game = registered->GetPrivateDataSet().GetCurrent();
        for (const SavePart part : {SavePart::SceneParam, SavePart::Variables, SavePart::TextInfo}) {
            LogHr(game.ResetPart(part));
        }
    }
    currentHeader = {};
}

SLocalSaveHeader& LocalSaveCurrentHeader() {
    return currentHeader;
}

void LocalSaveAddPlayTime(std::uint32_t milliseconds) {
    currentHeader.playTime =
        std::min(std::min(currentHeader.playTime, LongestPlayTime) + milliseconds, LongestPlayTime);
}

void LocalSaveSetDifficulty(std::uint32_t difficulty) {
    currentHeader.difficulty = static_cast<std::uint8_t>(std::min(difficulty, HighestDifficulty));
}

std::uint32_t LocalSaveGetDifficulty() {
    return currentHeader.difficulty;
}

void LocalSaveTakeSceneTitle() {
    if (!registered) {
        LogFail(E_NOT_INITIALISED);
        return;
    }
    currentHeader.title = registered->GetPrivateDataSet().GetCurrent().GetSceneParam().GetSaveTitle();
}

HRESULT LocalSaveLoadSlot(std::uint32_t slot) {
    if (slot == 0) {
        return LogFail(E_INVALIDARG);
    }
    if (!registered) {
        return LogFail(E_NOT_INITIALISED);
    }
    TRY(LocalSaveReadFile(LocalSaveGetSlotPath(slot), currentHeader, *registered));
    LocalSaveSetDifficulty(currentHeader.difficulty);  // tables are chosen by it, and a file can hold anything
    currentHeader.comment.clear();                     // it belongs to the loaded save, not to the next one
    return S_OK;
}

HRESULT LocalSaveSaveSlot(std::uint32_t slot, CSSurface* thumbnail) {
    if (slot == 0) {
        DebugMsgBox(Here(), MB_ICONSTOP, u"Local儲存無法在index 為零的狀態下。");
        return E_INVALIDARG;
    }
    if (slot == InterruptSlot && isAnotherKept) {
        TRY(MoveEarlierGame());
    }
    std::vector<std::byte> content;
    TRY(PackGame(thumbnail, content));
    TheSaveWriter.Wait();
    TRY(LogHr(ReplaceFile(LocalSaveGetSlotPath(slot), content)));
    TheSystemInf.SetLastSlot(slot);
    return S_OK;
}

HRESULT LocalSaveKeepInSlot(CLocalSaveInfo& place, CSaveWriter::Result& written) {
    std::vector<std::byte> content;
    File packed;
    TRY(PackGame(nullptr, content));
    TRY(LogHr(packed.OpenInMemory()));
    TRY(LogHr(packed.Write(content.data(), content.size())));
    TRY(LogHr(packed.Seek(0, SeekFrom::Start)));
    TRY(place.Read(packed));
    written = TheSaveWriter.Write(LocalSaveGetSlotPath(place.slot), std::move(content));
    TheSystemInf.SetLastSlot(place.slot);
    return S_OK;
}

// Keeping the game.

void LocalSaveKeepGame() {
    if (ExitErrorIsPending()) {  // an error ends the game: going on from here might lead to it again
        return;
    }
    if (const HRESULT hr = isAnotherKept ? MoveEarlierGame() : S_OK; Failed(hr)) {
        return TellFailure(hr);
    }
    LocalSaveTakeSceneTitle();
    const bool hasPicture = SaveDataHasCapture() && Succeeded(SaveDataMakeThumbnail());
    std::vector<std::byte> content;
    if (Succeeded(LogHr(PackGame(hasPicture ? &SaveDataThumbnail() : nullptr, content)))) {
        TheSaveWriter.Write(LocalSaveGetSlotPath(InterruptSlot), std::move(content));
        GlobalSaveKeep();
        ++keptSinceFailure;
    }
}

void LocalSaveKeepEarlierGame() {
    MayFail(MoveEarlierGame());  // if that fails, LocalSaveKeepGame tries again
}

void LocalSaveKeepChange() {
    if (TheTaskController) {
        MayFail(TheTaskController->BroadcastMessage(TaskMsg_GameChanged, 0));
    }
}

void LocalSaveTellFailedKeeping() {
    const HRESULT hr = TheSaveWriter.TakeFailure();
    if (Succeeded(hr)) {
        return;
    }
    TheSaveWriter.Wait();
    LocalSaveInitRotations();  // they list a save that wasn't written
    TellFailure(hr);
}

void LocalSaveFinishKeeping() {
    TheSaveWriter.Wait();
    LocalSaveTellFailedKeeping();
}

void LocalSaveBeginFromTitle(std::uint32_t slot) {
    TheRestoreSlot = slot;
    isAnotherKept = slot != InterruptSlot && !LocalSaveHoldSameGame(slot, InterruptSlot);
}

bool LocalSaveReadSlotHeader(std::uint32_t slot, SLocalSaveHeader& header) {
    File file;
    return LocalSaveIsSlotFile(slot) && Succeeded(LocalSaveOpenSlotFile(file, slot)) &&
           Succeeded(LocalSaveReadHeader(file, header));
}

std::uint32_t LocalSaveFindNewest(bool finished) {
    if (!finished && LocalSaveIsSlotFile(InterruptSlot)) {
        return InterruptSlot;  // even if the clock was changed; if it is damaged, the player is told when he goes on
    }
    std::uint32_t newest = 0;
    std::uint64_t newestTime = 0;
    for (std::uint32_t slot = 1; slot < InterruptSlot; ++slot) {
        SLocalSaveHeader header;
        const bool isReadable = LocalSaveReadSlotHeader(slot, header);
        const bool isFinished = (header.flags & SLocalSaveHeader::GameClearFlag) != 0;
        if (isReadable && isFinished == finished && header.saveTime >= newestTime) {
            newest = slot;
            newestTime = header.saveTime;
        }
    }
    return newest;
}

HRESULT LocalSaveSaveWithTitle(std::u16string_view title, std::u16string_view comment, std::uint32_t slot) {
    TRY(CheckReady());
    if (slot == 0) {
        return LogFail(E_INVALIDARG);
    }
    if (!title.empty()) {
        registered->GetPrivateDataSet().GetCurrent().GetSceneParam().SetSaveTitle(title);
    }
    LocalSaveTakeSceneTitle();
    if (!comment.empty()) {
        currentHeader.comment = comment.substr(0, SLocalSaveHeader::CommentLength);
    }
    TRY(SaveDataMakeThumbnail());
    if (const HRESULT hr = LocalSaveSaveSlot(slot, &SaveDataThumbnail()); Failed(hr)) {
        LocalSaveReportError(hr, -1);
        return S_FALSE;
    }
    LogHr(SystemInfSave());
    LogHr(GlobalSaveSave());
    return S_OK;
}

HRESULT LocalSaveAppendHistory(CSSurface* thumbnail) {
    TRY(CheckReady());
    TRY(LogHr(TheTaskController->BroadcastSave()));
    CLocalSavePrivateDataSet& states = registered->GetPrivateDataSet();
    TRY(registered->SetSaveInfo(currentHeader));
    states.GetCurrent().header.saveTime = currentHeader.saveTime;
    if (thumbnail) {
        TRY(states.SetThumbnail(*thumbnail));
    }
    if (const HRESULT hr = registered->AppendHistory(); Failed(hr)) {
        MsgBox(MB_ICONSTOP, u"無法追加History。[0x%08x]", hr);
    }
    return S_OK;
}

void LocalSaveReportUnusable() {
    MsgBox(MB_ICONSTOP, u"無法從這個儲存進度繼續遊戲。\n返回遊戲選單。");
}

void LocalSaveReportError(HRESULT hr, std::int32_t index) {
    if (index < 0) {
        MsgBox(MB_ICONSTOP, u"儲存檔案的寫入失敗。\n%s", Reason(hr));
    } else {
        MsgBox(MB_ICONSTOP, u"儲存檔案的寫入失敗。\n%sfile=%u\n", Reason(hr), index + 1);
    }
}
