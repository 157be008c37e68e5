// How squad bots, their squads and the squads' command talk: each tells the one above it, by numbers.
//
// A colleague has one mediator at most. Whichever of the two goes first leaves the other one without it.
#pragma once

#include <vector>

class CMediatorClass;

class CColleagueClass {
public:
    CColleagueClass() = default;
    virtual ~CColleagueClass() { ClearMediator(); }
    CColleagueClass(const CColleagueClass&) = delete;
    CColleagueClass& operator=(const CColleagueClass&) = delete;

    void SendToMediator(int id, int event) const;  ///< nothing without one
    void ClearMediator();
    CMediatorClass* GetMediator() const { return m_pMediator; }

private:
    friend CMediatorClass;

    CMediatorClass* m_pMediator = nullptr;
};

class CMediatorClass {
public:
    CMediatorClass() = default;
    virtual ~CMediatorClass();
    CMediatorClass(const CMediatorClass&) = delete;
    CMediatorClass& operator=(const CMediatorClass&) = delete;

    void AddColleague(CColleagueClass& colleague);  ///< who leaves the one that he had
    void RemoveColleague(CColleagueClass& colleague);
    virtual void Notify(int id, int event) = 0;

private:
    std::vector<CColleagueClass*> m_Colleagues;
};

/// What a bot tells its squad, with its slot. People tell the command of the last one, too.
enum SquadBotEvent : int {
    kSquadBotEngages = 0,
    kSquadBotDisengages = 1,
    kC4CarrierDied = 2,
    kSquadBotReevaluates = 4,
    kSquadBotArrived = 5,
};

/// What a squad tells the command, with its own number.
enum SquadEvent : int {
    kSquadNextStep = 0,
    kSquadLostC4 = 2,
    kSquadHasPlanted = 3,
    kSquadEngages = 4,
    kSquadDisengages = 5,
    kSquadPlants = 6,
    kSquadCountsVisit = 7,
    kSquadWantsOrder = 9,
    kSquadInSpecialZone = 10,
    kSquadTookC4 = 11,
    kSquadReevaluates = 12,
    kSquadFoundPlantedC4 = 13,
    kSquadWantsPhase = 14,
    kSquadPersists = 15,
};
