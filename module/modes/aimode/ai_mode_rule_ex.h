// The base of the rules of the defence, tower and canyon maps: waits between their rounds, and the shop of defence
// weapons.
#pragma once

#include "modes/aimode/ai_mode_rule.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <deque>
#include <string>

class CAIModePlayerControllerEx;

/// A timed wait of the match. Modes have more of them.
enum GameState : int {
    kNoGameState = 0,
    kStateLevelBreak = 1,
    kStateGameEnd = 2,
    kStateGameStart = 3,
};

/// What belongs to one match.
struct AIModeExMatch {
    int m_nGameState = kNoGameState;
    std::deque<int> m_PendingStates;
    TimeController m_StateTimer;
    float m_fLevelBreakTime = 0;  ///< seconds, like the next one; the mode sets them
    float m_fGameEndWait = 0;

    int m_nRoundClearPoints = 0;
    std::array<std::uint8_t, 6> m_anPurchases{};  ///< by purchase group, for the match report
};

class CGameRule_AIModeEx : public RuleOfMatch<CGameRule_AIMode, AIModeExMatch> {
public:
    const char* GetPlayerClass() override { return "CAIModePlayerControllerEx"; }
    void OnPostStartWorld() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void OnAIModePlayerInit(int kind) override;

    // --- Game states. Bodies: game_states.cpp

    void QueueGameState(int state);  ///< begins it at once when there is none
    void ClearGameStates();          ///< those that wait; the current one goes on
    void BeginGameState(int state);  ///< the one that it replaces gets no end
    void UpdateGameState();          ///< each frame
    bool IsGameStateTimerRunning() const;

    virtual void OnGameStateBegin(int state);                 ///< starts the timer. Without one the state ends at once
    virtual void OnGameStateTick(std::uint32_t remaining) {}  ///< milliseconds
    virtual void OnGameStateEnd(int state) {}                 ///< what it queues begins afterwards

    // --- What a mode answers or does. Messages start behind their number

    virtual void OnAIDeathMessage(HOBJECT sender, MessageReader message) {}
    virtual void OnAINoticeMessage(HOBJECT sender, MessageReader message);
    virtual void RoundClearPoint() {}  ///< pays `m_nRoundClearPoints` when a level ends
    virtual void ReloadScripts() {}

    // --- The shop. Bodies: defence_shop.cpp

    virtual bool IsBuyingCategory(int category);  ///< the player gets an item; the others upgrade what stands
    virtual int GetPurchaseGroup(int kind);
    virtual void OnDefenceWeaponChoice(HCLIENT client, MessageReader message);
    void OnDefenceWeaponUse(HCLIENT client);
    void OnDefenceWeaponPickUp(HCLIENT client, MessageReader message);

    std::string m_strScriptClass = "CGameRule_AIModeEx";

protected:
    void PayRoundClearPoints();           ///< `m_nRoundClearPoints`, to every person
    static void CleanUpDroppedWeapons();  ///< those that have lain there for long
    static void AnswerDefenceWeaponChoice(HCLIENT client, int result);
    void ForgetGameStates();  ///< also the current one, without its end

private:
    void BeginNextGameState();
    void EndGameState();
    void OnDefenceWeaponSocket(HCLIENT client, MessageReader message);

    std::uint32_t m_nStateChanges = 0;  ///< tells whether a state was replaced while it began or ended
};

/// Null unless he is a player of these maps.
CAIModePlayerControllerEx* GetAIModePlayerEx(HCLIENT client);
