/*
 * Takes a client's fire message from arrival to its last consequences. Handle runs the checks and
 * repairs the numbers, and IsAllowed finds the weapon that all later steps rely on. The ammunition
 * is then paid, and Fire fills the damage and the notice for the others, lets the bullets fly and
 * sends the notice. FinishShot and FinishMessage do what must also happen when the shot itself
 * came to nothing. The steps share their state through the members of one PlayerShot, so their
 * order can't be changed freely.
 */
#include "player/shot.h"

#include "character/damage_types.h"
#include "character/find_character.h"
#include "cheat/checks.h"
#include "data/item_abilities.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/attack.h"
#include "player/player_obj.h"
#include "protocol/number_check.h"
#include "protocol/object_messages.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"
#include "shell/shell_state.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

// A weapon counts as a boss skill if its type lies in the range between the two barrier types,
// both ends included. No weapon or no record means no.
bool IsBossSkillWeapon(const CWeapon* weapon) {
    const WeaponBute* const record = weapon ? weapon->m_pRecord : nullptr;
    return record && record->SpecialWeaponType >= kSpecialFirstBarrier &&
           record->SpecialWeaponType <= kSpecialLastBarrier;
}

/// With knives, and guns that strike. What a client calls a blow of another weapon is a shot.
bool CanStrike(const WeaponBute* weapon) {
    // One of these is enough: the knife class, the melee slot, a stab on the right click, or one
    // of the two knife marks in the record.
    return weapon && (weapon->WeaponClass == kWeaponClassKnife || weapon->TargetSlot == kTargetSlotMelee ||
                      (weapon->GunAttributes[kRightClickFlags] & WeaponFlag::Stab) || weapon->HaveKnife ||
                      weapon->SelectKnifeAttack);
}

/// What he finds, or the match gives him, needn't be his.
bool BringsAlong(const CPlayerObj& player, std::uint16_t weaponId) {
    // Looks at the weapons that the user owns and at those in his bags. Without a user the answer
    // is no.
    const UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
    const auto hasIt = [=](const auto& weapons) { return std::ranges::find(weapons, weaponId) != weapons.end(); };
    return user && (hasIt(user->anWeapon) || std::ranges::any_of(user->tBag, hasIt, &WeaponBag::anWeapon));
}

bool FireMessageHasAITarget(const GAMEPROTO_CS_CLIENTFIRE& fire) {
    // A single hit on an AI object among all bullets is enough.
    return std::ranges::any_of(fire.m_Bullets, [](const ClientBullet& bullet) {
        return std::ranges::any_of(
            bullet.m_Hits, [](const ClientHit& hit) { return hit.m_hObject && IsAIServerObject(hit.m_hObject); });
    });
}

}  // namespace

// The object lives for this one message; what has to last is kept in the player.
void CPlayerObj::OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) { PlayerShot(*this, fire).Handle(); }

bool CPlayerObj::CheckFireItem(const GAMEPROTO_CS_CLIENTFIRE& fire) {
    const bool isTimed = static_cast<std::uint8_t>(fire.m_nFireTime) != 0;
    // A timed shot outside a combo doesn't roll again but gets the result that the last timed
    // combo shot has stored.
    if (!fire.m_bCombo && isTimed) return m_bFireItem;
    const bool applies = RollItemEffect(*this, kAbilityShotEffect, FireMessageHasAITarget(fire));
    // Only a timed combo shot stores its result. A shot without a time rolls for itself and leaves
    // the stored one alone.
    if (fire.m_bCombo && isTimed) m_bFireItem = applies;
    return applies;
}

PlayerShot::PlayerShot(CPlayerObj& shooter, GAMEPROTO_CS_CLIENTFIRE& fire) : m_Shooter(shooter), m_Fire(fire) {}

