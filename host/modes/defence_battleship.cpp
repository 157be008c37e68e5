// The BattleShip map: in the bonus round the players throw lightning rods at cocoons. At first they shoot at the mother
// crawler from the upper deck. Their clients also know when a shot meets the shield of a monster.
#include "host/modes/defence.h"
#include "modes/aimode/defence_codes.h"
#include "protocol/ai.h"
#include "protocol/air_strike.h"
#include "protocol/defence_weapons.h"
#include "protocol/throwing.h"
#include "shell/map_kinds.h"

#include <algorithm>
#include <array>
#include <map>

namespace host {

namespace {

// Serves both to recognize the rod in his slots and to name it in the throw.
constexpr int kRod = 1615;   // weapon
constexpr int kShield = 19;  // part

// Same order as in the general mode, but claymores cost 50 instead of 30 and shockers 50 instead
// of 60.
constexpr Offer kOffers[] = {{kDefenceSentryGun, kShopSentryGun, 40},
                             {kDefenceAutoClaymore, kShopClaymore, 50},
                             {kDefencePlasmaShocker, kShopShocker, 50},
                             {kDefenceSentryGun, kShopSentryUpgrade, 60},
                             {kDefenceHealingBase, kShopHealingBase, 70}};

// Adds to Defence without replacing it: both message handlers pass on whatever they get, and Act
// and ChooseErrand fall back to it when the map asks for nothing special.
class Battleship : public Defence {
public:
    using Defence::Defence;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        // The next bonus round begins again with the first monster in the list.
        if (number == MSG_SC_AI2MODESHIPYARD_BONUSROUNDEND) m_nThrows = 0;
        if (number == MSG_SC_PARTS_ADD_ACK) NoteShield(Read<GAMEPROTO_SC_ADD_PARTS_ACK>(message));
        if (number == MSG_SC_TIME_LAPSE) m_Ground.tell("Time runs at another speed.");
        if (number == MSG_SC_AI2MODE_ACTIVE_AI_RESPAWN_AND_WARNING) NoteMother(message);
        if (number == MSG_SC_AI2MODE_BATTLESHIP_MOTHERCRAWLER_UPFLOOR_PROJECTTILE_DESTROY)
            m_Ground.tell("The mother crawler throws at those on the upper deck.");
        // The tests above don't return, because Defence has to hear these messages too; it tells
        // of the end of the bonus round, for example.
        Defence::HearEverybody(number, message);
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_AI2MODE_BATTLESHIP_BONUSROUND_FARMINGCOIN)
            m_Ground.tell(player.Who().name + " has found a coin.");
        Defence::Hear(player, number, message);
    }

    bool Act(MadeUpPlayer& player) override {
        double& next = m_Next[player.Slot()];
        // During the pause nothing is thrown or reported, but the rest of the play goes on. With a
        // rod in his hands Defence::Act is skipped, so he neither buys nor places anything.
        if (player.Time() < next) return HoldsRod(player) || Defence::Act(player);
        next = player.Time() + 0.5;
        if (HoldsRod(player)) {
            ThrowRod(player);
            return true;
        }
        HitShield(player);
        return Defence::Act(player);
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        constexpr double kOnDeck = 30;  // seconds, with the way there
        const std::optional<LTVector> deck = FindPlace("UpperDeck");
        // She counts as there while her AI index is among the living list of monsters; once it is
        // gone, nobody goes up any more.
        const bool isThere =
            std::ranges::find(m_Ground.monsters, m_nMother, &Monster::aiIndex) != m_Ground.monsters.end();
        // The deck is for shooting, so somebody without a primary weapon stays with the ordinary
        // errands.
        if (!deck || !isThere || !player.HasWeapon(kTargetSlotPrimary)) return Defence::ChooseErrand(player);
        // try_emplace leaves an existing entry alone, so this yields the time of his first call
        // and not of the latest. Somebody who begins at 100 s goes back to Defence after 130 s.
        const double start = m_Climbs.try_emplace(player.Slot(), player.Time()).first->second;
        if (player.Time() - start > kOnDeck) return Defence::ChooseErrand(player);
        // Urgent while his feet are more than 50 below the deck. Once he is up, the errand stays
        // but no longer presses, so he can fight there.
        return Errand{*deck, player.Feet().y < deck->y - 50};
    }

private:
    std::span<const Offer> GetOffers() const override { return kOffers; }

    void NoteMother(MessageReader warning) {
        // Read just to get past it: the index comes after it in the message.
        warning.ReadBits(32);  // her kind
        m_nMother = static_cast<int>(warning.ReadBits(32));
        m_Ground.tell("The mother crawler comes.");
    }

    void NoteShield(const GAMEPROTO_SC_ADD_PARTS_ACK& part) {
        // Other parts are ignored. A new shield for the same monster replaces the old handle.
        if (part.m_nPartId == kShield) m_Shields[part.m_nAIIndex] = part.m_hPart;
    }

    static bool HoldsRod(const MadeUpPlayer& player) {
        for (int slot = 0; slot < 8; ++slot)
            if (player.WeaponIn(slot) == kRod) return true;
        return false;
    }

    void ThrowRod(MadeUpPlayer& player) {
        // Also keeps the remainder below from dividing by zero.
        if (m_Ground.monsters.empty()) return;
        // The counter is shared by all players, so successive throws go to different monsters:
        // with three of them, 0, 1, 2, then 0 again.
        const Monster& cocoon = m_Ground.monsters[m_nThrows++ % m_Ground.monsters.size()];
        player.Say(
            MSG_CS_THROWGRENADE,
            GAMEPROTO_CS_THROWGRENADE{.m_vPosition = player.Eyes(), .m_vVelocity = {0, 300, 300}, .m_nWeaponId = kRod});
        // Names the target outright. The velocity of the throw above is the same for whichever
        // monster is chosen.
        player.Say(MSG_CS_AI2MODE_LIGHTNINGROD_FIRE,
                   GAMEPROTO_CS_AI2MODE_LIGHTNINGROD_FIRE{.m_nTarget = cocoon.aiIndex});
    }

    void HitShield(MadeUpPlayer& player) {
        const auto target = std::ranges::find(m_Ground.monsters, player.Target(), &Monster::object);
        // Having no target and having a target without a shield both end as m_Shields.end(), so
        // one test covers them. The conditional also keeps the end of the monsters from being
        // dereferenced.
        const auto shield = target == m_Ground.monsters.end() ? m_Shields.end() : m_Shields.find(target->aiIndex);
        if (shield == m_Shields.end() || !player.HasWeapon(kTargetSlotPrimary)) return;
        player.Say(
            MSG_CS_AI2BATTLESHIP_JETPACKDEMOLISHER_SHIELD_HIT,
            GAMEPROTO_CS_AI2BATTLESHIP_JETPACKDEMOLISHER_SHIELD_HIT{.m_hPart = shield->second,
                                                                    .m_nAIIndex = shield->first,
                                                                    .m_nWeapon = player.WeaponIn(kTargetSlotPrimary)});
    }

    // Zero at first, so that nobody has to wait for his first turn.
    std::array<double, kMaxPlayers> m_Next{};  ///< when each may throw or report again
    std::size_t m_nThrows = 0;
    std::map<int, double> m_Climbs;    ///< when each has begun, by slot
    int m_nMother = -2;                ///< AI index of the mother crawler, once she has come
    std::map<int, HOBJECT> m_Shields;  ///< by the AI index of the monster
};

const ModeFor<Battleship> kBattleship({}, {kMapKindBattleShip});

}  // namespace

}  // namespace host
