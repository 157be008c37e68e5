/*
 * Turns the messages a client receives into facts about the match, each a number kept under a
 * subject and its owner, and lists where the facts of two clients differ. Hear translates one
 * message at a time into changes of these facts. Zero means none and equals not knowing, so ids
 * are stored plus one. Messages must be heard in the order they were sent, as later facts replace
 * earlier ones. Compare also looks at the present state of the game, for facts that can go stale
 * without a message.
 */
#include "tests/match/picture.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "character/character_mgr.h"
#include "equipment/weapon.h"
#include "modes/team/captain_match.h"
#include "protocol/ai.h"
#include "protocol/arcade.h"
#include "protocol/escape.h"
#include "protocol/items.h"
#include "protocol/kings.h"
#include "protocol/match_course.h"
#include "protocol/match_notices.h"
#include "protocol/monster_notices.h"
#include "protocol/nano.h"
#include "protocol/notices.h"
#include "protocol/pickups.h"
#include "protocol/player.h"
#include "protocol/roles.h"
#include "protocol/round.h"
#include "protocol/weapon.h"
#include "protocol/world.h"
#include "protocol/world_machines.h"
#include "world/door.h"

#include <algorithm>

namespace {

/// What goes with a player.
constexpr const char* kOfPlayers[] = {"alive", "team", "rank", "weapon", "mutant", "hero"};

/// What the next round brings; until then it doesn't matter.
constexpr std::string_view kOfRounds[] = {"round", "time left", "weapon", "on the ground", "mutant", "hero", "bomb"};

// Both can change without a word, and whoever comes later hears how it is then.

bool LiesThere(std::int64_t handle) {
    const CWeapon* const weapon = GetWeapon(static_cast<std::uint16_t>(handle));
    return weapon && weapon->m_bDropped;
}

/// Who comes later hears of it, too: it still lies there.
bool IsCorpse(std::int64_t index) {
    const AIServerObjectBase* const monster =
        g_pAIServerObjectManager ? g_pAIServerObjectManager->GetAIObject(static_cast<int>(index)) : nullptr;
    return monster && !monster->m_bAlive;
}

/// Who still waits for his fight shows none.
bool HasWeaponInHand(std::int64_t slot) {
    const CCharacter* const character = g_pCharacterMgr->GetCharacter(static_cast<int>(slot));
    return character && character->m_bAlive && character->m_pWeapon &&
           !IsOneOf(GetCaptainState(character), kCaptainWaits, kCaptainReserve);
}

}  // namespace

// A value of 0 stays as an entry instead of being erased. Know can't tell the difference, but
// Leave and Compare can: a box with an entry of 0 is one that was heard to go.
void Picture::Set(const char* what, std::int64_t whose, std::int64_t value) { m_Facts[{what, whose}] = value; }

std::int64_t Picture::Know(const char* what, std::int64_t whose) const {
    const auto found = m_Facts.find({what, whose});
    return found != m_Facts.end() ? found->second : 0;
}

void Picture::Forget(std::initializer_list<const char*> whats) {
    std::erase_if(m_Facts, [&](const auto& fact) {
        // The string_view makes this compare the texts and not the addresses of the literals.
        return std::ranges::any_of(whats, [&](std::string_view what) { return what == fact.first.what; });
    });
}

/// What follows him stays where it is.
void Picture::ForgetPlayer(int slot) {
    // When slot 3 leaves, a sheep with the value 4 gets the value of one that follows nobody, the
    // same that a respawned coin has, instead of being deleted with him.
    for (auto& [subject, value] : m_Facts)
        if (subject.what == std::string_view("sheep") && value == slot + 1) value = kNoPlayer + 1;
    for (const char* const what : kOfPlayers) Set(what, slot, 0);
}

void Picture::Leave() {
    // Keeps nothing but boxes known to be gone. Compare passes over a box for which the other
    // picture has an entry, so a box he took on an earlier visit isn't held against him on the
    // next.
    std::erase_if(m_Facts,
                  [](const auto& fact) { return fact.second != 0 || fact.first.what != std::string_view("box"); });
}

