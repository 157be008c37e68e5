// All weapons of a world. An instance stays at its place in the table until the world ends; a released one is handed
// out again as the next weapon of its kind.

#include "data/character_type.h"
#include "data/item_abilities.h"
#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "rules/player_records.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <boost/container/flat_map.hpp>
#include <boost/container/small_vector.hpp>

#include <algorithm>
#include <memory>
#include <utility>

namespace {

// The index of an entry is the handle of its weapon, and entries go only with the whole table.
// Acquire puts one in use, places are counted while it is, and ReleaseWeapon frees it for the next
// order of the same id. A reference to an Entry is good only until AddNew appends, since the
// vector may move; the CWeapon behind its pointer stays where it is.
struct Entry {
    std::unique_ptr<CWeapon> m_pWeapon;  // never null
    bool m_bInUse = false;
    // Set by MarkWeaponDropped. Hides the weapon from GetHeldWeapon until ReleaseMarkedWeapons
    // takes it or Acquire hands it out again.
    bool m_bGivenUp = false;
    // Stays after a release, so it says something about the present only together with m_bInUse.
    std::uint8_t m_nHolder = kNoPlayer;
    std::uint16_t m_nBelongsTo = kNoWeapon;  // the weapon that it was made for, and waits beside
    std::uint32_t m_nClaim = 0;              // of its owner; a new one empties his places
    int m_nPlaces = 0;                       // where he keeps it
};
std::vector<Entry> g_Entries;  // by handle

// kNoWeapon has to end up as null here too: IsKept looks up m_nBelongsTo without asking first
// whether there is one.
Entry* FindEntry(std::uint16_t handle) { return handle < g_Entries.size() ? &g_Entries[handle] : nullptr; }

// Places compare their claim with this one, so a new number empties them all without a list of
// them. The count must go to 0 in the same step: an emptied place no longer counts itself down in
// LetGo.
void EndClaim(Entry& entry) {
    static std::uint32_t g_nLastClaim = 0;  // never used again, not even in the next world
    entry.m_nClaim = ++g_nLastClaim;
    entry.m_nPlaces = 0;
}

}  // namespace

// ---- Who may have a weapon

bool IsWeaponAllowed(std::uint16_t weaponId, std::uint8_t owner) {
    // The tests run from the widest permission to the narrowest, and the first that applies
    // decides. An id without a record passes here; Acquire is what turns down ids out of range.
    const RoomInfo& room = *GetRoomInfo();
    const WeaponBute* const record = GetWeaponBute(weaponId);
    if (!record || room.bStartWithAnyPlayer) return true;
    if (IsOneOf(room.nMapKind, kMapKindRocketAndKnife, kMapKindGrenadeAndKnife)) return true;
    // Only a map with kMapRuleNoGuns restricts anything in this game type. There a knife passes,
    // and so does a weapon whose VVIPBuffFlag contains kAbilityOwnWeapon.
    if (room.nGameType == kGameTypeLimitedWeapons) {
        const MapBute* const map = GetMapBute(GetCurrentMapIndex());
        return !map || map->MapRuleType != kMapRuleNoGuns || record->WeaponClass == kWeaponClassKnife ||
               ContainsByte10(record->VVIPBuffFlag, kAbilityOwnWeapon);
    }
    return room.nGameType != kGameTypeGhostMatch || GetTeamOfSlotIndex(owner) != kKnifeTeam ||
           IsOneOf(record->WeaponClass, kWeaponClassBomb, kWeaponClassKnife);
}

