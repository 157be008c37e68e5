/*
 * Loads the records of Nano types from a table file or a host table and finds them by type number.
 * Read names each field once, with its key in the file and its column in the host table, and the
 * same list serves both sources. The lookup hides places that no record has filled.
 */
#include "data/nano_character_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"

namespace {

class NanoCharacterTable : public DataTable<NanoCharacterBute> {
public:
    NanoCharacterTable()
        : DataTable({.name = "CNanoCharacterButeMgr",
                     .file = "rez\\butes\\bf036.LTC",
                     .key = "NanoCharacter",
                     .failure = "NANOCHARACTER_BUTE_FILE Loading Failed",
                     .hostTable = kNanoTable,
                     .slots = kMaxNanoTypes,
                     .slotKey = "NanoType",
                     .slotColumn = 0,
                     .count = TableCount::Slots}) {}

    // The columns, not the order of the struct, decide what a host row puts where. Reserved1 isn't
    // read from either source and keeps its zeros.
    void Read(RecordReader& from, NanoCharacterBute& nano) override {
        from.Read(nano.NanoType, "NanoType", 0);
        from.Read(nano.NanoAbility, "NanoAbility", 1);
        from.Read(nano.NanoSkill, "NanoSkill", 2);
        from.Read(nano.NanoAddHP, "NanoAddHP", 3);
        // The field has 16 bits without a sign: a -1 in the file is accepted and becomes 65535.
        from.Read(nano.NanoSkillWeaponIndex, "NanoSkillWeaponIndex", 4);
        from.Read(nano.NextLevelNanoType, "NextLevelNanoType", 5);
        from.Read(nano.ModelFileName, "ModelFileName", 6);
        from.Read(nano.ChildModelFileName, "ChildModelFileName", 7);
        from.Read(nano.RenderStyleFile, "RenderStyleFile", 8);
        from.Read(nano.RenderStyleFile1, "RenderStyleFile1", 9);
        from.Read(nano.SkinFileName, "SkinFileName", 10);
        from.Read(nano.SkinFileName1, "SkinFileName1", 11);
        from.Read(nano.SkinFileName2, "SkinFileName2", 12);
        // Here the columns alternate between model and skin, while the struct holds both models
        // before both skins.
        from.Read(nano.SocketModelFileName1, "SocketModelFileName1", 13);
        from.Read(nano.SocketSkinFileName1, "SocketSkinFileName1", 14);
        from.Read(nano.SocketModelFileName2, "SocketModelFileName2", 15);
        from.Read(nano.SocketSkinFileName2, "SocketSkinFileName2", 16);
        // In the file this key stands once for each of the two elements. In a host row they take
        // columns 17 and 18, unless column 17 holds a list itself, so the next field begins at 19.
        from.Read(nano.PVHandArmSkinFiles, "PVHandArmSkinFiles", 17, {.repeated = true});
        from.Read(nano.AttachEffectName, "AttachEffectName", 19);
        from.Read(nano.ModelScale, "ModelScale", 20);
        from.Read(nano.NormalDamage, "NormalDamage", 21);
        from.Read(nano.BigShotDamage, "BigShotDamage", 22);
    }
} g_Nanos;

}  // namespace

bool LoadNanoCharacterButeTable() { return g_Nanos.Load(); }
void ClearNanoCharacterButeTable() { g_Nanos.Clear(); }

// A place that was never filled still has NanoType 0 and counts as missing, so callers need to
// check for null even with a number inside the table.
const NanoCharacterBute* GetNanoCharacterBute(int nanoType) {
    const NanoCharacterBute* const nano = g_Nanos.Get(nanoType);
    return nano && nano->NanoType > 0 ? nano : nullptr;
}
