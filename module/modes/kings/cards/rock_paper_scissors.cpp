// Rock, paper, scissors: the commander chooses an answer, and the followers the zone in which they stand. Whoever
// doesn't beat the commander is hurt, round after round.

#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "modes/kings/cards/card_steps.h"
#include "modes/kings/objects/answer_zone.h"
#include "modes/kings/objects/object_manager.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "protocol/kings.h"
#include "protocol/kings_choice.h"
#include "protocol/read_request.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <array>
#include <string>

namespace {

using Zone = CKingsServerObjectRockPaperScissors;

constexpr int kAnswers = 3;

class CMissionCard_RockPaperScissors : public CMissionCard {
public:
    CMissionCard_RockPaperScissors() { m_Commander = m_Follower = kOnlyBlade; }

    void ReadScriptData() override;
    void OnActivated() override;
    void StartMission() override;
    void SetStage(int stage) override;
    void Update(float seconds) override;
    bool IsMissionOver() override;
    void JudgeResults() override { JudgeByLife(); }
    void EndMission() override {
        m_bOver = true;  // also if its time was up before the last round
        CMissionCard::EndMission();
    }
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    // Turns down everything but a hit without an attacker whose type is kCardWeaponCharge, the
    // kind that ApplyRoundDamage sends, so players can't hurt each other with their blades.
    bool IsRestrictedHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit) override {
        return CMissionCard::IsRestrictedHit(victim, attacker, hit) || attacker ||
               hit.m_tWeaponType != kCardWeaponCharge;
    }

private:
    // StartMission leaves kBefore; from then on the other three follow each other in a circle
    // until the rounds are used up. The values also index m_fStageTimes, so a new stage needs an
    // entry there.
    enum Stage : int { kBefore, kChoiceCommander, kChoiceFollower, kResult };
    /// The numbers go to the clients.
    enum Result : int { kNone, kWin, kDefeat, kDraw, kNoChoice };

    // The answer that beats the commander's is the next one, in a circle: 0 is beaten by 1, 1 by
    // 2, and 2 by 0. While he has none, there is no winning answer either.
    int GetWinningAnswer() const { return m_nAnswer == kNoAnswer ? kNoAnswer : (m_nAnswer + 1) % kAnswers; }
    void OnCommanderAnswer(HCLIENT client, MessageReader message);
    void SendCommanderAnswer() const;
    void SpawnAnswerZones() const;
    void StepStage();
    void JudgeRound();
    void ApplyRoundDamage() const;
    void SendAnswerNotice(const CCharacter& character, int answer, Result result) const;
    std::vector<Zone*> GetZones() const { return GetMissionObjects<Zone>(m_pObjects, kKingsObjectRockPaperScissors); }

    // Stops the stages in Update and makes OnCommanderAnswer ignore what still comes in.
    bool m_bOver = false;
    int m_nAnswer = kNoAnswer;  ///< the commander's
    std::array<Result, kMaxPlayers> m_Results{};

    // From the scripts.
    float m_fAnswerRadius = 0;
    std::vector<int> m_ZonePoints;  ///< by answer
    float m_fDrawDamage = 0, m_fNoChoiceDamage = 0, m_fDefeatDamage = 0;
    std::array<float, 4> m_fStageTimes{};  ///< seconds
};
REGISTER_MISSION_CARD(kCardRockPaperScissors, CMissionCard_RockPaperScissors);

void CMissionCard_RockPaperScissors::ReadScriptData() {
    CMissionCard::ReadScriptData();
    // m_nGoal is the number of rounds here, against which IsMissionOver holds m_nProgress.
    ReadScriptValues({{"Kings_RPS_AnswerRadius", &m_fAnswerRadius},
                      {"Kings_RPS_MaxRound", &m_nGoal},
                      {"Kings_RPS_DrawDamage", &m_fDrawDamage},
                      {"Kings_RPS_NoneSelectDamage", &m_fNoChoiceDamage},
                      {"Kings_RPS_DefeatDamage", &m_fDefeatDamage},
                      {"Kings_RPS_StageTime_None", &m_fStageTimes[kBefore]},
                      {"Kings_RPS_StageTime_ChoiceCommander", &m_fStageTimes[kChoiceCommander]},
                      {"Kings_RPS_StageTime_ChoiceFollower", &m_fStageTimes[kChoiceFollower]},
                      {"Kings_RPS_StageTime_Result", &m_fStageTimes[kResult]}});
    ReadMissionPoints("Kings_RockPaperScissorsPosInfo", m_ZonePoints);
}

