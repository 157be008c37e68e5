#include "host/modes/tower.h"

#include "host/headless_engine.h"
#include "protocol/defence_weapons.h"

namespace host {

namespace {

constexpr double kChargeWait = 10;  // seconds until he asks again whether it is charged

const ModeFor<Tower> kTower({kGameTypeAI3});

}  // namespace

void Tower::Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) {
    Fighter& fighter = m_Fighters[player.Slot()];
    switch (number) {
        case MSG_SC_AI2MODE_DEFENCEWEAPON_CHOICE_ACK:
            fighter.holds = message.ReadBits(32) == 0;
            fighter.next = player.Time() + (fighter.holds ? 1 : kChargeWait);
            if (fighter.holds) m_Ground.tell(player.Who().name + " takes his defence weapon.");
            return;
        case MSG_SC_AI2MODE_DEFENCEWEAPON_USE_ACK:  // there is no room
            fighter.holds = true;
            fighter.next = player.Time() + 1;
            return;
        case MSG_SC_RESPAWN: fighter.holds = false; break;
        default: break;
    }
    Monsters::Hear(player, number, message);
}

bool Tower::Act(MadeUpPlayer& player) {
    Fighter& fighter = m_Fighters[player.Slot()];
    if (player.Time() >= fighter.next) {
        fighter.next = player.Time() + kChargeWait;
        if (fighter.holds) {
            fighter.holds = false;
            player.Say(MSG_CS_AI2MODE_DEFENCEWEAPON_USE);
        } else {
            player.Say(MSG_CS_AI2MODE_DEFENCEWEAPON_CHOICE, GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_CHOICE{});
        }
    }
    return Monsters::Act(player);
}

}  // namespace host
