// Everybody runs to the nearest sheep that is free, takes it, and fights for those of the others. Coins are the same to
// them, but come back when a chain is complete.
#include "host/headless_engine.h"
#include "host/mode_play.h"
#include "host/vectors.h"
#include "protocol/arcade.h"
#include "protocol/roles.h"
#include "protocol/round.h"

#include <algorithm>
#include <array>
#include <map>

namespace host {

namespace {

constexpr std::size_t kMostSheep = 7;
constexpr std::uint32_t kAskInterval = 300;  // ms

// The server's messages keep m_Sheep up to date, and the players read it. ChooseErrand and Act
// both ask FindNearest, so the sheep he runs to is also the one he asks for when he is there. A
// request changes nothing here until the server answers.
class Sheep : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_SHEEP_CREATE) {
            const auto sheep = Read<GAMEPROTO_SC_SHEEP_CREATE>(message);
            // A number that is already known gets its entry replaced.
            m_Sheep[sheep.m_nId] = {sheep.m_vPosition, sheep.m_nPlayer, sheep.m_nKind};
        } else if (number == MSG_SC_SHEEP_FOLLOW) {
            const auto change = Read<GAMEPROTO_SC_SHEEP_FOLLOW>(message);
            // Numbers that were never announced are skipped instead of making an entry without a
            // place.
            for (const std::uint32_t id : change.m_nIds)
                if (const auto sheep = m_Sheep.find(id); sheep != m_Sheep.end())
                    sheep->second.carrier = change.m_nPlayer;
            // It is a theft only when both the old and the new carrier are players. Taking a free
            // one or losing one is not told.
            if (change.m_nOldPlayer != kNoPlayer && change.m_nPlayer != kNoPlayer)
                m_Ground.tell(m_Ground.NameOf(change.m_nPlayer) + " steals " + What() + " from " +
                              m_Ground.NameOf(change.m_nOldPlayer) + ".");
        } else if (number == MSG_SC_COIN_RESPAWN) {
            const auto coins = Read<GAMEPROTO_SC_COIN_RESPAWN>(message);
            // The first zero ends the list, so 12, 15, 0 means two coins. Each gets its new place
            // and is free again.
            for (std::size_t i = 0; i < coins.m_nIds.size() && coins.m_nIds[i] != 0; ++i)
                m_Sheep[coins.m_nIds[i]] = {coins.m_vPositions[i], kNoPlayer, coins.m_nKinds[i]};
            if (coins.m_bBanked) m_Ground.tell(m_Ground.NameOf(coins.m_nPlayer) + " has a whole chain of coins.");
        } else if (number == MSG_SC_SHEEP_DELETE) {
            // The message is a count followed by that many numbers of 32 bits, so the count has to
            // be read first.
            for (std::uint32_t left = message.ReadBits(32); left > 0; --left) m_Sheep.erase(message.ReadBits(32));
        } else if (number == MSG_SC_ROUNDEND) {
            // A winner who is nobody's slot is passed over in silence.
            if (const int winner = Read<GAMEPROTO_SC_ROUNDEND>(message).m_nWinner; m_Ground.InSlot(winner))
                m_Ground.tell(m_Ground.NameOf(winner) + " has won, with the most points for " + What() + ".");
        } else if (number == MSG_SC_SHEEP_CURSED_INFO) {
            const auto curse = Read<GAMEPROTO_SC_SHEEP_CURSEDINFO>(message);
            m_Cursed[curse.m_nPlayer % kMaxPlayers] = curse.m_bCursed;
            if (curse.m_bCursed) m_Ground.tell(m_Ground.NameOf(curse.m_nPlayer) + " is cursed.");
        }
    }

    bool Act(MadeUpPlayer& player) override {
        std::uint32_t& next = m_nNextQuestion[player.Slot()];
        const std::uint32_t now = m_Ground.engine.clock.Milliseconds();
        // Each player has his own interval: after a turn at 1000 he does nothing here until 1300.
        // The signed difference keeps this right when the clock wraps.
        if (static_cast<std::int32_t>(now - next) < 0) return false;
        next = now + kAskInterval;
        // He asks again at every interval until the server's notice clears the flag.
        if (m_Cursed[player.Slot()]) {
            MessageWriter request = Pack(MSG_CS_SHEEP_UNCURSED_INFO);
            request.WriteBits(player.Slot(), 8);
            player.Say(request);
        }
        const auto sheep = FindNearest(player);
        // The end has to be ruled out before the place is read, for there may be no sheep for him.
        if (sheep != m_Sheep.end() && IsNear(player, sheep->second.place))
            player.Say(MSG_CS_SHEEP_FOLLOW,
                       GAMEPROTO_CS_SHEEP_FOLLOW{.m_nId = sheep->first, .m_nPlayer = player.Slot()});
        return false;
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        const auto sheep = FindNearest(player);
        // No errand when nothing is free that he could take.
        if (sheep == m_Sheep.end()) return {};
        return Errand{sheep->second.place, false};
    }

private:
    // Carrier kNoPlayer means that it is free, and kind 0 is the common kind that a full chain
    // shuts out.
    struct Known {
        LTVector place;
        std::uint8_t carrier = kNoPlayer;
        int kind = 0;
    };
    using Flock = std::map<std::uint32_t, Known>;

    std::string What() const { return m_Ground.gameType == kGameTypeCoin ? "coins" : "sheep"; }

    /// With a full chain only those of special kinds are for him.
    Flock::const_iterator FindNearest(const MadeUpPlayer& player) const {
        // His chain isn't stored anywhere. It is counted from the carriers, so it can't differ
        // from what the server has told.
        const auto own = static_cast<std::size_t>(
            std::ranges::count_if(m_Sheep, [&](const auto& sheep) { return sheep.second.carrier == player.Slot(); }));
        auto nearest = m_Sheep.end();
        float least = 0;
        for (auto sheep = m_Sheep.begin(); sheep != m_Sheep.end(); ++sheep) {
            // With 7 of his own, a free one of kind 0 at 200 cm is passed over for one of kind 2
            // at 900 cm.
            if (sheep->second.carrier != kNoPlayer || (own >= kMostSheep && sheep->second.kind == 0)) continue;
            const float distance = vectors::Length(sheep->second.place - player.Middle());
            // The distance in least counts only once something has been found. At equal distance
            // the lower number stays, as the map is sorted by number.
            if (nearest != m_Sheep.end() && distance >= least) continue;
            nearest = sheep;
            least = distance;
        }
        return nearest;
    }

    Flock m_Sheep;  ///< by its number
    std::array<bool, kMaxPlayers> m_Cursed{};
    std::array<std::uint32_t, kMaxPlayers> m_nNextQuestion{};
};

// Both game types share the class, and What picks the word for the messages.
const ModeFor<Sheep> kSheep({kGameTypeSheep, kGameTypeCoin});

}  // namespace

}  // namespace host
