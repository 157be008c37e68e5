/*
 * Packs events of the match into messages and sends them to everybody, to one player or to
 * everybody but one. An empty client stands for everybody, which is why the helpers check a client
 * before they send to it. Recipients are found through the slots of g_pCharacterMgr, so that
 * manager has to exist first. The sound senders look up a number by name and send nothing when
 * there is none. Health notices go out in AI modes only.
 */
#include "character/senders.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "data/sound_bute.h"
#include "protocol/match_course.h"
#include "protocol/notices.h"
#include "protocol/sender_notices.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

namespace {

// A tenth of kMaxAIScore, as the score is reported in tenths.
constexpr std::uint32_t kMaxReportedScore = 99999998;

std::uint32_t GetReportedAIScore(const CCharacter& character) {
    // The last digit is dropped, not rounded: 1239 is reported as 123.
    const auto score = static_cast<std::uint32_t>(TruncateToInt32(character.m_tScore[kScoreAIKillScore] * 0.1));
    return std::min(score, kMaxReportedScore);
}

void SendToOtherPlayers(MessageReader message, std::uint8_t excludedSlot) {
    for (const CCharacter* character : g_pCharacterMgr->GetSlots()) {
        if (!character || character->tCharacterIndex == excludedSlot) continue;
        // A character without a client is skipped; sending with the empty client would reach
        // everybody, the excluded player too.
        if (const HCLIENT client = GetClientOf(character)) SendToClient(message, client);
    }
}

}  // namespace

void SendToPlayer(MessageReader message, HOBJECT player, Delivery delivery) {
    const CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(player);
    // A handle that belongs to no character sends the message to everybody. A computer player gets
    // nothing, and neither does a character without a client.
    if (!character) return SendToClient(message, {}, delivery);
    if (character->IsComputerPlayer()) return;
    if (const HCLIENT client = GetClientOf(character)) SendToClient(message, client, delivery);
}

void SendAliveStates() {
    GAMEPROTO_SC_PLAYERALIVESTATE states;
    // The place in the array is the slot number, and an empty slot is reported as not alive. The
    // array needs room for as many entries as there are slots.
    std::ranges::transform(g_pCharacterMgr->GetSlots(), states.m_bPlayers.begin(),
                           [](const CCharacter* character) { return character && character->IsAlive(); });
    SendToClient(Pack(MSG_SC_PLAYERALIVESTATE, states), {});
}

// Attacker and damage may both be null; their fields then keep the defaults of the message. The
// attacker's slot is passed separately and is sent even without the character.
void SendHPInfo(HOBJECT object, int health, std::uint8_t attackerSlot, bool hit, CCharacter* attacker,
                const DamageStruct* damage) {
    if (!IsAIGameType(GetGameType())) return;
    GAMEPROTO_SC_HPINFO info{.m_hObject = object, .m_nHealth = health, .m_nAttacker = attackerSlot, .m_bHit = hit};
    if (attacker) {
        const UserInfo* const user = GetUserInfoSlot(attacker->tCharacterIndex);
        // The score is reported even if the slot has no user.
        if (user) info.m_nAttackerUser = user->nUserNumber;
        info.m_nAttackerScore = GetReportedAIScore(*attacker);
    }
    if (damage) {
        info.m_nNoticeShot = damage->m_nNoticeShot;
        info.m_nNoticeAmount = damage->m_nNoticeAmount;
        info.m_nNoticeKind = damage->m_nNoticeKind;
        info.m_bNoticeMark = damage->m_bNoticeMark;
        info.m_nNoticeFlags = damage->m_nNoticeFlags;
    }
    SendToClient(Pack(MSG_SC_HP_INFO, info), {});
    if (attacker) RuleHook_RacingHook77(attacker->m_hObject);  // sends him his points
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

    // Players get the message packed above, which names no excluded slot because he is left out of
    // the sending itself.
    SendToOtherPlayers(message, excludedSlot);
    notice.m_nExcluded = excludedSlot;
    // The spectating server gets one copy for all its viewers, so the excluded slot has to travel
    // in it. The notice is packed again because the first message was made before the slot was
    // set.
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
    // The sign is lost on the way: -1 is sent as 255.
    SendToClient(Pack(MSG_SC_JUMA_ELECTRICATTACK_EFFECT,
                      GAMEPROTO_SC_ELECTRICATTACKEFFECT{.m_nPlayer = static_cast<std::uint8_t>(value)}),
                 {});
}
