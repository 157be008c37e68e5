/*
 * Keeps the defence weapons of one player: those that stand, those picked up, the items for his
 * hand and the grades. SelectForPurchase notes a kind, GiveHeldItem puts its item in his hand, and
 * UseSelected turns that into a weapon on the map. A weapon that is picked up stays in m_Weapons
 * with a mark and is moved off the map, and the next UseSelected puts the same object down again.
 * Removal is mostly by request: a weapon is marked, and Update takes it out. The handles in
 * m_Weapons can outlive their objects, so they are looked up again at each use.
 */
#include "modes/defence/defence_system.h"

#include "character/lookups.h"
#include "data/weapon_bute.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "modes/aimode/defence_codes.h"
#include "modes/defence/defence_placement.h"
#include "modes/defence/defence_weapon.h"
#include "protocol/message_class.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {

// Null when the object is gone or is no defence weapon; callers have to check.
CAI2DefenceWeapon* Find(HOBJECT weapon) { return FindObject<CAI2DefenceWeapon>(weapon); }

bool IsActive(HOBJECT object) {
    const CAI2DefenceWeapon* const weapon = Find(object);
    return weapon && weapon->IsActive();
}

/// Null for what can't be placed.
const char* GetWeaponClass(int kind) {
    switch (kind) {
        case kDefenceSentryGun: return "CAI2DefenceWeapon_SentryGun";
        case kDefenceAutoClaymore: return "CAI2DefenceWeapon_AutoClaymore";
        case kDefencePlasmaShocker: return "CAI2DefenceWeapon_PlasmaShocker";
        case kDefenceHealingBase: return "CAI2DefenceWeapon_RecoveryHPBase";
        case kDefenceDrone: return "CAIDefenceWeapon_Drone";
        case kDefenceGradeLauncher: return "CAIDefenceWeapon_GradeLauncher";
        case kDefenceCashDrone: return "CAIDefenceWeapon_CashDrone";
        case kDefenceSpikeMissile: {
            constexpr int kNotThere = 2;
            int type = 1;
            // The script can take this kind out of play: with the value 2 it has no class, and
            // Create fails.
            GetScriptInt("Val_AI3DefenceWeaponSpikeMissile_Type", type);
            return type == kNotThere ? nullptr : "CAIDefenceWeapon_SpikeMissile_Case1";
        }
        default: return nullptr;
    }
}

void Place(CAI2DefenceWeapon& weapon, const DefenceWeaponPlace& place) {
    g_pServer->SetPosition(weapon.m_hObject, place.position);
    g_pServer->SetRotation(weapon.m_hObject, place.rotation);
    // The mark goes only after the move, so the weapon never counts as put down while it is still
    // at kInvalidVector.
    weapon.SetPickedUp(false);
    weapon.SendRecreate(place.position, place.rotation);
}

}  // namespace

CAI2DefenceSystem::CAI2DefenceSystem() = default;

CAI2DefenceSystem::~CAI2DefenceSystem() {
    // Only the objects go; unlike Remove, this sends the clients no message.
    for (const auto& [kind, weapon] : m_Weapons) g_pServer->RemoveObject(weapon);
}

void CAI2DefenceSystem::Init(std::uint8_t slot) {
    m_nOwner = slot;
    ResetGrades();
    GetScriptFloat("AI2_DefenceWeapon_CheckCharacter_For_Create", m_fOccupancyRadius);
}

void CAI2DefenceSystem::ResetGrades() {
    // kDefenceNone comes after the real kinds and so ends the loop.
    for (int kind = 0; kind < kDefenceNone; ++kind) m_Grades[kind] = 1;
}

// Reads m_nMode, so the mode has to be set first; a later change of mode does not correct the
// flag.
void CAI2DefenceSystem::SetUpgradeUnlock(bool on) { m_bUpgradeUnlock = on && m_nMode != kModeBrokenStation; }

// ---- What there is

