// The course of a match, from the start of the world to the release of its objects.
#include "modes/wave/wave_rule.h"

#include "ai/manager/object_manager.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/creeps/creep_mgr.h"
#include "modes/wave/creeps/creep_volume.h"
#include "modes/wave/damage_observers.h"
#include "modes/wave/mutator.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/squads/squad_pair.h"
#include "modes/wave/strikes/air_support.h"
#include "modes/wave/structures/base_camp.h"
#include "modes/wave/surrender_poll.h"
#include "modes/wave/team_scores.h"
#include "modes/wave/team_stats.h"
#include "player/player_obj.h"
#include "protocol/object_messages.h"
#include "protocol/score_board.h"
#include "protocol/sender_notices.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "rules/rule_object.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// Runs a Wave match from the start of the world to the release of its objects. OnWorldStarting
// empties the shared managers, and StartMatch fills them again and sets m_byMatchState, without
// which Update does nothing. Objects of the level report through OnRoundMgrMessage, from where
// points go to AddTeamPoints, and CheckGameOver compares the totals with the target. Once a team
// has won, Update announces it, lets m_fEndDelay pass, and calls EndGame before
// ReleaseMatchObjects. The flag here is set when a match starts on a level with structures, and
// holds until the next world starts.
bool g_bLevelUsedUp = false;  ///< a match has been played for its structures

int ChooseDifficulty() {
    // A room that starts with any player counts as difficulty 0, whatever it has set.
    // GetRespawnTime later hands the chosen value to the script.
    const RoomInfo& room = *GetRoomInfo();
    return room.bStartWithAnyPlayer ? 0 : room.nDifficulty;
}

/// Counters and offers of the last match.
void ResetTeams() {
    WaveTeamStats::GetInstance().Reset();
    WaveSurrenderPoll::GetInstance().Reset();
    WaveAirSupport::GetInstance().Reset();
}

/// Without one, the other team can't win.
void ReportMissingCamps() {
    // Other game types are not checked. A missing camp is logged once for each team, and the match
    // goes on regardless.
    if (GetGameType() != kGameTypeWave) return;
    for (const int team : {0, 1}) {
        const auto isCamp = [team](HOBJECT object) {
            const auto* const camp = FindObject<Wave_BaseCamp>(object);
            return camp && camp->IsTeam(team);
        };
        if (std::ranges::none_of(WaveObjectSets::GetInstance().GetStructures(), isCamp))
            PrintLog(PrintLevel::Error, "The level has no camp of team %d", team);
    }
}

// Any winner but 0 is told as a win of the second team.
void AnnounceWinner(int winner) {
    MessageWriter message = Pack(MSG_SC_ROUNDEND);
    message.WriteBits(static_cast<std::uint32_t>(winner), 32);
    SendToClient(message, {});
    SendMessage51Simple(winner == 0 ? kHelpFirstTeamWon : kHelpSecondTeamWon, 0, 0);
}

// A soldier can hold the object as target and as sub-target, so both are compared and dropped.
void ForgetTarget(HOBJECT object) {
    ForEachWaveSoldier([=](AIServerObject_Wave& soldier) {
        soldier.ClearTargetIfHandle(object);
        soldier.ClearSubTargetIfHandle(object);
    });
}

}  // namespace

WaveGameInfo::WaveGameInfo() { m_pMutator = &WaveMutator::GetInstance(); }

WaveGameInfo& WaveGameInfo::GetInstance() {
    // Built on the first call and kept until the program ends, so what a match leaves in it has to
    // be reset by hand.
    static WaveGameInfo rule;
    return rule;
}

template <>
GameRule& RuleObject<WaveGameInfo>() {
    return WaveGameInfo::GetInstance();
}

// Null outside the Wave game types, so callers have to check, as GetWaveTeamScores does.
WaveGameInfo* GetWaveRule() { return IsWaveGameType() ? dynamic_cast<WaveGameInfo*>(GetGameRule()) : nullptr; }

bool IsWaveLevelUsedUp() { return g_bLevelUsedUp; }

WaveTeamScores GetWaveTeamScores() {
    const WaveGameInfo* const rule = GetWaveRule();
    if (!rule) return {};
    // Scores and target are narrowed to 16 bits. Without a Wave rule the caller gets an empty
    // result instead.
    return {.m_nTeams = {static_cast<std::uint16_t>(rule->m_nTeamScore[0]),
                         static_cast<std::uint16_t>(rule->m_nTeamScore[1])},
            .m_nValue = static_cast<std::uint16_t>(rule->m_nTargetPoints)};
}

// --- World

