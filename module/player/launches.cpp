#include "player/launches.h"

#include "ai/server_object_base.h"
#include "character/character.h"
#include "character/find_character.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/aimode/ai_mode.h"
#include "player/attack.h"
#include "rules/player_records.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/shell_state.h"
#include "shell/utils.h"

#include <boost/circular_buffer.hpp>
#include <boost/container/small_vector.hpp>

#include <algorithm>
#include <array>

namespace {

constexpr std::uint32_t kLongestFlight = 20000;  // ms, with all that a line may add
constexpr std::uint32_t kLongestThrow = 10000;   // ms, of what hits only one
constexpr std::uint32_t kPulse = 100;            // ms between two hits of a fire
constexpr std::size_t kMostLaunches = 64;        // of one slot at a time

// How far something gets.
constexpr float kLineDelay = 1.5f;        // seconds: a throw may come later than the report of its end
constexpr float kFastest = 10000;         // cm/s, for weapons that don't say it
constexpr float kOwnSpeed = 1000;         // cm/s, of a thrower who runs or rides
constexpr float kHalfGravity = 500;       // cm/s²
constexpr float kMargin = 1000;           // cm: victims are large, and move on
constexpr std::uint32_t kBotFuse = 3000;  // ms, from a throw that nobody has told of to its explosion
constexpr std::uint32_t kBotPause = 2000;

constexpr std::uint8_t kClassLauncher = 10;  // "WeaponClass"

/// Where something has exploded, as a client has it.
struct Blast {
    HOBJECT reporter;
    LTVector place;
};

/// Of a weapon, or of its second part, which explodes on its own.
struct Victim {
    HOBJECT object;
    int weaponId = kNoWeapon;
    std::uint32_t hits = 0;
    std::optional<Blast> blast;  ///< whose first victim it is
    bool operator==(const Victim& other) const { return object == other.object && weaponId == other.weaponId; }
};

struct Entry {
    int weaponId = kNoWeapon;
    HOBJECT launcher;
    int side = 0;
    std::uint32_t time = 0;  ///< clock, ms
    std::optional<LTVector> start;
    float speed = 0;
    float damage = 0;
    bool repeats = false;
    bool hasLanded = false;
    boost::container::small_vector<Victim, 8> victims;

    std::uint32_t Age() const { return g_pServer->Milliseconds() - time; }
    bool IsOf(int weapon) const;
    int GetPart(int weapon) const;
    bool CanReach(const LTVector& place, float margin) const;
    bool Hurt(HOBJECT victim, int weapon);
    bool HurtByBlast(HOBJECT victim, int part, const Blast& blast);
};

struct LostGrenades {
    HOBJECT owner;
    int weaponId = kNoWeapon;
    int count = 0;
    std::uint32_t time = 0;
};

/// Has its memory from the beginning.
template <class Element, std::size_t kCapacity>
struct Ring : boost::circular_buffer<Element> {
    Ring() : boost::circular_buffer<Element>(kCapacity) {}
};

/// By slot, oldest first.
std::array<Ring<Entry, kMostLaunches>, kMaxPlayers> g_Launches;
std::array<Ring<LostGrenades, kWeaponSlots>, kMaxPlayers> g_LostGrenades;

bool Burns(const WeaponBute& weapon) {
    return weapon.SubType == kFireType || weapon.DamageOverTime[0] > 0 || IsThrower(weapon);
}

bool IsThrowable(const WeaponBute& weapon) { return weapon.WeaponClass == kClassLauncher || OnlyExplodes(weapon); }

/// Seconds for which it lies there, and burns. A lent bomb has the fuse that its level gives it.
float GetStay(const WeaponBute& weapon) {
    constexpr float kLongest = 300;
    if (weapon.SpecialWeaponType == kLentBomb) return kLongest;
    return std::clamp(std::max(weapon.ThrowTime, weapon.DamageOverTime[2]), 0.0f, kLongest);
}

std::uint32_t GetLife(const Entry& entry) {
    const WeaponBute* const weapon = GetWeaponBute(entry.weaponId);
    return kLongestFlight + (weapon ? ToMilliseconds(GetStay(*weapon)) : 0);
}

/// Clients choose the velocity: it is no more than that.
float GetTopSpeed(const WeaponBute* weapon) {
    return weapon && weapon->ThrowVelocity > 0 ? 2 * weapon->ThrowVelocity + kOwnSpeed : kFastest;
}

float GetBlastRadius(int weaponId) {
    // The racing factor scales distances.
    return GetWeaponDamageValue(GetWeaponBute(weaponId), GetGameType(), WeaponValue::Range) *
           RuleHook_GetRacingFactor63();
}

bool HasPart(int weaponId, int partId) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    return weapon && GetWeaponBute(partId) && weapon->SubWeaponIndex == partId;
}

