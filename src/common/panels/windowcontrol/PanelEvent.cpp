#include "windowcontrol/PanelEvent.h"

GsUIF::CItem* PanelAskWhereTo(CTaskInfo& panel, GsUIF::Direction direction) {
    SPanelEvent event;
    event.code = TrayCode::WhereTo;
    event.direction = direction;
    panel.NotifyParent(event);
    return event.target;
}
