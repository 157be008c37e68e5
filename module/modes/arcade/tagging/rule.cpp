/*
 * Runs the tagging mode from the laying of the GPS to the report of the match. `StartMatch` lays
 * the GPS, or looks for its place when the round came from another server. From then on `Update`
 * polls who holds it, and the first pick-up pauses the round clock and starts a countdown. When
 * that ends, or when a planted bomb explodes, `StartBombRun` sends the bombers and fixes
 * `m_nBombWinner`. `OnRoundEnd` books how the round was won, and `FillGameEndRecord` copies the
 * totals. In the send methods an empty client handle means everybody.
 */
#include "modes/arcade/tagging/rule.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "equipment/weapon.h"
#include "modes/arcade/tagging.h"
#include "modes/arcade/tagging/bomber.h"
#include "modes/arcade/tagging/player.h"
#include "protocol/arcade.h"
#include "protocol/match_course.h"
#include "protocol/read_request.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/bomb_sites.h"
#include "world/district.h"

#include <cmath>
#include <cstdio>
#include <ctime>

namespace {

constexpr std::uint32_t kGpsTime = 90000;    // ms
constexpr std::uint32_t kStartDelay = 5000;  // ms
constexpr float kDropHeight = 500;           // above its place
constexpr float kRestDistance = 500;         // cm, from where it fell, and from whoever says so
constexpr const char* kGpsSpots[] = {"GPSSpot1", "GPSSpot2", "GPSSpot3"};
constexpr const char* kCameras[] = {"GRA", "GRB", "BLA", "BLB"};

/// Places in `ReportedTaggingTeam::m_nRounds`.
enum RoundEnding { kGotGpsFirst, kByBomb, kByNumber, kLostByNumber, kByLastOne, kWithoutGps, kAtFirstSpot };

/// Who stands in district 0 is bombed for team 1.
std::uint8_t GetBombWinner(const LTVector& position) {
    // Any result other than 0 gives team 0, so `FindGpsTarget` sorts out `kNoDistrict` before it
    // asks.
    return CDistrictMgr::GetInstance().FindDistrictAt(position) == 0 ? 1 : 0;
}

std::uint16_t GetRoundSeconds() { return TruncateToUInt16(g_pRoundMgr->m_fRoundPlayTime); }

// Counts the living who aren't groggy, by team. Team numbers above 1 are passed over, as they
// would index past the array.
std::array<int, 2> CountStanding() {
    std::array<int, 2> standing{};
    ForEachPlayer(IsLiving, [&](const CCharacter& character) {
        const std::uint8_t team = g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(character.tCharacterIndex);
        if (team < standing.size() && !IsGroggy(&character)) ++standing[team];
    });
    return standing;
}

}  // namespace