// ---- The rounds

void CMissionCard_RockPaperScissors::OnActivated() {
    m_fStageTimeLeft = 0;
    m_nProgress = 0;
    m_nAnswer = kNoAnswer;
    m_bOver = false;
}

void CMissionCard_RockPaperScissors::StartMission() {
    CMissionCard::StartMission();
    SetStage(kChoiceCommander);
    SpawnAnswerZones();
}

void CMissionCard_RockPaperScissors::SpawnAnswerZones() const {
    for (int answer = 0; const int point : m_ZonePoints) {
        const KingsMapPointRecord* const place = FindMissionPoint(point);
        Zone* const zone = place ? CreateMissionObject<Zone>(m_pObjects, kKingsObjectRockPaperScissors) : nullptr;
        if (zone) {
            zone->SetPosition(place->m_vPosition);
            zone->InitAnswerZone(answer, m_fAnswerRadius);
        }
        // Counts on even if the point or the object is missing, so the other zones keep their
        // answers: without the second point, the third zone still stands for 2.
        ++answer;
    }
}

// Each stage starts with its own full time; what the last one overran isn't taken off. A stage
// outside 0 to 3 makes at() throw.
void CMissionCard_RockPaperScissors::SetStage(int stage) {
    m_fStageTimeLeft = m_fStageTimes.at(static_cast<std::size_t>(stage));
    CMissionCard::SetStage(stage);
}

void CMissionCard_RockPaperScissors::Update(float seconds) {
    m_fStageTimeLeft -= seconds;
    if (!m_bOver && m_fStageTimeLeft <= 0) StepStage();
}

void CMissionCard_RockPaperScissors::StepStage() {
    switch (m_nStage) {
        case kChoiceCommander:
            if (m_nAnswer == kNoAnswer) {
                // A commander who let his time pass gets an answer by chance and is told which, so
                // that JudgeRound has something to compare with.
                m_nAnswer = Rand() % kAnswers;
                SendCommanderAnswer();
            }
            for (Zone* const zone : GetZones()) zone->ClearMembers();
            return SetStage(kChoiceFollower);
        case kChoiceFollower: JudgeRound(); return SetStage(kResult);
        case kResult:
            // The damage depends on m_nAnswer, so the answer may be forgotten only after it. The
            // round is counted before the check: with a goal of 3, the third result brings the
            // progress to 3 and no further stage begins.
            ApplyRoundDamage();
            ++m_nProgress;
            if (!IsMissionOver()) SetStage(kChoiceCommander);
            m_nAnswer = kNoAnswer;
            return;
        default: return;
    }
}

// Keeps its result in m_bOver, because Update looks there and doesn't ask again.
bool CMissionCard_RockPaperScissors::IsMissionOver() {
    m_bOver = CMissionCard::IsMissionOver() || m_nProgress >= m_nGoal;
    return m_bOver;
}

/// Whoever stands in several zones is judged in each, and the last one counts.
void CMissionCard_RockPaperScissors::JudgeRound() {
    // The zones come first and decide for those inside. With the commander's answer 1, zone 1 is a
    // draw, zone 2 wins and zone 0 loses. Who still has kNone afterwards stood in no zone and gets
    // kNoChoice.
    m_Results.fill(kNone);
    const std::vector<CCharacter*> characters = GetKingsCharacters();
    for (const Zone* const zone : GetZones()) {
        const int answer = zone->GetAnswer();
        const Result result = answer == m_nAnswer ? kDraw : answer == GetWinningAnswer() ? kWin : kDefeat;
        for (const CCharacter* const character : characters) {
            if (!zone->HasMember(*character)) continue;
            m_Results.at(character->tCharacterIndex) = result;
            SendAnswerNotice(*character, answer, result);
        }
    }
    for (const CCharacter* const character : characters) {
        Result& result = m_Results.at(character->tCharacterIndex);
        if (result != kNone || GetKingsRole(character) == kKingsCommander) continue;
        // Kept apart from a draw in m_Results, because ApplyRoundDamage has a damage of its own
        // for it.
        result = kNoChoice;
        SendAnswerNotice(*character, m_nAnswer, kDraw);  // clients know no other word for it
    }
}

