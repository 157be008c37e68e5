// The command of the squads: it gives each bot a squad of its own, hands out the orders, and sees to the C4. The
// team that has it is their team 0 and attacks a bomb site; the other one is team 1 and defends both.
#pragma once

#include "bots/squads/mediator.h"
#include "bots/squads/squad.h"
#include "shell/timers.h"

#include <array>
#include <map>
#include <vector>

class CSquadAIServerObjectMgr : public CMediatorClass {
public:
    CSquadAIServerObjectMgr();            ///< with a squad for each bot that is there
    ~CSquadAIServerObjectMgr() override;  ///< and without them

    // The course of a match.

    bool StartSquads();  ///< for a new round; false without squads
    void UpdateSquads(float seconds);
    void Think(float seconds);
    void ResetForRound();
    void AddPerson(int slot);  ///< who tells the command of his death from now on

    void Notify(int id, int event) override;  ///< a SquadEvent of a squad, or kC4CarrierDied with a person's slot

private:
    enum Phase : int { kOpening = 0, kMiddle = 1, kEnd = 2 };

    CSquadAIServerObject* GetSquad(int id) const;  ///< null when it is gone
    /// For those whose bot lives.
    template <class Step>
    void ForEachSquad(Step&& step) const;
    template <class Condition>
    CSquadAIServerObject* FindSquad(int team, Condition&& condition) const;
    template <class Condition>
    CSquadAIServerObject* FindNearestSquad(int team, const LTVector& place, Condition&& condition) const;
    bool HasSquadWithOrder(int team, int order) const;
    int CountTeam(int team) const;  ///< the living, people and bots

    void FormSquad(CSquadAIServerObject& squad, int id, AIServerObject_Squad_Bot& bot);
    int ChooseFirstOrder(const CSquadAIServerObject& squad, int team);
    int TakePoolOrder(int team);
    Phase GetPhase() const;
    bool IsBombKind() const { return m_nLevel == 1 || m_nLevel == 2; }  ///< weak bots have simpler plans
    bool IsBombAlerted() const { return !IsBombKind() || m_bC4Found; }

    // What follows from an event.

    void GuardDroppedC4();
    void OnPlanted(CSquadAIServerObject& squad);
    void OnEngaged(CSquadAIServerObject& squad);
    void CallSupport(const CSquadAIServerObject& squad, const LTVector& target);
    void OnPlanting(const CSquadAIServerObject& squad);
    void CountVisit(CSquadAIServerObject& squad);
    void LookForEnemies(CSquadAIServerObject& squad);  ///< in its district

    // Orders.

    void Reassign(CSquadAIServerObject& squad);
    int ChooseOpeningOrder(const CSquadAIServerObject& squad) const;
    int ChooseMiddleOrder(const CSquadAIServerObject& squad) const;
    void GiveEndOrder(CSquadAIServerObject& squad);
    void Reevaluate(CSquadAIServerObject& squad);
    void Hunt(CSquadAIServerObject& squad);
    void GoToTargetSite(CSquadAIServerObject& squad);
    void FetchC4();
    void Defend();

    std::vector<HOBJECT> m_Squads;               ///< by their number
    std::array<std::vector<int>, 2> m_Orders;    ///< of each team, for the start of a round; the last one goes first
    std::array<std::map<int, int>, 2> m_Visits;  ///< of each team, by the flag point's number; -1 for none yet
    std::size_t m_nPhaseTable = 0;
    int m_nLevel = 0;  ///< of the room's first bot
    int m_nSite = -1;  ///< 0 or 1: the attackers' target
    TimeController m_FetchTimer, m_DefenceTimer;
    bool m_bC4Found = false;    ///< a defender has seen it tick
    bool m_bC4Lost = false;     ///< its carrier has just died
    bool m_bHasFailed = false;  ///< to form squads, which is reported once
};
