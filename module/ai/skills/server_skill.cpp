/*
 * Carries a monster's skill from its start through its end and cool-down, and tells clients and
 * the shell's AI event object about it. Start goes through Skill::Start, which calls back into
 * SendUsedSkill; End begins the cool-down that IsReady checks before the next use. Forget cuts the
 * tie to the monster, so the methods that send something test m_pOwner first.
 */
#include "ai/skills/server_skill.h"

#include "ai/server_object.h"
#include "protocol/monster_notices.h"
#include "protocol/object_messages.h"
#include "protocol/skills.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

namespace {

constexpr std::uint32_t kLongestWait = 60000;  // ms

/// Clients see at whom it is aimed.
bool ShowsTarget(std::uint32_t type) {
    return IsOneOf(static_cast<int>(type), kSkillPlain6, kSkillLockOn, kSkillCharge, kSkillBurrowRespawn, kSkillLaser,
                   kSkillSwing, kSkillMultiLockOn, kSkillLockOn2, kSkillCharge2, kSkillAssassinCutNeck,
                   kSkillBigBearCannon, kSkillBigBearGatling);
}

// Players and monsters share one byte: a character goes out as its own index, a monster as its AI
// index plus 100, so monster 7 becomes 107. A monster as target is shown for the two BigBear types
// only; the other types send kNoPlayer for it.
std::uint8_t GetShownTarget(const AIServerObject& monster, std::uint32_t type) {
    constexpr int kFirstMonster = 100;
    BaseClass* const target = ShowsTarget(type) ? g_pServer->ObjectOf(monster.m_Target.m_hObject) : nullptr;
    if (!target) return kNoPlayer;
    if (monster.m_Target.m_eType == kAITargetCharacter) {
        const auto* const character = dynamic_cast<const CCharacter*>(target);
        return character ? character->tCharacterIndex : kNoPlayer;
    }
    const auto* const other = dynamic_cast<const AIServerObjectBase*>(target);
    const bool showsMonsters = type == kSkillBigBearCannon || type == kSkillBigBearGatling;
    return other && showsMonsters ? static_cast<std::uint8_t>(other->GetAIIndex() + kFirstMonster) : kNoPlayer;
}

template <class Message>
void TellEvents(const AIServerObject& monster, std::uint32_t type) {
    g_pServer->SendToObject(Pack(Message{.m_nSkill = static_cast<std::int32_t>(type)}), monster.m_hObject,
                            g_pSShell->m_hAIEventObject);
}

}  // namespace

bool ServerSkill::Reset() {
    Skill::Reset();
    TakeTimer(m_pCoolDownTimer);
    m_bCooling = false;
    return true;
}

void ServerSkill::Release() {
    Skill::Release();
    ReturnTimer(m_pCoolDownTimer);
}

bool ServerSkill::Start(bool announce) {
    if (!m_pOwner || !Skill::Start(announce)) return false;
    m_bCooling = false;
    TellEvents<SkillStartedMessage>(*m_pOwner, m_nType);
    // Not simply true: whatever the event sets off may already have ended the skill.
    return m_bActive;
}

// The cool-down runs and m_bActive is off before the event goes out, so its receivers find the
// skill ended. The owner may be gone afterwards, and overrides have to ask HasOwner again.
bool ServerSkill::End() {
    StartCoolDown();
    m_bActive = false;
    if (!m_pOwner) return true;
    if (m_pOwner->m_pCurrentSkill == this) m_pOwner->m_pCurrentSkill = nullptr;
    TellEvents<SkillEndedMessage>(*m_pOwner, m_nType);
    return true;
}

// Tells nobody and starts no cool-down. The timers stay until Release.
void ServerSkill::Forget() {
    if (m_pOwner && m_pOwner->m_pCurrentSkill == this) m_pOwner->m_pCurrentSkill = nullptr;
    m_pOwner = nullptr;
    m_bActive = false;
    m_bReleasePending = true;
}

void ServerSkill::StartCoolDown() {
    if (m_pCoolDownTimer) m_pCoolDownTimer->Start(m_nCoolDown);
    m_bCooling = true;
}

// m_bCooling keeps a timer that has not run yet from counting as a cool-down. Without a timer the
// skill is ready as soon as it is inactive.
bool ServerSkill::IsReady() {
    if (m_bActive || (m_bCooling && m_pCoolDownTimer && !m_pCoolDownTimer->m_bDone)) return false;
    m_bCooling = false;
    return true;
}

bool ServerSkill::HasWaitedTooLong() const {
    return m_bActive && m_pDurationTimer && g_pServer->Milliseconds() - m_pDurationTimer->m_nStart > kLongestWait;
}

// Doesn't end the skill itself: the next Skill::Update finds the timer done and calls End.
void ServerSkill::MarkTimeOver() {
    if (!m_pDurationTimer) return;
    m_pDurationTimer->m_fValue = 1;
    m_pDurationTimer->m_bDone = true;
}

bool ServerSkill::SendUsedSkill(HCLIENT client) {
    if (!m_pOwner) return false;
    // Only a notice to all picks a new target; a client that joins is told the present one. This
    // has to come before GetShownTarget reads it.
    if (m_nType == kSkillAssassinCutNeck && !client) m_pOwner->TargetNearestPlayer();
    const int index = m_pOwner->GetAIIndex();
    m_nAIIndex = static_cast<std::uint32_t>(index);
    const double power = double{GetRoomInfo()->fAIAttackBonus} + m_pOwner->m_AIData.nAttackDamage;
    GAMEPROTO_SC_USED_SKILL notice{.m_nTarget = GetShownTarget(*m_pOwner, m_nType),
                                   .m_nSkillType = static_cast<std::uint16_t>(m_nType),
                                   .m_vPosition = m_pOwner->CCharacter::GetPosition(),
                                   .m_nAIIndex = index,
                                   .m_nSkillId = static_cast<std::uint16_t>(m_nSkillId),
                                   .m_nAttackPower = TruncateToUInt16(power),
                                   .m_nSkillSet = static_cast<std::uint8_t>(m_pOwner->m_nCurrentSkillId),
                                   .m_bPhase = m_bPhaseFlag};
    SendToClient(Pack(MSG_SC_USED_SKILL, notice), client);
    return true;
}

bool ServerSkill::SendEndSkill() {
    if (!m_pOwner) return false;
    GAMEPROTO_SC_ENDSKILL notice;
    notice.m_nSkill = static_cast<std::int16_t>(m_nType);
    // The index from the last SendUsedSkill, so that clients get the same one for start and end.
    notice.m_nAIIndex = static_cast<std::int32_t>(m_nAIIndex);
    SendToClient(Pack(MSG_SC_END_SKILL, notice), {});
    return true;
}
