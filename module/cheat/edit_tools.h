// What the checks of edited client data share.
#pragma once

#include "cheat/options.h"
#include "player/player_obj.h"

// The numbers go into the log and, as plain ints, into the report, so existing ones must keep
// their values.
enum class EditOffence {
    WeaponSkin = 0,
    TargetFile = 1,
    DuplicateFile = 2,
    FuncItem = 3,
    BoostPoints = 4,
    NoNumber = 5,
    PickUp = 6,
    DroppedWeapon = 7,
    DressItem = 8,
    ResourceList = 9,
};

inline const CEditHackOption& GetEditOption() { return GetCheckOption<CEditHackOption>(); }

// Whatever is reported through here adds to one counter, the player's own m_nOffences, whichever
// offence it is.
inline bool ReportEdit(CPlayerObj& player, EditOffence offence, bool force) {
    return ReportOptionHack(GetEditOption(), &player, static_cast<int>(offence), player.m_EditHackInfo.m_nOffences,
                            force);
}
