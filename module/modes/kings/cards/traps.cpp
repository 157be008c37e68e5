// Missions in which the commander attacks and the followers have to survive: with grenades, or with air strikes while
// barriers of light come down a lane.

#include "character/character.h"
#include "equipment/weapon.h"
#include "modes/kings/air_strike.h"
#include "modes/kings/cards/mission_players.h"
#include "modes/kings/map_point.h"
#include "modes/kings/objects/laser_trap.h"
#include "modes/kings/objects/object_manager.h"
#include "player/slot_weapon.h"
#include "protocol/kings.h"
#include "protocol/read_request.h"
#include "script/script_host.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr int kLaneStart = 7000;  // points of the level
constexpr int kLaneEnd = 7001;

// A null weapon, or one without a record, counts as no grenade, so callers can pass the result of
// a lookup directly and use the weapon once this has answered true.
bool IsPlainGrenade(const CWeapon* weapon) {
    const WeaponBute* const record = weapon ? weapon->m_pRecord : nullptr;
    return record && record->WeaponClass == kWeaponClassGrenade && record->SubType == 0;
}

// ---- Grenades

class CMissionCard_Grenade : public CMissionCard {
public:
    // Both sides start from the same loadout; the commander then gets the grenade in his first
    // throwable slot, and that slot as the one he begins with.
    CMissionCard_Grenade() {
        m_Commander = m_Follower = kOnlyBlade;
        m_Commander.m_nItems[kTargetSlotThrowable1] = kMissionGrenade;
        m_Commander.m_nWeaponSlot = kTargetSlotThrowable1;
    }

    // The role is read anew on each update, so supply follows whoever is commander at that moment.
    void Update(float) override {
        for (GamePlayer_KingsMode* const player : GetKingsPlayers())
            if (player->m_nRole == kKingsCommander) SupplyGrenades(*player);
    }
    // Only the commander's mission grenade gets through. GameRule_KingsMode::OnCharacterDamaged
    // clears a restricted hit, or turns it into a stun where the card converts it, so a follower's
    // blade does no damage here.
    bool IsRestrictedHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit) override {
        return !IsHitByCommander(victim, attacker) || hit.m_tWeaponType != kMissionGrenade;
    }
    void JudgeResults() override { JudgeByLife(); }

private:
    static void SupplyGrenades(GamePlayer_KingsMode& player);
};
REGISTER_MISSION_CARD(kCardGrenade, CMissionCard_Grenade);

/// He gets the next one as soon as he has thrown one, and never has to stop.
void CMissionCard_Grenade::SupplyGrenades(GamePlayer_KingsMode& player) {
    // An empty slot and a slot with another weapon are treated alike: he gets a new grenade and
    // has it put in his hand. The refill below is left to a later update.
    if (!IsPlainGrenade(GetWeapon(player.GetWeaponSlotItem(kTargetSlotThrowable1)))) {
        const WeaponBute* const grenade = GetWeaponBute(kMissionGrenade);
        if (!grenade || !IsThrowableSlot(*grenade)) return;
        player.GiveSlotWeapon(kTargetSlotThrowable1, kMissionGrenade, false);
        return TakeNewWeaponInHand(player, kTargetSlotThrowable1);
    }
    CWeapon* const weapon = player.m_pWeapon;
    // The weapon in hand need not be the one in the slot, as he may have switched to his blade.
    // The first test also rules out null before the pointer is used.
    if (!IsPlainGrenade(weapon) || !weapon->HasClipAmmoForShot() || !weapon->HasReserveAmmoForShot()) return;
    const LoadedAmmo before{weapon->m_nClip, weapon->m_nReserve};
    Refill(player, *weapon);
    // Without this comparison a notice would go out on every update in which the grenade is in his
    // hand, even with nothing refilled.
    if (weapon->m_nClip != before.m_nClip || weapon->m_nReserve != before.m_nReserve) player.SendAIShotInfo();
}

// ---- Barriers of light

class CMissionCard_LaserTrap : public CMissionCard {
public:
    CMissionCard_LaserTrap() {
        m_Commander = MakeGunLoadout(kAirStrikeDesignator);
        m_Follower = kOnlyBlade;
    }

    void ReadScriptData() override;
    void OnActivated() override;
    void StartMission() override;
    void Update(float seconds) override;
    void JudgeResults() override;
    void EndMission() override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;

private:
    void SendTrap();

    LTVector m_vLaneStart;
    LTVector m_vLaneEnd;
    // Followers are measured against this number at the end, so it may count only traps that were
    // really launched.
    int m_nTrapsSent = 0;
    float m_fInterval = 0;  // between the next two traps, seconds
    float m_fSinceTrap = 0;

    // From the scripts: seconds, and the speed.
    float m_fFirstInterval = 0;
    // Lower bound for m_fInterval, applied each time a trap falls due.
    float m_fShortestInterval = 1;
    float m_fIntervalDecrease = 0;
    float m_fSpeed = 0;
};
REGISTER_MISSION_CARD(kCardLaserTrap, CMissionCard_LaserTrap);