template <class Condition>
int CAI2DefenceSystem::CountWeapons(int kind, Condition&& condition) const {
    const auto [first, last] = m_Weapons.equal_range(kind);
    return static_cast<int>(std::count_if(first, last, [&](const auto& entry) { return condition(entry.second); }));
}

/// Of several claymores one that stands.
CAI2DefenceWeapon* CAI2DefenceSystem::FindByKind(int kind) const {
    const auto [first, last] = m_Weapons.equal_range(kind);
    if (first == last) return nullptr;
    const auto active = std::find_if(first, last, [](const auto& entry) { return IsActive(entry.second); });
    // With none active the first entry is taken, which may be a picked-up weapon, or give null if
    // its object is gone.
    return Find(active != last ? active->second : first->second);
}

CAI2DefenceWeapon* CAI2DefenceSystem::FindPickedUp(int kind) const {
    const auto [first, last] = m_Weapons.equal_range(kind);
    for (auto entry = first; entry != last; ++entry)
        if (CAI2DefenceWeapon* const weapon = Find(entry->second); weapon && weapon->m_bPickedUp) return weapon;
    return nullptr;
}

int CAI2DefenceSystem::CountActive(int kind) const { return CountWeapons(kind, IsActive); }

int CAI2DefenceSystem::CountOfKind(int kind) const {
    return CountWeapons(kind, [](HOBJECT) { return true; });
}

/// No further one can be placed.
bool CAI2DefenceSystem::IsPlacedActive(int kind) const {
    // Where the mode allows three of a kind, two active ones leave room and the third closes it.
    return CountActive(kind) >= GetDefenceMultiplier(m_nMode, kind);
}

bool CAI2DefenceSystem::HasActiveWeapon() const {
    return std::ranges::any_of(m_Weapons, [](const auto& entry) { return IsActive(entry.second); });
}

int CAI2DefenceSystem::GetHeldKind(const Player& player) const {
    return player.m_pWeapon ? GetSpecialItemKind(player.m_pWeapon->m_nWeaponId) : kNoItem;
}

int CAI2DefenceSystem::GetGrade(Player& player, int kind) const {
    // In this game type the grades come from the player, and m_Grades is not asked.
    if (GetGameType() == kGameTypeAI3) return GetAI3Grade(player, kind);
    const auto grade = m_Grades.find(kind);
    return grade != m_Grades.end() ? grade->second : 0;
}

int CAI2DefenceSystem::GetPurchaseCategory(Player& player, int kind) const {
    return SelectDefenceCode(m_nMode, m_bUpgradeUnlock, kind, GetGrade(player, kind), CountActive(kind) > 0);
}

HOBJECT CAI2DefenceSystem::TranslateItemToWeapon(HOBJECT attacker, std::uint16_t itemId) const {
    const int kind = GetSpecialItemKind(itemId);
    const bool standsThere = IsOneOf(kind, kDefenceSentryGun, kDefencePlasmaShocker) && CountActive(kind) > 0;
    // FindByKind can't give null here: the count above has found an active weapon, and that is the
    // one it prefers.
    return standsThere ? FindByKind(kind)->m_hObject : attacker;
}

// ---- Buying, placing, picking up

/// One that is picked up is no obstacle: it will be placed again.
bool CAI2DefenceSystem::SelectForPurchase(Player& player, int kind) {
    // Grade 0 is looked up as 1, so a kind without a grade still finds its first item.
    const bool isItem = GetSpecialItemId(kind, std::max(GetGrade(player, kind), 1)) != kNoItem;
    if (!isItem || GetHeldKind(player) != kNoItem || IsPlacedActive(kind)) return false;
    m_nSelectedKind = kind;
    return true;
}

bool CAI2DefenceSystem::UpgradePlaced(Player&, int kind, int& code) {
    CAI2DefenceWeapon* const weapon = FindByKind(kind);
    if (!weapon || !weapon->Upgrade(code)) return false;
    // Remembered for the kind, so that the next weapon built starts at the grade reached, where
    // GetGrade reads m_Grades.
    m_Grades[kind] = weapon->m_nGrade;
    return true;
}

