/*
 * Turns experience into levels for both sides, and levels into health, kind of mutant and changes
 * of damage, with nearly all numbers read from host table rows keyed by side and level. Awards or
 * elapsed time feed an agent's experience, Evaluate compares it with what the present level
 * requires, and SetLevel changes the character, informs the controller and then sends the progress
 * to clients. A mutant's agent does nothing until Start is called, while a soldier's is at level 1
 * from its constructor on. Experience is a running total: a rise doesn't use it up.
 */
#include "modes/nano/vazu6/levels.h"

#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "data/vazu6_rule.h"
#include "data/weapon_ids.h"
#include "modes/nano/vazu6/controller.h"
#include "modes/nano/vazu6/player.h"
#include "protocol/nano.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>
#include <array>

namespace Nano {

namespace {

// The values are the first half of the table's key, so they can't be renumbered without the table.
enum Side { kNanoSide = 0, kSoldierSide = 1 };

HostRow GetLevelRow(Side side, int level) {
    const HostTable* const table = g_pServer->GetHostTable(kVazu6LevelTable);
    return table ? table->FindRowByKeyPair(side, level) : HostRow{};
}

// ---- Damage

/// `part` is the number of the row's mode and operand.
float ModifyByRow(HostRow row, int part, float amount) {
    // With an amount of 100 and an operand of 1.5, the modes give 101.5, 150 and 1.5.
    enum Mode { kAdd = 0, kMultiply = 1, kReplace = 2 };
    constexpr std::array kModes{"mode_1", "mode_2", "mode_3"};
    constexpr std::array kOperands{"operand_1", "operand_2", "operand_3"};
    // A missing row, like an unknown mode below, makes the damage 0 rather than leaving it as it
    // was.
    if (!row) return 0;
    const float operand = row.Real(kOperands[part]);
    switch (row.Int(kModes[part])) {
        case kAdd: return amount + operand;
        case kMultiply: return amount * operand;
        case kReplace: return operand;
        default: return 0;
    }
}

// ---- Kinds of mutants

/// Three of each family, from the weakest on. The first family has an order of its own, and no factor of health.
constexpr std::array kFamilies{4, 7, 10, 13, 25};

/// What a mutant of a kind becomes at a level; 0 is none yet.
int GetKindAtLevel(int level, int kind) {
    // Applying the same level twice is harmless, and the KindChanged handler relies on that: at
    // level 2 kind 7 becomes 8, and 8 stays 8; at level 3 kind 8 becomes 9, and 9 stays 9. The
    // last level has a single kind, whatever he was before.
    switch (level) {
        case 1: return kind == 0 ? kNanoUsual : kind;
        case 2:
            if (kind == 0 || kind == kNanoUsual) return kNanoFirst;
            return std::ranges::find(kFamilies, kind) != kFamilies.end() ? kind + 1 : kind;
        case 3:
            if (kind == 0 || kind == kNanoFirst) return 3;
            return std::ranges::find(kFamilies, kind - 1) != kFamilies.end() ? kind + 1 : kind;
        case kTopLevel: return kNanoArmoured;
        default: return 0;
    }
}

int GetNanoHealth(int level, int kind) {
    constexpr std::array kFactors{"factor_1", "factor_2", "factor_3", "factor_4", "factor_5"};
    const int health = GetLevelRow(kNanoSide, level).Int("health");
    // These kinds belong to no family and take the level's health unscaled.
    if (IsOneOf(kind, kNanoFirst, kNanoUsual, 3, kNanoArmoured)) return health;
    const auto family =
        std::ranges::find_if(kFamilies, [=](int weakest) { return kind >= weakest && kind < weakest + 3; });
    // A kind outside every family gets 1 point rather than 0.
    if (family == kFamilies.end()) return 1;
    const HostTable* const table = g_pServer->GetHostTable(kVazu6HealthTable);
    const HostRow factors = table ? table->GetRowAt(0) : HostRow{};
    // The family's place in kFamilies picks the column. Kind 8 lies in the family that starts at
    // 7, the second, so factor_2 applies: 1.5 on a health of 2000 gives 3000. A new family needs a
    // column name in kFactors too.
    return TruncateToInt32(double{factors.Real(kFactors[family - kFamilies.begin()])} * health);
}

}  // namespace

void ReportMissingLevels() {
    // Without the table there are no rows to miss, so nothing is logged.
    if (!g_pServer->GetHostTable(kVazu6LevelTable)) return;
    for (const Side side : {kNanoSide, kSoldierSide})
        for (int level = 1; level <= kTopLevel; ++level)
            if (!GetLevelRow(side, level))
                PrintLog(PrintLevel::Error, "Host table %d has no row for set %d, level %d", kVazu6LevelTable, side,
                         level);
}

void PrefermentAgent_Vazu6::SendLevel(int experience, int required) const {
    const CCharacter* const owner = m_Controller.GetOwner();
    if (!owner) return;
    // The side is read from the character at this moment, so callers change him first and send
    // afterwards.
    SendToClient(Pack(MSG_SC_NANO_LEVEL, GAMEPROTO_SC_NANO_LEVEL{.m_hObject = owner->m_hObject,
                                                                 .m_nLevel = static_cast<std::uint8_t>(m_nLevel),
                                                                 .m_bNano = owner->m_bNano,
                                                                 .m_nExperience = experience,
                                                                 .m_nRequired = required}),
                 {});
}

// ---- Mutants

/// Whoever brings too much experience along begins half way to the last level.
NanoPrefermentAgent_Vazu6::NanoPrefermentAgent_Vazu6(GamePlayerController_Vazu6& controller, int experience)
    : PrefermentAgent_Vazu6(controller), m_nExperience(experience) {
    // m_nPlayers is still 0 here, so the limit is the table's bare number, without the addition
    // for the count of players. With a limit of 1000, 1500 becomes 500, while exactly 1000 is
    // kept.
    if (const int most = GetRequired(3); controller.GetPlayer() && m_nExperience > most) m_nExperience = most / 2;
}

NanoPrefermentAgent_Vazu6::~NanoPrefermentAgent_Vazu6() {
    GamePlayer_Vazu6* const player = m_Controller.GetPlayer();
    if (!player) return;
    // Both handlers hold a pointer to this agent, and the player may outlive it. A successor must
    // be started only after this one is gone, or its handlers would be the ones cleared here.
    player->SetEventHandler(Vazu6Event::BoxTaken, {});
    player->SetEventHandler(Vazu6Event::KindChanged, {});
}

void NanoPrefermentAgent_Vazu6::Start(bool dead, int players, std::uint8_t infector) {
    // Both are stored before Evaluate runs: GetRequired reads the count of players, and the first
    // SetLevel passes the infector on.
    m_nPlayers = players;
    m_nInfector = infector;
    if (GamePlayer_Vazu6* const player = m_Controller.GetPlayer()) {
        player->SetEventHandler(Vazu6Event::BoxTaken, [this] { AddAward("nano_award_box"); });
        player->SetEventHandler(Vazu6Event::KindChanged, [this] {
            const CCharacter* const owner = m_Controller.GetOwner();
            // The level stays the same. Setting it again works out kind and health anew from the
            // kind that the player has just taken.
            SetLevel(m_nLevel, !owner || !owner->m_bAlive, kNoPlayer);
        });
    }
    Evaluate(dead);
}

void NanoPrefermentAgent_Vazu6::OnDeath() { AddAward("nano_award_death"); }

void NanoPrefermentAgent_Vazu6::OnDamageDealt(const PrefermentAgent_Vazu6& victim, int damageType) {
    // Explosions earn nothing. For other damage, a victim at the last level of either side pays by
    // a column of its own.
    if (damageType != kDamageExplosion) AddAward(victim.IsTopLevel() ? "nano_award_boss_hit" : "nano_award_hit");
}

void NanoPrefermentAgent_Vazu6::AddAward(const char* column) {
    if (IsTopLevel()) return;
    // The total stops at what level 3 requires, as nothing lies beyond it: 950 and an award of 100
    // make 1000 when 1000 is needed. The inner max keeps the upper bound from falling below 0,
    // which std::clamp doesn't allow.
    m_nExperience = std::clamp(CappedSum(m_nExperience, GetVazu6Rule().Int(column)), 0, std::max(GetRequired(3), 0));
    Evaluate(false);
}

int NanoPrefermentAgent_Vazu6::GetRequired(int level) const {
    constexpr int kFirstByPlayers = 3;
    const int required = GetLevelRow(kNanoSide, level).Int("experience");
    // Only levels from 3 on cost more by the count of players, and only once Start has set that
    // count. If the level asks 800 and the row for the count 150, he needs 950.
    const HostTable* const players =
        level >= kFirstByPlayers && m_nPlayers != 0 ? g_pServer->GetHostTable(kVazu6PlayerCountTable) : nullptr;
    return players ? CappedSum(required, players->FindRowById(m_nPlayers).Int("nano_experience")) : required;
}

/// He rises by one level at a time, but may begin at any below the last.
void NanoPrefermentAgent_Vazu6::Evaluate(bool dead) {
    if (IsTopLevel()) return;
    if (m_nLevel == 0) {
        const int third = GetRequired(2);
        // If levels 1 and 2 require 100 and 300, he begins at level 1 with 50, at 2 with 150 and
        // at 3 with 350. A requirement of 0 for level 2 means level 1; otherwise everyone would
        // begin at 3.
        const int level = third == 0 ? 1 : m_nExperience >= third ? 3 : m_nExperience >= GetRequired(1) ? 2 : 1;
        SetLevel(level, dead, m_nInfector);
    } else if (m_nExperience >= GetRequired(m_nLevel)) {
        SetLevel(m_nLevel + 1, dead, kNoPlayer);
    } else {
        // Even without a rise the clients get the new total.
        SendLevel(m_nExperience, GetRequired(m_nLevel));
    }
}

void NanoPrefermentAgent_Vazu6::SetLevel(int level, bool dead, std::uint8_t infector) {
    m_nLevel = level;
    if (CCharacter* const owner = m_Controller.GetOwner()) {
        // The new kind follows from the old one, so it has to be worked out before BecomeNano
        // overwrites that.
        const int kind = GetKindAtLevel(level, owner->m_nNanoCharacterId);
        owner->BecomeNano(GetNanoHealth(level, kind), kind, infector, !dead, kGameTypeVazu6);
        if (kind == kNanoArmoured)
            PrintLog(PrintLevel::Information, "[VAZU6] User Change Armored Nano : Usn=%d, Exp=%d, Time=%f",
                     owner->m_nUsn, m_nExperience, g_pRoundMgr->m_fRoundPlayTime);
    }
    // Abilities and the message follow the change of the character, because SendLevel reads his
    // side from him.
    m_Controller.SetUpAbilities(level);
    SendLevel(m_nExperience, GetRequired(level));
}

float NanoPrefermentAgent_Vazu6::ModifyDamage(float amount, std::uint16_t, int damageType, int attackKind) const {
    // Explosions pass unchanged. Otherwise the kind of attack picks the part of the row: first
    // blow, second blow, big shot. Anything else does no damage.
    if (damageType == kDamageExplosion) return amount;
    const HostRow row = GetLevelRow(kNanoSide, m_nLevel);
    if (IsBigShot(attackKind)) return ModifyByRow(row, 2, amount);
    if (attackKind == kSecondBlow) return ModifyByRow(row, 1, amount);
    return attackKind == kFirstBlow ? ModifyByRow(row, 0, amount) : 0;
}

// ---- Soldiers

SoldierPrefermentAgent_Vazu6::SoldierPrefermentAgent_Vazu6(GamePlayerController_Vazu6& controller)
    : PrefermentAgent_Vazu6(controller) {
    m_nLevel = 1;
    m_fRequired = GetLevelRow(kSoldierSide, m_nLevel).Real("experience");
    SendOwnLevel();
}

void SoldierPrefermentAgent_Vazu6::Update(float seconds) {
    // Time that passes without a rise sends nothing, which spares the network a message at every
    // update; SetExperience does report at once.
    m_fExperience += seconds;
    Evaluate();
}

void SoldierPrefermentAgent_Vazu6::AddExperience(float amount) { SetExperience(m_fExperience + amount); }

void SoldierPrefermentAgent_Vazu6::SetExperience(float seconds) {
    m_fExperience = seconds;
    Evaluate();
    SendOwnLevel();
}

/// Nobody reaches a level that the table doesn't have: a human boss would have no health.
void SoldierPrefermentAgent_Vazu6::Evaluate() {
    // One level at most for each call. SetLevel renews m_fRequired, and a surplus is weighed at
    // the next call.
    if (!IsTopLevel() && m_fExperience >= m_fRequired && GetLevelRow(kSoldierSide, m_nLevel + 1))
        SetLevel(m_nLevel + 1);
}

void SoldierPrefermentAgent_Vazu6::SetLevel(int level) {
    m_nLevel = level;
    const HostRow row = GetLevelRow(kSoldierSide, level);
    m_fRequired = row.Real("experience");
    CCharacter* const owner = m_Controller.GetOwner();
    if (IsTopLevel() && owner) owner->BecomeHumanBoss(row.Int("health"));
    m_Controller.OnSoldierLevel(level);
    SendOwnLevel();
}

void SoldierPrefermentAgent_Vazu6::SendOwnLevel() const {
    // Fractions are cut off for the clients: 59.9 is sent as 59.
    SendLevel(TruncateToInt32(m_fExperience), TruncateToInt32(m_fRequired));
}

/// The human boss shoots and throws like a soldier of the level before.
float SoldierPrefermentAgent_Vazu6::ModifyDamage(float amount, std::uint16_t weaponId, int damageType,
                                                 int attackKind) const {
    if (weaponId == kAntiNanoWeapon) return amount;
    const bool isGun = IsOneOf(damageType, kDamageExplosion, kDamageShot);
    // At level 4 his shots and explosions use the row of level 3, and his other attacks the row of
    // level 4.
    const HostRow row = GetLevelRow(kSoldierSide, IsTopLevel() && isGun ? kTopLevel - 1 : m_nLevel);
    if (IsBigShot(attackKind)) return ModifyByRow(row, 2, amount);
    // Unlike a mutant's, a soldier's other kinds of attack fall back on the first part instead of
    // doing nothing.
    return ModifyByRow(row, attackKind == kSecondBlow ? 1 : 0, amount);
}

}  // namespace Nano