GameRule_TM2& GameRule_TM2::GetInstance() {
    static GameRule_TM2 rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_TM2>() {
    return GameRule_TM2::GetInstance();
}

// Bombers that come for a planted bomb must not count as those of an expired countdown.
void OnTaggingBombPlanted() { GameRule_TM2::GetInstance().m_bGpsExpired = false; }

void OnTaggingBombExploded(std::uint8_t team, std::uint8_t planter, const LTVector& position) {
    GameRule_TM2::GetInstance().StartBombRun(team, position, true, planter);
}

void OnTaggingRoundStart() { GameRule_TM2::GetInstance().m_bGpsSpotted = false; }

// --- What the level and the scripts bring

void GameRule_TM2::LoadSettings() {
    // Back to the defaults first, so that nothing read for an earlier level stays.
    m_Settings = {};
    ReadScriptValues({{"GroggyTime", &m_Settings.m_nGroggyTime},
                      {"GroggyPV", &m_Settings.m_nGroggyPV},
                      {"TagHP", &m_Settings.m_nTagHP},
                      {"TagTime", &m_Settings.m_fTagTime},
                      {"TagDist", &m_Settings.m_fTagDist}});
    LoadCameras();
    for (const char* const name : kGpsSpots)
        if (!FindFirstObject(name)) PrintLog(PrintLevel::Information, "Tagging needs an object \"%s\"", name);
}

void GameRule_TM2::LoadCameras() {
    m_Cameras = {};
    m_bCameras = false;
    // All four cameras or none: the first one missing ends the loop with `m_bCameras` false, and
    // nobody then uses those already read. On map 3 the first name is "TM2_3_CamPos_GRA".
    for (std::size_t i = 0; i < m_Cameras.size(); ++i) {
        char name[64];
        std::snprintf(name, sizeof name, "TM2_%d_CamPos_%s", GetCurrentMapIndex(), kCameras[i]);
        std::string text;
        m_bCameras = HasScriptValue(name) && GetScriptString(name, text) && !text.empty();
        if (!m_bCameras) return PrintLog(PrintLevel::Information, "The scripts lack %s: bombers have no camera", name);
        auto& [position, rotation] = m_Cameras[i];
        // Seven numbers: three for the position, then the four parts of the rotation with w last.
        std::sscanf(text.c_str(), "%f %f %f %f %f %f %f", &position.x, &position.y, &position.z, &rotation.x,
                    &rotation.y, &rotation.z, &rotation.w);
    }
}

// --- Rounds

void GameRule_TM2::ReleaseMatchObjects() {
    m_GpsCountdown = {};  // it would call others
    FighterBomberManager::GetInstance().Clear();
}

void GameRule_TM2::OnStartMatch() {
    SRand(static_cast<std::uint32_t>(std::time(nullptr)));
    // Drawn before they are sent, since `IsOneTimeValue` later compares with this same array.
    for (std::int32_t& value : m_anOneTime) value = Rand();
    SendOneTimeValues({});
}

// Resets the GPS and the bombers, but leaves the totals for the match report alone.
void GameRule_TM2::StartMatch() {
    GameRule::StartMatch();
    if (m_bBombScene) EndBombScene();
    FighterBomberManager::GetInstance().Clear();
    // Tells the clients all the possible places, not which of them is chosen below.
    SendGpsSpots({});
    // Cleared before the GPS is placed, because `PlaceGps` can return early and must not leave an
    // old handle behind.
    m_nGps = kNoWeapon;
    m_nGpsHolder = kNoPlayer;
    // A round that goes on has its GPS already, and laying another would make two. Only its place
    // is looked for here; `Update` finds the weapon itself.
    if (GoesOnInRound())
        FindGpsSpot();
    else
        PlaceGps();
    m_bGpsActive = m_bGpsExpired = m_bRunByBomb = false;
    m_nBombWinner = kNoTeam;
    m_GpsCountdown = {};
    m_StartDelay = {};
    m_StartDelay.Start(kStartDelay);
}

void GameRule_TM2::PlaceGps() {
    const int place = GetRandomInt(0, static_cast<int>(std::size(kGpsSpots)) - 1);
    m_hGpsSpot = FindFirstObject(kGpsSpots[place]);
    const auto spot = GetGpsSpot();
    // If the level lacks the chosen object, the index falls back to 0, which `OnRoundEnd` can
    // still use, and the round has no GPS.
    m_nGpsSpot = spot ? place : 0;
    if (!spot) return;
    m_nGps = CreateWeapon(kGpsWeapon, kNoPlayer);
    CWeapon* const gps = GetWeapon(m_nGps);
    if (!gps) return;
    gps->FillUp();
    LTRotation rotation;
    g_pServer->GetRotation(m_hGpsSpot, rotation);
    // The GPS falls from above its place. Its start is kept as the point from which `OnGpsRests`
    // measures, and that ignores the height.
    m_vGpsDropped = *spot + LTVector{0, kDropHeight, 0};
    gps->Drop(m_vGpsDropped, rotation, true, false);
}

/// On another server it was laid already. It has none if somebody has taken it since.
void GameRule_TM2::FindGpsSpot() {
    // Leaves `m_hGpsSpot` empty if no place fits. `FindGps` takes that as a sign that the GPS was
    // picked up before the move.
    m_hGpsSpot = {};
    m_nGpsSpot = 0;
    if (!GetRoomExtInfo()->bBombDropped) return;
    for (int place = 0; place < static_cast<int>(std::size(kGpsSpots)) && !m_hGpsSpot; ++place) {
        const HOBJECT spot = FindFirstObject(kGpsSpots[place]);
        LTVector position;
        if (!spot || !g_pServer->GetPosition(spot, position)) continue;
        // Height is left out, and the first place within 500 cm wins.
        if (HorizontalDistance(position, GetRoomExtInfo()->bombPosition) > kRestDistance) continue;
        m_hGpsSpot = spot;
        m_nGpsSpot = place;
    }
}

void GameRule_TM2::Update(float /*seconds*/) {
    const std::uint32_t now = g_pServer->Milliseconds();
    m_StartDelay.Update(now);
    if (g_pRoundMgr && g_pRoundMgr->m_bRoundStarted) {
        // Comes before `WatchGps`, which needs the handle.
        if (m_nGps == kNoWeapon && g_pRoundMgr->m_bResumedRound) FindGps();
        WatchGps();
        // The round clock is paused while the GPS is active, so the end of the round is asked for
        // here in each update.
        if (m_bGpsActive) g_pRoundMgr->CheckRoundEnd();
    }
    m_GpsCountdown.Update(now);  // also between two rounds
    if (m_GpsCountdown.m_bDone) {
        // Reset before the bombers start, so that one countdown sends them once. Without a target
        // it still counts as expired, but no bombers come.
        m_GpsCountdown = {};
        m_bGpsExpired = true;
        if (const auto target = FindGpsTarget()) StartBombRun(target->m_nWinner, target->m_vPosition, false, kNoPlayer);
    }
    FighterBomberManager::GetInstance().Update();
}

void GameRule_TM2::OnRoundEnd(RoundResult& result) {
    // Counted before `EndRound` is called on the players, to see them as the round left them.
    std::array<int, 2> standing = CountStanding();
    ForEachPerson<GamePlayer_TM2>(IsInWorld, [](GamePlayer_TM2& player) { player.EndRound(); });
    const std::uint8_t winner = result.m_nRoundWinner;
    if (winner == kNoTeam) {
        ++m_nDraws;
    } else if (winner < m_Teams.size()) {
        auto& rounds = m_Teams[winner].m_nRounds;
        // The places of the GPS take the entries from `kAtFirstSpot` on: 6 + 2 = 8 for the third.
        // This entry comes on top of the one for the way of winning, so the enumerator has to stay
        // last.
        ++rounds[kAtFirstSpot + m_nGpsSpot];
        // One way of winning is booked, and the order decides: without GPS, then by bomb, then by
        // those left standing. With 3 against 2 and team 0 as winner, team 0 gets `kByNumber` and
        // team 1 `kLostByNumber`.
        if (!m_bGpsActive) {
            ++rounds[kWithoutGps];
        } else if (m_bRunByBomb) {
            ++rounds[kByBomb];
            ++m_Teams[winner].m_nValue2;
        } else if (standing[0] > 0 && standing[1] > 0) {
            ++rounds[kByNumber];
            ++m_Teams[1 - winner].m_nRounds[kLostByNumber];
        } else {
            // Goes by who is standing, not by `winner`: 0 against 2 is booked for team 1.
            ++m_Teams[standing[1] == 0 ? 0 : 1].m_nRounds[kByLastOne];
        }
    }
    // Draws count as rounds, too.
    ++m_nRounds;
    m_nGpsSpot = 0;
    m_bRunByBomb = false;
}

void GameRule_TM2::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    report.m_TaggingTeam = m_Teams;
    report.m_nKnockDowns = m_nKnockDowns;
    report.m_nRescues = m_nRescues;
    report.m_nDraws = m_nDraws;
    report.m_nTaggingRounds = m_nRounds;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        // Has to come before the counts are read, or a newcomer would be credited with those of
        // the slot's previous user.
        SetCountedUser(slot);
        report.m_nGPSPickUps[slot] = m_anPickUps[slot];
        report.m_nBombRuns[slot] = m_anBombRuns[slot];
        const auto* const player = dynamic_cast<GamePlayer_TM2*>(g_pCharacterMgr->GetCharacter(slot));
        // An empty slot, or a character of another class, reports 0.
        report.m_nTaggingScore[slot] = player ? static_cast<std::uint8_t>(player->m_tScore[kScoreMode]) : 0;
    }
}

