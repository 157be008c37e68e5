// What the client of a player in a Vazu6 match asks for.

#include "ai/level/drop_box_handler.h"
#include "character/find_character.h"
#include "character/weapon_steps.h"
#include "cheat/checks.h"
#include "data/distribution_box_bute.h"
#include "data/nano_character_bute.h"
#include "data/vazu6_rule.h"
#include "data/weapon_bute.h"
#include "equipment/distribution_box.h"
#include "equipment/weapon.h"
#include "modes/nano/skill_cool_down.h"
#include "modes/nano/vazu6/cutting.h"
#include "modes/nano/vazu6/player.h"
#include "modes/nano/vazu6/roar.h"
#include "modes/nano/vazu6/stance.h"
#include "modes/nano/vazu6/stiffness.h"
#include "player/dispatch.h"
#include "player/slot_weapon.h"
#include "protocol/items.h"
#include "protocol/movement.h"
#include "protocol/nano.h"
#include "protocol/skills.h"
#include "protocol/throwing.h"
#include "shell/globals.h"
#include "shell/log.h"

#include <algorithm>

namespace {

// These values are matched against the BoxType of a box's definition. Any other value ends in the
// default branch of TakeBox, where the box stays and no refusal is sent.
enum BoxKind { kAmmoBox = 0, kWeaponBox = 1, kShieldBox = 4 };

// For requests whose handler takes a decoded struct. The rows without these flags have handlers
// that take nothing or read the raw message themselves.
constexpr unsigned kRead = kReportBroken | kCheckSequence | kSkipBroken;

// The rows must stay in the order that IsInOrder checks. A new row in the wrong place stops the
// build at the assertion below.
constexpr ClientRequest kRequests[] = {
    {MSG_CS_STANCE_CHANGE_ACTIVATE, Answer<&GamePlayer_Vazu6::OnStanceChange>},
    {MSG_CS_MOVE_DASH, Answer<&GamePlayer_Vazu6::OnMsgMoveDash>, kRead},
    {MSG_CS_MOVE_DASH_END, Answer<&GamePlayer_Vazu6::OnMoveDashEnd>, kRead},
    {MSG_CS_DEFENSE_START, Answer<&GamePlayer_Vazu6::OnDefenceStart>},
    {MSG_CS_DEFENSE_END, Answer<&GamePlayer_Vazu6::OnDefenceEnd>},
    {MSG_CS_USE_CUTTING, Answer<&GamePlayer_Vazu6::OnUseCutting>},
    {MSG_CS_ROAR_START, Answer<&GamePlayer_Vazu6::OnRoarStart>},
    {MSG_CS_ROAR_END, Answer<&GamePlayer_Vazu6::OnRoarEnd>},
    {MSG_CS_STIFFAREA_ACTIVATE, Answer<&GamePlayer_Vazu6::OnStiffArea>, kRead},
};
static_assert(IsInOrder(kRequests));

/// Kinds that a mutant only gets by his level.
constexpr bool IsLevelKind(int nanoId) { return nanoId >= 28 && nanoId <= 30; }

// Looks through all three throwable slots, since the weapon may lie in any of them. An empty slot
// gives no weapon and counts as no match.
bool HasThrowable(const CCharacter& character, int weaponId) {
    return std::ranges::any_of(std::array{kTargetSlotThrowable1, kTargetSlotThrowable2, kTargetSlotThrowable3},
                               [&](int slot) {
                                   const CWeapon* const weapon = GetWeapon(character.GetWeaponSlotItem(slot));
                                   return weapon && weapon->m_nWeaponId == weaponId;
                               });
}

}  // namespace

// The number is read from a copy, so that CPlayerObj gets the message from its very start when no
// row of the table handles it. Reading from the original would leave the base class 16 bits too
// far on.
void GamePlayer_Vazu6::OnMessage(HOBJECT sender, MessageReader message) {
    MessageReader body = message;
    m_nMessage = static_cast<std::uint16_t>(body.ReadBits(16));
    if (!HandleRequest(kRequests, *this, m_nMessage, body)) CPlayerObj::OnMessage(sender, message);
}

// ---- The human boss, the armoured mutant, and grenades that stiffen

