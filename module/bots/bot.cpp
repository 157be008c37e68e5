// A bot's life, from frame to frame.
#include "bots/bot.h"

#include "bots/aim.h"
#include "bots/animation.h"
#include "bots/controller.h"
#include "bots/jump.h"
#include "bots/map_info.h"
#include "bots/path_util.h"
#include "bots/table_agent.h"
#include "character/find_character.h"
#include "character/weapon_steps.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/armor.h"
#include "equipment/weapon.h"
#include "protocol/ai.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <utility>

REGISTER_CLASS(AIServerObject_Bot);

namespace {

constexpr int kBotObject = 2;            // "m_eAIObjectType"
constexpr float kUpdateInterval = 0.1f;  // seconds
constexpr float kRunSpeed = 970;
constexpr float kRunSpeedGain = 1500;  // in a second
constexpr float kLongProtection = 30;  // seconds; the rule ends it sooner
constexpr float kBodyHeight = 140;     // above the ground
constexpr float kFallenDepth = 200;    // below the level's lowest point
constexpr float kFatalDepth = 500;
constexpr int kKeptAttackKind = 10;  // of a fatal blow: the only one that clients show for bots

// The first throwable slot takes whatever IsThrowableSlot accepts; the other slots need an exact
// match.
bool FitsSlot(const WeaponBute& weapon, int slot) {
    return slot == kTargetSlotThrowable1 ? IsThrowableSlot(weapon) : weapon.TargetSlot == slot;
}

}  // namespace

AIServerObject_Bot::AIServerObject_Bot() {
    m_nCharacterKind = kCharacterComputer;
    m_eAIObjectType = kBotObject;
}

// Defined here because bot.h only declares the types of the parts, and unique_ptr needs them
// complete to delete them.
AIServerObject_Bot::~AIServerObject_Bot() = default;

void AIServerObject_Bot::InitialUpdate(void* data, float value, bool aiObject) {
    AIServerObjectBase::InitialUpdate(data, value, aiObject);
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindBot, kKindBot);
    m_pController = std::make_unique<AIObjectController_Bot>(*this);
    m_pAnimation = std::make_unique<BotAnimationController>(*this);
    m_pAim = std::make_unique<BotAimController>(*this);
    m_pJump = std::make_unique<AIBot::JumpController_Bot>(*this);
    m_pPathUtil = std::make_unique<AIObjectPathUtil_Bot>();
    // Comes last, when the other parts exist.
    m_pController->Init();
}

void AIServerObject_Bot::ReleaseParts() {
    // Without a controller Update returns early and IsInLife is false, which keeps later updates
    // and hits away from the parts.
    m_pController.reset();
    m_pAnimation.reset();
    m_pAim.reset();
    m_pJump.reset();
    m_pPathUtil.reset();
}

// ---- Ten times a second

bool AIServerObject_Bot::IsInLife(std::uint32_t life) const {
    // A matching respawn count matters as much as being alive: a bot that died and came back
    // within one step is alive, but in another life. The last test makes sure that the handle
    // still stands for this object.
    return m_bAlive && m_nRespawnCount == life && m_pController && g_pServer->ObjectOf(m_hObject) == this;
}

void AIServerObject_Bot::Update() {
    // Asked for before the early returns; otherwise a bot that waits between rounds, or lies dead,
    // would not be updated again.
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    if (!m_pController || (g_pRoundMgr && g_pRoundMgr->IsBetweenRounds())) return;
    const float seconds = g_pServer->FrameTime(m_hObject);
    // Speed that was lost comes back gradually: from 400, a tenth of a second adds 150 and gives
    // 550, up to the limit of 970.
    m_Walk.m_fRunSpeed = std::min(m_Walk.m_fRunSpeed + seconds * kRunSpeedGain, kRunSpeed);
    if (!m_bAlive) return UpdateBody();

    // Each step may end its life: a fall, or a round that its shot has decided.
    const auto then = [this, life = m_nRespawnCount](auto&& step) {
        if (IsInLife(life)) step();
    };
    // The controller goes first, so that the way and the burst its state asks for are already
    // acted on by the movement and fight steps below.
    then([&] { m_pController->Update(); });
    then([&] { m_pAim->Update(); });
    then([&] { m_pAnimation->Update(); });
    then([&] { UpdateSpawnProtection(seconds); });
    then([&] { UpdateMovement(seconds); });
    then([&] { CheckLowestHeight(); });
    then([&] { UpdateFight(); });
    then([&] { UpdateBlindness(seconds); });
    then([&] { UpdateArrival(); });
    then([&] { AIServerObjectBase::Update(); });
}

