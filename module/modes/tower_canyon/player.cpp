/*
 * Adds to a player of the AI modes what tower and canyon need: the defence weapon he has chosen, a
 * damage chart, values from his growth, and coins that revive team mates. Monsters report hits and
 * kills through OnDamageDealt and OnKill, which fill the chart and the match counters;
 * SendDamageChart joins the two and sends them. What belongs to one match lies in AI3PlayerMatch
 * and is reset as a whole. Most overrides call the base class as well, and whether they do so
 * before or after their own work matters where both look at the same state.
 */
#include "modes/tower_canyon/player.h"

#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/lookups.h"
#include "data/item_bute.h"
#include "player/dispatch.h"
#include "player/function_items.h"
#include "protocol/ai_rounds.h"
#include "protocol/object_messages.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

REGISTER_CLASS(CAI3Base_PlayerController);

CAI3Base_PlayerController::CAI3Base_PlayerController() {
    m_DefenceSystem.m_nMode = kModeTower;
    m_fEndGameCountdown = kNoRespawn;
}

// --- From life to life

void CAI3Base_PlayerController::ResetAIMode() {
    CAIModePlayerControllerEx::ResetAIMode();
    // Assigning a fresh value puts back each field of that base, so a field added there needs no
    // line here. m_nRespawnTime isn't part of it and isn't touched by this.
    static_cast<AI3PlayerMatch&>(*this) = {};
    m_Chart.Reset();
}

void CAI3Base_PlayerController::OnMatchStart() {
    CAIModePlayerControllerEx::OnMatchStart();
    m_Chart.Start(tCharacterIndex);
}

void CAI3Base_PlayerController::OnUpdated() {
    CAIModePlayerControllerEx::OnUpdated();
    m_Chart.Update();
}

void CAI3Base_PlayerController::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Has to come before the base call, which may change m_bAlive. A call for a dead or immortal
    // player leaves his placed weapons standing.
    if (m_bAlive && !m_bImmortal) m_DefenceSystem.RemoveAllPlaced();
    CAIModePlayerControllerEx::OnDeath(killer, blow);
}

void CAI3Base_PlayerController::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    CAIModePlayerControllerEx::Respawn(nano, option, respawnCode);
    ResetDefenceWeapons();
    m_Chart.Start(tCharacterIndex);
}

void CAI3Base_PlayerController::AdjustRespawnTime(float& seconds) {
    constexpr int kRespawnTime = 6;
    // Growth shortens the wait, but not below zero: 7.5 seconds with a growth of 2 leave 5.5. The
    // whole seconds, here 5, are kept for SendReviveCountdown and GetRoomTimeValue.
    seconds = std::max(seconds - static_cast<float>(GetGrowth(kRespawnTime)), 0.0f);
    m_nRespawnTime = TruncateToInt32(seconds);
}

void CAI3Base_PlayerController::SendReviveCountdown(int seconds, HCLIENT client) {
    // Of the negative values, -1 alone asks for the whole wait; others become 0, as the field in
    // the message is unsigned and has 16 bits.
    const int shown = seconds == -1 ? m_nRespawnTime : std::max(seconds, 0);
    SendToClient(Pack(MSG_SC_AI3_3RDPLAYER_RESURRECTION_TIME,
                      GAMEPROTO_SC_DECREASE_ALLBASELIFE{.m_nPlayer = tCharacterIndex,
                                                        .m_nSeconds = static_cast<std::uint16_t>(shown)}),
                 client);
}

bool CAI3Base_PlayerController::IsAboveRoomLimit(int entry) const {
    constexpr int kLateLevel = 12;
    return entry >= kLateLevel && HasDifficultyInGroupOf5();
}

// --- Growth and health

int CAI3Base_PlayerController::GetGrowth(int kind) const {
    const auto* const growth = GetSystem<CAIGrowSystem>();
    return growth ? growth->GetValue(kind) : 0;
}

/// The shield takes a part of what it keeps away; what it can't take hurts after all.
void CAI3Base_PlayerController::AbsorbByShield(int damageType, int& damage) {
    // The float literal is slightly less than 0.7 and stays so in the double, which shows after
    // truncation: 100 becomes 69, not 70. Writing 0.7 without the f would change results.
    constexpr double kShare = 0.7f;
    if (m_nShield <= 0 || damageType > kDamageExplosion) return;
    damage = TruncateToInt32(damage * kShare);
    // The cost comes from the damage already reduced. A hit of 100 leaves 69 and costs 48: a
    // shield of 50 keeps 2, while a shield of 30 falls to 0 and the missing 18 raise the damage to
    // 87.
    const int cost = TruncateToInt32(damage * kShare);
    damage += std::max(cost - m_nShield, 0);
    m_nShield = std::max(m_nShield - cost, 0);
}