void PlayerShot::Handle() {
    if (!g_pRoundMgr) return;
    // Can only take the mark away, never set it. A charged shot is judged by the weapon of the
    // charge, not by the one in hand.
    m_Fire.m_bKnifeAttack &= CanStrike(GetWeaponBute(IsCharged() ? m_Fire.m_nChargeShotId : m_Fire.m_nWeaponId));
    if (m_Shooter.GetFightSteps().m_bHitBoxes && HackDamageHack::CheckDamageTotals(&m_Shooter, m_Fire)) return;
    m_bCounted = g_pRoundMgr->IsRoundInProgressForRule() && g_pRoundMgr->m_bCountedRound;
    m_Damage.m_bVVIPCritical = m_Shooter.CheckFireItem(m_Fire);
    // Has to come before RepairVectors, which would replace a broken direction by zeros and leave
    // nothing to find.
    if (HackEdit::CheckNaNVector(&m_Shooter, m_Fire.m_vDirection)) return;
    RepairVectors();
    m_Fire.WalkHitEntries();
    // Also sets m_pWeapon, which is used without a check from here on.
    if (!IsAllowed()) return;

    CountBagAttack(m_Shooter);
    // Counts the kills of this one message; Fire reads it after the last bullet.
    m_Shooter.m_nKillsSinceFire = 0;
    m_pRecord = GetWeaponBute(IsCharged() ? m_Fire.m_nChargeShotId : m_pWeapon->m_nWeaponId);
    if (m_pRecord && m_Shooter.m_bAlive && !g_pRoundMgr->m_bHostExitReqSent) {
        // Decided before LoadSpecialBullet may exchange the record, so the weapon itself says
        // whether its shots are free, not the special bullet.
        const bool isFree = m_pRecord->UnlimitedAmmo || m_Fire.m_bKnifeAttack || IsWaveSpecialWeapon(*m_pRecord);
        if (!m_Fire.m_bKnifeAttack) LoadSpecialBullet();
        // Compared with the record that is valid now, which may be that of the special bullet. A
        // wrong number of bullets ends everything here: neither FinishShot nor FinishMessage is
        // reached.
        if (m_pRecord->ShotsPerAmmo != m_Fire.m_nBulletCount) return;
        // The order matters, because ConsumeShot takes ammunition: a free shot never gets to it. A
        // charged shot does, but flies even if there was nothing to take.
        if (isFree || m_pWeapon->ConsumeShot() || IsCharged()) {
            CountRounds();
            // The ammunition is already paid and the rounds are counted when the place is checked;
            // a shot from too far away is lost.
            if (IsMuzzleNear()) Fire();
        }
        FinishShot();
    }
    FinishMessage();
}

// ---- What is refused

/// Other clients get these. What is no number doesn't stop the shot: it shows nothing there.
void PlayerShot::RepairVectors() {
    if (!IsFinite(m_Fire.m_vDirection)) m_Fire.m_vDirection = {};
    if (!IsFinite(m_Fire.m_vCharge)) m_Fire.m_vCharge = {};
    NumberCheck extra;
    // One bad number among these fields empties all of them, since they are checked together.
    m_Fire.m_Extra.Fields(extra);
    if (!extra.Result()) m_Fire.m_Extra = {};
    for (float& angle : m_Fire.m_fViewAngles)
        if (!std::isfinite(angle)) angle = 0;
    for (ClientBullet& bullet : m_Fire.Bullets()) {
        for (ClientHit& hit : bullet.Hits()) {
            // Gets the mark for an invalid point instead of zeros, because zeros would be a real
            // place in the map.
            if (!IsFinite(hit.m_vPoint)) SetInvalidVector(hit.m_vPoint);
            if (!IsFinite(hit.m_vDirection)) hit.m_vDirection = {};
        }
    }
}

CWeapon* PlayerShot::ChooseWeapon() const {
    // The character type's own weapon fires whatever the player has in hand.
    CWeapon* const own = GetWeapon(m_Shooter.m_nVVIPWeapon);
    if (own && own->m_nWeaponId == m_Fire.m_nWeaponId) return own;

    CWeapon* const inHand = m_Shooter.GetActiveWeapon();
    // Being voted out only blocks the weapon in hand; the character type's own weapon has been
    // dealt with above.
    if (!inHand || inHand->m_nWeaponId != m_Fire.m_nWeaponId || m_Shooter.m_bVoteKicked) return nullptr;
    if (!IsCharged()) return inHand;
    // A charged shot must be the one that belongs to the weapon in hand, so another weapon's
    // charge can't be fired with it.
    if (inHand->m_nChargeSubWeapon != m_Fire.m_nChargeShotId) return nullptr;
    if (CWeapon* const chosen = GetWeapon(m_Shooter.m_nChargeWeapon)) return chosen;
    // With the weapon he came back with, he needn't choose it again first.
    const auto charge = m_Shooter.m_ChargeRecords.find(inHand->m_nWeaponId);
    return charge != m_Shooter.m_ChargeRecords.end() ? GetWeapon(charge->second.m_nChargeWeapon) : nullptr;
}

bool PlayerShot::IsAllowed() {
    if (g_pSShell->m_bEventHold) return false;
    if (IsCharged() && !m_Shooter.m_bChargeReady) return false;
    // Chosen before the remaining checks, but used by the later steps only if they all pass.
    m_pWeapon = ChooseWeapon();
    if (!m_pWeapon) return false;
    if (g_pRoundMgr->m_bTeamChange) return false;
    if (IsTransformationGameType(GetGameType()) && g_pRoundMgr->IsBetweenRounds() && m_Shooter.m_bNano) return false;
    // Ownership is only checked for weapons that are listed as his, so one that he has picked up
    // goes through without it. The check for hero weapons applies to both.
    return !(BringsAlong(m_Shooter, m_Fire.m_nWeaponId) &&
             HackItemAbuse::Check(&m_Shooter, ItemClaim::Weapon, m_Fire.m_nWeaponId)) &&
           !HackItemAbuse::DetectHeroWeapon(&m_Shooter, m_Fire.m_nWeaponId);
}