// The reader comes by value and already stands behind the message's number, so reading here
// doesn't move the caller's. A number without a case changes nothing.
void Picture::Hear(std::uint32_t number, MessageReader message) {
    using host::Read;
    switch (number) {
        case MSG_SC_PLAYERIN: {
            const auto player = Read<GAMEPROTO_SC_PLAYERIN>(message);
            Set("alive", player.m_nPlayer, !player.m_bDead);
            Set("team", player.m_nPlayer, player.m_nTeam);
            Set("rank", player.m_nPlayer, player.m_nLevel);
            break;
        }
        case MSG_SC_PLAYEROUT: ForgetPlayer(Read<GAMEPROTO_SC_PLAYEROUT>(message).m_nPlayer); break;
        case MSG_SC_PLAYER_LEVELUP: {
            const auto player = Read<GAMEPROTO_SC_PLAYER_LEVELUP>(message);
            Set("rank", player.m_nPlayer, player.m_nLevel);
            break;
        }
        case MSG_SC_PLAYERRESPAWN: {
            const int slot = Read<GAMEPROTO_SC_PLAYERRESPAWN>(message).m_nPlayer;
            Set("alive", slot, 1);
            break;
        }
        case MSG_SC_PLAYERDIE: {
            const auto death = Read<GAMEPROTO_SC_PLAYERDIE>(message);
            // An index of 0 or more means that a monster died, and the victim isn't looked at.
            // Otherwise it is a player, who loses his weapon along with his life.
            if (death.m_nAIIndex >= 0)
                Set("monster", death.m_nAIIndex, 0);
            else
                for (const char* const what : {"alive", "weapon"}) Set(what, death.m_nVictim, 0);
            break;
        }
        case MSG_SC_SETCURWEAPON: {
            const auto weapon = Read<GAMEPROTO_SC_SETCURWEAPON>(message);
            // An id of 0 would be kept as 1, so it can't be taken for an empty hand.
            if (IsSlot(weapon.m_nPlayer)) Set("weapon", weapon.m_nPlayer, weapon.m_nWeaponId + 1);
            break;
        }
        case MSG_SC_PRESENT_ACEUSER: Set("ace", 0, Read<UserNotice>(message).m_nUserNumber + 1); break;
        case MSG_SC_TOP_ESCAPE_USER: Set("best escaper", 0, Read<UserNotice>(message).m_nUserNumber + 1); break;

        case MSG_SC_ROUNDSTART:
            // Only a message with m_bStarts clears what the last round left. Without it the old
            // facts stay, yet the round counts as running in both cases.
            if (Read<GAMEPROTO_SC_ROUNDSTART>(message).m_bStarts)
                Forget({"mutant", "hero", "bomb", "on the ground", "door", "broken", "time left"});
            Set("round", 0, 1);
            break;
        case MSG_SC_ROUNDEND: Set("round", 0, 0); break;
        case MSG_SC_ROUNDTIMELEFT: {
            const auto time = Read<GAMEPROTO_SC_ROUNDTIMELEFT>(message);
            // Cuts off the fraction and never goes below 0: 12.7 becomes 12, -3.2 becomes 0.
            Set("time left", 0, std::max(static_cast<std::int64_t>(time.m_fTimeLeft), std::int64_t{0}));
            break;
        }
        case MSG_SC_SENDC4OBJECT: Set("bomb", 0, Read<GAMEPROTO_SC_SENDC4OBJECT>(message).m_bPlanted); break;
        case MSG_SC_C4_INFO_FOR_INTRUDER: Set("bomb", 0, 1); break;
        case MSG_SC_DROPWEAPON: {
            const auto weapon = Read<GAMEPROTO_SC_DROPWEAPON>(message);
            Set("on the ground", weapon.m_nWeaponHandle, weapon.m_nWeaponId + 1);
            break;
        }
        case MSG_SC_PICKUPWEAPON:
            Set("on the ground", Read<GAMEPROTO_SC_PICKUPWEAPON>(message).m_nWeaponHandle, 0);
            break;
        case MSG_SC_DISTRIBUTIONBOX_RESPAWN: {
            const auto box = Read<GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN>(message);
            Set("box", box.m_nBoxId, box.m_nKind + 1);
            break;
        }
        case MSG_SC_DESTROY_DISTRIBUTIONBOX:
            Set("box", Read<GAMEPROTO_SC_DESTROY_DISTRIBUTIONBOX>(message).m_nBoxId, 0);
            break;
        case MSG_SC_INGAME_ITEM_DROPPED: {
            const auto item = Read<GAMEPROTO_SC_INGAME_ITEM_DROPPED>(message);
            Set("item", item.m_nIndex, item.m_nKind + 1);
            break;
        }
        case MSG_SC_INGAME_ITEM_DISAPPEARED:
            Set("item", Read<GAMEPROTO_SC_INGAME_ITEM_DISAPPEARED>(message).m_nIndex, 0);
            break;
        case MSG_SC_DOOR_STATE: {
            const auto door = Read<GAMEPROTO_SC_DOOR_STATE>(message);
            // A door that is still opening already counts as open. A hit says nothing about that
            // and must not overwrite what is known.
            const bool isOpen = IsOneOf(door.m_nState, Door::kOpening, Door::kOpen, Door::kOpenLocked);
            if (door.m_nState != Door::kHit) Set("door", door.m_hDoor.id, isOpen);
            break;
        }
        case MSG_SC_BREAKABLE_STATE: {
            const auto object = Read<GAMEPROTO_SC_BREAKABLE_STATE>(message);
            constexpr int kDestroyed = 3;
            Set("broken", object.m_hObject.id, object.m_nState == kDestroyed);
            break;
        }

        case MSG_SC_ENABLE_MOUNTED_WEAPON: {
            const auto mount = Read<GAMEPROTO_SC_ENABLE_MOUNTED_WEAPON>(message);
            Set("mounted weapon", mount.m_nIndex, mount.m_bEnabled);
            break;
        }
        case MSG_SC_COMMANDER_FLAG_CREATE:
            // The object comes first in this message and has to be read to get to the index. The
            // message of the flag's end has the index right away.
            message.ReadObject();
            Set("flag", message.ReadBits(32), 1);
            break;
        case MSG_SC_COMMANDER_FLAG_DESTORY: Set("flag", message.ReadBits(32), 0); break;

        case MSG_SC_AI_ADD: {
            const auto monster = Read<GAMEPROTO_SC_AI_ADD>(message);
            Set("monster", monster.m_nAIIndex, monster.m_nAIKind + 1);
            break;
        }
        case MSG_SC_AI_REMOVE: Set("monster", Read<MonsterNotice>(message).m_nAIIndex, 0); break;

        case MSG_SC_NANOGHOST_INDEX: {
            const auto mutant = Read<GAMEPROTO_SC_NANOGHOST_INDEX>(message);
            Set("mutant", mutant.m_nPlayer, mutant.m_nNanoId + 1);
            break;
        }
        case MSG_SC_HERO_INDEX: Set("hero", Read<GAMEPROTO_SC_HERO_INDEX>(message).m_nPlayer, 1); break;
        case MSG_SC_SOCCER_PICKUP_BALL:
            if (const int carrier = Read<PlayerNotice>(message).m_nPlayer; carrier != kNoPlayer)
                Set("ball", 0, carrier + 1);
            break;
        case MSG_SC_SOCCER_DROP_BALL:
        case MSG_SC_SOCCER_RESET_BALL: Set("ball", 0, 0); break;
        case MSG_SC_KINGS_STAGE_CHANGE: Set("stage", 0, Read<GAMEPROTO_SC_KINGS_STAGE_CHANGE>(message).m_nStage); break;
        case MSG_SC_ESCAPE_TEAMMATCH_STAGE:
            Set("stage", 0, Read<GAMEPROTO_SC_ESCAPE_TEAMMATCH_STAGE>(message).m_nStage);
            break;
        case MSG_SC_SHEEP_CREATE: {
            const auto sheep = Read<GAMEPROTO_SC_SHEEP_CREATE>(message);
            Set("sheep", sheep.m_nId, sheep.m_nPlayer + 1);
            break;
        }
        case MSG_SC_SHEEP_FOLLOW: {
            const auto follow = Read<GAMEPROTO_SC_SHEEP_FOLLOW>(message);
            for (const std::uint32_t sheep : follow.m_nIds)  // some may just have been removed
                if (Know("sheep", sheep) != 0) Set("sheep", sheep, follow.m_nPlayer + 1);
            break;
        }
        case MSG_SC_COIN_RESPAWN:
            // Coins are kept as sheep without a follower, so the messages about following and
            // deleting work on them, too. An id of 0 is passed over.
            for (const std::uint32_t coin : Read<GAMEPROTO_SC_COIN_RESPAWN>(message).m_nIds)
                if (coin != 0) Set("sheep", coin, kNoPlayer + 1);
            break;
        case MSG_SC_SHEEP_DELETE:
            for (std::uint32_t left = message.ReadBits(32); left > 0; --left) Set("sheep", message.ReadBits(32), 0);
            break;
        case MSG_SC_AI2MODE_ENTERFINISHZONE:
        // Both start with the damage as a total, which replaces what was known, while the recovery
        // below tells only the amount to take off.
        case MSG_SC_AI2MODE_GAMESCORE_NOTIFY: Set("damage of the core", 0, message.ReadBits(32)); break;
        case MSG_SC_AI2MODE_SHIPYARD_CORE_RECOVERY: {
            // Signed, so it can fall below 0 before the next line stops it: 500 of damage less 700
            // gives -200 and is kept as 0.
            const std::int64_t damage = Know("damage of the core", 0) - message.ReadBits(32);
            Set("damage of the core", 0, std::max(damage, std::int64_t{0}));
            break;
        }
    }
}

