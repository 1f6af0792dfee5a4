// A dialog that keeps the state of its controls itself: it answers and can be used without a toolkit. What is on the
// screen follows it (DialogFace), and tells it what the player does. Main thread only.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Color.h"
#include "base/Geometry.h"
#include "dialogs/DialogTemplate.h"

class Dialog;

struct DialogTreeEntry {
    std::u16string text;
    std::int32_t parent = -1;  ///< Index of an earlier entry.
};

/// A picture for a control, 0xAARRGGBB.
struct DialogPicture {
    SIZE size;
    std::vector<std::uint32_t> pixels;
};

enum class DialogChange : std::uint8_t { Look, Value, Entries, PageLeaves, PageComes, Focus };

class DialogControl {
public:
    DialogControl(Dialog& owner, const DialogPart& part);
    std::int32_t GetId() const { return m_part.id; }
    PartKind GetKind() const { return m_part.kind; }
    const DialogPart& GetPart() const { return m_part; }
    Dialog& GetOwner() const { return m_owner; }

    const std::u16string& GetText() const { return m_text; }
    void SetText(std::u16string_view text);
    void SetTextLimit(std::int32_t characters);  ///< For what the player types; a longer text that is set stays.
    std::int32_t GetTextLimit() const { return m_textLimit; }
    bool IsVisible() const { return m_visible; }
    void Show(bool visible);
    bool IsEnabled() const { return m_enabled; }
    void Enable(bool enabled);
    void SetFocus();
    bool HasFocus() const;

    bool IsChecked() const { return m_checked; }
    void Check(bool checked);  ///< Checking a radio button unchecks the others of its group.

    /// Sliders go from 0 to the end. A position outside stands at the nearer end.
    void SetRange(std::int32_t end, std::int32_t pageStep = 1);
    std::int32_t GetEnd() const { return m_end; }
    std::int32_t GetPageStep() const { return m_pageStep; }
    std::int32_t GetPosition() const { return m_position; }
    void SetPosition(std::int32_t position);
    /// Marks a part of a slider, such as how far a stick is pushed now. Nothing is marked while both are the same.
    void SetLiveRange(std::int32_t from, std::int32_t to);
    std::int32_t GetLiveFrom() const { return m_liveFrom; }
    std::int32_t GetLiveTo() const { return m_liveTo; }

    /// Entries of a drop-down list, rows of a list, items of a tree. -1 selects none.
    void SetEntries(std::vector<std::u16string> entries);
    const std::vector<std::u16string>& GetEntries() const { return m_entries; }
    using Rows = std::vector<std::vector<std::u16string>>;
    void SetRows(Rows rows);
    const Rows& GetRows() const { return m_rows; }
    void SetTree(std::vector<DialogTreeEntry> tree);
    const std::vector<DialogTreeEntry>& GetTree() const { return m_tree; }
    std::int32_t GetSelected() const { return m_selected; }
    /// Lists and trees report it to the handler, drop-down lists don't. False when a tree's change was refused.
    bool Select(std::int32_t index);

    Dialog* GetPage() const { return m_page; }
    void ShowPage(Dialog* page);  ///< Null for none. A page must not be destroyed while it is shown.
    COLORREF GetColor() const { return m_color; }
    void SetColor(COLORREF color);
    const DialogPicture& GetPicture() const { return m_picture; }
    void SetPicture(DialogPicture picture);

private:
    friend class Dialog;
    void Notify(DialogChange change);
    std::int32_t Count() const;

    Dialog& m_owner;
    const DialogPart& m_part;
    std::u16string m_text;
    std::int32_t m_textLimit = 0;
    bool m_visible, m_enabled, m_checked = false;
    std::int32_t m_end = 100, m_pageStep = 1, m_position = 0, m_liveFrom = 0, m_liveTo = 0;
    std::int32_t m_selected = -1;
    std::vector<std::u16string> m_entries;
    Rows m_rows;
    std::vector<DialogTreeEntry> m_tree;
    Dialog* m_page = nullptr;
    COLORREF m_color;
    DialogPicture m_picture;
};

struct DialogListClick {
    std::int32_t row = -1;  ///< -1 beside all rows.
    std::int32_t column = -1;
    RECT place;  ///< The cell on the screen.
};

struct DialogCellLook {
    std::optional<COLORREF> fill;  ///< Shows in the selected row too.
    std::optional<COLORREF> text;
};

struct DialogKey {
    std::uint8_t key = 0;  ///< A virtual-key code.
    bool down = true;
    bool repeated = false;
};

