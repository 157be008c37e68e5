/*
 * Gives each team air strikes for its kills and handles the shots of mounted mortars. CheckMarks
 * compares the kills with the last mark and offers a strike, which a player's choice of target
 * uses up. A mortar takes two messages: aiming stores the aim in m_Aim, and the request to fire
 * spends it if the same player sends it. Reset must have loaded the score before any mark is
 * worked out.
 */
#include "modes/wave/strikes/air_support.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "data/map_bute.h"
#include "equipment/weapon.h"
#include "modes/wave/creeps/creep_mgr.h"
#include "modes/wave/strikes/fighter_bomber.h"
#include "modes/wave/team_stats.h"
#include "player/launches.h"
#include "protocol/object_messages.h"
#include "protocol/read_request.h"
#include "protocol/wave.h"
#include "rules/player_records.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/map_kinds.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/mounted_object.h"

#include <algorithm>

WaveAirSupport& WaveAirSupport::GetInstance() {
    static WaveAirSupport support;
    return support;
}

// --- The course of a match

/// Who still has a strike keeps it.
void WaveAirSupport::Reset() {
    m_nScore = kDefaultScore;
    // Before the marks below, which are multiples of this score.
    LoadActivationScore();
    for (const int team : {0, 1}) m_nMarks[team] = GetReachedMark(team);  // kills outlive a round that begins anew
    m_LastShots = {};
    for (auto& offers : m_Offers) std::erase_if(offers, [](HOBJECT player) { return !FindCharacterById(player); });
    FighterBomberManager::GetInstance().LoadDamageValues();
}

void WaveAirSupport::StartMatch() {
    Reset();
    SendAirplaneInfo({});
}

void WaveAirSupport::Update() { FighterBomberManager::GetInstance().Update(); }
void WaveAirSupport::ClearBombers() { FighterBomberManager::GetInstance().Clear(); }

// Later values replace earlier ones: the general score, then the one for easy games, then the
// default if the result isn't positive, and last the one for one-way maps.
void WaveAirSupport::LoadActivationScore() {
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    if (!map) return;
    GetScriptInt("FighterBoomberActiveScore", m_nScore);
    GameRule* const rule = GetGameRule();
    if (rule && rule->WaveHook45() == kDifficultyEasy) GetScriptInt("FighterBoomberActiveScoreEasy", m_nScore);
    if (m_nScore <= 0) m_nScore = kDefaultScore;
    if (map->MapRuleSubType == kMapKindOneWay) GetScriptInt("FighterBoomberActiveScoreOneWay", m_nScore);
}

void WaveAirSupport::SendAirplaneInfo(HCLIENT client) const {
    // A map without markers sends nothing.
    const auto markers = FindAirplaneMarkers();
    if (!markers) return;
    MessageWriter message = Pack(MSG_SC_AIRPLANE_INFO);
    for (const LTVector& position : *markers) message.WriteDirection(position);
    SendToClient(message, client);
}

// --- Air strikes

int WaveAirSupport::GetReachedMark(int team) const {
    const int kills = WaveTeamStats::GetInstance().GetBomberCount(team);
    // The kills rounded down to a multiple of the score: 47 kills at a score of 20 give 40. The
    // max keeps a score of 0 from dividing by zero.
    return kills - kills % std::max(m_nScore, 1);
}

void WaveAirSupport::CheckMarks() {
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    if (!map || map->MapRuleSubType == kMapKindOneWay) return;
    for (const int team : {0, 1}) {
        // With a mark of 40 and a score of 20 the next strike is due at 60. A jump from 59 to 85
        // kills brings one offer, not two, and the mark goes to 80.
        if (WaveTeamStats::GetInstance().GetBomberCount(team) < m_nScore + m_nMarks[team]) continue;
        m_nMarks[team] = GetReachedMark(team);
        OfferAirStrike(team);
    }
}

// Each player of the team who isn't just watching gets an offer of his own.
void WaveAirSupport::OfferAirStrike(int team) {
    if (team != 0 && team != 1) return;
    constexpr std::uint32_t kTimeToChoose = 10000;
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        const UserInfo* const user = character ? GetUserInfoSlot(character->tCharacterIndex) : nullptr;
        if (!user || !user->bInUse || user->bObserver || GetTeamRecordOfCharacter(character) != team) continue;
        // One who hasn't used his last offer gains no second strike: his choice erases whatever is
        // held under his handle.
        m_Offers[team].insert(character->m_hObject);
        MessageWriter offer = Pack(MSC_SC_FIGHTERBOMBER_TARGET_SELECT_ACK);
        offer.WriteBits(kTimeToChoose, 32);
        SendToPlayer(offer, character->m_hObject);
    }
}

void WaveAirSupport::OnClientMessage(HCLIENT client, MessageReader message) {
    // Reading the number moves the message on, so the handlers start at the fields behind it.
    switch (message.ReadBits(16)) {
        case MSG_CS_MORTAR_TARGETTING: OnMortarTargeting(client, message); break;
        case MSG_CS_MORTAR_FIRE_REQ: OnMortarFireRequest(client); break;
        case MSC_CS_FIGHTERBOMBER_TARGET_SELECT: OnTargetSelect(client, message); break;
        default: break;
    }
}

