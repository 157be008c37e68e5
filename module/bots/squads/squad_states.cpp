/*
 * Drives a squad bot from frame to frame while it waits, walks, fights, throws a grenade or
 * handles the bomb. Each state looks for enemies or acts in its update and reports turns of events
 * with TellSquad; the squad may answer with another state. What must outlast a state, such as the
 * attack target, the follow-up attack and the prepared throw, is kept in the bot. A fight goes
 * from the ready state to the follow-up attack, and ends with the target dropped and the bot sent
 * back to moving.
 */
#include "bots/squads/squad_states.h"

#include "bots/aim.h"
#include "bots/attack_state.h"
#include "bots/squads/squad_bot.h"
#include "data/weapon_bute.h"
#include "equipment/explosive.h"

#include <optional>

namespace {

constexpr float kLooksAround = 5000;

/// Its squad hears why.
void DropTarget(AIServerObject_Squad_Bot& bot, SquadBotEvent event) {
    // Target and aim are cleared before the squad hears of it, so that whatever it orders in reply
    // meets a bot without a target.
    bot.SetAttackTarget({});
    bot.GetAim()->Reset();
    bot.TellSquad(event);
}

// Only turns the bot towards somebody within 5000 units over the ground, even behind walls. It
// sets no target; that takes a real look.
void LookForEnemy(AIServerObject_Squad_Bot& bot) {
    if (const std::optional<LTVector> direction = bot.FindEnemyDirection(kLooksAround)) bot.LookAlong(*direction);
}

/// A state of a bot with a squad.
template <class Base>
class SquadState : public Base {
public:
    SquadState(int kind, AIServerObject_Squad_Bot& bot, AIObjectController_Bot& controller)
        : Base(true, kind, bot, controller), m_Member(bot) {}

protected:
    // True means that the squad has been told and may have changed the state already, so the
    // states with more to do return at once.
    bool EngageEnemyInSight() {
        const HOBJECT enemy = this->FindEnemy();
        if (!enemy) return false;
        // Target and aim must be set before the event goes out, because a fight that begins at
        // once relies on them.
        m_Member.SetAttackTarget(enemy);
        m_Member.GetAim()->SetTrackedTarget(enemy);
        m_Member.TellSquad(kSquadBotEngages);  // which may have it fight at once
        return true;
    }

    AIServerObject_Squad_Bot& m_Member;
};

class AIBotState_SquadIdle : public SquadState<AIBotState> {
public:
    using SquadState::SquadState;

    // Unlike the moving state, this one keeps its target when nobody is in sight any more.
    void Update() override { EngageEnemyInSight(); }
};

class AIBotState_SquadMove : public SquadState<AIBotState> {
public:
    using SquadState::SquadState;

    void Update() override {
        if (EngageEnemyInSight()) return;
        // The test for a target makes this happen once per loss; otherwise the squad would get the
        // event in every update.
        if (m_Member.GetAttackTarget()) DropTarget(m_Member, kSquadBotDisengages);
        LookForEnemy(m_Member);
    }
};

// ---- Fights

class AIBotState_SquadAttackReady : public SquadState<AIBotState> {
public:
    using SquadState::SquadState;

    // A reaction time, drawn anew at each entry between the two limits of the bot's tuning.
    void Enter() override { m_Timer.Start(static_cast<std::uint32_t>(DrawReadyDelay())); }
    void Update() override {
        if (!SeesTarget()) {
            m_Member.ForceLeaderSquadMove();
            DropTarget(m_Member, kSquadBotDisengages);
            return;
        }
        m_Member.GetAim()->AimAt(m_Member.GetAttackTarget());
        // The follow-up is read only when the delay is over, so a choice that the squad makes
        // during the wait still counts.
        if (IsOver(m_Timer)) m_Controller.ChangeState(m_Member.GetFollowUpAttack());
    }

private:
    TimeController m_Timer;
};

/// Where it walks meanwhile is up to the squad. Only that, or the end of the fight, leads to another state.
class AIBotState_SquadAttack : public SquadState<AIBotAttackState> {
public:
    using SquadState::SquadState;

    void Update() override {
        StrikeWhenNear();
        // Looked up after the strike, which may have just killed the target.
        const CCharacter* const target = m_Member.FindAttackTargetCharacter();
        // A dead or missing target makes the squad reevaluate, while a fight that can't go on
        // below makes it disengage.
        if (!target || !target->IsAlive()) return Leave(kSquadBotReevaluates);
        ReviewTarget();
        // A bot that died in the meantime sends nothing from here.
        if (!FightTarget() && m_Member.IsAlive()) Leave(kSquadBotDisengages);
    }

private:
    void Leave(SquadBotEvent event) {
        m_Member.ForceLeaderSquadMove();
        DropTarget(m_Member, event);
    }
};

class AIBotState_Squad_Grenade_Attack : public SquadState<AIBotAttackState> {
public:
    using SquadState::SquadState;

