// The sliding tackle of the AI modes, and what the level and the character give a player for it and for the round kick.

#include "ai/level/event_objects.h"
#include "character/lookups.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "protocol/combat.h"
#include "protocol/player_motion.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Gives players in the arena stage of the AI modes their sliding tackle and round kick, and runs
// the tackle. InitSlidingAndRoundKick has the weapon ids chosen first, because InitTackle and
// InitRoundKick find their ability rows through them. After that, OnReqTackle starts or ends a
// tackle at a client's request, and UpdateTackleGauge refills the gauge and ends a tackle whose
// time is up. The gauge in m_Tackle exists twice: m_fGauge counts fractions, while m_nGauge is
// what the cost is checked against and what clients are sent.
constexpr float kFullGauge = 100;

HostRow FindAbility(int table, int id) {
    const HostTable* const abilities = g_pServer->GetHostTable(table);
    // A missing table gives an empty row, which tests as false; the callers then leave the
    // player's values as they are and send nothing.
    return abilities ? abilities->FindRowById(id) : HostRow{};
}

/// The character's own weapons for both, or the section's for a player without a user.
void ChooseWeapons(CPlayerObj& player, HostRow section) {
    // A user whose character type isn't found gets neither weapon, and the ids stay at the -1 and
    // kNoWeapon that InitSlidingAndRoundKick has set.
    const UserInfo* const user = GetPresentUser(player.tCharacterIndex);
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
    if (!ability) return;
    // The whole state is replaced, so what isn't named here, such as the gauge and the running
    // times, goes back to its default. The two flags and the weapon id are carried over by hand;
    // without that, the id just chosen by ChooseWeapons would be lost.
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
    // Without a limit the gauge is filled and the client is told a cost of 0, while
    // m_fRoundKickCost keeps the table's value.
    if (g_bUnlimitedRoundKick) player.FillRoundKickGauge();
    player.SendRoundKickResult(g_bUnlimitedRoundKick ? 0 : ability.Int("cost"), true);
}

void RegainTackle(TackleState& tackle, float seconds) {
    if (!tackle.m_bRegaining || tackle.m_nGauge >= kFullGauge) return;
    tackle.m_fRegainTime += seconds;
    if (tackle.m_fRegainTime < tackle.m_fRegainInterval) return;
    // All the time gathered counts, not just whole intervals: with an interval of 2 seconds and a
    // rate of 5, 3 seconds are 1.5 steps and give 7.5 points. An interval of 0 counts as one step
    // per call, which avoids a division by zero.
    const float steps = tackle.m_fRegainInterval > 0 ? tackle.m_fRegainTime / tackle.m_fRegainInterval : 1;
    tackle.m_fRegainTime = 0;
    tackle.m_fGauge = std::min(tackle.m_fGauge + static_cast<float>(tackle.m_nRegainRate) * steps, kFullGauge);
    // The negated test also catches a value that isn't a number, so that the conversion to a byte
    // gets something from 0 to 100.
    if (!(tackle.m_fGauge >= 1)) tackle.m_fGauge = 0;
    tackle.m_nGauge = TruncateToUInt8(tackle.m_fGauge);
    tackle.m_bRegaining = tackle.m_fGauge < kFullGauge;
}

}  // namespace

void CPlayerObj::InitSlidingAndRoundKick() {
    const bool isAIMatch = IsAIGameType(GetGameType());
    // In the other stages of an AI match the values stay untouched. Outside the AI modes the
    // weapon ids are still reset below.
    if (isAIMatch && GetAIStageKind() != kStageArena) return;
    m_nRoundKickWeapon = -1;
    m_Tackle.m_nWeaponId = kNoWeapon;
    if (!isAIMatch) return;
    if (const HostRow section = FindAISection()) {
        ChooseWeapons(*this, section);
        InitTackle(*this, section);
        InitRoundKick(*this);
    }
    m_bRoundKick = false;
}

