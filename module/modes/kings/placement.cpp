// Stages that bring everybody back to life, put him in his place and say what he may wear.

#include "modes/kings/map_point.h"
#include "modes/kings/player.h"
#include "modes/kings/rule.h"
#include "modes/kings/start_points.h"
#include "player/slot_weapon.h"
#include "protocol/kings.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

namespace {

/// The melee weapon stays, everything else goes; `bag` gives the two guns, null for none.
void ArmForPenalty(GamePlayer_KingsMode& player, const WeaponBag* bag) {
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        if (slot == kTargetSlotMelee) continue;
        // Counts on the primary and secondary slots coming first; the slot number is also the
        // index into the bag.
        const bool isGun = bag && slot <= kTargetSlotSecondary;
        player.GiveSlotWeapon(slot, isGun ? bag->anWeapon[static_cast<std::size_t>(slot)] : kNoWeapon, false);
    }
    // Without a bag the primary slot is empty, so the call returns false and he takes the melee
    // weapon in hand.
    if (!player.TakeSlotInHand(kTargetSlotPrimary)) player.TakeSlotInHand(kTargetSlotMelee);
    player.TellWeapons();
}

}  // namespace

void GameRule_KingsMode::RespawnAllForStage(bool throwables) {
    if (!g_pRoundMgr) return;
    // Shuffled once, before the first respawn, so the order holds for everybody in the loop.
    if (m_pStartPoints) m_pStartPoints->ShuffleStartSlots();
    for (CCharacter* const character : GetKingsCharacters()) {
        RespawnInfo* const record = g_pRoundMgr->GetRespawnInfo(character->tCharacterIndex);
        const KingsMember* const member = FindKingsMember(character);
        // Those who aren't ready or still wait for their part are left as they are, dead or alive.
        if (!member || !record || !record->m_bReady || member->m_nRole == kKingsWaiting) continue;
        StartBuyTime(*g_pRoundMgr, character->tCharacterIndex);
        record->m_bDead = false;
        record->m_bInRound = true;  // also who has come after its start
        // People get their stage weapons back before they respawn; computer players have no such
        // loadout and just respawn.
        if (GamePlayer_KingsMode* const player = FindKingsPlayer(character)) {
            player->RestoreStageLoadout();
            player->PrepareStageRespawn(throwables);
        } else {
            character->Respawn(false, 0, -1);
        }
    }
}

// ---- Places. Who has none stays where he is.

void GameRule_KingsMode::FaceCenterPoint() {
    const KingsMapPointRecord* const center = FindKingsPoint(m_Settings.m_nCenterPoint);
    if (!center) return;
    // The direction runs from each character to the center: from x 100 to a center at x 400 it is
    // 300 along x.
    for (CCharacter* const character : GetKingsCharacters())
        TurnKingsCharacter(*character, center->m_vPosition - character->GetPosition(), StoreView::Yes);
}

void GameRule_KingsMode::PlaceKingAndSubjects() {
    PlaceAround(kKingsKing, m_Settings.m_nKingPoint, m_Settings.m_FollowerPoints, GetKingsUserCharacters(),
                StoreView::Yes);
    // Sent after the placing, so the king and his subjects already stand at their points.
    SendToClient(Pack(MSG_SC_KINGS_SELECTEDKING), {});
}

// ---- What they may wear

void GameRule_KingsMode::UpdateLoadoutPermission() {
    const bool isFight = IsOneOf(m_nStage, kKingsCommanderPreparation, kKingsCommanderFight, kKingsCandidatePreparation,
                                 kKingsBlockerFight, kKingsBlockerAnnouncement, kKingsKingFight);
    for (GamePlayer_KingsMode* const player : GetKingsPlayers()) {
        // The stage decides for everybody except the commander during kKingsPreparation. That
        // stage isn't in the list above, so the others may not change bags in it.
        if (m_nStage != kKingsPreparation || player->m_nRole != kKingsCommander)
            player->m_bMayChangeBag = isFight;
        else if (const CMissionCard* const card = m_Cards.SetupCard(m_Cards.GetOfferedCardId(m_nChosenOffer)))
            player->m_bMayChangeBag = card->m_nKind == kCardCubeCube;
    }
}

/// Who has failed has nothing but his knife.
void GameRule_KingsMode::ArmPenaltyStage() {
    for (GamePlayer_KingsMode* const player : GetKingsPlayers()) {
        // Buffs go for everybody, also for those whose weapons stay untouched below.
        player->ClearBuffIds();
        const UserInfo* const user = GetPresentUser(player->tCharacterIndex);
        // The bag number is checked before it serves as an index. Whoever has no user record or no
        // valid bag keeps the weapons he has, unless he has failed.
        if (player->m_nRole == kKingsFailed)
            ArmForPenalty(*player, nullptr);
        else if (user && player->m_nBag >= 0 && player->m_nBag < kBagCount)
            ArmForPenalty(*player, &user->tBag[static_cast<std::size_t>(player->m_nBag)]);
    }
}
