// Who is the best of a match in which players gather things, and its report.

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/arcade/gathering/rule.h"
#include "player/player_obj.h"
#include "protocol/game_end.h"
#include "protocol/round.h"
#include "protocol/sender_notices.h"
#include "protocol/user_stat.h"
#include "rules/game_end_record.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <tuple>

namespace {

constexpr std::uint8_t kTeams = 2;  // as the report says in every mode

/// Of what a character has done, these modes report only a part.
void FillCounters(GameEndImage& report, int slot, const CCharacter& character) {
    using Image = GameEndImage;
    // The counters are written into a scratch report, and CopySlot takes over just the fields
    // named here, so the others in the real report keep what they had.
    const auto all = NewGameEndReport();
    FillReportCounters(*all, slot, character);
    CopySlot(report, *all, slot, &Image::m_nKills, &Image::m_nDeaths, &Image::m_nHeadDeaths, &Image::m_nHeadKills,
             &Image::m_nRoundsWon, &Image::m_nRoundsSurvived, &Image::m_nGroupKills, &Image::m_nGroupHeadKills,
             &Image::m_nDamageGiven, &Image::m_nTeamKills, &Image::m_nScore35, &Image::m_nStreakKills,
             &Image::m_nShotsHit, &Image::m_nLongStreaks, &Image::m_nResult6, &Image::m_nAccuracy,
             &Image::m_nClientItem, &Image::m_nItem, &Image::m_nItemSerial, &Image::m_nItemExtra, &Image::m_nScore43,
             &Image::m_WeaponUse);
}

}  // namespace

/// Who has the most; among equals other merits count, and then the first slot.
void GatheringRule::UpdateHonours() {
    using Merits = std::tuple<int, int, int>;
    // Starting at 0 means that a score must be positive to lead. The leader is judged by score
    // alone, and the strict comparison leaves a tie with the lower slot: 300 in slots 2 and 5
    // gives slot 2. Without a positive score m_nLeader stays what it was.
    int best = 0;
    Merits bestCollector, bestThief;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const std::optional<Gathered> gathered = GetPresentUser(slot) ? GetGathered(slot) : std::nullopt;
        if (!gathered) continue;
        const auto [score, pickedUp, stolen] = *gathered;
        m_anScore[slot] = score;
        if (score > best) {
            best = score;
            m_nLeader = slot;
        }
        // Tuples compare from the left, so things picked up count first, then the score, then
        // thefts: {5, 300, 0} beats {5, 200, 4}. The test for more than 0 is needed because {0,
        // 100, 0} would beat the empty tuple that the search starts with.
        if (const Merits merits{pickedUp, score, stolen}; pickedUp > 0 && merits > bestCollector) {
            bestCollector = merits;
            m_nBestCollector = slot;
        }
        // Thefts come first here, and whoever stole nothing can't be named, however high his
        // score.
        if (const Merits merits{stolen, score, pickedUp}; stolen > 0 && merits > bestThief) {
            bestThief = merits;
            m_nBestThief = slot;
        }
    }
}

/// Whoever gets his slot has earned nothing of it, also after the end.
void GatheringRule::ForgetLeaver(std::uint8_t player) {
    // OnClientExitWorld reads this score, so for a leaver it has to run before the score is
    // cleared.
    m_anScore[player] = 0;
    for (std::uint8_t* const honoured : {&m_nLeader, &m_nBestCollector, &m_nBestThief})
        if (*honoured == player) *honoured = kNoPlayer;
}