namespace {

// ---- Creation

struct Order {
    std::uint8_t m_nOwner = kNoPlayer;
    bool m_bItemOption = false;
    bool m_bNoCheck = false;
    bool m_bFullSetUp = true;
};

/// Some instances have no models: monsters don't show theirs.
CWeapon* FindReleased(int weaponId, bool withModels) {
    // The instance found still counts as free. Acquire must mark it before anything else is
    // ordered, or the same one would be found twice.
    const auto entry = std::ranges::find_if(g_Entries, [=](const Entry& other) {
        return !other.m_bInUse && other.m_pWeapon->m_nWeaponId == weaponId &&
               (other.m_pWeapon->m_hWorldObject || !withModels);
    });
    return entry != g_Entries.end() ? entry->m_pWeapon.get() : nullptr;
}

/// Where more lie about than any match leaves, somebody litters: his newest one serves again.
CWeapon* TakeFromGround(int weaponId) {
    constexpr std::size_t kMostWeapons = 4096;
    if (g_Entries.size() < kMostWeapons) return nullptr;
    // Searched from the end, so the highest handle of this id wins. If none of this id lies about,
    // the table goes on growing past kMostWeapons, up to kMaxWeaponHandle.
    const auto entry = std::find_if(g_Entries.rbegin(), g_Entries.rend(), [=](const Entry& other) {
        return other.m_pWeapon->m_nWeaponId == weaponId && other.m_pWeapon->m_bDropped;
    });
    if (entry == g_Entries.rend()) return nullptr;
    CWeapon* const weapon = entry->m_pWeapon.get();
    ReleaseWeaponWithLinked(weapon->m_nHandle);
    return weapon;
}

CWeapon* AddNew(std::uint16_t weaponId, const Order& order) {
    // The new handle is the present size, so kMaxWeaponHandle itself is still given out, and
    // nothing above it.
    if (g_Entries.size() > kMaxWeaponHandle) return nullptr;
    auto weapon = std::make_unique<CWeapon>();
    weapon->SetHandle(static_cast<std::uint16_t>(g_Entries.size()));
    // A weapon whose set-up fails is destroyed before it gets into the table. Its handle was never
    // taken, and the next one gets it.
    if (!(order.m_bFullSetUp ? weapon->Init(weaponId, order.m_nOwner) : weapon->SetWeaponId(weaponId))) return nullptr;
    return g_Entries.emplace_back(std::move(weapon)).m_pWeapon.get();
}

/// Nothing of its last owner is left, nor of the match in which he had it.
void BeginAnew(CWeapon& weapon, const Order& order) {
    // Only an instance that has served before comes here; a new one has just been through Init or
    // SetWeaponId. The clip is left empty: LinkedGroup fills those of the linked weapons later. A
    // field of CWeapon that must not pass from one owner to the next has to be reset here.
    weapon.m_nClip = weapon.m_nReserve = 0;
    weapon.m_fAmmoRate = 0;
    weapon.m_nLentRounds = 0;
    weapon.m_nBaseReserve = static_cast<std::int16_t>(GetWeaponBaseReserve(*weapon.m_pRecord, order.m_bFullSetUp));
    weapon.m_afScope = {};
    weapon.m_bSpecialBullet = false;
    weapon.m_nDropper = kNoPlayer;
    weapon.m_nDropLifetime = 0xFFFF;
    weapon.m_nDropTime = 0;
    weapon.m_bAmmoSaved = false;
    weapon.m_SavedAmmo = {};
    weapon.m_LinkedAmmo.clear();
    weapon.SetOwner(order.m_nOwner);
    weapon.FinishReload();
}

/// Null when there is no such weapon, or no room.
CWeapon* Acquire(int weaponId, const Order& order) {
    // Checked before the id is narrowed to 16 bits, as it may come straight from a record, where
    // -1 stands for none. With 300 records and a kMaxWeapons of 500, ids 0 to 299 pass.
    if (weaponId < 0 || weaponId >= std::min(GetWeaponButeCount(), kMaxWeapons)) return nullptr;
    CWeapon* weapon = FindReleased(weaponId, order.m_bFullSetUp);
    if (!weapon) weapon = TakeFromGround(weaponId);
    if (weapon) {
        BeginAnew(*weapon, order);
    } else {
        weapon = AddNew(static_cast<std::uint16_t>(weaponId), order);
        if (!weapon) return nullptr;
    }
    weapon->m_bItemOption = order.m_bItemOption;
    // Taken only now, because AddNew may have moved the entries.
    Entry& entry = g_Entries[weapon->m_nHandle];
    entry.m_bInUse = true;
    entry.m_bGivenUp = false;
    entry.m_nHolder = order.m_nOwner;
    entry.m_nBelongsTo = kNoWeapon;
    // Whatever still remembers this handle from an earlier use becomes empty here, before the new
    // owner's first place counts itself.
    EndClaim(entry);
    return weapon;
}

/// A weapon with all that it turns into: its link weapon, that one's link weapon and so on, and the same for the
/// weapons of a full charge. Each knows all others.
class LinkedGroup {
public:
    LinkedGroup(CWeapon& weapon, const Order& order) : m_Order(order), m_Members{{weapon.m_nWeaponId, &weapon}} {
        // Both chains must be complete before the introductions, since each member is told the
        // handles of all others.
        Follow(kLink, &weapon);
        Follow(kFullCharge, &weapon);
        for (const auto& [id, member] : m_Members) Introduce(*member);
    }

private:
    enum Chain { kLink, kFullCharge };

