// Armour: takes a part of each hit and wears out. Armours live in one pool and are reused; a character holds the index
// of his.
#pragma once

#include <cstddef>
#include <cstdint>

inline constexpr std::int8_t kNoArmor = -1;
inline constexpr std::uint32_t kNoArmorItem = 0xFFFFFFFF;
inline constexpr std::size_t kMaxArmors = 128;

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
    void AbsorbDamage(int damageType, int hitNode, int& damage, std::uint16_t weaponId, int& level);
    float GetWeaponArmorFactor(std::uint32_t weaponId, int column) const;

    std::int8_t m_nPoolIndex = kNoArmor;
    std::uint32_t m_nItemId = kNoArmorItem;
    int m_nArmorIndex = 0;  ///< block of the weapons' armour tables
    float m_fRatio = 0;     ///< points for each point of damage that gets through
    std::uint8_t m_nPoints = 100;
    std::uint16_t m_nExtraPoints = 0;  ///< used when the others are gone
    bool m_bExtraArmor = false;
    bool m_bEquipped = true;

private:
    struct Hit;
    void AbsorbInVazu6(const Hit& hit, int& damage, int& level);
    void AbsorbInWave(const Hit& hit, int& damage, int& level);
    void LetThrough(float factor, int& damage);
    int GetCost(int damage) const;  ///< points
    bool IsWornOut() const { return m_nPoints == 0 && m_nExtraPoints == 0; }
};

// kNoArmor for none, and while all that there can be are worn.
std::int8_t AcquireArmor(std::uint32_t itemId);  ///< a full one
std::int8_t CreateArmor(std::uint32_t itemId);
std::int8_t FindFreeArmor(std::uint32_t itemId);
CArmor* GetArmor(int index);  ///< null for a bad index
void ReleaseArmor(int index);
void ClearArmorPool();
