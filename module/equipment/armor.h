// Armour: takes a part of each hit and wears out. Armours live in one pool and are reused; a character holds the index
// of his.
#pragma once

#include <cstdint>

inline constexpr std::int8_t kNoArmor = -1;

class CArmor {
public:
    CArmor();
    virtual ~CArmor();

    void SetArmorItem(std::uint32_t itemId);
    void Refill();
    void EnableExtraArmor();
    void DisableExtraArmor();
    void ClearArmorPoints() { m_nPoints = 0; }
    void SetPoolIndex(std::int8_t index) { m_nPoolIndex = index; }
    std::uint8_t GetArmorPoints() const { return m_bEquipped ? m_nPoints : 0; }
    std::uint16_t GetExtraArmorPoints() const { return m_bEquipped ? m_nExtraPoints : 0; }

    /// Lowers the damage to what gets through. `level` is the armour's level if it took part, else it stays.
    void AbsorbDamage(int hitLocation, int column, int& damage, std::uint16_t weaponId, int& level);
    float GetWeaponArmorFactor(std::uint32_t weaponId, int column) const;

    std::int8_t m_nPoolIndex = kNoArmor;
    std::uint32_t m_nItemId = 0xFFFFFFFF;
    int m_nArmorIndex = 0;  ///< block of the weapons' armour tables
    float m_fRatio = 0;     ///< points for each point of damage that gets through
    std::uint8_t m_nPoints = 100;
    std::uint16_t m_nExtraPoints = 0;  ///< used when the others are gone
    bool m_bExtraArmor = false;
    bool m_bEquipped = true;
};

std::int8_t AcquireArmor(std::uint32_t itemId);  ///< a full one
std::int8_t CreateArmor(std::uint32_t itemId);
std::int8_t FindFreeArmor(std::uint32_t itemId);
CArmor* GetArmor(int index);  ///< null for a bad index
void ReleaseArmor(int index);
void ClearArmorPool();
