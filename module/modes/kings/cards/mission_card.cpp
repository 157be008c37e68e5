// What all cards do, as long as their kinds say nothing else.
#include "modes/kings/cards/mission_card.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/kings/cards/card_steps.h"
#include "modes/kings/objects/object_manager.h"
#include "modes/kings/player.h"
#include "modes/kings/points.h"
#include "modes/kings/rule.h"
#include "protocol/kings.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>
#include <string>

namespace {

// Indexed by kind, so the order must follow the kinds' numbers. The names become parts of script
// value names, and changing one here makes the card look for other settings. A list that is too
// short would still compile, with null pointers at its end.
constexpr const char* kNames[kMissionCardKinds] = {"Default",
                                                   "Grenade",
                                                   "Throwbomb",
                                                   "Specialaction",
                                                   "Mate",
                                                   "C4Defuse",
                                                   "ThrowAxe",
                                                   "GetItem",
                                                   "ShootFixedTarget",
                                                   "ShootFloatTarget",
                                                   "DeathJump",
                                                   "RockPaperScissors",
                                                   "SpeedSpecialAction",
                                                   "ShootMoveTarget",
                                                   "CubeCube",
                                                   "RandomCard",
                                                   "MateJump",
                                                   "ShootNumberTarget",
                                                   "LaserTrap"};

KingsRole GetRoleOf(HOBJECT character) { return GetKingsRole(FindCharacterById(character)); }

}  // namespace

const char* GetMissionCardName(int kind) {
    // An empty string rather than null, since callers build a std::string from the result.
    return kind >= 0 && kind < kMissionCardKinds ? kNames[static_cast<std::size_t>(kind)] : "";
}

void GetScriptCount(const std::string& name, int& count, int most) {
    GetScriptInt(name, count);
    // Only the upper end is limited; a negative count passes through. With a most of 5, a script's
    // 8 is logged and becomes 5.
    if (count <= most) return;
    PrintLog(PrintLevel::Error, "The scripts' %s is %d, and can't be more than %d", name, count, most);
    count = most;
}

CMissionCard::~CMissionCard() = default;

void CMissionCard::ReadScriptData() {
    const std::string name = GetMissionCardName(m_nKind);
    // When this is off, the points below aren't read and may be left from before. That does no
    // harm, because PlaceCardPlayers looks at the same flag first.
    GetScriptInt("Kings_UseMissionCardRespawn_" + name, m_bPlacesPlayers);
    if (m_bPlacesPlayers) {
        GetScriptInt("Kings_CommanderRespawnInfo_" + name, m_nCommanderPoint);
        ReadMissionPoints("Kings_FollowerRespawnInfo_" + name, m_FollowerPoints);
    }
    GetScriptInt("Kings_UseSubMissionCardLevel_" + name, m_bHasSubLevel);
    // The script's function writes over the level that came from the table's row, so the row must
    // be filled in before this.
    if (m_bHasSubLevel) CallScriptFunction("Kings_GetSubMissionCardLevel_" + name, m_nLevel);
}

// ---- Before a mission

void CMissionCard::ApplyCardWeapons(int player) {
    GamePlayer_KingsMode* const character = FindKingsPlayer(GetCharacterInSlot(player));
    // Followers who have already been judged have another role, and get nothing.
    if (!character || !IsOneOf(character->m_nRole, kKingsCommander, kKingsFollower)) return;
    const CardLoadout& loadout = character->m_nRole == kKingsCommander ? m_Commander : m_Follower;
    // kKeep leaves a slot alone, while kEmpty is handed on as no weapon. With kOnlyBlade, slots 0,
    // 1, 3, 4 and 5 are emptied, and 2, 6 and 7 stay as they are.
    for (std::size_t slot = 0; slot < loadout.m_nItems.size(); ++slot)
        if (loadout.m_nItems[slot] != CardLoadout::kKeep)
            character->GiveSlotWeapon(static_cast<int>(slot), loadout.m_nItems[slot], loadout.m_bKnife);
    // A loadout without a slot to take in hand ends here, so its m_bNoRandomKnife has no effect.
    if (loadout.m_nWeaponSlot == CardLoadout::kNoSlot) return;
    // The slots are filled by now, so what he takes in hand is the card's weapon, and the client
    // is told of the final state.
    character->TakeSlotInHand(loadout.m_nWeaponSlot);
    character->TellWeapons();
    character->SendThrowingKnifeMode(loadout.m_bKnife);
    // EndMission lifts this again with ResumeRandomKnife.
    character->SuspendRandomKnife(loadout.m_bNoRandomKnife);
}

void CMissionCard::PlaceCardPlayers() {
    // Without the flag this step moves nobody.
    if (m_bPlacesPlayers) PlaceCommanderAndFollowers(m_nCommanderPoint, m_FollowerPoints, StoreView::Yes);
}

// ---- The mission

void CMissionCard::StartMission() {
    // The spots belong to the rule, which all cards share, so those of an earlier mission would
    // otherwise still be there.
    GameRule_KingsMode::GetInstance().m_JumpSpots.clear();
    for (GamePlayer_KingsMode* const player : GetKingsPlayers()) {
        // A kind that counts shots overrides KeepsUnlimitedAmmo; EndMission turns the unlimited
        // ammunition on again for everybody, whatever the kind answered.
        player->m_bUnlimitedAmmo = KeepsUnlimitedAmmo();
        player->ClearBuffIds();
    }
}

