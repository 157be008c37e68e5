/*
 * Holds the phases of a tower, which follow one another in a circle. Idle waits for an enemy and
 * notes him as candidate, Ready waits 1000 ms, Attack shoots until no enemy can be attacked, and
 * Down waits 1500 ms before Idle. The same objects are used on each pass through the circle, so
 * Begin and End have to reset what they keep. During an attack the tower observes its allies
 * through DamageObserverRegistry and sums up who hurt them, which decides whom it shoots next.
 */
#include "modes/wave/structures/tower_states.h"

#include "ai/states/state_steps.h"
#include "character/character.h"
#include "character/damage_types.h"
#include "data/weapon_ids.h"
#include "modes/wave/damage_observers.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/structures/tower.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/timers.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

bool IsEnemy(const TowerContoller& controller, const CCharacter& character) {
    if (character.m_bAIObject) {
        const auto* const soldier = dynamic_cast<const AIServerObject_Wave*>(&character);
        // A computer fighter that is no Wave soldier has no team to compare and counts as an
        // enemy.
        return !soldier || !controller.m_Owner.IsTeam(soldier->m_nTeam);
    }
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character.m_hObject);
    // Players without replication info, not in play or with a team below 0 are left alone.
    return player && character.IsPlayingPerson() && player->m_TeamIndex >= 0 &&
           !controller.m_Owner.IsTeam(player->m_TeamIndex);
}

bool IsAlly(const TowerContoller& controller, const CCharacter& character) {
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character.m_hObject);
    return !character.m_bAIObject && player && controller.m_Owner.IsTeam(player->m_TeamIndex);
}

/// Those in range who live.
std::vector<CCharacter*> FindFighters(const TowerContoller& controller) {
    std::vector<CCharacter*> fighters;
    for (const HOBJECT object : g_pServer->ObjectsInSphere(controller.m_Owner.GetPosition(), controller.m_fRange,
                                                           kFindMonsters | kFindPlayers | kFindBots)) {
        CCharacter* const fighter = FindFighter(object);
        if (fighter && fighter->IsAlive()) fighters.push_back(fighter);
    }
    return fighters;
}

class TowerIdle : public TowerState {
public:
    using TowerState::TowerState;

    void FindTarget() override {
        for (CCharacter* const fighter : FindFighters(m_Controller)) {
            if (!IsEnemy(m_Controller, *fighter) || !m_Controller.IsAttackable(*fighter)) continue;
            // The first one found will do, not the nearest. Attack takes him up after the pause;
            // if he is gone or hidden by then, the controller drops him and another is searched
            // for.
            m_Controller.m_hCandidate = fighter->m_hObject;
            m_Controller.ChangeState(TowerPhase::Ready);
            return;
        }
    }
    bool IsHurtBy(const DamageStruct& hit) const override { return hit.m_eDamageType == kDamageMortar; }
};

/// Before and after an attack.
class TowerPause : public TowerState {
public:
    TowerPause(TowerContoller& controller, std::uint32_t milliseconds, TowerPhase next)
        : TowerState(controller), m_nDuration(milliseconds), m_Next(next) {}

    void Begin() override { m_Timer.Start(m_nDuration); }
    void Update() override {
        m_Timer.Update(g_pServer->Milliseconds());
        if (m_Timer.m_bDone) m_Controller.ChangeState(m_Next);
    }
    bool IsHurtBy(const DamageStruct& hit) const override { return hit.m_tWeaponType == kTowerBreaker; }

private:
    std::uint32_t m_nDuration;
    TowerPhase m_Next;
    TimeController m_Timer;
};

/// It watches the players of its own team, and turns against who hurts them.
class TowerAttack : public TowerState {
public:
    using TowerState::TowerState;

    void Begin() override { m_Controller.SetTarget(m_Controller.m_hCandidate, TowerContoller::kInRange); }

    void Update() override {
        m_Controller.FireAtTarget();
        // An ally who died or left the range is unregistered as he is taken off the list, so that
        // the registry and m_Watched stay alike.
        std::erase_if(m_Watched, [this](HOBJECT ally) {
            if (IsNear(ally)) return false;
            DamageObserverRegistry::GetInstance().Unregister(ally, m_Controller.m_Owner);
            return true;
        });
        // An enemy who dies or leaves the range loses his record and starts from 0 when he comes
        // back.
        std::erase_if(m_Damage, [this](const auto& entry) { return !IsNear(entry.first); });
    }