void GamePlayer_Vazu6::OnStanceChange() {
    // Not every player has a stance, a cutting, a roar or stiff areas. Each of these handlers
    // tests its pointer first, so a request from a player without the ability has no effect.
    if (m_pStance) m_pStance->Toggle();
}

void GamePlayer_Vazu6::OnMsgMoveDash(const GAMEPROTO_CS_MOVE_DASH& request) {
    if (m_pStance) m_pStance->Dash(request.m_nDirection, request.m_rRotation);
}

void GamePlayer_Vazu6::OnMoveDashEnd(const GAMEPROTO_CS_MOVE_DASH_END&) {
    // Noted before the dash ends, and also for a player who has no stance.
    HackKnife::NoteCarry(this);
    if (m_pStance) m_pStance->EndDash();
}

void GamePlayer_Vazu6::OnDefenceStart() {
    if (m_pStance) m_pStance->SetDefending(true);
}

void GamePlayer_Vazu6::OnDefenceEnd() {
    if (m_pStance) m_pStance->SetDefending(false);
}

void GamePlayer_Vazu6::OnUseCutting(MessageReader message) {
    // The object is only read from the message if he has a cutting to use it with.
    if (m_pCutting) m_pCutting->Use(message.ReadObject());
}

void GamePlayer_Vazu6::OnRoarStart() {
    if (m_pRoar) m_pRoar->Start();
}

void GamePlayer_Vazu6::OnRoarEnd() {
    if (m_pRoar) m_pRoar->End();
}

void GamePlayer_Vazu6::OnStiffArea(const GAMEPROTO_CS_STIFFAREA_ACTIVATE& request) {
    if (m_pStiff) m_pStiff->Open(request);
}

// ---- Mutants

/// He has his guns until his client asks for a mutant's bag, but they would infect whomever they hit.
void GamePlayer_Vazu6::OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) {
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    // Humans fire with whatever they hold. A mutant's shot only counts with a melee weapon, so
    // without a weapon or its record it is dropped.
    if (!m_bNano || (weapon && weapon->TargetSlot == kTargetSlotMelee)) CPlayerObj::OnMsgClientFire(fire);
}

/// Once for each acknowledged respawn.
bool GamePlayer_Vazu6::OnNanoTransformReq(MessageReader message) {
    GAMEPROTO_CS_NANO_TRANSFORM_REQ request;
    // False is kept for a message that can't be read. A request that is refused further down still
    // returns true, because it was understood.
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    const int kind = request.m_nNanoKind;
    if (HackItemAbuse::Check(this, ItemClaim::Nano, kind)) return true;  // it reports him itself
    // NanoTransform comes last in the chain, so it only runs when all other conditions hold. Kind
    // 29, for example, is turned away before it, while 31 gets past the level test. If the
    // transformation fails, the permission stays and he may ask again.
    if (IsLevelKind(kind) || !m_bTransformAllowed || !m_bNano || !NanoTransform(kind, true, 0)) return true;
    m_bTransformAllowed = false;
    HackAnim::Reset(this);
    return true;
}

/// Only a mutant whose own skill it is can harden, and not all the time.
bool GamePlayer_Vazu6::MayHarden() {
    const NanoCharacterBute* const mutant = GetNanoCharacterBute(m_nNanoCharacterId);
    // The timer must be brought up to now before m_bDone is read, or a cool-down that is over
    // would still look as if it ran.
    m_HardSkinTimer.Update(g_pServer->Milliseconds());
    if (!mutant || mutant->NanoSkill != kHardSkin || !m_HardSkinTimer.m_bDone) return false;
    // A yes starts the next cool-down at once. Call this once for each use, not merely to ask.
    CoolDown(m_HardSkinTimer, kHardSkin);
    return true;
}