// --- The GPS

std::optional<LTVector> GameRule_TM2::GetGpsSpot() const {
    LTVector position;
    return m_hGpsSpot && g_pServer->GetPosition(m_hGpsSpot, position) ? std::optional(position) : std::nullopt;
}

void GameRule_TM2::SetGpsSpotted() {
    // The flag comes first: `SendGpsSpotted` sends nothing while it is false.
    m_bGpsSpotted = true;
    SendGpsSpotted({});
}

bool GameRule_TM2::IsOneTimeValue(std::uint32_t value) const {
    // The values are stored signed, so the argument is converted before it is compared. A match
    // doesn't use the value up.
    return std::ranges::find(m_anOneTime, static_cast<std::int32_t>(value)) != m_anOneTime.end();
}

/// After a move to another server this rule hasn't laid it.
void GameRule_TM2::FindGps() {
    for (int i = 0; i < GetWeaponTableSize() && m_nGps == kNoWeapon; ++i) {
        const auto handle = static_cast<std::uint16_t>(i);
        const CWeapon* const weapon = GetHeldWeapon(handle);
        if (!weapon || weapon->m_nWeaponId != kGpsWeapon) continue;
        m_nGps = handle;
        // Set directly, so that `WatchGps` sees no change and doesn't count a pick-up that
        // happened before the move.
        m_nGpsHolder = weapon->m_bDropped ? kNoPlayer : GetWeaponHolderSlot(handle);
        m_vGpsDropped = weapon->m_vDropPosition;
        // Without a place the GPS had been taken already. The countdown then begins again with its
        // full 90 seconds.
        if (!m_hGpsSpot) ActivateGps();
    }
}

