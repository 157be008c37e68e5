/*
 * Collects the level's named regions and runs the escape game type with them. Each MapRegion adds
 * its box to g_pMapRegionMgr, and the manager's Update looks for characters of the escaping team
 * in the region named MapRegion0. CheckEscapeRegion notes who is inside and since when; LetEscape
 * then lets one after another out, with points for him and a round win taken from his team. Beside
 * this, UpdateRadar watches the team's score and shows all players on the radar when it hasn't
 * changed for m_nRadarDelay.
 */
#include "world/map_region.h"

#include "character/character_mgr.h"
#include "player/player_obj.h"
#include "protocol/round.h"
#include "protocol/world.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/level_object.h"

#include <strings.h>
#include <algorithm>

namespace {

constexpr PropertyDef kProperties[] = {
    Vector("Dims", {}, kPropertyBox),
};

// Milliseconds.
constexpr std::uint32_t kEscapeDelay = 100;  // in the region
constexpr std::uint32_t kEscapeInterval = 5000;
constexpr float kMinimumLife = 3;  // seconds

/// The team whose score the radar watches: it has to get away.
std::uint8_t GetRadarTeam() { return g_pRoundMgr->m_bTeamsChanged ? 1 : 0; }

bool IsEscapeRunning() { return g_pRoundMgr && g_pRoundMgr->m_bRoundStarted && !g_pRoundMgr->m_bTeamChange; }

}  // namespace

class MapRegion : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags = kBodilessFlags;
        if (!isFromLevel) return;
        m_sName = info.name;
        info.Read("Dims", m_vDims);
    }
    void OnInitialUpdate() override {
        // Without a manager the region is neither listed nor announced to the clients.
        if (!g_pMapRegionMgr) return;
        const LTVector position = GetPosition();
        // Dims are half sizes: at position 100 with 50 the box goes from 50 to 150 on that axis.
        // The box follows the world's axes; the rotation is passed on but doesn't turn it.
        g_pMapRegionMgr->AddRegion({.m_sName = m_sName,
                                    .m_vPosition = position,
                                    .m_rRotation = GetRotation(),
                                    .m_vDims = m_vDims,
                                    .m_vMinimum = position - m_vDims,
                                    .m_vMaximum = position + m_vDims});
        SetCreationMessage(Pack(MSG_SC_MAP_REGION, GAMEPROTO_SC_MAP_REGION{.m_Name = m_sName,
                                                                           .m_hObject = m_hObject,
                                                                           .m_vPosition = position,
                                                                           .m_rRotation = GetRotation(),
                                                                           .m_vDims = m_vDims}));
    }

    std::string m_sName;
    LTVector m_vDims;
};
REGISTER_CLASS(MapRegion, kProperties);

void CMapRegionMgr::Reset() {
    // Regions add themselves only in their initial update, so the list has to outlive the reset of
    // everything else.
    std::vector<MapRegionRecord> regions = std::move(m_Regions);
    *this = {};
    m_Regions = std::move(regions);
}

// Case doesn't matter. The sizes are compared first, so MapRegion0 doesn't match MapRegion01. The
// pointer leads into m_Regions and is good only until that list changes.
const MapRegionRecord* CMapRegionMgr::FindRegion(std::string_view name) const {
    const auto region = std::ranges::find_if(m_Regions, [&](const MapRegionRecord& region) {
        return region.m_sName.size() == name.size() &&
               strncasecmp(region.m_sName.data(), name.data(), name.size()) == 0;
    });
    return region != m_Regions.end() ? &*region : nullptr;
}

// The radar shows everybody when nobody has got away for long.

void CMapRegionMgr::SetShowAllPlayerRadar(bool show) {
    m_bShowAllPlayerRadar = show;
    SendToClient(Pack(MSG_SC_SHOW_ALLPLAYER_RADAR, GAMEPROTO_SC_SHOW_ALLPLAYER_RADAR{.m_bShowAll = show}), {});
}

void CMapRegionMgr::ResetRadarTimer() {
    // 0 stands for a clock that isn't running; the next UpdateRadar starts it, even if the score
    // is the same.
    m_nCounterTime = 0;
    if (m_bShowAllPlayerRadar) SetShowAllPlayerRadar(false);
}

void CMapRegionMgr::UpdateRadar() {
    if (!IsEscapeRunning()) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    const int counter = g_pRoundMgr->m_TeamTable.GetRoundWins(GetRadarTeam());
    // While the score stands still the time runs on, and the radar is switched on once. Any change
    // of the score, up or down, starts the time anew and switches it off.
    if (counter == m_nLastCounter && m_nCounterTime != 0) {
        if (now - m_nCounterTime >= m_nRadarDelay && !m_bShowAllPlayerRadar) SetShowAllPlayerRadar(true);
        return;
    }
    m_nLastCounter = counter;
    m_nCounterTime = now;
    if (m_bShowAllPlayerRadar) SetShowAllPlayerRadar(false);
}