void AIServerObject_Bot::UpdateSpawnProtection(float seconds) {
    if (!m_bSuperMode) return;
    m_fSuperModeTime -= seconds;
    if (m_fSuperModeTime > 0) return;
    // Cleared before the message, so the end is logged once and later updates leave at the first
    // line.
    m_bSuperMode = false;
    PrintLogMsg(kLogSuperModeEnds);
}

void AIServerObject_Bot::UpdateBlindness(float seconds) { m_fBlindTime = std::max(m_fBlindTime - seconds, 0.0f); }

/// The clients are told where it lies. The object itself stays where it was.
void AIServerObject_Bot::UpdateBody() {
    const LTVector place = GetPosition();
    const std::optional<LTVector> ground = FindGround(place);
    // A body still more than 140 above the ground sends nothing yet. With the ground at 0, one at
    // 200 waits, while one at 120 is shown lying at 140, with no velocity.
    if (ground && place.y <= ground->y + kBodyHeight)
        SendVelocity(*ground + LTVector{0, kBodyHeight, 0}, {}, false, false, true);
}

void AIServerObject_Bot::CheckLowestHeight() {
    const LTVector place = GetPosition();
    // Depth grows downwards. With the lowest point at -100, a bot at -250 is 150 deep and left
    // alone, at -350 it is logged, and at -650, which is 550 deep, it dies.
    const float lowest = ABMapInfo::GetInstance().lowestY, depth = lowest - place.y;
    if (lowest == std::numeric_limits<float>::max() || !(depth > kFallenDepth)) return;  // nothing is known of the map
    PrintLog(PrintLevel::Information, "[Bot] AIServerObject_Bot::_CheckLowestPosY() - vPos.x:%f, vPos.y:%f, vPos.z:%f",
             place.x, place.y, place.z);
    if (depth > kFatalDepth) m_pController->ForceNoMoveDie();
}

// ---- A new life

void AIServerObject_Bot::LoadBotTableValues() {
    // Fills in just the wanted ids and keys. What the bot carries changes when GiveBotWeapons and
    // ApplyBotArmour read them at a respawn.
    const auto& tables = TableAgent::BotTableHostAgent::GetInstance();
    const int level = static_cast<int>(m_nBotLevel), weaponKey = static_cast<int>(m_nBotWeapon);
    for (int slot = 0; slot < std::ssize(m_anWeaponItem); ++slot)
        m_anWeaponItem[slot] = tables.PickWeaponItem(slot, level, weaponKey);
    for (int part = 0; part < std::ssize(m_anArmourKey); ++part)
        m_anArmourKey[part] = tables.GetArmourKey(level, weaponKey, part);
}

void AIServerObject_Bot::GiveBotWeapons() {
    for (int slot = 0; slot < std::ssize(m_anWeaponItem); ++slot) {
        const int item = m_anWeaponItem[slot];
        WeaponPlace& place = SlotsInUse(*this)[slot];
        const CWeapon* weapon = GetWeapon(place);
        // A weapon that is already the wanted one stays in place; making it again would put a new
        // object there for nothing.
        if (weapon && weapon->m_nWeaponId == item) continue;  // each respawn fills it again
        const WeaponBute* const record = GetWeaponBute(item);
        const bool fits = record && FitsSlot(*record, slot);
        // An id without a record, or one meant for another slot, leaves this slot empty, and what
        // was there before is no longer in it.
        place = fits ? CreateWeapon(static_cast<std::uint16_t>(item), tCharacterIndex) : kNoWeapon;
    }
}

