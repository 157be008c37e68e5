/*
 * Answers what several checks ask about a player: whether his state and the round let him be
 * judged, how large his body is and how fast he may be. Nothing is stored here; each answer is
 * worked out at the time of the call from the player, the room and the data tables. For speed the
 * caller hands in a ratio, which AdjustSpeedToMode passes through mode, items and abilities and at
 * last through the factors in m_Talk. A missing round manager, record or client leads to false,
 * null, an unchanged value or no message, so callers must expect these.
 */
#include "cheat/check_tools.h"

#include "character/character_mgr.h"
#include "character/lookups.h"
#include "data/basic_player_info.h"
#include "data/character_type.h"
#include "data/item_abilities.h"
#include "data/match_item_bute.h"
#include "data/vazu6_rule.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "modes/arcade/big_head.h"
#include "modes/nano/vazu6/vazu6.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "player/client_talk.h"
#include "player/player_obj.h"
#include "protocol/cheat.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"

namespace {

constexpr std::uint32_t kMatchItemSpeed = 5;

/// A part of the usual speed.
float GetItemSpeedBonus(const CPlayerObj& player) {
    if (std::ranges::find(player.m_vecTimeItems, kMatchItemSpeed, &TimeItemEntry::m_nItem) ==
        player.m_vecTimeItems.end())
        return 0;
    const MatchItemBute* const item = GetMatchItemBute(kMatchItemSpeed);
    // The record holds a factor, and only the part above 1 is the bonus: 1.25 gives 0.25. Anything
    // below 1 gives 0, so the item can't slow him down.
    return item ? std::max(item->ItemValue - 1, 0.0f) : 0;
}

/// Of the course that he rides, and of the claw in his hand.
float GetToldSpeed(const CPlayerObj& player, std::uint16_t weaponId) {
    // The claw's factor counts only if the weapon handed in really is an electric claw by its
    // record. Both factors are at least 1, so the product never lowers the speed.
    const WeaponBute* const weapon = player.m_Talk.clawSpeed > 1 ? GetWeaponBute(weaponId) : nullptr;
    return std::max(player.m_Talk.courseSpeed, 1.0f) *
           (weapon && weapon->SpecialWeaponType == kSpecialElectricClaw ? player.m_Talk.clawSpeed : 1);
}

}  // namespace

void PrintPoint(std::string_view format, const LTVector& point) {
    PrintLog(PrintLevel::Information, format, point.x, point.y, point.z);
}

void SendHackParameter(const CPlayerObj& player, HackParameterType type, std::initializer_list<float> values) {
    if (!player.m_hClient) return;
    GAMEPROTO_SC_HACK_PARAMETER parameter;
    parameter.m_nType = type;
    parameter.m_fValues.assign(values.begin(), values.end());
    SendToClient(Pack(MSG_SC_HACK_PARAMETER, parameter), player.m_hClient);
}

CPlayerObj* GetPlayerInSlot(int slot) {
    return g_pCharacterMgr ? dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(slot)) : nullptr;
}

const BasicPlayerInfoBute* GetBody(const CharacterTypeBute* type) {
    return type ? GetBasicPlayerInfoBute(type->ClientBasicPlayerInfoButeType) : nullptr;
}

bool IsRoundRunning() { return g_pRoundMgr && g_pRoundMgr->GetRoundInProgressFlag() && !g_pRoundMgr->m_bGameEnded; }

bool IsFighting(const CPlayerObj& player) { return IsRoundRunning() && !player.m_bHackReported && player.m_bAlive; }

// Unlike IsFighting, this asks neither about the round nor about earlier reports.
bool IsInPlay(const CPlayerObj& player) { return player.m_bAlive && !player.m_Talk.isWatching; }

bool TakesPart(const CPlayerObj& player) {
    const RespawnInfo* const info = g_pRoundMgr ? g_pRoundMgr->GetRespawnInfo(player.tCharacterIndex) : nullptr;
    return info && !info->m_bObserver && player.m_bAlive;
}

bool IsBoosting(CPlayerObj& player) {
    return MayStillBoost(player, player.m_Boost.m_bActive || player.QueryRuleForPlayer());
}

// The order of the steps matters, because some add to the ratio and others multiply what has been
// gathered so far. From 1, an item bonus of 0.25 makes 1.25, and an ability with value_1 of 20
// then makes 1.5; the other way round it would be 1.45.
float AdjustSpeedToMode(CPlayerObj& player, float ratio, std::uint16_t weaponId) {
    const int gameType = GetGameType();
    if (IsGhostGameType(gameType) && player.m_bFuryGhost) {
        // Without a body the ratio stays as it was.
        if (const auto* const body = GetBody(GetCharacterTypeOfUser(GetUserInfoSlot(player.tCharacterIndex))))
            ratio *= body->MovementSpeed;
    }
    if (IsWaveGameType(gameType)) ratio += TechCardHook_GetMoveSpeedRate(&player);
    if (gameType == kGameTypeSheep && weaponId == kSheepWeapon) {
        // The penalty is subtracted, not multiplied, and before the item bonus, so later factors
        // scale it as well.
        if (const WeaponBute* const weapon = GetWeaponBute(weaponId)) ratio -= weapon->MoveSpeedPenalty;
    }
    ratio += GetItemSpeedBonus(player);
    if (IsAIGameType(gameType)) {
        if (const HostRow ability = GetCharacterAbility(player, kAbilitySpeed))
            ratio += ratio * ability.Real("value_1") * 0.01f;
    }
    if (IsTeamInShowTime(&player)) ratio *= GetShowTimeSpeedFactor();
    return ratio * GetToldSpeed(player, weaponId);
}

float GetDashSpeedLimit(const CPlayerObj& player) {
    return GetGameType() == kGameTypeVazu6 && IsDashing(&player) ? GetVazu6Rule().Real("speed_limit") : 0;
}

LTVector GetDims(const CPlayerObj& player) {
    LTVector dims;
    g_pPhysics->GetDims(player.m_hObject, dims);
    return dims;
}
