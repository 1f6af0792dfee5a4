#pragma once

#include <optional>

#include "userinterface/UIFItem.h"

namespace GsUIF {

/// An item that switches the input method on while it is being edited. It holds no text and draws nothing: its owner
/// draws the caret. It is made with CControl::CreateItem.
class CEditBoxForm : public IItemHandler {
public:
    ~CEditBoxForm() override { SetCaret({}); }

    /// On the screen; nothing unless it is being edited.
    const std::optional<RECT>& GetCaret() const { return m_caret; }

    void OnKey(CItem& item, const SItemKeys& keys) override;
    bool OnFocusLost(CItem& item, CItem* next) override;
    bool OnFocusGained(CItem& item, CItem* previous, bool byMouse) override;

private:
    void SetCaret(const std::optional<RECT>& caret);

    std::optional<RECT> m_caret;
};

}  // namespace GsUIF
