/*
 * Fills one record for each kind of ground and hands the records out by their number. The shared
 * DataTable does the loading, and this class tells it where the table is and how to read one
 * record. Each field is given both a key, for the table file, and a column, for a row of the host
 * table, so one Read serves both sources.
 */
#include "data/texture_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"

namespace {

class TextureTable : public DataTable<TextureBute> {
public:
    TextureTable()
        : DataTable({.name = "CTextureButeMgr",
                     .file = "rez\\butes\\bf008.ltc",
                     .key = "Texture",
                     .failure = "TEXTURE_BUTE_FILE Loading Failed",
                     .hostTable = kTextureTable,
                     .slots = kMaxTextureTypes,
                     .slotKey = "TextureType"}) {}

    // The calls need not follow the order of the columns, because each names its own. A changed
    // column number would shift what is read from the host table, though the file would still load
    // as before.
    void Read(RecordReader& from, TextureBute& texture) override {
        from.Read(texture.TextureType, "TextureType", 0);
        ReadEffects(from, texture);
        ReadSounds(from, texture);
        from.Read(texture.WallShotEnabled, "WallShotEnabled", 16);
        from.Read(texture.PerfectWallShotEnabled, "PerfectWallShotEnabled", 17);
        from.Read(texture.EdgeShotEnabled, "EdgeShotEnabled", 22);
        // The fields below have no key, only columns, so a record from the file keeps their
        // defaults.
        if (!from.Row()) return;
        // Eight texts take the columns 23 to 30, which is why the next field starts at 31.
        from.Read(texture.HostTexts, "", 23);
        from.Read(texture.HostText9, "", 31);
    }

private:
    static void ReadEffects(RecordReader& from, TextureBute& texture) {
        from.Read(texture.ImpactFXNum, "ImpactFXNum", 1);
        // Five texts take the columns 2 to 6, and in the file the keys from "ImpactFX1" to
        // "ImpactFX5".
        from.Read(texture.ImpactFX, "ImpactFX", 2, {.lower = true, .numbered = true});
        from.Read(texture.ScalableImpactFX, "ScalableImpactFX", 7);
        from.Read(texture.BulletMarkFX, "BulletMarkFX", 8, {.lower = true});
    }

    // The columns 16 and 17 between the two groups of sounds belong to the wall shot fields, which
    // Read takes itself.
    static void ReadSounds(RecordReader& from, TextureBute& texture) {
        from.Read(texture.LeftFootstepSoundName, "LeftFootstepSoundName", 9);
        from.Read(texture.RightFootstepSoundName, "RightFootstepSoundName", 10);
        from.Read(texture.LandingSoundName, "LandingSoundName", 11);
        from.Read(texture.JumpSoundName, "JumpSoundName", 12);
        from.Read(texture.HitSoundName1, "HitSoundName1", 13);
        from.Read(texture.HitSoundName2, "HitSoundName2", 14);
        from.Read(texture.HitSoundName3, "HitSoundName3", 15);
        from.Read(texture.NanoLeftFootstepSoundName, "NanoLeftFootstepSoundName", 18);
        from.Read(texture.NanoRightFootstepSoundName, "NanoRightFootstepSoundName", 19);
        from.Read(texture.NanoLandingSoundName, "NanoLandingSoundName", 20);
        from.Read(texture.NanoJumpSoundName, "NanoJumpSoundName", 21);
    }
} g_Textures;

}  // namespace

bool LoadTextureButeTable() { return g_Textures.Load(); }
void ClearTextureButeTable() { g_Textures.Clear(); }
const TextureBute* GetTextureBute(int textureType) { return g_Textures.Get(textureType); }
