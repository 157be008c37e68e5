// What a map's events order from the objects of the level.
#pragma once

#include "engine/types.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// One event of the map's table.
struct AIEventInfo {
    std::int32_t m_nEventID = -1;
    std::array<std::string, 5> m_strParam;  ///< what the action needs: numbers, lists, names of objects
    float m_fDelay = 0;                     ///< seconds until the linked events; of a camera shot its length
    std::int32_t m_nParam = 0;              ///< the variant of what is to be done

    std::int32_t m_nActionType = 42;
    std::int32_t m_nLevelValue = 0;     ///< for the room's difficulty: in most actions the control key of a monster
    std::vector<HOBJECT> m_vecTargets;  ///< the objects that the first text names
    std::vector<std::int32_t> m_vecValues;
    std::array<std::int32_t, 10> m_aNextEventID{};  ///< follow at once; 0 for none
    std::array<std::int32_t, 10> m_aLinkEventID{};  ///< follow after the delay
    std::int32_t m_nBossKey = 0;                    ///< only the boss arena's events have one

    // What sets it off.

    struct Condition {
        std::int32_t m_nValue = 0;
        bool m_bMet = false;
    };
    std::int32_t m_nTriggerType = 24;  ///< an EventTrigger
    std::vector<HOBJECT> m_vecSources;
    std::vector<Condition> m_vecConditions = std::vector<Condition>(1);

    // How it stands.

    bool m_bReady = true;
    bool m_bNotFired = true;
    std::optional<std::uint32_t> m_nFireTime;  ///< milliseconds; while its delay runs
    std::vector<int> m_vecUsers;               ///< `GetUserKey` of the players who have used its burrow
    std::optional<std::uint32_t> m_nLastUse;   ///< milliseconds
    bool m_bUsedByAll = false;
};

/// One shot of the map's own table of shots.
struct CameraEventInfo {
    std::int32_t number = -1;
    std::int32_t gameType = 2;
    std::int32_t stage = 0, round = 0;  ///< for matches against monsters
    std::int32_t link = 0;              ///< 0: it comes at its time, else only after another shot
    float startTime = 0;                ///< seconds of the level
    std::array<std::string, 5> params;  ///< names of camera points
    float duration = 0;                 ///< seconds
    std::int32_t nextNumber = 0;        ///< the shot that is started right after this one
    std::int32_t endNumber = 0;         ///< the one that comes when this one is over
    bool active = true;                 ///< not played yet
};
