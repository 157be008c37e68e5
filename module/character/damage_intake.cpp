// What a character hears from other objects: hits it takes, and kills it has made.

#include "character/accessory_effects.h"
#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "modes/arcade/soccer.h"
#include "player/player_obj.h"
#include "player/sub_zones.h"
#include "protocol/message_fields.h"
#include "protocol/object_messages.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

// Applies outside the Wave modes, and to knock-downs in every mode.
constexpr std::uint32_t kStreakWindow = 4250;  // ms between two kills of a streak
constexpr std::uint32_t kWaveStreakWindow = 10000;
constexpr std::size_t kVolumeNameLength = 259;

/// Thrown and flung weapons have no aim to measure.
bool CountsForAccuracy(const DamageStruct& hit) {
    const WeaponBute* const weapon = GetWeaponBute(hit.m_tWeaponType);
    // A weapon without a record counts for nothing, so the pointer is tested before SubType is
    // read.
    return !hit.m_bKnifeAttack && weapon && !IsOneOf(weapon->SubType, kCharacterPistol, kThrowingAxe);
}

// Credits the attacker with a landed shot. It needs a round in progress and a game type other than
// AI or solo bot, and it does nothing if the attacker is no character.
void CountLandedShot(HOBJECT attacker, const DamageStruct& hit) {
    if (hit.m_eDamageType != kDamageShot || !g_pRoundMgr || !g_pRoundMgr->IsRoundInProgressForRule()) return;
    const int type = GetGameType();
    if (IsAIGameType(type) || IsSoloBotGameType(type)) return;
    CCharacter* const shooter = FindCharacterById(attacker);
    if (shooter && CountsForAccuracy(hit)) shooter->AddShotsHit(1);
}

void TakeHit(CCharacter& victim, HOBJECT attacker, DamageStruct& hit) {
    // Comes before the test for immunity, so a shot at an immortal victim still counts towards the
    // shooter's accuracy.
    CountLandedShot(attacker, hit);
    if (victim.m_bSuperMode || victim.m_bImmortal || (g_pRoundMgr && g_pRoundMgr->m_bHostExitReqSent)) return;

    // Has to be read before ApplyDamage, which may end the victim's life. It separates the hit
    // that kills from later hits on the same body.
    const bool wasAlive = victim.m_bAlive;
    RuleHook_OnObjectMessage(hit, victim.m_hObject, attacker);
    victim.ApplyDamage(attacker, hit);

    // A removed victim's memory lasts until the end of the frame.
    if (!g_pRoundMgr) return;
    // Read after ApplyDamage, so it is what the victim took and not what the message asked for.
    const int taken = victim.m_nLastDamageTaken;
    g_pRoundMgr->FilterTeamDamage(victim.m_hObject, attacker, taken, hit);
    if (!g_pRoundMgr->m_AccessoryEffects) return;
    AccessoryEffects& accessories = *g_pRoundMgr->m_AccessoryEffects;
    // A body that was dead before the hit reports 0 here, however large the hit was.
    accessories.OnHit(victim.m_hObject, attacker, wasAlive ? taken : 0, hit);
    // True once per death: with 20 health and a hit of 50, wasAlive is true and m_bAlive is now
    // false. A second hit on the body finds wasAlive false.
    if (wasAlive && !victim.m_bAlive) accessories.OnKill(victim.m_hObject, attacker, taken, hit);
}

// Decides whether a kill touches the streak. In the Wave modes a kill of an AI victim leaves it
// alone. In kGameTypeTagging the kill must carry m_bStreak, which TellKiller sets on the victim's
// side.
void UpdateStreak(CCharacter& killer, const KillRecord& kill) {
    const int type = GetGameType();
    if (IsWaveGameType(type)) {
        if (!kill.m_bAIVictim) killer.UpdateKillStreak(kWaveStreakWindow);
    } else if (kill.m_bStreak || type != kGameTypeTagging) {
        killer.UpdateKillStreak(kStreakWindow);
    }
}

/// Fills in what the teams of both make of the kill.
void CompareTeams(CCharacter& killer, const CCharacter& victim, KillRecord& kill) {
    // Replaces the value that came with the message.
    kill.m_bTeamKill = GetTeamRecordOfCharacter(&killer) == GetTeamRecordOfCharacter(&victim);
    // Tracking is asked about enemies alone. A team kill in a Wave mode instead takes one off the
    // streak, which stops at zero.
    if (!kill.m_bTeamKill)
        kill.m_bVictimTracked = IsSubZoneEntered(dynamic_cast<const CPlayerObj*>(&victim));
    else if (IsWaveGameType(GetGameType()) && killer.m_nKillStreak > 0)
        --killer.m_nKillStreak;
}

