// What hurts a soldier, how he dies, and when nobody needs him any more.

#include "ai/fight_tools.h"
#include "ai/manager/object_manager.h"
#include "ai/states/controller.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/death_steps.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "modes/wave/mutator.h"
#include "modes/wave/recv_damage_queue.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/squads/squad_ai.h"
#include "modes/wave/team_stats.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"

namespace {

// Carries a hit on a soldier from the damage struct to his health and, if it is fatal, to his
// death. ApplyDamage is the entrance: it lets ApplyWaveDamage change the health and then adds the
// slowing of the hit. A fatal hit ends either in a last stand with one health point or in
// OnKilled, which cuts the soldier's ties; m_bAlive keeps the death from being counted twice.
// Kill, SelfKill and the periodic check don't touch the health themselves but send out a fatal
// DamageStruct.
constexpr std::uint8_t kSoldiers = 0, kPlayers = 1;  // teams, in the books of the round

/// Kills of some soldiers count for the player, and earn his team air strikes; those by an air strike don't do that.
void CountForAirStrikes(const AIServerObject_Wave& soldier, CCharacter* killer, int damageType) {
    // The cast gives null for no killer and for one who is no player; info is null then too, and
    // the check below ends it.
    auto* const player = dynamic_cast<CPlayerObj*>(killer);
    const PlayerReplicationInfo* const info = player ? FindPlayerReplicationInfo(player->m_hObject) : nullptr;
    if (!soldier.m_bCountPlayerKills || !info || info->m_TeamIndex == soldier.m_nTeam) return;
    ++player->m_nWaveKills;
    // A kill by an air strike is in m_nWaveKills by now. It goes without the bomber call and the
    // hook.
    if (damageType == kDamageAirStrike) return;
    WaveTeamStats::GetInstance().AddBomberCall(player);
    RuleHook_WaveHook56();
}

}  // namespace

bool AIServerObject_Wave::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // The hook runs before the checks, so it also hears of hits that the soldier then refuses.
    RuleHook_OnCharacterDamaged(this, attacker, hit);
    if (!m_pController || !ApplyWaveDamage(attacker, hit)) return false;
    ApplyHitSlow(hit);
    return true;
}

bool AIServerObject_Wave::ApplyWaveDamage(HOBJECT attacker, const DamageStruct& hit) {
    if (m_nAIIndex == -1 || !m_bAlive) return false;
    // The product with the class factor is compared with zero and then dropped. With damage 40 and
    // a factor of 0.5 he still loses 40; with a factor of 0 he loses 1.
    int amount = TruncateToInt32(hit.m_fDamageAmount);
    // The factor only says whether the weapon does anything to him. Nothing saves him from himself.
    if (attacker != m_hObject && ApplyWeaponClassMultiplier(hit.m_tWeaponType, amount) <= 0) amount = 1;
    // Capped at the health he has left, so a hit of 40 on 25 health records 25 and leaves 0. The
    // death blow further down still gets the full 40.
    m_nLastDamageTaken = std::min(amount, m_nHealth);
    m_nHealth -= m_nLastDamageTaken;
    RecordWaveDamageStats(this, attacker, m_nLastDamageTaken);

    const WeaponBute* const weapon = GetWeaponBute(hit.m_tWeaponType);
    if (m_nHealth <= 0) {
        // One health point lets him outlive this hit. MakesLastStand refuses a soldier who is in
        // that state already, so the next fatal hit there kills him.
        if (MakesLastStand(hit)) {
            m_pController->ChangeState(kWaveStateLastStand);
            m_nHealth = 1;
        } else {
            OnKilled(g_pCharacterMgr->GetCharacterByHandle(attacker), MakeDeathBlow(hit, weapon, amount));
            // Told after OnKilled, when he is marked dead and out of the grid.
            if (g_pAIServerObjectManager) g_pAIServerObjectManager->OnAIObjectDied(this);
        }
    }
    // The health is read again here: a last stand has set it to 1, so he can still be slowed,
    // while after OnKilled it is 0. GetMoveSpeed applies m_fSlowFactor as long as m_bSlowed is
    // set.
    if (m_nHealth > 0 && weapon && weapon->StunTime > 0) {
        m_bSlowed = true;
        m_Timers.slow.Start(
            static_cast<std::uint32_t>(AddHitSlow(amount, weapon->StunTime, m_nSlowAccum, m_fSlowFactor)));
    }
    if (hit.m_bShowHit) WaveMutator::GetInstance().SendAIHealth(m_hObject, m_nHealth, attacker);
    return true;
}