void CMissionCard_RockPaperScissors::ApplyRoundDamage() const {
    // Of the three answers only one neither wins nor draws, so the clients get this notice for the
    // losing answer alone.
    for (const Zone* const zone : GetZones()) {
        if (zone->GetAnswer() == GetWinningAnswer() || zone->GetAnswer() == m_nAnswer) continue;
        MessageWriter notice = Pack(MSG_SC_KINGS_ROCK_PAPER_SCISSORS_BOMB);
        notice.WriteBits(static_cast<std::uint32_t>(zone->m_nObjectId), 32);
        SendToClient(notice, {});
    }
    // Reads by slot what JudgeRound wrote by tCharacterIndex. An empty slot is passed over, so
    // somebody who left since the judging causes no hit. The commander goes free even if he stood
    // in a zone and got a result there.
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        CCharacter* const character = GetCharacterInSlot(slot);
        const Result result = m_Results.at(static_cast<std::size_t>(slot));
        if (!character || result == kNone || result == kWin || GetKingsRole(character) == kKingsCommander) continue;
        const DamageStruct hit{.m_vSourcePos = character->GetPosition(),
                               .m_fDamageAmount = result == kDraw       ? m_fDrawDamage
                                                  : result == kNoChoice ? m_fNoChoiceDamage
                                                                        : m_fDefeatDamage,
                               .m_tWeaponType = kCardWeaponCharge};
        hit.Send({}, character->m_hObject, character->IsComputerPlayer());
    }
}

// ---- Clients

void CMissionCard_RockPaperScissors::OnClientMessage(HCLIENT client, MessageReader message) {
    // The id is read off here, so OnCommanderAnswer gets a reader that already stands behind it.
    if (message.ReadBits(16) == MSG_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER) OnCommanderAnswer(client, message);
}

// Only 0 to 2 from the commander himself gets through. An answer that isn't final is merely stored
// and can be replaced; a final one ends his stage at once, without waiting for the time.
void CMissionCard_RockPaperScissors::OnCommanderAnswer(HCLIENT client, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER>(message);
    if (m_bOver || GetKingsRole(g_pCharacterMgr->GetCharacterByClient(client)) != kKingsCommander || !request ||
        request->m_nAnswer < 0 || request->m_nAnswer >= kAnswers)
        return;
    m_nAnswer = request->m_nAnswer;
    if (request->m_bFinal && m_nStage == kChoiceCommander) SetStage(kChoiceFollower);
}

void CMissionCard_RockPaperScissors::SendCommanderAnswer() const {
    const HCLIENT client = GetClientOf(FindKingsCommander());
    // A commander without a client needs no notice, and a null client would send it to everybody.
    if (!client) return;
    MessageWriter notice = Pack(MSG_SC_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER);
    notice.WriteBits(static_cast<std::uint32_t>(m_nAnswer), 32);
    SendToClient(notice, client);
}

void CMissionCard_RockPaperScissors::SendAnswerNotice(const CCharacter& character, int answer, Result result) const {
    if (const HCLIENT client = GetClientOf(&character))
        SendToClient(Pack(MSG_SC_KINGS_ROCK_PAPER_SCISSORS_CHANGE_ANSWER,
                          GAMEPROTO_SC_KINGS_ROCK_PAPER_SCISSORS_CHANGE_ANSWER{
                              .m_nCommanderAnswer = m_nAnswer, .m_nAnswer = answer, .m_nResult = result}),
                     client);
}

}  // namespace
