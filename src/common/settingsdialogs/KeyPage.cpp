#include <algorithm>

#include "KeyEditBox.h"
#include "SettingPage.h"
#include "app/Log.h"
#include "gameres/GameRes.h"
#include "systemoption/KeyAssignNames.h"

namespace {

constexpr std::int32_t JoystickChoice = 1180, KeyList = 1117, ActionHelp = 1119, KeyLabel = 1158, KeyField = 1153;
constexpr std::int32_t Assign = 1120, Delete = 1154, TakenBy = 1157;
constexpr std::int32_t PadTimer = 1, KeyColumn = 1;
constexpr std::size_t FirstJoystickMap = 1, PadMap = 17;
constexpr COLORREF PlaceholderColor{0xBFBFBF};

constexpr SSettingHelpEntry Help[] = {
    {{JoystickChoice}, u"用GameController來進行設定。"},
    {{KeyList},
     u"Key設定一覽表。\n\n設定新的按鍵時、先連點要分配的操作/機能，然後再到Key(K)設定按鍵。\n"
     u"要移除了原本有分配功能的按鍵，選擇要刪除的按鍵之後點選「刪除」。"},
    {{KeyField, KeyLabel},
     u"查看以及變更按鍵的配置。\n\n這個欄位直接按下按鍵或是GameController 要設定的按鍵。\n"
     u"有先選擇項目的狀態按下「分配」，就會進行新的設定。\n已經設定過的按鍵，無法指定新的設定。"},
    {{Assign}, u"將目前顯示於Key(K)的按鍵分配給選擇的操作/機能。"},
    {{TakenBy, 1325}, u"顯示目前顯示於Key(K)的按鍵設定功能。"},
    {{Delete}, u"將選擇的按鍵設定刪除。"},
};

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source{
        165,
        {},
        Column({DeviceWarning(), Row({Combo(JoystickChoice)}),
                List(KeyList, {{u"操作/機能", 270}, {u"Key", 250}}).Sized(0, 220),
                Group(u"操作/機能的說明", {Control(PartKind::Note, ActionHelp).Sized(0, 40)}),
                Row({Label(KeyLabel, u"Key(&K) :"), Control(PartKind::KeyField, KeyField).Filling(),
                     PushButton(Assign, u"分配(&A)"), PushButton(Delete, u"刪除(&D)")}),
                Row({Label(1325, u"分配過的操作/機能 :"), Label(TakenBy)})})};
    return source;
}

class CKeyPage final : public CSettingPage {
public:
    CKeyPage(SSettingWork& work, SettingDevice device) : CSettingPage(work, {{}, {}, {}, Help}), m_device(device) {}

private:
    void OnInit(Dialog& page) override {
        m_map = m_device == SettingDevice::Keyboard   ? 0
                : m_device == SettingDevice::Joystick ? FirstJoystickMap
                                                      : PadMap;
        ShowDeviceWarning(page, m_device);
        m_box.Attach(page.Control(KeyField), m_device, CKeyEditBox::None, m_work.joysticks);
        page.Control(JoystickChoice).Show(m_device == SettingDevice::Joystick);
        page.Control(JoystickChoice).SetEntries(m_work.joystickNames);
        page.Control(JoystickChoice).Select(0);
        FillList(page);
        ShowRow(page);
        page.StartTimer(PadTimer, CKeyEditBox::PollInterval);
    }
    void OnTimer(Dialog&, std::int32_t) override { m_box.Poll(); }
    void OnKey(DialogControl&, const DialogKey& key) override { m_box.OnKey(key); }
    void OnText(DialogControl& field) override { ShowCaptured(field.GetOwner()); }

    void OnSelect(DialogControl& control) override {
        Dialog& page = control.GetOwner();
        if (control.GetId() == JoystickChoice) {
            const auto joystick = static_cast<std::size_t>(std::max(control.GetSelected(), 0));
            m_map = FirstJoystickMap + joystick;
            m_box.SetJoystick(joystick);
            FillList(page);
            page.Control(KeyList).Select(-1);
            return;
        }
        ShowRow(page);
    }
    void OnListClick(DialogControl& list, const DialogListClick& click) override {
        if (click.row < 0) {
            list.Select(-1);
        }
    }
    void OnListDoubleClick(DialogControl& list, std::int32_t /*row*/) override {
        list.GetOwner().Control(KeyField).SetFocus();
    }
    DialogCellLook GetCellLook(const DialogControl&, std::int32_t row, std::int32_t column) override {
        const SKeyAssign* const entry = EntryAt(row);
        const bool placeholder = column == KeyColumn && entry != nullptr && entry->key.IsUnassigned();
        return {.fill = {}, .text = placeholder ? std::optional(PlaceholderColor) : std::nullopt};
    }
    void OnClick(DialogControl& control) override {
        if (control.GetId() == Assign) {
            AssignKey(control.GetOwner());
        } else if (control.GetId() == Delete) {
            DeleteKey(control.GetOwner());
        }
    }