/// It changes hands in many ways.
void GameRule_TM2::WatchGps() {
    // The weapon id is checked besides the handle, so that another weapon under the same handle is
    // ignored.
    const CWeapon* const gps = GetWeapon(m_nGps);
    if (!gps || gps->m_nWeaponId != kGpsWeapon) return;
    // Only the holder at this moment counts. If the GPS went from player 3 to player 5 since the
    // last call, that is one pick-up for player 5.
    const std::uint8_t holder = gps->m_bDropped ? kNoPlayer : GetWeaponHolderSlot(m_nGps);
    if (holder == m_nGpsHolder) return;
    // Stored before anything else happens, so that each change is handled once.
    m_nGpsHolder = holder;
    if (holder < kMaxPlayers)
        OnGpsPickedUp(holder);
    else
        m_vGpsDropped = gps->m_vDropPosition;
}

void GameRule_TM2::ActivateGps() {
    m_bGpsActive = true;
    g_pRoundMgr->m_bRoundClockPaused = true;
    // Started before the notice goes out, which reads the time left from it.
    m_GpsCountdown.Start(kGpsTime);
    SendGpsActivate({});
}

void GameRule_TM2::OnGpsPickedUp(std::uint8_t player) {
    // Read before `ActivateGps` sets the flag, or no pick-up would ever be the first.
    const bool isFirst = !m_bGpsActive;
    if (isFirst) ActivateGps();
    SetCountedUser(player);
    ++m_anPickUps[player];
    if (auto* const carrier = dynamic_cast<GamePlayer_TM2*>(g_pCharacterMgr->GetCharacter(player))) carrier->BookGps();
    const std::uint8_t team = g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(player);
    // Each pick-up counts for the player, but only the first of a round counts for his team, with
    // the seconds played until then.
    if (!isFirst || team >= m_Teams.size()) return;
    ++m_Teams[team].m_nRounds[kGotGpsFirst];
    m_Teams[team].m_nValue3 += GetRoundSeconds();
}

void GameRule_TM2::OnGpsRests(HCLIENT client, MessageReader message) {
    const auto report = ReadRequest<GpsRestReport>(message);
    CCharacter* const witness = g_pCharacterMgr->GetCharacterByClient(client);
    // The client's own character must be within 500 cm of the place he reports, here with the
    // height included.
    if (!report || !witness || VectorDistance(witness->GetPosition(), report->m_vPosition) > kRestDistance) return;
    // Brings the holder and the point of the fall up to date, as `Update` may not have seen the
    // drop yet.
    WatchGps();
    CWeapon* const gps = GetWeapon(m_nGps);
    if (!gps || gps->m_nWeaponId != kGpsWeapon || !gps->m_bDropped) return;
    const LTVector way = report->m_vPosition - m_vGpsDropped;
    // Only x and z count: 300 and 400 cm away make exactly 500, which is still accepted.
    // `m_vGpsDropped` itself stays, so that several reports in a row can't carry the GPS further
    // from where it fell.
    if (std::hypot(way.x, way.z) <= kRestDistance) gps->m_vDropPosition = report->m_vPosition;
}