bool CAI2DefenceSystem::GiveHeldItem(Player& player) {
    return GiveHeldItem(player, m_nSelectedKind, GetGrade(player, m_nSelectedKind));
}

bool CAI2DefenceSystem::GiveHeldItem(Player& player, int kind, int grade) {
    const int itemId = GetSpecialItemId(kind, std::max(grade, 1));
    if (itemId == kNoItem || IsPlacedActive(kind) || !GetWeaponBute(itemId)) return false;
    // This makes an empty entry if there is none yet, which is why a failure has to erase it
    // below.
    WeaponPlace& item = m_HeldItems[itemId];
    // An item made earlier for the same id is used again and merely filled up.
    if (!GetWeapon(item)) item = CreateWeapon(static_cast<std::uint16_t>(itemId), player.tCharacterIndex);
    if (CWeapon* const weapon = GetWeapon(item)) {
        weapon->FillUp();
        if (player.TakeItemInHand(weapon->m_nHandle)) return true;
    }
    m_HeldItems.erase(itemId);
    return false;
}

bool CAI2DefenceSystem::UseSelected(Player& player, int& code) {
    const int kind = m_nSelectedKind;
    // The item in his hand must match the selection, or he would place something other than what
    // he holds.
    if (!player.HasTakenItem() || GetHeldKind(player) != kind || IsPlacedActive(kind)) return false;
    const auto place = FindDefenceWeaponPlace(player, kind, m_fOccupancyRadius, code);
    if (!place) return false;
    // A weapon that was picked up goes out before a new one is made; it is the same object, so it
    // is not built or initialised anew.
    CAI2DefenceWeapon* const waiting = FindPickedUp(kind);
    if (!waiting) return Create(player, *place);
    Place(*waiting, *place);
    return true;
}

bool CAI2DefenceSystem::Create(Player& player, const DefenceWeaponPlace& place) {
    const int kind = m_nSelectedKind;
    const char* const name = GetWeaponClass(kind);
    const ClassDef* const weaponClass = name ? g_pServer->FindClass(name) : nullptr;
    if (!weaponClass) return false;
    BaseClass* const object =
        g_pServer->CreateObject(weaponClass, {.position = place.position, .rotation = place.rotation});
    auto* const weapon = dynamic_cast<CAI2DefenceWeapon*>(object);
    if (!weapon) {
        // An object of another class would otherwise stay in the world with no entry in m_Weapons
        // to remove it by.
        if (object) g_pServer->RemoveObject(object->m_hObject);
        return false;
    }
    weapon->Init(player.m_hObject, player.tCharacterIndex, GetGrade(player, kind), m_nMode);
    // Fixed when the weapon is built: SetUpgradeUnlock does not reach weapons that already stand.
    weapon->m_nMaxGrade = GetDefenceTypeValue(m_nMode, m_bUpgradeUnlock, kind);
    m_Weapons.emplace(kind, weapon->m_hObject);
    return true;
}

bool CAI2DefenceSystem::PickUp(Player& player, int kind, HOBJECT object, bool forced) {
    // The handle must be among his own weapons of this very kind, so nobody picks up another
    // player's weapon.
    const bool isHis = CountWeapons(kind, [object](HOBJECT weapon) { return weapon == object; }) > 0;
    CAI2DefenceWeapon* const weapon = isHis ? Find(object) : nullptr;
    if (!weapon || !weapon->IsActive() || (!forced && !weapon->IsWithinReach(player.GetPosition()))) return false;
    // The object is only put out of the way. Its entry stays, and the mark lets FindPickedUp find
    // it when it is placed again.
    g_pServer->SetPosition(object, kInvalidVector);
    weapon->SetPickedUp(true);
    m_nSelectedKind = kind;
    // When not forced, the item for his hand is left to the caller. The forced way tells the
    // clients and gives it at once.
    if (!forced) return true;
    MessageWriter notice = Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_PICKUP_ACK);
    notice.WriteObject(object);
    SendToClient(notice, {});
    // Must follow SetPickedUp, since GiveHeldItem refuses a kind that still has its full number
    // standing.
    GiveHeldItem(player);
    return true;
}

