/*
 * Turns kills into points, points into levels and levels into weapons. A kill arrives in
 * OnKilledBy and goes to CreditKill, which gives the killer points; AddPoints may lift him a
 * level, and ApplyLevelWeapons then arms him with what MasterLevels has for it. The level isn't
 * stored but worked out from m_nPoints each time, so whoever sets the points sets the level.
 * Computer players are counted as victims in the same way but earn no points.
 */
#include "modes/arcade/master/player.h"

#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/weapon_steps.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/arcade/master/rule.h"
#include "modes/arcade/weapon_master.h"
#include "player/dispatch.h"
#include "player/slot_weapon.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "protocol/weapon_master.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>

REGISTER_CLASS(PlayerController_WeaponMaster);
REGISTER_CLASS(AIObj_WeaponMaster);

namespace {

// Weapon ids.
constexpr std::uint16_t kBigHeadWeapon = 1972;
constexpr std::uint16_t kThrownWeapon = 2014;

constexpr float kThrowWait = 1.2f;  // seconds, for the fastest throw
constexpr int kDraws = 10;
constexpr int kFullHealth = 100;

void Ignore(PlayerController_WeaponMaster&, const GAMEPROTO_CS_SET_WEAPONSLOT&) {}
void IgnoreWeaponWish(PlayerController_WeaponMaster&) {}

// Both requests end here instead of going on to CPlayerObj, because the level decides the weapons.
// The entries have to be in order, or the assertion below stops the build.
constexpr ClientRequest kRequests[] = {
    {MSG_CS_SET_WEAPONSLOT, Answer<Ignore>, kReportBroken},
    {MSG_CS_WEAPONMASTER_PLAYER_WEAPONCHANGE_REQ, Answer<IgnoreWeaponWish>},
};
static_assert(IsInOrder(kRequests));

GameRule_WeaponMaster& Rule() { return GameRule_WeaponMaster::GetInstance(); }
const MasterLevels& Levels() { return Rule().GetLevels(); }

// Deaths count only when a player of this mode is the killer. Killing himself costs him a death
// but brings no kill and no points. The weapon id serves AddPoints as the event.
void CreditKill(MasterMember& victim, CCharacter* killer, std::uint8_t victimSlot, std::uint16_t weaponId) {
    auto* const player = dynamic_cast<PlayerController_WeaponMaster*>(killer);
    if (!player) return;
    ++victim.m_nDeaths;
    if (player->tCharacterIndex == victimSlot) return;
    ++player->m_nKills;
    player->AddPoints(Levels().m_nKillPoints, weaponId);
    player->SendPoints(true);
}

}  // namespace

bool HasBigHeadMark(const CCharacter* character) {
    // The cast gives null for a null character as well as for a computer player, and both have no
    // mark.
    const auto* const player = dynamic_cast<const PlayerController_WeaponMaster*>(character);
    return player && player->HasBigHead();
}

// ---- Points and levels

int PlayerController_WeaponMaster::GetLevel() const { return Levels().GetLevelAt(m_nPoints); }

bool PlayerController_WeaponMaster::IsAtTop() const { return Levels().IsTopAt(m_nPoints); }

bool PlayerController_WeaponMaster::IsAtPoolLevel() const { return GetLevel() == Levels().GetPoolLevel(); }

bool PlayerController_WeaponMaster::HasBigHead() const {
    return IsAtPoolLevel() && m_pWeapon && m_pWeapon->m_nWeaponId == kBigHeadWeapon;
}

/// Somebody may have practised alone until now.
void PlayerController_WeaponMaster::BeginMatch() {
    // Resets just the MasterMember part, kills and deaths among it; points and the last pool
    // weapon lie outside and are cleared on their own.
    static_cast<MasterMember&>(*this) = {};
    m_nPoints = 0;
    m_nPoolWeapon = kNoWeapon;
}

/// On another server his kills have made him what he is.
void PlayerController_WeaponMaster::ResumeMatch() {
    m_nKills = m_tScore[kScoreKills];
    m_nDeaths = m_tScore[kScoreDeaths];
    // The kills are replayed one by one, because Climb cuts off what goes beyond a level's end.
    // With 2 points a kill and a first level that ends at 3, two kills give 3 points, not 4, and a
    // plain product would be too high.
    for (int kill = 0; kill < m_nKills && !IsAtTop(); ++kill) Climb(Levels().m_nKillPoints);
    if (IsAtTop()) SetLevel(Levels().GetPoolLevel());  // two at once have counted as one: he hasn't won yet
}

