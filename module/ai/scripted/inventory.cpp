/*
 * Keeps a monster's items as engine handles and looks the objects up again at each use, so an item
 * that is gone is passed over instead of being reached through a stale pointer. A weapon change
 * goes through a waiting handle: ChangeWeapon notes it and stops the present weapon, then
 * FinishWeaponChange takes it and equips. Attacks and the damage bonus go to whatever weapon the
 * owner holds at that moment and do nothing without one. Timers are passed on to a table that
 * moves when Update is called.
 */
#include "ai/scripted/inventory.h"

#include "ai/scripted/server_object_ex.h"
#include "ai/scripted/weapon.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"

#include <algorithm>
#include <utility>

AIInventory::AIInventory(AIServerObjectEx* owner) : m_pOwner(owner) {}
AIInventory::~AIInventory() = default;

namespace {

/// Scripts name classes: only those of items get an inventory as their creation data.
const ClassDef* FindItemClass(const std::string& name) {
    const ClassDef* const itemClass = g_pServer->FindClass(name);
    // The walk begins with the class itself, so "InventoryClass" passes too. An unknown name
    // starts at null and gives null.
    const ClassDef* parent = itemClass;
    while (parent && std::string_view(parent->name) != "InventoryClass") parent = parent->parent;
    return parent ? itemClass : nullptr;
}

}  // namespace

InventoryClass* AIInventory::CreateWeapon(const std::string& weaponClass) {
    const ClassDef* const itemClass = FindItemClass(weaponClass);
    // A local whose address goes out as userData: the new object has to read it during
    // CreateObject, for it is gone when this method returns.
    InventoryItemOwner owner{.inventory = this, .owner = m_pOwner};
    BaseClass* const object = itemClass ? g_pServer->CreateObject(itemClass, {.userData = &owner}) : nullptr;
    auto* const item = dynamic_cast<InventoryClass*>(object);
    if (item)
        AddItem(item);
    else
        PrintLog(PrintLevel::Error, "%s: there is no weapon of class \"%s\"", m_pOwner->m_strScriptClass, weaponClass);
    return item;
}

// The item must not be null. One that is already in the list is refused, so it doesn't hear
// OnAddedToInventory twice.
bool AIInventory::AddItem(InventoryClass* item) {
    if (std::ranges::find(m_Items, item->m_hObject) != m_Items.end()) return false;
    m_Items.push_back(item->m_hObject);
    item->OnAddedToInventory();
    return true;
}

// The index counts weapons whose type name is "weapon", not places in the list. With a weapon,
// another item and a weapon, index 1 gives the third entry. A negative or too large index chooses
// null, and ChangeWeapon then ends with the present weapon equipped again.
void AIInventory::ChangeWeaponByIndex(int index) {
    AIWeapon* chosen = nullptr;
    for (const HOBJECT object : m_Items) {
        auto* const weapon = FindObject<AIWeapon>(object);
        // The decrement has to stay last: the tests before it keep other items from using up the
        // index.
        if (!weapon || weapon->m_strTypeName != "weapon" || index-- != 0) continue;
        chosen = weapon;
        break;
    }
    if (chosen != m_pOwner->GetCurrentWeapon()) ChangeWeapon(chosen);
}

void AIInventory::ChangeWeapon(AIWeapon* weapon) {
    m_hWaitingWeapon = weapon ? weapon->m_hObject : HOBJECT{};
    if (AIWeapon* const current = m_pOwner->GetCurrentWeapon()) {
        if (current->IsAttacking())
            current->RequestStop();
        else
            current->Stop();
    }
    // Runs at once, even when an attacking weapon has only been asked to stop.
    FinishWeaponChange();
}

void AIInventory::FinishWeaponChange() {
    AIWeapon* const previous = m_pOwner->GetCurrentWeapon();
    // Taking the handle out means that a second call finds nothing waiting and falls back on the
    // weapon in use.
    auto* weapon = FindObject<AIWeapon>(std::exchange(m_hWaitingWeapon, {}));
    if (!weapon) weapon = previous;
    m_pOwner->SetCurrentWeapon(weapon);
    // The owner hears of the change before the new weapon knows its owner and is equipped. Both
    // arguments can be the same weapon, or null.
    m_pOwner->OnWeaponChanged(previous, weapon);
    if (!weapon) return;
    weapon->m_pOwner = m_pOwner;
    weapon->Equip();
}

void AIInventory::InitScripts() {
    const std::vector<HOBJECT> items = m_Items;  // a script may add some
    for (const HOBJECT object : items)
        if (auto* const item = FindObject<InventoryClass>(object)) item->InitScript();
}

void AIInventory::Clear() {
    m_Timers.Clear();
    // The list is emptied before the first removal, so whatever a removal sets off finds no items
    // here and can't disturb the loop.
    for (const HOBJECT object : std::exchange(m_Items, {})) g_pServer->RemoveObject(object);
    m_abAttackRequests = {};
    m_hWaitingWeapon = {};
    // The cast picks the overload for AIWeapon, as the owner also has those of CCharacter. Without
    // this call its pointer would outlast the removed weapon.
    m_pOwner->SetCurrentWeapon(static_cast<AIWeapon*>(nullptr));
}

void AIInventory::EndAll() {
    m_pOwner->StopCurrentAttack();
    if (AIWeapon* const weapon = m_pOwner->GetCurrentWeapon()) {
        weapon->Stop();
        weapon->SetAttackIndex(0);
    }
    m_abAttackRequests = {};
    m_Timers.KillAllTimers();
    m_Timers.Update(0);  // now, or they would take those of the next life along
}

void AIInventory::Update(float seconds) { m_Timers.Update(seconds); }

void AIInventory::ResetFireRates() {
    for (const HOBJECT item : m_Items)
        if (auto* const weapon = FindObject<AIWeaponEx>(item)) weapon->ResetFireRate();
}

void AIInventory::StartAttack(int attack) {
    if (AIWeapon* const weapon = m_pOwner->GetCurrentWeapon()) weapon->StartAttack(attack);
}

void AIInventory::StopAttack(int attack) {
    if (AIWeapon* const weapon = m_pOwner->GetCurrentWeapon()) weapon->StopAttack(attack);
}

void AIInventory::SetDamageBonus(int damage) {
    if (AIWeapon* const weapon = m_pOwner->GetCurrentWeapon()) weapon->SetDamageBonus(damage);
}

// Numbers outside 0 to 3 are ignored; asking for them gives false.
void AIInventory::SetAttackRequest(int attack) {
    if (IsRequestable(attack)) m_abAttackRequests[static_cast<std::size_t>(attack)] = true;
}

bool AIInventory::IsAttackRequested(int attack) const {
    return IsRequestable(attack) && m_abAttackRequests[static_cast<std::size_t>(attack)];
}

void AIInventory::ClearAttackRequest(int attack) {
    if (IsRequestable(attack)) m_abAttackRequests[static_cast<std::size_t>(attack)] = false;
}

void AIInventory::SetTimer(float seconds, bool repeat, std::string_view name) {
    m_Timers.SetTimer(seconds, repeat, name);
}
bool AIInventory::IsTimerRunning(std::string_view name) const { return m_Timers.IsTimerRunning(name); }
void AIInventory::KillTimer(std::string_view name) { m_Timers.KillTimer(name); }
void AIInventory::KillAllTimers() { m_Timers.KillAllTimers(); }
void AIInventory::BindTimerCallback(std::string_view name, std::function<void()> callback) {
    m_Timers.BindCallback(name, std::move(callback));
}
