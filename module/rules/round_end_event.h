// Round-end events: each says for some game types when a round is over and who has won it. All of them live as long as
// the module; the round manager asks the one that fits the room.
#pragma once

#include "engine/message.h"
#include "rules/round_result.h"

#include <cstdint>

class CRoundMgr;
struct RoomInfo;

class IRoundEndEvent {
public:
    IRoundEndEvent();
    virtual ~IRoundEndEvent();

    virtual void OnRoundStart() { m_Result = {}; }
    virtual bool CheckRoundEnd() { return false; }  ///< true: the round is over, and GetResult says how it went
    virtual int GetGameMoney(std::uint8_t team, bool dead) { return 0; }  ///< at the round's end, for each player
    virtual void OnLastTeamStanding(std::uint8_t team) {}
    virtual std::uint32_t OnObjectMessage(HOBJECT sender, MessageReader message) { return 1; }

    const RoundResult& GetResult() const { return m_Result; }

    RoundResult m_Result;
    CRoundMgr* m_pOwner = nullptr;  ///< null until the event is made the active one. The round manager sees to it.
};

enum class RoundEndEventKind {
    C4,
    TeamDeathMatch,
    DeathMatch,
    Escape,
    Tutorial,
    AI,
    TrainingWeapon,
    Hidden2Elimination,
    Hidden2Injection,
    Boss,
    TM2,
    LightTeamMatch,
    WeaponMaster,
};

IRoundEndEvent& GetRoundEndEvent(RoundEndEventKind kind);
/// The one of the room's game type; null for none. A rule sets its own in OnRoomInfoSet.
IRoundEndEvent* ChooseRoundEndEvent(const RoomInfo& room);