// ---- The shot

void PlayerShot::LoadSpecialBullet() {
    if (!m_pWeapon->m_bSpecialBullet) return;
    if (const WeaponBute* const bullet = GetWeaponBute(m_pRecord->SubWeaponIndex)) {
        m_pRecord = bullet;
        // Damage and notice now name the bullet instead of the weapon. m_pWeapon stays the same,
        // so the ammunition still comes from the weapon in hand.
        m_Fire.m_nWeaponId = bullet->WeaponId;
        return;
    }
    // Without a record for the bullet the shot goes on as an ordinary one of this weapon.
    PrintLog(PrintLevel::Information, "Invalid FireSpecialBullet SubWeaponIndex! USN:%u",
             GetUserNumberOfCharacter(&m_Shooter));
}

void PlayerShot::CountRounds() const {
    // The classes are compared by their order, so this holds for the machine gun and whatever
    // stands before it.
    if (m_pRecord->WeaponClass > kWeaponClassMachineGun || !g_pRoundMgr->IsRoundInProgressForRule()) return;
    // One counter takes the bullets and the other the pulls of the trigger: a shot with nine
    // bullets adds 9 here and 1 below.
    m_Shooter.AddShotsFired(m_Fire.m_nBulletCount);
    m_Shooter.AddFireCount(1);
}

bool PlayerShot::IsMuzzleNear() {
    g_pServer->GetPosition(m_Shooter.m_hObject, m_vShooter);
    // Both sides are squares, which saves the root. A distance of exactly the limit is already too
    // far.
    return VectorDistanceSqr(m_vShooter, m_Fire.m_vPosition) < kMuzzleDistanceSqr;
}

void PlayerShot::Fire() {
    // Damage and notice must both be filled before the rules and the bullets work with them.
    FillDamage();
    FillBroadcast();
    RuleHook_OnPlayerFire(&m_Shooter, m_Damage);
    for (int bullet = 0; bullet < static_cast<int>(m_Fire.Bullets().size()); ++bullet) FlyBullet(bullet);

    if (m_Damage.m_eDamageType == kDamageShot && m_Damage.m_fDamageAmount > 0)
        HackWallHack::RecordShotPosition(&m_Shooter, m_Broadcast, m_Fire.m_vPosition);
    // Handle has set the counter to 0 for this message, so two or more kills all come from this
    // shot.
    if (m_Shooter.m_nKillsSinceFire >= 2) ReportMultiKill();
    Broadcast();
    // The notice still goes out after m_bCheated was set, but the rules don't hear of the end of
    // the shot.
    if (!m_bCheated) RuleHook_OnPlayerFireEnd(&m_Shooter);
}

void PlayerShot::FillDamage() {
    m_Damage.m_vSourcePos = m_Fire.m_vPosition;
    m_Damage.m_tWeaponType = m_Fire.m_nWeaponId;
    // Both fields begin with the same value from the message.
    m_Damage.m_nAttackKind = m_Damage.m_nNoticeShot = m_Fire.m_nAttackKind;
    m_Damage.m_bKnifeAttack = m_Fire.m_bKnifeAttack;
    m_Damage.m_nAttackVariant = m_Fire.m_nAttackVariant;
    m_Damage.m_bSubWeaponShot = IsCharged();
    m_Damage.m_nBurstCount = m_Fire.m_nBurstCount;
    m_Damage.m_bReportOnDeath = m_Fire.m_bShotFlagB;
}

void PlayerShot::FillBroadcast() {
    m_Broadcast.m_nPlayer = m_Shooter.tCharacterIndex;
    m_Broadcast.m_hShooter = m_Shooter.m_hObject;
    m_Broadcast.m_nWeaponId = m_Fire.m_nWeaponId;
    m_Broadcast.m_vDirection = m_Fire.m_vDirection;
    m_Broadcast.m_nBulletCount = m_Fire.m_nBulletCount;
    m_Broadcast.m_bKnifeAttack = m_Fire.m_bKnifeAttack;
    m_Broadcast.m_nAttackVariant = m_Fire.m_nAttackVariant;
    m_Broadcast.m_bBroadcastFlag = m_Fire.m_bBroadcastFlag;
    m_Broadcast.m_vPosition = m_Fire.m_vPosition;
    m_Broadcast.m_bChargeShot = IsCharged();
    m_Broadcast.m_vCharge = m_Fire.m_vCharge;
    m_Broadcast.m_bShotFlagA = m_Fire.m_bShotFlagA;
    m_Broadcast.m_bShotFlagB = m_Fire.m_bShotFlagB;

    for (const OwnedItem& entry : m_Shooter.m_aInventory) {
        // Places without a positive number hold no item and are not looked up.
        const ItemBute* const item = entry.nId > 0 ? GetItemBute(static_cast<std::uint32_t>(entry.nId)) : nullptr;
        if (!item) continue;
        // The notice has one field for this code and one for the next, cut to eight bits. If
        // several items have the same code, the last one in the inventory counts.
        if (item->GetEffectCode() == 11)
            m_Broadcast.m_nItemEffect11 = static_cast<std::uint8_t>(item->GetEffectValue());
        if (item->GetEffectCode() == 94)
            m_Broadcast.m_nItemEffect94 = static_cast<std::uint8_t>(item->GetEffectValue());
    }
}