    void End() override {
        // Without this the tower would go on hearing of its allies in other phases, and the next
        // attack would start with old damage.
        DamageObserverRegistry::GetInstance().UnregisterObserver(m_Controller.m_Owner);
        m_Watched.clear();
        m_Damage.clear();
    }

    void FindTarget() override {
        // A target is kept until CheckTarget drops it or OnAllyDamaged changes it. Allies are
        // looked for only in rounds without one.
        if (m_Controller.GetTarget()) return;
        std::vector<CCharacter*> enemies;
        for (CCharacter* const fighter : FindFighters(m_Controller)) {
            if (IsAlly(m_Controller, *fighter)) Watch(fighter->m_hObject);
            if (IsEnemy(m_Controller, *fighter) && m_Controller.IsAttackable(*fighter)) enemies.push_back(fighter);
        }
        if (enemies.empty()) return m_Controller.ChangeState(TowerPhase::Down);

        // Who hurt allies more comes first: with 200 against 350 the second is chosen. When nobody
        // has a record, all are at 0 and the nearest is taken.
        CCharacter* const worst =
            *std::ranges::max_element(enemies, {}, [this](auto* enemy) { return DamageOf(enemy); });
        if (DamageOf(worst) > 0) return m_Controller.SetTarget(worst->m_hObject, TowerContoller::kMostDamage);
        const LTVector position = m_Controller.m_Owner.GetPosition();
        CCharacter* const nearest = *std::ranges::min_element(
            enemies, {}, [&](CCharacter* enemy) { return VectorDistanceSqr(enemy->GetPosition(), position); });
        m_Controller.SetTarget(nearest->m_hObject, TowerContoller::kInRange);
    }

    void OnAllyDamaged(HOBJECT ally, HOBJECT attacker, const DamageStruct& hit) override {
        CCharacter* const enemy = FindFighter(attacker);
        if (!enemy || !IsEnemy(m_Controller, *enemy) || !m_Controller.IsAttackable(*enemy)) return;
        const auto entry = std::ranges::find(m_Damage, attacker, &Damage::first);
        (entry != m_Damage.end() ? *entry : m_Damage.emplace_back(attacker, 0.0f)).second += hit.m_fDamageAmount;
        // The first who hurts an ally stays the target. If he did 50 and another then does 200,
        // the tower doesn't turn, but the 200 are kept and put the other ahead once the first is
        // dropped.
        if (m_Controller.GetTargetReason() != TowerContoller::kAttacksAlly)
            m_Controller.SetTarget(attacker, TowerContoller::kAttacksAlly);
    }

private:
    using Damage = std::pair<HOBJECT, float>;

    bool IsNear(HOBJECT object) const {
        // Walls don't count here, so an enemy in hiding keeps his record while he is in range.
        CCharacter* const fighter = FindFighter(object);
        return fighter && fighter->IsAlive() &&
               VectorDistanceSqr(fighter->GetPosition(), m_Controller.m_Owner.GetPosition()) <=
                   m_Controller.m_fRange * m_Controller.m_fRange;
    }

    void Watch(HOBJECT ally) {
        // FindTarget can meet the same ally in many rounds; he is registered only once.
        if (std::ranges::find(m_Watched, ally) != m_Watched.end()) return;
        m_Watched.push_back(ally);
        DamageObserverRegistry::GetInstance().Register(ally, m_Controller.m_Owner);
    }

    float DamageOf(const CCharacter* enemy) const {
        const auto entry = std::ranges::find(m_Damage, enemy->m_hObject, &Damage::first);
        return entry != m_Damage.end() ? entry->second : 0;
    }

    std::vector<HOBJECT> m_Watched;
    std::vector<Damage> m_Damage;  ///< done to them, by whom
};

}  // namespace

std::unique_ptr<TowerState> MakeTowerState(TowerPhase phase, TowerContoller& controller) {
    switch (phase) {
        case TowerPhase::Idle: return std::make_unique<TowerIdle>(controller);
        case TowerPhase::Ready: return std::make_unique<TowerPause>(controller, 1000, TowerPhase::Attack);
        case TowerPhase::Attack: return std::make_unique<TowerAttack>(controller);
        case TowerPhase::Down: return std::make_unique<TowerPause>(controller, 1500, TowerPhase::Idle);
    }
    // Reached only by a value outside the enumeration.
    return nullptr;
}
