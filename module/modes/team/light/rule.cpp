/*
 * Runs the bomb rounds of the light team match: it sets the times, warns when the time to plant
 * runs out, keeps track of the last man of each team and handles the two wires. StartMatch clears
 * what belongs to one round. Once a bomb is planted, the others lose theirs, and the planter's
 * wire, kept by his user number, decides what a cut does. A round may also go on from another
 * server, and then the bomb's time comes from the room's data and the wire is drawn anew. How
 * rounds end is counted for the report of the match.
 */
#include "modes/team/light/rule.h"

#include "character/character_mgr.h"
#include "character/weapon_steps.h"
#include "data/host_tables.h"
#include "data/table_searches.h"
#include "engine/host_table.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "modes/team/light/player.h"
#include "player/life_notices.h"
#include "protocol/game_end.h"
#include "protocol/items.h"
#include "protocol/read_request.h"
#include "protocol/wire_bomb.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/resume.h"
#include "rules/round_end_event.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/bomb_sites.h"

namespace {

constexpr float kUsualRoundTime = 25, kUsualBombTime = 40;  // seconds
constexpr float kPlantNoticeTime = 10;                      // seconds that are left to plant
constexpr int kTeams = 2;

GamePlayer_LightTeamMatch* FindPlayer(int slot) {
    return dynamic_cast<GamePlayer_LightTeamMatch*>(g_pCharacterMgr->GetCharacter(slot));
}

/// Marks whoever is the last one of his team, now that `dying` is leaving it, or the match. At a round's start nobody
/// is: then all count, as they are about to live.
void MarkLastOneMen(const CCharacter* dying) {
    struct {
        int m_nPlayers = 0;
        CCharacter* m_pLast = nullptr;
    } teams[kTeams];
    bool (*counts)(int slot) = IsInWorld;
    if (dying) counts = IsLiving;
    ForEachPlayer(counts, [&](CCharacter& player) {
        const std::uint8_t team = GetTeamRecordOfCharacter(&player);
        // The dying one may still pass the filter, so he is left out by hand. Characters without
        // one of the two teams don't count either.
        if (&player == dying || team >= std::size(teams)) return;
        ++teams[team].m_nPlayers;
        teams[team].m_pLast = &player;
    });
    for (int slot = 0; slot < kMaxPlayers; ++slot) {  // mates may still be on their way from another server
        // These raise the number but leave m_pLast alone. One living player here and one mate on
        // his way make 2, so nobody is marked; a mate on his way alone makes 1, but there is no
        // character to mark.
        if (!GoesOnAlive(slot) || !g_pRoundMgr->m_bNoForceEnd) continue;
        ++teams[GetUserInfoSlot(slot)->nTeam == 1 ? 1 : 0].m_nPlayers;
    }
    for (const auto& team : teams)
        if (auto* const last = dynamic_cast<GamePlayer_LightTeamMatch*>(team.m_pLast); last && team.m_nPlayers == 1)
            last->m_bLastOneMan = true;
}

// Does nothing for the dead and for those without a bomb. The slot is emptied before the next
// weapon is chosen, and the client gets the weapons last, when both changes are made.
void TakeBomb(CPlayerObj& player) {
    const std::uint16_t bomb = player.GetWeaponSlotItem(kTargetSlotBomb);
    if (!player.m_pWeapon || !player.m_bAlive || bomb == kNoWeapon) return;
    const bool isInHand = player.m_pWeapon->m_nHandle == bomb;
    player.SetWeaponSlotItem(kTargetSlotBomb, kNoWeapon);
    if (isInHand) player.SetCurrentWeapon(GetNextSlot(player), {.m_bHideOld = true});
    player.SendWeapons();
}

void TellOfBomb(HCLIENT client, std::uint8_t planter) {
    SendToClient(Pack(MSG_SC_EXPLOSIVE_PLANT,
                      GAMEPROTO_SC_EXPLOSIVE_PLANT{.m_nPlayer = planter, .m_fTimeLeft = g_pExplosive->m_fTimer}),
                 client);
}

void TellOfPlantTime(HCLIENT client, float seconds) {
    SendToClient(Pack(MSG_SC_C4PLANT_COUNTDOWN, GAMEPROTO_SC_C4PLANT_COUNTDOWN{.m_fTimeLeft = seconds}), client);
}

std::uint8_t DrawWire() { return static_cast<std::uint8_t>(GetRandomInt(1, 2)); }

bool IsBomb(BombState state) { return g_pExplosive && g_pExplosive->m_nState == state; }

}  // namespace

