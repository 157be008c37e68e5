/*
 * Lets made-up players defend a core, from messages heard to requests sent. HearEverybody keeps
 * what concerns the whole party, such as the damage to the core, while Hear keeps one Defender for
 * each slot; Act and ChooseErrand read both. A purchase goes round a cycle: Act asks for the offer
 * that WishOf names, the answer in Hear sets holds, Act asks to place it, and the next turn of Act
 * takes silence for success and moves the wish on. A refusal leads through StepBack to another
 * try. Derived maps swap the offers and the core through GetOffers and GetCoreName.
 */
#include "host/modes/defence.h"

#include "data/weapon_bute.h"
#include "host/headless_engine.h"
#include "modes/aimode/defence_codes.h"
#include "protocol/ai_rounds.h"
#include "protocol/defence_aid.h"
#include "protocol/defence_level.h"
#include "protocol/defence_weapons.h"
#include "protocol/items.h"
#include "protocol/pickups.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <string_view>
#include <utility>

namespace host {

namespace {

// Compared with the reloads heard since his last respawn: with 6 here, he turns to his knife at
// the seventh.
constexpr int kMagazines = 6;           // that somebody has for his guns
// Only decides when he sets out for a fuel area. Whether he pays there depends on the price in the
// touch message.
constexpr int kCharge = 80;             // fuel: what a defence of the level costs at most
// Counted from the touch of the area, whether he could pay or not, so that he goes back to
// fighting in between.
constexpr double kChargeWait = 40;      // seconds
// The comparison is strict: a monster at exactly 2600 counts as far away.
constexpr float kGuardedGround = 2600;  // cm around the core: monsters farther away may come

// Bought from top to bottom, then from the top again. Nobody skips an offer because it is dear: he
// saves until he has its price.
constexpr Offer kOffers[] = {{kDefenceSentryGun, kShopSentryGun, 40},
                             {kDefenceAutoClaymore, kShopClaymore, 30},
                             {kDefencePlasmaShocker, kShopShocker, 60},
                             {kDefenceSentryGun, kShopSentryUpgrade, 60},
                             {kDefenceHealingBase, kShopHealingBase, 70}};

/// Nothing that he would have to place.
bool IsBetterOne(const Offer& offer) { return IsOneOf(offer.category, kShopSentryUpgrade, kShopRideTower); }

// This one names a game type and no map kind; the modes that derive from Defence do the reverse.
const ModeFor<Defence> kDefence({kGameTypeAI2});

}  // namespace

// An override must not return an empty list, because WishOf divides by its size.
std::span<const Offer> Defence::GetOffers() const { return kOffers; }

/// He buys one weapon, and keeps the rest of his fuel for the defences of the level.
bool Defence::Feeds(const MadeUpPlayer& player) const {
    // Slots 0, 4, 8 and so on, and only on a map that has the place FuelArea0. Elsewhere those
    // players go on buying like the others.
    return player.Slot() % 4 == 0 && FindPlace("FuelArea0").has_value();
}

const Offer& Defence::WishOf(const Defender& defender) const {
    const std::span<const Offer> offers = GetOffers();
    // The wish only ever grows, and the remainder brings it back into the list: with five offers,
    // wish 7 gives index 2.
    return offers[defender.wish % offers.size()];
}

void Defence::HearEverybody(std::uint32_t number, MessageReader message) {
    // Comes before the switch, since most cases return from it and would leave the care packages
    // uninformed.
    m_CarePackages.HearEverybody(number);
    switch (number) {
        case MSG_SC_AI2MODE_ROUNDSTART: {
            GAMEPROTO_SC_AI2ROUNDSTART round;
            round.Read(message);
            return m_Ground.tell("Wave " + std::to_string(round.m_nRound) + " of the monsters comes.");
        }
        case MSG_SC_LEVELEND: {
            GAMEPROTO_SC_LEVELEND round;
            round.Read(message);
            return m_Ground.tell("Wave " + std::to_string(round.m_nLevel) + " is beaten.");
        }
        case MSG_SC_GAMEEND: m_bOver = true; return;
        case MSG_SC_AI2MODESHIPYARD_ROUNDSTART: {
            GAMEPROTO_SC_AI2SHIPYARDROUNDSTART round;
            round.Read(message);
            return m_Ground.tell("Wave " + std::to_string(round.m_nRound) + " comes.");
        }
        case MSG_SC_AI2MODESHIPYARD_ROUNDEND: {
            GAMEPROTO_SC_AI2SHIPYARDROUNDEND round;
            round.Read(message);
            return m_Ground.tell("Wave " + std::to_string(round.m_nLevel) + " is beaten.");
        }
        case MSG_SC_AI2MODESHIPYARD_BONUSROUNDSTART:
            return m_Ground.tell("A bonus round begins: " + std::to_string(message.ReadBits(32)) +
                                 " monsters to shoot.");
        case MSG_SC_AI2MODESHIPYARD_BONUSROUNDEND:
            return m_Ground.tell("It brings the players " + std::to_string(message.ReadBits(32)) + " of 3 rewards.");
        case MSG_SC_AI2MODE_ENTERFINISHZONE: {
            // The damage comes first in the message, then the limit. Both are kept, because a
            // later recovery brings only an amount.
            m_nCoreDamage = static_cast<int>(message.ReadBits(32));
            m_nCoreLimit = static_cast<int>(message.ReadBits(32));
            return m_Ground.tell("A monster reaches the core, which has taken " + TellCore() + ".");
        }
        case MSG_SC_AI2MODE_SHIPYARD_CORE_RECOVERY:
            // The exchange stores the new damage and yields the old one, so an undamaged core
            // recovers without a word. The damage stops at zero: 30 with a recovery of 50 becomes
            // 0, and is told because it was 30.
            if (std::exchange(m_nCoreDamage, std::max(m_nCoreDamage - static_cast<int>(message.ReadBits(32)), 0)) > 0)
                m_Ground.tell("The core recovers, and has taken " + TellCore() + ".");
            return;
        case MSG_SC_SPECIALWEAPON: {
            const auto weapon = Read<GAMEPROTO_SC_SPECIALWEAPON>(message);
            // The slot comes from the message and is an index into m_Defenders, so it has to be
            // checked first.
            if (!IsSlot(weapon.m_nPlayer)) return;
            Defender& owner = m_Defenders[weapon.m_nPlayer];
            // A default-constructed message carries the code that stands for no weapon. Any other
            // code means that he has one, which keeps him from care packages.
            owner.hasSpecialWeapon = weapon.m_nCode != GAMEPROTO_SC_SPECIALWEAPON().m_nCode;
            owner.hasClaw = weapon.m_nKind == kSpecialElectricClaw;
            return;
        }
        case MSG_SC_AI2MODE_ELECTRICCLAW_ATTACK: {
            const auto attack = Read<GAMEPROTO_SC_AI2MODE_ELECTRICCLAW_ATTACK>(message);
            if (attack.m_Targets.size() < 2) return;
            return m_Ground.tell(m_Ground.NameOf(attack.m_nPlayer) + "'s electric claw strikes " +
                                 std::to_string(attack.m_Targets.size()) + " at once.");
        }
        default: return Monsters::HearEverybody(number, message);
    }
}

std::string Defence::TellCore() const {
    // The damage may exceed the limit; 120 of 100 is told as 100 of 100.
    return std::to_string(std::min(m_nCoreDamage, m_nCoreLimit)) + " of " + std::to_string(m_nCoreLimit);
}

void Defence::Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) {
    Defender& defender = m_Defenders[player.Slot()];
    m_CarePackages.Hear(player, number, message);
    switch (number) {
        case MSG_SC_AI2MODE_FUEL_NOTIFY:
            // The notice names a slot, and those about other players are ignored. The amount
            // replaces the old one and is not added to it.
            if (message.ReadBits(8) == player.Slot()) defender.fuel = static_cast<int>(message.ReadBits(32));
            return;
        case MSG_SC_AI2MODE_DEFENCEWEAPON_CHOICE_ACK:
            // Zero means that the purchase succeeded. An upgrade leaves nothing in his hands, so
            // it doesn't set holds. WishOf must be asked here, before the wish moves on below.
            defender.holds = message.ReadBits(32) == 0 && !IsBetterOne(WishOf(defender));
            defender.next = player.Time() + 1;
            // Reached after a refusal as well as after an upgrade. For a weapon to be placed, the
            // wish waits until Act counts it as placed.
            if (!defender.holds) ++defender.wish;
            return;
        case MSG_SC_SET_WEAPONSLOT:  // he may take one along to the next core
            // Looks for a weapon of the C4 kind in the slots below that one. It can only set
            // holds, not clear it, and the message still goes on to Monsters.
            for (int slot = 0; slot < kTargetSlotThrowableC4; ++slot)
                defender.holds |= m_Ground.Weapon(player.WeaponIn(slot)).slot == kTargetSlotThrowableC4;
            break;
        // This answer is taken as a refusal; Act takes its absence as success.
        case MSG_SC_AI2MODE_DEFENCEWEAPON_USE_ACK: return StepBack(player);  // there is no room
        case MSG_SC_AI2MODE_FUEL_CHARGE_AREA_TOUCH:
            // Set before the price is compared, so that somebody who can't pay doesn't stay at the
            // area.
            defender.nextCharge = player.Time() + kChargeWait;
            if (Read<GAMEPROTO_SC_AI2MODE_FUEL_CHARGE_AREA_TOUCH>(message).m_nPrice <= defender.fuel)
                player.Say(MSG_CS_AI2MODE_FUEL_CHARGE);
            return;
        case MSG_SC_AI2MODE_FUEL_CHARGE_ACK:
            if (message.ReadBits(1) != 0) m_Ground.tell(player.Who().name + " has paid for a defence.");
            return;
        case MSG_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK:
            // The message names the rider by his object, so boarding by others doesn't change his
            // state.
            if (Read<GAMEPROTO_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK>(message).m_hRider == player.Object())
                defender.rides = true;
            return;
        case MSG_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_ACK:
            if (Read<GAMEPROTO_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_ACK>(message).m_hRider == player.Object())
                defender.rides = false;
            return;
        case MSG_SC_GAMEEND:
            // HearEverybody sets m_bOver when the game ends for all; then he stays. Otherwise the
            // message means him alone.
            if (m_bOver) return;
            m_Ground.tell(player.Who().name + " has no life left, and leaves.");
            return player.Leave();
        case MSG_SC_AMMORELOAD_CERTIFY: ++defender.reloads; return;
        case MSG_SC_RESPAWN:
            // What he held is forgotten, but his wish stays, so he will buy the same weapon again.
            // Fuel and the waiting times stay too.
            defender.holds = defender.placing = defender.rides = false;
            defender.reloads = 0;
            break;
    }
    Monsters::Hear(player, number, message);
}

