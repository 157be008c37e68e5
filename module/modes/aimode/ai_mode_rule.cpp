/*
 * Carries a match against monsters from the start of the world to its release, and passes messages
 * on to those who handle them. Jump stands announce themselves through the round manager's
 * messages, and clients may then use only the stands in that list. Shots, missiles and waiting
 * part requests belong to one match and are dropped together at its start and its release.
 * Messages go on to the sub-systems even when this rule has handled them. Part requests are queued
 * here, but Update doesn't answer them: a rule built on this one has to call ProcessPartsRequests.
 */
#include "modes/aimode/ai_mode_rule.h"

#include "ai/manager/object_manager.h"
#include "ai/scripted/projectile.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/parts.h"
#include "data/weapon_bute.h"
#include "equipment/warheads.h"
#include "equipment/weapon.h"
#include "modes/aimode/ai_mode.h"
#include "modes/aimode/ai_mode_player.h"
#include "modes/tower_canyon/weapons/missile_agent.h"
#include "protocol/ai.h"
#include "protocol/object_messages.h"
#include "protocol/read_request.h"
#include "protocol/throwing.h"
#include "protocol/world_machines.h"
#include "rules/player_records.h"
#include "rules/rocket_launcher.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/jump_stand.h"

#include <algorithm>

namespace {

constexpr std::uint32_t kPartsDelay = 1000;       ///< milliseconds until a request is answered
constexpr std::size_t kMaxWaitingRequests = 256;  ///< in some modes nobody answers them

void ResetPlayer(std::uint8_t slot) {
    // The cast also skips an empty slot and a character of another class.
    if (auto* const player = dynamic_cast<AIModePlayerController*>(GetCharacterInSlot(slot))) player->ResetAIMode();
}

}  // namespace

bool CGameRule_AIMode::PlaysAlready(std::uint8_t player) {
    const RespawnInfo* const record = GetRespawnRecordOfSlot(player);
    return record && record->m_bInRound;
}

// Each match gets a missile agent of its own, so no missile is carried over from the last one.
AIModeMatch::AIModeMatch() : m_pMissiles(std::make_shared<AIModeMissileAgent>()) {}

template <>
GameRule& RuleObject<CGameRule_AIMode>() {
    // One instance serves the whole process, so what isn't part of AIModeMatch, like the jump
    // stands, has to be cleared by hand.
    static CGameRule_AIMode rule;
    return rule;
}

const char* CGameRule_AIMode::GetPlayerClass() { return "AIModePlayerController"; }

// --- The course of a match

void CGameRule_AIMode::OnWorldStarting() {
    // The handles belong to the level before. The stands of the new one enter the list when their
    // messages arrive.
    m_JumpStands.clear();
    WarheadRegistry::GetInstance().ReleaseAll();
}

void CGameRule_AIMode::OnPostStartWorld() { CreateSubSystems(); }

void CGameRule_AIMode::ForgetShots() {
    WarheadRegistry::GetInstance().ReleaseAll();
    m_pMissiles->RemoveAll();
    LevelList<ThrownThing>::ForEach([](ThrownThing& thing) { thing.Remove(); });
    // The requests hold handles of parts, and must not be answered in the next match.
    m_PartsRequests.clear();
}

void CGameRule_AIMode::ReleaseMatchObjects() { ForgetShots(); }

void CGameRule_AIMode::StartMatch() {
    // Fills the same variable as ReadSpecialRpgKnifeWeaponIndex, but from another script name, so
    // the later of the two reads counts.
    GetScriptInt("AI_SpecialRpgKnife_WeaponIndex", g_nSpecialRpgKnifeWeapon);
    ForgetShots();
    SendAIModeNotice(-1);
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot)
        if (const UserInfo& user = *GetUserInfoSlot(slot); user.bInUse && !user.bComputer) ResetPlayer(slot);
}

void CGameRule_AIMode::Update(float seconds) {
    WarheadRegistry::GetInstance().UpdateAll(seconds);
    m_pMissiles->RemoveArrived();
}

