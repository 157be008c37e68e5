/*
 * Accepts the special weapon manager's calls without storing, timing or sending anything. The
 * definitions are weak, so a strong one for the same method takes its place at link time.
 */
#include "equipment/special_weapons.h"

// The key is not recorded, so GiveToPlayer and EraseReleasedWithKey have no entry to look up for
// it later.
[[gnu::weak]] void CSpecialWeaponMgr::AddSpecialWeapon(int key, const std::string& position,
                                                       const SpecialWeaponSource& source, std::uint8_t reservedFor) {}
[[gnu::weak]] void CSpecialWeaponMgr::GiveToPlayer(int key, std::uint8_t slot) {}
[[gnu::weak]] void CSpecialWeaponMgr::OnWeaponObject(std::uint8_t slot, HOBJECT object, const std::string& position,
                                                     bool goesOff) {}
[[gnu::weak]] void CSpecialWeaponMgr::Update(float seconds) {}
[[gnu::weak]] void CSpecialWeaponMgr::ReleaseOwnedBy(std::uint8_t slot, CCharacter* character) {}
[[gnu::weak]] void CSpecialWeaponMgr::EraseReleased() {}
[[gnu::weak]] void CSpecialWeaponMgr::EraseReleasedWithKey(int key) {}
[[gnu::weak]] void CSpecialWeaponMgr::ClearPlayerSpecialWeapon(std::uint8_t slot) {}
[[gnu::weak]] void CSpecialWeaponMgr::SendSpecialWeaponState(const SpecialWeaponInfo& weapon) {}
// Neither the countdown value nor the client is used, so no message goes out whichever flags are
// set.
[[gnu::weak]] void CSpecialWeaponMgr::SendCountdown(HOBJECT object, std::uint8_t seconds, bool first, HCLIENT client,
                                                    bool second, int kind) {}
[[gnu::weak]] void CSpecialWeaponMgr::SendGrenadePos(std::uint8_t slot, const std::string& position) {}
