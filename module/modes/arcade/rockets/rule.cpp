// The special round: everybody has a rocket for each life, or two with luck, and then a knife. The clients simulate the
// rockets, and tell when theirs go off.

#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/aimode/ai_mode.h"
#include "modes/arcade/rocket_round.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/arcade.h"
#include "protocol/read_request.h"
#include "rules/game_rule.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/rocket_launcher.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <boost/container/flat_map.hpp>
#include <boost/container/small_vector.hpp>

#include <algorithm>

namespace {

constexpr float kPointBlank = 150;         // cm
constexpr std::uint32_t kLateBoom = 2000;  // ms after its usual flight

// The shot is kept as the clients were told it, with the shooter's slot filled in by the server,
// so that LogInClient can repeat it to newcomers.
struct Rocket {
    std::uint8_t m_nShooter = kNoPlayer;
    KnifeShot m_Shot;
};

// The time of a shot is both the key of a rocket and the name by which clients report it, so no
// two rockets may share one.
struct RocketMatch {
    struct Supply {
        bool m_bBonus = false;
        int m_nRockets = 0;  ///< left in this life
    };
    /// In the air, by the clock at their shot.
    boost::container::small_flat_map<std::uint32_t, Rocket, 2 * kMaxPlayers> m_Rockets;
    // By player slot. Filled at respawn and counted down by shots, so it outlasts any change of
    // the bag.
    std::array<Supply, kMaxPlayers> m_Supplies;
};

// Null if the configured index names no weapon. Callers have to allow for that, since the round
// then goes on with knives only.
const WeaponBute* GetLauncher() { return GetWeaponBute(g_nSpecialRpgKnifeWeapon); }

/// Milliseconds. A rocket that had to take the next free time may lie ahead of the clock.
std::uint32_t GetFlightTime(std::uint32_t start) {
    // The difference is read as signed. A rocket with time 1003 at clock 1000 gives -3 and so 0,
    // where an unsigned value would be over four billion and make it overdue at once.
    return static_cast<std::uint32_t>(std::max(static_cast<std::int32_t>(g_pServer->Milliseconds() - start), 0));
}

/// An enemy whom the rocket has passed before it left the launcher.
HOBJECT FindPointBlank(CCharacter& shooter, const LTVector& start) {
    // The target must be within kPointBlank of the rocket's start and nearer to the shooter than
    // to that start. With the start 100 cm ahead of the shooter, somebody at 40 counts, being 60
    // from the start; somebody at 70 doesn't, being only 30 from it.
    const LTVector position = shooter.GetPosition();
    HOBJECT found;
    ForEachPerson(IsLiving, [&](CCharacter& target) {
        // Once somebody is found, the others are passed over. Comparing teams also rules out the
        // shooter himself.
        if (found || GetTeamRecordOfCharacter(&target) == GetTeamRecordOfCharacter(&shooter)) return;
        const float distance = VectorDistance(target.GetPosition(), start);
        if (distance <= kPointBlank && distance > VectorDistance(position, target.GetPosition()))
            found = target.m_hObject;
    });
    return found;
}

}  // namespace

// A rocket enters m_Rockets through request 59 and Launch. It leaves by a client's report, by the
// time limit in Update, when its shooter logs out, or when a match or round is cleared. Clearing
// tells nobody, while Explode removes a single rocket and sends the notice of it.
class SpecialRpgKnifeInfo : public RuleOfMatch<GameRule, RocketMatch> {
public:
    void ReleaseMatchObjects() override { m_Rockets.clear(); }
    void StartMatch() override;
    void OnRoundEnd(RoundResult& /*result*/) override { m_Rockets.clear(); }
    void Update(float seconds) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;

    void OnRespawnLoadout(CCharacter* character) override;
    void OnWearSack(CPlayerObj* player) override;
    bool CanPlayAnimation(CCharacter* character, int slot) override;
    bool AllowClientRequest65() override { return false; }
    bool SelectAnimation(CCharacter* character, int animation, std::uint8_t tracker) override {
        return MayAnimateLauncher(character, animation, tracker);
    }