    static int GetNext(Chain chain, const CWeapon& weapon) {
        if (!weapon.m_pRecord) return -1;
        return chain == kLink ? weapon.m_pRecord->LinkWeaponIndex[0] : weapon.m_pRecord->WhenFullChargingLinkWeapon;
    }

    /// A chain that comes back to a member ends there.
    void Follow(Chain chain, CWeapon* from) {
        // Say A links to B and B back to A. B is acquired, A gets its handle, and the loop goes on
        // from B. There A is already known: B gets A's handle and the chain ends. So each id has
        // one instance in the group, and the recursion stops when no new id turns up.
        for (int id = GetNext(chain, *from); id != -1; id = GetNext(chain, *from)) {
            const auto known = m_Members.find(id);
            CWeapon* const next = known != m_Members.end() ? known->second : Acquire(id, m_Order);
            if (!next) return;
            (chain == kLink ? from->m_nLinkHandle : from->m_nChargeLinkHandle) = next->m_nHandle;
            if (known != m_Members.end()) return;

            // Clears what a reused instance still had, and so must come before its own links are
            // written in the next round of the loop.
            next->ResetLinks();
            if (chain == kLink) next->m_nLinkSource = from->m_nWeaponId;
            next->FillClip();
            m_Members.emplace(id, next);
            // A new member may have a successor in the other chain as well, which is followed to
            // its end before this one goes on.
            Follow(chain == kLink ? kFullCharge : kLink, next);
            from = next;
        }
    }

    void Introduce(CWeapon& weapon) {
        const auto main = weapon.m_pRecord ? m_Members.find(weapon.m_pRecord->LinkWeaponIndex[1]) : m_Members.end();
        if (main != m_Members.end()) weapon.m_nMainHandle = main->second->m_nHandle;
        for (const auto& [id, other] : m_Members)
            if (other != &weapon) weapon.AddLinkedHandle(other->m_nHandle);
    }

