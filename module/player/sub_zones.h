// Players in sub zones: places with a gravity or speed of their own.
#pragma once

struct LTVector;
class CPlayerObj;

void ReportSubZonePosition(CPlayerObj* player, const LTVector& position);  ///< a client has acknowledged its respawn
bool IsSubZoneEntered(const CPlayerObj* player);
bool IsOutsideSubZoneProtection(const CPlayerObj* player);
bool IsStillInSubZone(CPlayerObj* player);
/// Drops the state of a player who has left his zone; false when it does.
bool UpdatePlayerSubZoneState(CPlayerObj* player);
