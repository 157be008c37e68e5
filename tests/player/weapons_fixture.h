// Players with weapons of the test's own, and what their clients ask for:
//
//     Ask(player, &CPlayerObj::OnReqChangeWeapon, GAMEPROTO_CS_REQ_CHANGEWEAPON{.m_nSlot = 1});
#pragma once

#include "data/character_type.h"
#include "data/weapon_bute.h"
#include "protocol/weapon.h"
#include "tests/player/life_fixture.h"

class WeaponsFixture : public LifeFixture {
protected:
    using LifeFixture::LifeFixture;
    ~WeaponsFixture() override {
        if (auto* const type = GetCharacterType()) type->VVIPCharBuffFlag = {};
    }

    template <class Message>
    bool Ask(CPlayerObj& player, bool (CPlayerObj::*handler)(MessageReader), Message request) {
        return (player.*handler)(Write(player, request));
    }

    template <class Message>
    static MessageWriter Write(const CPlayerObj& player, Message request) {
        request.m_nSequence = static_cast<std::uint8_t>(player.m_nLastSequence + 1);
        MessageWriter message;
        request.Write(message);
        return message;
    }

    /// The last report of the slots.
    GAMEPROTO_SC_SET_WEAPONSLOT GetReport(const CPlayerObj& player) {
        const auto reports = Heard<GAMEPROTO_SC_SET_WEAPONSLOT>(player, MSG_SC_SET_WEAPONSLOT);
        EXPECT_FALSE(reports.empty());
        return reports.empty() ? GAMEPROTO_SC_SET_WEAPONSLOT{} : reports.back();
    }

    void SetAbilities(const std::string& rows) {
        engine.SetTable(61, host::ParseHostTable("ability:i key_a:i key_b:i weapon_class:i key_d:i unused_5:i level:i "
                                                 "value_1:f value_2:f value_3:f\n" +
                                                     rows,
                                                 "61"));
    }

    /// Of the character type that the user has from then on.
    static void SetCharacterAbility(const CPlayerObj& player, std::uint8_t ability) {
        GetUserInfoSlot(player.tCharacterIndex)->tCharItemInfoIndex = 1;
        GetCharacterType()->VVIPCharBuffFlag = {ability};
    }

private:
    static CharacterTypeBute* GetCharacterType() { return const_cast<CharacterTypeBute*>(GetCharacterTypeBute(1)); }
};
