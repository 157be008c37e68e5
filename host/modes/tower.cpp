/*
 * Adds defence weapons, their missiles and revivals to what players do in Monsters. Messages to
 * everybody become told lines or fill the state that the players share, namely who has fallen and
 * which missile case belongs to whom; messages to one player change his Fighter. Act works from
 * both: it sends due missile reports, takes or places the weapon, asks for one revival and then
 * leaves the rest to Monsters. In Hear, a case that breaks is passed on to Monsters as well, and
 * one that returns is not.
 */
#include "host/modes/tower.h"

#include "ai/kinds.h"
#include "host/headless_engine.h"
#include "modes/aimode/defence_codes.h"
#include "protocol/ai.h"
#include "protocol/ai_rounds.h"
#include "protocol/defence_weapons.h"
#include "protocol/drones_and_missiles.h"
#include "protocol/game_objects.h"
#include "protocol/items.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace host {

namespace {

constexpr std::uint16_t kCoin = 141;  // item of the sample
constexpr double kChargeWait = 3;     // seconds until he asks again whether it is charged

const ModeFor<Tower> kTower({kGameTypeAI3});

}  // namespace

void Tower::HearEverybody(std::uint32_t number, MessageReader message) {
    switch (number) {
        case MSG_SC_AI3RIVERARIV_ELEVATOR_CHANGE_STATE: return TellOfLift(message.ReadBits(32));
        case MSG_SC_AI3_RIVERARIV_BONUSROUND_START_PROGRESS: return m_Ground.tell("A penguin runs for its life.");
        case MSG_SC_AI3_RIVERARIV_BONUSROUND_END: {
            const bool hasFailed = message.ReadBits(1) != 0;
            // The share of health becomes whole per cent, so 0.456 is told as 46.
            const long health = std::lround(message.ReadFloat() * 100);
            return m_Ground.tell("The penguin has " + std::to_string(health) +
                                 " % of its health left. The players get " +
                                 (hasFailed ? "nothing." : "their reward."));
        }
        case MSG_SC_AI3_3RDPLAYER_RESURRECTION_TIME:
            // Only the slot is needed, and it is read with the layout of another message. He stays
            // in the set until Hear gets his respawn.
            m_Fallen.insert(Read<GAMEPROTO_SC_DECREASE_ALLBASELIFE>(message).m_nPlayer);
            return;
        case MSG_SC_GAMEOBJECT_CREATE: {
            if (message.ReadBits(16) != kObjectDefenceWeapon) return;
            const HOBJECT weapon = message.ReadObject();
            const std::uint32_t kind = message.ReadBits(8), owner = message.ReadBits(8);
            // The owner comes in 8 bits and may be as high as 255, so he is checked before he
            // serves as an index.
            if (kind == kDefenceSpikeMissile && owner < m_Fighters.size()) m_Fighters[owner].missileCase = weapon;
            return;
        }
        default: return Monsters::HearEverybody(number, message);
    }
}

void Tower::TellOfLift(std::uint32_t state) {
    constexpr std::uint32_t kLeaves = 1, kLeavesForBottom = 3, kLeavesForTop = 6;
    if (state == kLeaves || state == kLeavesForBottom) m_Ground.tell("The lift goes down.");
    if (state == kLeavesForTop) m_Ground.tell("The lift goes back to the top.");
}