/// Whoever has bought a weapon places it before he does anything else.
bool Defence::Act(MadeUpPlayer& player) {
    Defender& defender = m_Defenders[player.Slot()];
    if (defender.hasClaw) UseClaw(player);
    if (!defender.hasSpecialWeapon) m_CarePackages.Touch(player);
    // One step of buying, placing or firing a second. The claw and the boxes above don't wait for
    // it.
    if (player.Time() >= defender.next) {
        defender.next = player.Time() + 1;
        // A request sent at 10 s is settled at 11 s. If a refusal came in between, StepBack has
        // cleared placing while holds is still set, so the branch below asks again.
        if (std::exchange(defender.placing, false)) {  // nobody has refused it
            defender.holds = false;
            ++defender.wish;
            m_Ground.tell(player.Who().name + " has placed a defence weapon.");
        } else if (defender.holds) {
            defender.placing = true;
            player.Say(MSG_CS_AI2MODE_DEFENCEWEAPON_USE);
        } else if (defender.rides) {
            FireTower(player);
        } else if (defender.fuel >= WishOf(defender).price && !(defender.wish > 0 && Feeds(player))) {
            player.Say(MSG_CS_AI2MODE_DEFENCEWEAPON_CHOICE,
                       GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_CHOICE{.m_nKind = WishOf(defender).kind,
                                                                 .m_nCategory = WishOf(defender).category});
        }
    }
    // Monsters::Act stands first so that it runs in any case; behind the other two it would be
    // skipped while he holds a weapon or rides.
    return Monsters::Act(player) || defender.holds || defender.rides;
}

