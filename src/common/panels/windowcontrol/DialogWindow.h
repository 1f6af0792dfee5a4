// What notices and questions have in common: a framed band across the screen, with the softened picture behind it, that
// opens, waits for the player and closes again. It holds the input for itself all that time.
#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "tasksystem/TaskInfo.h"
#include "textcontrol/TextField.h"
#include "userinterface/InputLayer.h"
#include "window/GameWindow.h"
#include "windowcontrol/DialogArt.h"
#include "windowcontrol/PolyWindow.h"

struct SDialogPriority {
    std::uint32_t move = 0;
    std::uint32_t draw = 0;
};

class CDialogWindow : public ITaskWork, protected GsUIF::IItemHandler {
public:
    /// As a child of the parent task. It begins to open with the next frame. The slot must be empty.
    static HRESULT Open(std::unique_ptr<CDialogWindow> dialog, TaskSlot& slot, CTaskInfo* parent,
                        const SDialogPriority& priority);
    /// As a modal screen: the game stands still, and its last picture is seen behind the dialog.
    static HRESULT OpenModal(std::unique_ptr<CDialogWindow> dialog);

protected:
    struct SBehaviour {
        std::uint32_t animationTime = 0;  ///< ms, to open and to close.
        std::uint32_t confirm = 0;        ///< Of namespace Confirm.
        bool silent = false;
        bool keepsFocus = false;      ///< Enter answers, wherever the pointer is.
        GsUIF::OwnerToken owner = 0;  ///< See CControl::AcquireOwner; 0 for none.
    };
    explicit CDialogWindow(const SBehaviour& behaviour) : m_behaviour(behaviour) {}

    // What a kind of dialog is made of.
    /// Lays out the texts, then calls SetHeight and CreateItems, then makes items of its own.
    virtual HRESULT CreateContent() = 0;
    /// Each frame while the dialog waits for the player.
    virtual void Wait() = 0;
    virtual void OnClosing() {}
    virtual void DrawContent(std::uint16_t alpha) = 0;
    /// True while a dialog that this one has opened is shown in its place: then this one isn't drawn.
    virtual bool IsReplaced() const { return false; }
    /// The events of all items but the check box.
    virtual void OnButton(const GsUIF::SItemNotify& /*notify*/) {}

    /// Begins the closing animation, at whose end the task ends.
    void Close();
    bool HasCheckBox() const;

    static constexpr std::int32_t TextTop = 40, TextLeft = 40;  ///< In the dialog, which is as wide as the screen.
    static constexpr std::int32_t TextWidth = GameWindow::ClientWidth - 2 * TextLeft;
    static constexpr std::int32_t LineHeight = 24;

    /// Lines that are too long break. `ink` receives the area of the field that the text covers with pixels.
    HRESULT SetText(CTextField& field, std::u16string_view text, std::uint32_t placement, RECT& ink,
                    std::int32_t width = TextWidth);
    void SetHeight(std::int32_t height);
    const RECT& GetRect() const { return m_rect; }
    /// The container, whose corner is the dialog's, and in it the check box, centred, at the height `checkBoxY`.
    HRESULT CreateItems(const GsUIF::SItemLinks& links, std::uint16_t checkBoxId, std::int32_t checkBoxY,
                        const GsUIF::SItemLinks& checkBoxLinks);
    GsUIF::CItem* GetItem(std::uint16_t id) const { return m_items->FindChild(id); }
    GsUIF::CItem* GetItems() const { return m_items.Get(); }

private:
    enum class State : std::uint8_t { Opening, Waiting, Closing };

    HRESULT Create();
    STaskResult Step(CTaskInfo& task);
    void End(CTaskInfo& task);
    bool Animate();
    int OnMessage(CTaskInfo& task, int message, std::intptr_t param);
    STaskResult Draw(CTaskInfo& task);
    void DrawFrames();
    bool OnNotify(GsUIF::CItem& items, const GsUIF::SItemNotify& notify) override;
    void OnCheckBox(const GsUIF::SItemNotify& notify);

    const SBehaviour m_behaviour;
    State m_state = State::Opening;
    std::uint32_t m_time = 0;  ///< ms since it began to open or to close.
    RECT m_rect;
    float m_scaleY = 1;
    std::int32_t m_alpha = 0;
    std::array<CPolyWindow, 2> m_frames;
    CTextFieldCharTextureBuffer m_glyphs;
    GsUIF::CInputLayer m_layer;
    GsUIF::CItemOwner m_items;
    std::uint16_t m_checkBoxId = 0;
    GsUIF::ButtonLook m_checkBoxLook = GsUIF::ButtonLook::Normal;
    bool m_isChecked = false;
};
