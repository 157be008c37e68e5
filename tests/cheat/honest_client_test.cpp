/*
 * Simulates ten minutes of an honest player on a slow line and fails at the first report. Each
 * step moves the clock, delivers the messages that are due, lets the client act, runs the server's
 * checks and answers a question if one was sent. What the client does goes through a queue, so the
 * checks see it late but in order. The angles link two of these messages: an answer hands over the
 * turns so far, and a shot carries those made since.
 */
#include "protocol/cheat.h"
#include "protocol/damage.h"
#include "protocol/fire.h"
#include "protocol/match_course.h"
#include "protocol/presence.h"
#include "tests/cheat/cheat_fixture.h"

#include <deque>
#include <random>

namespace {

/// A client that tells the truth over a bad line: its messages keep their order, but come late and in heaps.
struct HonestClient : CheatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        g_pRoundMgr->m_bGameEnded = false;
        engine.SetMilliseconds(100000);
        player = &AddPlayer(0, 0);
        player->m_hClient = engine.AddClient("far away");
        player->m_nPing = 150;
        player->m_bRespawnAck = true;
        Arm(*player, kRifle);
        Kick<CAnimHackOption>().m_anBanFireTimeByReload.fill(2400);
        Kick<CAttackSpeedHackOption>().m_nMaxPingForSkip = 200;
        Kick<CAttackSpeedHackOption>().m_fWeaponShootDelayPercent = 0.9f;
        Kick<CHiddenHackOption>().m_nHeartBeatCheckMaxCount = 2;
        Kick<CHiddenHackOption>().m_fHeartBeatIntervalTime = 2;
        Kick<CHiddenHackOption>().m_bCheckBute = true;
        Kick<CAutoAimOption>();
        Kick<CKnockBackHackOption>();
        Kick<CFlashBangHackOption>();
        Kick<CGachaCharacterOption>();
        // The options are set before the player's checks are reset, so those start with the values
        // above.
        Kick<CFullbag>().m_bCheckFire = true;
        ResetPlayerChecks(player, 1);
    }
    void TearDown() override { player->m_hClient = {}; }

    template <class Option>
    Option& Kick() {
        // Activate doesn't clear the option, so repeated calls for one type add to the same
        // settings.
        Option& option = Activate<Option>();
        option.m_bKickUser = true;
        return option;
    }

    void Send(std::function<void()> message) {
        // One message in ten takes up to 599 ms on top of the usual 150.
        const std::uint32_t late = random() % 10 == 0 ? random() % 600 : 0;
        onTheWay.emplace_back(g_pServer->Milliseconds() + 150 + late, std::move(message));
    }
    void Arrive() {
        // Stops at the first message that isn't due, so a late one holds up those behind it. Of
        // two shots 600 ms apart, the first may take 749 ms and the second 150, and both arrive in
        // the same step.
        while (!onTheWay.empty() && onTheWay.front().first <= g_pServer->Milliseconds()) {
            const std::function<void()> message = std::move(onTheWay.front().second);
            onTheWay.pop_front();
            message();
        }
    }

    void Look() {
        // Between -0.5 and 0.49. The angle and its change move together, so the angle stays the
        // sum of the changes handed over and those since.
        const float turn = static_cast<float>(random() % 100) / 100 - 0.5f;
        yaw += turn, yawChange += turn;
        pitch -= turn / 2, pitchChange -= turn / 2;
    }
    void Shoot() {
        GAMEPROTO_CS_CLIENTFIRE fire;
        fire.m_nWeaponId = kRifle;
        // The angles are copied when the shot is sent. By the time it arrives the client has
        // turned further, and the current values would not fit the shot.
        Send([=, this, pitch = pitch, yaw = yaw, pitchChange = pitchChange, yawChange = yawChange] {
            EXPECT_FALSE(HackAutoAim::Check(player, pitch, yaw, pitchChange, yawChange));
            EXPECT_FALSE(HackAttackSpeed::Check(player, fire));
            EXPECT_FALSE(HackHidden::CheckOnFire(player, player->m_bRespawnAck));
        });
    }
    void AnswerQuestion() {
        if (Heard(player->m_hClient, MSG_SC_HEARTBEAT_CHECK).empty()) return;
        ++questions;
        const auto question = HeardOnce<GAMEPROTO_SC_HEARTBEAT_CHECK>(player->m_hClient, MSG_SC_HEARTBEAT_CHECK);
        GAMEPROTO_CS_HEARTBEAT_ACK answer;
        if (question.m_nValue >= 0) {
            const auto sums = HackHidden::WeaponButeChecksum(static_cast<std::uint16_t>(question.m_nValue));
            answer.m_nCrc = sums.m_nCrc;
            answer.m_nChecksum = sums.m_nChecksum;
        }
        // The changes start again from 0 once they are in an answer. A later shot counts from
        // there, which fits because the queue delivers this answer, and with it AddBase, first.
        answer.m_fPitchChange = std::exchange(pitchChange, 0.0f);
        answer.m_fYawChange = std::exchange(yawChange, 0.0f);
        Send([=, this] {
            HackHidden::OnHeartBeatAck(player, kGameTypeTeamMatch);
            HackAutoAim::AddBase(player, answer.m_fPitchChange, answer.m_fYawChange);
            HackHidden::CheckBute(player, answer);
        });
    }

    Fighter* player = nullptr;
    int questions = 0;
    // A fixed seed, so a failure comes back at the same step.
    std::mt19937 random{1};
    std::deque<std::pair<std::uint32_t, std::function<void()>>> onTheWay;
    float pitch = 0, yaw = 0;
    float pitchChange = 0, yawChange = 0;  // since the last answer
};

}  // namespace

TEST_F(HonestClient, IsNeverReported) {
    // 600000 ms in steps of 50 make 12000 steps. A shot every 12 steps is one every 600 ms.
    constexpr int kStep = 50, kSteps = 10 * 60 * 1000 / kStep;
    for (int step = 0; step < kSteps; ++step) {
        engine.SetMilliseconds(g_pServer->Milliseconds() + kStep);
        Arrive();
        Look();
        if (step % 12 == 0) Shoot();
        if (step % 15 == 0) {
            HackKnockBack::OnHit(player);
            Send([this] { HackKnockBack::OnAck(player); });
        }
        // A reload of 2500 ms every 5 s, just above the 2400 set as the minimum.
        if (step % 100 == 0) Send([this] { HackAnim::SetReloadBanTime(player, 2500); });
        if (step % 10 == 0) Send([this] { HackAnim::CheckAnim(player, 3, 1, ""); });
        if (step % 400 < 2) {
            Send([this, hasEnded = step % 400 == 1] {
                HackFlashBang::OnFlashBangCheck(player, {.m_bEnded = hasEnded});
                HackGacha::Check(player, {.m_nKind = 2, .m_fFirst = 1, .m_fSecond = kNoWeapon});
            });
        }
        // Cleared before the checks run, so that AnswerQuestion finds the question of this step
        // and doesn't answer an old one twice.
        ForgetMessages();
        UpdatePlayerChecks(player, kStep / 1000.0f);
        AnswerQuestion();
        ASSERT_FALSE(player->m_bHackReported) << step;
    }
    // 600 s allow about 300 questions. Without this the test would also pass if the client were
    // never asked.
    EXPECT_GT(questions, 250) << "one every 2 s";
}