void GatheringRule::SendHonours(std::initializer_list<std::uint8_t> best) const {
    g_pRoundMgr->StartRoundTimer(0);
    SendMessage51Simple(kHelpFirstTeamWon, 0, 0);
    SendToClient(Pack(MSG_SC_ROUNDEND, GAMEPROTO_SC_ROUNDEND{.m_nWinner = m_nLeader}), {});
    MessageWriter message = Pack(MSG_SC_SHEEP_BESTUSER_INFO);
    // One byte for each slot in the caller's order, with no count before them, so the receiver has
    // to know how many come.
    for (const std::uint8_t slot : best) message.WriteBits(slot, 8);
    SendToClient(message, {});
    for (int slot = 0; slot < kMaxPlayers; ++slot)  // also to those who only watch
        if (auto* const player = dynamic_cast<CPlayerObj*>(GetCharacterInSlot(slot)); player && player->m_hClient)
            player->SendScoreBoardOnce();
}

int GatheringRule::GetFinalEP(int slot) const {
    // Over, Wait and Report are 2 to 4, so Idle and Play give 0. SendReport runs while the state
    // is Report, so the points still count there.
    if (m_eState < kGatheringOver || !CanEarn(slot)) return 0;
    // Joining at the very moment of the decision still counts: with a decision at 300, a join at
    // 300 earns and one at 300.5 does not.
    const UserInfo& user = *GetUserInfoSlot(slot);
    // The clock goes by half seconds.
    return user.fJoinTime <= m_fDecisionTime ? GetEP(slot) : 0;
}

void GatheringRule::FillGathered(GAMEPROTO_SS_GAMEEND& report) const {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const UserInfo* const user = GetPresentUser(slot);
        // Computer players and slots without a present user are passed over, and FillGathered
        // leaves their fields in the report as they are.
        const std::optional<Gathered> gathered = user && !user->bComputer ? GetGathered(slot) : std::nullopt;
        if (!gathered) continue;
        report.m_nEP[slot] = report.m_nBasicEP[slot] = static_cast<std::int16_t>(GetFinalEP(slot));
        report.m_nPickupScore[slot] = static_cast<std::uint32_t>(m_anScore[slot]);
        report.m_nPickedUp[slot] = static_cast<std::uint16_t>(gathered->m_nPickedUp);
        report.m_nStolen[slot] = static_cast<std::uint16_t>(gathered->m_nStolen);
    }
    report.m_nDecidingKiller = m_nBestThief;  // the honours have these places
    report.m_nFirstKiller = m_nBestCollector;
}

void GatheringRule::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    FillGathered(report);
    FillResults(report);
}

void GatheringRule::SendReport() const {
    const auto report = NewGameEndReport();
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CCharacter* const character = FindReportedCharacter(slot);
        const UserInfo& user = *GetUserInfoSlot(slot);
        // A slot without a character gets only this from the loop. One with a character whose user
        // record is not in use gets nothing from it.
        if (!character) FillReportSlot(*report, slot);
        if (!character || !user.bInUse) continue;
        FillReportUser(*report, slot, user);
        LogReportedWeaponKills(*report, slot, &user);
        FillCounters(*report, slot, *character);
        report->m_nTeam[slot] = user.nTeam;
        if (!user.bComputer)
            report->m_nGP[slot] = static_cast<std::int16_t>(g_pRoundMgr->m_GPAwardTable.Get(user.nUserNumber));
    }
    ClearReportedShots(*report);
    report->m_nTeamCount = kTeams;
    report->m_nCharacterCount = static_cast<std::uint8_t>(g_pCharacterMgr->GetCharacterCount());
    report->m_nWinner = kNoTeam;
    FillGathered(*report);
    FillResults(*report);
    SendGameEndToClients(*report);
    SendGameEndToServerApp(*report);
}

void GatheringRule::OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) {
    const int slot = character ? character->tCharacterIndex : kNoPlayer;
    // GetGathered has to give nothing for kNoPlayer, because the slot is used as an index into
    // m_anScore below.
    const std::optional<Gathered> gathered = GetGathered(slot);
    if (!gathered) return;
    report.m_nPickupScore = static_cast<std::uint32_t>(m_anScore[static_cast<std::size_t>(slot)]);
    report.m_nPickedUp = static_cast<std::uint16_t>(gathered->m_nPickedUp);
    report.m_nStolen = static_cast<std::uint16_t>(gathered->m_nStolen);
}