    void Enter() override {
        constexpr std::uint32_t kAims = 1000;  // ms
        AIBotAttackState::Enter();
        // Cleared at each entry, or a second visit to the same state object would never throw.
        m_bThrown = false;
        m_Timer.Start(kAims);
    }
    void Update() override {
        constexpr float kFar = 500, kTooNear = 500;
        // Gives up when the bot is more than 500 units from the place to throw from, or when an
        // enemy is within 500 over the ground. Both are checked before the timer, so they also
        // prevent a throw that is due, and they still apply after it.
        if (VectorDistance(m_Member.GetPosition(), m_Member.GetGrenadeTarget()) > kFar ||
            m_Member.FindEnemyDirection(kTooNear)) {
            m_Member.FinishGrenadeAttack();
        } else if (!m_bThrown && IsOver(m_Timer)) {
            // Set before the throw, so that there is one attempt per entry, even if the bot no
            // longer holds a grenade.
            m_bThrown = true;
            m_Member.ThrowPreparedGrenade();
        }
    }
    void Exit() override {
        // After a throw the first weapon is already in hand. This is for leaving early, with the
        // grenade still held.
        if (!m_bThrown) m_Member.TakeFirstWeapon();
    }

private:
    TimeController m_Timer;
    bool m_bThrown = false;
};

// ---- The bomb

class AIBotState_PlantC4 : public SquadState<AIBotState> {
public:
    using SquadState::SquadState;

    // Planting takes two steps: two seconds of kneeling with the bomb in hand, then the planting
    // animation once. Interrupted, it begins again with the kneeling.
    void Enter() override {
        constexpr std::uint32_t kKneels = 2000;  // ms
        m_Member.TakeWeapon(kTargetSlotBomb);
        Play(kKneel, true, 0);
        m_bPlanting = true;
        m_Timer.Start(kKneels);
    }
    void Update() override {
        if (EngageEnemyInSight()) {
            m_Member.TakeFirstWeapon();  // also when its squad has other plans than a fight
            return;
        }
        LookForEnemy(m_Member);
        // The flag lets the planting animation start only once; later updates just wait for the
        // bomb to be down.
        if (m_bPlanting && IsOver(m_Timer)) {
            m_bPlanting = false;
            Play(kPlant, false, 1);  // it is planted when the animation gets there
        }
        if (!IsC4Planted()) return;
        Play(kGetUp, true, 0);
        m_Controller.ChangeState(kBotStateSquadIdle);
    }
    void Exit() override {
        // Tests the slot because the update may have changed the weapon already when an enemy came
        // into sight.
        if (m_Member.GetCurrentWeaponSlot() == kTargetSlotBomb) m_Member.TakeFirstWeapon();
    }

private:
    static constexpr int kKneel = 21, kPlant = 22, kGetUp = 49;  // animations

    void Play(int animation, bool looping, std::uint8_t action) {
        m_Member.StartAnimation(static_cast<std::uint16_t>(animation), m_Member.m_nUpperTracker, looping, true, action,
                                1, 1);
    }

    TimeController m_Timer;
    bool m_bPlanting = false;
};

class AIBotState_DefuseC4 : public SquadState<AIBotState> {
public:
    using SquadState::SquadState;

    void Enter() override { Begin(); }
    void Update() override {
        if (EngageEnemyInSight()) {
            Stop();
            return;
        }
        LookForEnemy(m_Member);
        if (!IsC4Planted()) {
            m_Controller.ChangeState(kBotStateSquadIdle);
        } else if (!m_bDefusing) {
            Begin();  // somebody else was at it, or an enemy near
        } else if (IsOver(m_Timer)) {
            // Flag and state are settled before the success is reported, so nothing here is left
            // to do if the round ends inside that call.
            m_bDefusing = false;
            m_Controller.ChangeState(kBotStateSquadIdle);
            m_Member.OnDefuseC4Success();  // which can end the round
        }
    }
    void Exit() override { Stop(); }

private:
    // If the bot may not defuse now, the flag stays false and the next update asks again. Every
    // start gets the full 6 or 8 seconds; time from a broken attempt isn't kept.
    void Begin() {
        constexpr std::uint32_t kFast = 6000, kSlow = 8000;  // ms
        m_bDefusing = m_Member.OnReqCanDefuseC4();
        if (m_bDefusing) m_Timer.Start(GetTuning().m_bFastDefuse ? kFast : kSlow);
    }
    // Runs on a sighted enemy and again on exit, even when no defusing is under way, so
    // OnCancelDefuseC4 has to bear repeated calls.
    void Stop() {
        m_bDefusing = false;
        m_Member.OnCancelDefuseC4();
    }

    TimeController m_Timer;
    bool m_bDefusing = false;
};

}  // namespace

// Null both for a bot that isn't a squad bot and for an unknown kind, so the caller has to test
// the result.
std::unique_ptr<AIState> CreateSquadBotState(int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller) {
    auto* const member = dynamic_cast<AIServerObject_Squad_Bot*>(&bot);
    if (!member) return nullptr;
    switch (kind) {
        case kBotStateSquadIdle: return std::make_unique<AIBotState_SquadIdle>(kind, *member, controller);
        case kBotStateSquadMove: return std::make_unique<AIBotState_SquadMove>(kind, *member, controller);
        case kBotStateSquadAttackReady: return std::make_unique<AIBotState_SquadAttackReady>(kind, *member, controller);
        // Standing and moving attacks share one class; the kind handed to the base still tells
        // them apart.
        case kBotStateSquadStayAttack:
        case kBotStateSquadMovingAttack: return std::make_unique<AIBotState_SquadAttack>(kind, *member, controller);
        case kBotStateSquadGrenadeAttack:
            return std::make_unique<AIBotState_Squad_Grenade_Attack>(kind, *member, controller);
        case kBotStatePlantC4: return std::make_unique<AIBotState_PlantC4>(kind, *member, controller);
        case kBotStateDefuseC4: return std::make_unique<AIBotState_DefuseC4>(kind, *member, controller);
        default: return nullptr;
    }
}
