// Who takes part. Whoever counts, pays, draws, heals or hits players asks here, and compares no flags himself.
//
// Three steps, each within the one before:
//   PlaysInMatch  has a place in the match: a person or a computer player, also while he loads or is dead. No observer;
//                 but in a captain match, those whom the room calls observers are reserves, and play.
//   IsInWorld     has loaded, so that he can be respawned, seen and told things
//   IsLiving      is alive in the world at this moment
//
// Beside them:
//   IsLoading     is connected, but hasn't come into the world yet
//   CanEarn       plays and doesn't load: also true of somebody who is just leaving
#pragma once

#include "character/character_mgr.h"
#include "shell/globals.h"

bool PlaysInMatch(int slot);
bool IsInWorld(int slot);
bool IsLiving(int slot);
bool IsLoading(int slot);
bool CanEarn(int slot);

inline bool PlaysInMatch(const CCharacter& character) { return PlaysInMatch(character.tCharacterIndex); }
inline bool IsInWorld(const CCharacter& character) { return IsInWorld(character.tCharacterIndex); }
inline bool IsLiving(const CCharacter& character) { return IsLiving(character.tCharacterIndex); }

/// Calls `step(CCharacter&)` for all who fit the question, in the order of the slots. Each slot is looked up at its
/// turn, so a step may kill or remove anybody: ForEachPlayer(IsLiving, [](CCharacter& player) { … });
template <class Step>
void ForEachPlayer(bool (*question)(int slot), Step&& step) {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        if (!question(slot)) continue;
        if (CCharacter* const character = g_pCharacterMgr->GetCharacter(slot)) step(*character);
    }
}

/// The same for people, each as the class that is asked for; who is of another one is left out:
/// ForEachPerson<CPlayerObj>(IsInWorld, [](CPlayerObj& player) { … });
template <class Player = CCharacter, class Step>
void ForEachPerson(bool (*question)(int slot), Step&& step) {
    ForEachPlayer(question, [&](CCharacter& character) {
        auto* const player = dynamic_cast<Player*>(&character);
        if (player && !player->IsComputerPlayer()) step(*player);
    });
}

int CountPlayers(bool (*question)(int slot));

template <class Condition>
int CountPlayers(bool (*question)(int slot), Condition&& condition) {
    int count = 0;
    ForEachPlayer(question, [&](CCharacter& player) { count += condition(player) ? 1 : 0; });
    return count;
}

int CountPeople(bool (*question)(int slot));  ///< without computer players

template <class Condition>
int CountPeople(bool (*question)(int slot), Condition&& condition) {
    return CountPlayers(question, [&](CCharacter& player) { return !player.IsComputerPlayer() && condition(player); });
}