GameRule_LightTeamMatch& GameRule_LightTeamMatch::GetInstance() {
    static GameRule_LightTeamMatch rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_LightTeamMatch>() {
    return GameRule_LightTeamMatch::GetInstance();
}

// ---- The match and its rounds

void GameRule_LightTeamMatch::OnPostStartWorld() {
    ReportMissingTables({kLightTeamMatchTable});
    const HostTable* const times = g_pServer->GetHostTable(kLightTeamMatchTable);
    // Only the first row is read. Without the table or the row, rounds last 25 seconds and the
    // bomb 40.
    const HostRow row = times ? times->GetRowAt(0) : HostRow{};
    m_fRoundTime = row ? row.Real("round_time") : kUsualRoundTime;
    m_fBombTime = row ? row.Real("bomb_timer") : kUsualBombTime;
}

void GameRule_LightTeamMatch::OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo>) {
    roundMgr.SetRoundEndEvent(&GetRoundEndEvent(RoundEndEventKind::LightTeamMatch));
    CBombSites::GetInstance().ReportMissing();
}

// Prepares a round. The counted endings and m_bWireCut are left alone here, as they belong to the
// whole match.
void GameRule_LightTeamMatch::StartMatch() {
    if (g_pRoundMgr) g_pRoundMgr->StartRoundTimer(m_fRoundTime);
    if (g_pExplosive) g_pExplosive->m_fTimer = m_fBombTime;
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (auto* const player = FindPlayer(slot)) {
            player->m_bLastOneMan = false;
            player->m_nLastOneManKills = 0;
        }
    if (!GoesOnInRound()) MarkLastOneMen(nullptr);  // nearly all still load then
    m_bPlantCountdown = false;
    m_Wires.clear();
}

void GameRule_LightTeamMatch::LogOutClient(HCLIENT, std::uint8_t player) {
    const CCharacter* const leaver = g_pCharacterMgr->GetCharacter(player);
    // Only a living player who leaves during a round can make a mate the last one. He is handed
    // over like a dying one, because his character is still found here.
    if (leaver && leaver->m_bAlive && g_pRoundMgr && g_pRoundMgr->m_bRoundStarted) MarkLastOneMen(leaver);
}

// Tells the clients once in a round that the time to plant runs out. After that it only counts
// down, so that OnPlayerIn can give latecomers what is left.
void GameRule_LightTeamMatch::Update(float seconds) {
    if (m_bPlantCountdown) {
        m_fPlantCountdown -= seconds;
        return;
    }
    if (!g_pRoundMgr || !g_pRoundMgr->m_bRoundStarted || !IsBomb(BombState::None)) return;
    const float left = g_pRoundMgr->m_fRoundTimeLeft;
    // With the usual 25 seconds and no bomb planted, the notice goes out after about 15. It
    // carries the time really left, such as 9.98, not a flat 10.
    if (left < 0 || left > kPlantNoticeTime) return;
    m_fPlantCountdown = left;
    m_bPlantCountdown = true;
    TellOfPlantTime({}, left);
}

void GameRule_LightTeamMatch::OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct&) {
    if (!victim) return;
    victim->SetWeaponSlotItem(kTargetSlotBomb, kNoWeapon);  // the others have one each
    // Comes before the kill is counted, so the killer's mark is up to date. Whoever kills his own
    // last mate is marked here, but the comparison of teams below keeps that kill out of his
    // count.
    MarkLastOneMen(victim);
    auto* const player = dynamic_cast<GamePlayer_LightTeamMatch*>(g_pCharacterMgr->GetCharacterByHandle(killer));
    if (player && player->m_bLastOneMan && GetTeamRecordOfCharacter(player) != GetTeamRecordOfCharacter(victim))
        ++player->m_nLastOneManKills;
}