// Takes the place where the GPS lies, or that of its carrier. There is no target without the GPS,
// without a carrier for one that isn't dropped, or outside all districts.
std::optional<GameRule_TM2::GpsTarget> GameRule_TM2::FindGpsTarget() const {
    const CWeapon* const gps = GetWeapon(m_nGps);
    if (!gps || gps->m_nWeaponId != kGpsWeapon) return {};
    LTVector position = gps->m_vDropPosition;
    if (!gps->m_bDropped) {
        CCharacter* const carrier = g_pCharacterMgr->GetCharacter(GetWeaponHolderSlot(m_nGps));
        if (!carrier) return {};
        position = carrier->GetPosition();
    }
    if (CDistrictMgr::GetInstance().FindDistrictAt(position) == CDistrictMgr::kNoDistrict) return {};
    return GpsTarget{GetBombWinner(position), position};
}

// --- Bombers

void GameRule_TM2::StartBombRun(std::uint8_t team, LTVector position, bool isByBomb, std::uint8_t planter) {
    const CBombSites& sites = CBombSites::GetInstance();
    // With cameras the bombs go to the nearest bomb site, since the cameras belong to the sites.
    // Everything below uses the moved position, the winner included.
    if (m_bCameras) sites.GetSitePosition(sites.GetNearestSiteIndex(position), position);
    const auto bomber = std::make_shared<FighterBomberTM2>();
    bomber->StartRun(team, position);
    FighterBomberManager::GetInstance().Add(bomber);
    SendToClient(Pack(MSG_SC_INSERTFIGHTERBOMB), {});
    m_vBomb = position;
    m_bRunByBomb = isByBomb;
    m_nBombWinner = GetBombWinner(position);
    // The position and this flag are set before the scene is sent; `LogInClient` relies on both
    // for those who come later.
    m_bBombScene = true;
    SendBombScene({});
    // The rest is statistics, which only a planted bomb changes. A team or planter out of range is
    // left out, but the bombers come all the same.
    if (!isByBomb) return;
    if (team < m_Teams.size()) m_Teams[team].m_nValue1 += GetRoundSeconds();
    if (planter >= kMaxPlayers) return;
    SetCountedUser(planter);
    ++m_anBombRuns[planter];
}

void GameRule_TM2::EndBombScene() {
    SendToClient(Pack(MSG_SC_BOMBSCENE_END), {});
    m_bBombScene = false;
    m_vBomb = {};
}

void GameRule_TM2::SendBombScene(HCLIENT client) const {
    GAMEPROTO_SC_BOMBSCENE scene{.m_bCamerasLoaded = m_bCameras, .m_vBomb = m_vBomb};
    const auto site = static_cast<std::size_t>(CBombSites::GetInstance().GetNearestSiteIndex(m_vBomb));
    // The index is unsigned here, so a negative one becomes huge and fails this check, too. The
    // camera then keeps the defaults of the message.
    if (m_bCameras && site < m_Cameras.size()) {
        scene.m_vCamera = m_Cameras[site].m_vPosition;
        scene.m_rCamera = m_Cameras[site].m_rRotation;
    }
    SendToClient(Pack(MSG_SC_BOMBSCENE_START, scene), client);
}

// --- Clients

void GameRule_TM2::LogInClient(HCLIENT client, std::uint8_t player) {
    // An empty handle would send all this to everybody.
    if (!client) return;
    SendOneTimeValues(client);
    SendGpsSpots(client);
    if (m_bBombScene) SendBombScene(client);
}

