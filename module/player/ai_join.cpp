// Matches against monsters: what a player who comes late is given and told, and the points that hits on monsters earn.

#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/skill.h"
#include "character/achievements.h"
#include "character/character_mgr.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "protocol/match_course.h"
#include "protocol/player_motion.h"
#include "protocol/round.h"
#include "protocol/sender_notices.h"
#include "protocol/server_app.h"
#include "protocol/weapon.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <span>

namespace {

// Both the ceiling for boost points and the amount given to somebody who joins at a late stage.
constexpr int kMaxBoostPoints = 10000;

// The point that gives the height at which paths run, and how far above it that is.
constexpr int kHeightPoint = 10000;
constexpr double kPathHeight = 132.0;
constexpr float kBodyHeight = 42.1f;

float GetAttackBonusRate() { return FindAILevel(GetRoomInfo()->nAILevel).Real("attack_bonus_rate"); }

// The percentage that the first boost item among the player's belongings adds, or 0 without a user
// or such an item. The inventory count is clamped to the array's size, so the search can't run
// past its end.
std::uint32_t GetItemPercentage(const CPlayerObj& player) {
    const UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
    if (!user) return 0;
    const auto items = std::span(user->tItem).first(std::clamp(player.m_nInventoryCount, 0, kOwnedItemCount));
    const auto item = std::ranges::find(items, kUseBoostPoints, &OwnedItem::nType);
    return item != items.end() ? static_cast<std::uint32_t>(item->nValue) : 0;
}

void DescribeBonusLevel(HCLIENT client) {
    const BonusLevel* const level = g_pRoundMgr ? g_pRoundMgr->m_pBonusLevel : nullptr;
    // A level that is active but hasn't started is announced without the time left; that follows
    // below only once it has started.
    if (!level || !level->m_bActive) return;
    GAMEPROTO_SC_AI_BONUS_LEVEL_START notice{.m_nTime = TruncateToInt32(level->m_fBaseTime),
                                             .m_nValue = level->m_nValue,
                                             .m_nNumber = static_cast<std::uint8_t>(level->m_nSequence)};
    g_pServer->SendToClient(Pack(MSG_SC_AI_BONUS_STAGE_START, notice), client, Delivery::Guaranteed);
    if (level->m_bStarted) g_pRoundMgr->SendBonusTimeLeft(false, true, false);  // all would take it for the start
}

/// On defence maps, in the tower and in the canyon, the time of the round comes without it.
void DescribeHealth(HCLIENT client) {
    ForEachPlayer(IsLiving, [=](const CCharacter& player) {
        GAMEPROTO_SC_HPINFO notice{.m_hObject = player.m_hObject, .m_nHealth = player.m_nHealth};
        g_pServer->SendToClient(Pack(MSG_SC_HP_INFO, notice), client, Delivery::Guaranteed);
    });
}

void DescribeSkills(HCLIENT client) {
    if (!g_pAIServerObjectManager) return;
    for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects) {
        const auto* const monster = AsMonster(object);
        // A monster may have no current skill, or one that is no longer active; neither is told to
        // the newcomer.
        Skill* const skill = monster ? monster->m_pCurrentSkill : nullptr;
        if (skill && skill->m_bActive) skill->SendUsedSkill(client);
    }
}

/// Effects on the weapons that others have in hand.
void DescribeWeaponEffects(HCLIENT client) {
    for (const CCharacter* const other : g_pCharacterMgr->GetSlots()) {
        const WeaponBute* const weapon = other && other->m_pWeapon ? other->m_pWeapon->m_pRecord : nullptr;
        // Empty slots, empty hands and weapons without an effect need no notice.
        if (!weapon || std::string_view(weapon->QVAttachEffect).empty()) continue;
        GAMEPROTO_SC_ATTACH_QVWEAPON_FX notice{.m_nPlayer = other->tCharacterIndex,
                                               .m_Effect = weapon->QVAttachEffect,
                                               .m_Socket = weapon->QVAttachSocketName,
                                               .m_bFlag = true};
        g_pServer->SendToClient(Pack(MSG_SC_ATTACH_QVWEAPON_FX, notice), client, Delivery::Guaranteed);
    }
}

}  // namespace

