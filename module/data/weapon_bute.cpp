/*
 * Loads the weapon records and keeps an index of pointers to them beside, with null where a slot
 * has no weapon. Read fills a record and notes its slot, BeforeSharing adds values from a host
 * table, and AfterLoading builds the index from the finished records. The queries use only this
 * index, after cutting the id to a signed 16-bit number.
 */
#include "data/weapon_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"
#include "data/weapon_reader.h"
#include "shell/globals.h"

#include <algorithm>
#include <new>
#include <set>
#include <utility>

namespace {

constexpr std::string_view kNoWeaponName = "DummyWeapon";

std::span<std::byte> BytesOf(WeaponBute& weapon) { return std::as_writable_bytes(std::span(&weapon, 1)); }

/// Slots without a weapon are all zero, or hold what another server has left there.
bool IsFilled(const WeaponBute& weapon, std::size_t slot) {
    if (weapon.WeaponId != slot) return false;
    const auto bytes = std::as_bytes(std::span(&weapon, 1));
    // In slot 0 the id proves nothing, as an empty record has id 0 too, so one byte other than 0
    // has to show that there is a weapon. In other slots a matching id is enough.
    return slot > 0 || std::ranges::any_of(bytes, [](std::byte byte) { return byte != std::byte{0}; });
}

class WeaponTable : public DataTable<WeaponBute> {
public:
    WeaponTable()
        : DataTable({.name = "CWeaponButeMgr",
                     .file = "rez\\butes\\bf005.ltc",
                     .key = "Weapon",
                     .failure = "WEAPON_BUTE_FILE Loading Failed",
                     .slots = kMaxWeapons,
                     .slotKey = "WeaponIndex"}) {}

    bool LoadAgain() {
        // The index points into the records, so it has to go before they are loaded anew. Pointers
        // that callers have kept don't outlive this either.
        Forget();
        return Load();
    }
    void Forget() {
        m_Weapons.clear();
        Clear();
    }
    const WeaponBute* Find(std::int16_t id) const { return IsInRange(id) ? m_Weapons[Slot(id)] : nullptr; }
    // The index is empty until a load has finished, so until then every id is out of range.
    bool IsInRange(std::int16_t id) const { return id >= 0 && Slot(id) < m_Weapons.size(); }

protected:
    /// A weapon that comes twice is the last one.
    void Read(RecordReader& from, WeaponBute& weapon) override {
        // The distance from the first record is the slot. When it has been noted before, the
        // record is built anew, so that nothing of the earlier weapon stays in fields that the
        // later one leaves out.
        if (!m_ReadSlots.insert(static_cast<std::size_t>(&weapon - &At(0))).second)
            new (&weapon) WeaponBute();  // an assignment would copy what lies between the members into the checksum
        ReadWeapon(from, weapon);
        // A placeholder is known only once its name is read. Its bytes then go back to zero, its
        // id included, so that IsFilled turns it down in every slot, 0 too.
        if (weapon.WeaponName != kNoWeaponName) return;
        for (std::byte& byte : BytesOf(weapon))  // most are 0, and memory that nobody has written to costs none
            if (byte != std::byte{0}) byte = std::byte{0};
    }

    bool IsEmptyPlace(RecordReader& from) override {
        const CLTAElement* const name = from.Find("WeaponName");
        // An entry without a name isn't taken for an empty place.
        return name && name->Value(1) && name->Value(1)->Text() == kNoWeaponName;
    }

    void BeforeSharing() override {
        const HostTable* const values = g_pServer->GetHostTable(kWeaponValueTable);
        for (int i = 0; values && i < values->GetRowCount(); ++i) {
            const HostRow row = values->GetRowAt(i);
            const std::int32_t id = row.Int(0);
            // The ids come from another table and may fit no weapon here. A value written into an
            // empty slot 0 would also make IsFilled take it for a weapon.
            if (id < 0 || id >= GetCount() || !IsFilled(At(Slot(id)), Slot(id))) continue;
            At(Slot(id)).HostValue = row.Real(1);
        }
    }

    void AfterLoading(TableSource source) override {
        const std::span<const WeaponBute> records = Records();
        m_Weapons.assign(records.size(), nullptr);
        const auto enter = [&](std::size_t slot) {
            if (slot < records.size() && IsFilled(records[slot], slot)) m_Weapons[slot] = &records[slot];
        };
        // Records from shared memory didn't pass through Read, so no slots are noted and each one
        // has to be looked at.
        if (source == TableSource::SharedMemory) {
            for (std::size_t slot = 0; slot < records.size(); ++slot) enter(slot);
        } else {  // a look at each empty place would bring in its memory
            // The exchange also empties the set. Slots left in it would make the next load take
            // each weapon for a repeated one.
            for (const std::size_t slot : std::exchange(m_ReadSlots, {})) enter(slot);
        }
    }

private:
    static std::size_t Slot(std::int32_t id) { return static_cast<std::size_t>(id); }

    std::vector<const WeaponBute*> m_Weapons;  ///< by id
    std::set<std::size_t> m_ReadSlots;         ///< while it loads
} g_Weapons;

/// Without a weapon no flag is set, but all are for an id that no weapon can have.
template <std::size_t Count>
std::uint32_t GetFlagWord(std::array<std::uint32_t, Count> WeaponBute::*words, int which, int weaponId) {
    // 65535 becomes -1 here, which is out of range and so gives all bits.
    const std::int16_t id = static_cast<std::int16_t>(weaponId);
    if (which < 0 || which >= static_cast<int>(Count) || !g_Weapons.IsInRange(id)) return ~0u;
    const WeaponBute* const weapon = g_Weapons.Find(id);
    return weapon ? (weapon->*words)[static_cast<std::size_t>(which)] : 0;
}

}  // namespace

bool LoadWeaponButeTable() { return g_Weapons.LoadAgain(); }
void ClearWeaponButeTable() { g_Weapons.Forget(); }

int GetWeaponButeCount() { return g_Weapons.GetCount(); }
const WeaponBute* GetWeaponBute(int weaponId) { return g_Weapons.Find(static_cast<std::int16_t>(weaponId)); }

std::uint32_t GetWeaponFlags(int kind, int weaponId) { return GetFlagWord(&WeaponBute::GunAttributes, kind, weaponId); }
std::uint32_t TestWeaponFlags(int kind, int weaponId, std::uint32_t mask) {
    // For an id or kind out of range this answers the whole mask, not 0. A result other than 0
    // therefore doesn't prove that there is a weapon.
    return GetWeaponFlags(kind, weaponId) & mask;
}
std::uint32_t GetWeaponKnifeFlags(int which, int weaponId) {
    return GetFlagWord(&WeaponBute::KnifeAttributes, which, weaponId);
}

bool IsWeaponType16(int weaponId) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    // Both are compared, because the subtype alone doesn't settle it: item weapons give its
    // numbers other meanings.
    return weapon && weapon->WeaponClass == kWeaponClassPistol && weapon->SubType == kCharacterPistol;
}
