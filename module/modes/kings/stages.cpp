// The course of a Kings match, stage by stage.

#include "character/character.h"
#include "character/find_character.h"
#include "modes/kings/air_strike.h"
#include "modes/kings/player.h"
#include "modes/kings/points.h"
#include "modes/kings/rule.h"
#include "protocol/kings.h"
#include "protocol/kings_choice.h"
#include "protocol/round.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kMissionWithoutCard = 20;  // seconds

/// Seconds, by stage. That of a mission is up to its card.
constexpr float kStageTimes[] = {0, 5, 10, 15, 9, 10, 2, 1, 7, 0, 3, 8, 20, 3, 5, 10, 20, 10, 20, 5, 5, 3, 1};
// Times are looked up by stage number, so the table needs an entry for each stage up to
// kKingsTransition, the last. With 23 entries that is stage 22, which lasts 1 second. A stage
// added before it without a time stops the build here.
static_assert(std::size(kStageTimes) == kKingsTransition + 1);

// A time left of exactly -1 isn't taken for one that has run out; 0 and other negative values are.
bool IsTimeUp(const CRoundMgr& roundMgr) { return roundMgr.m_fRoundTimeLeft != -1 && roundMgr.m_fRoundTimeLeft <= 0; }

int CountLiving(KingsRole role) {
    return static_cast<int>(std::ranges::count_if(GetKingsCharacters(role), &CCharacter::IsAlive));
}

// True for exactly one. If the last ones die together the count is 0 and the fight goes on until
// its time is up, unlike AreContendersDecided, which is content with none.
bool IsLastOneStanding() {
    return std::ranges::count_if(GetKingsUserCharacters(), [](const CCharacter* character) {
               return character->IsAlive() && GetKingsRole(character) != kKingsWaiting;
           }) == 1;
}

bool AreContendersDecided() {
    return std::ranges::count_if(GetKingsUserCharacters(), [](const CCharacter* character) {
               return character->IsAlive() && GetKingsRole(character) == kKingsContender;
           }) <= 1;
}

void CountPoints() {
    // Committing has to come first, as clearing drops what is pending.
    CKingsPointMgr::GetInstance().CommitPendingPoints();
    CKingsPointMgr::GetInstance().ClearPendingPoints();
}

/// Each player hears whether he commands. Observers go on to the next stage, too.
void SendDeathMatchEnd() {
    for (const CCharacter* const character : GetKingsCharacters())
        if (const HCLIENT client = GetClientOf(character))
            SendToClient(
                Pack(MSG_SC_KINGS_DEATH_MATCH_END,
                     GAMEPROTO_SC_KINGS_DEATH_MATCH_END{.m_bCommander = GetKingsRole(character) == kKingsCommander}),
                client);
}

}  // namespace

// ---- How a stage begins

void GameRule_KingsMode::SetStage(int stage) {
    // The number is set first because EnterStage and StartStageClock read it. EnterStage may
    // change roles and revive players, so the permission, the message and the statistics follow
    // it.
    m_nStage = stage;
    EnterStage();
    UpdateLoadoutPermission();
    SendStageChange({});
    RecordStageStatistics();
}

// The wanted stage waits in m_nPendingStage while kKingsTransition runs for its second;
// UpdateStage then takes it out and enters it.
void GameRule_KingsMode::SetStageAfterTransition(int stage) {
    m_nPendingStage = stage;
    SetStage(kKingsTransition);
}

void GameRule_KingsMode::StartStageClock() {
    float seconds = kStageTimes[m_nStage];
    // The mission's own entry in the table isn't used. Its card must be current before
    // SetStage(kKingsMission), or another card's time or the 20 seconds would apply.
    if (m_nStage == kKingsMission) seconds = GetCurrentCard() ? GetCurrentCard()->m_fMissionTime : kMissionWithoutCard;
    if (g_pRoundMgr) g_pRoundMgr->RestartRoundTimer(seconds);
}

void GameRule_KingsMode::EnterStage() {
    switch (m_nStage) {
        case kKingsOpening:
        case kKingsCommanderPreparation:
        case kKingsCandidatePreparation:
            MarkKingCandidates();
            SendKingsMatchSyncData({});
            if (m_nStage != kKingsOpening) RespawnAllForStage(false);
            FaceCenterPoint();
            StartStageClock();
            m_bCommanderLost = false;
            return SetMountedWeapons(false);
        case kKingsCommanderFight:
            MoveDoors(true, 1);
            SendKingsMatchSyncData({});
            return StartStageClock();
        case kKingsChoice: return EnterChoice();
        case kKingsPreparation: return EnterPreparation();
        case kKingsResult:
            // Counted on entry, so the comparisons with kMissionsOfSet at the end of this stage or
            // of a penalty already include this mission.
            ++m_nMissionsDone;
            StartStageClock();
            if (CKingsMode_AirStrikeManager* const strikes = FindAirStrikes()) strikes->ClearStrikes();
            return SetMountedWeapons(false);
        case kKingsSetEnd:
        case kKingsCommanderLost:
            MoveDoors(false, 2);
            StartStageClock();
            return SetMountedWeapons(false);
        case kKingsPenalty:
            StartStageClock();
            ArmPenaltyStage();
            return SetMountedWeapons(true);
        case kKingsPenaltyResult:
        case kKingsTransition: StartStageClock(); return SetMountedWeapons(false);
        case kKingsBlockerAnnouncement: SendKingsMatchSyncData({}); return StartStageClock();
        case kKingsCoronation:
            StartStageClock();
            RespawnAllForStage(true);
            return PlaceKingAndSubjects();
        default: return StartStageClock();
    }
}