    void OnClientRequest59(HOBJECT player, MessageReader message) override;
    void OnClientRequest60(HOBJECT player, MessageReader message) override;

private:
    std::uint32_t Launch(const CCharacter& shooter, const KnifeShot& shot);
    void Explode(std::uint32_t time, std::uint8_t shooter, std::int32_t value, bool isHit);
    template <class Condition>
    void ExplodeInAir(Condition fits);
};

template <>
GameRule& RuleObject<SpecialRpgKnifeInfo>() {
    static SpecialRpgKnifeInfo rule;
    return rule;
}

bool HasBonusRocket(const CCharacter* character) {
    // The cast gives null while another rule is active. The test of the slot keeps the index
    // within m_Supplies.
    const auto* const rule = dynamic_cast<SpecialRpgKnifeInfo*>(GetGameRule());
    return rule && character && character->tCharacterIndex < kMaxPlayers &&
           rule->m_Supplies[character->tCharacterIndex].m_bBonus;
}

void SpecialRpgKnifeInfo::StartMatch() {
    // Has to come first, as GetLauncher looks the weapon up by this index.
    ReadSpecialRpgKnifeWeaponIndex();
    if (!GetLauncher() && g_pRoundMgr->m_iCurrentRoundNum == 0)
        PrintLog(PrintLevel::Information, "SpecialRpgKnife_WeaponIndex names no weapon: there are only knives");
    m_Rockets.clear();
}

// --- What everybody gets

void SpecialRpgKnifeInfo::OnRespawnLoadout(CCharacter* character) {
    if (!character || character->tCharacterIndex >= kMaxPlayers) return;
    const std::uint8_t slot = character->tCharacterIndex;
    float chance = 0;  // percent
    GetScriptFloat("BonusAmmoChance", chance);
    // Works in hundredths of a percent: a chance of 12.5 becomes 1250 of 10000. At 0 no roll is
    // low enough, and at 100 each one is.
    const bool hasBonus = Rand() % 10000 < TruncateToInt32(double{chance} * 100);
    // A rocket from his last life may still be flying. Then he gets none for this one, whatever
    // the luck.
    const bool isInAir =
        std::ranges::any_of(m_Rockets, [=](const auto& entry) { return entry.second.m_nShooter == slot; });
    m_Supplies[slot] = {.m_bBonus = hasBonus, .m_nRockets = isInAir ? 0 : hasBonus ? 2 : 1};
}

/// Each change of the bag takes the launcher away. The new one has no more rockets than there were left. Without any,
/// the bag's gun goes, too: he couldn't take the knife.
void SpecialRpgKnifeInfo::OnWearSack(CPlayerObj* player) {
    const RocketMatch::Supply& supply = m_Supplies[player->tCharacterIndex];
    const std::uint16_t handle =
        supply.m_nRockets > 0 && GetLauncher() ? CreateFilled(*player, g_nSpecialRpgKnifeWeapon) : kNoWeapon;
    // Without rockets, without a launcher or if none could be created, there is no weapon behind
    // the handle, and he is left with the knife.
    if (CWeapon* const launcher = GetWeapon(handle)) {
        PutIntoSlot(*player, kTargetSlotPrimary, handle);
        if (supply.m_nRockets > 1) SendToClient(Pack(MSG_SC_SPECIALRPGKNIFE_BONUS_RPG_AMMO), player->m_hClient);
        // CreateFilled hands out a loaded weapon, so clip and reserve are overwritten. Otherwise
        // each new bag would bring fresh rockets.
        launcher->m_nClip = static_cast<std::int16_t>(supply.m_nRockets);
        launcher->m_nReserve = 0;
        player->ChangeWeapon(kTargetSlotPrimary);
    } else {
        EmptySlot(*player, kTargetSlotPrimary);
        player->ChangeWeapon(kTargetSlotMelee);
        SendToClient(Pack(MSG_SC_SPECIALRPGKNIFE_WEARSACK_NOTRPG), player->m_hClient);
    }
    // Sent after both branches, when slot, clip and chosen weapon are final.
    player->SendWeaponSlotInfoToClient(0);
    player->SendGetMyWeapon();
    player->SendAIShotInfo();
}