bool CAI3Base_PlayerController::AddHealthCapped(int amount) {
    const bool isHurt = m_nHealth >= 0 && m_nHealth < m_nMaxHealth;
    // The clamp also works when nothing is added: health above the maximum is cut down to it. The
    // upper bound is kept at 0 or more, since clamp needs bounds in order. 90 of 100 plus 30 gives
    // 100 and true; a full 100 stays and gives false.
    m_nHealth = std::clamp(isHurt ? CappedSum(m_nHealth, amount) : m_nHealth, 0, std::max(m_nMaxHealth, 0));
    return isHurt;
}

void CAI3Base_PlayerController::OnHealGiven(int health) {
    // The healing base has no damage to show, so what it heals goes into the same counter.
    if (m_DefenceSystem.IsAI3Selected(kDefenceHealingBase))
        m_nDefenceWeaponDamage = CappedSum(m_nDefenceWeaponDamage, health);
}

// --- His own defence weapon

void CAI3Base_PlayerController::CreateSystems() {
    AddSystem("CAIFuelAutoCharging");
    CAIModePlayerControllerEx::CreateSystems();
}

void CAI3Base_PlayerController::SetupDefenceWeapon() {
    const UserInfo* const user = GetPresentUser(tCharacterIndex);
    const std::size_t choice = user ? user->nDefenceWeaponType : 0;
    // A number beyond the table falls back to the sentry gun, and so does a missing user, as his 0
    // is the first entry. The charging time sent below belongs to the kind chosen here.
    const int kind = choice < kAI3DefenceWeapons.size() ? kAI3DefenceWeapons[choice] : kDefenceSentryGun;
    m_DefenceSystem.SetAI3Selected(kind);
    TellCharging(Pack(FuelRateNotice{.m_fSeconds = m_DefenceSystem.GetAI3CoolTime(*this, kind)}));
}

void CAI3Base_PlayerController::ResetDefenceWeapons() {
    m_DefenceSystem.RemoveAllPlaced();
    // While he holds the item, its charge isn't reset; what he has placed goes in either case.
    if (!HoldsSpecialItem()) TellCharging(Pack(kNoticeFuelReset));
}

void CAI3Base_PlayerController::OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    // The weapon in his hands is ended before the base handles the sack.
    if (m_bAlive && HoldsSpecialItem()) OnDefenceWeaponExpired();
    CAIModePlayerControllerEx::OnMsgWearSackReq(request);
}

bool CAI3Base_PlayerController::IsOwnDefenceWeapon(std::uint16_t weaponId) const {
    return IsSpecialItem(weaponId) && m_DefenceSystem.IsAI3Selected(GetSpecialItemKind(weaponId));
}

// --- What he does to monsters

void CAI3Base_PlayerController::OnDamageDealt(const DamageStruct& hit) {
    // Truncated first, so a hit of 0.9 counts for nothing, and the chart and both counters add up
    // the same whole numbers.
    const int amount = TruncateToInt32(hit.m_fDamageAmount);
    if (amount <= 0) return;
    m_Chart.AddDamage(amount);
    m_nMissionDamage = CappedSum(m_nMissionDamage, amount);
    if (IsOwnDefenceWeapon(hit.m_tWeaponType)) m_nDefenceWeaponDamage = CappedSum(m_nDefenceWeaponDamage, amount);
}

void CAI3Base_PlayerController::OnKill(std::uint16_t weaponId) {
    m_Chart.AddKill();
    if (IsOwnDefenceWeapon(weaponId)) ++m_nDefenceWeaponKills;
}

/// What defence weapons do, all earn together.
bool CAI3Base_PlayerController::ShareSpecialItemScore(std::uint16_t weaponId, int damage, bool score) {
    if (!IsSpecialItem(weaponId)) return false;
    const int players = CountPeople(PlaysInMatch);
    // Still true, as the hit came from a special item; leaving here also keeps the division below
    // from dividing by zero.
    if (players == 0) return true;
    // Whole shares, at least 1: 1000 damage among 3 players gives 333 each, and 2 among 4 still
    // gives 1 each.
    const int share = std::max(damage / players, 1);
    ForEachPerson(PlaysInMatch, [&](CCharacter& player) {
        player.AddTotalKillScoreFromGivenDamage(share, true, score);
        player.SendAIScore();
    });
    return true;
}