    const Order& m_Order;
    boost::container::small_flat_map<int, CWeapon*, 4> m_Members;  // by weapon id; mostly it is alone
};

/// `parents` are the weapons that this one is made for: two that stand in for each other would have no end.
std::uint16_t CreateWithLinked(std::uint16_t weaponId, const Order& order, const std::vector<int>& parents) {
    if (!order.m_bNoCheck && !IsWeaponAllowed(weaponId, order.m_nOwner)) return kNoWeapon;
    CWeapon* const weapon = Acquire(weaponId, order);
    if (!weapon) return kNoWeapon;
    weapon->ResetLinks();
    // The constructor does all the work; the group itself is not needed afterwards, as each member
    // now has the handles.
    LinkedGroup(*weapon, order);

    const WeaponBute& record = *weapon->m_pRecord;
    for (std::size_t i = 0; i < record.LinkWeaponModeIndex.size(); ++i) {
        const int id = record.LinkWeaponModeIndex[i];
        const bool isForBuff = record.LinkWeaponModeCheck[i] == kLinkWithBuff;
        // If 10 names 20 and 20 names 10, the call for 20 gets the parents {10} and skips it
        // there. Without this the two would create each other until the table is full.
        if (id < 0 || id >= kMaxWeapons || id == weaponId || std::ranges::find(parents, id) != parents.end()) continue;
        if ((isForBuff ? weapon->m_FlagLinks : weapon->m_ModeLinks).contains(id)) continue;
        std::vector<int> family = parents;
        family.push_back(weaponId);
        const std::uint16_t standIn = CreateWithLinked(static_cast<std::uint16_t>(id), order, family);
        if (standIn == kNoWeapon) continue;
        g_Entries[standIn].m_nBelongsTo = weapon->m_nHandle;
        if (isForBuff)
            weapon->AddFlagLink(standIn, id, &record);
        else
            weapon->AddModeLink(standIn, id, &record);
    }
    return weapon->m_nHandle;
}

// ---- What belongs together

/// What waits beside a weapon: its second part, and those that a mode or a buff can put in its place. One that was
/// dropped, or handed out again since, is on its own.
std::vector<std::uint16_t> GetCompanions(const Entry& entry) {
    const CWeapon& weapon = *entry.m_pWeapon;
    std::vector<std::uint16_t> companions;
    if (weapon.m_nSecondPart != kNoWeapon) companions.push_back(weapon.m_nSecondPart);
    for (const auto* const links : {&weapon.m_ModeLinks, &weapon.m_FlagLinks})
        for (const auto& [id, handle] : *links) companions.push_back(handle);
    // The stored handles are not taken back when a companion goes its own way. Its m_nBelongsTo
    // tells: GiveWeaponAway and Acquire both reset it, so a handle that now means another weapon
    // drops out.
    std::erase_if(companions, [&](std::uint16_t handle) {
        const Entry* const other = FindEntry(handle);
        return !other || !other->m_bInUse || other->m_nBelongsTo != weapon.m_nHandle || other->m_pWeapon->m_bDropped;
    });
    return companions;
}

/// Calls for the weapon, its linked ones, and what waits beside each.
template <class Action>
void ForEachTogether(std::uint16_t handle, Action action) {
    const Entry* const entry = FindEntry(handle);
    if (!entry) return;
    // Goes down through companions of companions, each before the weapon that it waits beside. It
    // ends because a weapon belongs to one other at most.
    const auto visit = [&](std::uint16_t member) {
        for (const std::uint16_t companion : GetCompanions(g_Entries[member])) ForEachTogether(companion, action);
        action(g_Entries[member]);
    };
    for (const std::uint16_t linked : entry->m_pWeapon->m_LinkedHandles) visit(linked);
    visit(handle);
}

/// Whether its owner has it somewhere, or one of its linked weapons, or the weapon that it waits beside.
bool IsKept(const Entry& entry) {
    // A weapon on the ground counts as kept although no place has it; otherwise it would vanish
    // when its former owner's last place is emptied.
    const auto isKept = [](const Entry& member) {
        const Entry* const main = FindEntry(member.m_nBelongsTo);
        return member.m_nPlaces > 0 || member.m_pWeapon->m_bDropped || (main && main->m_bInUse);
    };
    return isKept(entry) || std::ranges::any_of(entry.m_pWeapon->m_LinkedHandles,
                                                [&](std::uint16_t linked) { return isKept(g_Entries[linked]); });
}

// Each entry is tested when its turn comes, not beforehand, because one release can take others
// along. The condition may change the entry that it is asked about.
template <class Condition>
void ReleaseWeapons(Condition isMeant) {
    for (std::size_t i = 0; i < g_Entries.size(); ++i)
        if (isMeant(g_Entries[i])) ReleaseWeaponWithLinked(static_cast<std::uint16_t>(i));
}

bool IsBomb(const CWeapon& weapon) { return weapon.m_pRecord && weapon.m_pRecord->TargetSlot == kTargetSlotBomb; }

}  // namespace

std::uint16_t CreateWeapon(std::uint16_t weaponId, std::uint8_t owner, bool itemOption, bool noCheck, bool fullSetUp,
                           int /*bag*/, bool withLinked) {
    const Order order{owner, itemOption, noCheck, fullSetUp};
    if (withLinked) return CreateWithLinked(weaponId, order, {});
    if (!noCheck && !IsWeaponAllowed(weaponId, owner)) return kNoWeapon;
    const CWeapon* const weapon = Acquire(weaponId, order);
    return weapon ? weapon->m_nHandle : kNoWeapon;
}

