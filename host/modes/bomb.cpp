// One team carries a bomb to its site, the other one defuses it.
#include "character/purchase.h"
#include "host/modes/bots.h"
#include "host/modes/tech_cards.h"
#include "protocol/items.h"
#include "protocol/notices.h"
#include "protocol/pickups.h"
#include "protocol/presence.h"
#include "protocol/purchase.h"
#include "protocol/round.h"
#include "protocol/spy.h"
#include "protocol/weapon.h"
#include "protocol/wire_bomb.h"
#include "protocol/world.h"

#include <algorithm>

namespace host {

namespace {

// Seconds, added to the player's clock to find when a job ends. The defusing time also goes to the
// server with the request.
constexpr float kPlantTime = 3, kDefuseTime = 7, kCutTime = 2;

// m_Planted decides whose turn it is: while it is empty the carrier works, while it is set the
// other team does. HearEverybody keeps what all players share, Hear keeps each player's own Work,
// and Act turns both into messages to the server.
class Bomb : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        switch (number) {
            case MSG_SC_ROUNDSTART:
                if (!Read<GAMEPROTO_SC_ROUNDSTART>(message).m_bStarts) break;
                m_Planted.reset();
                m_Lost.reset();
                break;
            case MSG_SC_C4_CARRIEDBY:
                m_nAttackers = TeamOfSlot(Read<GAMEPROTO_SC_C4_CARRIEDBY>(message).m_nPlayer);
                break;
            case MSG_SC_SENDC4OBJECT: {
                const auto bomb = Read<GAMEPROTO_SC_SENDC4OBJECT>(message);
                // Must come before the assignment below, because it compares with the old state: a
                // repeated notice about a planted bomb is not told again.
                if (bomb.m_bPlanted && !m_Planted && m_Ground.isRoundRunning) m_Ground.tell("The bomb is planted.");
                // A notice of a bomb that isn't planted empties this, which also ends the work of
                // the defusers.
                m_Planted = bomb.m_bPlanted ? std::optional(bomb.m_vPosition) : std::nullopt;
                break;
            }
            case MSG_SC_START_DEFUSE_C4:
                m_Ground.tell(m_Ground.NameOf(Read<GAMEPROTO_SC_START_DEFUSE_C4>(message).m_nPlayer) +
                              " begins to defuse the bomb.");
                break;
            case MSG_SC_WIRE_C4_DEFUSE_INFO:
                m_Ground.tell(m_Ground.NameOf(Read<WireNotice>(message).m_nPlayer) + " cuts a wire of the bomb.");
                break;
            case MSG_SC_DROPWEAPON: {
                const auto weapon = Read<GAMEPROTO_SC_DROPWEAPON>(message);
                // The handle is kept with the place so that a later pick-up can be matched to this
                // very bomb; other weapons that are dropped don't matter here.
                if (m_Ground.Weapon(weapon.m_nWeaponId).slot == kTargetSlotBomb)
                    m_Lost = Lost{weapon.m_vPosition, weapon.m_nWeaponHandle};
                break;
            }
            case MSG_SC_PICKUPWEAPON:
                if (m_Lost && Read<GAMEPROTO_SC_PICKUPWEAPON>(message).m_nWeaponHandle == m_Lost->handle)
                    m_Lost.reset();
                break;
        }
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        Work& work = m_Work[player.Slot()];
        switch (number) {
            case MSG_SC_BOMBSITES:
                // The list is shared by all players while the message is heard by a single one, so
                // it is replaced; appending would pile up the same sites when several players hear
                // it.
                m_Sites.clear();
                for (const auto& site : Read<GAMEPROTO_SC_BOMBSITES>(message).m_Sites)
                    m_Sites.push_back(site.m_vPosition);
                break;
            // A new life drops a half-finished defusal and both waiting times.
            case MSG_SC_RESPAWN: work = {}; break;
            case MSG_SC_WIRE_C4_ACTIVE: m_bHasWires = true; break;
            case MSG_SC_ACK_CANDEFUSEC4: {
                const bool cuts = m_bHasWires && m_Ground.Chance(50);
                // The server lets him begin. With the clock at 100 he is done at 102 if he cuts a
                // wire and at 107 if he doesn't; Act sends the outcome then. A wire is tried only
                // on a map or mode that has announced wires, and then by chance.
                work = {.isDefusing = true, .cuts = cuts, .done = player.Time() + (cuts ? kCutTime : kDefuseTime)};
                break;
            }
        }
    }

