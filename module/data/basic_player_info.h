// How characters move, jump and handle the bomb. A character type names its row.
#pragma once

#include "data/record_types.h"

/// The fields have the names of their keys in the table.
struct BasicPlayerInfoBute {
    std::int32_t BasicPlayerInfoType = 0;
    float MovementSpeed = 0;
    float MovementWalkRate = 0;
    float MovementDuckWalkRate = 0;
    float MovementSideMoveRate = 0;
    // The four animation rates start at 1 while the movement rates above start at 0, so a record
    // that is never given them holds 1 here.
    float MovementFBRunAnimRate = 1;
    float MovementLRRunAnimRate = 1;
    float MovementFBWalkAnimRate = 1;
    float MovementLRWalkAnimRate = 1;
    float MovementAccelation = 0;
    float MovementFriction = 0;
    float JumpTime = 0;
    float JumpVelocity = 0;
    float JumpLandedWaitTime = 0;
    float JumpLandedNoJumpTimeRate = 0;
    float JumpRepeatPenaltyMoveRate = 0;
    // The one jump value that doesn't start at 0.
    float JumpRepeatPenaltyHeightRate = 0.2f;
    float JumpLandedMovePenaltyTimeRate = 0;
    float JumpLandedMovePenaltyMoveRate = 0;
    std::array<float, 3> PVPosDefault{};
    std::array<float, 3> PVRotationDefault{};
    float PVOnlyMoveFlipTime = 0;
    std::array<float, 3> PVOnlyMoveGap{};
    float DamagePenaltyTime = 0;
    float DamagePenaltyMoveRate = 0;
    float C4PlantTime = 0;
    float C4DefuseTime = 0;
    float MaxCanDefuseDistance = 0;
    float CharacterHiddenAlpha = 0;
    float CharacterHiddenWalkAlpha = 0;
    float CharacterHiddenRunAlpha = 0;
    float MovementHiddenRate = 0;
    // Takes one byte, and three bytes of padding follow it, because the next float must stand on a
    // multiple of four.
    bool CrossHairColor = false;
    float CrossHairColorRedChangeRate = 500;
    float CrossHairColorGreenChangeRate = 1000;
    float CrossHairColorBlueChangeRate = 1000;
};
// 41 values of four bytes make 164, and the bool with its padding brings that to 168. A field that
// is added, removed or widened stops the build here until the number is changed too.
static_assert(sizeof(BasicPlayerInfoBute) == 168);

bool LoadBasicPlayerInfoTable();
void ClearBasicPlayerInfoTable();
const BasicPlayerInfoBute* GetBasicPlayerInfoBute(int index);
