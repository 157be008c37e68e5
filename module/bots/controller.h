// What a bot does: a controller with its states. The script BotStateControll.nut decides which one follows.
#pragma once

#include "ai/states/controller.h"
#include "shell/timers.h"

#include <cstdint>

class AIBotState_DefaultMove;
class AIServerObject_Bot;

/// Kinds of their states, for AIObjectController::ChangeState.
enum BotStateKind : int {
    kBotStateDefaultIdle = 28,
    kBotStateDefaultMove = 29,
    kBotStateStayAttack = 30,
    kBotStateRushAttack = 31,
    kBotStateMovingAttack = 32,
    kBotStateBackMovingAttack = 33,
    kBotStateRushDiagonalAttack = 34,
    kBotStateBackDiagonalAttack = 35,
    kBotStateStayGuard = 36,
    kBotStateMovingGuard = 37,
    kBotStateMovingTrack = 38,
    kBotStateAttackReady = 39,
    kBotStateTracedAttackByJump = 40,
    // With a squad. They follow its orders and never ask the script.
    kBotStateSquadIdle = 41,
    kBotStateSquadMove = 42,
    kBotStateSquadAttackReady = 43,
    kBotStateSquadStayAttack = 44,
    kBotStateSquadMovingAttack = 45,
    kBotStateSquadGrenadeAttack = 46,
    kBotStatePlantC4 = 47,
    kBotStateDefuseC4 = 48,
};

constexpr bool IsAIBotAttackState(int kind) {
    return kind >= kBotStateStayAttack && kind <= kBotStateBackDiagonalAttack;
}
/// It follows any noise.
constexpr bool IsAIBotFreeState(int kind) {
    return !IsAIBotAttackState(kind) && kind != kBotStateMovingTrack && kind != kBotStateAttackReady &&
           kind != kBotStateTracedAttackByJump;
}

/// Why another state may follow.
enum BotEvent : int {
    kBotRespawned = 0,
    kBotStateEnded = 1,
    kBotSeesEnemy = 2,  ///< or its attack has lasted long enough
    kBotMayTrack = 4,   ///< it has heard somebody, or lost sight of him
};

class AIObjectController_Bot : public AIObjectController {
public:
    explicit AIObjectController_Bot(AIServerObject_Bot& bot);
    ~AIObjectController_Bot() override;

    bool Init() override;
    void Update() override;

    /// Asks for the state that it answers, unless that is the present one.
    int DecideNextState(int kind, BotEvent event);
    bool IsInOrEnters(int kind) const { return m_eCurrentState == kind || m_eNextState == kind; }
    int GetPendingAttackState() const { return m_Life.ePendingAttack; }  ///< what follows when it is ready
    void SetRushChosen(bool chosen) { m_Life.bRushChosen = chosen; }     ///< it runs at its target with a knife

    void StartFireRest(int milliseconds);
    bool IsFireReady() const { return !m_Life.fireRest.IsRunning(); }
    void StartGrenadeDelay();  ///< until it throws what it has in hand

    // Of its default move.

    void ResetDefaultMove();
    bool IsUsingOwnStrategicLists(int team) const;
    int GetStrategicListIndex() const;  ///< -1 for none
    bool IsNextLinkJump() const;        ///< false, like the next one, while it does something else
    bool DoingPointJump() const;        ///< the link that it follows now is a jump

    // Of its present state.

    void ForceNoMoveDie();      ///< it has fallen out of the level
    bool OnPathPointReached();  ///< the end of its way; true when there is another one

private:
    /// Begins anew with each life of the bot.
    struct Life {
        TimeController fireRest;
        TimeController grenadeDelay;
        int ePendingAttack = kAIStateNone;
        bool bRushChosen = false;
    };

    template <class State>
    State* FindState(int kind) const;                      ///< null before Init
    const AIBotState_DefaultMove* GetRunningMove() const;  ///< null while it does something else
    int GetAttackKind() const;
    void UpdateGrenadeDelay();

    AIServerObject_Bot& m_Bot;
    Life m_Life;
};