void PlayerShot::ReportMultiKill() const {
    const std::uint32_t kills = m_Shooter.m_nKillsSinceFire;
    MessageWriter notice = Pack(kObjectMessageMultiKill);
    notice.WriteObject(m_Shooter.m_hObject);
    notice.WriteBits(kills, 8);
    // The same message goes out once for every victim, from the shooter to that victim.
    for (const HOBJECT victim : m_Victims) g_pServer->SendToObject(notice, m_Shooter.m_hObject, victim);

    // Fire calls this from two kills on, so two and three have their own events and everything
    // else, such as five, gets the last one.
    const int event = kills == 2 ? kEPOneShot2Kill : kills == 3 ? kEPOneShot3Kill : kEPOneShotOver4Kill;
    if (CEPMgr* const books = GetRoundRecordBlock()) books->CalcEventEP(GetUserNumberOfCharacter(&m_Shooter), event);
}

void PlayerShot::Broadcast() {
    SendToClient(Pack(MSG_SC_FIRE, m_Broadcast), {});
    if (!g_pServer->IsConnectedSpectatingServer() || !m_Shooter.GetFightSteps().m_bForSpectators) return;
    // The message has yaw before pitch, while the angles below want pitch first.
    const auto [yaw, pitch] = m_Fire.m_fViewAngles;
    const EulerAngles view = NormalizeEulerAngles({pitch, yaw, 0});
    // Spectators get angles in the field in which the players got a direction. The players'
    // message must therefore be sent before this line overwrites it.
    m_Broadcast.m_vDirection = {view.pitch, view.yaw, view.roll};
    g_pServer->SendToSpectatingServer(Pack(MSG_SC_FIRE, m_Broadcast));
}

// ---- What follows

/// Also after a shot that an empty magazine or a wrong place has stopped.
void PlayerShot::FinishShot() const {
    HackFullbag::CountFire(&m_Shooter, m_Fire.m_bKnifeAttack, false);
    m_Shooter.AddGhostGaugeForShot();

    constexpr std::uint32_t kBurst = WeaponFlag::ThreeRepeatFireMode | WeaponFlag::TwoRepeatFireMode;
    if (TestWeaponFlags(kRightClickFlags, m_pWeapon->m_nWeaponId, kBurst)) {
        // For weapons that fire in bursts: as long as more than one shot is left by this count,
        // the reload is held as running. When the burst is over, a reload confirmed in the
        // meantime is marked to be confirmed then.
        m_Shooter.m_bReloadRunning = m_Fire.m_nBurstCount > 1;
        if (!m_Shooter.m_bReloadRunning && m_Shooter.m_bReloadConfirmed) m_Shooter.m_bReloadToConfirm = true;
    }
    // Asks for the weapon that the player has now, which needn't be the one that fired.
    if (IsBossSkillWeapon(m_Shooter.m_pWeapon)) {
        SendToClient(Pack(MSG_SC_JUMA_ENDSKILL), m_Shooter.m_hClient);
        m_Shooter.JumaChangeWeapon();
    }
}

/// Also after a shot of the dead.
void PlayerShot::FinishMessage() const {
    // Firing ends the defusing of the bomb, even if the shot did nothing else.
    if (g_pExplosive && g_pExplosive->IsDefusingUser(m_Shooter.tCharacterIndex)) m_Shooter.CancelDefuse();
    // The number may be that of the special bullet, if LoadSpecialBullet has exchanged it.
    if (IsCharged()) m_Shooter.SendAckFireChargeShot(m_Fire.m_nWeaponId);
    if (!CountsForMatch() || !m_Shooter.GetFightSteps().m_bCountsShots) return;
    if (!m_Fire.m_bKnifeAttack) {
        // Adds 1 at most, however many bullets have hit, so the hits can't outrun the shots
        // counted in the next line.
        m_Shooter.m_nShotHitCount += m_bHitCharacter;
        ++m_Shooter.m_nShotCount;
    }
    // Also sent after a knife attack, which leaves both counters as they are.
    m_Shooter.SendSpectatorShotInfo();
}
