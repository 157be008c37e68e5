// Where the squads of a team come from, and which soldiers are in them.

#include "ai/level/map_tables.h"
#include "data/text_values.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/squads/ai_path.h"
#include "modes/wave/squads/squad_pair.h"
#include "modes/wave/squads/squad_spawner.h"
#include "protocol/message_numbers.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "world/level_object.h"
#include "world/object_property.h"

#include <algorithm>

namespace {

// Reads the respawn points of a level and hands them to the squad spawner of their team.
// OnPrecreate stores the properties with g_pAIRespawnPointManager, OnInitialUpdate adds place and
// rotation, and OnAllObjectsCreated makes the spawner's record and the creation message. The
// object itself keeps just m_nIndex, the key by which FindData gets the stored data back. FindData
// can return null, and its callers check for that.
constexpr PropertyDef kProperties[] = {
    Text("Index"),  // only shown: the number stands in the name
    LongInt("AI_PROTO_ID"),
    LongInt("AI_PATTERN"),
    LongInt("AI_WEAPON_ID"),
    LongInt("AI_START_VALUE"),  // seconds until the first squad
    Real("AI_RESPAWN_TIME"),    // seconds between two squads
    LongInt("AI_TEAMINDEX"),
    Text("AI_PATH"),  // its first WaveAIPath
    LongInt("AI_MEMBER_COUNT", 4),
    LongInt("GROUP_INDEX"),
};

constexpr std::string_view kUsualName = "AIRespawnPoint";  // and a number
constexpr std::size_t kPathNameLength = 31;
constexpr std::int32_t kMostMembers = 16;

}  // namespace

class Wave_AIRespawnPoint : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags |= kFlagForClients;
        info.objectType = ObjectType::Plain;
        // Objects made during play have no level properties to read, and without the manager there
        // is nowhere to keep them.
        if (isFromLevel && g_pAIRespawnPointManager) ReadRespawnData(info);
    }

    void OnInitialUpdate() override {
        // ReadRespawnData has stored the data without place and rotation; they are written
        // straight into the manager's entry here.
        if (WaveRespawnInfo* const data = FindData()) {
            data->m_vPosition = GetPosition();
            data->m_rRotation = GetRotation();
        }
    }

    void OnAllObjectsCreated() override {
        // Left until the whole level exists, because the path is looked up by its name and may be
        // created after this point.
        CreateWaveAIControlData();
        MessageWriter message = Pack(MSG_SC_AIRESPAWN_POINT);
        message.WriteBits(static_cast<std::uint32_t>(m_nIndex), 16);
        SetCreationMessage(message);
    }

    void ReadRespawnData(const ObjectCreateInfo& info) {
        // Only the length of the usual name is used, not its letters: "AIRespawnPoint12" loses 14
        // characters and gives 12. A name without a number leaves the index at 0.
        if (info.name.size() > kUsualName.size())
            m_nIndex = ParseInt(std::string_view(info.name).substr(kUsualName.size()));
        WaveRespawnInfo data{.m_nIndex = m_nIndex};
        info.Read("AI_PROTO_ID", data.m_nPrototypeId);
        info.Read("AI_PATTERN", data.m_nPattern);
        info.Read("AI_WEAPON_ID", data.m_nWeaponId);
        info.Read("AI_START_VALUE", data.m_nStartValue);
        info.Read("AI_RESPAWN_TIME", data.m_fRespawnTime);
        info.Read("AI_TEAMINDEX", data.m_nTeam);
        ReadText(info, "AI_PATH", data.m_strPath, kPathNameLength);
        info.Read("AI_MEMBER_COUNT", data.m_nMemberCount);
        info.Read("GROUP_INDEX", data.m_nGroupIndex);
        // A squad that is too large is reported and cut, not refused: 20 members become 16 and the
        // point still works.
        if (data.m_nMemberCount > kMostMembers) {
            PrintLog(PrintLevel::Error, "%s: a squad of %d soldiers is too large, %d will come", info.name,
                     data.m_nMemberCount, kMostMembers);
            data.m_nMemberCount = kMostMembers;
        }
        // Stored under the number from the name, so points of a level need different numbers to
        // keep their data apart.
        g_pAIRespawnPointManager->AddWaveRespawnInfo(m_nIndex, data);
    }

    void CreateWaveAIControlData() const {
        const WaveRespawnInfo* const data = FindData();
        // Without stored data, or without a spawner for the team, the point stays in the level but
        // gets no record.
        WaveSquadSpawner* const spawner = data ? WaveSquadPair::GetInstance().GetSpawner(data->m_nTeam) : nullptr;
        if (!spawner) return;
        WaveAIPath::Find(data->m_strPath, m_hObject);  // names what the level lacks, once
        // The member count isn't handed over and stays in the manager's data. Of the group index
        // the low 16 bits are kept, so -1 becomes 65535 and 65537 becomes 1.
        spawner->AddRecord({.index = data->m_nIndex,
                            .prototypeId = data->m_nPrototypeId,
                            .pattern = data->m_nPattern,
                            .weaponId = data->m_nWeaponId,
                            .startValue = data->m_nStartValue,
                            .respawnTime = data->m_fRespawnTime,
                            .team = data->m_nTeam,
                            .groupIndex = data->m_nGroupIndex & 0xFFFF,
                            .path = data->m_strPath});
    }

    WaveRespawnInfo* FindData() const {
        return g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindWaveRespawnInfo(m_nIndex) : nullptr;
    }

    int m_nIndex = 0;
};
REGISTER_CLASS(Wave_AIRespawnPoint, kProperties);