void GameRule_TM2::SetCountedUser(std::uint8_t player) {
    // To be called before either count of a slot is read or raised.
    if (m_CountedUsers.IsSomebodyElse(player)) m_anPickUps[player] = m_anBombRuns[player] = 0;
}

void GameRule_TM2::OnPlayerIn(CPlayerObj* player) {
    const HCLIENT client = player->m_hClient;
    if (!client || !g_pRoundMgr) return;
    // Brings a newcomer up to date: who is groggy and how long the GPS still runs matter only
    // within a round.
    if (g_pRoundMgr->m_bRoundStarted) {
        ForEachPerson<GamePlayer_TM2>(IsLiving, [=](const GamePlayer_TM2& other) {
            if (IsGroggy(&other)) other.SendGroggy(client);
        });
        SendGpsActivate(client);
    }
    SendGpsSpotted(client);
    g_pRoundMgr->SendCurrentRound(client);
    g_pRoundMgr->SendTM2DrawCount(client);
}

void GameRule_TM2::OnClientMessage(HCLIENT client, MessageReader message) {
    // The first 16 bits are the message number. The reader is handed on behind them, and other
    // numbers are ignored.
    switch (message.ReadBits(16)) {
        case MSG_CS_TAGGING: OnTagging(client, message); break;
        case MSG_CS_DROPPED_WEAPONPOS_NOTIFY: OnGpsRests(client, message); break;
    }
}

/// An enemy may help, too.
void GameRule_TM2::OnTagging(HCLIENT client, MessageReader message) {
    const auto request = ReadRequest<TaggingRequest>(message);
    if (!request || request->m_hPlayer == request->m_hRescuer) return;
    auto* const player = dynamic_cast<GamePlayer_TM2*>(FindCharacterById(request->m_hPlayer));
    auto* const rescuer = dynamic_cast<GamePlayer_TM2*>(FindCharacterById(request->m_hRescuer));
    // The client must own one of the two, either the one who is down or the one who helps.
    if (!player || !rescuer || (player->m_hClient != client && rescuer->m_hClient != client)) return;
    // Who helps has to be on his feet himself. Teams aren't compared.
    if (IsGroggy(player) && IsLiving(*rescuer) && !IsGroggy(rescuer))
        player->OnTagRequest(*rescuer, rescuer->m_hClient == client, request->m_nValue);
}

void GameRule_TM2::SendOneTimeValues(HCLIENT client) const {
    SendToClient(Pack(MSG_SC_OTP_INFO, GAMEPROTO_SC_OTP_INFO{.m_nValues = m_anOneTime}), client);
}

void GameRule_TM2::SendGpsSpots(HCLIENT client) const {
    // All places or nothing: one missing object and no message is sent.
    GpsSpotsNotice notice;
    for (std::size_t i = 0; i < notice.m_vSpots.size(); ++i)
        if (const HOBJECT spot = FindFirstObject(kGpsSpots[i]);
            !spot || !g_pServer->GetPosition(spot, notice.m_vSpots[i]))
            return;
    SendToClient(Pack(MSG_SC_GPS_POSITION, notice), client);
}

void GameRule_TM2::SendGpsActivate(HCLIENT client) const {
    if (!m_bGpsActive) return;
    // Unsigned, so it stays right when the millisecond counter wraps. Started at 10000 and asked
    // at 40000, 30000 have elapsed and 60000 are left.
    const std::uint32_t elapsed = g_pServer->Milliseconds() - m_GpsCountdown.m_nStart;
    // Caught before the subtraction below, which would wrap to a huge number once the time is
    // over.
    const bool isOver = !m_GpsCountdown.IsRunning() || elapsed >= m_GpsCountdown.m_nDuration;
    SendToClient(
        Pack(MSG_SC_GPS_ACTIVATE, GpsActivateNotice{.m_nDuration = m_GpsCountdown.m_nDuration,
                                                    .m_nLeft = isOver ? 0 : m_GpsCountdown.m_nDuration - elapsed}),
        client);
}

void GameRule_TM2::SendGpsSpotted(HCLIENT client) const {
    if (const auto spot = GetGpsSpot(); spot && m_bGpsSpotted)
        SendToClient(Pack(MSG_SC_GPSSPOTTED, GpsSpottedNotice{.m_vSpot = *spot}), client);
}
