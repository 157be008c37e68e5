#include "shell/senders.h"

#include "character/character_mgr.h"
#include "data/sound_bute.h"
#include "player/player_obj.h"
#include "protocol/game_end.h"
#include "protocol/notices.h"
#include "protocol/sender_notices.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"

#include <optional>

namespace {

constexpr std::uint8_t kGameEndReport = 9;  // to the server application

constexpr std::uint32_t kMaxReportedScore = 99999998;
constexpr std::uint32_t kEffectMessage = 10001;

std::uint32_t GetReportedAIScore(const CCharacter& character) {
    const auto score = static_cast<std::uint32_t>(TruncateToInt32(character.m_tScore[kScoreAIKillScore] * 0.1));
    return std::min(score, kMaxReportedScore);
}

void SendToOtherPlayers(MessageReader message, std::uint8_t excludedSlot) {
    for (const CCharacter* character : g_pCharacterMgr->GetSlots()) {
        if (!character || character->tCharacterIndex == excludedSlot) continue;
        if (const HCLIENT client = GetClientOf(character)) SendToClient(message, client);
    }
}

}  // namespace

HCLIENT GetClientOf(const CCharacter* character) {
    const auto* const player = dynamic_cast<const CPlayerObj*>(character);
    return player && player->m_nCharacterKind != kCharacterComputer ? player->m_hClient : HCLIENT{};
}

void SendToClient(MessageReader message, HCLIENT client, Delivery delivery) {
    if (client)
        g_pServer->SendToClient(message, client, delivery);
    else
        g_pServer->SendToAllClients(message, delivery);
}

void SendToPlayer(MessageReader message, HOBJECT player, Delivery delivery) {
    const CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(player);
    if (!character) return SendToClient(message, {}, delivery);
    if (character->GetUserSlotFlag()) return;
    if (const HCLIENT client = GetClientOf(character)) SendToClient(message, client, delivery);
}

void TellServerApp(std::uint8_t number) {
    MessageWriter message;
    message.WriteBits(number, 8);
    g_pServer->SendToServerApp(message);
}

void SendMessage51(std::uint8_t kind, int, float value, std::uint8_t extra) {
    SendToClient(Pack(MSG_SC_HELPMSG, GAMEPROTO_SC_HELPMSG{.m_nKind = kind, .m_fValue = value, .m_nExtra = extra}), {});
}

void SendMessage51Simple(std::uint8_t kind, float value, std::uint8_t extra) { SendMessage51(kind, 0, value, extra); }

void SendHPInfo(HOBJECT object, int health, std::uint8_t attackerSlot, bool hit, CCharacter* attacker,
                const DamageStruct* damage) {
    if (!IsAIGameType(GetGameType())) return;
    GAMEPROTO_SC_HPINFO info{.m_hObject = object, .m_nHealth = health, .m_nAttacker = attackerSlot, .m_bHit = hit};
    if (attacker) {
        const UserInfo* const user = GetUserInfoSlot(attacker->tCharacterIndex);
        if (user) info.m_nAttackerUser = user->nUserNumber;
        info.m_nAttackerScore = GetReportedAIScore(*attacker);
    }
    if (damage) {
        info.m_nHitNode = static_cast<std::uint8_t>(damage->m_nHitNode);
        info.m_nNoticeAmount = damage->m_nNoticeAmount;
        info.m_nNoticeKind = damage->m_nNoticeKind;
        info.m_bNoticeMark = damage->m_bNoticeMark;
        info.m_nNoticeFlags = damage->m_nNoticeFlags;
    }
    SendToClient(Pack(MSG_SC_HP_INFO, info), {});
    if (attacker) RuleHook_RacingHook77(attacker->m_hObject);
}

void SendPlaySound(std::string_view sound, HOBJECT object, std::uint8_t excludedSlot) {
    const std::optional<std::int16_t> number = FindSound(sound);
    if (!number) return;
    const MessageWriter message =
        Pack(MSG_SC_PLAYSOUND, GAMEPROTO_SC_PLAYSOUND{.m_nSound = *number, .m_hObject = object});
    if (excludedSlot == kNoPlayer)
        SendToClient(message, {});
    else
        SendToOtherPlayers(message, excludedSlot);
}