// The part gets the same holder as its main weapon and is tied to it both ways: by m_nSecondPart
// for the look-up, and by m_nBelongsTo so that it is released along with it.
CWeapon* CreateSecondPart(const CWeapon& weapon) {
    const std::uint16_t main = weapon.m_nHandle;
    if (!weapon.m_pRecord || weapon.m_pRecord->SubWeaponIndex < 0) return nullptr;
    const std::uint16_t part =
        CreateWeapon(static_cast<std::uint16_t>(weapon.m_pRecord->SubWeaponIndex), GetWeaponHolderSlot(main));
    if (part == kNoWeapon) return nullptr;
    g_Entries[part].m_nBelongsTo = main;
    g_Entries[main].m_pWeapon->m_nSecondPart = part;
    return GetWeapon(part);
}

// ---- Places

CWeapon* WeaponPlace::FindHisWeapon() const {
    // The handle alone won't do, as instances serve again. A place took handle 5 under claim 40;
    // the release makes it 41 and the next order 42, so the place finds nothing, though handle 5
    // is in use.
    const Entry* const entry = FindEntry(m_nHandle);
    return entry && entry->m_nClaim == m_nClaim ? entry->m_pWeapon.get() : nullptr;
}

void WeaponPlace::Change(std::uint16_t handle) {
    // The copy counts as one more place, so LetGo can't bring the count to 0. The old weapon is
    // released only when the copy goes, after the new one has been counted.
    const WeaponPlace old = *this;  // if it is the same one, it stays
    LetGo();
    Take(handle);
}

void WeaponPlace::Take(std::uint16_t handle) {
    Entry* const entry = FindEntry(handle);
    const bool isThere = entry && entry->m_bInUse;
    m_nHandle = isThere ? handle : kNoWeapon;
    if (!isThere) return;
    m_nClaim = entry->m_nClaim;
    ++entry->m_nPlaces;
}

// With the weapon in a slot and in the hand the count is 2: emptying the slot leaves 1 and it
// stays, emptying the hand leaves 0 and it goes, unless IsKept finds another reason. The claim is
// compared before counting down, or a stale place would take one from the next owner's count.
void WeaponPlace::LetGo() {
    Entry* const entry = FindEntry(std::exchange(m_nHandle, kNoWeapon));
    if (!entry || entry->m_nClaim != m_nClaim || --entry->m_nPlaces > 0 || IsKept(*entry)) return;
    ReleaseWeaponWithLinked(entry->m_pWeapon->m_nHandle);
}

WeaponInHand& WeaponInHand::operator=(const CWeapon* weapon) {
    m_Place = weapon ? weapon->m_nHandle : kNoWeapon;
    return *this;
}

// ---- Look-ups

CWeapon* GetWeapon(std::uint16_t handle) {
    // Also gives an instance that has been released. GetHeldWeapon is the one that tells the
    // difference.
    const Entry* const entry = FindEntry(handle);
    return entry ? entry->m_pWeapon.get() : nullptr;
}

CWeapon* GetHeldWeapon(std::uint16_t handle) {
    const Entry* const entry = FindEntry(handle);
    return entry && entry->m_bInUse && !entry->m_bGivenUp ? entry->m_pWeapon.get() : nullptr;
}

int GetWeaponTableSize() { return static_cast<int>(g_Entries.size()); }

std::vector<CWeapon*> GetDroppedWeapons() {
    std::vector<CWeapon*> dropped;
    for (const Entry& entry : g_Entries)
        if (entry.m_pWeapon->m_bDropped) dropped.push_back(entry.m_pWeapon.get());
    return dropped;
}

std::uint8_t GetWeaponHolderSlot(std::uint16_t handle) {
    const Entry* const entry = FindEntry(handle);
    return entry ? entry->m_nHolder : kNoPlayer;
}

// Of several the one with the highest handle counts. The position may be null if only the answer
// matters, and is left alone when there is no such bomb.
bool FindDroppedBombPosition(LTVector* position) {
    const auto isDroppedBomb = [](const Entry& entry) {
        return entry.m_pWeapon->m_bDropped && IsBomb(*entry.m_pWeapon);
    };
    const auto last = std::find_if(g_Entries.rbegin(), g_Entries.rend(), isDroppedBomb);
    if (last == g_Entries.rend()) return false;
    if (position) *position = last->m_pWeapon->m_vDropPosition;
    return true;
}

// ---- Changes