void AIServerObject_Bot::ApplyBotArmour() {
    // Taken off first, so that pieces of the last life don't stay on beside the new ones.
    TakeArmorOff();
    for (const int key : m_anArmourKey) {
        const ItemBute* const item = key != -1 ? GetItemBute(static_cast<std::uint32_t>(key)) : nullptr;
        const std::int8_t armour = item ? AcquireArmor(static_cast<std::uint32_t>(key)) : kNoArmor;
        // An effect value of 200 is passed as 2, along with the number that AcquireArmor gave.
        // Pieces that it refused are skipped.
        if (armour != kNoArmor) SetStateByte(item->GetEffectValue() / 100, static_cast<std::uint8_t>(armour));
    }
}

void AIServerObject_Bot::BeginLife() {
    // Drops the target, the burst and whatever else the last fight left, before the controller
    // chooses a state below.
    m_Fight = {};
    m_Walk.m_Path.Clear();
    // Everything but the path goes back to its default. The temporary is complete before the
    // assignment, so the path can be moved out of the object that is being replaced.
    m_Walk = {.m_Path = std::move(m_Walk.m_Path)};  // which keeps its memory
    m_fBlindTime = 0;
    // The parts may be missing, before InitialUpdate or after ReleaseParts, hence the checks here
    // and in StandReady.
    if (m_pJump) m_pJump->Land();
    if (m_pController) m_pController->DecideNextState(kBotStateDefaultIdle, kBotRespawned);
}

void AIServerObject_Bot::StandReady() {
    ApplyBotArmour();
    if (m_pController) m_pController->ResetDefaultMove();
    if (m_pAim) m_pAim->Reset();
    if (m_pAnimation) m_pAnimation->Reset();
    SetMoveStance(BotStance::Stand, true);
}

// The order counts: the weapons must be in their slots before FindUsableSlot looks for one, and
// StandReady follows when the weapon is in hand. The respawn code isn't used; the base gets -1.
void AIServerObject_Bot::Respawn(bool nano, std::uint32_t option, int /*respawnCode*/) {
    BeginLife();
    GiveBotWeapons();
    AIServerObjectBase::Respawn(nano, option, -1);
    // Falls back to the lowest filled slot when there is no primary weapon, and passes
    // kWeaponSlots when the bot has none at all.
    SetCurrentWeapon(FindUsableSlot(kTargetSlotPrimary), {.m_bHideOld = true, .m_bResetModes = true});
    StandReady();
    StartSuperModeFor(kLongProtection);
}

bool AIServerObject_Bot::ResumedRespawn(bool nano) {
    BeginLife();
    // Unlike Respawn, this neither hands out weapons nor starts the protection. When the base
    // refuses, the fight and the walk have already been reset, but armour and stance stay as they
    // were.
    if (!AIServerObjectBase::ResumedRespawn(nano)) return false;
    StandReady();
    return true;
}

void AIServerObject_Bot::StartSuperModeFor(float seconds) {
    // Zero or less ends the protection at once, without the message that UpdateSpawnProtection
    // prints when the time runs out.
    if (seconds > 0)
        AIServerObjectBase::StartSuperModeFor(seconds);
    else
        m_bSuperMode = false;
}

// ---- Hits and death

void AIServerObject_Bot::SetFlashBlind(float percent, std::uint32_t milliseconds) {
    // Whole seconds count: 2500 ms at 50 percent give 2 * 0.5 = 1 second. A new flash replaces
    // what was left of the last one, even if that was longer.
    m_fBlindTime = static_cast<float>(milliseconds / 1000) * (percent / 100);
}

bool AIServerObject_Bot::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // Noted before the base applies the hit, which may kill the bot; IsInLife needs the old count
    // to tell.
    const std::uint32_t life = m_nRespawnCount;
    AIServerObjectBase::ApplyDamage(attacker, hit);
    // It turns to whoever has hit it, unless it has something to do.
    if (!IsInLife(life) || !m_pJump->IsOnLand() || m_pController->IsNextLinkJump() ||
        IsAIBotAttackState(m_pController->GetCurrentStateKind()))
        return true;
    const CCharacter* const enemy = FindCharacterById(attacker);
    // A hit from its own team, or from something that is no character, doesn't turn it.
    if (enemy && GetTeamRecordOfCharacter(enemy) != GetTeamRecordOfCharacter(this)) NoticeAttacker(*enemy);
    return true;
}

