// A room for worlds of which the server application has said nothing yet: its users come from the hosting server's
// tables, or from a file for tests.

#include "data/host_tables.h"
#include "data/record_reader.h"
#include "player/replay_records.h"
#include "server/server_shell.h"
#include "shell/globals.h"
#include "shell/room_info.h"

namespace {

constexpr const char* kTestRoomFile = "rez\\butes\\bf022.ltc";

void ReadUser(RecordReader from, UserInfo& user) {
    FixedText<13> name;
    from.Read(name, "UserID", 0);
    user.szUserID = name;
    user.bInUse = from.Row() || from.Find("UserID");
    from.Read(user.nTeam, "TeamIndex", 1);
    from.Read(user.anWeapon[0], "PrimaryWeapon", 2);
    from.Read(user.anWeapon[1], "SecondaryWeapon", 3);
    from.Read(user.anWeapon[2], "ThirdWeapon", 4);
    from.Read(user.anWeapon[3], "FourthWeapon", 5);
    from.Read(user.anWeapon[4], "FifthWeapon", 6);
    from.Read(user.nHelmet, "ArmorHelmet", 7);
    from.Read(user.nBodyArmor, "ArmorKevlar", 8);
}

/// False when the hosting server has no such table, or doesn't want it to be used.
bool ReadHostRoom(UserInfos& users) {
    const HostTable* const room = g_pServer->GetHostTable(kDefaultRoomTable);
    if (!room || !IsHostOptionOn("USE_TABLEDATA")) return false;
    for (; users.nCount < std::min(room->GetRowCount(), kMaxPlayers); ++users.nCount)
        ReadUser(RecordReader(room->GetRowAt(users.nCount)), users.tUser[users.nCount]);
    return true;
}

void ReadTestRoom(UserInfos& users) {
    const std::unique_ptr<DataStream> file = g_pServer->OpenDataFile(kTestRoomFile);
    CLTADocument document;
    if (!file || !ParseLTAStream(*file, true, document)) return;
    const std::vector<const CLTAElement*> sections = FindLTALists(document.Root(), "Multiplayer");
    if (sections.empty()) return;
    TableReport report(kTestRoomFile);
    for (const CLTAElement& entry : sections.front()->Elements())
        if (entry.IsList() && users.nCount < kMaxPlayers)
            ReadUser(RecordReader(entry, report), users.tUser[users.nCount++]);
}

}  // namespace

void LoadDefaultRoom() {
    SetMatchMapType(kGameTypeOfMap);
    SetRoomExtInfo({});
    SetRoomInfo({});
    const auto users = std::make_unique<UserInfos>();
    if (!ReadHostRoom(*users)) ReadTestRoom(*users);
    SetUserInfos(*users);
    ResetSlotTeamIndices();
    ClearReplayRecords();
}
