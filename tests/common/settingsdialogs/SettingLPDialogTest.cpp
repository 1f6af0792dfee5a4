#include "SettingLPDialog.h"

#include <gtest/gtest.h>

#include "dialogs/DialogRun.h"
#include "dialogs/MessageBox.h"
#include "text/Format.h"

namespace {

struct Client final : ISettingLPClient {
    bool OnInit() override { return true; }
    void OnDestroy(std::int32_t page, bool accepted) override { calls.push_back(Format(u"end %d %d", page, accepted)); }
    bool OnApply() override {
        calls.emplace_back(u"apply");
        return mayClose;
    }
    bool OnCancel(bool ask) override {
        calls.emplace_back(ask ? u"cancel" : u"drop");
        return mayClose;
    }
    bool OnReset(std::int32_t /*page*/) override { return true; }

    bool mayClose = true;
    std::vector<std::u16string> calls;
};

}  // namespace

/// Such a dialog never asks its client to cancel.
TEST(SettingLPDialog, WithACloseButtonAloneItAlwaysApplies) {
    static const DialogTemplate page{3, {}, DialogParts::Column({})};
    Client client;
    CSettingLPDialog dialog(client, {{{5, -1, u"page", &page, [] { return std::make_unique<DialogHandler>(); }}}}, -1,
                            CSettingLPDialog::Buttons::CloseOnly);
    ScriptDialogs([&](Dialog& shown) {
        EXPECT_FALSE(shown.Click(IDOK));
        EXPECT_EQ(shown.Control(IDCANCEL).GetText(), u"關閉");
        client.mayClose = false;
        shown.Command(IDCANCEL);
        EXPECT_FALSE(shown.HasEnded());
        client.mayClose = true;
        shown.Click(IDCANCEL);
    });
    EXPECT_FALSE(dialog.RunModal()) << "it has no OK";
    EXPECT_EQ(client.calls, (std::vector<std::u16string>{u"apply", u"apply", u"end 5 0"}));
}
