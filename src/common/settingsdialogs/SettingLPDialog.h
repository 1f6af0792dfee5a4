// A dialog of settings: a tree of pages, their buttons, and a field that explains what lies under the mouse. What the
// settings are is its client's business.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "HelpField.h"
#include "ListPropSheet.h"

struct SSettingPageEntry {
    SListPropPage page;
    bool canReset = true;
};

class ISettingLPClient {
public:
    static constexpr std::int32_t AllPages = -1;

    virtual ~ISettingLPClient() = default;
    virtual bool OnInit() = 0;  ///< Before the first page.
    /// The last call, with the page that was shown.
    virtual void OnDestroy(std::int32_t page, bool accepted) = 0;
    virtual bool OnApply() = 0;  ///< False keeps the dialog open.
    /// False keeps the dialog open. With `ask` false it is closed from outside, whatever the answer; don't ask the
    /// player.
    virtual bool OnCancel(bool ask) = 0;
    virtual bool OnReset(std::int32_t page) = 0;  ///< True shows the page anew.
};

class CSettingLPDialog final : public DialogHandler, IListPropOwner {
public:
    enum class Buttons { OkAndCancel, CloseOnly };  ///< With CloseOnly, closing the dialog applies the changes.

    CSettingLPDialog(ISettingLPClient& client, std::vector<SSettingPageEntry> pages, std::int32_t firstPage,
                     Buttons buttons = Buttons::OkAndCancel);

    ~CSettingLPDialog() override { Close(); }

    bool RunModal();  ///< True when it was accepted.
    bool OpenModeless();
    bool IsOpen() const { return m_dialog.IsOpen(); }
    bool IsActive() const { return m_dialog.IsActive(); }
    void Show(bool visible) { m_dialog.Show(visible); }
    void Close();  ///< From outside: what the player changed is dropped.

    CHelpField& GetHelp() { return m_help; }

private:
    void OnInit(Dialog&) override;
    void OnDestroy(Dialog&) override;
    void OnCommand(Dialog&, std::int32_t id) override;
    void OnClick(DialogControl& control) override;
    bool OnSelecting(DialogControl& tree, std::int32_t item) override { return m_sheet.OnMessage(tree, item); }
    void OnHover(DialogControl& control, bool inside) override;
    void OnTimer(Dialog&, std::int32_t timer) override;
    void OnPageChanged(std::int32_t newId, std::int32_t oldId) override;

    const SSettingPageEntry* FindPage(std::int32_t id) const;
    std::u16string PagePath(const SListPropPage& page) const;

    ISettingLPClient& m_client;
    std::vector<SSettingPageEntry> m_pages;
    std::int32_t m_firstPage;
    Buttons m_buttons;
    bool m_accepted = false;
    Dialog m_dialog;
    CHelpField m_help;
    CListPropSheet m_sheet;
};
