/*
 * Runs a gathering match as a chain of states that Update advances once a frame: play until it is
 * over, one frame of over, a wait, the report, then idle. The derived rule supplies the flock, the
 * scores and the announcements through virtual methods. Before that the level's points arrive as
 * object messages, and OnWorldStarting drops them together with the start points. Update does
 * nothing until StartMatch has set m_bStarted.
 */
#include "modes/arcade/gathering/rule.h"

#include "modes/arcade/gathering/start_points.h"
#include "protocol/object_messages.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "world/sheep_respawn_point.h"

namespace {

constexpr std::uint32_t kScoreInterval = 1000;  // milliseconds
constexpr float kReportWait = 10;               // seconds

}  // namespace

// Constructor and destructor are defined here because the header only declares
// GameStartPoint_Sheep, and a unique_ptr needs the complete type to delete it.
GatheringRule::GatheringRule() = default;
GatheringRule::~GatheringRule() = default;

// ---- Worlds

GameStartPoint* GatheringRule::GetGameStartPoint(GameStartPoint* usual) {
    return m_pStartPoints ? m_pStartPoints.get() : usual;
}

void GatheringRule::OnWorldStarting() {
    GetFlock().m_Points.Clear();
    m_pStartPoints.reset();
}

void GatheringRule::OnPostStartWorld() { m_pStartPoints = std::make_unique<GameStartPoint_Sheep>(); }

void GatheringRule::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    if (message.ReadBits(32) != kObjectMessageRespawnPointAdded) return;
    if (const auto* const point = FindObject<SheepRespawnPoint>(sender))
        GetFlock().m_Points.AddPoint(sender, GetPointKind(point->GetType()));
}

// ---- Matches

void GatheringRule::OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) {
    ReadRoom();
    roundMgr.m_TeamTable.SetTeamCount(kMaxPlayers);
    // Each slot is a team of its own, which is why the team count above is kMaxPlayers.
    for (std::size_t slot = 0; slot < users.size(); ++slot) users[slot].nTeam = static_cast<std::uint8_t>(slot);
}

void GatheringRule::ReleaseMatchObjects() {
    GetFlock().RemoveAll();
    m_bStarted = false;
}

void GatheringRule::StartMatch() {
    if (m_bStarted) {  // somebody has played alone until now
        GetFlock().RemoveAllAnnounced();
        BeginMatch();
        ReadRoom();
    }
    GetFlock().m_Points.BeginMatch();
    g_pRoundMgr->StartRoundTimer(static_cast<float>(m_nRoundTime));
    m_nScoreTime = g_pServer->Milliseconds();
    SetGameEndState(kGatheringPlay);
    m_bStarted = true;
}

void GatheringRule::Update(float seconds) {
    if (!m_bStarted || !g_pRoundMgr) return;
    switch (m_eState) {
        case kGatheringPlay:
            // The unsigned difference stays right when the millisecond counter wraps: from
            // 4294966796 to 200 it is 700, so no second has passed yet.
            if (const std::uint32_t now = g_pServer->Milliseconds(); now - m_nScoreTime >= kScoreInterval) {
                UpdateSecond();
                m_nScoreTime = now;
            }
            UpdatePlay();
            if (IsLeftAlone()) SetGameEndState(kGatheringOver);  // announced again if the time is up as well
            break;
        case kGatheringOver:
            SetGameEndState(kGatheringWait);
            m_fReportCountdown = kReportWait;
            break;
        case kGatheringWait:
            m_fReportCountdown -= seconds;
            // The countdown has to fall below 0: with frames of 0.5 seconds, 20 of them bring it
            // to exactly 0 and the 21st sends the report.
            if (m_fReportCountdown < 0) SetGameEndState(kGatheringReport);
            break;
        case kGatheringReport: SetGameEndState(kGatheringIdle); break;
    }
}

void GatheringRule::SetGameEndState(int state) {
    // Stored before anything else, because SendReport reaches GetFinalEP, which reads the state.
    m_eState = state;
    if (state == kGatheringOver) {
        m_fDecisionTime = g_pRoundMgr->GetMatchTime();
        AnnounceGameOver();
    }
    if (state == kGatheringReport) SendReport();
}

bool GatheringRule::IsLeftAlone() const {
    // The others may be on their way to another server, or into this match.
    return CountPlayers(PlaysInMatch) == 1 && !g_pRoundMgr->m_bHostExitReqSent && !g_pRoundMgr->m_bNoForceEnd;
}

// Compares only the beginning, without looking for the word's end: "goal" is taken off "goals" too
// and leaves "s". On false the text is unchanged.
bool TakeWord(std::string_view& text, std::string_view word) {
    if (!text.starts_with(word)) return false;
    text.remove_prefix(word.size());
    return true;
}
