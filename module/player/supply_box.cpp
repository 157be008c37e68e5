// A player touches a supply box.

#include "ai/level/drop_box_handler.h"
#include "equipment/distribution_box.h"
#include "equipment/weapon.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/items.h"
#include "protocol/player_health.h"
#include "shell/senders.h"

namespace {

// ---- Matches with mutants

void FillPrimary(CPlayerObj& player) {
    // With another slot in hand nothing is refilled, though the box is already taken; the shot
    // info goes out either way.
    if (player.m_nCurrentWeaponSlot == kTargetSlotPrimary) RefillSlot(player, kTargetSlotPrimary);
    player.SendAIShotInfo();
}

void TakeSupplyBox(CPlayerObj& player, int boxId) {
    if (!player.m_bAlive || player.m_bNano || player.m_bHumanBoss) return;
    CDistributionBoxMgr& boxes = CDistributionBoxMgr::Instance();
    const CDistributionBox* const box = boxes.FindBox(boxId);
    // Both tests come before PickUpBox, so a touch from too far away leaves the box where it is.
    if (!box || !IsWithinReach(player, *box)) return SendBoxTouchRefused(player.tCharacterIndex);
    switch (boxes.PickUpBox(boxId, player.tCharacterIndex)) {
        case BoxResult::Weapon: return player.SendWeapons();
        case BoxResult::Ammo: return FillPrimary(player);
        // For this result the box manager leaves the gift to the caller, and here it is the
        // shield.
        case BoxResult::ByCaller: return player.GiveAntiNanoShield();
        default: return SendBoxTouchRefused(player.tCharacterIndex);
    }
}

// ---- Matches against monsters

constexpr float kReach = 400;  // over the ground
constexpr int kBoxHealth = 30;

/// Something else is in the primary slot for a while.
bool HoldsPassingWeapon(const CPlayerObj& player) {
    // The test against kNoWeapon is needed: without it, a player with no skill weapon and an empty
    // primary slot would compare equal and be turned away.
    const bool holdsSkillWeapon = player.m_nBossSkillWeapon != kNoWeapon &&
                                  player.m_nBossSkillWeapon == player.GetWeaponSlotItem(kTargetSlotPrimary);
    return holdsSkillWeapon || player.m_LevelWeapon.m_bActive;
}

void HealFromBox(CPlayerObj& player) {
    player.AddHealth(kBoxHealth);
    ShowHealing(player);
    player.SendAIScore();
    // The notice carries the fixed 30 of kBoxHealth, not the difference that AddHealth made.
    SendToClient(
        Pack(MSG_SC_PLAYER_GET_DROPBOX_HEAL,
             GAMEPROTO_SC_PLAYER_GET_DROPBOX_HEAL{.m_nPlayer = player.tCharacterIndex, .m_nHealth = kBoxHealth}),
        {});
}

void GiveContents(CPlayerObj& player, BoxKind kind) {
    switch (kind) {
        case kBoxMainWeapon:
        case kBoxSubWeapon:
        case kBoxGrenade: return player.SendWeapons();
        case kBoxHpCapsule: player.ChangeWeapon(player.m_nCurrentWeaponSlot); return;
        case kBoxAmmo: return player.SendAIShotInfo();
        case kBoxHeal: return HealFromBox(player);
        default: return;
    }
}

void TakeDropBox(CPlayerObj& player, const GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX& touch) {
    AIDropBoxHandler* const boxes = GetDropBoxHandler();
    if (!boxes || !player.m_bAlive) return;
    if (player.HasSpecialWeapon()) return SendBoxTouchRefused(player.tCharacterIndex);
    if (HoldsPassingWeapon(player)) return;
    if (player.m_bAltWeapon) {
        player.m_bAltWeapon = false;
        player.SendAckSwapSubWeapon();
    }
    const auto id = static_cast<std::uint32_t>(touch.m_nBoxId);
    // Written as a negated <= so that a distance that isn't a number fails too. A box 300 off
    // along one ground axis and 250 along the other is about 391 away and within reach; 300 and
    // 300 give about 424, which is too far. A remove-only touch skips the distance and gets
    // nothing from GiveContents.
    if (!touch.m_bRemoveOnly && !(HorizontalDistance(player.GetPosition(), boxes->GetBoxSpotPosition(id)) <= kReach))
        return;
    // The kind stays a plain number until its range is checked, and only then becomes a BoxKind.
    // The checks rely on kBoxOfMode being the highest kind: a new kind placed after it would be
    // refused.
    const std::uint32_t kind = boxes->OnBoxPickedUp(id, player.tCharacterIndex, touch.m_bRemoveOnly);
    if (kind == kBoxNone || kind > kBoxOfMode)
        SendBoxTouchRefused(player.tCharacterIndex);
    else if (kind == kBoxOfMode)
        boxes->ApplySpecialBox(&player, touch);
    else if (!touch.m_bRemoveOnly)
        GiveContents(player, static_cast<BoxKind>(kind));
}

}  // namespace

bool CPlayerObj::OnTouchDistributionBox(MessageReader message) {
    GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX touch;
    // False is kept for a message that can't be read. A refused touch, or a game type without
    // boxes, still returns true.
    if (!touch.Read(message)) return false;
    CheckMessageSequence(touch.m_nSequence);
    if (IsTransformationGameType(GetGameType()))
        TakeSupplyBox(*this, touch.m_nBoxId);
    else if (IsAIGameType(GetGameType()))
        TakeDropBox(*this, touch);
    return true;
}