void GameRule_KingsMode::EnterChoice() {
    MoveDoors(false, 1);
    MakeFollowers();
    SendKingsMatchSyncData({});
    // -1 stands for no choice yet, and EndChoice draws an offer if it still finds it. Without the
    // reset, the choice of the round before would pass for one made now.
    m_nChosenOffer = -1;
    m_Cards.PrepareOffer();
    m_Cards.SetCommander(FindKingsCommander());
    RespawnAllForStage(true);
    PlaceCommanderAndFollowers(m_Settings.m_nCommanderPoint, m_Settings.m_FollowerPoints, StoreView::No);
    SetMountedWeapons(false);
    StartStageClock();
}

void GameRule_KingsMode::EnterPreparation() {
    StartStageClock();
    // The choice is settled by now, since EndChoice replaces -1 with a drawn offer. The card
    // becomes active only when this stage ends, so until then it is reached through the offer.
    const int card = m_Cards.GetOfferedCardId(m_nChosenOffer);
    m_Cards.ApplyOfferWeapons(m_nChosenOffer);
    m_Cards.PlaceOfferPlayers(m_nChosenOffer);
    SetMountedWeapons(true, card);
}

// ---- How a stage ends

void GameRule_KingsMode::UpdateRespawn(std::span<RespawnInfo>, CRoundMgr& roundMgr, float) {
    if (!roundMgr.m_bRoundStarted) return;
    UpdateStage(roundMgr);

    RoundResult result;
    // The coronation's end is the end of the match, with the king as winner. If m_bEnds is set in
    // another stage, the round ends with the result as it was created.
    if (m_nStage == kKingsCoronation && IsTimeUp(roundMgr)) {
        for (const CCharacter* const king : GetKingsCharacters(kKingsKing))
            result.m_nRoundWinner = king->tCharacterIndex;
        m_bEnds = true;
    }
    if (!m_bEnds) return;
    roundMgr.EndRound(result);
}

void GameRule_KingsMode::UpdateStage(const CRoundMgr& roundMgr) {
    const bool isTimeUp = IsTimeUp(roundMgr);
    // This switch holds the stages that something besides the clock can end, and they return from
    // it. The others break out and reach the second switch only with their time up.
    switch (m_nStage) {
        case kKingsCommanderFight:
            if (isTimeUp || IsLastOneStanding()) EndCommanderFight();
            return;
        case kKingsChoice:
            // The exchange makes a loss count once. It cuts the choice short and voids the
            // missions done so far; EndResult looks at the same flag when a mission is over.
            if (std::exchange(m_bCommanderLost, false)) {
                m_nMissionsDone = 0;
                SetStage(kKingsCommanderLost);
            } else if (isTimeUp) {
                EndChoice();
            }
            return;
        case kKingsMission:
            if (isTimeUp || (GetCurrentCard() && GetCurrentCard()->IsMissionOver())) EndMission();
            return;
        case kKingsPenalty:
            if (!isTimeUp && CountLiving(kKingsFailed) > 0) return;
            CountPoints();
            SetStage(kKingsPenaltyResult);
            return SendKingsMatchSyncData({});
        case kKingsCandidatePreparation:
        case kKingsBlockerFight:
            // With one contender alive or none, even the preparation goes straight to the
            // blockers. With three alive, its end leads to kKingsBlockerFight, which lasts until
            // at most one is left or its time is up.
            if (AreContendersDecided() || (isTimeUp && m_nStage == kKingsBlockerFight)) {
                MarkBlockers();
                SetStage(kKingsBlockerAnnouncement);
            } else if (isTimeUp) {
                SetStage(kKingsBlockerFight);
            }
            return;
        case kKingsKingFight:
            if (isTimeUp || IsLastOneStanding()) EndKingFight();
            return;
        default: break;
    }
    if (!isTimeUp) return;

    switch (m_nStage) {
        case kKingsOpening:
        case kKingsCommanderPreparation:
        case kKingsRandomReveal:
        case kKingsChoiceConfirmation:
        // These five lead to the stage with the next number, so the order of the numbers is part
        // of the course: a stage inserted after one of them becomes its successor.
        case kKingsBlockerAnnouncement: return SetStage(m_nStage + 1);
        case kKingsCommanderAnnouncement: SendKingsMatchSyncData({}); return SetStageAfterTransition(kKingsChoice);
        case kKingsPreparation:
            // The clock started by SetStage takes its time from the current card, so the card is
            // activated first. The mission itself starts only once its stage has begun.
            m_Cards.ActivateOffered(m_nChosenOffer);
            SetStage(kKingsMission);
            if (CMissionCard* const card = GetCurrentCard()) card->StartMission();
            return;
        case kKingsResult: return EndResult();
        case kKingsSetEnd: BeginNextFight(); return SendKingsMatchSyncData({});
        case kKingsCommanderLost: return BeginNextFight();
        case kKingsPenaltyResult:
            SendKingsMatchSyncData({});
            if (m_nMissionsDone < kMissionsOfSet) return SetStage(kKingsChoice);
            m_nMissionsDone = 0;
            return SetStage(kKingsSetEnd);
        case kKingsNewCommander: return SetStage(kKingsChoice);
        case kKingsKingAnnouncement: return SetStageAfterTransition(kKingsCoronation);
        case kKingsTransition:
            if (IsOneOf(m_nPendingStage, kKingsCommanderPreparation, kKingsCandidatePreparation,
                        kKingsBlockerAnnouncement))
                ResetGate();
            if (const int stage = std::exchange(m_nPendingStage, kKingsNoStage); stage != kKingsNoStage)
                SetStage(stage);
            return;
        default: return;
    }
}