    CKeyAssignInfo& Map() { return m_work.keys[m_map]; }
    const SKeyAssign* EntryAt(std::int32_t row) const {
        const CKeyAssignInfo::Table& all = m_work.keys[m_map].GetAll();
        return row >= 0 && static_cast<std::size_t>(row) < all.size() ? &*std::next(all.begin(), row) : nullptr;
    }
    const SKeyAssign* Selected(Dialog& page) const { return EntryAt(page.Control(KeyList).GetSelected()); }

    /// The name of an action stands only beside its first key.
    void FillList(Dialog& page) {
        DialogControl::Rows rows;
        std::optional<std::uint64_t> before;
        for (const SKeyAssign& entry : Map().GetAll()) {
            std::u16string key;
            KeyAssignKeyName(key, entry.key);
            rows.push_back(
                {std::u16string(before == entry.action ? std::u16string_view() : GameResGetActionName(entry.action)),
                 std::move(key)});
            before = entry.action;
        }
        page.Control(KeyList).SetRows(std::move(rows));
    }
    void ShowRow(Dialog& page) {
        const SKeyAssign* const entry = Selected(page);
        page.Control(ActionHelp).SetText(entry != nullptr ? GameResGetActionHelp(entry->action) : u"");
        page.Control(Delete).Enable(entry != nullptr && !entry->key.IsUnassigned());
        EnableAll(page, std::array{KeyField, KeyLabel}, entry != nullptr);
        m_box.SetKey({});
    }
    void ShowCaptured(Dialog& page) {
        const SKeyAssignKey& key = m_box.GetKey();
        const std::uint64_t action = key.IsUnassigned() ? 0 : Map().FindActionByKey(key);
        page.Control(TakenBy).SetText(key.IsUnassigned() ? u"" : GameResGetActionName(action));
        page.Control(Assign).Enable(!key.IsUnassigned() && action == 0 && Selected(page) != nullptr);
    }

    void AssignKey(Dialog& page) {
        const SKeyAssign* const selected = Selected(page);
        const SKeyAssignKey key = m_box.GetKey();
        const SKeyAssign* const added = selected != nullptr ? Map().Add(selected->action, key) : nullptr;
        if (added == nullptr) {
            LogFail(E_FAIL);
            return;
        }
        FillList(page);
        page.Control(KeyList).Select(Map().IndexOf(*added));
        m_box.SetKey(key);
        Changed(page);
    }
    void DeleteKey(Dialog& page) {
        const SKeyAssign* const selected = Selected(page);
        if (selected == nullptr) {
            return;
        }
        const SKeyAssign removed = *selected;
        if (!Map().RemoveKey(removed.key)) {
            LogFail(E_FAIL);
            return;
        }
        if (Map().FindFirst(removed.action) == nullptr) {
            Map().Add(removed.action, {});  // the action stays listed
        }
        const std::int32_t row = page.Control(KeyList).GetSelected();
        FillList(page);
        page.Control(KeyList).Select(std::min(row, static_cast<std::int32_t>(Map().GetAll().size()) - 1));
        Changed(page);
    }

    SettingDevice m_device;
    std::size_t m_map = 0;
    CKeyEditBox m_box;
};

}  // namespace

SSettingPageSource KeyHeadingPage() {
    static const DialogTemplate source{
        219, {}, DialogParts::Column({DialogParts::Text(u"請至左方選擇要變更按鍵設定的配備。")})};
    return {&source, [](SSettingWork&) { return std::make_unique<DialogHandler>(); }};
}

SSettingPageSource KeyPage(SettingDevice device) {
    return {&Template(), [device](SSettingWork& work) { return std::make_unique<CKeyPage>(work, device); }};
}
