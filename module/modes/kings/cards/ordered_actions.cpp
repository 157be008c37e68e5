// Missions in which the players have to do what they are told: each his own list, or all the same at a time.

#include "character/find_character.h"
#include "cheat/checks.h"
#include "equipment/weapon.h"
#include "modes/kings/cards/mission_players.h"
#include "modes/kings/cards/motions.h"
#include "modes/kings/cards/scored_card.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/timers.h"

#include <algorithm>

namespace {

constexpr std::uint16_t kPistol = 1608;  // weapon id

class ActionCard : public ScoredCard {
public:
    // Emptying the list also ends the orders, since GetAction then gives kMotionNone for each
    // index and both cards ignore that value.
    void ClearObjects() override {
        ScoredCard::ClearObjects();
        m_Actions.clear();
    }

protected:
    // Commander and followers get the same loadout; between the two missions it differs only in
    // slotInHand. m_Follower is copied last, so a change to the loadout has to stand above that
    // line to reach the followers too.
    explicit ActionCard(int slotInHand) {
        m_Commander = MakeGunLoadout(kMissionRifle, kPistol);
        m_Commander.m_nItems[kTargetSlotThrowable1] = kMissionGrenade;
        m_Commander.m_nWeaponSlot = slotInHand;
        m_Follower = m_Commander;
    }
    // Callers rely on this range check instead of testing themselves: a score of -1, which marks
    // somebody without a part in the mission, and a place past the last order both end up here.
    int GetAction(int index) const {  ///< kMotionNone outside the list
        return index >= 0 && index < static_cast<int>(m_Actions.size()) ? m_Actions[static_cast<std::size_t>(index)]
                                                                        : kMotionNone;
    }

    std::vector<int> m_Actions;
};

// ---- Each at his own pace

class CMissionCard_SpecialAction : public ActionCard {
public:
    CMissionCard_SpecialAction() : ActionCard(kTargetSlotSecondary) {}

    void OnActivated() override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;

private:
    static constexpr int kOrders = 5;  ///< that he is shown at a time

    void SendActionOrder(int start, const GamePlayer_KingsMode& player) const;
    static void SendActionProgress(int progress, const GamePlayer_KingsMode& player);
};
REGISTER_MISSION_CARD(kCardSpecialAction, CMissionCard_SpecialAction);

void CMissionCard_SpecialAction::OnActivated() {
    m_Actions = BuildActionList();
    BeginScoresOfMission();
    for (const GamePlayer_KingsMode* const player : GetKingsPlayers()) SendActionOrder(0, *player);
}

// A player's score doubles as his place in the list: with 3 points he is expected to do
// m_Actions[3]. Somebody with -1, or with the whole list behind him, gets kMotionNone and is
// ignored. A wrong motion costs nothing here, because only MotionAnswer::Right goes any further.
void CMissionCard_SpecialAction::OnClientMessage(HCLIENT client, MessageReader message) {
    const GamePlayer_KingsMode* const player = FindMissionPlayer(client);
    if (!player || m_Scores.empty()) return;
    const int expected = GetAction(m_Scores[player->tCharacterIndex]);
    if (expected == kMotionNone || ClassifyActionMessage({}, expected, *player, message) != MotionAnswer::Right) return;
    const int progress = m_Scores[player->tCharacterIndex] + 1;
    SendActionProgress(progress, *player);
    // The next batch is due when the last one is used up: at progress 5 the player gets orders 5
    // to 9, at 10 orders 10 to 14.
    if (progress % kOrders == 0) SendActionOrder(progress, *player);
    AddScore(player->tCharacterIndex, 1);
}

// A message that goes out holds kOrders entries, however few orders are left; the rest is filled
// with kMotionNone. In a list of 12, a start at 10 sends two orders and three fillers, and a start
// at 12 sends nothing.
void CMissionCard_SpecialAction::SendActionOrder(int start, const GamePlayer_KingsMode& player) const {
    if (GetAction(start) == kMotionNone) return;
    MessageWriter message = Pack(MSG_SC_KINGS_ACTION_COMMAND_ORDER);
    message.WriteBits(static_cast<std::uint32_t>(start), 32);
    for (int i = 0; i < kOrders; ++i) message.WriteBits(static_cast<std::uint32_t>(GetAction(start + i)), 32);
    SendToClient(message, player.m_hClient);
}

void CMissionCard_SpecialAction::SendActionProgress(int progress, const GamePlayer_KingsMode& player) {
    MessageWriter message = Pack(MSG_SC_KINGS_ACTION_COMMAND);
    message.WriteBits(static_cast<std::uint32_t>(progress), 32);
    SendToClient(message, player.m_hClient);
}

// ---- All the same, with less and less time for it

class CMissionCard_SpeedSpecialAction : public ActionCard {
public:
    CMissionCard_SpeedSpecialAction() : ActionCard(kTargetSlotPrimary) {}

    void ReadScriptData() override;
    void ApplyCardWeapons(int player) override;
    void OnActivated() override {
        m_Actions = BuildActionList(kWrongMotions);
        BeginScoresOfMission();
    }
    void StartMission() override;
    void Update(float seconds) override;
    void EndMission() override {
        ActionCard::EndMission();
        // Idle stops both Update and the judging of answers, so a late message can't change a
        // score after the end.
        m_Phase = Phase::Idle;
    }
    void OnClientMessage(HCLIENT client, MessageReader message) override;

private:
    static constexpr std::array<int, 2> kWrongMotions{kMotionTakeSecondGun, kMotionTakeBlade};

