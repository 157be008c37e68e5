// The records that monsters, their manager and the modes hand to each other.
#pragma once

#include "engine/types.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>

/// What a target is.
enum AITargetType : int {
    kAITargetCharacter = 0,
    kAITargetMonster = 1,
    kAITargetBreakable = 2,
    kAITargetBreakableLink = 3,
    kAITargetDoor = 4,
    kAITargetLastOther = 7,  ///< 5 to 7 are other objects
    kAITargetNone = 9,
};

/// How a monster moves when it doesn't walk: from its spawn point, or later.
enum SpecialMove : int {
    kSpecialMoveNone = 0,
    kSpecialMoveJump = 1,
    kSpecialMoveFlyNodes = 2,
    kSpecialMoveDrop = 3,
    kSpecialMoveFlyNodesWithAction = 4,  ///< of control rows only: it goes at the end of its way
    kSpecialMoveStraight = 5,
};

struct AITargetRecord {
    int m_eType = kAITargetNone;
    HOBJECT m_hObject;
    int m_nIndex = -1;

    bool Set(int type, HOBJECT object);  ///< refuses a null object and types from 8 on
    void Clear() { *this = {}; }
};

/// What a monster is like: its rows in the tables, worked out for the level. ("Range" in centimetres.)
struct AIStatRecord {
    int nTypeId = 0;
    std::string strName;
    int nAIType = 0;
    int nSpawnGuardTime = 0;  ///< seconds after the spawn without damage
    float fMoveSpeed = 0;
    float fKillExperience = 0;
    float fKillPoints = 0;
    std::string strName2;
    int nWeaponId = 0;
    int nAttackDamage = 0;
    float fRangeScale = 0;
    float fAttackRange = 0;
    float fChaseRange = 0;
    int nMaxHealth = 0;
    float fFallSpeed = 1800.0f;
    float fAnimRate = 0;
    float fAnimRateSaved = 0;
    float fDamageScale = 0;  ///< of the damage that it takes
    int nLevelBonus = 0;     ///< above 0 it also raises the room's attack bonus
};

/// A control row: which monsters come, when and where.
struct AICreateRecord {
    int nControlSet = 0;
    int nMapIndex = 0;
    int nControlType = 0;  ///< 2 map event, 3 burrow, 6 trigger, 7 pattern, 8; others by round and time
    int nControlKey = 0;   ///< number of the row
    int nRound = 0;
    int nSpawnParam = 0;    ///< respawn point
    int nObjectTypeId = 0;  ///< row in host table 22
    int nStatId = 0;        ///< row in host table 23
    int nAITableIndex = 0;  ///< row in host table 29
    int nWeaponId = 0;      ///< row in host table 26
    int nCount = 0;         ///< still to come
    int eStartState = 0;    ///< state of the controller; 5 and 24 walk in chains
    int nDestinationKey = 0;
    int nSpawnMoveMode = kSpecialMoveNone;
    int nLinkedAIIndex = -1;
    int nTimeMode = 0;  ///< the first comes by: 0 round time, 1 deaths of team 1, 2 at once, 4 after a chain group
    int nTimeValue = 0;
    float fRespawnInterval = 0;  ///< seconds from the death of the last one
    bool bFirstSpawn = true;
    bool bHasDied = false;  ///< the last one that came
    float fDeathTime = 0;   ///< round time when it died
    bool bScoreDamage = false;
    int nBurrowKey = -1;
    std::array<int, 3> anChainTuningIds{};  ///< rows in host table 58, for the phases of a chain's head
    int nWaitGroupKey = -1;
    std::uint8_t nBarrierStage = 0;
    int nCombineKey = 0;  ///< row in host table 79
};

/// The manager drops its rows at each round start; one lives on as long as a monster that came from it.
using AICreateRecordPtr = std::shared_ptr<AICreateRecord>;

/// What a player has done to a monster.
struct PlayerInformation {
    HOBJECT hCharacter;
    int nDamage = 0;  ///< since the last reset, as the two counters
    int nHitCount = 0;
    int nCounter1 = 0;
    int nCounter2 = 0;
    int nDamageAll = 0;
};

/// One thing that a monster's shot has met.
struct AIHitRecord {
    HOBJECT hObject;
    LTVector vPoint;
    int eState = 0;  ///< 0 the level stopped the shot, 1 a character, 2 another object
    std::uint32_t nSurface = 0;
};