/// Skills cost no health here.
void GamePlayer_Vazu6::OnNanoReportActiveSkill(const GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL& report) {
    if (!m_bAlive) return;
    if (!m_bNano) {
        PrintLog(PrintLevel::Information, "[VAZU6] this packet can't receive at this time. reason is no nano : usn=%d",
                 GetUserNumberOfCharacter(this));
        return;
    }
    const int skill = report.m_nSkill;
    // MayHarden is only reached for the hard skin, so other skills don't touch its cool-down. A
    // refusal also keeps the use from being announced.
    if (skill == kHardSkin && !MayHarden()) return;
    if (skill != kThrowSkill && !CheckUseNanoSkill(skill)) {
        // The check gets the boost points as they are before SetBoostingDamageAI is called.
        // Throwing skips this whole block but is still announced below.
        HackEdit::CheckBoostingDamage(this, skill, m_Boost.m_nPoints);
        SetBoostingDamageAI(skill);
    }
    SendUsedSkill(skill, true);
}

bool GamePlayer_Vazu6::OnNanoSpecialWeaponReq(MessageReader message) {
    GAMEPROTO_CS_NANO_SPECIALWEAPON_REQ request;
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    // Humans and the dead get no answer, but their message has been read and its sequence checked
    // by then.
    if (!m_bNano || !m_bAlive) return true;
    m_nSpecialWeaponLevel = request.m_nWeapon;
    SendNanoSpecialWeapon({});
    return true;
}

// ---- Supply boxes

bool GamePlayer_Vazu6::OnTouchDistributionBox(MessageReader message) {
    GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX touch;
    if (!touch.Read(message)) return false;
    CheckMessageSequence(touch.m_nSequence);
    // The event only fires for a box that was really taken. A box that stays is no error of the
    // message, so the result is true all the same.
    if (TakeBox(touch.m_nBoxId)) FireEvent(Vazu6Event::BoxTaken);
    return true;
}

/// Mutants get nothing from a box but experience, and nobody else has it.
bool GamePlayer_Vazu6::TakeBox(int boxId) {
    CDistributionBoxMgr& boxes = CDistributionBoxMgr::Instance();
    const CDistributionBox* const box = boxes.FindBox(boxId);
    // These cases end silently. Only a living soldier within reach whose box has nothing for him
    // is told so, by the refusal at the end.
    if (!box || !m_bAlive || m_bHumanBoss || !IsWithinReach(*this, *box)) return false;
    if (m_bNano) {
        boxes.PickUpBox(boxId, tCharacterIndex);
        return true;
    }
    const DistributionBoxBute* const definition = GetDistributionBoxBute(box->m_nDefinition);
    // A box without a definition becomes -1 and falls to the default branch.
    switch (definition ? definition->BoxType : -1) {
        case kAmmoBox:
            boxes.PickUpBox(boxId, tCharacterIndex);
            // The box is used up even if he holds another weapon, but only a primary weapon in his
            // hands is refilled.
            if (m_nCurrentWeaponSlot == kTargetSlotPrimary) RefillSlot(*this, kTargetSlotPrimary);
            SendAIShotInfo();
            return true;
        case kWeaponBox:
            // Whoever still carries the throwable that the rule names for these boxes leaves the
            // box to others and gets the refusal.
            if (HasThrowable(*this, GetVazu6Rule().Int("box_weapon"))) break;
            boxes.PickUpBox(boxId, tCharacterIndex);
            SendWeapons();
            return true;
        case kShieldBox:
            // This both tests and grants the charge, so it has to come before the pick-up. If no
            // charge can be added, the box stays where it is.
            if (!AddShieldCharges(1)) break;
            boxes.PickUpBox(boxId, tCharacterIndex);
            return true;
        default: return false;
    }
    SendBoxTouchRefused(tCharacterIndex);
    return false;
}

// ---- Bags and grenades

bool GamePlayer_Vazu6::MayCarry(const WeaponBute& weapon, int /*place*/) {
    const bool isForGhosts = weapon.WeaponClass == kWeaponClassGrenade && weapon.SubType == kGhostGrenade;
    // A mutant may carry melee weapons only. A human may carry all but the grenade for ghosts.
    if (m_bNano ? weapon.TargetSlot != kTargetSlotMelee : isForGhosts) return false;
    // Round type 0 means that the weapon isn't bound to a mode. Any other has to be allowed in the
    // current one.
    return weapon.DependentRoundType == 0 || IsWeaponAllowedInMode(&weapon, GetGameType());
}