/// With his knife, once he has fired all that he had.
bool Defence::OnlyStrikes(const MadeUpPlayer& player) { return m_Defenders[player.Slot()].reloads > kMagazines; }

/// To the monster that is nearest to the core. Some wait there until it comes, the others go out to it.
std::optional<Errand> Defence::ChooseErrand(MadeUpPlayer& player) {
    const std::optional<LTVector> core = FindPlace(GetCoreName());
    // Without a core there is nothing to guard, and the general hunt for monsters applies.
    if (!core) return Monsters::ChooseErrand(player);
    const Defender& defender = m_Defenders[player.Slot()];
    if (Feeds(player) && defender.fuel >= kCharge && player.Time() >= defender.nextCharge)
        if (const auto area = FindPlace(player.Slot() % 8 == 0 ? "FuelArea0" : "FuelArea1")) return Errand{*area};
    if (const auto box = m_CarePackages.Find(player); box && !defender.hasSpecialWeapon) return Errand{*box, false};
    const std::optional<LTVector> monster = FindMonsterNear(*core);
    const bool isNear = monster && vectors::Length(*monster - *core) < kGuardedGround;
    // Even slots go out to a monster at any distance, odd ones only once it is on the guarded
    // ground.
    if (monster && (isNear || player.Slot() % 2 == 0)) return Errand{*monster, false};
    // Spreads those who wait in a row before the core, 300 apart: slot 1 stands at -300, slot 7 at
    // 1500. Slots that differ by 8 share a place.
    const float side = static_cast<float>(player.Slot() % 8) * 300 - 600;
    return Errand{*core + LTVector{side, 0, 1000}, false};
}