void SetWeaponHolderSlotWithLinked(std::uint16_t handle, std::uint8_t slot) {
    ForEachTogether(handle, [slot](Entry& entry) { entry.m_nHolder = slot; });
}

void GiveWeaponAway(std::uint16_t handle) {
    // Cuts the weapon off from the one it waited beside, which would otherwise still take it along
    // when released. Its own companions keep their tie and go with it.
    if (Entry* const entry = FindEntry(handle)) entry->m_nBelongsTo = kNoWeapon;
    ForEachTogether(handle, EndClaim);
}

void MarkWeaponDropped(std::uint16_t handle) {
    if (Entry* const entry = FindEntry(handle)) entry->m_bGivenUp = true;
}

void ReleaseWeapon(std::uint16_t handle) {
    Entry* const entry = FindEntry(handle);
    if (!entry) return;
    CWeapon& weapon = *entry->m_pWeapon;
    // Collected first: the links are reset below, and afterwards nothing would lead to the
    // companions.
    const std::vector<std::uint16_t> companions = GetCompanions(*entry);
    const std::uint16_t secondPart = weapon.m_nSecondPart;
    weapon.ResetLinks();
    if (weapon.m_bDropped) weapon.OnPickedUp(kNoPlayer, {});
    entry->m_bInUse = false;
    EndClaim(*entry);
    weapon.PutAway();
    for (const std::uint16_t companion : companions) {
        // The tie must go even for one that stays, because this handle will be in use again for
        // somebody else's weapon, and IsKept would take that for its main one. The second part is
        // released even if a place has it.
        g_Entries[companion].m_nBelongsTo = kNoWeapon;  // one that is in his slot by now is on its own
        if (companion == secondPart || !IsKept(g_Entries[companion])) ReleaseWeaponWithLinked(companion);
    }
}

void ReleaseWeaponWithLinked(std::uint16_t handle) {
    const CWeapon* const weapon = GetWeapon(handle);
    if (!weapon) return;
    const std::vector<std::uint16_t> linkedHandles = weapon->m_LinkedHandles;
    for (const std::uint16_t linked : linkedHandles) ReleaseWeapon(linked);
    ReleaseWeapon(handle);
}

void ReleaseWeaponsOf(std::uint8_t slot) {
    // What he has dropped stays in the world when he goes. It must lose his slot first, together
    // with all that belongs to it, or the second pass would release it as his.
    for (std::size_t i = 0; i < g_Entries.size(); ++i)
        if (g_Entries[i].m_nHolder == slot && g_Entries[i].m_pWeapon->m_bDropped)
            SetWeaponHolderSlotWithLinked(static_cast<std::uint16_t>(i), kNoPlayer);
    ReleaseWeapons([=](const Entry& entry) { return entry.m_bInUse && entry.m_nHolder == slot; });
}

// ---- The start of a round, and of a world

void ReleaseAllDroppedWeapons() {
    ReleaseWeapons([](const Entry& entry) { return entry.m_pWeapon->m_bDropped; });
}

void ReleaseMarkedWeapons() {
    // The mark is cleared as it is read, so it counts for one call only.
    ReleaseWeapons([](Entry& entry) { return std::exchange(entry.m_bGivenUp, false); });
}

void ReleaseBombWeapons() {
    ReleaseWeapons([](Entry& entry) {
        const bool isBomb = IsBomb(*entry.m_pWeapon);
        if (isBomb) entry.m_bGivenUp = false;
        return isBomb;
    });
}

void ResetWeaponRoundCounters() {
    // Released instances are included, as BeginAnew doesn't set these two fields itself.
    for (const Entry& entry : g_Entries) {
        CWeapon& weapon = *entry.m_pWeapon;
        if (!weapon.m_pRecord || !IsOneOf(weapon.m_pRecord->TargetSlot, kTargetSlotPrimary, kTargetSlotSecondary))
            continue;
        weapon.m_nGhostState = 0;
        weapon.m_fGhostGauge = 0;
    }
}

// Ends every CWeapon, so no pointer may be kept beyond this. Places may outlive it: their handles
// find nothing, or later a weapon with a higher claim.
void ClearWeaponTable() { g_Entries.clear(); }