void CPlayerObj::SendInitTackle(std::uint8_t shownCost) {
    GAMEPROTO_SC_INIT_TACKLE notice{.m_fSliding = m_Tackle.m_fSliding,
                                    .m_fDuration = m_Tackle.m_fDuration,
                                    .m_nGauge = m_Tackle.m_nGauge,
                                    .m_nCost = g_bUnlimitedTackle ? std::uint8_t{0} : shownCost,
                                    .m_fRegainInterval = m_Tackle.m_fRegainInterval,
                                    .m_bSection = m_Tackle.m_bSection,
                                    .m_fSections = {m_Tackle.m_afSection[0], m_Tackle.m_afSection[1]},
                                    .m_nSlidingWeaponId = m_Tackle.m_nWeaponId,
                                    .m_nRegainRate = static_cast<std::uint8_t>(m_Tackle.m_nRegainRate)};
    SendToClient(Pack(MSG_SC_INIT_TACKLE, notice), {});
}

// ---- Tackles

void CPlayerObj::OnReqTackle(const GAMEPROTO_CS_REQ_TACKLE& request) {
    if (request.m_nPlayer != tCharacterIndex || !(m_Tackle.m_fDuration > 0)) return;  // most levels have none
    // True answers a client that ends its tackle itself. False goes out when a dead player asks
    // for one, and when UpdateTackleGauge finds the time used up.
    if (!request.m_bStart) {
        m_Tackle.m_fTime = 0;
        m_Tackle.m_bTackling = false;
        EndTackle(true);
    } else if (m_bAlive) {
        StartTackle();
    } else {
        EndTackle(false);
    }
}

void CPlayerObj::StartTackle() {
    GAMEPROTO_SC_RES_TACKLE answer{.m_nPlayer = tCharacterIndex, .m_fShownValue = m_Tackle.m_fShownValue};
    // With a full gauge of 100 and a cost of 30, three tackles leave 70, 40 and 10, and a fourth
    // before any refill is refused. The answer is sent in that case too, without cost and gauge
    // filled in.
    m_Tackle.m_bTackling = m_Tackle.m_nCost <= m_Tackle.m_nGauge;
    if (m_Tackle.m_bTackling) {
        answer.m_nCost = g_bUnlimitedTackle ? 0 : m_Tackle.m_nCost;
        // The check above keeps this byte from wrapping below 0. The fractional gauge is then set
        // to the same whole number, so a part of a point is dropped.
        m_Tackle.m_nGauge -= answer.m_nCost;
        m_Tackle.m_fGauge = m_Tackle.m_nGauge;
        m_Tackle.m_bRegaining = m_Tackle.m_bStarted = true;
        answer.m_nGauge = m_Tackle.m_nGauge;
    }
    SendToClient(Pack(MSG_SC_RES_TACKLE, answer), {});
}

void CPlayerObj::EndTackle(bool flag) {
    SendToClient(Pack(MSG_SC_RES_TACKLE_END, GAMEPROTO_SC_RES_TACKLE_END{.m_nPlayer = tCharacterIndex, .m_bOn = flag}),
                 {});
}

void CPlayerObj::UpdateTackleGauge(float seconds) {
    RegainTackle(m_Tackle, seconds);
    // On a rappel slide the time of the tackle stands still, but the gauge has already been
    // refilled above.
    if (!m_Tackle.m_bTackling || m_bRappelSlide) return;
    m_Tackle.m_fTime += seconds;
    if (m_Tackle.m_fTime < m_Tackle.m_fDuration) return;
    m_Tackle.m_bTackling = false;
    m_Tackle.m_fTime = 0;
    EndTackle(false);
}

// Both forms must be set together: StartTackle checks the byte, and RegainTackle goes on counting
// from the fraction.
void CPlayerObj::FillTackleGauge() { m_Tackle.m_nGauge = 100, m_Tackle.m_fGauge = 100; }
