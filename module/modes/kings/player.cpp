/*
 * Adds what this mode does with the messages, deaths, damage and movement of people and computer
 * players. OnMessage tries kRequests first and leaves the rest to CPlayerObj. Deaths and damage go
 * through the base class first, and then the event points are booked or the new health is told to
 * all clients. Stage questions go to the rule, while g_pRoundMgr may be null and is checked before
 * use.
 */
#include "modes/kings/player.h"

#include "character/damage_types.h"
#include "character/find_character.h"
#include "cheat/checks.h"
#include "modes/kings/rule.h"
#include "player/dispatch.h"
#include "protocol/damage.h"
#include "protocol/movement.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <cmath>

REGISTER_CLASS(GamePlayer_KingsMode);
REGISTER_CLASS(GameAIObj_KingsMode);

namespace {

constexpr float kHighestStep = 200;  // of somebody who has to stay where he is, cm
constexpr float kLaserTrapDamage = 200;
constexpr int kLaserTrapNode = 3;

constexpr ClientRequest kRequests[] = {
    {MSG_CS_USE_MOUNTED_WEAPON_REQ, Answer<&GamePlayer_KingsMode::OnUseMountedWeaponReq>, kOfThisLife | kOfLiving},
    {MSG_SC_KINGS_CREATE_LASERTRAP_ACK, Answer<&GamePlayer_KingsMode::OnLaserTrapCreated>},
    {MSG_SC_KINGS_DAMAGE_LASERTRAP, Answer<&GamePlayer_KingsMode::OnLaserTrapHit>, kCheckSequence},
};
// A new request has to go in at its place in the order, or the build stops here.
static_assert(IsInOrder(kRequests));

void TellHealth(const CCharacter& character) {
    MessageWriter message = Pack(MSG_SC_KINGS_3RDPLAYER_HP);
    message.WriteBits(character.tCharacterIndex, 8);
    message.WriteBits(static_cast<std::uint16_t>(character.m_nHealth), 16);
    SendToClient(message, {});
}

/// The more deaths of a kind in a row, the more one costs: `event` is that of the first one.
void BookDeathRun(int userNumber, int event, std::uint32_t run, std::uint32_t shortest) {
    // Needs g_pRoundMgr and four event numbers in a row. With a shortest run of 2, a run of 1
    // books nothing, 3 books event + 2, and 4 or more book event + 3.
    if (run >= shortest) g_pRoundMgr->m_EPMgr.CalcEventEP(userNumber, event + static_cast<int>(std::min(run, 4u)) - 1);
}

}  // namespace

void GamePlayer_KingsMode::OnMessage(HOBJECT sender, MessageReader message) {
    // The number is read from a copy, so CPlayerObj still gets the message with its number in
    // front.
    MessageReader body = message;
    const auto number = static_cast<std::uint16_t>(body.ReadBits(16));
    if (!HandleRequest(kRequests, *this, number, body)) CPlayerObj::OnMessage(sender, message);
}

void GamePlayer_KingsMode::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    CPlayerObj::OnDeath(killer, blow);
    if (!g_pRoundMgr) return;
    const int userNumber = GetUserNumberOfCharacter(this);
    // One death by headshot already counts, other deaths only from the second in a row, which
    // books kEPKilled + 1.
    BookDeathRun(userNumber, kEPHeadShotKilled, m_nHeadshotDeathRun, 1);
    BookDeathRun(userNumber, kEPKilled, m_nDeathRun, 2);
}

bool GamePlayer_KingsMode::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    const bool isProcessed = CPlayerObj::ApplyDamage(attacker, hit);
    // Told after the base class has dealt with the hit, and also when that returns false.
    TellHealth(*this);
    return isProcessed;
}

const FightSteps& GamePlayer_KingsMode::GetFightSteps() const {
    // Static, because the caller gets a reference that has to outlive the call.
    static constexpr FightSteps kSteps{.m_bThrowsAxes = true};
    return kSteps;
}

/// Before a fight everybody stays where he is, but he may still fall.
bool GamePlayer_KingsMode::TakesMovement(GAMEPROTO_CS_VELANDROT& report) {
    GameRule_KingsMode& rule = GameRule_KingsMode::GetInstance();
    // Whoever may respawn now moves freely, and his report stays unchanged.
    if (rule.CanRespawn(this)) return true;
    const LTVector place = GetPosition();
    // Only the height is compared: from 500 a report of 350 passes, one of 250 is refused. In
    // stages not listed here the report is refused altogether.
    if (!IsOneOf(rule.m_nStage, kKingsOpening, kKingsCommanderPreparation, kKingsCandidatePreparation) ||
        std::abs(report.m_vPosition.y - place.y) > kHighestStep)
        return false;
    // The server's own x and z replace the reported ones, so walking has no effect while a fall
    // goes through.
    report.m_vPosition.x = place.x;
    report.m_vPosition.z = place.z;
    return true;
}

void GamePlayer_KingsMode::OnUseMountedWeaponReq(const GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ& request) {
    if (GameRule_KingsMode::GetInstance().CanCommanderUseMountedWeapon(*this)) OnUseMountedWeapon(request);
}

void GamePlayer_KingsMode::OnLaserTrapHit(const GAMEPROTO_CS_DAMAGE& report) {
    // Reports outside a running, counted round are dropped, as are those after the host was asked
    // to leave.
    if (!g_pRoundMgr || g_pRoundMgr->m_bHostExitReqSent || !g_pRoundMgr->m_bRoundStarted ||
        !g_pRoundMgr->m_bCountedRound)
        return;
    // Only the weapon number comes from the client's report; damage, type and node are fixed here.
    const DamageStruct hit{.m_fDamageAmount = kLaserTrapDamage,
                           .m_tWeaponType = report.m_nWeaponId,
                           .m_eDamageType = kDamageShot,
                           .m_nHitNode = kLaserTrapNode};
    hit.Send({}, m_hObject);
}

void GamePlayer_KingsMode::SendStunNotice(const DamageStruct& hit, HOBJECT attacker) {
    // Only for hits of exactly zero damage on a living person. The notice goes to his client
    // alone, with kNoPlayer if the attacker is no character.
    if (hit.m_fDamageAmount != 0 || !IsPlayingPerson() || !m_bAlive) return;
    const CCharacter* const character = FindCharacterById(attacker);
    SendToClient(
        Pack(MSG_SC_DAMAGE, GAMEPROTO_SC_DAMAGE{.m_nAttacker = character ? character->tCharacterIndex : kNoPlayer,
                                                .m_vSourcePos = hit.m_vSourcePos,
                                                .m_nDamageType = static_cast<std::uint8_t>(hit.m_eDamageType),
                                                .m_nWeaponId = hit.m_tWeaponType}),
        m_hClient);
    HackKnockBack::OnHit(this);
}

// ---- Computer players

std::uint32_t GameAIObj_KingsMode::EngineMessageFn(EngineMessage message, void* data, float value) {
    // The last argument is the mask, so the other flags of that word stay. The base class gets the
    // message in any case.
    if (message == EngineMessage::AllObjectsCreated)
        g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindMonster, kKindMonster);
    return CAIObj::EngineMessageFn(message, data, value);
}

bool GameAIObj_KingsMode::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    const bool isProcessed = CAIObj::ApplyDamage(attacker, hit);
    // Computer players don't share the override above, so their health has to be told here.
    TellHealth(*this);
    return isProcessed;
}