void CAI2DefenceSystem::ForwardSocket(HOBJECT object, int kind, const LTVector& position, const LTRotation& rotation) {
    CAI2DefenceWeapon* const weapon = FindByKind(kind);
    // Of several weapons of a kind only the one that FindByKind picks takes the socket; for any
    // other handle nothing happens.
    if (weapon && weapon->m_hObject == object) weapon->SetSocket(position, rotation);
}

// ---- Their end

/// The entry goes first: whoever hears of the removal may ask for what is left.
void CAI2DefenceSystem::Remove(std::multimap<int, HOBJECT>::iterator entry) {
    // Copied first, because erasing makes the iterator invalid.
    const HOBJECT object = entry->second;
    m_Weapons.erase(entry);
    CAI2DefenceWeapon* const weapon = Find(object);
    if (!weapon) return;
    if (!weapon->m_bRemoveRequested) weapon->SetRemoveRequested(true);
    weapon->SendRemove(false);
    g_pServer->RemoveObject(object);
}

void CAI2DefenceSystem::Update() {
    const auto isToGo = [](const auto& entry) {
        const CAI2DefenceWeapon* const weapon = Find(entry.second);
        return !weapon || weapon->m_bRemoveRequested;
    };
    // The search starts anew after each removal, as Remove calls out to other code that may change
    // m_Weapons, and an iterator kept across it could be stale.
    for (auto entry = std::ranges::find_if(m_Weapons, isToGo); entry != m_Weapons.end();
         entry = std::ranges::find_if(m_Weapons, isToGo))
        Remove(entry);
}

void CAI2DefenceSystem::RemoveByHandle(HOBJECT weapon) {
    const auto entry = std::ranges::find(m_Weapons, weapon, [](const auto& placed) { return placed.second; });
    if (entry == m_Weapons.end()) return;
    // Takes the object away without marking it or telling the clients, which Remove would do.
    m_Weapons.erase(entry);
    g_pServer->RemoveObject(weapon);
}

void CAI2DefenceSystem::RemoveAllPlaced() {
    const auto isPlaced = [](const auto& entry) {
        const CAI2DefenceWeapon* const weapon = Find(entry.second);
        // Entries whose object is gone are cleared out too; picked-up weapons stay.
        return !weapon || !weapon->m_bPickedUp;
    };
    for (auto entry = std::ranges::find_if(m_Weapons, isPlaced); entry != m_Weapons.end();
         entry = std::ranges::find_if(m_Weapons, isPlaced))
        Remove(entry);
}

void CAI2DefenceSystem::ClearAll() {
    m_HeldItems.clear();
    while (!m_Weapons.empty()) Remove(m_Weapons.begin());
}

/// One big weapon comes along into the next part of the map: the sentry gun, or else the plasma shocker.
void CAI2DefenceSystem::CarryOver(Player& player) {
    if (m_Weapons.empty()) return;
    if (player.HasSpecialWeapon()) g_pSpecialWeaponMgr->ReleaseOwnedBy(player.tCharacterIndex, &player);
    const int held = GetHeldKind(player);
    // A sentry gun in his hand is already the best choice and stays there. With a plasma shocker
    // in hand, a standing gun takes its place, and without one the shocker is kept. With anything
    // else in hand, the gun is fetched if it stands, or else the shocker.
    if (held != kDefenceSentryGun) {
        const bool hasGun = CountActive(kDefenceSentryGun) > 0;
        const int kind = hasGun ? kDefenceSentryGun : kDefencePlasmaShocker;
        if (hasGun || (held != kind && CountActive(kind) > 0)) {
            player.TakeItemBack();
            // Forced, because he may be far away from it. The count above guarantees that
            // FindByKind has an active weapon to give.
            PickUp(player, kind, FindByKind(kind)->m_hObject, true);
        }
    }
    // Has to come last: the weapon just picked up is spared only because of its mark.
    RemoveAllPlaced();
}

