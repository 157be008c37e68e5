// The sliding tackle and the round kick: what the level and the character give a player at each respawn, and the kick.

#include "ai/level/event_objects.h"
#include "ai/object_manager.h"
#include "character/lookups.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "protocol/combat.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// Loads the values of tackle and round kick from the host tables and tells all clients about them.
// InitSlidingAndRoundKick has ChooseWeapons set the two weapon ids first, because InitTackle and
// InitRoundKick find their ability rows through them. A kick is paid with the points in m_Boost;
// m_fRoundKickGauge is a copy of these, renewed at the set-up and after each successful kick.
// SendRoundKickResult serves both the set-up and the kick itself.
constexpr int kSlidingStage = 7;
constexpr float kRoundKickLength = 10;  // seconds

// A missing table gives an empty row, so the callers have to test only the row.
HostRow FindAbility(int table, int id) {
    const HostTable* const abilities = g_pServer->GetHostTable(table);
    return abilities ? abilities->FindRowById(id) : HostRow{};
}

/// The character's own weapons for both, or the section's for a player without a user.
void ChooseWeapons(CPlayerObj& player, HostRow section) {
    const UserInfo* const user = GetUserInUse(player.tCharacterIndex);
    // Without a user, both moves share the section's one weapon. A user without a character type
    // gets none: the ids stay as InitSlidingAndRoundKick has reset them.
    if (!user) {
        player.m_nRoundKickWeapon = section.Int("weapon");
        player.m_Tackle.m_nWeaponId = static_cast<std::uint16_t>(player.m_nRoundKickWeapon);
    } else if (const CharacterTypeBute* const type = GetCharacterTypeOfUser(user)) {
        player.m_nRoundKickWeapon = type->ROUNDKICK_BUTEINDEX;
        player.m_Tackle.m_nWeaponId = static_cast<std::uint16_t>(type->SLIDING_BUTEINDEX);
    }
}

void InitTackle(CPlayerObj& player, HostRow section) {
    const WeaponBute* const weapon = GetWeaponBute(player.m_Tackle.m_nWeaponId);
    const HostRow ability = weapon ? FindAbility(kSlidingTable, weapon->SlidingAbilityTableID) : HostRow{};
    // Without a weapon or a row the old values stay, and the clients are told nothing.
    if (!ability) return;
    // Replaces the whole struct, so a field that isn't named here falls back to its default, as
    // m_nGauge does. The two states and the weapon id are carried over by hand; a new field that
    // must survive a respawn has to be added likewise.
    player.m_Tackle = {.m_nCost = static_cast<std::uint8_t>(ability.Int("cost")),
                       .m_fDuration = ability.Real("duration"),
                       .m_fSliding = ability.Real("value"),
                       .m_fShownValue = ability.Real("duration"),
                       .m_fRegainInterval = ability.Real("regain_interval"),
                       .m_nRegainRate = ability.Int("regain_rate"),
                       .m_bTackling = player.m_Tackle.m_bTackling,
                       .m_bStarted = player.m_Tackle.m_bStarted,
                       .m_nWeaponId = player.m_Tackle.m_nWeaponId,
                       .m_bSection = section.Bool("tackle_flag"),
                       .m_afSection = {section.Real("tackle_1"), section.Real("tackle_2")}};
    player.SendInitTackle(player.m_Tackle.m_nCost);
}

void InitRoundKick(CPlayerObj& player) {
    const WeaponBute* const weapon = GetWeaponBute(player.m_nRoundKickWeapon);
    const HostRow ability = weapon ? FindAbility(kRoundKickTable, weapon->RoundKickAbilityTableID) : HostRow{};
    if (!ability) return;
    player.m_fRoundKickCost = static_cast<float>(ability.Int("cost"));
    player.m_fRoundKickAngle = ability.Real("value_1");
    player.m_fRoundKickRange = ability.Real("value_2");
    player.m_fRoundKickDamage = ability.Real("value_3");
    player.m_fKnockDistance = ability.Real("value_4");
    player.m_fKnockAngle = ability.Real("value_5");
    player.m_fKnockHeight = ability.Real("value_6");
    // With `true` this only announces the cost and the gauge; nobody kicks.
    player.SendRoundKickResult(ability.Int("cost"), true);
}

