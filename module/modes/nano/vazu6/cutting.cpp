/*
 * Carries out the cut of one player and keeps his client informed about weak mutants. Use() picks
 * a target and starts the hold; Update(), needed every frame, moves both timers on, lets go of a
 * target that no longer qualifies and calls Cut() when the hold is over. The target is kept as a
 * handle, since the mutant may leave in the meantime. FindCutterOf() looks through all players, so
 * that one mutant is never granted to two of them.
 */
#include "modes/nano/vazu6/cutting.h"

#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "data/vazu6_rule.h"
#include "data/weapon_bute.h"
#include "modes/nano/vazu6/player.h"
#include "protocol/message_class.h"
#include "rules/participants.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/senders.h"

namespace Nano {

namespace {

constexpr std::uint32_t kHoldTime = 1000;      // ms
constexpr std::uint32_t kCoolDownTime = 1000;  // ms
constexpr int kCutDamage = 99999;
constexpr int kCutHitNode = 9;

}  // namespace

NanoCutting::NanoCutting(GamePlayer_Vazu6& owner) : m_Owner(owner) {
    // Begins with an empty mark for each mutant present, because UpdateMarks() sends nothing but
    // changes.
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character && character->m_bNano) SendMark(character->tCharacterIndex, {});
}

// A target who has left gives null while the handle is still set; HasTarget() is then false, and
// Update() clears the rest.
CCharacter* NanoCutting::GetTarget() const { return m_hTarget ? FindCharacterById(m_hTarget) : nullptr; }

void NanoCutting::ClearTarget() {
    m_hTarget = {};
    m_CutTimer = {};
}

// ---- The request

void NanoCutting::Use(HOBJECT target) {
    if (HasTarget() || !MayCut(FindCharacterById(target))) return;
    m_hTarget = target;
    m_CutTimer.Start(kHoldTime);
    MessageWriter notice = Pack(MSG_SC_CUTTING_TARGET);
    notice.WriteBits(m_Owner.tCharacterIndex, 8);
    // Not null: MayCut() has just found this character alive.
    notice.WriteBits(GetTarget()->tCharacterIndex, 8);
    SendToClient(notice, {});
}

bool NanoCutting::MayCut(CCharacter* target) const {
    if (!m_Owner.m_bAlive || !target || !target->m_bAlive || !target->m_bNano || !PlaysInMatch(*target)) return false;
    // Distance counts only at this moment. Once held, the mutant can't escape by moving out of
    // range.
    return VectorDistance(m_Owner.GetPosition(), target->GetPosition()) <= GetVazu6Rule().Real("cut_range") &&
           !FindCutterOf(*target);
}

GamePlayer_Vazu6* FindCutterOf(const CCharacter& mutant) {
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        auto* const player = dynamic_cast<GamePlayer_Vazu6*>(character);
        if (player && player->GetCutTarget() == &mutant) return player;
    }
    return nullptr;
}

// ---- Every frame

void NanoCutting::Update() {
    if (m_Owner.IsComputerPlayer() || !PlaysInMatch(m_Owner)) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    UpdateMarks();
    if (m_bCoolingDown) {
        m_CoolDown.Update(now);
        m_bCoolingDown = !m_CoolDown.m_bDone;
    }
    // Tests the handle and not HasTarget(), so that a target who has left gets past here and is
    // cleared below.
    if (!m_hTarget) return;
    CCharacter* const target = GetTarget();
    // A mutant can also stop being one while he is held, when a new round makes him a soldier.
    if (!m_Owner.m_bAlive || !target || !target->m_bAlive || !target->m_bNano) return ClearTarget();
    m_CutTimer.Update(now);
    if (m_CutTimer.m_bDone) Cut(*target);
}

void NanoCutting::UpdateMarks() {
    const int lowHealth = GetVazu6Rule().Int("low_health");
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        if (!character || !character->m_bNano) continue;
        // The limit is included: with low_health at 500, a mutant with 500 is marked and one with
        // 501 gets an empty mark.
        const HOBJECT mark = character->m_nHealth <= lowHealth ? character->m_hObject : HOBJECT{};
        // Compares objects and not just yes or no, so a weak newcomer in the slot of another weak
        // mutant is sent again. Without the comparison a message would go out per mutant and
        // frame.
        if (m_Marks[slot] == mark) continue;
        m_Marks[slot] = mark;
        SendMark(slot, mark);
    }
}

void NanoCutting::SendMark(int slot, HOBJECT nano) const {
    MessageWriter notice = Pack(MSG_SC_LESSHP_TARGET);
    notice.WriteBits(static_cast<std::uint32_t>(slot), 8);
    notice.WriteObject(nano);
    g_pServer->SendToClient(notice, m_Owner.m_hClient, Delivery::Guaranteed);
}

/// The death can end the round, and this object with it: its own state comes first.
void NanoCutting::Cut(CCharacter& target) {
    ClearTarget();
    m_bCoolingDown = true;
    m_CoolDown.Start(kCoolDownTime);

    // From here on no member is used: the local reference reaches the owner even if this object is
    // destroyed by what follows.
    GamePlayer_Vazu6& owner = m_Owner;
    const auto weaponId = static_cast<std::uint16_t>(GetVazu6Rule().Int("boss_weapon"));
    SendPlaySound("GhostBladeDefense_ILSum2", owner.m_hObject);
    owner.SendPlayerWarp(target.GetPosition());
    // m_bKnifeAttack is what GamePlayerController_Vazu6::OnDeath() looks at to refuse a mutant his
    // return.
    DamageStruct hit{.m_fDamageAmount = kCutDamage,
                     .m_tWeaponType = weaponId,
                     .m_eDamageType = kDamageMelee,
                     .m_bKnifeAttack = true,
                     .m_nAttackKind = kFirstBlow};
    RuleHook_OnCharacterKilled(owner.m_hObject, &target, hit);
    // Runs the handler set by SoldierScoreCollector_Vazu6::Start(), which pays for the cut.
    owner.FireEvent(Vazu6Event::Cut);
    target.OnDeath(&owner, {.m_pWeapon = GetWeaponBute(weaponId),
                            .m_nHitNode = kCutHitNode,
                            .m_nDamage = kCutDamage,
                            .m_bKnifeAttack = true,
                            .m_nAttackKind = kFirstBlow});
    if (!target.IsComputerPlayer()) target.SendAIScore();
}

}  // namespace Nano