bool Entry::IsOf(int weapon) const {
    return weaponId == weapon || HasPart(weaponId, weapon) || HasPart(weapon, weaponId);
}

/// A client may name what flies, its second part, or the weapon whose second part it is. Only the second part explodes
/// as such; else it is what flies.
int Entry::GetPart(int weapon) const { return HasPart(weaponId, weapon) ? weapon : weaponId; }

bool Entry::CanReach(const LTVector& place, float margin) const {
    if (!start) return IsFinite(place);
    const float seconds = static_cast<float>(Age()) * 0.001f + kLineDelay;
    LTVector way = place - *start;
    if (way.y < 0) way.y = std::min(way.y + kHalfGravity * seconds * seconds, 0.0f);
    return VectorLength(way) <= speed * seconds + margin;
}

/// False when it has done so as often as it can.
bool Entry::Hurt(HOBJECT victim, int weapon) {
    const std::uint32_t most = repeats ? 2 + Age() / kPulse : 1;
    auto known = std::ranges::find(victims, Victim{victim, weapon});
    if (known == victims.end()) known = victims.insert(known, {victim, weapon});
    if (known->hits >= most) return false;
    ++known->hits;
    return true;
}

/// They can be so large that their place doesn't tell where they were hit.
bool IsBoss(HOBJECT object) {
    const AIServerObjectBase* const monster = FindMonster(object);
    return monster && monster->m_bBossHP;
}

/// What is thrown explodes in one place, and each pellet of a shot in one of its own. No client can spoil that for the
/// others.
bool Entry::HurtByBlast(HOBJECT victim, int part, const Blast& blast) {
    const WeaponBute *const launched = GetWeaponBute(weaponId), *const exploding = GetWeaponBute(part);
    if (repeats || !launched || !exploding || !IsThrowable(*exploding) || IsBoss(victim)) return Hurt(victim, part);

    const float widest = 2 * GetBlastRadius(part) + kMargin;
    int blasts = 0;
    for (const Victim& first : victims) {
        if (first.weaponId != part || !first.blast || first.blast->reporter != blast.reporter) continue;
        if (VectorDistance(first.blast->place, blast.place) <= widest) return Hurt(victim, part);
        ++blasts;
    }
    if (blasts >= std::max<int>({1, launched->ShotsPerAmmo, exploding->ShotsPerAmmo}) || !Hurt(victim, part))
        return false;
    victims.back().blast = blast;
    return true;
}

boost::circular_buffer<Entry>& LaunchesOf(int slot) {
    boost::circular_buffer<Entry>& launches = g_Launches[static_cast<std::size_t>(slot)];
    const auto isOver = [](const Entry& launch) { return launch.Age() > GetLife(launch); };
    launches.erase(std::remove_if(launches.begin(), launches.end(), isOver), launches.end());
    return launches;
}