    // Waiting is the pause before an order is called, CallOut the time to answer it. Update
    // alternates between the two until EndMission sets Idle.
    enum class Phase { Idle, Waiting, CallOut };

    // Without the lower limit, a time of -1 from a script would turn into more than four billion
    // milliseconds in the cast, and the phase would last for weeks.
    void StartPhase(Phase phase, int milliseconds) {
        m_Phase = phase;
        m_PhaseTimer.Start(static_cast<std::uint32_t>(std::max(milliseconds, 0)));
    }
    int GetAnswerTime() const;
    void SendSpeedAction(int answerTime) const;

    Phase m_Phase = Phase::Idle;
    TimeController m_PhaseTimer;
    int m_nCallOuts = 0;
    int m_nAction = 0;                            // place in the list
    std::array<bool, kMaxPlayers> m_bAnswered{};  // since the last call

    // Milliseconds, from the scripts.
    int m_nActionTime = 0;  // for the first answer
    int m_nWaitTime = 0;
    int m_nLeastTime = 0;
    int m_nReduceTime = 0;
};
REGISTER_MISSION_CARD(kCardSpeedSpecialAction, CMissionCard_SpeedSpecialAction);

void CMissionCard_SpeedSpecialAction::ReadScriptData() {
    ActionCard::ReadScriptData();
    ReadScriptValues({{"Kings_SpeedSpecial_ActionTime", &m_nActionTime},
                      {"Kings_SpeedSpecial_ActionWaitTime", &m_nWaitTime},
                      {"Kings_SpeedSpecial_ActionLeastTime", &m_nLeastTime},
                      {"Kings_SpeedSpecial_ActionReduceTime", &m_nReduceTime}});
}

/// Both guns have been fired once, so that they can be reloaded.
void CMissionCard_SpeedSpecialAction::ApplyCardWeapons(int player) {
    ActionCard::ApplyCardWeapons(player);
    GamePlayer_KingsMode* const character = FindKingsPlayer(GetCharacterInSlot(player));
    if (!character) return;
    for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary})
        if (CWeapon* const weapon = GetWeapon(character->GetWeaponSlotItem(slot))) weapon->ConsumeShot();
    character->TellWeapons();
    HackAnim::SetFireBanTime(character, 0, 0);
}

void CMissionCard_SpeedSpecialAction::StartMission() {
    ActionCard::StartMission();
    StartPhase(Phase::Waiting, m_nWaitTime);
    m_nCallOuts = m_nAction = 0;
    m_bAnswered.fill(false);
}

// Each call so far takes m_nReduceTime off, down to m_nLeastTime. With 5000, 400 and 2000 ms the
// calls allow 5000, 4600, 4200 and so on; the ninth would get 1800 and is raised to 2000. The
// product is 64 bits wide, as many calls could overflow an int, and the upper limit keeps the
// result in the range of int even if the reduction is negative.
int CMissionCard_SpeedSpecialAction::GetAnswerTime() const {
    const std::int64_t time = m_nActionTime - std::int64_t{m_nReduceTime} * m_nCallOuts;
    return static_cast<int>(std::clamp<std::int64_t>(time, m_nLeastTime, std::numeric_limits<int>::max()));
}

void CMissionCard_SpeedSpecialAction::Update(float) {
    if (m_Phase == Phase::Idle) return;
    m_PhaseTimer.Update(g_pServer->Milliseconds());
    if (!m_PhaseTimer.m_bDone) return;
    if (m_Phase == Phase::Waiting) {
        // Taken before the count goes up, so that the first call gets the full m_nActionTime.
        const int answerTime = GetAnswerTime();
        ++m_nCallOuts;
        StartPhase(Phase::CallOut, answerTime);
        SendSpeedAction(answerTime);
        m_bAnswered.fill(false);
    } else {
        StartPhase(Phase::Waiting, m_nWaitTime);
        // Moves on only when the time to answer has run out. In a list of 8 the place stops at 7.
        // An empty list gives -1, for which GetAction returns kMotionNone, so no order is sent.
        m_nAction = std::min(m_nAction + 1, static_cast<int>(m_Actions.size()) - 1);  // the last one comes again
    }
}

void CMissionCard_SpeedSpecialAction::SendSpeedAction(int answerTime) const {
    const int action = GetAction(m_nAction);
    if (action == kMotionNone) return;
    MessageWriter message = Pack(MSG_SC_KINGS_SPEED_ACTION_COMMAND);
    message.WriteBits(static_cast<std::uint32_t>(action), 32);
    message.WriteBits(static_cast<std::uint32_t>(answerTime), 32);
    SendToMissionPlayers(message);
}

/// The first answer counts, also one to the next order that comes before it is called.
void CMissionCard_SpeedSpecialAction::OnClientMessage(HCLIENT client, MessageReader message) {
    const GamePlayer_KingsMode* const player = FindMissionPlayer(client);
    const int expected = GetAction(m_nAction);
    if (!player || m_Phase == Phase::Idle || expected == kMotionNone || m_bAnswered.at(player->tCharacterIndex)) return;
    const MotionAnswer answer = ClassifyActionMessage(kWrongMotions, expected, *player, message);
    // Messages that are no answer leave the player his try; a wrong motion uses it up without
    // points.
    if (answer == MotionAnswer::None) return;
    m_bAnswered.at(player->tCharacterIndex) = true;
    const bool isRight = answer == MotionAnswer::Right;
    if (isRight) AddScore(player->tCharacterIndex, 1);
    MessageWriter result = Pack(MSG_SC_KINGS_SPEED_ACTION_COMMAND_RESULT);
    result.WriteBits(isRight, 1);
    SendToClient(result, player->m_hClient);
}

}  // namespace
