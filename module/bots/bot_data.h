// How well a bot plays, and with what. Every bot that the server itself drives has such a part.
#pragma once

#include <cstdint>
#include <map>

class BotDataContainer {
public:
    static constexpr int kWeaponClasses = 8;

    virtual ~BotDataContainer() = default;

    void SetLevel(int level) { m_nBotLevel = static_cast<std::uint32_t>(level); }
    void SetWeapon(int weaponKey) { m_nBotWeapon = static_cast<std::uint32_t>(weaponKey); }
    /// How it handles weapons of a class; -1 isn't stored.
    virtual void SetValue(int weaponClass, int variant) {
        if (variant != -1) m_mapBotValues[weaponClass] = variant;
    }
    virtual void LoadBotTableValues() {}  ///< its weapons and armour, once level and weapon key are set

    virtual int GetWeaponClassType() const { return -1; }  ///< of the weapon in hand; -1 for none that bots know
    int GetCurrentWeaponValue() const {                    ///< how it handles that; -1 for any when nothing is stored
        const auto value = m_mapBotValues.find(GetWeaponClassType());
        return value != m_mapBotValues.end() ? value->second : -1;
    }

    std::uint32_t m_nBotLevel = 3;
    std::uint32_t m_nBotWeapon = 0;
    std::map<int, int> m_mapBotValues;
};
