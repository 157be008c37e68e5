// What only the source files of AIServerObjectManager know of its state.
#pragma once

#include "ai/records.h"
#include "data/ai_create_data.h"
#include "engine/host_table.h"
#include "engine/types.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class AIServerObjectBase;
class AIServerObjectManager;

/// The monsters of one AI kind. They stay objects of the engine between two lives, hidden and without updates.
class AIObjectBasePool {
public:
    explicit AIObjectBasePool(const AICreateData& data) : m_Data(data) {}

    /// The first free one of that class, or a new one. Null when the engine makes none.
    AIServerObjectBase* Take(std::string_view className);
    void Return(HOBJECT object);
    void Remove();  ///< all of them, from the engine too

private:
    AIServerObjectBase* Make(const ClassDef& objectClass);

    struct Entry {
        HOBJECT object;
        bool inUse = false;
    };
    AICreateData m_Data;
    std::vector<Entry> m_Entries;  ///< in order of creation
};

class AISpawnWork {
public:
    std::vector<AIObjectBasePool> m_vecKindPools;  ///< by AI kind, from 1

    struct DodgeZone {
        bool registered = false;
        bool flag = false;
        LTVector position;
        int weight = 0;  ///< how dangerous it is there
    };
    std::array<DodgeZone, 19> m_aDodgeZones;  ///< the level enters them
    float m_fRepositionTime = 0;              ///< game time at which all monsters may be sent to such zones again

    float m_fRespawnDelayStart = 0;  ///< game time from which all delayed monsters count

    /// Ends a round in which nobody hurts the last monsters any more. Times of the round; a start of 0 stops it.
    struct KillTimer {
        float start = 0;
        float duration = 0;
        int threshold = 0;  ///< runs while fewer monsters than this are left
    } m_KillTimer;

    /// A monster that a player's body has knocked over, and dies of it at the end of the frame.
    struct BodyKill {
        int aiIndex = -1;
        HOBJECT player;
        std::uint8_t slot = kNoPlayer;
    };
    std::vector<BodyKill> m_vecBodyKills;

    /// A monster that an event throws towards the players.
    struct EventSpawn {
        int kind = 0;  ///< only 0 is ever thrown
        HOBJECT source;
        int sourceAIKind = 0;
        HOBJECT object;
        float degrees = 0;
        float rate = 0;
        std::string name;  ///< ends in the number of the launch point
    };
    std::vector<EventSpawn> m_vecEventSpawns;  ///< oldest first
};

/// The round's clock, by which corpses are counted: on defence maps that of the level.
float GetAIRoundClock();

HostRow FindCurrentAILevel(const AIServerObjectManager& manager);

/// Whether clients see a monster, and bodies and shots are stopped by it.
void ShowAIObject(HOBJECT object, bool shown);