bool AIServerObject_Wave::MakesLastStand(const DamageStruct& hit) const {
    if (GetStateKind() == kWaveStateLastStand || GetStateKind() == kWaveStateProneAttack) return false;
    if (IsHeadNode(hit.m_nHitNode) || !IsOneOf(hit.m_eDamageType, kDamageShot, kDamageOverTime)) return false;
    // Starts at 0, so that no roll from 0 upward lies below it unless the script gives a rate.
    // With a rate of 30, the rolls 0 to 29 make a last stand.
    std::int32_t rate = 0;
    GetScriptInt("LastStandRate", rate);
    return GetRandomInt(0, 100) < rate;
}

void AIServerObject_Wave::ApplyHitSlow(const DamageStruct& hit) {
    if (const auto slow = GetHitSlow(hit, GetPosition())) SetTimedSpeedFactor(slow->seconds, slow->factor);
}

void AIServerObject_Wave::OnKilled(CCharacter* killer, const DeathBlow& blow) {
    m_RecvDamageQueue->OnOwnerKilled(killer, this);
    ReleaseAttackPoint();
    TellSquad(kSquadNoticeMemberDead);
    // What follows runs once per death. The queue, the attack point and the squad come before this
    // check, while he still counts as alive.
    if (!m_bAlive) return;

    m_nHealth = 0;
    m_hLastAttacker = killer ? killer->m_hObject : HOBJECT{};
    m_nKillsSinceDown = 0;
    // Set before the controller goes idle: from here on ChangeTo in his states does nothing and
    // UpdateMovement returns at once.
    m_bAlive = false;
    // Without a killer there is nobody to tell, and the round books a death under kPlayers
    // instead. The one under kSoldiers below is added in both cases.
    if (killer)
        TellKiller(*this, *killer, blow);
    else if (g_pRoundMgr)
        g_pRoundMgr->m_TeamTable.AddRoundDeath(kPlayers);
    SendToClient(Pack(MSG_SC_WAVE_AI_DIE,
                      GAMEPROTO_SC_WAVE_AI_DIE{.m_nAIIndex = m_nAIIndex,
                                               .m_nKiller = killer ? killer->tCharacterIndex : kNoPlayer,
                                               .m_nWeaponId = blow.m_pWeapon ? blow.m_pWeapon->WeaponId : kNoWeapon,
                                               .m_nBonus = killer && EarnsAmmo(*killer, blow)}),
                 {});
    if (m_pController) m_pController->ChangeState(kAIStateIdle);
    if (g_pRoundMgr) g_pRoundMgr->m_TeamTable.AddDeath(kSoldiers);
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->RemoveFromGrid(this);
    CountForAirStrikes(*this, killer, blow.m_nDamageType);
}

// --- By the rule, and by himself

bool AIServerObject_Wave::Kill(int /*cause*/, BaseClass* attacker, int damageType, int weaponId) {
    return DamageStruct{.m_fDamageAmount = GetFatalDamage(m_nHealth),
                        .m_tWeaponType = static_cast<std::uint16_t>(weaponId),
                        .m_eDamageType = damageType}
        .Send(attacker ? attacker->m_hObject : HOBJECT{}, m_hObject, true);
}

// He is his own attacker, so ApplyWaveDamage leaves out the class factor, which could otherwise
// cut the fatal amount to 1.
void AIServerObject_Wave::SelfKill() { Kill(0, this, kDamageExplosion, kSoldierGun); }

void AIServerObject_Wave::UpdateSelfKillCheck() {
    constexpr std::uint32_t kLongestLife = 600000;  // ms
    constexpr float kFarthestFromSquad = 50000;
    if (!m_bAlive || !m_Timers.selfKill.m_bDone) return;
    // Started again before the tests, so they run at most once per interval.
    m_Timers.selfKill.Start(kSelfKillInterval);
    LTVector squad;
    // The order matters: squad holds a place only after GetPosition has succeeded. A lost squad, a
    // life of more than ten minutes or too great a distance ends him.
    if (!GetSquad() || g_pServer->Milliseconds() - m_nSpawnTime > kLongestLife ||
        !g_pServer->GetPosition(m_hSquad, squad) ||
        VectorDistanceSqr(squad, GetPosition()) > kFarthestFromSquad * kFarthestFromSquad)
        SelfKill();
}