void PlayerController_WeaponMaster::SetLevel(int level) {
    // Puts him at the very start of the level, without progress in it. A level outside 1 to the
    // top changes nothing.
    if (level >= 1 && level <= Levels().GetTop()) m_nPoints = Levels().GetStart(level);
}

bool PlayerController_WeaponMaster::Climb(int points) {
    const int level = GetLevel();
    m_nPoints = CappedSum(m_nPoints, points);
    if (GetLevel() <= level) return false;
    // One call lifts him by one level at most, and the surplus is lost. With ends 5 and 12, a
    // player with 4 points who gets 10 would have 14, which is level 3; he is set to 5, the start
    // of level 2.
    m_nPoints = std::min(m_nPoints, Levels().GetEnd(level));
    return true;
}

void PlayerController_WeaponMaster::AddPoints(int points, int event) {
    // After a rise, further kills with the same weapon in that frame bring no points, so one
    // explosion can't lift him twice. UpdateFrame clears the mark. A kill that didn't lift him
    // leaves no mark, so the next one counts.
    if (event != m_nLevelUpEvent && Climb(points)) {
        m_nLevelUpEvent = event;
        // The top has no weapons of its own, so he keeps what he holds.
        if (!IsAtTop()) ApplyLevelWeapons();
    }
    RefreshRank();
}

void PlayerController_WeaponMaster::SendPoints(bool byKill) const {
    // Sent as progress within the level: 8 points in a level from 5 to 12 go out as 3 of 7. The
    // differences are taken in 64 bits and cut to a byte, so a level without an end shows 127 as
    // its need.
    const int start = Levels().GetStart(GetLevel()), end = Levels().GetEnd(GetLevel());
    const auto toByte = [](std::int64_t points) {
        return static_cast<std::int8_t>(std::clamp<std::int64_t>(points, -128, 127));
    };
    SendToClient(Pack(MSG_SC_WEAPONMASTER_PLAYERPOINTDATA,
                      GAMEPROTO_SC_WEAPONMASTER_PLAYERPOINTDATA{.m_nPlayer = static_cast<std::int8_t>(tCharacterIndex),
                                                                .m_nPoints = toByte(std::int64_t{m_nPoints} - start),
                                                                .m_nNeeded = toByte(std::int64_t{end} - start),
                                                                .m_bByKill = byKill}),
                 {});
}

void PlayerController_WeaponMaster::RefreshRank() const {
    Rule().RefreshEntry({.m_nPlayer = tCharacterIndex,
                         .m_nKills = m_nKills,
                         .m_nDeaths = m_nDeaths,
                         .m_nPoints = m_nPoints,
                         .m_nLevel = GetLevel()});
}

// ---- Weapons

std::uint16_t PlayerController_WeaponMaster::DrawPoolWeapon() {
    // The pool must not be empty, which Arm checks before it calls this.
    const std::vector<std::uint16_t>& pool = Levels().GetPool();
    std::uint16_t weapon = pool.front();
    // Tries to avoid the weapon he drew last, but gives up after ten draws; a pool with a single
    // weapon would otherwise never end the loop. With two equally likely weapons, the old one
    // comes again once in 1024 times.
    for (int draw = 0; draw < kDraws; ++draw) {
        weapon = pool[static_cast<std::size_t>(GetRandomUpTo(static_cast<int>(pool.size()) - 1))];
        if (weapon != m_nPoolWeapon) break;
    }
    return m_nPoolWeapon = weapon;
}