void CGameRule_AIMode::UpdateEx(AIServerObjectManager* manager, float seconds) {
    if (manager) manager->Update(seconds);
}

void CGameRule_AIMode::NotifyRegisteredObjects() {
    if (!g_pRoundMgr) return;
    // The notice goes out in the name of the round manager, which is why nothing happens without
    // one. HoldRegisteredObjects sends the same notice with level 0.
    SubSystemsObjectMessage(g_pRoundMgr->m_hObject, Pack(LevelNotice{.m_nLevel = GetRoomInfo()->nAILevel}));
}

void CGameRule_AIMode::HoldRegisteredObjects() {
    if (g_pRoundMgr) SubSystemsObjectMessage(g_pRoundMgr->m_hObject, Pack(LevelNotice{.m_nLevel = 0}));
}

// --- Players

void CGameRule_AIMode::LogInClient(HCLIENT client, std::uint8_t player) {
    SendAIModeNotice(-1);
    SubSystemsLogIn(client, player);
    // A player who is already in the round keeps his gauge and his charge when his client logs in
    // again.
    if (!PlaysAlready(player)) ResetPlayer(player);
    SendLoginMessage(player);
}

void CGameRule_AIMode::LogOutClient(HCLIENT client, std::uint8_t player) {
    SubSystemsLogOut(client, player);
    // A stand may have been removed since it was listed, so each handle is looked up before use.
    for (const HOBJECT object : m_JumpStands)
        if (JumpStand* const stand = FindJumpStand(object)) stand->RemoveUser(player);
}

void CGameRule_AIMode::SendLoginMessage(std::uint8_t player) {
    MessageWriter notice = Pack(MSG_SC_AI_INSERTCHARACTER_FLAG);
    // The slot is a byte here but takes 32 bits in the message; the width has to match what the
    // client reads.
    notice.WriteBits(player, 32);
    SendToClient(notice, {});
}

bool CGameRule_AIMode::SelectAnimation(CCharacter* character, int animation, std::uint8_t tracker) {
    return MayAnimateLauncher(character, animation, tracker);
}

// --- Messages

void CGameRule_AIMode::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    // The number is read from a copy, since the sub-systems below need the message from its
    // beginning.
    MessageReader body = message;
    switch (body.ReadBits(32)) {
        case kObjectMessageJumpStandAdded:
            // Takes out the sender's earlier entry along with stands that no longer exist, so a
            // stand that announces itself twice is still listed once.
            std::erase_if(m_JumpStands, [=](HOBJECT known) { return known == sender || !FindJumpStand(known); });
            if (FindJumpStand(sender)) m_JumpStands.push_back(sender);
            break;
        case kObjectMessageLaunchMissile: m_pMissiles->Launch(Unpack<LaunchMissileMessage>(body)); break;
    }
    SubSystemsObjectMessage(sender, message);
}

void CGameRule_AIMode::OnClientMessage(HCLIENT client, MessageReader message) {
    MessageReader body = message;
    // Client messages begin with a number of 16 bits, those between objects with one of 32.
    switch (body.ReadBits(16)) {
        case MSG_CS_JUMPSTAND_TRY_USE: OnJumpStandRequest(client, body, true); break;
        case MSG_CS_JUMPSTAND_END: OnJumpStandRequest(client, body, false); break;
        case MSG_CS_PARTS_REQ: OnPartsRequest(body); break;
        case MSG_CS_AI2MODE_TESLASHOT_FIRE: {
            const auto fire = ReadRequest<GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE>(body);
            auto* const player = dynamic_cast<AIModePlayerController*>(g_pCharacterMgr->GetCharacterByClient(client));
            // A request that can't be read, or a character of another class, is passed over; the
            // sub-systems still get the message.
            if (fire && player) player->OnExclusiveWeaponFire(*fire);
            break;
        }
        case MSG_CS_AIMODE_MISSILE_BOOM: m_pMissiles->OnMissileBoom(client, body); break;
    }
    SubSystemsClientMessage(client, message);
}

