// What becomes of the chosen slot: the questions before, and saving, loading and deleting.
#include <algorithm>

#include "InputSetup.h"
#include "MsgBox.h"
#include "SaveComment.h"
#include "app/Log.h"
#include "savecontrol/GlobalSave.h"
#include "savecontrol/SaveThumbnail.h"
#include "savedatawindow/SaveDataWindowWork.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/Dialogs.h"

void CTWork_SaveDataWindow::Ask(std::u16string_view text, std::uint32_t confirm, Operation operation, bool silent) {
    m_items->Enable(false);
    m_state = State::Asking;
    m_operation = operation;
    m_answer = 0;
    if (text.empty()) {
        m_answer = AnswerYes;
        return;
    }
    // At the title there is no game to lose; but whoever chooses an empty place there may have meant another one.
    const bool isSafe = confirm == Confirm::Load && m_param.noMenu && GetRecord(m_position).exists;
    const HRESULT hr = QueryDialogEsCreate(m_dialog, m_task,
                                           YesOrCancel({.text = text,
                                                        .defaultButton = isSafe ? AnswerYes : CancelButton,
                                                        .confirm = confirm,
                                                        .movePriority = MovePriority::Screen,
                                                        .drawPriority = DrawPriority::ScriptDialog,
                                                        .silent = silent}),
                                           m_answer, &m_byMouse);
    if (LogHr(hr) == S_FALSE) {  // the player doesn't want to be asked
        m_answer = AnswerYes;
    }
}

void CTWork_SaveDataWindow::Tell(std::u16string_view text) {
    LogHr(MessageDialogInterCreate({.text = text}, &m_byMouse));
}

/// The slot's file may have changed.
void CTWork_SaveDataWindow::ReadAgain(CSaveDataInfo2& record) {
    if (IsManualPage()) {
        record.Invalidate();
    }
    LogHr(RefreshPage());
}

// Saving.

void CTWork_SaveDataWindow::AskSave() {
    const SSlotAttributes attributes = LocalSaveGetAttributes(GetRecord(m_position).info.slot);
    if (attributes.exists && !attributes.isFolder && attributes.isReadOnly) {
        Tell(Format(u"%s 的記錄資料禁止覆蓋。\n無法進行儲存。", GetLabel()));
        return;
    }
    const bool isFree = !attributes.exists || attributes.isFolder;
    Ask(isFree ? u"" : Format(u"%s 是否決定要覆蓋這個記錄？", GetLabel()), Confirm::Save,
        &CTWork_SaveDataWindow::SaveChosenSlot);
}

void CTWork_SaveDataWindow::SaveChosenSlot() {
    CSaveDataInfo2& record = GetRecord(m_position);
    const std::uint32_t slot = record.info.slot;
    const SSlotAttributes attributes = LocalSaveGetAttributes(slot);
    if (attributes.isFolder) {
        MsgBox(MB_ICONSTOP, u"因為發現與%s 的記錄檔相同的目錄存在，無法製作儲存檔案。\n", GetLabel());
    } else if (attributes.isReadOnly) {
        Tell(Format(u"%s 的記錄檔禁止進行覆蓋。", GetLabel()));
    } else if (TakeComment(record)) {
        if (const HRESULT hr = WriteSlot(slot); Failed(hr)) {
            LocalSaveReportError(hr, static_cast<std::int32_t>(slot) - 1);
        } else {
            TheSystemInf.SetNewestSlot(static_cast<std::int32_t>(slot));
            LogHr(SystemInfSave());
            LogHr(GlobalSaveSave());
            PlaySystemSe(SystemSe::Saved);
            if (m_param.gameClear) {  // one save of a finished game is enough
                Tell(Format(u"%s 的記錄已經儲存。", GetLabel()));
                return Leave(false);
            }
        }
        ReadAgain(record);
    }
    ReturnToInput();
}

