// Special weapons of the AI modes: lent to a player for some time, or until they are used up.
#pragma once

#include "engine/types.h"
#include "shell/globals.h"
#include "shell/numbers.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

class CCharacter;
class CPlayerObj;

/// What a level or a drop offers.
struct SpecialWeaponSource {
    std::uint16_t m_nWeaponId = kNoWeapon;
    bool m_bAmmoLimited = true;  ///< it ends when it is empty, a bomb when its fuse is over
    float m_fArmTime = 0;        ///< fuse of a bomb, seconds
    float m_fHoldTime = 0;       ///< how long the player may keep it, seconds
};

std::optional<SpecialWeaponSource> FindSpecialWeaponSource(int id);  ///< from the host table

struct SpecialWeaponInfo {
    SpecialWeaponSource m_Source;
    int m_nKind = 0;  ///< a SpecialWeaponKind
    std::uint8_t m_nOwner = kNoPlayer;
    std::uint8_t m_nReservedFor = kNoPlayer;  ///< kNoPlayer: anybody may take it
    std::string m_sPosition;                  ///< name of its place, at most 13 characters
    HOBJECT m_hObject;                        ///< once it is thrown or placed
    bool m_bArmed = false;
    float m_fArmCountdown = 0;
    float m_fHoldCountdown = 0;
    std::uint8_t m_nArmSeconds = 0;
    std::uint8_t m_nHoldSeconds = 0;
};

class CSpecialWeaponMgr {
public:
    void AddSpecialWeapon(int key, const std::string& position, const SpecialWeaponSource& source,
                          std::uint8_t reservedFor = kNoPlayer);
    void GiveToPlayer(int key, std::uint8_t slot);
    /// A thrown one has become an object, or goes off.
    void OnWeaponObject(std::uint8_t slot, HOBJECT object, const std::string& position, bool goesOff);
    void Update(float seconds);
    void ReleaseOwnedBy(std::uint8_t slot, CCharacter* character);  ///< takes back the first that he holds
    void Forget(std::uint8_t slot);                                 ///< whoever had it leaves, also an armed bomb
    void EraseReleased();                                           ///< those without an owner
    void EraseReleasedWithKey(int key);
    void ClearPlayerSpecialWeapon(std::uint8_t slot);  ///< empties his hands, nothing else

    void SendSpecialWeaponState(const SpecialWeaponInfo& weapon);
    void SendCountdown(HOBJECT object, std::uint8_t seconds, bool first, HCLIENT client, bool second, int kind);
    void SendGrenadePos(std::uint8_t slot, const std::string& position);

    std::multimap<int, SpecialWeaponInfo> m_Weapons;  ///< by the key of the drop or event that offers them

private:
    bool CountDown(SpecialWeaponInfo& weapon, const CPlayerObj& owner, float seconds);
    void End(const SpecialWeaponInfo& weapon);  ///< it has left the list
};
