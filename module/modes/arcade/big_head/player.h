// A player whose head grows with each kill and shrinks with each death, and is largest in his team's show time.
#pragma once

#include "modes/arcade/shown_score.h"
#include "player/player_obj.h"

#include <array>
#include <cstdint>

struct BigHeadCounter {
    int m_nCount = 0;
    std::uint32_t m_nTime = 0;  ///< clock at the last increase, ms

    void Add(int amount);
};

/// What a match changes of him.
struct BigHeadRecord {
    static constexpr int kNormalLevel = 2, kHighestLevel = 4, kBigHeadLevel = 5;

    int m_nHeadLevel = kNormalLevel;
    int m_nSavedSlot = -1;          ///< in hand before he became a big head, -1 for none
    WeaponPlace m_nLentMelee;       ///< the mode's weapon in place of his knife
    WeaponPlace m_nSavedMelee;      ///< what the slot held before
    BigHeadCounter m_Points;        ///< that he has earned his team
    BigHeadCounter m_BigHeadKills;  ///< made as a big head
    BigHeadCounter m_BigHeadsKilled;
    std::array<std::uint16_t, kBigHeadLevel + 1> m_nDeaths{};  ///< by head level
};

class GamePlayer_BigHead : public CPlayerObj, public HasShownScore, public BigHeadRecord {
public:
    bool IsBigHead() const { return m_nHeadLevel == kBigHeadLevel; }
    void SetHeadLevel(int level);
    void SetBigHead() { m_nHeadLevel = kBigHeadLevel; }
    void BecomeBigHead(int weaponId);   ///< with that weapon in hand, once he lives
    void EquipAsBigHead(int weaponId);  ///< the same without its health
    void EndBigHead();
    void CountDeath() { ++m_nDeaths[static_cast<std::size_t>(m_nHeadLevel)]; }
    void CountBigHeadHunt() { m_BigHeadsKilled.Add(1); }

    int GetShownScore() const override { return m_Points.m_nCount; }
    bool OnSetArmorReq(MessageReader message) override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    void SendPlayerInfoToObservers() override;  ///< and to everybody else
    bool ChangeWeapon(int slot) override { return !IsBigHead() && CPlayerObj::ChangeWeapon(slot); }
    bool ChangeWeaponBySwitch(int slot) override { return !IsBigHead() && CPlayerObj::ChangeWeaponBySwitch(slot); }
    void OnReqDropWeapon(const GAMEPROTO_CS_REQ_DROPWEAPON& request) override;
    void OnPickUpWeaponReq(const GAMEPROTO_CS_PICKUPWEAPONREQ& request) override;
    bool MayCarry(const WeaponBute& weapon, int place) override;

private:
    void TakeBigHeadWeapon(int weaponId);
    void ReturnBigHeadWeapon();
    void WearArmor(bool on);
    void TellAll();
};
