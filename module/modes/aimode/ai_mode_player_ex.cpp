/*
 * Runs a player who buys or charges defence weapons. His systems, such as the fuel, are separate
 * engine objects that he creates once all objects exist, finds again by type and removes with
 * himself. A purchase goes from the category check over price and fuel to m_DefenceSystem, and
 * fuel is taken only after that has succeeded. His own weapon takes another path: it costs no
 * fuel, and the charging system is told when its charge begins anew. Death and reset first settle
 * the item in his hand, then the defence system, and then go on to the base class.
 */
#include "modes/aimode/ai_mode_player_ex.h"

#include "character/damage.h"
#include "equipment/weapon.h"
#include "modes/aimode/defence_codes.h"
#include "modes/aimode/ride_tower.h"
#include "protocol/object_messages.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/map_kinds.h"
#include "shell/object_list.h"
#include "shell/room_info.h"

#include <algorithm>

REGISTER_CLASS(CAIModePlayerControllerEx);

CAIModePlayerControllerEx::CAIModePlayerControllerEx() = default;

CAIModePlayerControllerEx::~CAIModePlayerControllerEx() {
    // m_Systems holds only handles, so the objects behind them don't vanish with the vector.
    for (const HOBJECT system : m_Systems) g_pServer->RemoveObject(system);
}

// --- Steps of the object and of a match

std::uint32_t CAIModePlayerControllerEx::EngineMessageFn(EngineMessage message, void* data, float value) {
    const std::uint32_t answer = AIModePlayerController::EngineMessageFn(message, data, value);
    if (message == EngineMessage::AllObjectsCreated) {
        // The order counts: BeginSystems walks the list that CreateSystems fills.
        CreateSystems();
        m_DefenceSystem.Init(tCharacterIndex);
        BeginSystems();  // who joins late sees no match start
    }
    return answer;
}

std::uint32_t CAIModePlayerControllerEx::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    MessageReader body = message;
    // Reads from a copy, so that the base class gets the message from its first bit.
    if (body.ReadBits(32) == kObjectMessagePlacedWeaponGone) {
        m_DefenceSystem.RemoveByHandle(sender);
        OnDefenceWeaponExpired();
    }
    return AIModePlayerController::ObjectMessageFn(sender, message);
}

void CAIModePlayerControllerEx::TellCharging(const MessageWriter& notice) const {
    // A player without a charging system is normal: the notice is then dropped.
    if (const auto* const charging = GetSystem<CAIFuelAutoCharging>())
        g_pServer->SendToObject(notice, m_hObject, charging->m_hObject);
}

void CAIModePlayerControllerEx::OnDefenceWeaponExpired() const { TellCharging(Pack(kNoticeDefenceWeaponExpired)); }

void CAIModePlayerControllerEx::OnMatchStart() {
    m_nDefenceWeaponUses = m_nMissionDamage = 0;
    BeginSystems();
}

void CAIModePlayerControllerEx::BeginSystems() {
    // The handles can outlive their objects, so each is looked up again and skipped when nothing
    // is found.
    for (const HOBJECT object : m_Systems)
        if (auto* const system = FindObject<AIModePlayerSystem>(object)) system->BeginMatch(tCharacterIndex);
    SetupDefenceWeapon();
}

void CAIModePlayerControllerEx::OnUpdated() {
    m_DefenceSystem.Update();
    if (auto* const charging = GetSystem<CAIFuelAutoCharging>()) charging->Update();
    TakeHealing();
    AIModePlayerController::OnUpdated();
}

void CAIModePlayerControllerEx::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Comes before the base class handles the death, while m_bAlive still tells whether this blow
    // ends a life. An immortal or already dead player gives up nothing here.
    if (m_bAlive && !m_bImmortal) {
        if (m_DefenceSystem.FindPickedUp(GetTakenKind()))
            TakeItemBack();  // it stays his, and is repaired
        else
            GiveItemBack();
        m_DefenceSystem.OnOwnerDeath(*this);
    }
    AIModePlayerController::OnDeath(killer, blow);
}

void CAIModePlayerControllerEx::ResetAIMode() {
    TakeItemBack();
    m_DefenceSystem.ClearAll();
    m_DefenceSystem.ResetGrades();
    m_HealRegistrations.clear();
    AIModePlayerController::ResetAIMode();
}

bool CAIModePlayerControllerEx::CanBeTargeted() {
    return !FindRideTowerOf(tCharacterIndex) && AIModePlayerController::CanBeTargeted();
}

/// Monsters turn on the weapon that has hurt them, not on its owner.
HOBJECT CAIModePlayerControllerEx::GetRetaliationObject(HOBJECT attacker, const DamageStruct& hit) {
    // The weapon type of the hit goes along, since the attacker's handle may be that of an item
    // and not of the placed weapon.
    return m_DefenceSystem.TranslateItemToWeapon(attacker, hit.m_tWeaponType);
}