std::string Picture::Compare(const Picture& other, int ignored) const {
    std::string differences;
    // Runs once from each side. The first pass finds what the other picture lacks or has
    // otherwise, the second what only the other believes.
    const auto look = [&](const Picture& one, const Picture& two, bool isSecond) {
        for (const auto& [subject, value] : one.m_Facts) {
            const std::string_view what = subject.what;
            // Only the facts that go with this player are passed over; a monster or a box of the
            // same number is still compared.
            if (subject.whose == ignored && std::ranges::count(kOfPlayers, what) > 0) continue;
            // Asks this picture in both passes, so both skip the same subjects between rounds.
            if (Know("round", 0) == 0 && std::ranges::count(kOfRounds, what) > 0) continue;
            if (what == "on the ground" && !LiesThere(subject.whose)) continue;
            if (what == "monster" && IsCorpse(subject.whose)) continue;
            if (what == "weapon" && !HasWeaponInHand(subject.whose)) continue;
            const std::int64_t known = two.Know(subject.what, subject.whose);
            if (known == value || (isSecond && known != 0)) continue;  // told already
            // Less than 5 seconds apart is good enough: 100 against 96 passes, 100 against 95 is
            // reported.
            if (what == "time left" && (isSecond || std::abs(known - value) < 5))
                continue;                                                  // a new round may have begun
            if (what == "box" && two.m_Facts.contains(subject)) continue;  // he has taken it
            // What is expected comes from this picture in both passes; in the second it knows of
            // nothing, hence 0.
            const std::int64_t expected = isSecond ? 0 : value, seen = isSecond ? value : known;
            // If the other picture hasn't heard that slot 3 is in team 1, this adds "team 3: 0
            // instead of 1; ".
            differences += std::string(subject.what) + " " + std::to_string(subject.whose) + ": " +
                           std::to_string(seen) + " instead of " + std::to_string(expected) + "; ";
        }
    };
    look(*this, other, false);
    look(other, *this, true);
    return differences;
}
