// Two fight, the others watch. Some fighters hand their place to a reserve.
#include "host/mode_play.h"
#include "protocol/captain_match.h"

namespace host {

namespace {

constexpr float kPatience = 1;  // seconds

class Captains : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        switch (number) {
            case MSG_SC_CAPTAIN_MATCH_SYNC_DATA:
                // The start of a fight names the fighters from this list, so it has to arrive
                // before that notice.
                m_Players = Read<GAMEPROTO_SC_CAPTAIN_MATCH_SYNC_DATA>(message).m_Players;
                break;
            case MSG_SC_CAPTAIN_MATCH_START_INFO: {
                const auto fight = Read<GAMEPROTO_SC_CAPTAIN_MATCH_START_INFO>(message);
                std::string names;
                for (int slot = 0; slot < kMaxPlayers; ++slot) {
                    // Cleared for every slot, before the test for fighters, so that no request
                    // planned in an earlier fight is left over.
                    m_TagTime[slot] = {};
                    if (m_Players[slot].m_nState != kCaptainFights) continue;
                    names += (names.empty() ? "" : " fights ") + m_Ground.NameOf(slot);
                    // Null for a slot that no made-up player holds. Such a fighter is still named,
                    // but nobody asks for a reserve on his behalf.
                    const MadeUpPlayer* const player = m_Ground.InSlot(slot);
                    // If his team may tag, one fighter in four plans to ask: with the clock at 50,
                    // from 51 on.
                    if (player && fight.m_bMayTag[player->Who().team] && m_Ground.Chance(25))
                        m_TagTime[slot] = player->Time() + kPatience;
                }
                m_Ground.tell(names + ".");
                break;
            }
            case MSG_SC_CAPTAIN_MATCH_END_INFO:
                if (Read<GAMEPROTO_SC_CAPTAIN_MATCH_END_INFO>(message).m_nKind == kTagAccepted)
                    m_Ground.tell("A reserve takes a fighter's place.");
                break;
        }
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        if (number != MSG_SC_REQUEST_TAG_RESULT || m_Players[player.Slot()].m_nState != kCaptainReserve) return;
        const auto request = Read<TagRequestNotice>(message);
        // Each reserve of the team who hears an open request accepts it; the choice among them is
        // left to the server.
        if (request.m_bOpen && request.m_nTeam == player.Who().team) player.Say(MSG_CS_ACCEPT_TAG);
    }

    bool Act(MadeUpPlayer& player) override {
        std::optional<double>& time = m_TagTime[player.Slot()];
        if (!time || player.Time() < *time) return false;
        // Emptied before he asks, so there is one request per fight at most.
        time.reset();
        player.Say(MSG_CS_REQUEST_TAG);
        return false;
    }

    int GetEagerness(const MadeUpPlayer& player) override { return 100; }

private:
    std::array<GAMEPROTO_SC_CAPTAIN_MATCH_SYNC_DATA::Entry, kMaxPlayers> m_Players;
    std::array<std::optional<double>, kMaxPlayers> m_TagTime;  ///< when he has had enough
};

const ModeFor<Captains> kCaptains({kGameTypeCaptainMatch});

}  // namespace

}  // namespace host