/// It looks there for a moment. Who doesn't come into sight is forgotten.
void AIServerObject_Bot::NoticeAttacker(const CCharacter& enemy) {
    constexpr std::uint32_t kLooks = 2000;  // ms
    // The old aim is dropped first, since a reset after TrackFor would undo the tracking.
    m_pAim->Reset();
    m_pAim->TrackFor(enemy.m_hObject, kLooks);
}

void AIServerObject_Bot::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    const HOBJECT killerObject = killer ? killer->m_hObject : HOBJECT{};
    // A copy, because the blow is const and the base is to get the changed values.
    DeathBlow shown = blow;
    if (shown.m_nAttackKind != kKeptAttackKind) shown.m_nAttackKind = -1;
    shown.m_nDamageType = 0;
    AIServerObjectBase::OnDeath(killer, shown);
    if (m_bAlive) return;  // the round has begun anew
    SendToClient(
        Pack(MSG_SC_AI_YOUDEAD, GAMEPROTO_SC_AI_YOUDEAD{.m_nPlayer = tCharacterIndex, .m_hKiller = killerObject}), {});
    // Shrinks the dead body to almost nothing. It must stay below the check above, or a bot that
    // is already in its next life would shrink too.
    g_pPhysics->SetDims(m_hObject, {0.1f, 0.1f, 0.1f});
    m_Fight = {};
}

/// Only where pistols are all that bots and players have.
void AIServerObject_Bot::ReleaseSecondaryAtDeath() {
    if (!IsSoloBotGameType(GetGameType()) ||
        TableAgent::BotRoomDataAgent::GetInstance().GetRoomWeaponMode() != kBotWeaponsPistols)
        return;
    // The slot is emptied before the weapon is dropped, so the bot no longer holds what is about
    // to lie on the ground.
    const WeaponPlace lost = std::exchange(SlotsInUse(*this)[kTargetSlotSecondary], kNoWeapon);
    CWeapon* const weapon = GetWeapon(lost);
    if (!weapon) return;
    // The slot number stays the same, but what it holds may just have been taken away, so it is
    // set again.
    SetCurrentWeapon(m_nCurrentWeaponSlot, {.m_bResetModes = true});
    if (weapon->m_pRecord && weapon->m_pRecord->IsDroppedWhenDie != 0) DropAtFeet(*this, *weapon);
}

// ---- What it has in hand

const WeaponBute* AIServerObject_Bot::GetWeaponRecord() const {
    const CWeapon* const weapon = GetActiveWeapon();
    // Null is an ordinary answer; the two class getters below replace it with a value of their
    // own.
    return weapon ? weapon->m_pRecord : nullptr;
}

int AIServerObject_Bot::GetWeaponClassType() const {
    const int weaponClass = GetWeaponClass();
    if (weaponClass == kWeaponClassBomb) return kWeaponClassRifle;  // it fights as if it had one
    // Classes from kWeaponClasses up become -1, so a caller that indexes a table with the result
    // must check for it.
    return weaponClass < kWeaponClasses ? weaponClass : -1;
}

int AIServerObject_Bot::GetWeaponClass() const {
    constexpr int kCommonClass = 13;
    const WeaponBute* const record = GetWeaponRecord();
    return record ? record->WeaponClass : kCommonClass;
}

int AIServerObject_Bot::GetWeaponSlotClass() const {
    const WeaponBute* const record = GetWeaponRecord();
    // One past the last slot, so it matches no real slot and must not be used as an index.
    return record ? record->TargetSlot : kWeaponSlots;
}

int AIServerObject_Bot::FindUsableSlot(int first) const {
    if (GetWeaponSlotItem(first) != kNoWeapon) return first;
    int slot = 0;
    while (slot < kWeaponSlots && GetWeaponSlotItem(slot) == kNoWeapon) ++slot;
    // With slots 0 and 1 empty and 2 filled this answers 2. If the loop finds nothing, it ends at
    // kWeaponSlots, which callers have to tell from a real slot.
    return slot;
}

const BotTuning& AIServerObject_Bot::GetTuning() const {
    // Looked up at each call, as the values depend on the weapon in hand; ask again after a change
    // of weapon instead of keeping the reference.
    return TableAgent::BotTableHostAgent::GetInstance().GetTuning(*this);
}