    bool Act(MadeUpPlayer& player) override {
        // Picking up doesn't end the turn: a finder who neither carries nor defuses still leaves
        // through the next line with false.
        if (IsFinder(player) && IsNear(player, m_Lost->place)) PickUp(player);
        if (!IsDefuser(player) && !IsCarrier(player)) return false;
        Work& work = m_Work[player.Slot()];
        // Covers defusing, planting and the short pauses after a message: nothing below runs
        // before the time is up.
        if (player.Time() < work.done) return true;
        // The flag is cleared as it is read, so the outcome is sent once. If the bomb still counts
        // as planted after the half second, he asks to defuse it anew.
        if (std::exchange(work.isDefusing, false)) {
            if (work.cuts)
                player.Say(MSG_CS_WIRE_C4_DEFUSE, AnyWire());
            else
                player.Say(MSG_CS_DEFUSEC4_SUCCESS, GAMEPROTO_CS_DEFUSEC4_SUCCESS{});
            work.done = player.Time() + 0.5;
            return true;
        }
        const auto isHere = [&](const LTVector& place) { return IsNear(player, place); };
        // With a planted bomb only its own place counts, otherwise any of the sites will do. With
        // no sites known none_of is true, so nobody plants.
        if (m_Planted ? !isHere(*m_Planted) : std::ranges::none_of(m_Sites, isHere)) return false;
        if (m_Planted) {
            // Without the pause he would ask on every call. A permission overwrites the whole Work
            // in Hear, and with it this time.
            work.done = player.Time() + 0.5;  // the answer may say that somebody else is at it
            player.Say(MSG_CS_REQ_CANDEFUSEC4, GAMEPROTO_CS_REQ_CANDEFUSEC4{.m_fDefuseTime = kDefuseTime});
            return true;
        }
        if (m_bHasWires) player.Say(MSG_CS_WIRE_C4_PLANT, AnyWire());
        player.TakeWeapon(kTargetSlotBomb);
        // Planting at 100 holds him until 103.5. The server's notice should have set m_Planted by
        // then, so that he is no carrier any more; if it hasn't, he starts again.
        work.done = player.Time() + kPlantTime + 0.5;
        player.Say(MSG_CS_START_SETUP_C4,
                   GAMEPROTO_CS_START_SETUP_C4{.m_fTime = kPlantTime, .m_nPlayer = player.Slot()});
        player.Animate("M-shoot-c4-upper", MadeUpPlayer::kUpperBody);
        return true;
    }

    // Each test also guarantees that the optional behind it holds a value. A carrier heads for the
    // first site, though Act lets him plant at another one that he happens to be near.
    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        if (IsDefuser(player)) return Errand{*m_Planted};
        if (IsCarrier(player) && !m_Sites.empty()) return Errand{m_Sites.front()};
        if (IsFinder(player)) return Errand{m_Lost->place, false};
        return {};
    }

    /// Defenders have a place to stay at.
    int GetEagerness(const MadeUpPlayer& player) override {
        // Until the sites are known both teams get 50; afterwards the team without the bomb gets
        // 5.
        return !m_Sites.empty() && player.Who().team != m_nAttackers ? 5 : 50;
    }

private:
    struct Work {
        bool isDefusing = false;
        bool cuts = false;  ///< a wire, and hopes for the best
        double done = 0;    ///< when he will have finished it
        double nextPickUp = 0;
    };
    struct Lost {
        LTVector place;
        std::uint16_t handle;
    };

    WireRequest AnyWire() const { return {.m_nWire = static_cast<std::uint8_t>(m_Ground.Chance(50) ? 1 : 2)}; }
    bool IsDefuser(const MadeUpPlayer& player) const {
        return m_Ground.isRoundRunning && m_Planted && player.Who().team != m_nAttackers;
    }
    // Differs from IsDefuser in what it wants of m_Planted, so nobody is both at once and one Work
    // per slot is enough for the two jobs.
    bool IsCarrier(const MadeUpPlayer& player) const {
        return m_Ground.isRoundRunning && !m_Planted && player.HasWeapon(kTargetSlotBomb);
    }

    bool IsFinder(const MadeUpPlayer& player) const { return m_Lost && player.Who().team == m_nAttackers; }
    void PickUp(MadeUpPlayer& player) {
        // Has its own time instead of using done, so that asking for the weapon, at most twice a
        // second, doesn't hold up the player's other work.
        double& next = m_Work[player.Slot()].nextPickUp;
        if (player.Time() < next) return;
        next = player.Time() + 0.5;
        player.Say(MSG_CS_PICKUPWEAPONREQ,
                   GAMEPROTO_CS_PICKUPWEAPONREQ{.m_nWeaponHandle = m_Lost->handle, .m_vPosition = player.Middle()});
    }

    int m_nAttackers = 0;  ///< the team that has the bomb: the map chooses it
    std::vector<LTVector> m_Sites;
    std::optional<LTVector> m_Planted;  ///< where it ticks
    std::optional<Lost> m_Lost;         ///< where it lies since its carrier's death
    std::array<Work, kMaxPlayers> m_Work;
    // Set by the first notice of wires and kept through rounds and respawns.
    bool m_bHasWires = false;
};