void CMissionCard_LaserTrap::ReadScriptData() {
    CMissionCard::ReadScriptData();
    // The names are keys into the scripts, so their spelling, "Limitied" included, has to agree
    // with them.
    ReadScriptValues({{"Kings_LaserTrap_AddLaserTrapInterval", &m_fFirstInterval},
                      {"Kings_LaserTrap_LimitiedLaserTrapInterval", &m_fShortestInterval},
                      {"Kings_LaserTrap_LaserTrapDecreaseOffset", &m_fIntervalDecrease},
                      {"Kings_LaserTrap_LaserTrapSpeed", &m_fSpeed}});
}

void CMissionCard_LaserTrap::OnActivated() {
    // If the level lacks one of the points, that end of the lane keeps the position it had before.
    if (const KingsMapPointRecord* const start = FindKingsPoint(kLaneStart)) m_vLaneStart = start->m_vPosition;
    if (const KingsMapPointRecord* const end = FindKingsPoint(kLaneEnd)) m_vLaneEnd = end->m_vPosition;
    m_nTrapsSent = 0;
    m_fSinceTrap = 0;
}

/// The first trap comes at once.
void CMissionCard_LaserTrap::StartMission() {
    CMissionCard::StartMission();
    // With both at the same value, the first update that adds any time exceeds the interval. Given
    // 5 seconds, 5 + 0.05 > 5 sends a trap immediately.
    m_fSinceTrap = m_fInterval = m_fFirstInterval;
    // Each player's count has to start at zero like m_nTrapsSent, because JudgeResults compares
    // the two for equality.
    for (GamePlayer_KingsMode* const player : GetKingsPlayers()) player->m_nLaserTraps = 0;
}

void CMissionCard_LaserTrap::Update(float seconds) {
    m_fSinceTrap += seconds;
    if (m_fSinceTrap <= m_fInterval) return;
    // Time beyond the interval is dropped, so one update sends at most one trap, and a long update
    // is not made up for by several.
    m_fSinceTrap = 0;
    // The interval shrinks before the first gap begins. With a first interval of 5, a decrease of
    // 0.5 and a shortest of 2, the gaps are 4.5, 4, 3.5 and so on, then stay at 2.
    m_fInterval = std::max(m_fInterval - m_fIntervalDecrease, m_fShortestInterval);
    SendTrap();
}

void CMissionCard_LaserTrap::SendTrap() {
    auto* const trap = CreateMissionObject<CKingsServerObjectLaserTrap>(m_pObjects, kKingsObjectLaserTrap);
    // A trap that couldn't be created is not counted, or no follower could reach the full number.
    // The next try waits for the next interval.
    if (!trap) return;
    trap->Launch(m_vLaneStart, m_vLaneEnd, m_fSpeed);
    ++m_nTrapsSent;
}

/// A client confirms each trap that has come.
void CMissionCard_LaserTrap::JudgeResults() {
    // The list is a copy made beforehand, so changing roles inside the loop doesn't alter what it
    // runs over.
    for (CCharacter* const follower : GetKingsCharacters(kKingsFollower)) {
        const GamePlayer_KingsMode* const player = FindKingsPlayer(follower);
        // One unconfirmed trap is enough to fail: 6 of 7 is a failure, even for a survivor. If
        // none was sent, staying alive suffices.
        const bool hasPassed = player && player->IsAlive() && player->m_nLaserTraps == m_nTrapsSent;
        SetKingsRole(follower, hasPassed ? kKingsSucceeded : kKingsFailed);
    }
}

void CMissionCard_LaserTrap::EndMission() {
    CMissionCard::EndMission();
    for (GamePlayer_KingsMode* const player : GetKingsPlayers()) {
        if (player->m_nRole != kKingsCommander) continue;
        // The designator lies in this slot and must not outlast the mission. The blade is then
        // taken in hand, and his weapons are reported only if that worked.
        player->GiveSlotWeapon(kTargetSlotPrimary, kNoWeapon, false);
        if (player->TakeSlotInHand(kTargetSlotMelee)) player->TellWeapons();
    }
    m_nTrapsSent = 0;
}

/// The dead see where he aims.
void CMissionCard_LaserTrap::OnClientMessage(HCLIENT client, MessageReader message) {
    // The base takes the reader by value, so the message number is still there to be read below.
    CMissionCard::OnClientMessage(client, message);
    if (message.ReadBits(16) != MSG_CS_KINGS_AIRSTRIKE_INFO_REQ) return;
    auto info = ReadRequest<GAMEPROTO_CS_KINGS_AIRSTRIKE_INFO_REQ>(message);
    const GamePlayer_KingsMode* const commander = FindCommandingPlayer(client);
    // An unreadable request is dropped, and so is one from anybody but the commander.
    if (!info || !commander) return;
    // Living followers get nothing, since knowing the target would let them dodge the strike.
    for (const GamePlayer_KingsMode* const player : GetKingsPlayers())
        if (!player->IsAlive() && player != commander)
            SendToClient(Pack(MSG_SC_KINGS_AIRSTRIKE_INFO_ACK, *info), player->m_hClient);
}

}  // namespace
