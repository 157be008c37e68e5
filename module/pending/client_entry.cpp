// What the shell asks of level objects and modes when clients come and go.
#include "modes/ai3/leave_report.h"
#include "modes/wave/way_points.h"

[[gnu::weak]] void FillAI3LeaveReport(CCharacter*, GAMEPROTO_SC_HOST_USER_STAT&) {}

[[gnu::weak]] WayPointList& WayPointList::GetInstance() {
    static WayPointList points;
    return points;
}
[[gnu::weak]] void WayPointList::Clear() {}
[[gnu::weak]] const WayPoint* WayPointList::FindByTypeAndName(int type, std::string_view name) const {
    return nullptr;
}
