// What a creep is doing. It has two machines: the main one leads it from its delivery over its capture to the end of
// what it gives, and beside that the other team may be destroying it. Times are seconds.
#pragma once

#include "engine/types.h"

#include <map>
#include <memory>
#include <string_view>

class CCharacter;
class WaveCreep;

// Of the main machine.
inline constexpr std::string_view kCreepReset = "Reset";            ///< waits for the helicopter
inline constexpr std::string_view kCreepIdle = "Idle";              ///< nobody has come yet
inline constexpr std::string_view kCreepDomination = "Domination";  ///< a team is winning it
inline constexpr std::string_view kCreepScore = "Score";            ///< it is that team's

// Of the other one.
inline constexpr std::string_view kCreepNotAttacked = "None";
inline constexpr std::string_view kCreepDestroy = "Destroy";

class Wave_State {
public:
    explicit Wave_State(WaveCreep& creep) : m_Creep(creep) {}
    virtual ~Wave_State() = default;

    virtual void Enter() {}
    virtual void Exit() {}
    virtual void Update(float /*seconds*/) {}
    // The creep has counted him already, or no longer.
    virtual void OnMemberEnter(const CCharacter& /*character*/) {}
    virtual void OnMemberLeave(const CCharacter& /*character*/) {}

protected:
    WaveCreep& m_Creep;
};

class WaveStateMachine {
public:
    void AddState(std::string_view name, std::unique_ptr<Wave_State> state);
    Wave_State* FindState(std::string_view name) const;  ///< null for none
    void ChangeState(std::string_view name);             ///< also to the same one, which begins anew
    bool IsIn(std::string_view name) const { return m_CurrentName == name; }
    Wave_State* GetCurrent() const { return m_pCurrent; }  ///< null before the first change

private:
    std::map<std::string_view, std::unique_ptr<Wave_State>> m_States;
    Wave_State* m_pCurrent = nullptr;
    std::string_view m_CurrentName;
};

class ResetWaveCreepState : public Wave_State {
public:
    using Wave_State::Wave_State;
    void Enter() override;
    void Update(float seconds) override;

    float m_fElapsed = 0;
    float m_fDuration = 10;
};

class IdleWaveCreepState : public Wave_State {
public:
    using Wave_State::Wave_State;
    void Enter() override;
    void OnMemberEnter(const CCharacter& character) override;
};

class DominationWaveCreepState : public Wave_State {
public:
    using Wave_State::Wave_State;
    void Enter() override;
    void Update(float seconds) override;
    void OnMemberEnter(const CCharacter& character) override;
    void OnMemberLeave(const CCharacter& character) override;

private:
    void TellTeam() const;

    float m_fElapsed = 0;
    int m_nMembers = 0;  ///< who win it together
    int m_nTeam = 0;
    bool m_bPaused = false;  ///< somebody else is there
};

class ScoreWaveCreepState : public Wave_State {
public:
    using Wave_State::Wave_State;
    void Enter() override;
    void Exit() override { m_fElapsed = 0; }
    void Update(float seconds) override;
    void OnMemberEnter(const CCharacter& character) override;
    void OnMemberLeave(const CCharacter& character) override;

    float m_fDuration = 60;  ///< the creep's kind may set it, and it stays

private:
    void BeginDestroy(int team);

    float m_fElapsed = 0;
};

class DestoryWaveCreepState : public Wave_State {
public:
    using Wave_State::Wave_State;
    void Enter() override;
    void Exit() override;
    void Update(float seconds) override;
    void OnMemberEnter(const CCharacter& character) override;
    void OnMemberLeave(const CCharacter& character) override;

private:
    float m_fElapsed = 0;
    int m_nMembers = 0;
    bool m_bPaused = false;
};
