#include "ListPropSheet.h"

#include <algorithm>
#include <utility>

#include "app/Log.h"
#include "text/Format.h"

namespace {

constexpr std::int32_t IdEnd = 0x10000;
constexpr std::size_t TitleLimit = 64;

bool Refuse(std::source_location where = std::source_location::current()) {
    LogFail(E_INVALIDARG, where);
    return false;
}

}  // namespace

bool CListPropSheet::Create(Dialog& dialog, std::int32_t tree, std::int32_t area, const DialogTemplate& blank,
                            IListPropOwner& owner) {
    Reset();
    if (!dialog.Has(tree) || !dialog.Has(area)) {
        return Refuse();
    }
    m_dialog = &dialog;
    m_tree = &dialog.Control(tree);
    m_area = &dialog.Control(area);
    m_blank = &blank;
    m_owner = &owner;
    Show(blank, std::make_unique<DialogHandler>());
    return true;
}

void CListPropSheet::Reset() {
    ClosePage();
    m_pages.clear();
    if (std::exchange(m_dialog, nullptr) != nullptr) {
        m_tree->SetTree({});
    }
}

bool CListPropSheet::AddPage(const SListPropPage& page) {
    const auto parent = m_pages.find(page.parent);
    if (m_dialog == nullptr || page.id < 0 || page.id >= IdEnd || m_pages.contains(page.id) ||
        (page.parent != -1 && parent == m_pages.end())) {
        return Refuse();
    }
    std::vector<DialogTreeEntry> tree = m_tree->GetTree();
    const auto item = static_cast<std::int32_t>(tree.size());
    tree.push_back({page.title.empty() ? Format(u"item %u", page.id) : std::u16string(page.title.substr(0, TitleLimit)),
                    page.parent == -1 ? -1 : parent->second.item});
    m_pages.emplace(page.id, Entry{page, item});
    m_tree->SetTree(std::move(tree));
    return true;
}

bool CListPropSheet::SelectPage(std::int32_t id) {
    const auto found = id == -1 ? m_pages.begin() : m_pages.find(id);
    return found != m_pages.end() ? m_tree->Select(found->second.item) : Refuse();
}

bool CListPropSheet::OnMessage(const DialogControl& tree, std::int32_t item) {
    const auto found = std::ranges::find(m_pages, item, [](const auto& entry) { return entry.second.item; });
    if (&tree != m_tree || found == m_pages.end()) {
        return false;
    }
    const std::int32_t id = found->first;
    return ChangePage(id, false) && m_current == id;
}

bool CListPropSheet::ChangePage(std::int32_t id, bool force) {
    if (!force && id == m_current) {
        return true;
    }
    const auto found = m_pages.find(id);
    if (m_dialog == nullptr || (id != BlankPage && found == m_pages.end())) {
        return Refuse();
    }
    const std::int32_t before = m_current;
    if (!m_owner->OnPageChanging(id, before)) {
        return true;
    }
    ClosePage();
    if (id == BlankPage) {
        Show(*m_blank, std::make_unique<DialogHandler>());
    } else {
        m_current = id;
        Show(*found->second.page.dialog, found->second.page.makeHandler());
    }
    m_owner->OnPageChanged(id, before);
    return true;
}

void CListPropSheet::Show(const DialogTemplate& dialog, std::unique_ptr<DialogHandler> handler) {
    m_handler = std::move(handler);
    m_page = std::make_unique<Dialog>(dialog, *m_handler);
    m_page->Open();
    m_area->ShowPage(m_page.get());
}

void CListPropSheet::ClosePage() {
    if (m_page) {
        m_area->ShowPage(nullptr);
        m_page.reset();
        m_handler.reset();
        m_current = BlankPage;
    }
}

bool CListPropSheet::GetPage(SListPropPage& page) const {
    const auto found = m_pages.find(page.id);
    if (found == m_pages.end()) {
        return Refuse();
    }
    page = found->second.page;
    return true;
}
