// What the end-of-match report says of each player, for everybody who ends a match.
#pragma once

class CCharacter;
struct GameEndImage;
struct UserInfo;

/// Whoever plays in the slot; or a user of a resumed match who hasn't come back, as he was then.
void FillReportSlot(GameEndImage& report, int slot);

// The same in parts, for rules that report something else beside them.

void FillReportUser(GameEndImage& report, int slot, const UserInfo& user);
void FillReportCounters(GameEndImage& report, int slot, const CCharacter& character);  ///< all but what he has earned
void FillReportEarnings(GameEndImage& report, int slot, const CCharacter& character, const UserInfo& user);

/// The shots of the reported users count anew from now on.
void ClearReportedShots(const GameEndImage& report);
