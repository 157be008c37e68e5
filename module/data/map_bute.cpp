/*
 * Fills the map records from a bracketed file or from the rows of a host table, and answers
 * lookups by map index. The field readers serve both sources: a RecordReader gets a key for the
 * file and a column for the row, and where the sources differ the code asks from.Row().
 * FillFromHost runs the same MapTable::Read for each row and then adds what only the host has.
 * Spot weapons come in separate ways, by numbered keys in the file and by a table of groups for
 * rows.
 */
#include "data/map_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"
#include "shell/globals.h"
#include "shell/numbers.h"

#include <charconv>

namespace {

/// Checksums stand in the file as hexadecimal texts. False when this is none.
bool ParseHex(std::string_view text, std::uint32_t& value) {
    // from_chars stops at the first character that is no hexadecimal digit, so "0x1F" gives 31 and
    // "1G" is refused. An empty text needs a test of its own, because there the stop is the end as
    // well.
    value = 0;
    if (text.starts_with("0x") || text.starts_with("0X")) text.remove_prefix(2);
    const char* const end = text.data() + text.size();
    return std::from_chars(text.data(), end, value, 16).ptr == end && !text.empty();
}

/// The record keeps it as a real number, the file gives a whole one.
void ReadWhole(RecordReader& from, float& field, const char* key, int column) {
    if (from.Row()) {
        field = from.Row().Real(column);
    } else if (from.Find(key)) {
        std::int32_t number = 0;
        from.Read(number, key);
        field = static_cast<float>(number);
    }
}

/// Three numbers of the position, then pitch, yaw and roll in radians.
void ReadCamera(RecordReader& from, LTVector& position, LTRotation& rotation, const char* key, int column) {
    constexpr int kNumbers = 6;
    from.Read(position, key, column, {.needs = kNumbers});
    const CLTAElement* const list = from.Find(key);
    // With fewer than six values in the file the rotation stays as it is; otherwise angles that
    // weren't given would be turned into one.
    if (!from.Row() && (!list || list->ValueCount() < kNumbers)) return;
    LTVector angles;
    // In the file the angles are values 4 to 6 of the same key, in a row the columns behind the
    // position: 21 to 23 when the camera begins at 18.
    from.Read(angles, key, column + 3, {.first = 4});
    // The server interface does the conversion, so g_pServer has to be set before maps are loaded.
    rotation = g_pServer->Common()->EulerToRotation(angles.x, angles.y, angles.z);
}

void ReadNames(RecordReader& from, MapBute& map) {
    from.Read(map.MapName, "MapName", 1);
    from.Read(map.MapFileName, "MapFileName", 2);
    from.Read(map.MapNaviFileName, "MapNaviFileName", 3);
    from.Read(map.MapLobbyIcon, "MapLobbyIcon", 4);
    from.Read(map.MapRoomIcon, "MapRoomIcon", 5);
    from.Read(map.LoadingTexFileNameGR, "LoadingTexFileNameGR", 6);
    from.Read(map.LoadingTexFileNameBL, "LoadingTexFileNameBL", 7);
    from.Read(map.MapSearchSubName, "MapSearchSubName", 8);
    from.Read(map.MinimapFileNameGR, "MinimapFileNameGR", 116);
    from.Read(map.MinimapFileNameBL, "MinimapFileNameBL", 117);
    ReadWhole(from, map.MinimapWidth, "MinimapWidth", 119);
    ReadWhole(from, map.MinimapHeight, "MinimapHeight", 120);
    from.Read(map.MusicName, "MusicName", 121);
    from.Read(map.WaterEnvSound, "WaterEnvSound", 122);
}

void ReadRules(RecordReader& from, MapBute& map) {
    from.Read(map.TeamToGiveExplosive, "TeamToGiveExplosive", 9);
    from.Read(map.MapRuleType, "MapRuleType", 10);
    from.Read(map.MapRuleSubType, "MapRuleSubType", 11);
    from.Read(map.MaxPlayers, "MaxPlayers", 12);
    from.Read(map.MapTurns, "MapTurns", 13);
    from.Read(map.RevitalizeMap, "RevitalizeMap", 14);
    from.Read(map.NewMap, "NewMap", 15);
    from.Read(map.RandomRespawnTeamDeathMatch, "RandomRespawnTeamDeathMatch", 16);
    from.Read(map.AdditionalConsoleString, "AdditionalConsoleString", 114, {.repeated = true, .oneCell = true});
    ReadWhole(from, map.HellPosY, "HellPosY", 115);
    from.Read(map.UseWeapons, "UseWeapons", 136, {.needs = 6});
    // A file without the key leaves UsableBag true, so this has to stand before the read. A row
    // gets no such default.
    if (!from.Row()) map.UsableBag = true;
    from.Read(map.UsableBag, "UsableBag", 152);
}

void ReadCameras(RecordReader& from, MapBute& map) {
    from.Read(map.NewObserverCameraMode, "NewObserverCameraMode", 17);
    ReadCamera(from, map.DefaultCameraPosition, map.DefaultCameraRotation, "DefaultCameraPositionAndRotation", 18);
    ReadCamera(from, map.C4CameraPositionA, map.C4CameraRotationA, "C4CameraPosAndRotA", 24);
    ReadCamera(from, map.C4CameraPositionB, map.C4CameraRotationB, "C4CameraPosAndRotB", 30);
    // The file gives seven numbers for one camera after the other, 70 in all; a row has all ten
    // positions first and the rotations behind them. Camera 2 has values 15 to 21 in the file, but
    // columns 42 to 44 and 74 to 77 in a row.
    for (int i = 0; i < static_cast<int>(map.CameraPositions.size()); ++i) {
        const std::size_t camera = static_cast<std::size_t>(i);
        from.Read(map.CameraPositions[camera], "CameraPosAndQuat", 36 + 3 * i, {.first = 7 * i + 1, .needs = 70});
        for (int part = 0; part < 4; ++part) {
            from.Read(map.CameraRotations[static_cast<std::size_t>(part)][camera], "CameraPosAndQuat",
                      66 + 4 * i + part, {.first = 7 * i + 4 + part});
        }
    }
    from.Read(map.OrthoCameraPosAndRot, "OrthoCameraPosAndRot", 106, {.needs = 6});
    // Width and height share one key in the file but have a column each in a row.
    from.Read(map.OrthoWidth, "OrthoWidthHeight", 112, {.needs = 2});
    from.Read(map.OrthoHeight, "OrthoWidthHeight", 113, {.first = 2});
}

void ReadEffects(RecordReader& from, MapBute& map) {
    from.Read(map.FXname, "FXname", 123);
    from.Read(map.EmissionInterval, "EmissionInterval", 125);
    from.Read(map.ParticlesPerEmission, "ParticlesPerEmission", 126);
    from.Read(map.GravityAccel, "GravityAccel", 127);
    from.Read(map.EmissionMaxSize, "EmissionMaxSize", 128);
    from.Read(map.LimitY, "LimitY", 129);
    from.Read(map.SightDist, "SightDist", 130);
    from.Read(map.StartOffsetY, "StartOffsetY", 131);
}

/// The name of a file with resources, and its checksum.
void ReadResource(RecordReader& from, FixedText<16>& name, std::uint32_t& checkSum, const char* key, int column) {
    from.Read(name, key, column, {.needs = 2});
    const CLTAElement* const list = from.Find(key);
    // The cast turns a negative number from the row into the unsigned one with the same 32 bits,
    // so -1 becomes 0xFFFFFFFF. Without a name the checksum is left alone.
    if (from.Row() && !name.empty()) checkSum = static_cast<std::uint32_t>(from.Row().Int(column + 1));
    const CLTAElement* const value = list ? list->Value(2) : nullptr;
    // In the file the checksum is the second value of the key. A malformed one is reported here
    // together with its list.
    if (value && !ParseHex(value->Text(), checkSum)) from.Complain(*list, *value);
}

// Only the ends of the list are kept: 3, 4 and 7 give 3 and 7. A single number sets SynopsisFirst
// alone, and without numbers both fields stay as they are.
void ReadSynopsis(RecordReader& from, MapBute& map) {
    const CLTAElement* const list = from.Find("Synopsis");
    const std::vector<std::int32_t> numbers = from.Row()               ? from.Row().Ints(153)
                                              : list && list->Value(1) ? ParseIntList(list->Value(1)->Text())
                                                                       : std::vector<std::int32_t>();
    if (!numbers.empty()) map.SynopsisFirst = numbers.front();
    if (numbers.size() > 1) map.SynopsisLast = numbers.back();
}

/// Each place has a numbered key of its own.
void ReadSpotWeapons(RecordReader& from, MapBute& map) {
    map.HasSpotWeapons = false;
    // Comes before the loop, so that places without a key in the file hold kNoWeapon.
    map.SpotWeaponType.fill(kNoWeapon);
    for (std::size_t i = 0; i < map.SpotWeaponType.size(); ++i) {
        // The keys count from 1 and the array from 0: "SpotWeaponType1" fills index 0,
        // "SpotWeaponType100" the last one. A single key with a value is enough to set
        // HasSpotWeapons.
        const CLTAElement* const key = from.Find("SpotWeaponType" + std::to_string(i + 1));
        if (!key || !key->Value(1)) continue;
        from.ReadValue(map.SpotWeaponType[i], *key, 1);
        map.HasSpotWeapons = true;
    }
}

/// The row names a group, or stands for all places itself when it names none.
void TakeSpotWeapons(const HostTable& groups, HostRow row, MapBute& map) {
    const std::int32_t group = row.Int(151);
    if (group <= 0) {
        // A group of 0 fills the places with 0, one of -1 with 65535. HasSpotWeapons isn't touched
        // here.
        map.SpotWeaponType.fill(static_cast<std::uint16_t>(group));
        return;
    }
    const std::vector<std::int32_t>& weapons = groups.GetRowByKey(group).Ints(1);
    // A group is taken whole or not at all: unless it has exactly 100 weapons, the places keep
    // what they had. This also stops transform from writing past the end of the array.
    if (weapons.size() != map.SpotWeaponType.size()) return;
    std::ranges::transform(weapons, map.SpotWeaponType.begin(),
                           [](std::int32_t weapon) { return static_cast<std::uint16_t>(weapon); });
    map.HasSpotWeapons = true;
}

void ReadHostFields(HostRow row, MapBute& map) {
    // The keys are empty because these fields are read from columns only. Of them, a map from the
    // file gets just EPRate, set in MapTable::Read.
    RecordReader from(row);
    from.Read(map.HostUseWeapons, "", 145);
    from.Read(map.EPRate, "", 154);
    from.Read(map.HostFlag1, "", 155);
    from.Read(map.HostFlag2, "", 156);
    from.Read(map.HostFlag4, "", 157);
    from.Read(map.HostText1, "", 158);
    from.Read(map.HostText2, "", 159);
    from.Read(map.HostFlag3, "", 160);
    from.Read(map.HostText3, "", 161);
    from.Read(map.HostFlag5, "", 162);
    from.Read(map.HostText4, "", 163);
}

class MapTable : public DataTable<MapBute> {
public:
    MapTable()
        : DataTable({.name = "CMapButeMgr",
                     .file = "rez\\butes\\bf009.ltc",
                     .key = "Map",
                     .failure = "MAP_BUTE_FILE Loading Failed",
                     .hostTable = kMapTable,
                     .slots = kMaxMaps,
                     .slotKey = "MapIndex"}) {}