/// Nobody has paid for what he has brought himself.
void CAI2DefenceSystem::RefundHeld(Player& player) {
    const int kind = player.GetTakenKind();
    if (kind == kDefenceNone) return;
    // The price is that of the category at this moment, which depends on the grade and on whether
    // one of the kind stands. His AI3 selection costs 0, so it is taken back without fuel in
    // return.
    const int price = IsAI3Selected(kind) ? 0 : player.GetCategoryPrice(GetPurchaseCategory(player, kind));
    player.TakeItemBack();
    if (price > 0) player.AddFuel(price);
}

void CAI2DefenceSystem::OnOwnerDeath(Player&) {
    // A copy of the handles, since OnOwnerDeath may lead to changes in m_Weapons during the loop.
    // Looking each one up again skips those that are gone by then.
    std::vector<HOBJECT> weapons;
    for (const auto& [kind, weapon] : m_Weapons) weapons.push_back(weapon);
    for (const HOBJECT object : weapons)  // one that goes off can end the round
        if (CAI2DefenceWeapon* const weapon = Find(object)) weapon->OnOwnerDeath();
}

// ---- The tower and the canyon

void CAI2DefenceSystem::SetAI3Selected(int kind) { m_nAI3SelectedKind = m_nSelectedKind = kind; }

bool CAI2DefenceSystem::IsAI3Selected(int kind) const { return m_nAI3SelectedKind == kind; }

// A picked-up weapon of the kind blocks this as well, since FindByKind also returns those.
bool CAI2DefenceSystem::CanUseAI3Selection() const { return m_bAI3Charged && !FindByKind(m_nAI3SelectedKind); }

int CAI2DefenceSystem::GetAI3Grade(Player& player, int kind) const {
    // Pairs each kind with the index of its grade at the player. The indices are not consecutive:
    // 6 is left out.
    constexpr std::pair<int, int> kChoices[] = {
        {kDefenceSentryGun, 0}, {kDefencePlasmaShocker, 1}, {kDefenceAutoClaymore, 2}, {kDefenceHealingBase, 3},
        {kDefenceDrone, 4},     {kDefenceGradeLauncher, 5}, {kDefenceSpikeMissile, 7}};
    // The cash drone has no index; its grade follows from the mode and the unlock.
    if (kind == kDefenceCashDrone) return GetDefenceTypeValue(m_nMode, m_bUpgradeUnlock, kind);
    const auto* const choice = std::ranges::find(kChoices, kind, &std::pair<int, int>::first);
    return choice != std::end(kChoices) ? player.GetAI3Grade(choice->second) : 0;
}

float CAI2DefenceSystem::GetCoolTime(Player&, int kind, int grade) const {
    const std::string function = BuildDefenceWeaponDataFunctionName(kind, m_nMode);
    if (function.empty()) return 0;
    // The call comes before the read, because the function is given the grade that the value is
    // wanted for.
    CallScriptFunction(function, grade);
    float seconds = 0;
    GetScriptFloat(BuildDefenceWeaponValueName(kind, m_nMode, "CoolTime"), seconds);
    return seconds;
}

float CAI2DefenceSystem::GetAI3CoolTime(Player& player, int kind) const {
    return GetCoolTime(player, kind, GetAI3Grade(player, kind));
}

bool CAI2DefenceSystem::GiveHeldItemAI3(Player& player) {
    // The item matches what UseSelected expects, because SetAI3Selected sets both selections to
    // the same kind.
    return GiveHeldItem(player, m_nAI3SelectedKind, GetAI3Grade(player, m_nAI3SelectedKind));
}
