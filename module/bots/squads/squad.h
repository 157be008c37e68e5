// A squad of kGameTypeBotTeamMatch: one bot, its leader, with its orders, its way and its plan.
#pragma once

#include "bots/bot_state.h"
#include "bots/squads/mediator.h"
#include "bots/squads/route.h"
#include "engine/object.h"
#include "shell/numbers.h"

#include <cstdint>
#include <memory>

class AIServerObject_Squad_Bot;
class CAction_SquadThink;

/// 1 to 6 are its ways to move in a fight.
enum SquadSubState : int { kSquadSubStateNone = 0, kSquadSupports = 7, kSquadChases = 8, kSquadGuards = 9 };

class CSquadAIServerObject : public BaseClass, public CMediatorClass, public CColleagueClass {
public:
    CSquadAIServerObject();
    ~CSquadAIServerObject() override;

    void AssignBot(AIServerObject_Squad_Bot& bot);
    void LeaveBot();
    AIServerObject_Squad_Bot* GetBot() const;  ///< null when it is gone
    bool IsBotAlive() const;
    LTVector GetLeaderPosition() const;      ///< zero without a bot
    int GetTeam() const { return m_nTeam; }  ///< 0 attacks, 1 defends
    int GetSquadId() const { return m_nSquadId; }
    CAction_SquadThink& GetThink() { return *m_pThink; }
    SquadPathList& GetRoute() { return m_Route; }

    // Course and orders.

    void Start(int id, int team, int order, int site, int phase);
    void Update(float seconds);
    void Think(float seconds);
    void ResetForRound();
    void Notify(int slot, int event) override;  ///< a SquadBotEvent
    void TellCommand(SquadEvent event) const { SendToMediator(m_nSquadId, event); }

    int GetOrder() const { return m_nOrder; }
    void SetOrder(int order) { m_nOrder = order; }  ///< keeps its route
    void ReissueOrder(int order);
    void AssignOrderAt(int order, const LTVector& position);
    void AssignOrderAtAppend(int order, const LTVector& position);
    void AssignOrderToC4Weapon(int order, const LTVector& position);
    void AssignDefuseOrder(int order, const LTVector& position);
    void AssignOrderStraight(int order, const LTVector& position);

    int GetSubState() const { return m_nSubState; }
    void SetSubState(int subState);
    void ChooseCombatSubState();
    bool IsInAttackSubState() const { return m_nSubState >= 1 && m_nSubState <= 6; }
    bool Pursue();                                     ///< its target, if it has one and feels like it
    int GetEagerness() const { return m_nEagerness; }  ///< 1 to 100, for the round: how readily it helps

    // Where the leader is on its route.

    bool HasMovedSinceLastCheck();
    bool IsAtLastPathPoint() const;
    bool IsAtPenultimatePathPoint() const;  ///< or at the last one
    bool IsTargetLost() const;

    // What the leader does: squad_leader.cpp. Nothing without one.

    void MoveLeaderTo(const LTVector& position, bool holdFacing);
    void StopLeader();
    void ThrowLeaderGrenade();  ///< along m_rGrenadeRotation
    void EndLeaderGrenade();
    void SetLeaderMoveStyle(BotStance style);
    BotStance GetLeaderMoveStyle() const;
    void SetLeaderRandomJump(bool on, int percent);
    bool IsLeaderRandomJumpOn() const;

    // The plan and the command set them.

    LTRotation m_rGrenadeRotation;
    LTVector m_vGrenadeTarget;
    LTRotation m_rGuardRotation;           ///< it steps from side to side of it
    std::uint32_t m_nSwayInterval = 1000;  ///< ms
    int m_nPhase = -1;                     ///< of the round
    int m_nSite = -1;                      ///< 0 or 1: where it is to plant
    int m_nVisits = -1;                    ///< to the point that it goes to
    int m_nReplanCountdown = 0;            ///< thoughts until it starts anew with the C4
    int m_nBotKind = 0;                    ///< its bot's level
    std::uint8_t m_nTargetSlot = kNoPlayer;
    bool m_bCarriesC4 = false;
    bool m_bSniper = false;

private:
    template <class BuildRoute>
    void TakeOrder(int order, BuildRoute&& buildRoute);
    void StartAtNearestPoint();
    void MoveInFight();
    void Sway();

    std::uint8_t m_nBotSlot = kNoPlayer;
    int m_nSquadId = 0;
    int m_nTeam = -1;
    int m_nOrder = 0;
    int m_nSubState = kSquadSubStateNone;
    int m_nEagerness = 0;
    bool m_bActive = false;  ///< from its start to the round's end
    SquadPathList m_Route;
    std::unique_ptr<CAction_SquadThink> m_pThink;

    LTVector m_vDestination;   ///< the last one of a fight or a guard
    LTVector m_vLastPosition;  ///< of its leader, at the last check
    std::uint32_t m_nChaseStart = 0, m_nSwayStart = 0;
    bool m_bSwaysLeft = true;
    bool m_bHasKnifeFight = false;              ///< it has chosen how to move with a knife in hand
    int m_nCircleLimit = 0, m_nCircleStep = 0;  ///< it circles its target, to and fro
    bool m_bCirclesOn = false;
};