const ModeFor<Bomb> kBomb{
    {kGameTypeTeamMatch, kGameTypeGhostMatch, kGameTypeLimitedWeapons, kGameTypeOneWay, kGameTypeLightTeamMatch}};
// The wrapper hands each message for everybody to the bots' part first and then to Bomb, which
// needs no change for it.
const ModeFor<WithBots<Bomb>> kBotBomb({kGameTypeBotTeamMatch});
const ModeFor<WithTechCards<Bomb>> kSuperSoldierBomb({kGameTypeSuperSoldierTM});

/// Who has no grenade buys one when a round begins.
class Shoppers : public Bomb {
public:
    using Bomb::Bomb;

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        // Respawning at 20 makes him look into his bag on his first turn from 21 on.
        if (number == MSG_SC_RESPAWN) m_ShoppingTime[player.Slot()] = player.Time() + kLookAtBag;
        if (number == MSG_SC_BUYWEAPON_RESULT && Read<GAMEPROTO_SC_BUYWEAPON_RESULT>(message).m_nResult == kBought)
            m_Ground.tell(player.Who().name + " buys " + WithArticle(m_Ground.Weapon(kFragGrenade).name) + ".");
        // Bomb needs the respawn too, to clear his work, so nothing is held back from it.
        Bomb::Hear(player, number, message);
    }

    bool Act(MadeUpPlayer& player) override {
        std::optional<double>& time = m_ShoppingTime[player.Slot()];
        if (time && player.Time() >= *time) {
            // Cleared before the bag is looked at, so he decides once per respawn, whether he buys
            // or not. One throwable in any of the three slots is enough to keep him from buying.
            time.reset();
            if (!player.HasAnyWeapon({kTargetSlotThrowable1, kTargetSlotThrowable2, kTargetSlotThrowable3}))
                player.Say(MSG_CS_BUYWEAPON, GAMEPROTO_CS_BUYWEAPON{.m_nWeaponId = kFragGrenade});
        }
        return Bomb::Act(player);
    }

private:
    static constexpr std::uint16_t kFragGrenade = 12;  // in the sample's table of weapons
    static constexpr double kLookAtBag = 1;            // seconds

    std::array<std::optional<double>, kMaxPlayers> m_ShoppingTime;
};

const ModeFor<Shoppers> kShoppers({kGameTypeMoneyMatch});

/// Each team has a spy. Nobody shoots at him until he has given himself away; he has no ammunition, but a knife.
class Spies : public Bomb {
public:
    using Bomb::Bomb;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        // The ban returns with each round notice and lasts until the server says that the spies'
        // activity has begun.
        if (number == MSG_SC_ROUNDSTART) m_bMayAct = false;
        if (number == MSG_SC_SPY_ACTIVITY_INFO) m_bMayAct = Read<GAMEPROTO_SC_SPY_ACTIVITY_INFO>(message).m_bBegun;
        Bomb::HearEverybody(number, message);
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        if (number != MSG_SC_SET_SPYSTATE) return Bomb::Hear(player, number, message);
        const auto notice = Read<GAMEPROTO_SC_SET_SPYSTATE>(message);
        // The number is about to index m_bHidden, so one outside 0 to kMaxPlayers - 1 must stop
        // here.
        if (notice.m_nPlayer < 0 || notice.m_nPlayer >= kMaxPlayers) return;
        bool& isHidden = m_bHidden[notice.m_nPlayer];
        const auto state = static_cast<SpyState>(notice.m_nState);
        // The exchange stands before the test of the round, so an exposed spy is uncovered in any
        // case and only the news depends on a running round. Further copies of the notice find
        // false and stay silent.
        if (state == SpyState::Exposed && std::exchange(isHidden, false) && m_Ground.isRoundRunning)
            m_Ground.tell(m_Ground.NameOf(notice.m_nPlayer) + " was a spy.");
        // Only the player's own copy may mark him as hidden; what others hear about him changes
        // nothing until he is exposed.
        if (state != SpyState::Exposed && notice.m_nPlayer == player.Slot()) isHidden = state != SpyState::Regular;
    }

    bool OnlyStrikes(const MadeUpPlayer& player) override { return m_bHidden[player.Slot()]; }
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        // Not symmetric: a hidden spy is nobody's enemy, while he himself has enemies as soon as
        // m_bMayAct is set. Once exposed he is treated like the rest.
        return Bomb::AreEnemies(player, other) && !m_bHidden[other.Slot()] && (m_bMayAct || !m_bHidden[player.Slot()]);
    }

private:
    std::array<bool, kMaxPlayers> m_bHidden{};  ///< as each player knows it of himself
    bool m_bMayAct = false;
};

const ModeFor<Spies> kSpies({kGameTypeSpy});

}  // namespace

}  // namespace host