// The escape.

void CMapRegionMgr::Update() {
    if (GetRoomInfo()->bFixedStarts || GetGameType() != kGameTypeEscape || m_Regions.empty()) return;
    UpdateRadar();
    // The check has to come first: it fills the states that LetEscape reads, and its false also
    // keeps LetEscape from running without a round manager.
    if (CheckEscapeRegion()) LetEscape();
}

/// Notes who has reached the region. False: nobody can escape here.
bool CMapRegionMgr::CheckEscapeRegion() {
    const MapRegionRecord* const exit = FindRegion("MapRegion0");
    if (!exit || !g_pRoundMgr) return false;
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character || GetTeamRecordOfCharacter(character) != m_nEscapingTeam || !character->m_bAlive ||
            character->GetLifeTime() < kMinimumLife)
            continue;
        LTVector dims;
        g_pPhysics->GetDims(character->m_hObject, dims);
        EscapeState& state = character->m_tEscape;
        const bool isInside =
            BoxesOverlap(BoxAround(character->GetPosition(), dims), {exit->m_vMinimum, exit->m_vMaximum});
        // Set only on the step into the region, so staying inside doesn't put the time off.
        // Whoever enters at 20000 may leave from 20100 on.
        if (isInside && !state.m_bInRegion) state.m_nTime = g_pServer->Milliseconds() + kEscapeDelay;
        state.m_bInRegion = isInside;
    }
    return true;
}

void CMapRegionMgr::LetEscape() {
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character || !character->m_bAlive || !character->m_tEscape.m_bInRegion) continue;
        const std::uint32_t now = g_pServer->Milliseconds();
        // The signed difference works across a wrap of the clock: at 20050 a time of 20100 gives
        // -50, so he waits.
        if (static_cast<std::int32_t>(now - character->m_tEscape.m_nTime) < 0) continue;
        // The interval is shared by all, so this ends the loop instead of passing to the next one.
        // After an escape, others who are ready wait 5 seconds.
        if (!IsEscapeRunning() || (m_nLastEscape != 0 && now - m_nLastEscape < kEscapeInterval)) return;
        if (character->m_tEscape.m_bEscaped) continue;
        if (!Escape(*character)) return;
    }
}

/// False: his team has no score left to pay with.
bool CMapRegionMgr::Escape(CCharacter& character) {
    const std::uint8_t slot = character.tCharacterIndex;
    const int steps = GetPlayerCountBucket();
    // The mark, the time and the points come before the look at the score, so they stand even when
    // this returns false.
    character.m_tEscape.m_bEscaped = true;
    m_nLastEscape = g_pServer->Milliseconds();
    character.CountKill({.m_nTargetSlot = kTargetSlotPrimary, .m_bPoints = true, .m_nPoints = steps});

    const std::uint8_t team = GetTeamRecordOfCharacter(&character);
    if (g_pRoundMgr->m_TeamTable.GetRoundWins(team) < 0) return false;
    g_pRoundMgr->m_TeamTable.RemoveRoundWin(team);

    // Read before the respawn, so that the clients get the health with which he reached the
    // region.
    const int health = character.m_nHealth;
    character.Respawn(false, 1, -1);
    SendToClient(Pack(MSG_SC_ESCAPE_SUCCESS,
                      GAMEPROTO_SC_ESCAPE_SUCCESS{
                          .m_nPlayer = slot, .m_nHealth = health, .m_nBonusSteps = static_cast<std::uint16_t>(steps)}),
                 {});
    g_pRoundMgr->UpdateTopEscapeUser();
    // One event for each step, so a bucket of 3 brings the user three; a slot not in use gets
    // none.
    if (const UserInfo& user = *GetUserInfoSlot(slot); user.bInUse)
        for (int i = 0; i < steps; ++i) g_pRoundMgr->m_EPMgr.CalcEventEP(user.nUserNumber, kEPKillEnemy);
    return true;
}

int CMapRegionMgr::GetPlayerCountBucket() const {
    int players = static_cast<int>(std::ranges::count_if(g_pCharacterMgr->GetSlots(), [](const CCharacter* character) {
        return character && !character->IsInSubZone();
    }));
    // A lone player counts as two, which makes no difference to the table: both give 0 steps.
    if (players < 2) ++players;
    constexpr std::array<int, kMaxPlayers + 1> kSteps{0, 0, 0, 1, 1, 1, 3, 3, 3, 3, 3, 4, 4, 4, 4, 5, 5};
    // The number of players is the index: 5 give 1 step, 6 give 3, 12 give 4 and 16 give 5. The
    // clamp keeps the index within the array.
    return kSteps[std::clamp(players, 0, kMaxPlayers)];
}
