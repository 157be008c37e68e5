// A pistol that comes with the character. It shares the slot of the one in the player's bag, and they take turns.
#pragma once

#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/weapon.h"
#include "tests/support/played_match.h"
#include "tests/support/sample_tables.h"

class CharactersPistol {
public:
    /// Before the match begins.
    explicit CharactersPistol(HeadlessEngine& engine) {
        engine.SetTable(kItemAbilityTable, MakeTable("061_item_abilities.txt", "30 1 1 -1 0 0 0 1608 1608 0\n"));
    }
    ~CharactersPistol() { Type().VVIPCharBuffFlag = {}; }
    CharactersPistol(const CharactersPistol&) = delete;
    CharactersPistol& operator=(const CharactersPistol&) = delete;

    static void Give(MatchClient& player) {
        Type().VVIPCharBuffFlag = {kAbilityRapidThrow};
        player.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    }
    /// Or the other one, when it is its turn.
    static void Select(MatchClient& player) {
        player.Say(MSG_CS_REQ_CHANGEWEAPON,
                   GAMEPROTO_CS_REQ_CHANGEWEAPON{.m_nSlot = kTargetSlotSecondary, .m_nOldSlot = kTargetSlotMelee});
    }

private:
    static CharacterTypeBute& Type() { return const_cast<CharacterTypeBute&>(*GetCharacterTypeBute(1)); }
};