    // MapIndex has 16 bits, so the slot is made from the same 16 bits: 65537 gives slot 1, and -1
    // gives 65535 instead of a negative slot.
    std::int64_t SlotOf(std::int32_t number) const override { return static_cast<std::uint16_t>(number); }

    void Read(RecordReader& from, MapBute& map) override {
        // No column is named here; for a row FillFromHost sets the index beforehand.
        from.Read(map.MapIndex, "MapIndex");
        ReadNames(from, map);
        ReadRules(from, map);
        ReadCameras(from, map);
        from.Read(map.Environment, "Environment", 124);
        // Without Environment the effects are read into a record that is thrown away, and the map
        // keeps its defaults. Environment therefore has to be read first.
        MapBute ignored;
        ReadEffects(from, map.Environment ? map : ignored);
        ReadResource(from, map.MapRezFile, map.MapCheckSum, "MapRezFileAndCheckSum", 132);
        ReadResource(from, map.TexRezFile, map.TexCheckSum, "TexRezFileAndCheckSum", 134);
        ReadSynopsis(from, map);
        // The rest is for the file alone. A row gets its spot weapons and EPRate from
        // TakeSpotWeapons and ReadHostFields after this returns.
        if (from.Row()) return;
        ReadSpotWeapons(from, map);
        // The default of the struct is 0, and a factor of 0 would leave no experience.
        map.EPRate = 1;
    }