void GameRule_KingsMode::EndCommanderFight() {
    SelectCommander();
    SendKingsMatchSyncData({});
    SetStage(kKingsCommanderAnnouncement);
    SendDeathMatchEnd();
    CountPoints();
}

bool GameRule_KingsMode::RevealRandomCard() {
    // With -1 nothing was replaced, and EndChoice goes on in the usual way. Otherwise the stage
    // has already changed when this returns true, so the caller has to stop.
    const int card = m_Cards.ReplaceRandomCard(m_nChosenOffer);
    if (card == -1) return false;
    SendToClient(Pack(MSG_SC_KINGS_RANDOM_MISSION_CHOICE,
                      GAMEPROTO_SC_KINGS_RANDOM_MISSION_CHOICE{.m_nCard = card, .m_nOffer = m_nChosenOffer}),
                 {});
    CKingsPointMgr::GetInstance().m_bRandomMission = true;
    SetStage(kKingsRandomReveal);
    return true;
}

/// Whoever hasn't chosen gets a mission all the same, and so the stage ends with its time in any case.
void GameRule_KingsMode::EndChoice() {
    const bool isAutomatic = m_nChosenOffer == -1;
    if (isAutomatic) m_nChosenOffer = m_Cards.PickRandomOfferIndex();
    if (RevealRandomCard()) return;
    SendToClient(
        Pack(MSG_SC_KINGS_ACK_MISSION_CHOICE_CHANGE,
             GAMEPROTO_SC_KINGS_ACK_MISSION_CHOICE_CHANGE{.m_nOffer = m_nChosenOffer, .m_bFinal = isAutomatic}),
        {});
    CKingsPointMgr::GetInstance().m_bRandomMission = false;
    SetStage(isAutomatic ? kKingsRandomReveal : kKingsChoiceConfirmation);
}

void GameRule_KingsMode::EndMission() {
    // The results are judged before points are awarded for them, and both happen before the card
    // ends. It stays current through kKingsResult, where RecordMission and EndResult still ask for
    // it.
    if (CMissionCard* const card = GetCurrentCard()) {
        card->JudgeResults();
        card->AwardPoints();
        card->EndMission();
    }
    CountPoints();
    SendKingsMatchSyncData({});
    SetStage(kKingsResult);
}

void GameRule_KingsMode::EndResult() {
    // Found out before card 0 is activated, because it asks the current card. A hunt needs both a
    // card with a penalty and somebody alive who failed.
    const bool isHunt = GetCurrentCard() && GetCurrentCard()->m_bPenalty && CountLiving(kKingsFailed) > 0;
    m_Cards.ActivateCard(0);
    if (isHunt) {
        SetStage(kKingsPenalty);
    } else if (m_nMissionsDone < kMissionsOfSet && !m_bCommanderLost) {
        SetStage(kKingsChoice);
    } else {
        m_bCommanderLost = false;
        m_nMissionsDone = 0;
        SetStage(kKingsSetEnd);
    }
    SendKingsMatchSyncData({});
}

void GameRule_KingsMode::BeginNextFight() {
    // Candidates are marked first, since their presence decides which preparation follows the
    // transition.
    MarkKingCandidates();
    SetStageAfterTransition(HasKingCandidate() ? kKingsCandidatePreparation : kKingsCommanderPreparation);
}

void GameRule_KingsMode::EndKingFight() {
    SelectKing();
    CountPoints();
    SendKingsMatchSyncData({});
    if (!GetKingsCharacters(kKingsKing).empty()) return SetStage(kKingsKingAnnouncement);
    if (!FindKingsCommander()) return SetStageAfterTransition(kKingsCandidatePreparation);  // nobody lives: once more
    SendDeathMatchEnd();
    SetStage(kKingsNewCommander);
}