/// The weapon in hand keeps its rounds if the next level has it, too.
void PlayerController_WeaponMaster::Arm() {
    const MasterLevel* const level = Levels().Find(GetLevel());
    // Nothing has been taken away yet at this point, so he keeps his weapons when the level has
    // none for him.
    if (!level || (IsAtPoolLevel() && Levels().GetPool().empty())) return;
    // A copy, because the level is shared by all players while the pool weapon is drawn for this
    // one.
    auto weapons = level->m_Weapons;
    if (IsAtPoolLevel()) weapons[static_cast<std::size_t>(level->m_nSelected)] = DrawPoolWeapon();

    ReturnSpecialWeapon();
    for (int slot = 0; slot < kMasterSlots; ++slot) {
        const std::uint16_t weaponId = weapons[static_cast<std::size_t>(slot)];
        const CWeapon* const old = GetWeapon(GetWeaponSlotItem(slot));
        // Only the weapon in hand is spared. The same weapon in another slot is replaced by a full
        // one, and slots that the level leaves empty are cleared.
        if (old && old == m_pWeapon && old->m_nWeaponId == weaponId) continue;
        EmptySlot(*this, slot);
        if (weaponId == kNoWeapon) continue;
        const std::uint16_t handle = CreateWeapon(weaponId, tCharacterIndex, false, false, true, m_nBag);
        PutIntoSlot(*this, slot, handle);
        if (CWeapon* const weapon = GetWeapon(handle)) Refill(*this, *weapon);
    }
    // Passes through the check in SetCurrentWeapon, which lets the selected slot through even when
    // it is the melee slot.
    SetCurrentWeapon(level->m_nSelected, kNewWeapon);
    ArmFireBan(*this);
    SendWeapons();
}

void PlayerController_WeaponMaster::ApplyLevelWeapons() {
    // Respawn calls this method again, so one who rose while dead gets the weapons then.
    if (m_bAlive) Arm();  // his grenade may earn him points when he is dead
    if (IsAtTop())
        SendToClient(
            Pack(MSG_SC_WEAPONMASTER_MAXLEVEL, GAMEPROTO_SC_WEAPONMASTER_MAXLEVEL{.m_nPlayer = tCharacterIndex}), {});
    SendNextWeapon();
}

void PlayerController_WeaponMaster::SendNextWeapon() const {
    GAMEPROTO_SC_WEAPONMASTER_NEXTWEAPONDATA notice;
    const int number = GetLevel() + 1;
    const MasterLevel* const next = Levels().Find(number);
    // With a top of 10 the pool level is 9. At level 7 he is told the selected weapon of level 8,
    // at level 8 that the next one is drawn, and at level 9 the notice keeps its default, since
    // nothing comes after.
    if (number == Levels().GetPoolLevel())
        notice.m_nWeaponId = notice.kDrawn;
    else if (next && number < Levels().GetPoolLevel())
        notice.m_nWeaponId = static_cast<std::int16_t>(next->m_Weapons[static_cast<std::size_t>(next->m_nSelected)]);
    // The notice is for him alone, so without a client it isn't sent.
    if (m_hClient) SendToClient(Pack(MSG_SC_WEAPONMASTER_NEXTWEAPONDATA, notice), m_hClient);
}

void PlayerController_WeaponMaster::EnsureLevelWeapon() {
    // At the pool level any weapon in hand will do. That level's entry holds kNoWeapon, so the
    // comparison below would fail each time and draw him a new weapon.
    if (!m_bAlive || (m_pWeapon && IsAtPoolLevel())) return;
    const MasterLevel* const level = Levels().Find(GetLevel());
    if (!level) return;
    const std::uint16_t weapon = level->m_Weapons[static_cast<std::size_t>(level->m_nSelected)];
    if (!m_pWeapon || m_pWeapon->m_nWeaponId != weapon) ApplyLevelWeapons();
}

/// The last weapon is the only one, wherever it lies.
bool PlayerController_WeaponMaster::SetCurrentWeapon(int slot, const WeaponSwitch& how) {
    const MasterLevel* const level = Levels().Find(GetLevel());
    if (slot == kTargetSlotMelee && IsAtPoolLevel() && level && level->m_nSelected != slot) return false;
    return CPlayerObj::SetCurrentWeapon(slot, how);
}

void PlayerController_WeaponMaster::DropPrimaryWeapon() {
    SetWeaponSlotItem(kTargetSlotPrimary, kNoWeapon);
    ReleaseSecondaryAtDeath();
}

/// A bag only serves where the scripts have no weapons for his level.
void PlayerController_WeaponMaster::OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    if (!Levels().Find(GetLevel())) CPlayerObj::OnMsgWearSackReq(request);
}

void PlayerController_WeaponMaster::UpdateFrame(float seconds) {
    // No weapon id is negative, so -1 lets every event count again.
    m_nLevelUpEvent = -1;
    // Counts the time since his last accepted throw, which OnMsgThrowGrenade sets back to 0.
    if (IsAtPoolLevel()) m_fThrowTime += seconds;
}

