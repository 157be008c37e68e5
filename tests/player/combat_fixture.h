// Players who attack each other through the messages of their clients:
//
//     TEST_F(Shots, …) {
//         Fighter& shooter = AddPlayer(0, 0);
//         Arm(shooter, kRifle);
//         Request(shooter, &CPlayerObj::OnMsgClientFire, fire);
//     }
#pragma once

#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/message_class.h"
#include "tests/player/request.h"
#include "tests/support/fighters.h"

#include <memory>

// Of the sample.
inline constexpr std::uint16_t kRifle = 1;    // 31 points
inline constexpr std::uint16_t kShotgun = 6;  // 8 pellets
inline constexpr std::uint16_t kKnife = 10;
inline constexpr std::uint16_t kGrenade = 12;

struct Fighter : CPlayerObj {
    void RecordHit(const HitReport& hit) override { m_Reports.push_back(hit); }
    std::vector<HitReport> m_Reports;
};

class CombatFixture : public FightFixture {
protected:
    ~CombatFixture() override {
        for (const auto& [record, original] : m_Changed) *record = *original;
    }

    /// They stand 500 apart in the order of their slots.
    Fighter& AddPlayer(std::uint8_t slot, std::uint8_t team) {
        auto& player = Add<Fighter>(slot, team);
        g_pServer->SetPosition(player.m_hObject, {500.0f * slot, 0, 0});
        RunFrames();  // the clients know him from then on
        return player;
    }

    /// A weapon's record, for the time of the test.
    WeaponBute& Change(std::uint16_t weaponId) {
        auto* const record = const_cast<WeaponBute*>(GetWeaponBute(weaponId));
        m_Changed.emplace_back(record, std::make_unique<WeaponBute>(*record));
        return *record;
    }

    /// The weapon has ten rounds, and costs none unless the test wants it.
    CWeapon& Arm(CPlayerObj& player, std::uint16_t weaponId, bool costsAmmo = false) {
        if (!costsAmmo) Change(weaponId).UnlimitedAmmo = 1;
        CWeapon& weapon = *GetWeapon(CreateWeapon(weaponId, player.tCharacterIndex, false, true, false, -1, false));
        weapon.m_nClip = 10;
        weapon.m_nReserve = 0;
        player.m_pWeapon = &weapon;
        return weapon;
    }

private:
    std::vector<std::pair<WeaponBute*, std::unique_ptr<WeaponBute>>> m_Changed;
};
