/*
 * Keeps the table of basic player values behind three free functions. Loading, clearing and lookup
 * come from DataTable; the class here supplies the settings and Read, which moves the columns of a
 * record into a BasicPlayerInfoBute. Read is split by subject into movement, jump and view, and
 * these static helpers work on nothing but the reader and the record they are given. g_Infos is
 * the one instance and is hidden in this source file, so other code reaches it through the free
 * functions.
 */
#include "data/basic_player_info.h"

#include "data/data_table.h"
#include "data/host_tables.h"

namespace {

class BasicPlayerInfoTable : public DataTable<BasicPlayerInfoBute> {
public:
    BasicPlayerInfoTable()
        : DataTable({.name = "CBasicPlayerInfoButeMgr",
                     .file = "rez\\butes\\bf019.ltc",
                     .key = "BasicPlayerInfo",
                     .failure = "CLIENTBASICPLAYERINFO_BUTE_FILE Loading Failed",
                     .hostTable = kBasicPlayerTable}) {}

    // Field, column name and number belong together. Swapping two names of the same type would
    // still compile and put the values into each other's fields.
    void Read(RecordReader& from, BasicPlayerInfoBute& info) override {
        from.Read(info.BasicPlayerInfoType, "BasicPlayerInfoType", 0);
        // The numbers don't give the order of reading: ReadView takes 40 to 43 before
        // DamagePenaltyTime asks for 31.
        ReadMovement(from, info);
        ReadJump(from, info);
        ReadView(from, info);
        from.Read(info.DamagePenaltyTime, "DamagePenaltyTime", 31);
        from.Read(info.DamagePenaltyMoveRate, "DamagePenaltyMoveRate", 32);
        from.Read(info.C4PlantTime, "C4PlantTime", 33);
        from.Read(info.C4DefuseTime, "C4DefuseTime", 34);
        from.Read(info.MaxCanDefuseDistance, "MaxCanDefuseDistance", 35);
        from.Read(info.CharacterHiddenAlpha, "CharacterHiddenAlpha", 36);
        from.Read(info.CharacterHiddenWalkAlpha, "CharacterHiddenWalkAlpha", 37);
        from.Read(info.CharacterHiddenRunAlpha, "CharacterHiddenRunAlpha", 38);
        from.Read(info.MovementHiddenRate, "MovementHiddenRate", 39);
    }

private:
    static void ReadMovement(RecordReader& from, BasicPlayerInfoBute& info) {
        from.Read(info.MovementSpeed, "MovementSpeed", 1);
        from.Read(info.MovementWalkRate, "MovementWalkRate", 2);
        from.Read(info.MovementDuckWalkRate, "MovementDuckWalkRate", 3);
        from.Read(info.MovementSideMoveRate, "MovementSideMoveRate", 4);
        from.Read(info.MovementFBRunAnimRate, "MovementFBRunAnimRate", 5);
        from.Read(info.MovementLRRunAnimRate, "MovementLRRunAnimRate", 6);
        from.Read(info.MovementFBWalkAnimRate, "MovementFBWalkAnimRate", 7);
        from.Read(info.MovementLRWalkAnimRate, "MovementLRWalkAnimRate", 8);
        // Column and field share this spelling; changing the string alone would ask for another
        // column.
        from.Read(info.MovementAccelation, "MovementAccelation", 9);
        from.Read(info.MovementFriction, "MovementFriction", 10);
    }

    static void ReadJump(RecordReader& from, BasicPlayerInfoBute& info) {
        from.Read(info.JumpTime, "JumpTime", 11);
        from.Read(info.JumpVelocity, "JumpVelocity", 12);
        from.Read(info.JumpLandedWaitTime, "JumpLandedWaitTime", 13);
        from.Read(info.JumpLandedNoJumpTimeRate, "JumpLandedNoJumpTimeRate", 14);
        from.Read(info.JumpRepeatPenaltyMoveRate, "JumpRepeatPenaltyMoveRate", 15);
        from.Read(info.JumpRepeatPenaltyHeightRate, "JumpRepeatPenaltyHeightRate", 16);
        from.Read(info.JumpLandedMovePenaltyTimeRate, "JumpLandedMovePenaltyTimeRate", 17);
        from.Read(info.JumpLandedMovePenaltyMoveRate, "JumpLandedMovePenaltyMoveRate", 18);
    }

    static void ReadView(RecordReader& from, BasicPlayerInfoBute& info) {
        from.Read(info.PVPosDefault, "PVPosDefault", 19);
        // The numbers jump here, from 19 to 22 and then to 27, so don't renumber the view values
        // in sequence.
        from.Read(info.PVRotationDefault, "PVRotationDefault", 22);
        // These two are only looked up by name: the result is dropped, and no field of info
        // receives them.
        for (const char* clientsOnly : {"PVModelFOV", "PVModelAspect"}) from.Find(clientsOnly);
        from.Read(info.PVOnlyMoveFlipTime, "PVOnlyMoveFlipTime", 27);
        from.Read(info.PVOnlyMoveGap, "PVOnlyMoveGap", 28);
        from.Read(info.CrossHairColor, "CrossHairColor", 40);
        from.Read(info.CrossHairColorRedChangeRate, "CrossHairColorRedChangeRate", 41);
        from.Read(info.CrossHairColorGreenChangeRate, "CrossHairColorGreenChangeRate", 42);
        from.Read(info.CrossHairColorBlueChangeRate, "CrossHairColorBlueChangeRate", 43);
    }
} g_Infos;

}  // namespace

// Has to run before GetBasicPlayerInfoBute can find a record.
bool LoadBasicPlayerInfoTable() { return g_Infos.Load(); }
void ClearBasicPlayerInfoTable() { g_Infos.Clear(); }
const BasicPlayerInfoBute* GetBasicPlayerInfoBute(int index) { return g_Infos.Get(index); }