void GameRule_LightTeamMatch::OnRoundEnd(RoundResult& result) {
    // CutWire has already counted its round as a right or wrong wire; without this check the same
    // round would also count as defused or exploded.
    if (!GetRoomInfo()->bWireBomb || m_bWireCut) return;
    const int reason = static_cast<int>(result.m_nReason);
    if (IsOneOf(reason, RoundEndReason::ExplodedNobodyLeft, RoundEndReason::Exploded)) ++m_nEndings[kExploded];
    if (IsOneOf(reason, RoundEndReason::DefusedNobodyLeft, RoundEndReason::Defused)) ++m_nEndings[kDefused];
}

void GameRule_LightTeamMatch::FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {
    if (GetRoomInfo()->bWireBomb) report.m_nWireBombRounds = m_nEndings;
}

// Brings a player who joins up to date: with the planted bomb and its time, or else with the
// running countdown, and in rooms with wires also with the wire mode.
void GameRule_LightTeamMatch::OnPlayerIn(CPlayerObj* player) {
    if (!player || !player->m_hClient) return;
    const bool isRoundRunning = g_pRoundMgr && g_pRoundMgr->m_bRoundStarted;
    if (IsC4Planted()) {
        // While the round runs, everybody who joins hears of the bomb itself.
        if (!isRoundRunning) SendToClient(Pack(MSG_SC_SENDC4OBJECT, GetBombNotice()), player->m_hClient);
        // No planter is named, as the plant itself is past and only the time left matters to him.
        TellOfBomb(player->m_hClient, kNoPlayer);
    } else if (isRoundRunning && IsBomb(BombState::None) && m_bPlantCountdown) {
        TellOfPlantTime(player->m_hClient, m_fPlantCountdown);
    }
    if (!GetRoomInfo()->bWireBomb) return;
    SendToClient(Pack(MSG_SC_WIRE_C4_ACTIVE), player->m_hClient);
    // He knows another one, from the server where the round has begun.
    if (IsC4Planted() && isRoundRunning && g_pRoundMgr->m_bResumedRound)
        TellOfWire(static_cast<std::uint8_t>(FindUserSlot(g_pExplosive->m_nPlanterUserNumber)), player->m_hClient);
}

// ---- The bomb

void GameRule_LightTeamMatch::OnC4Planted(std::uint8_t planter) {
    if (!g_pExplosive) return;
    const bool wasPlantedElsewhere = GoesOnInRound();
    RoomExtInfo& match = *GetRoomExtInfo();
    g_pExplosive->m_fTimer = wasPlantedElsewhere ? match.fBombTime : m_fBombTime;
    // Must be stored before TellOfWire looks it up at the end.
    if (wasPlantedElsewhere) m_Wires[g_pExplosive->m_nPlanterUserNumber] = DrawWire();  // his choice has stayed there
    TellOfBomb({}, planter);
    // Their records would otherwise bring them in with a bomb after the others have lost theirs.
    for (ResumeRecord& late : match.tSlot)  // whoever still loads
        late.tWeapon[kTargetSlotBomb].nId = kNoWeapon;
    // The planter is passed over: this takes away only the bombs that the others still carry.
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (auto* const player = FindPlayer(slot); player && slot != planter) TakeBomb(*player);
    m_bPlantCountdown = false;
    TellOfWire(planter, {});
}

// Refuses only if the bomb's slot is meant and the bomb is in hand; a bomb that is carried but not
// held may go.
bool GameRule_LightTeamMatch::AllowClientRequest89(CPlayerObj* player, int slot) {
    return !player || slot != kTargetSlotBomb || player->GetCurrentWeaponSlot() != kTargetSlotBomb;
}