/// False when the player would rather not save.
bool CTWork_SaveDataWindow::TakeComment(const CSaveDataInfo2& record) {
    LocalSaveTakeSceneTitle();
    SLocalSaveHeader& header = LocalSaveCurrentHeader();
    std::u16string comment = record.exists ? record.info.header.comment : u"";
    const bool asks = TheSystemInf.IsSaveCommentEnabled() && !AppIsControllerInHand();
    const HRESULT hr = asks ? AskSaveComment(record.info.slot, header.title, comment) : S_OK;
    if (hr == E_CANCELLED) {
        return false;
    }
    if (Failed(hr)) {
        LogPrint(Here(), LogType::Warning, u"saved without a comment");
        comment.clear();
    }
    header.comment = comment;
    return true;
}

HRESULT CTWork_SaveDataWindow::WriteSlot(std::uint32_t slot) {
    CSSurface* const picture = Succeeded(SaveDataMakeThumbnail()) ? &SaveDataThumbnail() : nullptr;
    SLocalSaveHeader& header = LocalSaveCurrentHeader();
    std::uint8_t& flags = header.flags;
    flags = static_cast<std::uint8_t>(m_param.gameClear ? flags | SLocalSaveHeader::GameClearFlag
                                                        : flags & ~SLocalSaveHeader::GameClearFlag);
    const HRESULT hr = LocalSaveSaveSlot(slot, picture);
    flags = static_cast<std::uint8_t>(flags & ~SLocalSaveHeader::GameClearFlag);
    header.comment.clear();  // it is for this save alone
    if (Succeeded(hr) && !m_param.gameClear) {
        LocalSaveKeepGame();  // "continue" leads there, too
    }
    return Failed(hr) ? LogHr(hr) : hr;
}

// Loading: the opener does it, once the file is found to be intact.

void CTWork_SaveDataWindow::AskLoad() {
    const bool isThere = LocalSaveIsSlotFile(GetRecord(m_position).info.slot);
    Ask(Format(isThere ? u"是否要讀取 %s 的記錄檔？" : u"%s 的記錄檔並不存在。\n是否要從頭開始遊戲？", GetLabel()),
        Confirm::Load, &CTWork_SaveDataWindow::LoadChosenSlot);
}

void CTWork_SaveDataWindow::LoadChosenSlot() {
    CSaveDataInfo2& record = GetRecord(m_position);
    const std::uint32_t slot = record.info.slot;
    const bool isThere = LocalSaveIsSlotFile(slot);
    if (isThere && !LocalSaveCheckSlot(slot)) {
        record.isHeaderValid = false;
        ReadAgain(record);
        ReturnToInput();
        return;
    }
    if (!isThere && !m_param.noSave) {
        LocalSaveKeepGame();  // the start of the new game makes an automatic save of it
    }
    TheSystemInf.SetLastSlot(slot);
    m_param.resultSlot = isThere ? static_cast<std::int32_t>(slot) : SSaveDataWindowParam::FromBeginning;
    PlaySystemSe(SystemSe::Load);
    Leave(true);
}

// Deleting.

void CTWork_SaveDataWindow::AskDelete() {
    const SSlotAttributes attributes = LocalSaveGetAttributes(GetRecord(m_position).info.slot);
    if (!attributes.exists || attributes.isFolder) {
        MsgBox(MB_ICONSTOP, u"%s 的記錄檔並不存在。", GetLabel());
    } else if (attributes.isReadOnly) {
        Tell(Format(u"%s 的記錄檔禁止進行覆蓋。\n無法刪除記錄檔。", GetLabel()));
    } else {
        Ask(Format(u"%s 是否決定要刪除這個記錄檔？", GetLabel()), Confirm::DeleteSave, &CTWork_SaveDataWindow::Delete,
            false);
    }
}

void CTWork_SaveDataWindow::Delete() {
    CSaveDataInfo2& record = GetRecord(m_position);
    if (!LocalSaveDeleteSlot(record.info.slot)) {
        MsgBox(MB_ICONSTOP, u"檔案 \"%s\" 刪除失敗。", LocalSaveGetSlotPath(record.info.slot));
    }
    ReadAgain(record);
    ReturnToInput();
}

void CTWork_SaveDataWindow::ReturnToMenu() {
    m_param.mode = SaveWindowMode::ReturnToMenu;
    Leave(true);
}
