#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "userinterface/UIFItem.h"

namespace GsUIF {

struct SRadioOption {
    RECT rect;  ///< Relative to the item.
    bool isDisabled = false;
};

struct SRadioOptions {
    std::vector<SRadioOption> options{};  ///< Two at least.
    bool isVertical = false;              ///< Up and down go from one to the next.
    bool isHorizontal = false;            ///< So do left and right.
    bool takesWheel = false;
    bool onlyOptions = false;  ///< Beside its options the mouse passes through.
};

/// Options of which one is selected: a single item of the tree. It draws nothing: its owner asks for the current and
/// the selected option, and hears OptionEntered, OptionPressed, OptionDraggedOff, OptionLeft, OptionClicked and
/// OptionDecided with the option's number. It is made with CControl::CreateItem.
class CRadioButtonForm : public IItemHandler {
public:
    using Option = std::optional<std::size_t>;

    explicit CRadioButtonForm(SRadioOptions options) : m_options(std::move(options)) {}

    Option GetCurrent() const { return m_current; }  ///< Below the mouse, or where the keys are.
    Option GetSelected() const { return m_selected; }
    void Select(std::size_t option) { m_selected = option; }  ///< Nobody hears of it.

    void OnKey(CItem& item, const SItemKeys& keys) override;
    void OnMouse(CItem& item, POINT position, bool inside) override;
    void OnWheel(CItem& item, std::int32_t notches, std::int32_t scrollLines) override;
    bool OnFocusLost(CItem& item, CItem* next) override;
    bool OnFocusGained(CItem& item, CItem* previous, bool byMouse) override;
    bool HitTest(const CItem& item, POINT position) override;

private:
    enum class State { Idle, Pressed, PressedOutside };

    Option FindOption(const CItem& item, POINT position) const;
    static void Notify(CItem& item, ItemEvent event, Option option, bool byMouse);
    void SetCurrent(CItem& item, Option option, bool byMouse);
    /// False when all options are disabled.
    bool Step(CItem& item, bool forward, bool byMouse);
    bool StepByKey(CItem& item, std::uint64_t keys);
    void Release(CItem& item);

    const SRadioOptions m_options;
    State m_state = State::Idle;
    Option m_current;
    Option m_selected;
    POINT m_mouse;
};

}  // namespace GsUIF