void WaveAirSupport::OnTargetSelect(HCLIENT client, MessageReader message) {
    const auto choice = ReadRequest<GAMEPROTO_CS_FIGHTERBOMBER_TARGET_SELECT>(message);
    CCharacter* const player = g_pCharacterMgr->GetCharacterByClient(client);
    if (!choice || !player) return;
    const std::uint8_t team = GetTeamRecordOfCharacter(player);
    // The erase both tests for an offer and uses it up, before the strike is called, so a repeated
    // message finds nothing. The test of the team comes first because it is the index.
    if (team > 1 || m_Offers[team].erase(player->m_hObject) == 0) return;
    FighterBomberManager::GetInstance().CallStrike(player, choice->m_vTarget);
    WaveTeamStats::GetInstance().AddStrikeCall(player);
    SendToClient(Pack(MSC_SC_FIGHTERBOMBER_TARGET_SELECT_FINISH), client);
}

// --- Mounted mortars

void WaveAirSupport::OnMortarTargeting(HCLIENT client, MessageReader message) {
    constexpr float kCountdown = 6;
    auto aim = ReadRequest<GAMEPROTO_SC_MORTAR_FIRE>(message);
    const CCharacter* const player = g_pCharacterMgr->GetCharacterByClient(client);
    // The message names a player, and he must be the one who sent it.
    if (!aim || !player || player->tCharacterIndex != aim->m_nPlayer) return;
    const CMountedMortar* const mortar = CMountedObjectMgr::GetInstance().FindMortarByUser(aim->m_nPlayer);
    if (!mortar || !mortar->IsEnabled()) return;
    // The countdown is set here, whatever the client sent.
    aim->m_fCountdown = kCountdown;
    // Stored before m_nValue turns into the mortar's index: the clients get the index now, while
    // the shot later goes out with the value that came with the aim.
    m_Aim = *aim;
    aim->m_nValue = static_cast<std::uint32_t>(mortar->GetIndex());
    SendToClient(Pack(MSG_SC_MORTAR_READY, *aim), {});
}

/// The lent weapon pays the shot, whatever card he uses. Without a round in it there is none.
void WaveAirSupport::OnMortarFireRequest(HCLIENT client) {
    CCharacter* const player = g_pCharacterMgr->GetCharacterByClient(client);
    if (!player) return;
    GAMEPROTO_SC_MORTAR_FIRE shot = m_Aim;
    if (shot.m_nPlayer != player->tCharacterIndex) return;  // he hasn't aimed, or somebody else has since
    CMountedMortar* const mortar = CMountedObjectMgr::GetInstance().FindMortarByUser(shot.m_nPlayer);
    CWeapon* const weapon = GetWeapon(player->GetWeaponSlotItem(kTargetSlotPrimary));
    // Everything that can refuse the shot is tested up to here; below, it is announced, noted and
    // paid for.
    if (!mortar || !mortar->IsEnabled() || !weapon || weapon->m_nClip <= 0) return;

    PrintLog(PrintLevel::Debug, "[WAVE_ONEWAY] MortarFire");
    shot.m_fCountdown = 0;
    SendToClient(Pack(MSG_SC_MORTAR_FIRE_ACK, shot), {});
    m_LastShots[player->tCharacterIndex] = g_pServer->Milliseconds();
    NoteLaunch(*player, {.weaponId = kNoWeapon, .damage = GetMostMortarDamage()});
    ++player->m_WaveStats.m_nMortarKill;
    ++player->m_WaveStats.m_nMortarUse;
    // Must come before SetMortarValue, which is given the rounds that are left after this shot.
    // When that returns false, the mortar's use ends and is scored.
    weapon->ConsumeShot();
    if (mortar->SetMortarValue(weapon->m_nClip)) return;
    SendMortarFireEnd(shot.m_nPlayer, mortar->GetIndex());
    WaveCreepMgr::GetInstance().OnMortarEndScore();
}

void WaveAirSupport::SendMortarFireEnd(std::uint8_t player, int mortar) {
    MessageWriter message = Pack(MSG_SC_MORTAR_FIRE_END);
    // By way of the signed byte, 255 goes out as -1 in 32 bits, while 3 stays 3.
    message.WriteBits(static_cast<std::uint32_t>(static_cast<std::int8_t>(player)), 32);
    message.WriteBits(static_cast<std::uint32_t>(mortar), 32);
    SendToClient(message, {});
    // Found by its user, so the object is only told while the mortar still counts as his.
    if (const CMountedMortar* const used = CMountedObjectMgr::GetInstance().FindMortarByUser(player))
        g_pServer->SendToObject(Pack(kObjectMessageDisable), {}, used->m_hObject);
}

/// The shells are the clients': they aim, count down and fly there.
bool WaveAirSupport::HasFiredMortar(std::uint8_t player) const {
    constexpr std::uint32_t kLongestFlight = 20000;
    const auto shot = player < m_LastShots.size() ? m_LastShots[player] : std::nullopt;
    return shot && g_pServer->Milliseconds() - *shot < kLongestFlight;
}

float GetMostMortarDamage() {
    // Stays 0 unless the script has a value for this kind of map; OnMortarFireRequest puts it into
    // the note of the launch.
    float damage = 0;
    GetScriptFloat(GetCurrentMapKind() == kMapKindOneWay ? "MortarOneWay" : "MortarNangpaLa", damage);
    return damage;
}