void WaveGameInfo::OnWorldStarting() {
    g_bLevelUsedUp = false;
    WaveMutator::GetInstance().Reset();
    // These managers are shared and outlive a world, so what they hold of the last one goes before
    // the new one starts.
    WaveObjectSets::GetInstance().ClearAll();
    WaveCreepMgr::GetInstance().Reset();
    WaveSquadPair::GetInstance().Release();
    DamageObserverRegistry::GetInstance().Clear();
    ClearReplicationRegistry();
    WaveTeamStats::GetInstance().ForgetMembers();
    ReleaseTechCards();
}

void WaveGameInfo::OnPostStartWorld() {
    m_nRespawnRoomValue = ChooseDifficulty();
    WaveSquadPair::GetInstance().Create();
    ResetTeams();
}

void WaveGameInfo::OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) {
    // The same choice as in OnPostStartWorld, made again now that the room's settings are in.
    m_nRespawnRoomValue = ChooseDifficulty();
    ReportMissingCamps();
    ResetTeams();
}

void WaveGameInfo::ReleaseMatchObjects() {
    ClearReplicationRegistry();
    // Assigns a fresh WaveMatch to that base alone. Its fields return to their defaults, while
    // those that WaveGameInfo itself adds stay as they are.
    static_cast<WaveMatch&>(*this) = WaveMatch();
    WaveTeamStats::GetInstance().ForgetMembers();
    DamageObserverRegistry::GetInstance().Clear();
    WaveCreepMgr::GetInstance().ReleaseCreeps();
    WaveAirSupport::GetInstance().ClearBombers();
    WaveSquadPair::GetInstance().RemoveSoldiers();
    ReleaseTechCards();
    WaveSurrenderPoll::GetInstance().Reset();
    CBuffManager::GetInstance().Clear();
}

// --- Match

/// What happened while one team was alone is no part of the match.
void WaveGameInfo::ForgetWait() {
    if (m_bHasCounted) return;
    // Stays false as long as rounds don't count, so each new start wipes the slate again. The
    // first counted round wipes it a last time, and later rounds keep their figures.
    m_bHasCounted = g_pRoundMgr->m_bCountedRound;
    m_nFirstDeathMs = 0;
    // Levels stored during the wait go as well, so nobody comes back into the match with one of
    // them.
    m_RejoinLevels.clear();
    m_byRejoinCount = {};
    WaveTeamStats::GetInstance().Reset();
    WaveTeamStats::GetInstance().SendBomberCounts({});
    // Reset comes first, then the members are entered again from their replication records.
    for (const auto& player : GetPlayerReplicationInfos()) WaveTeamStats::GetInstance().AddMember(*player);
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character) continue;
        character->m_WaveStats = {};
        // The counter belongs to CPlayerObj, so characters of another class are left out by the
        // cast.
        if (auto* const player = dynamic_cast<CPlayerObj*>(character)) player->m_nTechCardUses = 0;
    }
}

void WaveGameInfo::StartMatch() {
    if (m_bGameOver) return;  // a new round changes nothing any more: the report is on its way
    ForgetWait();
    // From here IsWaveLevelUsedUp answers true, until OnWorldStarting clears the flag.
    if (!WaveObjectSets::GetInstance().GetStructures().empty()) g_bLevelUsedUp = true;
    m_nRespawnRoomValue = ChooseDifficulty();
    m_fEndTimer = 0;
    m_nTeamPoints = m_nTeamScore = {};
    if (HasTrait(GetGameType(), kScoresTeamKills))  // the table knows those of another server, too
        for (const std::uint8_t team : {0, 1}) m_nTeamScore[team] = g_pRoundMgr->m_TeamTable.GetRoundWins(team);
    m_nWinnerTeam = kNoWinner;
    SendTeamScores({});

    WaveTeamStats& teams = WaveTeamStats::GetInstance();
    // Members are forgotten before the registry is rebuilt and added after it, so the team figures
    // rest on the new records.
    teams.ForgetMembers();
    RebuildReplicationRegistry(GetCurrentMapKind());
    for (const auto& player : GetPlayerReplicationInfos()) teams.AddMember(*player);

    CreateTechCardsForMatch();
    WaveCreepMgr::GetInstance().StartCreeps();
    WaveSquadPair::GetInstance().BeginMatch();
    WaveAirSupport::GetInstance().StartMatch();
    WaveSurrenderPoll::GetInstance().Reset();
    // Opens Update and UpdateEx, after the cards, creeps, squads and air support have been set up.
    m_byMatchState = true;
    m_bCeremonySent = false;
    CBuffManager::GetInstance().ResetIds();
    StartTimeBonus();
}

// An empty client sends the board to everybody, as StartMatch does. LogInClient names the newcomer
// alone. Each score is cut to 16 bits.
void WaveGameInfo::SendTeamScores(HCLIENT client) const {
    GAMEPROTO_SC_ALLSCORES board;
    for (const std::int32_t kills : m_nTeamScore) board.m_nTeamScores.push_back(static_cast<std::uint16_t>(kills));
    SendToClient(Pack(MSG_SC_ALLSCORES, board), client);
}