void GameRule_LightTeamMatch::OnClientMessage(HCLIENT client, MessageReader message) {
    if (!GetRoomInfo()->bWireBomb) return;
    // The number has to be read first, since the request follows it in the same message.
    const std::uint32_t number = message.ReadBits(16);
    if (!IsOneOf(number, MSG_CS_WIRE_C4_PLANT, MSG_CS_WIRE_C4_DEFUSE)) return;
    const auto request = ReadRequest<WireRequest>(message);
    if (!request) return;
    if (number == MSG_CS_WIRE_C4_PLANT)
        ChooseWire(client, request->m_nWire);
    else
        CutWire(client, request->m_nWire);
}

void GameRule_LightTeamMatch::ChooseWire(HCLIENT client, std::uint8_t wire) {
    const CCharacter* const planter = g_pCharacterMgr->GetCharacterByClient(client);
    const UserInfo* const user = planter ? GetPresentUser(planter->tCharacterIndex) : nullptr;
    // Anything but 1 or 2 is replaced by a drawn wire. CutWire takes only these two, so a stored
    // wire can be cut.
    if (user) m_Wires[user->nUserNumber] = IsOneOf(wire, 1, 2) ? wire : DrawWire();
}

// Says nothing if the planter is gone or no wire is stored for him. A null client means every
// playing mate of his team; otherwise only the one with that client hears it, and only if he is in
// that team.
void GameRule_LightTeamMatch::TellOfWire(std::uint8_t planter, HCLIENT client) const {
    const UserInfo* const user = GetPresentUser(planter);
    // The search runs even without a user, with -1 as the number, so the result may be used only
    // after the check below.
    const auto wire = m_Wires.find(user ? user->nUserNumber : -1);
    if (!GetRoomInfo()->bWireBomb || !user || wire == m_Wires.end()) return;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const UserInfo* const mate = GetPresentUser(slot);
        const auto* const player = FindPlayer(slot);
        if (!mate || mate->bObserver || mate->nTeam != user->nTeam) continue;
        if (!player || !player->IsPlayingPerson() || !player->m_hClient) continue;
        if (client && player->m_hClient != client) continue;
        SendToClient(Pack(MSG_SC_WIRE_C4_PLANT_INFO, WireNotice{.m_nPlayer = planter, .m_nWire = wire->second}),
                     player->m_hClient);
    }
}

/// Only for who is defusing it, and if the planter has chosen one.
void GameRule_LightTeamMatch::CutWire(HCLIENT client, std::uint8_t wire) {
    auto* const defuser = dynamic_cast<GamePlayer_LightTeamMatch*>(g_pCharacterMgr->GetCharacterByClient(client));
    if (!defuser || !defuser->m_bAlive || !IsOneOf(wire, 1, 2)) return;
    if (!defuser->IsDefusing()) return;
    const auto chosen = m_Wires.find(g_pExplosive->m_nPlanterUserNumber);
    // Without a stored wire the cut is ignored, and the defusal goes on by time.
    if (chosen == m_Wires.end()) return;

    // Has to be set before the defusal below: that may end the round, and OnRoundEnd must then
    // find the cut already noted.
    m_bWireCut = true;
    const std::uint8_t slot = defuser->tCharacterIndex;
    if (wire == chosen->second) {
        ++m_nEndings[kRightWire];  // the defusal may end the round
        // Calls the base class directly, past the override that measures the time: the right wire
        // defuses at once.
        defuser->CPlayerObj::OnDefuseC4Success();
    } else {
        ++m_nEndings[kWrongWire];
        // Sets off the bomb. From here IsDefusing is false, as it needs time on the timer, so
        // neither another cut nor a finished defusal can still save it.
        g_pExplosive->m_fTimer = 0;
    }
    SendToClient(Pack(MSG_SC_WIRE_C4_DEFUSE_INFO, WireNotice{.m_nPlayer = slot, .m_nWire = wire}), {});
}