/// What a dialog does. Buttons, boxes, drop-down lists and sliders report only what the player changes.
class DialogHandler {
public:
    virtual ~DialogHandler() = default;
    virtual void OnInit(Dialog&) {}     ///< Before the dialog is shown. End can still prevent that.
    virtual void OnDestroy(Dialog&) {}  ///< Once, however it ends.
    /// All buttons and boxes but IDOK and IDCANCEL.
    virtual void OnClick(DialogControl&) {}
    /// IDOK or IDCANCEL: these buttons, or Enter and Escape, even where the dialog has no such buttons.
    virtual void OnCommand(Dialog&, std::int32_t /*id*/) {}
    virtual void OnScroll(DialogControl&) {}
    virtual void OnSelect(DialogControl&) {}
    virtual bool OnSelecting(DialogControl&, std::int32_t /*index*/) { return true; }  ///< Trees only; false refuses.
    virtual void OnText(DialogControl&) {}
    virtual void OnListClick(DialogControl&, const DialogListClick&) {}
    virtual void OnListDoubleClick(DialogControl&, std::int32_t /*row*/) {}
    virtual DialogCellLook GetCellLook(const DialogControl&, std::int32_t /*row*/, std::int32_t /*column*/) {
        return {};
    }
    virtual void OnHover(DialogControl&, bool /*inside*/) {}
    virtual void OnKey(DialogControl&, const DialogKey&) {}
    virtual void OnTimer(Dialog&, std::int32_t /*timer*/) {}
};

/// The dialog on the screen.
class DialogFace {
public:
    virtual ~DialogFace() = default;
    virtual void Refresh(DialogControl& control, DialogChange change) = 0;
    virtual void SetTitle(std::u16string_view title) = 0;
    virtual void Show(bool visible) = 0;
    virtual void OnEnd() = 0;
    virtual bool IsActive() const = 0;
    virtual POINT GetCentre() const = 0;
};

class Dialog {
public:
    Dialog(const DialogTemplate& source, DialogHandler& handler);
    ~Dialog();
    Dialog(const Dialog&) = delete;
    Dialog& operator=(const Dialog&) = delete;

    std::int32_t GetId() const { return m_template.id; }
    const DialogTemplate& GetTemplate() const { return m_template; }
    const std::u16string& GetTitle() const { return m_title; }
    void SetTitle(std::u16string_view title);
    bool Has(std::int32_t id) const { return m_controls.contains(id); }
    DialogControl& Control(std::int32_t id) { return m_controls.at(id); }
    Dialog* GetPage() const;                             ///< The dialog that one of its controls shows.
    DialogControl* GetArea() const { return m_area; }    ///< Where it is shown as a page.
    DialogControl* GetFocus() const { return m_focus; }  ///< Has the keyboard, or gets it on opening.
    DialogHandler& GetHandler() const { return m_handler; }

    void StartTimer(std::int32_t timer, std::uint32_t milliseconds);  ///< Repeats until StopTimer.
    void StopTimer(std::int32_t timer) { m_timers.erase(timer); }
    bool IsTimerRunning(std::int32_t timer) const { return m_timers.contains(timer); }

    void End(std::int32_t result);
    bool HasEnded() const { return m_result.has_value(); }
    std::int32_t GetResult() const { return m_result.value_or(0); }
    bool IsOpen() const { return m_open; }
    bool IsActive() const;  ///< The player works in it.
    void Show(bool visible);
    std::optional<POINT> GetCentre() const;  ///< On the desktop; nothing while it isn't on the screen.

    // What the player does. Each is false when the control is hidden or disabled.
    bool Click(std::int32_t id);
    bool Command(std::int32_t id);  ///< Enter, Escape or the close box.
    bool Scroll(std::int32_t id, std::int32_t position);
    bool Choose(std::int32_t id, std::int32_t index);
    bool Type(std::int32_t id, std::u16string_view text);
    bool Press(std::int32_t id, const DialogKey& key);
    bool ClickCell(std::int32_t id, const DialogListClick& click);
    bool DoubleClick(std::int32_t id, std::int32_t row);
    void Hover(std::int32_t id, bool inside);
    void MoveFocus(DialogControl* control);    ///< To one of a page too; null for none.
    void Advance(std::uint32_t milliseconds);  ///< The time of the timers, of its pages too.

    // For those who open it.
    void Open();  ///< The handler prepares it.
    void Attach(std::unique_ptr<DialogFace> face) { m_face = std::move(face); }
    void Close();  ///< Takes it off the screen; nothing happens when it isn't open.
    /// For a dialog that nobody waits for: it then closes by itself when it has ended.
    void CloseWhenEnded() { m_closesItself = true; }
    void CloseIfNobodyWaits();

private:
    friend class DialogControl;
    struct Timer {
        std::uint32_t interval;
        std::uint32_t left;
    };

    void AddControls(const DialogPart& part);
    DialogControl* Usable(std::int32_t id);
    void CheckOnly(DialogControl& radio);
    Dialog& Top();
    void Settle();

    const DialogTemplate& m_template;
    DialogHandler& m_handler;
    std::u16string m_title;
    std::map<std::int32_t, DialogControl> m_controls;
    std::map<std::int32_t, Timer> m_timers;
    std::unique_ptr<DialogFace> m_face;
    DialogControl* m_focus = nullptr;
    DialogControl* m_area = nullptr;  ///< That shows it as a page.
    std::optional<std::int32_t> m_result;
    bool m_open = false;
    bool m_closesItself = false;
};