void WaveGameInfo::Update(float seconds) {
    if (!m_byMatchState) return;
    if (CheckGameOver()) {
        const MapBute* const map = GetMapBute(GetCurrentMapIndex());
        if (!map) return;
        // The timer is still 0 in the first update after the decision, and grows just below. That
        // keeps the announcement from being repeated while the delay runs.
        if (map->MapRuleType == kMapRuleWave && m_fEndTimer <= 0) AnnounceWinner(m_nWinnerTeam);
        m_fEndTimer += seconds;
        if (m_fEndTimer >= m_fEndDelay) {
            // EndGame has to come first, while the records and team figures still exist, because
            // ReleaseMatchObjects clears them.
            EndGame();
            ReleaseMatchObjects();
        }
    } else {
        // Pays no more experience once the match is decided. The updates below run on through the
        // delay.
        UpdateTimeBonus();
    }
    UpdatePlayerReplication();
    WaveCreepMgr::GetInstance().Update(seconds);
    UpdateTechCards(seconds);
    CBuffManager::GetInstance().Update(seconds);
    WaveAirSupport::GetInstance().Update();
    WaveSurrenderPoll::GetInstance().Update(seconds);
    UpdateCharacterTimers();
}

void WaveGameInfo::UpdateCharacterTimers() {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        // Empty slots and observers have no timers to run.
        if (!character || GetUserInfoSlot(slot)->bObserver) continue;
        if (character->m_bImmortal) character->UpdateImmortal();
        character->UpdateCommanderBuff();
    }
}

void WaveGameInfo::UpdateEx(AIServerObjectManager* manager, float seconds) {
    if (manager && m_byMatchState) WaveSquadPair::GetInstance().Update(*manager);
}

void WaveGameInfo::UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    UpdateRespawnCountdowns(roundMgr, seconds);
}

// --- Points

/// A team that has won can't lose any more, not even by giving up.
void WaveGameInfo::AddTeamPoints(int team, int points) {
    if (IsDecided()) return;
    // Points for a team other than 0 and 1 are not counted, but the mutator still hears of them.
    if (IsOneOf(team, 0, 1)) m_nTeamPoints[team] += points;
    m_pMutator->OnTeamPoints(*this, team, points);
}

bool WaveGameInfo::CheckGameOver() {
    // Once set, the flag answers at once, so the winner can't change and the AI objects are killed
    // a single time.
    if (m_bGameOver) return true;
    for (const int team : {0, 1}) {
        // Reaching the target is enough: with a target of 20, 19 points play on and 20 win. Team 0
        // is looked at first.
        if (m_nTeamPoints[team] < m_nTargetPoints) continue;
        m_nWinnerTeam = team;
        WaveSquadPair::GetInstance().m_bGameOver = true;
        if (g_pAIServerObjectManager) g_pAIServerObjectManager->KillAllAIObjects(nullptr, true);
        m_bGameOver = true;  // from now on no hit counts
        return true;
    }
    return false;
}

// --- Notices of the level

void WaveGameInfo::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    // Reading moves the message on, so a case may call this once, and only at the place where the
    // volume stands.
    const auto readVolume = [&] { return FindObject<CCReepVolume>(message.ReadObject()); };
    WaveCreepMgr& creeps = WaveCreepMgr::GetInstance();
    switch (message.ReadBits(32)) {
        case kObjectMessageCreepVolume:
            if (CCReepVolume* const volume = readVolume()) creeps.RegisterVolume(volume);
            break;
        // The volume comes in the message, while the sender is the character who has crossed its
        // border.
        case kObjectMessageCreepEntered: creeps.OnVolumeEnter(readVolume(), FindCharacterById(sender)); break;
        case kObjectMessageCreepLeft: creeps.OnVolumeLeave(readVolume(), FindCharacterById(sender)); break;
        case kObjectMessageTargetGone: ForgetTarget(Unpack<TargetGoneMessage>(message).m_hTarget); break;
        case kObjectMessageStructureAdded: WaveMutator::GetInstance().AddBaseCamp(sender); break;
        case kObjectMessageStructureGone:
            // A camp is known in two places, the mutator and the set of structures, and has to
            // leave both.
            WaveMutator::GetInstance().RemoveBaseCamp(sender);
            WaveObjectSets::GetInstance().RemoveStructure(sender);
            break;
        case kObjectMessageTeamPoints: {
            // Read into a variable of its own, because C++ doesn't fix the order in which
            // arguments are evaluated. Two reads within one call could swap team and points.
            const auto team = static_cast<int>(message.ReadBits(8));
            AddTeamPoints(team, static_cast<int>(message.ReadBits(8)));
            break;
        }
        default: break;
    }
}
