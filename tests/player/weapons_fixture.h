// Players with weapons of the test's own.
#pragma once

#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "protocol/weapon.h"
#include "tests/player/life_fixture.h"
#include "tests/support/sample_tables.h"

class WeaponsFixture : public LifeFixture {
protected:
    using LifeFixture::LifeFixture;
    ~WeaponsFixture() override {
        if (auto* const type = GetCharacterType()) type->VVIPCharBuffFlag = {};
    }

    /// The last report of the slots.
    GAMEPROTO_SC_SET_WEAPONSLOT GetReport(const CPlayerObj& player) {
        const auto reports = Heard<GAMEPROTO_SC_SET_WEAPONSLOT>(player, MSG_SC_SET_WEAPONSLOT);
        EXPECT_FALSE(reports.empty());
        return reports.empty() ? GAMEPROTO_SC_SET_WEAPONSLOT{} : reports.back();
    }

    void SetAbilities(const std::string& rows) {
        engine.SetTable(kItemAbilityTable, MakeTable("061_item_abilities.txt", rows));
    }

    /// Of the character type that the user has from then on.
    static void SetCharacterAbility(const CPlayerObj& player, std::uint8_t ability) {
        GetUserInfoSlot(player.tCharacterIndex)->tCharItemInfoIndex = 1;
        GetCharacterType()->VVIPCharBuffFlag = {ability};
    }

private:
    static CharacterTypeBute* GetCharacterType() { return const_cast<CharacterTypeBute*>(GetCharacterTypeBute(1)); }
};
