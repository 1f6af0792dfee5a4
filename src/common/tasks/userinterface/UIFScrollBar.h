#pragma once

#include <array>

#include "userinterface/UIFItem.h"

namespace GsUIF {

/// The pieces of a scroll bar, as events name them.
enum class ScrollPart : std::int32_t {
    Forward = 0,  ///< The arrow down or right.
    Back = 1,
    Thumb = 2,
    After = 3,  ///< The track behind the thumb.
    Before = 4,
    None = 5,
};

struct SScrollBarOptions {
    std::int32_t arrowSize = 0;
    std::int32_t thumbLength = 0;  ///< 0: as long as the page's share of everything.
    bool isHorizontal = false;
    bool stopsAtLastPage = false;  ///< The value is the first visible line: its range is a page shorter.
    bool jumpsToMouse = false;     ///< A press on the track brings the thumb there.
    bool snaps = false;            ///< While it is dragged, the thumb jumps from value to value.
    bool ignoresKeys = false;
    bool onlyParts = false;  ///< Beside its parts the mouse passes through.
};

struct SScrollRange {
    std::int32_t min = 0, max = 0;
    std::int32_t step = 1;
    std::int32_t page = 1;  ///< Steps.
};

/// A scroll bar. It draws nothing: its owner asks where the parts are, and hears PartEntered, PartPressed,
/// PartDraggedOff and PartLeft with the part, and ValueChanged with the new value, in steps.
class CScrollBarForm : public IItemHandler {
public:
    explicit CScrollBarForm(const SScrollBarOptions& options) : m_options(options) {}

    /// False for a step of 0 or less.
    bool SetRange(const SScrollRange& range);
    /// In the range's own numbers. Nobody hears of it.
    void SetValue(std::int32_t value);
    std::int32_t GetValue() const { return m_value; }  ///< In steps.
    std::int32_t GetCount() const { return m_count; }
    /// On the screen.
    RECT GetPartRect(ScrollPart part) const;

    void OnKey(CItem& item, const SItemKeys& keys) override;
    void OnMouse(CItem& item, POINT position, bool inside) override;
    void OnWheel(CItem& item, std::int32_t notches, std::int32_t scrollLines) override;
    bool OnFocusLost(CItem& item, CItem* next) override;
    bool OnFocusGained(CItem& item, CItem* previous, bool byMouse) override;
    bool HitTest(const CItem& item, POINT position) override;

private:
    friend class CControl;
    enum class State { Idle, Pressed, PressedOutside, Dragged, DraggedOutside, ScrolledByKey };
    static constexpr std::int32_t MaxCount = 30000;

    // Lengths and places along the bar, from the track's start on.
    std::int32_t Along(POINT point) const { return m_options.isHorizontal ? point.x : point.y; }
    RECT GetTrack() const;
    std::int32_t GetTrackLength() const;
    std::int32_t GetThumbLength() const;
    std::int32_t GetTravel() const { return GetTrackLength() - GetThumbLength(); }
    std::int32_t GetLastValue() const { return m_options.stopsAtLastPage ? m_count - m_page : m_count; }
    std::int32_t GetThumbPlace() const;
    std::int32_t ValueAt(std::int32_t place) const;
    ScrollPart FindPart(POINT position) const;

    void Notify(ItemEvent event, ScrollPart part, bool byMouse = true);
    void EnterPart(ScrollPart part);
    void Scroll(std::int32_t steps, bool toLastPage, bool byMouse);
    void ScrollByPart(bool byPage);
    void ChangeValue(std::int32_t value, bool byMouse);
    void Press(bool byPage);
    void Drag();
    void Release(CItem& item);
    bool ScrollByKey(CItem& item, const SItemKeys& keys, std::uint64_t wanted);

    const SScrollBarOptions m_options;
    CItem* m_item = nullptr;
    SScrollRange m_range;
    std::int32_t m_count = 1;
    std::int32_t m_page = 1;
    std::int32_t m_value = 0;

    State m_state = State::Idle;
    ScrollPart m_part = ScrollPart::None;  ///< Below the mouse, or pressed.
    POINT m_mouse;
    // Where a drag began: the mouse, the thumb, and the value that comes back when the mouse goes too far away.
    std::int32_t m_grabMouse = 0;
    std::int32_t m_grabPlace = 0;
    std::int32_t m_grabValue = 0;
    std::int32_t m_dragPlace = -1;  ///< Of the thumb while it is dragged.
};

}  // namespace GsUIF