void CAI3Base_PlayerController::SendDamageChart() {
    const UserInfo* const user = GetPresentUser(tCharacterIndex);
    // For a computer player or an absent user the chart keeps the weapon it has. The counters
    // below are copied just before sending, because they are counted outside the chart.
    if (user && !user->bComputer) m_Chart.m_nDefenceWeapon = user->nDefenceWeaponType;
    m_Chart.m_nDefenceWeaponUses = m_nDefenceWeaponUses;
    m_Chart.m_nDefenceWeaponKills = m_nDefenceWeaponKills;
    m_Chart.m_nDefenceWeaponDamage = m_nDefenceWeaponDamage;
    m_Chart.Send(m_hClient);
}

void CAI3Base_PlayerController::SendDamageSiteEffect(int effect, int value) const {
    MessageWriter notice = Pack(MSG_SC_AI3_DAMAGESITE_EFFECT);
    notice.WriteBits(static_cast<std::uint32_t>(effect), 32);
    notice.WriteBits(static_cast<std::uint32_t>(value), 32);
    g_pServer->SendToClient(notice, m_hClient, Delivery::Guaranteed);
}

// --- Coins that bring somebody back

void CAI3Base_PlayerController::OnMessage(HOBJECT player, MessageReader message) {
    static constexpr ClientRequest kRequests[] = {
        {MSG_CS_AI3_RESURRECTION_REQ, Answer<&CAI3Base_PlayerController::OnResurrectionCoin>,
         kReportBroken | kCheckSequence | kSkipBroken | kOfPlayers},
    };
    // The number is read from a copy, so the base gets the message unread when the table has no
    // entry for it.
    MessageReader body = message;
    const auto number = static_cast<std::uint16_t>(body.ReadBits(16));
    if (!HandleRequest(kRequests, *this, number, body)) CAIModePlayerControllerEx::OnMessage(player, message);
}

/// A team mate who is out of lives, and hasn't given up.
bool CAI3Base_PlayerController::CanRevive(int slot) const {
    // The range is checked before the slot is used as an index below. g_pRoundMgr must exist;
    // OnResurrectionCoin has made sure of that before it asks.
    if (slot < kFirstAIModeSlot || slot > kLastAIModeSlot || slot == tCharacterIndex) return false;
    const RespawnInfo& record = g_pRoundMgr->m_RespawnInfo[slot];
    return IsInWorld(slot) && record.m_bDead && IsOutOfLives(record) && record.m_fReviveCountdown > 0;
}

void CAI3Base_PlayerController::OnResurrectionCoin(const GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ& request) {
    if (m_bLentWeapon || !g_pRoundMgr) return;
    m_bFuncItemUsed = false;
    // The ticket concerns the sender's own respawn, so the slot named in the request plays no
    // part.
    if (GetRoomInfo()->bStartWithAnyPlayer && request.m_nItemId == kRespawnTicket)
        return g_pRoundMgr->SetTimeToRespawn(tCharacterIndex, 1, CRoundMgr::kRespawnTimeNano);
    const ItemBute* const item = GetItemBute(request.m_nItemId);
    // The item must be a counted one with the revive effect, and its target a mate who can be
    // revived. With a limit of 3, a count of 3 already refuses.
    if (!item || item->CountType == 0 || item->GetEffectCode() != kUseRevive || !CanRevive(request.m_nPlayer) ||
        m_nFuncItemUses >= GetRoomInfo()->nReviveLimit)
        return;
    // The count is clamped to the size of the array, so the view can't reach past its end. An
    // entry used up to 0 is passed over in the search.
    const std::span entries = std::span(m_aInventory).first(std::clamp(m_nInventoryCount, 0, kOwnedItemCount));
    const auto coin = std::ranges::find_if(
        entries, [&](const OwnedItem& entry) { return entry.nId == request.m_nItemId && entry.nCount != 0; });
    if (coin == entries.end()) return;
    // UseFunctionItem is given no slot, so the target has to be stored before the call.
    m_nFuncItemTarget = static_cast<std::int8_t>(request.m_nPlayer);
    g_pRoundMgr->SetRespawnSlotState(tCharacterIndex, static_cast<std::uint8_t>(request.m_nPlayer));
    UseFunctionItem(*this, *coin, true);
}

/// Others he revives with the request above, wherever they lie.
bool CAI3Base_PlayerController::OnUseFuncItem(const ItemBute& item) {
    const RespawnInfo* const record = g_pRoundMgr ? g_pRoundMgr->GetRespawnInfo(tCharacterIndex) : nullptr;
    // Used the common way, a revive item works for its owner alone, and only while he is dead and
    // out of lives. Other items skip this test and go straight to the base.
    if (item.GetEffectCode() == kUseRevive && (m_bAlive || !record || !IsOutOfLives(*record))) return false;
    return CAIModePlayerControllerEx::OnUseFuncItem(item);
}