void CGameRule_AIMode::OnClientWarheadFire(HOBJECT player, MessageReader message) {
    WarheadRegistry::GetInstance().OnClientFire(player, message);
}

void CGameRule_AIMode::OnClientWarheadRemove(HOBJECT player, MessageReader message) {
    WarheadRegistry::GetInstance().OnClientBoom(player, message);
}

void CGameRule_AIMode::OnJumpStandRequest(HCLIENT client, MessageReader message, bool starts) {
    auto* const character = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacterByClient(client));
    const auto request = ReadRequest<GAMEPROTO_CS_JUMPSTAND_TRY_USE>(message);
    // The handle comes from the client, so it has to be one of the listed stands before anything
    // is looked up by it. Start and end use the same layout.
    if (!character || !request || !std::ranges::count(m_JumpStands, request->m_hStand)) return;
    JumpStand* const stand = FindJumpStand(request->m_hStand);
    if (!stand) return;
    // Only a start can be refused. An end is always carried out, or the player would stay in the
    // carry; the answer goes to his client alone.
    if (!starts || stand->CanThrow(*character)) {
        if (starts)
            stand->Throw(*character);
        else
            EndCarry(*character);
        SendToClient(Pack(starts ? MSG_SC_JUMPSTAND_USE : MSG_SC_JUMPSTAND_END,
                          GAMEPROTO_SC_JUMPSTAND_USE{.m_hUser = character->m_hObject}),
                     client);
        return;
    }
    // Reached only by a start that CanThrow has refused.
    const UserInfo& user = *GetUserInfoSlot(character->tCharacterIndex);
    if (user.bInUse)
        PrintLog(PrintLevel::Information, "[AI2] JumpStandTryUse Fail USN = %s, Name = %s",
                 std::to_string(user.nUserNumber), user.szUserCharname);
}

void CGameRule_AIMode::OnPartsRequest(MessageReader message) {
    // A full queue drops the new request and keeps the older ones.
    if (m_PartsRequests.size() >= kMaxWaitingRequests) return;
    PartsRequest request{.m_nArrival = g_pServer->Milliseconds()};
    // The order of the reads is that of the message: part, monster, model node, and last the
    // handle by which the part is looked up.
    request.m_nPartId = static_cast<std::int32_t>(message.ReadBits(32));
    request.m_nAIIndex = static_cast<std::int32_t>(message.ReadBits(32));
    request.m_nModelNode = static_cast<std::int32_t>(message.ReadBits(32));
    request.m_hPart = CParts::FindPartObject({message.ReadBits(32)}, request.m_nPartId, request.m_nAIIndex);
    if (request.m_hPart) m_PartsRequests.push_back(request);
}

void CGameRule_AIMode::ProcessPartsRequests() {
    const std::uint32_t now = g_pServer->Milliseconds();
    // Requests arrive in order of time, so the first one that is too young ends the loop. The
    // unsigned difference also holds when the clock wraps: from 0xFFFFFF00 to 0x300 it is 0x400,
    // or 1024 milliseconds, and the request is due.
    while (!m_PartsRequests.empty() && now - m_PartsRequests.front().m_nArrival >= kPartsDelay) {
        const PartsRequest& request = m_PartsRequests.front();
        SendToClient(Pack(MSG_SC_PARTS_ADD_ACK, GAMEPROTO_SC_ADD_PARTS_ACK{.m_hPart = request.m_hPart,
                                                                           .m_nAIIndex = request.m_nAIIndex,
                                                                           .m_nModelNode = request.m_nModelNode,
                                                                           .m_nPartId = request.m_nPartId,
                                                                           .m_nPartHandle = request.m_hPart.id}),
                     {});
        // Must follow the sending, because `request` refers to the element that is removed here.
        m_PartsRequests.pop_front();
    }
}