// --- His systems

void CAIModePlayerControllerEx::CreateSystems() {
    AddSystem("CAIGrowSystem");
    AddSystem("CAIFuel");
}

void CAIModePlayerControllerEx::AddSystem(const char* className) {
    const ClassDef* const systemClass = g_pServer->FindClass(className);
    const BaseClass* const system = systemClass ? g_pServer->CreateObject(systemClass, {}) : nullptr;
    if (system)
        m_Systems.push_back(system->m_hObject);
    else
        PrintLog(PrintLevel::Error, "There is no player system \"%s\"", className);
}

int CAIModePlayerControllerEx::GetFuel() const {
    const auto* const fuel = GetSystem<CAIFuel>();
    return fuel ? fuel->Get() : 0;
}

void CAIModePlayerControllerEx::AddFuel(int amount) {
    if (auto* const fuel = GetSystem<CAIFuel>()) fuel->Add(m_hClient, tCharacterIndex, amount);
}

// --- The shop

int CAIModePlayerControllerEx::GetCategoryPrice(int category) {
    const int mapKind = GetCurrentMapKind();
    const ShopPrices prices = mapKind == kMapKindShipyard     ? kShipyardPrices
                              : mapKind == kMapKindBattleShip ? kBattleShipPrices
                                                              : kUsualPrices;
    // The price depends on how many weapons of the category's kind are active now, so it must be
    // asked anew for each purchase.
    return GetDefenceCodeRate(category, m_DefenceSystem.CountActive(GetDefenceCodeKind(category)), prices);
}

bool CAIModePlayerControllerEx::ChooseDefenceWeapon(int kind, int category, int& result) {
    // Set first, because UseDefenceWeapon can fail without giving a reason of its own; the shop
    // then answers with a plain refusal.
    result = kChoiceRefused;
    if (category != m_DefenceSystem.GetPurchaseCategory(*this, kind)) {
        result = kChoiceWrongCategory;
        return false;
    }
    const int price = GetCategoryPrice(category);
    // Fuel equal to the price is enough: with 300 he can buy for 300, but not for 301.
    if (price > GetFuel()) {
        result = kChoiceTooExpensive;
        return false;
    }
    // Paying comes after this call, so a failed choice costs nothing. An override that returns
    // true must really have applied the choice.
    if (!UseDefenceWeapon(kind, category, result)) return false;
    AddFuel(-price);
    result = kChoiceDone;
    return true;
}

bool CAIModePlayerControllerEx::UseDefenceWeapon(int kind, int category, int& result) {
    // Sentry guns take three categories in a row, from kShopSentryGun to kShopSentryGun + 2.
    const bool isSentryGun = category >= kShopSentryGun && category <= kShopSentryGun + 2;
    if (isSentryGun || IsOneOf(category, kShopClaymore, kShopAirStrike, kShopShocker))
        return m_DefenceSystem.SelectForPurchase(*this, kind);
    // Only an upgrade can put its own reason into the result. A category that is in neither list
    // returns false and leaves the result as it was.
    return IsOneOf(category, kShopSentryUpgrade, kShopSentryUpgrade + 1, kShopLastSentryUpgrade,
                   kShopLastShockerUpgrade) &&
           m_DefenceSystem.UpgradePlaced(*this, kind, result);
}

void CAIModePlayerControllerEx::CountDefenceWeapon(int kind) {
    RuleHook_OnAIModePlayerInit(kind);
    ++m_nDefenceWeaponUses;
}

bool CAIModePlayerControllerEx::TakeChosenDefenceWeapon() {
    // GiveHeldItemAI3 stands last, as it hands the item over: whoever holds a special item or has
    // no usable selection never gets that far. Use and new charge count only after it has
    // succeeded.
    if (HoldsSpecialItem() || !m_DefenceSystem.CanUseAI3Selection() || !m_DefenceSystem.GiveHeldItemAI3(*this))
        return false;
    CountDefenceWeapon(m_DefenceSystem.m_nAI3SelectedKind);
    TellCharging(Pack(kNoticeFuelReset));
    return true;
}

int CAIModePlayerControllerEx::GetAI3Grade(int choice) {
    constexpr int kHighestGrade = 7;
    const UserInfo* const user = GetPresentUser(tCharacterIndex);
    // The stored level counts only for the weapon that the user has chosen. There a level of 0
    // becomes 1 and one of 9 becomes 7; another choice or an absent user gives 1.
    return user && user->nDefenceWeaponType == choice ? std::clamp<int>(user->nDefenceWeaponLevel, 1, kHighestGrade)
                                                      : 1;
}