    /// The id of a row is one above its map's index.
    bool FillFromHost(const HostTable& table) override {
        const HostTable* const spotWeapons = FindHostTable(kSpotWeaponTable);
        const int rows = table.GetRowCount();
        // Stands before Allocate, so nothing has been allocated when this refuses. At most 511
        // rows pass, one fewer than there are slots.
        if (!spotWeapons || rows >= kMaxMaps) return false;
        Allocate(kMaxMaps);
        std::size_t count = 0;
        for (int i = 0; i < rows; ++i) {
            const HostRow row = table.GetRowByKey(i + 1);
            // An id without a row leaves a gap and isn't counted: with a row count of 3 and no id
            // 2, slots 0 and 2 are filled and the count is 2.
            if (!row) continue;
            MapBute& map = At(static_cast<std::size_t>(i));
            map.MapIndex = static_cast<std::uint16_t>(i);
            RecordReader from(row);
            Read(from, map);
            ReadHostFields(row, map);
            TakeSpotWeapons(*spotWeapons, row, map);
            ++count;
        }
        SetCount(count);
        return true;
    }
} g_Maps;

}  // namespace

bool LoadMapButeTable() { return g_Maps.Load(); }
void ClearMapButeTable() { g_Maps.Clear(); }
int GetMapButeCount() { return g_Maps.GetCount(); }
// The cast keeps the low 16 bits, so 65535 asks for -1 and 65539 for map 3.
const MapBute* GetMapBute(int mapIndex) { return g_Maps.Get(static_cast<std::int16_t>(mapIndex)); }
