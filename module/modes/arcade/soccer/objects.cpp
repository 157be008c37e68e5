/*
 * Gives a soccer level its goals and its ball. A goal zone keeps the box it read from the level,
 * looks ten times a second whether a carrier of the other team overlaps it, and hands such a goal
 * to the rule. The rule itself calls Touches for a ball that was shot. The ball looks up its
 * kick-off place when it is created, and PutBack and the creation message both use that place.
 */
#include "modes/arcade/soccer/objects.h"

#include "character/character.h"
#include "cheat/checks.h"
#include "modes/arcade/soccer.h"
#include "modes/arcade/soccer/rule.h"
#include "protocol/match_notices.h"
#include "rules/player_records.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "world/start_point.h"

namespace {

constexpr float kLookInterval = 0.1f;                // seconds
constexpr std::uint32_t kLeastRenewInterval = 1000;  // ms: all clients hear of it when one of them asks

constexpr PropertyDef kGoalProperties[] = {
    LongInt("Team"),  // defends it
    Vector("Dims", {}, kPropertyBox),
};
constexpr PropertyDef kPointProperties[] = {LongInt("Team")};

/// Where a player starts or comes back. The rule finds it by its name.
class CSoccerRespawnPoint : public LevelObject {};
REGISTER_CLASS(CSoccerRespawnPoint, kPointProperties);

}  // namespace

REGISTER_CLASS(CSoccerGoalZone, kGoalProperties);
REGISTER_CLASS(CSoccerBall);

void CSoccerGoalZone::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.flags |= 0x1200000;
    info.flags2 |= 0x80;
    info.objectType = ObjectType::Plain;
    // Just objects from the level have these properties to read.
    if (!isFromLevel) return;
    LTVector halfExtents;
    info.Read("Dims", halfExtents);
    info.Read("Team", m_nTeam);
    m_Box = BoxAround(info.position, halfExtents);
}

void CSoccerGoalZone::OnAllObjectsCreated() { g_pServer->SetNextUpdate(m_hObject, kLookInterval); }

void CSoccerGoalZone::OnUpdate() {
    // An update is asked for one at a time, so this must come before the returns below, or the
    // zone would stop looking.
    g_pServer->SetNextUpdate(m_hObject, kLookInterval);
    GameRule_SoccerMode* const rule = GetSoccerModeRule();
    CCharacter* const carrier = rule ? FindSoccerBallCarrier() : nullptr;
    if (!carrier || GetTeamRecordOfCharacter(carrier) == m_nTeam) return;
    if (Touches(carrier->m_hObject, carrier->GetPosition())) rule->RecordGoal(carrier->tCharacterIndex);
}

// The size is the object's own, the place is the caller's, so a reported position can be tested
// without moving anything. False if the object has no size to give.
bool CSoccerGoalZone::Touches(HOBJECT object, const LTVector& position) const {
    LTVector halfExtents;
    return g_pPhysics->GetDims(object, halfExtents) && BoxesOverlap(m_Box, BoxAround(position, halfExtents));
}

void CSoccerBall::OnAllObjectsCreated() {
    if (const auto place = FindObjectPlace("Ball")) {
        m_vKickOff = place->m_vPosition;
        m_rKickOff = place->m_rRotation;
    } else {
        TellOfMissingObject("Ball");
    }
    MoveToKickOff();
    // Dated back by the whole interval, so that the first renewal right below isn't held off.
    m_nRenewed = g_pServer->Milliseconds() - kLeastRenewInterval;
    RenewCreationMessage();
}

void CSoccerBall::MoveToKickOff() {
    g_pServer->SetPosition(m_hObject, m_vKickOff);
    g_pServer->SetRotation(m_hObject, m_rKickOff);
}

void CSoccerBall::PutBack() {
    MoveToKickOff();
    SendToClient(Pack(MSG_SC_SOCCER_RESET_BALL,
                      GAMEPROTO_SC_SOCCER_RESET_BALL{
                          .m_hBall = m_hObject, .m_vPosition = m_vKickOff, .m_rRotation = m_rKickOff}),
                 {});
    HackSoccer::ClearThrowPosition();
}

// The message names the kick-off place even if the ball is elsewhere; the rule's TellOfBall tells
// a new client where it is now.
void CSoccerBall::RenewCreationMessage() {
    const std::uint32_t now = g_pServer->Milliseconds();
    // A request within a second of the last one is dropped, not put off.
    if (now - m_nRenewed < kLeastRenewInterval) return;
    m_nRenewed = now;
    SetCreationMessage(
        Pack(MSG_SC_CREATE_SOCCERBALL,
             GAMEPROTO_SC_CREATE_SOCCERBALL{
                 .m_hBall = m_hObject, .m_vPosition = m_vKickOff, .m_rRotation = m_rKickOff, .m_nValue = 1}));
}