// Each mode has its own idea of a side, and the first branch that fits decides. The callee relies
// on its caller for a valid g_pRoundMgr. The soccer branch books a round win and leaves
// m_bTeamKill as it arrived.
void CompareSides(CCharacter& killer, const CCharacter& victim, KillRecord& kill) {
    const int type = GetGameType();
    // Uses the victim's state from the message, not its present m_bNano, because a human may have
    // been turned in SetZeda4Respawn by now. A nano who kills a human compares true with false: no
    // team kill. The present flag could make them look like mates.
    if (IsTransformationGameType(type))
        kill.m_bTeamKill = killer.m_bNano == kill.m_bVictimNano;
    else if (IsGhostMatchVariant12())  // the death has changed the victim's side
        kill.m_bTeamKill = killer.m_bFuryGhost != victim.m_bFuryGhost;
    else if (type == kGameTypeGhostInjection)
        kill.m_bTeamKill = killer.m_bFuryGhost == victim.m_bFuryGhost;
    else if (IsSoccerMap() && IsSoccerGoalPending())
        g_pRoundMgr->m_TeamTable.AddRoundWin(GetTeamRecordOfCharacter(&killer));
    else
        CompareTeams(killer, victim, kill);
}

void CountAceKill(CCharacter& killer, const CCharacter& victim) {
    const int type = GetGameType();
    // These modes keep no count of ace kills.
    if (HasMutants(type) || IsWaveGameType(type) || IsAIGameType(type)) return;
    const int ace = g_pRoundMgr->m_nAceUser;
    // An m_nAceUser of -1 means there is no ace. Killing oneself earns nothing even for the ace.
    if (&killer == &victim || ace == -1 || GetUserNumberOfCharacter(&victim) != ace) return;
    killer.m_tMatchRecord.m_bKilledAce = true;
    ++killer.m_tMatchRecord.m_nAceKills;
}

void CountRevenge(CCharacter& killer, const CCharacter& victim) {
    // BookDeath sets the target when an enemy kills this character; -1 means there is none. The
    // separate test keeps a victim whose m_nUsn is -1 from matching.
    if (killer.m_nRevengeTarget == -1 || killer.m_nRevengeTarget != victim.m_nUsn) return;
    // Cleared at once, so one death can be avenged only once.
    killer.m_nRevengeTarget = -1;
    ++killer.m_tMatchRecord.m_nRevengeKills;
}

void BookKill(CCharacter& killer, HOBJECT victim, MessageReader body) {
    KillRecord kill{.m_hVictim = victim};
    FieldReader ar(body);
    kill.Fields(ar);
    // Must precede CompareSides, which may take one off the streak again for a team kill.
    UpdateStreak(killer, kill);
    // If the victim can't be found any more, the kill is still counted below, with the flags just
    // as they were sent.
    if (const CCharacter* const character = FindCharacterById(victim); character && g_pRoundMgr) {
        CompareSides(killer, *character, kill);
        CountAceKill(killer, *character);
        CountRevenge(killer, *character);
    }
    killer.CountKill(kill);
}

// The counterpart of BookKill for a knock-down. It compares teams only and books neither an ace
// kill nor a revenge.
void BookKnockDown(CCharacter& attacker, HOBJECT victim, MessageReader body) {
    KillRecord kill;
    FieldReader ar(body);
    // Must read the same set of fields that TellKiller writes for kObjectMessageKnockDown.
    kill.KnockDownFields(ar);
    attacker.UpdateKillStreak(kStreakWindow);
    if (const CCharacter* const character = FindCharacterById(victim); character && g_pRoundMgr)
        CompareTeams(attacker, *character, kill);
    attacker.CountKill(kill);
}

}  // namespace

// The sender's role depends on the message: for damage it is the attacker, for a kill or
// knock-down it is the victim, as TellKiller sends it.
std::uint32_t CCharacter::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    MessageReader body = message;  // the parent gets the message unread
    // The first 32 bits hold the number of the message. Numbers without a case here go on to the
    // parent.
    switch (body.ReadBits(32)) {
        case kObjectMessageDamage: {
            DamageStruct hit;
            hit.ReadFromMessage(body);
            TakeHit(*this, sender, hit);
            break;
        }
        case kObjectMessageKill: BookKill(*this, sender, body); break;
        case kObjectMessageKnockDown: BookKnockDown(*this, sender, body); break;
        case kObjectMessageAttackAreaEntered: m_strMidAttackVolume = body.ReadString(kVolumeNameLength); break;
        case kObjectMessageAttackAreaLeft: m_strMidAttackVolume.clear(); break;
    }
    return BaseClass::ObjectMessageFn(sender, message);
}
