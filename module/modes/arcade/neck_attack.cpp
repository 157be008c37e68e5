// On some maps players can come up to an enemy and break his neck.

#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "protocol/message_class.h"
#include "rules/game_rule.h"
#include "rules/player_records.h"
#include "rules/rule_object.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <array>
#include <numbers>
#include <optional>

namespace {

constexpr std::uint16_t kNeckAttackWeapon = 1147;
constexpr DeathBlow kBrokenNeck{
    .m_nHitNode = 8, .m_nDamage = 1000, .m_nAttackKind = kBrokenNeckAttack, .m_nDamageType = kDamageBrokenNeck};
constexpr int kReportedNode = 2;

constexpr float kReach = 600;
constexpr float kBesideAngle = 55;   // degrees between where the attacker looks and his victim
constexpr float kFacingAngle = 140;  // between where the two look
constexpr float kHeightAboveGround = 140;
constexpr float kVictimDistance = 60;
constexpr float kProtectionTime = 1;         // seconds
constexpr std::uint32_t kAttackTime = 1000;  // ms from one to the next

float GetDegreesBetween(const LTVector& a, const LTVector& b) {
    // AngleBetween answers in radians; a quarter turn, pi / 2, becomes 90.
    return AngleBetween(a, b) * (180 / std::numbers::pi_v<float>);
}

/// Who looks away from his victim, or into his face, needs not be near.
bool CheckNeckAttack(CCharacter* attacker, CCharacter& victim) {
    // Who is protected, dead or on the same side ends the check early, before anything is counted
    // in HackKnife.
    if (!attacker || victim.m_bSuperMode || !victim.m_bAlive) return false;
    if (GetTeamRecordOfCharacter(attacker) == GetTeamRecordOfCharacter(&victim) || !attacker->m_bAlive) return false;

    const LTVector way = victim.GetPosition() - attacker->GetPosition();
    const LTVector look = GetRotationForward(attacker->m_rRotation);
    if (GetDegreesBetween(look, Normalized(way)) >= kBesideAngle) return true;
    if (GetDegreesBetween(look, GetRotationForward(victim.m_rRotation)) >= kFacingAngle) return true;
    // Squares are compared, which saves a root: up to 600 * 600 = 360000 is near enough.
    if (VectorLengthSqr(way) <= kReach * kReach) return true;
    if (auto* const player = dynamic_cast<CPlayerObj*>(attacker)) HackKnife::CountTwistNeck(player);
    return false;
}

/// At the character's height.
LTVector GetPointInFrontOf(CCharacter& character) {
    LTVector forward = GetRotationForward(character.m_rRotation);
    // Flattened before it is normalized, so the distance stays 60: looking 60 degrees up leaves a
    // flat part of 0.5, which would otherwise place the victim at 30.
    forward.y = 0;
    return character.GetPosition() + Normalized(forward) * kVictimDistance;
}

void MoveTo(CCharacter& character, const LTVector& position) {
    // The server's object is moved first, then the same place is sent on with an empty velocity.
    g_pServer->SetPosition(character.m_hObject, position);
    character.SendVelocity(position, {}, true, true, true);
}

void BreakNeck(CCharacter& attacker, CCharacter& victim) {
    // Recorded before OnDeath, while health and deaths are still those of the living victim: with
    // 70 health left the record says 70, not the 1000 of the blow.
    if (auto* const player = dynamic_cast<CPlayerObj*>(&attacker))
        player->RecordHit({.m_Name = victim.GetName(),
                           .m_nDamage = victim.m_nHealth,
                           .m_bKilled = true,
                           .m_nWeaponId = kNeckAttackWeapon,
                           .m_nHitNode = kReportedNode,
                           .m_nVictimDeaths = static_cast<std::uint32_t>(victim.m_tScore[kScoreDeaths]),
                           .m_pVictim = &victim});
    // The handles are copied now, because after OnDeath the two references may no longer be valid.
    const HOBJECT attackerObject = attacker.m_hObject, victimObject = victim.m_hObject;
    // A copy, since the weapon's record is looked up at run time and the constant can't hold it.
    DeathBlow blow = kBrokenNeck;
    blow.m_pWeapon = GetWeaponBute(kNeckAttackWeapon);
    victim.OnDeath(&attacker, blow);

    // The death can have ended the match.
    if (!g_pServer->ObjectOf(attackerObject) || !g_pServer->ObjectOf(victimObject)) return;
    victim.SendAIScore();
    // The attacker goes first: GetPointInFrontOf reads his new position, and the victim would
    // otherwise land in front of the old one.
    MoveTo(attacker, FindGroundBelow(attacker.GetPosition()) + LTVector{0, kHeightAboveGround, 0});
    MoveTo(victim, GetPointInFrontOf(attacker));
    attacker.StartSuperModeFor(kProtectionTime);
    MessageWriter notice = Pack(MSG_SC_TWISTNECK);
    notice.WriteObject(attackerObject);
    notice.WriteObject(victimObject);
    SendToClient(notice, {});
}

struct NeckAttackMatch {
    std::array<std::optional<std::uint32_t>, kMaxPlayers> m_LastAttack;  ///< clock, ms, by the attacker's slot
};

}  // namespace

class CGameRuleTwistNeck : public RuleOfMatch<GameRule, NeckAttackMatch> {
public:
    void OnClientMessage(HCLIENT client, MessageReader message) override {
        if (message.ReadBits(16) == MSG_CS_TWISTNECK_ACT) OnNeckAttack(client, message.ReadObject());
    }

private:
    void OnNeckAttack(HCLIENT client, HOBJECT target) {
        CCharacter* const victim = g_pCharacterMgr->GetCharacterByHandle(target);
        // A target that is no character gets no answer; the refusals below tell the client.
        if (!victim) return;
        CCharacter* const attacker = g_pCharacterMgr->GetCharacterByClient(client);
        // The order matters: IsTired needs an attacker, and whoever is tired doesn't reach the
        // distance count of CheckNeckAttack.
        if (!attacker || IsTired(*attacker) || !CheckNeckAttack(attacker, *victim))
            return SendToClient(Pack(MSG_SC_TWISTNECK_FAIL), client);
        // Noted before BreakNeck, after which the attacker may be gone. Refused attempts don't
        // start the wait.
        m_LastAttack[attacker->tCharacterIndex] = g_pServer->Milliseconds();
        BreakNeck(*attacker, *victim);
    }

    bool IsTired(const CCharacter& attacker) const {
        const std::optional<std::uint32_t> last = m_LastAttack[attacker.tCharacterIndex];
        // An attack at 5000 blocks the next up to 5999; one at 6000 is allowed. No entry means no
        // attack yet.
        return last && g_pServer->Milliseconds() - *last < kAttackTime;
    }
};

template <>
GameRule& RuleObject<CGameRuleTwistNeck>() {
    static CGameRuleTwistNeck rule;
    return rule;
}