/// Whoever throws fire has many flames in the air. They don't all burn one victim all the time.
bool BurnsTooOften(const boost::circular_buffer<Entry>& launches, int weaponId, HOBJECT victim) {
    std::uint32_t flames = 0, hits = 0, age = 0;
    for (const Entry& entry : launches) {
        if (!entry.repeats || !entry.IsOf(weaponId)) continue;
        ++flames;
        age = std::max(age, entry.Age());
        for (const Victim& known : entry.victims) hits += known.object == victim ? known.hits : 0;
    }
    return hits >= 2 * (flames + age / kPulse);
}

/// What has hurt him. The last one first: those before may be of somebody who has left the slot since. Null for none.
const Entry* TakeCause(boost::circular_buffer<Entry>& launches, const CCharacter& reporter, int weaponId,
                       HOBJECT victim) {
    LTVector place;
    if (!g_pServer->GetPosition(victim, place)) return nullptr;
    const bool mayBurn = !BurnsTooOften(launches, weaponId, victim);
    for (const bool isPart : {false, true}) {
        const auto cause = std::find_if(launches.rbegin(), launches.rend(), [&](Entry& entry) {
            if ((entry.weaponId != weaponId) != isPart || !entry.IsOf(weaponId) || (entry.repeats && !mayBurn))
                return false;
            const int part = entry.GetPart(weaponId);
            return entry.CanReach(place, GetBlastRadius(part) + kMargin) &&
                   entry.HurtByBlast(victim, part, {reporter.m_hObject, place});
        });
        if (cause != launches.rend()) return &*cause;
    }
    return nullptr;
}

// ---- Computer players whom a client drives

bool IsDrivenByClient(const CCharacter& character) {
    return character.IsComputerPlayer() && !dynamic_cast<const AIServerObjectBase*>(&character);
}

LTVector PlaceOf(const CCharacter& character) {
    LTVector place;
    g_pServer->GetPosition(character.m_hObject, place);
    return place;
}

/// Bombs are planted.
bool IsGrenade(const CWeapon& weapon) {
    return weapon.m_pRecord && IsThrowable(*weapon.m_pRecord) && weapon.m_pRecord->TargetSlot != kTargetSlotBomb;
}

/// False when he has none. Those that he no longer has come first.
bool UseGrenade(const CCharacter& bot, int weaponId, bool costsRound) {
    for (LostGrenades& lost : g_LostGrenades[bot.tCharacterIndex]) {
        if (lost.owner != bot.m_hObject || lost.weaponId != weaponId || lost.count <= 0 ||
            g_pServer->Milliseconds() - lost.time > kLongestFlight)
            continue;
        if (costsRound) --lost.count;
        return true;
    }
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        CWeapon* const weapon = GetWeapon(bot.GetWeaponSlotItem(slot));
        if (!weapon || weapon->m_nWeaponId != weaponId || !IsGrenade(*weapon)) continue;
        if (weapon->m_pRecord->UnlimitedAmmo || (!costsRound && weapon->HasAmmoForShot())) return true;
        if (!weapon->HasClipAmmoForShot()) weapon->Reload();
        if (weapon->ConsumeShot()) return true;
    }
    return false;
}

/// It must have left his hand some time ago. False when it can't have.
bool GuessThrow(const CCharacter& bot, int weaponId) {
    const auto isRecent = [&](const Entry& entry) {
        return entry.launcher == bot.m_hObject && entry.weaponId == weaponId && entry.Age() < kBotFuse + kBotPause;
    };
    auto& launches = LaunchesOf(bot.tCharacterIndex);
    if (std::ranges::any_of(launches, isRecent) || !UseGrenade(bot, weaponId, true)) return false;
    NoteLaunch(bot, {.weaponId = weaponId, .start = PlaceOf(bot)});
    launches.back().time -= kBotFuse;
    return true;
}

}  // namespace

int GetSide(const CCharacter& character) {
    if (IsTransformationGameType(GetGameType())) return character.m_bNano;
    if (IsGhostMatchVariant12()) return character.m_bFuryGhost;
    return GetTeamRecordOfCharacter(&character);
}

