/*
 * Ties damage, respawns and the health that watchers see to the CaptainState of a character.
 * Respawn merely heals and leaves people watching, while OnCaptainRespawn and RespawnAsFighter put
 * somebody into a fight and set his m_nDamageGiven back to 0. Hits pass CanBeHurtBy before the
 * base class sees them, and the damage dealt adds up until the next fight. The functions at the
 * end find the members by a cast, so their callers needn't know whether a slot holds a person, a
 * computer player or nobody.
 */
#include "modes/team/captain/player.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "modes/team/captain/rule.h"
#include "player/client_talk.h"
#include "player/slot_weapon.h"
#include "protocol/movement.h"
#include "protocol/player_health.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"

REGISTER_CLASS(GamePlayer_CaptainMatch);
REGISTER_CLASS(GameAIObj_CaptainMatch);

namespace {

constexpr int kFullHealth = 100;

}  // namespace

bool CaptainMember::CanBeHurtBy(HOBJECT attacker) const {
    if (!GameRule_CaptainMatch::GetInstance().IsFightRunning()) return false;
    // Null when the attacker is no member of the match. Then the first test below is skipped, and
    // the victim's own state decides.
    const auto* const shooter = dynamic_cast<const CaptainMember*>(g_pCharacterMgr->GetCharacterByHandle(attacker));
    if (shooter && shooter->m_nState != kCaptainFights)
        PrintLog(PrintLevel::Debug, "[Captain] Attacker is not State_Player");
    else if (m_nState != kCaptainFights)
        PrintLog(PrintLevel::Debug, "[Captain] Victim is not State_Player");
    else
        return true;
    return false;
}

void GamePlayer_CaptainMatch::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    CPlayerObj::OnDeath(killer, blow);
    // His own death, or one without a killer, leaves the earlier name in place, so a revenge that
    // is still open stays open.
    if (killer && killer->tCharacterIndex != tCharacterIndex) m_hLastKiller = killer->m_hObject;
    SendHealthToObservers();
    // Whoever dies before his first win after a tag gets no kBattleTagAfterWin later.
    m_bTaggedIn = false;
}

/// The start of a round is for everybody: who fights has his place already.
void GamePlayer_CaptainMatch::Respawn(bool, std::uint32_t, int) {
    // A fighter must not get past this line: he would be healed to full health and sent to watch
    // in the middle of his fight.
    if (!g_pRoundMgr || m_nState == kCaptainFights) return;
    SetHealth(kFullHealth);
    LeaveGunAndRope(*this);  // they are for those who fight
    if (!m_hClient) return;
    SendToClient(Pack(MSG_SC_RESPAWN, GAMEPROTO_SC_RESPAWN{.m_bObserver = true}), m_hClient);
    ExpectObserverAck(*this);
}

void GamePlayer_CaptainMatch::OnCaptainRespawn() {
    PrintLog(PrintLevel::Debug, "[Captain] OnCaptainRespawn() Name:%s ", GetName());
    m_nDamageGiven = 0;

    // Who has won goes on with what he has, as where equipment must be bought.
    std::uint16_t& money = GetRoomInfo()->nStartMoney;
    // The reference points into the room's own settings. The changed amount is meant for the base
    // respawn alone, so the way to the last line must stay free of early returns.
    const std::uint16_t usual = money;
    if (m_bAlive && !m_bFreshRespawn && money == 0) money = 1;
    // Put back after the base respawn, so that a winner's next fight adds to his earlier ones.
    const std::uint32_t kills = m_nLifeKills, damage = m_nLifeDamage;  // they count for the round
    CPlayerObj::Respawn(false, 0, -1);
    m_bFreshRespawn = false;
    m_nLifeKills = kills;
    m_nLifeDamage = damage;
    money = usual;
}

bool GamePlayer_CaptainMatch::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // A refused hit also answers true, and the base class doesn't hear of it.
    if (!CanBeHurtBy(attacker)) return true;
    CPlayerObj::ApplyDamage(attacker, hit);
    // After a deadly hit this is skipped, because OnDeath sends the health itself.
    if (m_bAlive) SendHealthToObservers();
    return true;
}

void GamePlayer_CaptainMatch::AddTotalKillScoreFromGivenDamage(int damage, bool toMonster, bool earnsPoints) {
    CPlayerObj::AddTotalKillScoreFromGivenDamage(damage, toMonster, earnsPoints);
    m_nDamageGiven = CappedSum(m_nDamageGiven, damage);
}

void GamePlayer_CaptainMatch::SendPlayerInfoToObservers() {
    for (const CCharacter* const other : g_pCharacterMgr->GetSlots())
        if (other && !other->IsComputerPlayer()) SendPlayerInfoTo(*other);
    SendSpectatorBasicInfo();
}

/// Those who wait their turn are alive. The dead hear of it from `SendThirdPlayerHpToAll`.
void GamePlayer_CaptainMatch::SendHealthToObservers() const {
    GAMEPROTO_SC_3RDPLAYER_HP notice{.m_nHealth = static_cast<std::int16_t>(m_nHealth)};
    for (const CCharacter* const other : g_pCharacterMgr->GetSlots()) {
        // Picks living characters whose watched player is this one; he himself is left out.
        if (!other || other == this || !other->m_bAlive || other->m_n3rdPlayerIndex != tCharacterIndex) continue;
        if (const HCLIENT client = GetClientOf(other)) SendToClient(Pack(MSG_SC_3RDPLAYER_HP, notice), client);
    }
}

void GameAIObj_CaptainMatch::Respawn(bool, std::uint32_t, int) { SetHealth(kFullHealth); }

void GameAIObj_CaptainMatch::RespawnAsFighter() {
    m_nDamageGiven = 0;
    CAIObj::Respawn(false, 0, -1);
}

bool GameAIObj_CaptainMatch::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    return !CanBeHurtBy(attacker) || CAIObj::ApplyDamage(attacker, hit);
}

void GameAIObj_CaptainMatch::AddTotalKillScoreFromGivenDamage(int damage, bool toMonster, bool earnsPoints) {
    CAIObj::AddTotalKillScoreFromGivenDamage(damage, toMonster, earnsPoints);
    m_nDamageGiven = CappedSum(m_nDamageGiven, damage);
}

// Does nothing for a computer player or an empty slot, as only people carry these values.
void SetCaptainMatchValues(CCharacter* character, const std::array<std::int16_t, 4>& values) {
    if (auto* const player = dynamic_cast<GamePlayer_CaptainMatch*>(character)) player->m_nValues = values;
}

int GetCaptainState(const CCharacter* character) {
    const auto* const member = dynamic_cast<const CaptainMember*>(character);
    return member ? member->m_nState : kCaptainNone;
}

int GetBattlePoints(const CCharacter* character) {
    const auto* const player = dynamic_cast<const GamePlayer_CaptainMatch*>(character);
    return player ? player->m_nBattlePoints : 0;
}