/// False when the gauge isn't full enough.
bool Kick(CPlayerObj& player) {
    // A gauge equal to the cost is enough. The flag is also what the clients get as m_bRunning, so
    // a refused kick clears it.
    player.m_bRoundKick = player.m_fRoundKickGauge >= player.m_fRoundKickCost;
    if (!player.m_bRoundKick) return false;
    player.m_fProtectedTime = kRoundKickLength;
    int& points = player.m_Boost.m_nPoints;
    // With 50 points and a cost of 30, 20 remain. The check above used the gauge, and the points
    // may have dropped since it was copied, hence the limit at 0.
    if (!g_bUnlimitedRoundKick) points = std::max(0, TruncateToInt32(points - player.m_fRoundKickCost));
    // Keeps the gauge equal to the points, also when the kick was free.
    player.m_fRoundKickGauge = static_cast<float>(points);
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->ApplyRoundKick(&player);
    return true;
}

}  // namespace

void CPlayerObj::InitSlidingAndRoundKick() {
    // On other stages nothing is touched, not even the weapon ids.
    if (GetAIStageKind() != kSlidingStage) return;
    // Reset before the mode is checked, so that on this stage no other mode keeps weapons from
    // earlier.
    m_nRoundKickWeapon = -1;
    m_Tackle.m_nWeaponId = kNoWeapon;
    if (!IsAIGameType(GetGameType())) return;
    if (const HostRow section = FindAISection()) {
        ChooseWeapons(*this, section);
        InitTackle(*this, section);
        InitRoundKick(*this);
    }
    m_bRoundKick = false;
    m_bRappelSlide = false;
}

// The cost shown is the caller's and is not read from m_Tackle; everything else is, so m_Tackle
// must be filled before.
void CPlayerObj::SendInitTackle(std::uint8_t shownCost) {
    GAMEPROTO_SC_INIT_TACKLE notice{.m_fSliding = m_Tackle.m_fSliding,
                                    .m_fDuration = m_Tackle.m_fDuration,
                                    .m_nGauge = m_Tackle.m_nGauge,
                                    .m_nCost = shownCost,
                                    .m_fRegainInterval = m_Tackle.m_fRegainInterval,
                                    .m_bSection = m_Tackle.m_bSection,
                                    .m_fSections = {m_Tackle.m_afSection[0], m_Tackle.m_afSection[1]},
                                    .m_nSlidingWeaponId = m_Tackle.m_nWeaponId,
                                    .m_nRegainRate = static_cast<std::uint8_t>(m_Tackle.m_nRegainRate)};
    g_pServer->SendToAllClients(Pack(MSG_SC_INIT_TACKLE, notice), Delivery::Guaranteed);
}

// `amount` is used only for the set-up. A refused kick is sent, too, with m_bRunning false and
// without a gauge filled in.
void CPlayerObj::SendRoundKickResult(int amount, bool setUp) {
    GAMEPROTO_SC_RES_ROUNDKICK notice{.m_nPlayer = tCharacterIndex,
                                      .m_fCost = m_fRoundKickCost,
                                      .m_fRange = m_fRoundKickRange,
                                      .m_fAngle = m_fRoundKickAngle,
                                      .m_nWeaponId = static_cast<std::uint16_t>(m_nRoundKickWeapon)};
    if (setUp) {
        // The set-up copies the points into the gauge. Without this, Kick would compare the cost
        // with an outdated value.
        notice.m_fGauge = m_fRoundKickGauge = static_cast<float>(m_Boost.m_nPoints);
        notice.m_fCost = static_cast<float>(amount);
    } else if (Kick(*this)) {
        notice.m_fGauge = m_fRoundKickGauge;
        // Nothing was deducted, so the clients are shown a cost of 0.
        if (g_bUnlimitedRoundKick) notice.m_fCost = 0;
    }
    notice.m_bRunning = m_bRoundKick;
    g_pServer->SendToAllClients(Pack(MSG_SC_RES_ROUNDKICK, notice), Delivery::Guaranteed);
}
