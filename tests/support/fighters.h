// Characters that fight each other in the match of a test:
//
//     TEST_F(Damage, …) {
//         StartFight(kGameTypeTeamMatch);
//         CCharacter& victim = Add(0, 0);
//         Hit(Add(8, 1), victim, 30);
//     }
#pragma once

#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "tests/support/match_fixture.h"

/// Makes objects of a test's own class, which counts as one of the module's.
template <class Object>
Object& Create(const char* parent, const ObjectCreateInfo& info = {}) {
    // Static, so that the address given to CreateObject stays valid after the return; each Object
    // type has its own definition. It is filled again on every call because the parent is looked
    // up in the server that runs now.
    static ClassDef definition;
    definition = {.name = "TestObject",
                  .parent = g_pServer->FindClass(parent),
                  .construct = ConstructObject<Object>,
                  .destruct = [](BaseClass* object) { object->~BaseClass(); },
                  .objectSize = sizeof(Object)};
    // The cast to a reference throws std::bad_cast when the created object is not an Object.
    return dynamic_cast<Object&>(*g_pServer->CreateObject(&definition, info));
}

class FightFixture : public MatchFixture {
protected:
    // The round flags are set directly, after StartMatch, so a test needs no played round start
    // before characters can fight.
    void StartFight(int gameType, host::Level level = {}) {
        StartMatch(0, std::move(level));
        GetRoomInfo()->nGameType = gameType;
        g_pRoundMgr->m_bRoundStarted = true;
        g_pRoundMgr->m_bCountedRound = true;
    }

    /// A living character of 100 health whose user has the number 100 + slot.
    template <class Character = CCharacter>
    Character& Add(std::uint8_t slot, std::uint8_t team) {
        // The parent is CCharacter for a derived Character too.
        auto& character = Create<Character>("CCharacter");
        g_pCharacterMgr->SetCharacter(&character, slot);
        character.tCharacterIndex = slot;
        character.m_bAlive = true;
        character.m_bSuperMode = false;
        character.m_nHealth = 100;
        character.m_nUsn = 100 + slot;
        UserInfo& user = *GetUserInfoSlot(slot);
        // Clears what an earlier user of the slot left before the new values go in.
        user = {};
        user.bInUse = true;
        // The same number as in the character: slot 8 has 108 in both places, so lookups by user
        // and by character agree.
        user.nUserNumber = character.m_nUsn;
        g_pRoundMgr->m_TeamTable.m_Slots[slot].m_nTeam = team;
        g_pRoundMgr->m_RespawnInfo[slot].m_bInUse = g_pRoundMgr->m_RespawnInfo[slot].m_bReady = true;
        return character;
    }
    static void PutAt(const CCharacter& character, const LTVector& position) {
        g_pServer->SetPosition(character.m_hObject, position);
    }

    // Only the handles of the two characters go into the damage; their objects must therefore
    // still exist on the server.
    void Hit(const CCharacter& attacker, const CCharacter& victim, float amount, int type = kDamageShot) {
        DamageStruct{.m_fDamageAmount = amount, .m_eDamageType = type}.Send(attacker.m_hObject, victim.m_hObject, true);
    }
};
