// What the scripts of the AI2 and AI3 modes tell the rules: which monsters come when, lights, missions, start points. A
// rule makes an empty list, hands it to a script function, and reads what the script has put into it.
//
// Scripts know most of them under other names, which server/script_classes.cpp lists. Members with m_ and without a
// place there belong to the rules. Times are seconds.
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

struct ScirptArray : std::vector<std::int32_t> {};

// AI2 modes: the defence maps.

/// From a condition in a round on, the monsters of a control row come one after another.
struct AI2RespawnData {
    std::int32_t nRound = 0;
    std::int32_t nType = 0;  ///< the condition, and its value
    float fValue0 = 0;
    std::int32_t nControlNum = 0;
    std::int32_t m_nSpawned = 0;
    float fTimeRespawnDelay = 0;
    float m_fElapsed = 0;
};

struct stNameData {
    std::string strName;  ///< kind of monster
    std::int32_t nCount = 0;
};

struct AI2ControlData {
    std::int32_t nAIId = 0;       ///< number of the row
    std::int32_t nTeamIndex = 0;  ///< -1: the kind's own
    std::vector<stNameData> m_Names;
    std::int32_t nAiCount = 0;  ///< all together

    void push_back(const stNameData& name) { m_Names.push_back(name); }
};
using ControlNameDataScriptArray = std::vector<AI2ControlData>;

/// Monsters that come all at once, when a condition is met.
struct AI2EventRespawnData {
    std::int32_t nRound = 0;
    std::int32_t nTeamIndex = 0;
    std::int32_t nType = 0;  ///< the condition, and its value
    std::int32_t nValue0 = 0;
    std::string strName;
    std::int32_t nNum = 0;
    bool bIsUse = false;  ///< they have come
};

struct AI2BonusStageSystem {
    struct AI2BonusRespawnData {
        std::string strAIClassName;
        float fRoundPassedDelayTime = 0;
        float fRespawnIntervalTime = 0;
        std::int32_t nMaxCount = 0;
        std::int32_t nEjectIndex = 0;
        std::int32_t nPassIndex = 0;
        std::int32_t nEjectCount = 0;
        float fNextTime = 0;
        HOBJECT m_hPrepared;
    };
};

struct RespawnAIData {
    std::string m_AIName;
    std::int32_t m_AICount = 0;
    bool m_bAvailable = true;
};

struct RespawnData {
    std::int32_t m_Round = 0;
    std::int32_t m_RespawnPrioirty = 0;
    float m_fStartTime = 0;
    float m_fRespawnTime = 0;
    std::int32_t m_RespawnMaxCount = 0;
    std::int32_t m_TotalAICount = 0;
    std::int32_t m_nAlive = 0;
    float m_fStartElapsed = 0;
    float m_fRespawnElapsed = 0;
    std::vector<RespawnAIData> m_AIList;

    void push_back(const RespawnAIData& entry) { m_AIList.push_back(entry); }
};
using RespawnDataScriptArray = std::vector<RespawnData>;

/// The group of start points that each kind of monster uses.
struct RespawnTeamindexScriptArray {
    std::map<std::string, std::int32_t> m_Teams;

    void push_back(std::int32_t team, const std::string& kind) { m_Teams[kind] = team; }
};

/// What all search lights of the battleship have.
struct SearchLight {
    std::int32_t nLightNodeIndex = 0;  ///< the clients' light
    float fElapsedTime = 0;            ///< when it goes on
    float fDulationTime = 0;           ///< how long it stays on
    float fMinRadius = 0;
    float fMaxRadius = 0;
    std::int32_t nRed = 0;
    std::int32_t nGreen = 0;
    std::int32_t nBlue = 0;
    std::int32_t m_nState = 0;  ///< 0 idle, 1 armed, 2 lit, 3 done
};

/// Moves along path points during a round.
struct SearchLightData : SearchLight {
    std::int32_t nRoundNum = 0;
    std::vector<std::int32_t> m_Path;

    void push_back(std::int32_t point) { m_Path.push_back(point); }
};

/// Follows a monster.
struct SearchLightData_AI : SearchLight {
    std::int32_t nRoundNum = 0;
    std::int32_t nAITableIndex = 0;  ///< kind of the monster
    std::int32_t m_nTarget = -1;     ///< its AI index, -1 for none
};

/// Goes on when the core is hit.
struct SearchLightData_DefenceCore : SearchLight {
    float fCoolTime = 0;  ///< until it may go on again
    std::vector<std::int32_t> m_Path;
    float m_fCountdown = 0;

    void push_back(std::int32_t point) { m_Path.push_back(point); }
};

// AI3 modes: tower and canyon.

struct RespawnAIDataEx : RespawnAIData {
    std::string m_scriptName;
    std::int32_t m_modelId = 0;
};

struct AI3RespawnData {
    std::int32_t m_Round = 0;
    std::int32_t m_RespawnPrioirty = 0;
    float m_fStartTime = 0;
    float m_fRespawnTime = 0;
    std::int32_t m_RespawnMaxCount = 0;
    std::int32_t m_RespawnPointGroup = 0;
    std::vector<RespawnAIDataEx> m_AIList;

    void push_back(const RespawnAIDataEx& entry) { m_AIList.push_back(entry); }
};
using AI3RespawnDataScriptArray = std::vector<AI3RespawnData>;

/// When the damage sites of the tower are on.
struct AI3RiveRarivDZData {
    std::int32_t m_nRound = 0;
    float m_fFirstTime = 0;
    float m_fSecondTime = 0;
    std::vector<std::int32_t> m_Sites;
    float m_fStartCoolTime = 0;
    float m_fLoopTime = 0;

    void push_back(std::int32_t site) { m_Sites.push_back(site); }
};
using AI3RiveRarivDZDataScriptArray = std::vector<AI3RiveRarivDZData>;

struct AI3StartPointInfo {
    std::int32_t m_nStandIndex = 0;  ///< map point
    float m_fOpenTime = 0;
};

/// By event volume.
struct AI3FatalCantonStartPointScriptArray : std::map<std::int32_t, AI3StartPointInfo> {
    void push(std::int32_t volume, const AI3StartPointInfo& info) { insert_or_assign(volume, info); }
};

struct AI3JumpStandInfo {
    std::int32_t m_nValumeIndex = 0;
    std::int32_t m_nStandIndex = 0;
    float m_fOpenTime = 0;
    std::int32_t m_nEnable = 0;
};
using AI3FatalCantonJumpStandScriptArray = std::vector<AI3JumpStandInfo>;

/// A mission of the canyon.
struct AiMissionInfo {
    std::int32_t m_iType = 0;
    std::int32_t m_iTimeEndType = 0;
    float m_fMissionTime = 0;
    std::int32_t m_iStartIndex = 0;
    std::int32_t m_iEndIndex = 0;
    std::int32_t m_iSubType = 0;
    std::int32_t m_iRewardIndex = 0;
    std::int32_t m_nState = 0;
    std::int32_t m_nLastSeconds = 0;
    float m_fElapsed = 0;
};
using AiMissionInfoScriptArray = std::vector<AiMissionInfo>;