// Turns points for a hit into boost points. With 100 points, a rate of 0.5, an item of 20 percent
// and 1000 points so far, the hit is worth 150, the item adds 30, and the total is 1000 + 30 + 150
// = 1180. Negative points and other game types change nothing.
void CPlayerObj::ApplyAttackBonus(int points) {
    if (points < 0 || !IsAIGameType(GetGameType())) return;
    points = TruncateToInt32(static_cast<double>(GetAttackBonusRate()) * points + points);
    double total = m_Boost.m_nPoints;
    // The item's share is taken before the achievement raises the points, so the two bonuses don't
    // multiply each other.
    total = TruncateToInt32(total + GetItemPercentage(*this) / 100.0 * points);
    if (m_pAchieve->GetFlag(kAchieveBoost))
        points = TruncateToInt32(ApplyStatBonusByType(*m_pAchieve, kAchieveBoost, static_cast<float>(points)));
    // While the boost is active nothing is saved up and the points stay at 0. The sum is clamped
    // as a double before it becomes an int, so large values can't overflow.
    m_Boost.m_nPoints =
        m_Boost.m_bActive ? 0 : static_cast<int>(std::clamp<double>(total + points, 0, kMaxBoostPoints));
    // The gauge repeats the points and must be set whenever they change, also when they go to 0.
    m_fRoundKickGauge = static_cast<float>(m_Boost.m_nPoints);
}

// Somebody who joins at one of the four late stages gets the full boost at once. In the arena and
// the final stage the height correction is sent as well and switched on in the object manager.
void CPlayerObj::InitAIModeJoinBonus() {
    const HostRow map = FindAIMap();
    if (!map) return;
    const int stage = map.Int("stage_kind");
    if (IsOneOf(stage, kStageFalling, kStageBackground, kStageArena, kStageFinal)) ApplyAttackBonus(kMaxBoostPoints);
    if (!IsOneOf(stage, kStageArena, kStageFinal)) return;
    SendCorrectionY();
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->m_bCorrectionY = true;
}

// Goes to all clients, not just to the newcomer. The same height is kept in the object manager, so
// the server and the clients work with one value.
void CPlayerObj::SendCorrectionY() {
    const AIRespawnPointData* const point =
        g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindRespawnPoint(kHeightPoint) : nullptr;
    if (!point) return;
    // The point's height plus 132 less 42.1: a point at 500 gives 589.9.
    const auto height = static_cast<float>(point->m_vPosition.y + kPathHeight - kBodyHeight);
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->m_fCorrectionY = height;
    g_pServer->SendToAllClients(Pack(MSG_SC_CORRECTION_Y, GAMEPROTO_SC_CORRECTION_Y{.m_fHeight = height}),
                                Delivery::Guaranteed);
}

// Bonus level and health come first because they need no map entry; without one, the rest is left
// out.
void CPlayerObj::SendAIModeStateToJoiner() {
    if (!IsAIGameType(GetGameType())) return;
    DescribeBonusLevel(m_hClient);
    DescribeHealth(m_hClient);
    const HostRow map = FindAIMap();
    if (!map) return;
    // Only the boss level of this stage has the gray screen, so both conditions must hold.
    if (map.Int("stage_kind") == kStageGray && GetRoomInfo()->nAILevel == kBossLevel)
        g_pServer->SendToClient(Pack(MSG_SC_GRAY_SCREEN_BY_INSERT), m_hClient, Delivery::Guaranteed);
    DescribeSkills(m_hClient);
    DescribeWeaponEffects(m_hClient);
}

// When somebody joins, the others who are alive are healed completely, and the players among them
// are told who came. The newcomer himself is passed over.
void CPlayerObj::AnnounceIntrusion() {
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        CCharacter* const other = g_pCharacterMgr->GetCharacter(slot);
        if (!other || !other->m_bAlive || other == this) continue;
        other->SetHealth(other->m_nMaxHealth);
        ShowHealing(*other);
        auto* const player = dynamic_cast<CPlayerObj*>(other);
        // Others in these slots have been healed by now, but only a CPlayerObj has a client to
        // notify.
        if (!player) continue;
        player->SendAIScore();
        GAMEPROTO_SC_INTRUSION_INFO notice{.m_nPlayer = tCharacterIndex};
        g_pServer->SendToClient(Pack(MSG_SC_INTRUSION_INFO, notice), player->m_hClient, Delivery::Guaranteed);
    }
}

// The counterpart to AnnounceIntrusion: this one goes to the newcomer himself and gives him the
// room's current level.
void CPlayerObj::SendIntrusionCurrentRound() {
    GAMEPROTO_SC_INTRUSION_CURRENT_ROUND notice{.m_nPlayer = tCharacterIndex, .m_nLevel = GetRoomInfo()->nAILevel};
    g_pServer->SendToClient(Pack(MSG_SC_INTRUSION_CURRENTROUND, notice), m_hClient, Delivery::Guaranteed);
}

// Sends the user number in 32 bits and then a single set bit; the receiver has to read them in
// that order and with those widths. If the user is no longer present, the message still goes out,
// with 0 as the number.
void CPlayerObj::ReportJoinToServerApp() {
    const UserInfo* const user = GetPresentUser(tCharacterIndex);
    MessageWriter message = Pack(AppNotice::LateJoin);
    message.WriteBits(user ? static_cast<std::uint32_t>(user->nUserNumber) : 0, 32);
    message.WriteBits(1, 1);
    g_pServer->SendToServerApp(message);
}