void CMissionCard::EndMission() {
    CMissionCard::ClearObjects();  // what a kind clears beside them it still needs
    for (GamePlayer_KingsMode* const player : GetKingsPlayers()) {
        player->m_bUnlimitedAmmo = true;
        player->ClearBuffIds();
        player->ResumeRandomKnife();
    }
}

void CMissionCard::ClearObjects() {
    if (m_pObjects) m_pObjects->RemoveAllObjects();
}

bool CMissionCard::IsMissionOver() {
    // True as well when there are no followers at all, so a mission nobody is left to play ends by
    // itself. Those who have already been given the role of succeeded or failed no longer hold it
    // up.
    return std::ranges::none_of(GetKingsCharacters(kKingsFollower), &CCharacter::IsAlive);
}

void CMissionCard::AwardPoints() {
    // Works from the roles that JudgeResults has set, so that has to come first. A follower whose
    // role is unchanged gets nothing and doesn't count for the commander.
    CKingsPointMgr& book = CKingsPointMgr::GetInstance();
    CCharacter* commander = nullptr;
    int failed = 0;
    for (CCharacter* const character : GetKingsUserCharacters()) {
        switch (GetKingsRole(character)) {
            case kKingsSucceeded: book.AddPoints(character, kKingsPointMissionSuccess, 1); break;
            case kKingsFailed:
                book.AddPoints(character, kKingsPointMissionFail, 1);
                ++failed;
                break;
            case kKingsCommander: commander = character; break;
            default: break;
        }
    }
    // Comes after the loop because the commander may stand in the list before followers who
    // failed. With two successes and three failures, each follower gets an entry of 1 and the
    // commander one of 3.
    book.AddPoints(commander, kKingsPointBlockSuccess, failed, true);
}

void CMissionCard::JudgeByLife() {
    // Judging changes the role, so a second call finds no followers and alters nothing.
    for (CCharacter* const follower : GetKingsCharacters(kKingsFollower))
        SetKingsRole(follower, follower->IsAlive() ? kKingsSucceeded : kKingsFailed);
}

// ---- Hits

bool CMissionCard::IsRestrictedHit(CCharacter*, HOBJECT attacker, const DamageStruct&) {
    // Only the attacker's role matters, not who is hit. Hits by the commander go through at full
    // effect unless a kind overrides this.
    return GetRoleOf(attacker) == kKingsFollower;
}

bool CMissionCard::IsConvertedHit(CCharacter*, HOBJECT attacker, const DamageStruct&) {
    // Has a bearing only on hits that IsRestrictedHit holds back, so a kind that wants the
    // commander's hits to show without harm has to restrict them too.
    return m_bCommanderHit && GetRoleOf(attacker) == kKingsCommander;
}

bool CMissionCard::IsStunHit(CCharacter*, HOBJECT attacker, const DamageStruct&) {
    return m_bStun && GetRoleOf(attacker) == kKingsCommander;
}

// ---- Clients

void CMissionCard::OnClientLogIn(HCLIENT client) {
    if (m_pObjects) m_pObjects->OnClientLogIn(client);
}

void CMissionCard::OnClientLogOut(HCLIENT client, std::uint8_t player) {
    if (m_pObjects) m_pObjects->OnClientLogOut(client, player);
}

/// A change of bags leaves him the card's weapons. One that is refused must not fill them up again.
void CMissionCard::OnClientMessage(HCLIENT client, MessageReader message) {
    if (message.ReadBits(16) != MSG_CS_WEAR_SACK_REQ) return;
    const GamePlayer_KingsMode* const player = FindKingsPlayer(g_pCharacterMgr->GetCharacterByClient(client));
    if (player && player->m_bMayChangeBag) ApplyCardWeapons(player->tCharacterIndex);
}

void CMissionCard::SetStage(int stage) {
    // The message carries progress, goal and remaining stage time as they are now, so a kind must
    // set these before it calls this.
    m_nStage = stage;
    // The numbers are narrowed to 16 bits for the message. Without a round manager the time left
    // is sent as -1.
    SendToClient(Pack(MSG_SC_KINGS_MISSIONCARD_STAGE_CHANGE,
                      GAMEPROTO_SC_KINGS_MISSIONCARD_STAGE_CHANGE{
                          .m_nCard = m_nCardId,
                          .m_nStage = static_cast<std::int16_t>(m_nStage),
                          .m_nKind = static_cast<std::int16_t>(m_nKind),
                          .m_nLevel = static_cast<std::int16_t>(m_nLevel),
                          .m_nProgress = static_cast<std::int16_t>(m_nProgress),
                          .m_nGoal = static_cast<std::int16_t>(m_nGoal),
                          .m_fStageTimeLeft = m_fStageTimeLeft,
                          .m_fTimeLeft = g_pRoundMgr ? g_pRoundMgr->m_fRoundTimeLeft : -1}),
                 {});
}

void CMissionCard::SendScoreInfo(int player, int score) const {
    // The index is sent in one byte, where -1 would arrive as player 255.
    if (player < 0 || player >= kMaxPlayers) return;
    SendToClient(Pack(MSG_SC_KIGNS_MISSIONCARD_SCORE_INFO,
                      GAMEPROTO_SC_KIGNS_MISSIONCARD_SCORE_INFO{.m_nScore = score,
                                                                .m_nPlayer = static_cast<std::uint8_t>(player)}),
                 {});
}