/// The knife is for those who have shot.
bool SpecialRpgKnifeInfo::CanPlayAnimation(CCharacter* character, int slot) {
    // Other slots pass without a look at the character, even a null one. The melee slot needs a
    // character with nothing left in the primary slot.
    return slot != kTargetSlotMelee || (character && !GetWeapon(character->GetWeaponSlotItem(kTargetSlotPrimary)));
}

// --- Rockets

void SpecialRpgKnifeInfo::OnClientRequest59(HOBJECT player, MessageReader message) {
    auto* const shooter = dynamic_cast<CPlayerObj*>(FindCharacterById(player));
    const auto request = ReadRequest<GAMEPROTO_CS_SPEICIAL_KNIFE_WARHEAD_SHOOT>(message);
    // The client's word isn't enough: he must be alive and hold a rocket launcher here, too.
    if (!shooter || !request || !shooter->IsAlive() || !IsRocketLauncher(shooter->m_pWeapon)) return;
    if (!shooter->m_pWeapon->ConsumeShot()) return ThrowLauncherAway(*shooter);
    const std::uint8_t slot = shooter->tCharacterIndex;
    // Counted down along with the clip, so that the next change of the bag gives back only what is
    // left: after one shot of two, a launcher with one rocket.
    --m_Supplies[slot].m_nRockets;
    // The rocket has to be listed before a point-blank hit, or Explode below would not find it.
    const std::uint32_t time = Launch(*shooter, request->m_Shot);

    const WeaponBute* const launcher = GetLauncher();
    const HOBJECT victim = launcher ? FindPointBlank(*shooter, request->m_Shot.m_vStart) : HOBJECT{};
    if (!victim) return;
    DamageStruct{.m_fDamageAmount = static_cast<float>(launcher->AmmoDamage),
                 .m_tWeaponType = g_nSpecialRpgKnifeWeapon,
                 .m_eDamageType = kDamageRocket}
        .Send(player, victim);
    // Takes the rocket out at once, so a later report from the client finds nothing and can't set
    // it off again.
    Explode(time, slot, 0, true);
}

/// Answers what the clients call the rocket.
std::uint32_t SpecialRpgKnifeInfo::Launch(const CCharacter& shooter, const KnifeShot& shot) {
    GAMEPROTO_SC_SPEICIAL_KNIFE_WARHEAD_SHOOT_ACK notice{.m_Shot = shot, .m_nTime = g_pServer->Milliseconds()};
    // The shot came from the client. Its slot is replaced by the server's own, so nobody can shoot
    // in another's name.
    notice.m_Shot.m_nPlayer = shooter.tCharacterIndex;
    while (m_Rockets.contains(notice.m_nTime)) ++notice.m_nTime;  // two shots within a millisecond
    if (const WeaponBute* const launcher = GetLauncher()) {
        notice.m_fDamage = launcher->AmmoDamage;
        notice.m_fRange = launcher->Range;
    }
    LTVector place;
    g_pServer->GetPosition(shooter.m_hObject, place);
    // Notes the shooter's position as the server knows it, not the start that the client sent.
    NoteLaunch(shooter, {.weaponId = g_nSpecialRpgKnifeWeapon, .start = place});
    m_Rockets[notice.m_nTime] = {.m_nShooter = shooter.tCharacterIndex, .m_Shot = notice.m_Shot};
    SendToClient(Pack(MSG_SC_SPECIALRPGKNIFE_WARHEAD_SHOOT_ACK, notice), {});
    return notice.m_nTime;
}