void PlayerController_WeaponMaster::OnMsgThrowGrenade(const GAMEPROTO_CS_THROWGRENADE& request) {
    if (!m_pWeapon || m_pWeapon->m_nWeaponId != kThrownWeapon) return;
    const float speed = m_pWeapon->m_pRecord ? m_pWeapon->m_pRecord->PrefireAnimMultiplier : 1;
    // A slower animation lengthens the wait: at speed 1 it is 1.2 s, at 0.5 it is 1.2 + 0.5 * 1.2
    // = 1.8 s. A throw that comes too early is dropped and doesn't restart the wait.
    if (m_fThrowTime < kThrowWait + (1 - speed) * kThrowWait) return;
    m_fThrowTime = 0;
    CPlayerObj::OnMsgThrowGrenade(request);
}

// ---- Life

void PlayerController_WeaponMaster::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    CPlayerObj::Respawn(nano, option, respawnCode);
    if (!m_bAlive) return;  // he only watches
    // The weapons depend on the level, which his points have kept through death.
    ApplyLevelWeapons();
    RefreshRank();
    SendPoints(false);
}

/// With the weapons that he had there.
bool PlayerController_WeaponMaster::ResumedRespawn(bool nano) {
    // Unlike Respawn, this doesn't arm him; it only brings the clients up to date.
    if (!CPlayerObj::ResumedRespawn(nano)) return false;
    SendNextWeapon();
    RefreshRank();
    SendPoints(false);
    return true;
}

void PlayerController_WeaponMaster::OnMessage(HOBJECT sender, MessageReader message) {
    // The number is read from a copy, so that the base class still gets the message from its
    // beginning.
    MessageReader body = message;
    const auto number = static_cast<std::uint16_t>(body.ReadBits(16));
    if (!HandleRequest(kRequests, *this, number, body)) CPlayerObj::OnMessage(sender, message);
}

int PlayerController_WeaponMaster::SelectAceUser() { return g_pRoundMgr ? g_pRoundMgr->m_nAceUser : -1; }

/// Nobody can hurt himself by an explosion.
bool PlayerController_WeaponMaster::RefusesHit(HOBJECT attacker, const DamageStruct& hit) {
    // Once the match is decided every hit is refused, whoever deals it.
    return Rule().IsDecided() || (attacker == m_hObject && hit.m_eDamageType == kDamageExplosion) ||
           CPlayerObj::RefusesHit(attacker, hit);
}

void PlayerController_WeaponMaster::OnKilledBy(CCharacter* killer, std::uint8_t ownSlot, std::uint16_t weaponId) {
    CreditKill(*this, killer, ownSlot, weaponId);
    // AddPoints refreshes only the killer's entry. The victim's new death shows through this call,
    // also when he killed himself and no points were given.
    RefreshRank();
}

// ---- Computer players: they are worth points, and get none

void AIObj_WeaponMaster::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    CAIObj::Respawn(nano, option, respawnCode);
    // Set after the base class has run, so it overrides the health given there.
    SetHealth(kFullHealth);
}

/// Whom the winner has killed doesn't come back.
bool AIObj_WeaponMaster::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // Has to come first: this hit may kill, and that kill may bring the killer to the top. Only
    // afterwards do m_bAlive and IsAtTop tell whether this was the winner's victim.
    const bool isProcessed = CAIObj::ApplyDamage(attacker, hit);
    const auto* const player =
        dynamic_cast<PlayerController_WeaponMaster*>(g_pCharacterMgr->GetCharacterByHandle(attacker));
    if (!m_bAlive && player && player->IsAtTop() && g_pRoundMgr)
        g_pRoundMgr->SetTimeToRespawn(tCharacterIndex, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
    return isProcessed;
}

void AIObj_WeaponMaster::OnKilledBy(CCharacter* killer, std::uint8_t ownSlot, std::uint16_t weaponId) {
    CreditKill(*this, killer, ownSlot, weaponId);
    // Points and level are left at their defaults, as a computer player has none.
    Rule().RefreshEntry({.m_nPlayer = ownSlot, .m_nKills = m_nKills, .m_nDeaths = m_nDeaths});
}
