// Pages of a dialog, chosen from a tree. Only the page that is shown exists.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "dialogs/Dialog.h"

struct SListPropPage {
    std::int32_t id = 0;  ///< 0 to 0xFFFF.
    std::int32_t parent = -1;
    std::u16string_view title;  ///< Without one the tree says "item" and the id.
    const DialogTemplate* dialog = nullptr;
    std::function<std::unique_ptr<DialogHandler>()> makeHandler;
};

/// Who owns the dialog around the sheet.
class IListPropOwner {
public:
    virtual ~IListPropOwner() = default;
    /// -1 stands for the blank page. False keeps the old page.
    virtual bool OnPageChanging(std::int32_t /*newId*/, std::int32_t /*oldId*/) { return true; }
    virtual void OnPageChanged(std::int32_t newId, std::int32_t oldId) = 0;
};

class CListPropSheet {
public:
    static constexpr std::int32_t BlankPage = -1;

    CListPropSheet() = default;
    ~CListPropSheet() { Reset(); }
    CListPropSheet(const CListPropSheet&) = delete;
    CListPropSheet& operator=(const CListPropSheet&) = delete;

    /// Starts with the blank page.
    bool Create(Dialog& dialog, std::int32_t tree, std::int32_t area, const DialogTemplate& blank,
                IListPropOwner& owner);
    void Reset();
    /// Parents come before their children.
    bool AddPage(const SListPropPage& page);
    /// Selects the page in the tree, whose message then leads to ChangePage; -1 for the page with the lowest id.
    bool SelectPage(std::int32_t id);
    bool ChangePage(std::int32_t id, bool force);
    bool ReloadPage() { return ChangePage(m_current, true); }
    void ClosePage();
    bool GetPage(SListPropPage& page) const;  ///< Looks up page.id and fills in the rest.
    std::int32_t GetCurrent() const { return m_current; }

    /// To be called in DialogHandler::OnSelecting: changes the page, and says whether the tree may select the item.
    bool OnMessage(const DialogControl& tree, std::int32_t item);

private:
    struct Entry {
        SListPropPage page;
        std::int32_t item = 0;  ///< In the tree.
    };

    void Show(const DialogTemplate& dialog, std::unique_ptr<DialogHandler> handler);

    Dialog* m_dialog = nullptr;
    DialogControl* m_tree = nullptr;
    DialogControl* m_area = nullptr;
    const DialogTemplate* m_blank = nullptr;
    IListPropOwner* m_owner = nullptr;
    std::map<std::int32_t, Entry> m_pages;
    std::int32_t m_current = BlankPage;
    std::unique_ptr<DialogHandler> m_handler;
    std::unique_ptr<Dialog> m_page;
};