void Tower::Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) {
    Fighter& fighter = m_Fighters[player.Slot()];
    switch (number) {
        case MSG_SC_AI2MODE_DEFENCEWEAPON_CHOICE_ACK:
            // Zero grants the weapon. He then places it after 1 s, otherwise he asks again after
            // kChargeWait.
            fighter.holds = message.ReadBits(32) == 0;
            fighter.next = player.Time() + (fighter.holds ? 1 : kChargeWait);
            if (fighter.holds) m_Ground.tell(player.Who().name + " takes a defence weapon.");
            return;
        case MSG_SC_AI2MODE_DEFENCEWEAPON_USE_ACK:  // there is no room
            // Act has cleared this when it asked to place the weapon. Setting it again makes him
            // try once more in a second, instead of choosing a new one.
            fighter.holds = true;
            fighter.next = player.Time() + 1;
            return;
        case MSG_SC_AIMODE_MISSILE_SHOOT: {
            const auto shot = Read<GAMEPROTO_SC_AIMODE_MISSILE_SHOOT>(message);
            // Only the owner keeps the missile, so that its hit is reported once.
            if (shot.m_nOwner != player.Slot()) return;
            const float seconds = vectors::Length(shot.m_vTarget - shot.m_vStart) * shot.m_Kind.m_fSeconds;
            // The flight time grows with the distance and is held between two limits. At 0.002 s
            // per unit, 1000 units take 2 s, or 1.5 s if that is the most allowed. Should the
            // limits ever cross, the least one wins.
            const float flight = std::max(std::min(seconds, shot.m_Kind.m_fMostSeconds), shot.m_Kind.m_fLeastSeconds);
            fighter.missiles.push_back({shot.m_hMissile, shot.m_vTarget, player.Time() + flight});
            return;
        }
        case MSG_SC_AI_ADD:
            // Read from a copy, so that Monsters still gets the message from its start when this
            // is no penguin.
            if (MessageReader copy = message; Read<GAMEPROTO_SC_AI_ADD>(copy).m_nAIKind == kPenguinKind) return;
            break;
        case MSG_SC_RESPAWN:
            fighter.holds = false;
            m_Fallen.erase(player.Slot());
            // The others forget that they have tried to help him, so they can ask again when he
            // falls the next time.
            for (Fighter& other : m_Fighters) other.helped.erase(player.Slot());
            break;
        case MSG_SC_USEFUNCITEM_ACK: {
            const auto [fallen, helper] = Read<GAMEPROTO_SC_USEFUNCITEM_ACK>(message).m_nPlayers;
            // Only the helper speaks, which gives one line however many players hear this.
            if (helper == player.Slot())
                m_Ground.tell(player.Who().name + " brings back " + m_Ground.NameOf(fallen) + ".");
            return;
        }
        default: break;
    }
    Monsters::Hear(player, number, message);
}

void Tower::ReportMissiles(MadeUpPlayer& player) {
    Fighter& fighter = m_Fighters[player.Slot()];
    // Emptied at once, so the sockets of a case are reported at most once. If the engine doesn't
    // know the object, nothing is said and the case is dropped.
    const HOBJECT weapon = std::exchange(fighter.missileCase, {});
    if (const GameObject* const object = weapon ? m_Ground.engine.objects.Find(weapon) : nullptr)
        player.Say(MSG_CS_AIMODE_DEFENCEWEAPON_SOCKETINFO,
                   GAMEPROTO_CS_AIMODE_DEFENCEWEAPON_SOCKETINFO{.m_hWeapon = weapon,
                                                                .m_nKind = kDefenceSpikeMissile,
                                                                .m_vPosition = object->position + LTVector{0, 100, 0},
                                                                .m_rRotation = object->rotation});
    // The condition also does the reporting. It is called exactly once for each missile, so none
    // is reported twice.
    std::erase_if(fighter.missiles, [&](const Missile& missile) {
        if (player.Time() < missile.arrival) return false;
        player.Say(MSG_CS_AIMODE_MISSILE_BOOM,
                   GAMEPROTO_CS_AIMODE_MISSILE_BOOM{.m_hMissile = missile.object, .m_vPoint = missile.point});
        return true;
    });
}

bool Tower::Act(MadeUpPlayer& player) {
    Fighter& fighter = m_Fighters[player.Slot()];
    ReportMissiles(player);
    // To take a weapon he needs a monster nearby. One that he already holds is placed without
    // that.
    if (player.Time() >= fighter.next && (fighter.holds || FindMonsterNear(player.Feet()))) {
        // Set before he speaks, so without an answer he tries again after 3 s. An answer sets its
        // own time in Hear.
        fighter.next = player.Time() + kChargeWait;
        if (fighter.holds) {
            fighter.holds = false;
            player.Say(MSG_CS_AI2MODE_DEFENCEWEAPON_USE);
        } else {
            player.Say(MSG_CS_AI2MODE_DEFENCEWEAPON_CHOICE, GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_CHOICE{});
        }
    }
    for (const int slot : m_Fallen) {  // whoever has no coin is refused
        // He asks only once for each fallen player until that one respawns. The break below limits
        // him to one request per call.
        if (!fighter.helped.insert(slot).second) continue;
        GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ request;
        request.m_nPlayer = static_cast<std::int16_t>(slot);
        request.m_nItemId = kCoin;
        player.Say(MSG_CS_AI3_RESURRECTION_REQ, request);
        break;
    }
    return Monsters::Act(player);
}

}  // namespace host
