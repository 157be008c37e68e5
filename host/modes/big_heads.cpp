// Everybody fights; big heads run up to their enemies.
#include "host/mode_play.h"
#include "protocol/big_head.h"

namespace host {

namespace {

class BigHeads : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_BIGHEAD_TIME) {
            const auto time = Read<GAMEPROTO_SC_BIGHEAD_TIME>(message);
            const bool isRunning = time.m_fTimeLeft > 0;
            // Values above 1 are dropped before they index the two-element array. The exchange
            // stores the new state and yields the old one, so only a change is told: times left of
            // 5, 4 and 0 give one "Show time" and one "is over".
            if (time.m_nTeam > 1 || std::exchange(m_bShowTime[time.m_nTeam], isRunning) == isRunning) return;
            m_Ground.tell("Show time of team " + std::to_string(time.m_nTeam) + (isRunning ? "." : " is over."));
        } else if (number == MSG_SC_BIGHEAD_RESULT) {
            const auto result = Read<GAMEPROTO_SC_BIGHEAD_RESULT>(message);
            m_Ground.tell("Best scorer: " + m_Ground.NameOf(result.m_nBestScorer) +
                          ". Best big head: " + m_Ground.NameOf(result.m_nBestKiller) +
                          ". Killed the most of them: " + m_Ground.NameOf(result.m_nBestHunter) + ".");
        }
    }

    bool Act(MadeUpPlayer& player) override {
        constexpr float kShowTime = 1.2f;  // of the sample's scripts
        // Set on every call, so the pace falls back to 1 with the first call after the team's show
        // time has ended.
        player.SetPace(OnlyStrikes(player) ? kShowTime : 1);
        return false;
    }
    int GetEagerness(const MadeUpPlayer& player) override { return OnlyStrikes(player) ? 100 : 70; }
    // The comparison makes the index: team 1 reads entry 1 and other values read entry 0, so it
    // can't leave the array.
    bool OnlyStrikes(const MadeUpPlayer& player) override { return m_bShowTime[player.Who().team == 1]; }

private:
    std::array<bool, 2> m_bShowTime{};
};

const ModeFor<BigHeads> kBigHeads({kGameTypeBigHead});

}  // namespace

}  // namespace host
