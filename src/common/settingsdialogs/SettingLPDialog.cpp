#include "SettingLPDialog.h"

#include <algorithm>

#include "app/Log.h"
#include "dialogs/DialogRun.h"
#include "dialogs/MessageBox.h"
#include "text/Format.h"

namespace {

constexpr std::int32_t ResetAll = 1118, ResetPage = 1119, PageTree = 1142, PageArea = 1143, HelpField = 1307;
constexpr std::u16string_view Title = u"環境設定";

constexpr SSettingHelpEntry Help[] = {
    {{IDOK}, u"儲存變更的設定並關閉對話框。"},
    {{IDCANCEL}, u"關閉環境設定。\n並放棄修改的設定。"},
    {{PageTree}, u"在此選擇不同分類的設定頁。"},
    {{ResetAll}, u"將全部的設定都恢復到預設值。"},
    {{ResetPage}, u"將現在正顯示的設定內容恢復到初期值。"},
};

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source{
        170, Title,
        Column(
            {Row({Control(PartKind::Tree, PageTree).Sized(190), Control(PartKind::PageArea, PageArea).Sized(560, 500)})
                 .Filling(),
             Group(u"說明", {Control(PartKind::Note, HelpField).Sized(0, 90)}),
             Row({PushButton(ResetAll, u"全部初始化(&X)"), PushButton(ResetPage, u"本頁內容初始化(&U)"),
                  Text({}).Filling(), PushButton(IDOK, u"OK").Sized(90), PushButton(IDCANCEL, u"取消").Sized(90)})})};
    return source;
}

const DialogTemplate& BlankPage() {
    static const DialogTemplate source{171, {}, DialogParts::Column({})};
    return source;
}

}  // namespace

CSettingLPDialog::CSettingLPDialog(ISettingLPClient& client, std::vector<SSettingPageEntry> pages,
                                   std::int32_t firstPage, Buttons buttons)
    : m_client(client),
      m_pages(std::move(pages)),
      m_firstPage(firstPage),
      m_buttons(buttons),
      m_dialog(Template(), *this),
      m_help(m_dialog, HelpField) {}

bool CSettingLPDialog::RunModal() {
    m_accepted = false;
    if (!RunDialog(m_dialog)) {
        LogFail(E_FAIL);
        return false;
    }
    return m_accepted;
}

bool CSettingLPDialog::OpenModeless() {
    m_accepted = false;
    return OpenDialog(m_dialog);
}

void CSettingLPDialog::Close() {
    if (!m_dialog.IsOpen()) {
        return;
    }
    if (!m_dialog.HasEnded()) {
        m_client.OnCancel(false);
        m_dialog.End(IDCANCEL);
    }
    m_dialog.Close();
}

void CSettingLPDialog::OnInit(Dialog&) {
    m_sheet.Create(m_dialog, PageTree, PageArea, BlankPage(), *this);
    for (const SSettingPageEntry& entry : m_pages) {
        m_sheet.AddPage(entry.page);
    }
    if (m_buttons == Buttons::CloseOnly) {
        m_dialog.Control(IDOK).Show(false);
        m_dialog.Control(IDCANCEL).SetText(u"關閉");
    }
    if (!m_client.OnInit()) {
        LogFail(E_FAIL);
    }
    m_sheet.SelectPage(FindPage(m_firstPage) != nullptr ? m_firstPage : -1);
    m_dialog.Control(PageTree).SetFocus();
}

void CSettingLPDialog::OnDestroy(Dialog&) {
    m_firstPage = m_sheet.GetCurrent();
    m_sheet.Reset();
    m_client.OnDestroy(m_firstPage, m_accepted);
}

void CSettingLPDialog::OnCommand(Dialog&, std::int32_t id) {
    const bool apply = id == IDOK || m_buttons == Buttons::CloseOnly;
    if (apply ? m_client.OnApply() : m_client.OnCancel(true)) {
        m_accepted = id == IDOK;
        m_dialog.End(id);
    }
}

void CSettingLPDialog::OnClick(DialogControl& control) {
    const std::int32_t page = control.GetId() == ResetAll ? ISettingLPClient::AllPages : m_sheet.GetCurrent();
    if (m_client.OnReset(page)) {
        m_sheet.ReloadPage();
    }
}

void CSettingLPDialog::OnPageChanged(std::int32_t newId, std::int32_t /*oldId*/) {
    m_help.Clear();
    const SSettingPageEntry* const entry = FindPage(newId);
    m_dialog.SetTitle(entry != nullptr ? Format(u"%s - [ %s ]", Title, PagePath(entry->page)) : std::u16string(Title));
    m_dialog.Control(ResetPage).Enable(entry != nullptr && entry->canReset);
}

const SSettingPageEntry* CSettingLPDialog::FindPage(std::int32_t id) const {
    const auto found = std::ranges::find(m_pages, id, [](const SSettingPageEntry& entry) { return entry.page.id; });
    return found != m_pages.end() ? &*found : nullptr;
}

std::u16string CSettingLPDialog::PagePath(const SListPropPage& page) const {
    const SSettingPageEntry* const parent = FindPage(page.parent);
    return parent != nullptr ? PagePath(parent->page) + u" > " + std::u16string(page.title)
                             : std::u16string(page.title);
}

void CSettingLPDialog::OnHover(DialogControl& control, bool inside) {
    m_help.Hover(Help, control.GetId(), inside);
}

void CSettingLPDialog::OnTimer(Dialog&, std::int32_t /*timer*/) {
    m_help.Clear();
}
