/*
 * Turns a client's report of an exploding grenade into damage or blindness. HandleGrenadeBoom
 * checks who reports and for whom, asks TakeGrenadeLanding for the weapon, and then goes through
 * the characters within the radius that no wall covers. Flash grenades lead to Blind, the other
 * accepted kinds to Hurt. The handled keys are kept between calls, so a grenade reported by
 * several clients takes effect once.
 */
#include "bots/grenade_reports.h"

#include "ai/server_object_base.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "player/attack.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/read_request.h"
#include "protocol/throwing.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/level_rays.h"

#include <algorithm>

namespace BotMode {

namespace {

constexpr std::uint32_t kFlash = 1;
constexpr std::uint32_t kBlast = 4;
constexpr std::uint32_t kFlashTime = 10000;  // ms, at full strength

struct Blast {
    HOBJECT m_hThrower;
    const WeaponBute& m_Weapon;
    LTVector m_vPoint;
    float m_fRadius = 0;
};

/// Only a wall that stands between them from both sides protects.
bool IsCovered(const LTVector& point, const LTVector& place) {
    return IsLevelBetween(point, place) && IsLevelBetween(place, point);
}

void Hurt(const Blast& blast, HOBJECT object, float distance) {
    const auto value = [&](WeaponValue which) { return GetWeaponDamageValue(&blast.m_Weapon, GetGameType(), which); };
    // The factor is the percentage lost per unit of distance. With damage 100 and factor 0.2, a
    // victim 200 away loses 40 percent and takes 60; from 500 on nothing is left.
    const float lost = distance * 0.01f * value(WeaponValue::DistanceFactor);
    const float damage = value(WeaponValue::Damage) * std::max(1 - lost, 0.0f);
    const HitVictim victim(object);
    if (!(damage > 0) || !victim) return;
    const DamageStruct hit{.m_fDamageAmount = damage,
                           .m_tWeaponType = static_cast<std::uint16_t>(blast.m_Weapon.WeaponId),
                           .m_eDamageType = kDamageExplosion};
    hit.Send(blast.m_hThrower, object);
    if (auto* const thrower = dynamic_cast<CPlayerObj*>(FindCharacterById(blast.m_hThrower)))
        victim.Book(*thrower, hit);
}

/// Whoever looks at it is blind for longer.
void Blind(const Blast& blast, HOBJECT object, const LTVector& place, float distance) {
    auto* const bot = dynamic_cast<AIServerObjectBase*>(FindCharacterById(object));
    // Only living computer players are blinded here. The radius must be positive because it
    // divides below.
    if (!bot || !bot->IsComputerPlayer() || !bot->IsAlive() || !(blast.m_fRadius > 0)) return;
    LTRotation rotation;
    g_pServer->GetRotation(object, rotation);
    // The cosine between the bot's view and the direction away from the flash: -1 if it looks
    // straight at it, 1 if it has turned its back. At distance zero there is no direction, and 0
    // stands in.
    const float away = distance > 0 ? DotProduct3(GetRotationForward(rotation), place - blast.m_vPoint) / distance : 0;
    // Gives 1.75 when facing it, 0.75 sideways and 0.5 turned away. Halfway out in the radius that
    // makes 87.5, 37.5 and 25 percent.
    const float strength = away < 0 ? 0.75f - away : 0.75f - 0.25f * away;
    const float percent = (blast.m_fRadius - distance) * 100 / blast.m_fRadius * strength;
    bot->SetFlashBlind(std::clamp(percent, 0.0f, 100.0f), kFlashTime);
}

}  // namespace

void RuleProcessor_BotMode_Grenade::HandleGrenadeBoom(HCLIENT client, MessageReader message) {
    const auto report = ReadRequest<GAMEPROTO_CS_GRENADEBOOM_INFO>(message);
    const CCharacter* const thrower = report ? GetCharacterInSlot(report->m_nThrower) : nullptr;
    // A thrower with a client must report for himself. For one without, anybody who plays in the
    // match may.
    if (!thrower || (GetClientOf(thrower) && GetClientOf(thrower) != client)) return;
    const CCharacter* const reporter = g_pCharacterMgr->GetCharacterByClient(client);
    if (!reporter || !PlaysInMatch(*reporter)) return;  // somebody who does reports it, too
    const std::pair key{report->m_nKey, thrower->m_hObject};
    if (m_Handled.contains(key) || !IsOneOf(report->m_nKind, 0u, kFlash, kBlast)) return;
    const WeaponBute* const weapon = TakeGrenadeLanding(*thrower, static_cast<int>(report->m_nKind), report->m_vPoint);
    if (!weapon) return;
    // Marked only after a landing was found, so a report that came to nothing doesn't block a
    // later one with the same key.
    m_Handled.insert(key);

    const Blast blast{thrower->m_hObject, *weapon, report->m_vPoint,
                      std::clamp(report->m_fRadius, 0.0f, weapon->Range)};
    for (const HOBJECT object :
         g_pServer->ObjectsInSphere(blast.m_vPoint, blast.m_fRadius, kFindMonsters | kFindPlayers | kFindBots)) {
        LTVector place;
        if (!g_pServer->GetPosition(object, place) || IsCovered(blast.m_vPoint, place)) continue;
        const float distance = VectorDistance(place, blast.m_vPoint);
        if (report->m_nKind == kFlash)
            Blind(blast, object, place, distance);
        else
            Hurt(blast, object, distance);
    }
}

}  // namespace BotMode