bool OnlyExplodes(const WeaponBute& weapon) {
    return IsOneOf(weapon.WeaponClass, kWeaponClassGrenade, kWeaponClassBomb) ||
           weapon.WeaponId == g_nSpecialRpgKnifeWeapon;
}

bool AlsoExplodes(const WeaponBute& weapon) {
    constexpr std::uint32_t kExploding = WeaponFlag::BoomShell | WeaponFlag::ChargeShot;
    if (OnlyExplodes(weapon)) return false;
    return weapon.WeaponClass == kClassLauncher || Burns(weapon) || weapon.StiffEffectDuration > 0 ||
           weapon.SpecialWeaponType != 0 || weapon.SubType == kShellType ||
           (weapon.WeaponClass != kWeaponClassKnife && (weapon.GunAttributes[kRightClickFlags] & kExploding));
}

std::uint32_t NoteLaunch(const CCharacter& launcher, const Launch& launch) {
    const std::uint32_t now = g_pServer->Milliseconds();
    if (!IsSlot(launcher.tCharacterIndex)) return now;
    const WeaponBute* const weapon = GetWeaponBute(launch.weaponId);
    auto& launches = LaunchesOf(launcher.tCharacterIndex);
    if (launches.full()) {  // a fast gun takes no grenade's place
        const auto countSame = [&](const Entry& entry) {
            return std::ranges::count(launches, entry.weaponId, &Entry::weaponId);
        };
        launches.erase(std::ranges::max_element(launches, {}, countSame));
    }
    launches.push_back({.weaponId = launch.weaponId,
                        .launcher = launcher.m_hObject,
                        .side = GetSide(launcher),
                        .time = now,
                        .start = launch.start,
                        .speed = GetTopSpeed(weapon),
                        .damage = launch.damage.value_or(GetWeaponDamageForRoom(weapon)),
                        .repeats = launch.repeats || (weapon && Burns(*weapon))});
    return now;
}

std::optional<LaunchHit> TakeLaunchHit(const CCharacter& reporter, int slot, int weaponId, HOBJECT victim) {
    if (!IsSlot(slot)) return {};
    const CCharacter* const present = GetCharacterInSlot(slot);
    const Entry* cause = TakeCause(LaunchesOf(slot), reporter, weaponId, victim);
    if (!cause && present && IsDrivenByClient(*present)) {
        // Only who drives him can cost him a grenade. The others may still say that it has hurt themselves.
        if (victim == reporter.m_hObject) {
            if (!UseGrenade(*present, weaponId, false)) return {};
            return LaunchHit{present->m_hObject, GetSide(*present), GetWeaponDamageForRoom(GetWeaponBute(weaponId))};
        }
        if (reporter.tCharacterIndex == g_pSShell->m_nAIController && GuessThrow(*present, weaponId))
            cause = TakeCause(LaunchesOf(slot), reporter, weaponId, victim);
    }
    if (!cause) return {};
    const bool isPresent = present && present->m_hObject == cause->launcher;
    const int part = cause->GetPart(weaponId);
    const float ofPart = part != cause->weaponId ? GetWeaponDamageForRoom(GetWeaponBute(part)) : 0;
    return LaunchHit{isPresent ? cause->launcher : HOBJECT{}, cause->side, std::max(cause->damage, ofPart)};
}

const WeaponBute* TakeThrownHit(const CCharacter& thrower, int weaponId, std::uint32_t time, HOBJECT victim) {
    LTVector place;
    if (!IsSlot(thrower.tCharacterIndex) || !g_pServer->GetPosition(victim, place)) return nullptr;
    const auto isIt = [&](const Entry& entry) {
        return entry.launcher == thrower.m_hObject && entry.time == time && entry.Age() <= kLongestThrow &&
               entry.victims.empty() && entry.IsOf(weaponId) && entry.CanReach(place, kMargin);
    };
    auto& launches = LaunchesOf(thrower.tCharacterIndex);
    const auto entry = std::ranges::find_if(launches, isIt);
    if (entry == launches.end()) return nullptr;
    const int part = entry->GetPart(weaponId);
    return entry->Hurt(victim, part) ? GetWeaponBute(part) : nullptr;
}

