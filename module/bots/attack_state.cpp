/*
 * Runs the shared part of an attack: a timed period, the choice of target, aiming, bursts and
 * knife rushes, while derived states add the movement. Enter resets this and must run before a
 * derived state starts a path, because it takes the bot off its old one. Update either ends the
 * period and decides, or reviews the target, checks for a strike, fights and then moves. Bursts
 * are only started and watched here, with a rest after each. A lost target leads to tracking or to
 * the end of the state.
 */
#include "bots/attack_state.h"

#include "bots/aim.h"
#include "bots/bot.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

#include <limits>

namespace {

// Used twice: a knife burst doesn't begin at this distance or beyond, and StrikeWhenNear adds it
// to the weapon's own range.
constexpr float kMeleeRange = 700;

}  // namespace

void AIBotAttackState::StartAttackPeriod() {
    m_AttackPeriod.Start(
        static_cast<std::uint32_t>(DrawBotValue(GetTuning().m_nAttackPeriodMin, GetTuning().m_nAttackPeriodMax)));
}

void AIBotAttackState::Enter() {
    m_Bot.SetOnPath(false);
    m_bBurstStarted = false;
    StartAttackPeriod();
    m_Bot.GetAim()->Reset();
    // Only levels 3 to 5 can rush. The 0 of the others makes StrikeWhenNear give up at once and
    // sends their knives through UpdateBurst.
    switch (m_Bot.m_nBotLevel) {
        case 3: m_nMeleeRushChance = 40; break;
        case 4: m_nMeleeRushChance = 60; break;
        case 5: m_nMeleeRushChance = 80; break;
        default: m_nMeleeRushChance = 0; break;
    }
}

void AIBotAttackState::Exit() { m_Bot.StopMoving(BotStance::Stand); }

/// Decides at most once. A shot may end the bot's life, and with it the fight.
void AIBotAttackState::Update() {
    if (IsOver(m_AttackPeriod)) {
        const int next = Decide(kBotSeesEnemy);
        StartAttackPeriod();
        // When the same kind is drawn, the hook lets the state begin its movement again. This
        // update then neither aims nor shoots.
        if (next == m_eKind) OnAttackPeriodRestart();
        return;
    }
    ReviewTarget();
    MeleeRushCheck();
    if (!FightTarget()) {
        OnTargetLost();
    } else if (m_Bot.IsAlive() && m_Bot.GetAttackTarget()) {
        UpdateMovement();
    }
}

/// People come before bots: who fights one changes to the next person that it sees, and never back.
void AIBotAttackState::ReviewTarget() {
    const HOBJECT target = m_Bot.GetAttackTarget();
    HOBJECT found = FindEnemy();
    if (IsCharacterComputerSlot(found)) {
        if (!IsCharacterComputerSlot(target)) return;
        // A second search, for a person, is made only if both the present target and the one found
        // are bots. If it finds nobody, the bot found first stands.
        if (const HOBJECT person = FindEnemy(true)) found = person;
    }
    // Finding nobody doesn't clear the target here; FightTarget notices the loss and OnTargetLost
    // deals with it.
    if (found && found != target) m_Bot.SetAttackTarget(found);
}

bool AIBotAttackState::FightTarget() {
    if (!SeesTarget()) return false;
    m_Bot.GetAim()->AimAt(m_Bot.GetAttackTarget());
    // With a rush chance above 0, a knife is used through StrikeWhenNear alone, so the burst is
    // skipped.
    const bool onlyStrikes = m_Bot.GetWeaponClass() == kWeaponClassKnife && m_nMeleeRushChance > 0;
    if (!onlyStrikes && m_Controller.IsFireReady()) UpdateBurst();
    // True also between bursts, so that movement goes on while the weapon rests.
    return true;
}

void AIBotAttackState::OnTargetLost() {
    constexpr std::uint32_t kKeepsAiming = 2000;  // ms
    const HOBJECT target = m_Bot.GetAttackTarget();
    CCharacter* const character = m_Bot.FindAttackTargetCharacter();
    if (character && character->IsAlive()) {
        if (GetRandomInt(1, 100) <= GetTuning().m_nTrackChance) {
            m_Bot.TrackCharacter(target);
            Decide(kBotMayTrack);
            return;
        }
        m_Bot.GetAim()->TrackFor(target, kKeepsAiming);
    } else {
        // Gone or dead: without this the bot would keep a target that it can't fight.
        m_Bot.SetAttackTarget({});
    }
    Decide(kBotStateEnded);
}

float AIBotAttackState::GetTargetDistanceSqr() const {
    LTVector place;
    // Infinity fails the range tests that use it, so a target without a position is neither near
    // enough nor struck.
    return g_pServer->GetPosition(m_Bot.GetAttackTarget(), place) ? VectorDistanceSqr(m_Bot.GetPosition(), place)
                                                                  : std::numeric_limits<float>::infinity();
}

bool AIBotAttackState::IsTargetInEngageRange() const {
    const float range = GetTuning().m_fEngageRange;
    return GetTargetDistanceSqr() <= range * range;
}

// ---- Shots

/// Who has moved since the last burst is harder to hit.
void AIBotAttackState::UpdateBurst() {
    constexpr float kMoved = 50;
    if (m_Bot.GetWeaponClass() == kWeaponClassKnife && GetTargetDistanceSqr() >= kMeleeRange * kMeleeRange) return;
    if (!m_bBurstStarted) {
        const HOBJECT target = m_Bot.GetAttackTarget();
        LTVector place;
        g_pServer->GetPosition(target, place);
        // A new target counts as moved. For the same one, 40 units give 1600, below 2500, and no
        // aim error; 60 give 3600 and the error of the tuning.
        const bool hasMoved = target != m_hBurstTarget || VectorDistanceSqr(place, m_vBurstTarget) >= kMoved * kMoved;
        m_hBurstTarget = target;
        m_vBurstTarget = place;
        m_bBurstStarted = true;
        m_Bot.SetAimError(hasMoved ? GetTuning().m_nAimError : 0);
        m_Bot.StartBurst(DrawBurstLength());
    }
    // The flag stays set while the burst runs, so later calls end here. Once it is over, the rest
    // starts and the next call may begin another.
    if (m_Bot.IsBurstRunning()) return;
    m_Controller.StartFireRest(DrawBotValue(GetTuning().m_nFireRestMin, GetTuning().m_nFireRestMax));
    m_bBurstStarted = false;
}

// ---- Blows

void AIBotAttackState::MeleeRushCheck() {
    if (StrikeWhenNear()) m_Controller.ChangeState(kBotStateRushAttack);
}

bool AIBotAttackState::StrikeWhenNear() {
    constexpr float kFar = 500;
    if (m_nMeleeRushChance == 0 || !m_Bot.CanAct() || m_Bot.GetWeaponClass() != kWeaponClassKnife) return false;
    // With a weapon range of 100 the reach is 800. A target 600 away is struck, and as a far one,
    // since 360000 is more than 250000.
    const float reach = m_Bot.GetWeaponRecord()->KnifeBigshotRange[0] + kMeleeRange;
    const float distanceSqr = GetTargetDistanceSqr();
    if (!(distanceSqr < reach * reach)) return false;
    // The roll settles just the run afterwards; the blow is started either way. At level 4, rolls
    // of 1 to 60 rush.
    const bool rushes = GetRandomInt(1, 100) <= m_nMeleeRushChance;
    m_Controller.SetRushChosen(rushes);
    m_Bot.StartMeleeAttack(m_Bot.GetAttackTarget(), distanceSqr > kFar * kFar);
    return rushes;
}
