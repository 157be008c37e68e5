// A player dies: what his client is told, and what ends with the life of a connected player.

#include "character/damage_types.h"
#include "cheat/checks.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "modes/arcade/soccer.h"
#include "modes/wave/replication.h"
#include "player/client_talk.h"
#include "player/life_notices.h"
#include "player/slot_weapon.h"
#include "player/swap_steps.h"
#include "protocol/damage.h"
#include "rules/game_rule.h"
#include "rules/round_mgr.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/mounted_object.h"
#include "world/rappel_area.h"

#include <string>
#include <utility>

namespace {

constexpr float kCorpseSize = 0.1f;  // half extents, so that nobody stumbles over it
constexpr int kLooseBall = 1;

/// False in a Wave match that doesn't know the player.
bool TellDeath(CPlayerObj& player, const CCharacter* killer, bool isScannable) {
    GAMEPROTO_SC_YOUDEAD notice{.m_hKiller = killer ? killer->m_hObject : HOBJECT{}, .m_bWeaponScannable = isScannable};
    if (IsAIGameType(GetGameType())) {
        if (player.m_nBaseLife <= 0) notice.m_nRoomTime = static_cast<std::uint16_t>(player.GetRoomTimeValue());
        player.ReleaseItemGridWeapons();
    } else if (IsWaveGameType(GetGameType())) {
        const PlayerReplicationInfo* const info = FindPlayerReplicationInfo(player.m_hObject);
        if (!info) return false;
        if (GameRule* const rule = GetGameRule())
            notice.m_fRespawnTime = rule->GetRespawnTime(info->m_Level, player.tCharacterIndex);
    }
    g_pServer->SendToClient(Pack(MSG_SC_YOUDEAD, notice), player.m_hClient, Delivery::Guaranteed);
    SendHitStatistics(player);
    return true;
}

void LoseBall(CPlayerObj& player) {
    const bool hadBall = player.m_bHoldsSoccerBall;
    player.DropSoccerBall(true, {});
    if (hadBall) SetSoccerBallState(kLooseBall);
}

void CountBagDeath(CPlayerObj& player) {
    if (!IsOneOf(GetGameType(), kGameTypeSuperSoldierTD, kGameTypeSuperSoldierTM)) return;
    if (player.m_nBag >= 0 && player.m_nBag < kBagCount) ++player.m_anBagDeaths[player.m_nBag];
}

/// The weapon of his character type stays his own until he leaves.
void PutCharacterWeaponAway(CPlayerObj& player) {
    player.m_bShowBagWeapon = true;
    player.m_bSlot1Selected = false;
    player.m_nBagWeapon = kNoWeapon;
    ReleaseWeaponWithLinked(player.m_nCharacterWeapon);
    if (CWeapon* const own = GetWeapon(player.m_nVVIPWeapon)) own->PutAway();
}

/// Where a player comes back who has fallen out of the level.
std::string GetStartPointName(int slot) {
    return "GameStartPoint" + std::to_string(slot < kMaxPlayers / 2 ? 16 + 2 * slot : 2 * slot + 1);
}

}  // namespace

void CPlayerObj::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    if (!m_bAlive) return;
    LetRopeGo(*this);
    if (m_bImmortal) {  // a rule lets him fight on for a while
        m_hDeferredKiller = killer ? killer->m_hObject : HOBJECT{};
        m_tDeferredDeath = blow;
        return;
    }
    const bool isScannable = OfferKillerWeaponForScan(killer, blow.m_pWeapon);
    m_vDeathPlace = GetPosition();
    m_nDeathClock = g_pServer->Milliseconds();
    CCharacter::OnDeath(killer, blow);
    if (m_bAlive) return;  // a rule may restart the round in place, with everybody alive

    HackFullbag::Reset(this);
    HackMoveSpeed::Reset(this);
    if (m_hClient && !TellDeath(*this, killer, isScannable)) return;
    g_pPhysics->SetDims(m_hObject, {kCorpseSize, kCorpseSize, kCorpseSize});
    EndRappel(m_nRappelId);
    m_bFirstRandomWeapon = true;
    m_PickedWeaponIds.clear();
    if (IsAIGameType(GetGameType())) SendInitTackle(m_Tackle.m_nCost);
    if (g_pSpecialWeaponMgr) g_pSpecialWeaponMgr->ReleaseOwnedBy(tCharacterIndex, this);
    ReturnOwnWeapons(*this);
    LoseBall(*this);
    CountBagDeath(*this);
    HackFullbag::SetFireSkip(this, true);
    PutCharacterWeaponAway(*this);
}

void CPlayerObj::OnPlayerNoDie(CCharacter* killer, const DeathBlow& blow) {
    LetRopeGo(*this);
    CCharacter::OnPlayerNoDie(killer, blow);
    RestoreFullHealth();
    StartSuperMode(tCharacterIndex);
    if (blow.m_nDamageType != kDamageFall || !g_pRoundMgr) return;
    if (g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(tCharacterIndex) == kNoTeam) return;
    LTVector position;
    if (g_pServer->GetPosition(FindFirstObject(GetStartPointName(tCharacterIndex)), position)) SendPlayerWarp(position);
}

void CPlayerObj::RestoreFullHealth() {
    SetHealth(m_nMaxHealth);
    ShowHealing(*this);
    SendAIScore();
}

/// He takes neither a rope nor a mounted weapon along.
bool CPlayerObj::SendPlayerWarp(const LTVector& position) {
    LetRopeGo(*this);
    if (CMountedObjectMgr::GetInstance().FindByUser(tCharacterIndex)) OnReleaseMountedWeapon();
    MessageWriter message = Pack(MSG_SC_PLAYER_WARP);
    for (const float coordinate : {position.x, position.y, position.z}) message.WriteFloat(coordinate);
    g_pServer->SendToClient(message, m_hClient, Delivery::Guaranteed);
    g_pServer->SetPosition(m_hObject, position);
    ExpectArrival(*this, position);
    return true;
}