void Defence::FireTower(MadeUpPlayer& player) const {
    // Nearest to the rider himself, not to the core as in ChooseErrand.
    const std::optional<LTVector> monster = FindMonsterNear(player.Middle());
    if (!monster) return;
    MessageWriter request = Pack(MSG_CS_AI2MODE_DEFENCETOWER_FIRE_REQ);
    request.WritePosition(*monster);
    player.Say(request);
}

/// At the monster before him, beside his blows.
void Defence::UseClaw(MadeUpPlayer& player) {
    Defender& defender = m_Defenders[player.Slot()];
    const auto monster = std::ranges::find(m_Ground.monsters, player.Target(), &Monster::object);
    // The test for the end must come before the iterator is used below. His target may also be
    // something that isn't a monster.
    if (monster == m_Ground.monsters.end() || player.Time() < defender.nextClaw) return;
    defender.nextClaw = player.Time() + 0.5;
    player.Say(MSG_CS_AI2MODE_ELECTRICCLAW_ATTACK,
               GAMEPROTO_CS_AI2MODE_ELECTRICCLAW_ATTACK{.m_nTarget = monster->aiIndex});
}

/// Toward the core, and tries again there.
void Defence::StepBack(MadeUpPlayer& player) {
    // Keeps Act from counting the refused weapon as placed. As holds stays set, he asks again on
    // his next turn.
    m_Defenders[player.Slot()].placing = false;
    const std::optional<LTVector> core = FindPlace(GetCoreName());
    // Within 500 of the core he stays where he is and just tries again.
    if (!core || IsNear(player, *core, 500)) return;
    // Without a map he goes straight toward the core.
    const LTVector next = m_Ground.map ? m_Ground.map->NextStep(player.Feet(), *core) : *core;
    const LTVector way = next - player.Feet();
    // At most 60 a time: a way of 300 is scaled by 0.2, one of 30 is walked whole. The lower bound
    // of 1 for the length avoids a division by zero when he already stands there.
    player.StandAt(player.Feet() + way * std::min(60 / std::max(vectors::Length(way), 1.0f), 1.0f));
}

}  // namespace host