void SendPlaySoundAt(std::string_view sound, const LTVector& position, std::uint8_t excludedSlot) {
    const std::optional<std::int16_t> number = FindSound(sound);
    if (!number) return;
    GAMEPROTO_SC_PLAYSOUND notice{.m_nSound = *number, .m_vPosition = position};
    const MessageWriter message = Pack(MSG_SC_PLAYSOUND, notice);
    if (excludedSlot == kNoPlayer) return SendToClient(message, {});

    SendToOtherPlayers(message, excludedSlot);
    notice.m_nExcluded = excludedSlot;
    g_pServer->SendToSpectatingServer(Pack(MSG_SC_PLAYSOUND, notice));
}

void SendJumaBackSound(std::string_view sound, HOBJECT object, bool flag) {
    const std::optional<std::int16_t> number = FindSound(sound);
    if (!number) return;
    SendToClient(Pack(MSG_SC_JUMA_BACKSOUND,
                      GAMEPROTO_SC_JUMABACKSOUND{.m_nSound = *number, .m_hObject = object, .m_bFlag = flag}),
                 {});
}

void SendJumaElectricAttackEffect(std::int8_t value) {
    SendToClient(Pack(MSG_SC_JUMA_ELECTRICATTACK_EFFECT,
                      GAMEPROTO_SC_ELECTRICATTACKEFFECT{.m_nPlayer = static_cast<std::uint8_t>(value)}),
                 {});
}

void PlayClientFX(std::string_view effect, HOBJECT object, HOBJECT target, const LTVector* position,
                  const LTRotation* rotation, const LTVector* targetPosition, std::uint32_t flags) {
    LTVector place = position ? *position : LTVector{};
    LTRotation direction = rotation ? *rotation : LTRotation{};
    const bool isPlaced = object && !(flags & kClientFXOwnPosition)
                              ? g_pServer->GetPosition(object, place) && g_pServer->GetRotation(object, direction)
                              : position && rotation;
    if (!isPlaced) return PrintLogMsg(182, effect);

    MessageWriter message;
    message.WriteBits(kEffectMessage, 16);
    message.WriteString(effect);
    message.WriteBits(flags, 32);
    message.WritePosition(place);
    message.WriteRotation(direction);
    const bool hasTarget = target || targetPosition;
    message.WriteBits(hasTarget, 8);
    if (hasTarget) {
        LTVector targetPlace = targetPosition ? *targetPosition : LTVector{};
        if (target) g_pServer->GetPosition(target, targetPlace);
        message.WriteObject(target);
        message.WritePosition(targetPlace);
    }
    message.WriteBits(bool{object}, 8);
    if (object) message.WriteObject(object);
    message.WriteBits(0, 1);
    g_pServer->SendEffect(message, place);
}

void SendClientFXSimple(std::string_view effect, HOBJECT object, const LTVector* position, const LTRotation* rotation,
                        std::uint32_t flags) {
    PlayClientFX(effect, object, {}, position, rotation, nullptr, flags);
}

void WriteGameEndToMessage(MessageWriter& message, GAMEPROTO_SS_GAMEEND& report) { report.Write(message); }

void SendGameEndToClients(GAMEPROTO_SS_GAMEEND& report) {
    SendToClient(Pack(MSG_SC_GAMEEND, report), {});
    if (!g_pRoundMgr) return;
    g_pRoundMgr->m_bGameEndAlreadySent = true;
    g_pRoundMgr->m_pGameEndReport = std::make_unique<GAMEPROTO_SS_GAMEEND>(report);
}

void SendGameEndToServerApp(const GAMEPROTO_SS_GAMEEND& report) {
    g_pServer->SendToServerApp(PackImage(kGameEndReport, report.Image()));
    g_pServer->SetServerState(ServerState::RoundRunning, 0);
}