bool TakeLanding(const CCharacter& launcher, std::initializer_list<int> weaponIds, const LTVector& place) {
    if (!IsSlot(launcher.tCharacterIndex)) return false;
    for (Entry& entry : LaunchesOf(launcher.tCharacterIndex)) {
        if (entry.hasLanded || entry.launcher != launcher.m_hObject || !entry.CanReach(place, kMargin)) continue;
        if (!std::ranges::any_of(weaponIds, [&](int weaponId) { return entry.IsOf(weaponId); })) continue;
        return entry.hasLanded = true;
    }
    return false;
}

bool TakeLanding(const CCharacter& launcher, int weaponId, const LTVector& place) {
    return TakeLanding(launcher, {weaponId}, place);
}

const WeaponBute* TakeGrenadeLanding(const CCharacter& thrower, int kind, const LTVector& place) {
    if (!IsSlot(thrower.tCharacterIndex)) return nullptr;
    Entry* taken = nullptr;
    for (Entry& entry : LaunchesOf(thrower.tCharacterIndex)) {
        const WeaponBute* const weapon = GetWeaponBute(entry.weaponId);
        if (!weapon || !IsThrowable(*weapon) || entry.hasLanded || entry.launcher != thrower.m_hObject ||
            !entry.CanReach(place, kMargin))
            continue;
        const bool isOfKind = weapon->SubType == kind;
        if (!taken || isOfKind) taken = &entry;
        if (isOfKind) break;
    }
    if (!taken) return nullptr;
    taken->hasLanded = true;
    return GetWeaponBute(taken->weaponId);
}

std::optional<std::uint32_t> GetLaunchAge(const CCharacter& launcher, int weaponId) {
    std::optional<std::uint32_t> age;
    if (!IsSlot(launcher.tCharacterIndex)) return age;
    for (const Entry& entry : LaunchesOf(launcher.tCharacterIndex))
        if (entry.launcher == launcher.m_hObject && entry.IsOf(weaponId)) age = entry.Age();
    return age;
}

float GetLaunchedDamage(const CCharacter& launcher, int weaponId) {
    float most = 0;
    if (!IsSlot(launcher.tCharacterIndex)) return most;
    for (const Entry& entry : LaunchesOf(launcher.tCharacterIndex))
        if (entry.launcher == launcher.m_hObject && entry.IsOf(weaponId)) most = std::max(most, entry.damage);
    return most;
}

int CountLaunches(const CCharacter& launcher) {
    return IsSlot(launcher.tCharacterIndex) ? static_cast<int>(LaunchesOf(launcher.tCharacterIndex).size()) : 0;
}

void ClearLaunches() {
    for (auto& launches : g_Launches) launches.clear();
    for (auto& grenades : g_LostGrenades) grenades.clear();
}

void RememberGrenades(const CCharacter& bot, const CWeapon& weapon, int rounds) {
    if (!IsSlot(bot.tCharacterIndex) || !IsDrivenByClient(bot) || !IsGrenade(weapon)) return;
    if (const int count = rounds / std::max(weapon.GetAmmoPerShot(), 1); count > 0)
        g_LostGrenades[bot.tCharacterIndex].push_back(
            {bot.m_hObject, weapon.m_nWeaponId, count, g_pServer->Milliseconds()});
}

void RememberGrenades(const CCharacter& bot) {
    for (int slot = 0; slot < kWeaponSlots; ++slot)
        if (const CWeapon* const weapon = GetWeapon(bot.GetWeaponSlotItem(slot)))
            RememberGrenades(bot, *weapon, weapon->m_nClip + weapon->m_nReserve);
}
