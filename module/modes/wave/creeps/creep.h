// A creep: a helicopter brings it to a volume of the level, and the team that stands there long enough gets what its
// kind gives, until the time is over or the other team destroys it.
// Bodies: creep.cpp, creep_notices.cpp what clients are told
#pragma once

#include "engine/types.h"
#include "modes/wave/creeps/cargo_helicopter.h"
#include "modes/wave/creeps/creep_states.h"

#include <array>
#include <cstdint>
#include <vector>

class CCharacter;
class CCReepVolume;
struct GAMEPROTO_SC_START_TANGO_DOMINATION;

/// Seconds from a creep's start, and from each end, to its arrival.
struct CreepDelays {
    float m_fFirst = 0;
    float m_fLater = 0;
};

class WaveCreep {
public:
    /// One that doesn't repeat comes once.
    WaveCreep(int kind, CCReepVolume& volume, bool repeats, const CreepDelays& delays);
    WaveCreep(const WaveCreep&) = delete;
    WaveCreep& operator=(const WaveCreep&) = delete;
    virtual ~WaveCreep();

    void StartProcess();
    void Update(float seconds);
    bool IsRemovedInMgr() const { return m_bRemoved; }
    bool IsScoring() const { return m_Main.IsIn(kCreepScore) && !m_bRemoved; }
    int GetKind() const { return m_nKind; }
    CCReepVolume* GetVolume() const;  ///< null when it is gone
    void ShortenResetWait();          ///< it arrives ten seconds from now

    void OnClientLogIn(HCLIENT client);
    void OnMemberEnter(const CCharacter& character);
    void OnMemberLeave(const CCharacter& character);  ///< also for one who leaves the match

    // For its states.

    int GetMemberCount(int team) const { return static_cast<int>(GetMembers(team).size()); }
    void ChangeMainState(std::string_view name) { m_Main.ChangeState(name); }
    void ChangeDestroyState(std::string_view name) { m_Destroy.ChangeState(name); }
    bool IsBeingDestroyed() const { return !m_Destroy.IsIn(kCreepNotAttacked); }
    float BeginWait();  ///< prepares the delivery; answers the seconds to wait
    float GetDeliveryLeadTime() const { return m_Helicopter.GetFlightTime(); }  ///< milliseconds
    void LaunchDelivery() { m_Helicopter.Launch(); }                            ///< once for each delivery

    virtual void OnDominated(ScoreWaveCreepState& score);
    virtual void OnEndScore();
    virtual void OnDestoryed();
    void OnDestroyerLeft(const CCharacter& character);

    // What clients are told. Of a `ratio` above 0 each further player adds as much speed.

    void SendStartToTeam(float elapsed, float duration, int team, float ratio) const;
    void SendStartToAll(float elapsed, float duration, int team, float ratio) const;
    void SendPause(float elapsed, float duration, int blockingTeam, int dominatingTeam) const;
    virtual void SendPauseDestroy(float /*elapsed*/, float /*duration*/) const {}
    void SendCancelDomination(const CCharacter& character) const;  ///< to his team
    void SendCancelDestroy() const;
    void CancelToIdle(int team);

    int m_nOwnerTeam = 0;   ///< that has won it last
    int m_nActingTeam = 0;  ///< that has won it, or is destroying it

private:
    const std::vector<HOBJECT>& GetMembers(int team) const { return m_Members[team == 0 ? 0 : 1]; }
    GAMEPROTO_SC_START_TANGO_DOMINATION DescribeStart(float elapsed, float duration, int team, float ratio) const;
    void SendDominated(float scoringTime) const;
    void SendDestroyed() const;
    void RemoveInMgr();

    const int m_nKind;
    const bool m_bRepeats;
    const CreepDelays m_Delays;
    bool m_bRemoved = false;
    bool m_bStarted = false;  ///< has waited before
    HOBJECT m_hVolume;
    std::array<std::vector<HOBJECT>, 2> m_Members;  ///< who stands there, by team, in order of entry
    WaveStateMachine m_Main, m_Destroy;
    CargoHelicopter m_Helicopter;
};