void SpecialRpgKnifeInfo::OnClientRequest60(HOBJECT player, MessageReader message) {
    const CCharacter* const shooter = FindCharacterById(player);
    const auto report = ReadRequest<RocketBoomReport>(message);
    // Clients may only report rockets of their own slot. Explode then checks that the rocket with
    // this time really is his.
    if (shooter && report && report->m_nPlayer == shooter->tCharacterIndex)
        Explode(report->m_nTime, report->m_nPlayer, report->m_nValue, true);
}

void SpecialRpgKnifeInfo::Explode(std::uint32_t time, std::uint8_t shooter, std::int32_t value, bool isHit) {
    // An unknown time, a repeated report or another shooter's rocket ends here, so each rocket
    // gets at most one notice.
    const auto rocket = m_Rockets.find(time);
    if (rocket == m_Rockets.end() || rocket->second.m_nShooter != shooter) return;
    m_Rockets.erase(rocket);
    SendToClient(Pack(MSG_SC_SPECIALRPGKNIFE_WARHEAD_BOOM_ACK,
                      RocketBoomNotice{.m_nTime = time, .m_nPlayer = shooter, .m_bHit = isHit, .m_nValue = value}),
                 {});
}

template <class Condition>
void SpecialRpgKnifeInfo::ExplodeInAir(Condition fits) {
    // Goes by index because Explode erases from the flat map, which moves the later entries down.
    // After the rocket at 1 goes, the former number 2 stands at 1, so the index stays.
    for (std::size_t next = 0; next < m_Rockets.size();) {
        // A copy, not a reference: the entry itself is gone once Explode has run.
        const auto [time, rocket] = *m_Rockets.nth(next);
        const std::uint32_t elapsed = GetFlightTime(time);
        if (fits(rocket, elapsed))
            Explode(time, rocket.m_nShooter, static_cast<std::int32_t>(elapsed), false);  // takes it out
        else
            ++next;
    }
}

void SpecialRpgKnifeInfo::Update(float /*seconds*/) {
    if (m_Rockets.empty()) return;
    std::int32_t flight = 0;
    GetScriptInt("SpecialRpgKnife_RPGWarHeadMoveTime", flight);
    // A negative flight time counts as 0. With 3000 ms from the script, a rocket that nobody has
    // reported goes off once more than 5000 ms have passed.
    const std::uint32_t latest = static_cast<std::uint32_t>(std::max(flight, 0)) + kLateBoom;
    ExplodeInAir([=](const Rocket&, std::uint32_t elapsed) { return elapsed > latest; });
}

void SpecialRpgKnifeInfo::LogOutClient(HCLIENT /*client*/, std::uint8_t player) {
    // Nobody is left to report these rockets, so they go off now, without a hit. The supply is
    // reset as well, lest the next player in this slot inherit it.
    ExplodeInAir([=](const Rocket& rocket, std::uint32_t) { return rocket.m_nShooter == player; });
    if (player < kMaxPlayers) m_Supplies[player] = {};
}

void SpecialRpgKnifeInfo::LogInClient(HCLIENT client, std::uint8_t /*player*/) {
    const WeaponBute* const launcher = GetLauncher();
    if (m_Rockets.empty() || !launcher) return;
    // Somebody who joins late has missed the launch notices, so he gets the rockets in the air
    // with the time each has flown. The map is sorted by launch time, so if the notice is full,
    // those with the highest times are left out.
    RocketsNotice notice;
    notice.m_fRange = launcher->Range;
    notice.m_fDamage = launcher->AmmoDamage;
    for (const auto& [time, rocket] : m_Rockets)
        if (notice.m_Rockets.size() < notice.m_Rockets.capacity())
            notice.m_Rockets.push_back({time, rocket.m_Shot, GetFlightTime(time)});
    SendToClient(Pack(MSG_SC_SPECIALRPGKNIFE_WARHEAD_INFO, notice), client);
}
