// What all buffs share: their time, and what the clients hear of them.

#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "character/find_character.h"
#include "modes/wave/buffs/buff_manager.h"
#include "protocol/message_numbers.h"
#include "shell/globals.h"
#include "shell/senders.h"

CBuffBase::CBuffBase(std::uint32_t id, int kind, HOBJECT owner, HOBJECT target)
    : m_nBuffId(id), m_nKind(kind), m_hOwner(owner), m_hTarget(target) {
    // The slot is copied now, so that notices can still name the owner when his character is gone.
    // Without a character it stays kNoPlayer.
    if (const CCharacter* const character = FindCharacterById(owner)) m_nOwnerSlot = character->tCharacterIndex;
}

// AddBuff calls this for new and refreshed buffs alike and sets the duration and the interval
// afterwards, so the values of 1 last only until then.
bool CBuffBase::Reset() {
    m_bHold = false;
    m_fDuration = m_fRunInterval = 1;
    m_fElapsed = m_fRunElapsed = 0;
    m_fHoldTime = m_fHoldElapsed = m_fPostDelay = 0;
    return true;
}

// A hold stops both clocks, and even a requested stop waits until it is over. The end is tested
// before time is added, so a buff ends in the update after the one that used up its duration.
bool CBuffBase::Update(float seconds) {
    if (m_bHold) {
        UpdateHold(seconds);
        return false;
    }
    // The negated comparison also ends a buff whose duration is not a number.
    if (m_bStop || !(m_fElapsed < m_fDuration)) {
        End();
        return true;
    }
    m_fElapsed += seconds;
    // With an interval of 1 and steps of 0.5, the time reaches 1 in the second update and Run
    // follows in the third.
    if (m_fRunElapsed < m_fRunInterval)
        m_fRunElapsed += seconds;
    else
        Run();
    return false;
}

bool CBuffBase::UpdateHold(float seconds) {
    if (!m_bHold) return true;
    if (m_fHoldElapsed < m_fHoldTime) {
        m_fHoldElapsed += seconds;
        return false;
    }
    m_bHold = false;
    m_fHoldTime = m_fHoldElapsed = 0;
    return true;
}

// It just raises a flag, and Update does the ending. A buff that can't be dispelled refuses one
// mode, the death of its target.
bool CBuffBase::Dispel(HOBJECT target, int mode) {
    if (target != m_hTarget || (mode == kDispelTargetDied && !m_bDispellable)) return false;
    m_bStop = true;
    return true;
}

bool CBuffBase::Start() {
    SendToClient(MakeNotice(MSG_SC_BUFF_START), {});
    return Run();
}

bool CBuffBase::Run() {
    // The interval starts anew here. An override that returns without this line is called again in
    // the next update.
    m_fRunElapsed = 0;
    SendToClient(MakeNotice(MSG_SC_BUFF_RUN), {});
    return true;
}

bool CBuffBase::End() {
    SendToClient(MakeNotice(MSG_SC_BUFF_END), {});
    return true;
}

// Players and soldiers are looked up in different places, so m_bTargetIsAI must be set before the
// first notice is made.
CCharacter* CBuffBase::GetTargetObject() const {
    if (!m_bTargetIsAI) return FindCharacterById(m_hTarget);
    return g_pAIServerObjectManager ? g_pAIServerObjectManager->GetAIObjectByHandle(m_hTarget) : nullptr;
}

int CBuffBase::GetTargetSlot() const {
    const CCharacter* const target = GetTargetObject();
    return target ? target->tCharacterIndex : -1;
}

MessageWriter CBuffBase::MakeNoticeHead(std::uint32_t number) const {
    MessageWriter notice;
    notice.WriteBits(number, 16);
    notice.WriteBits(static_cast<std::uint32_t>(m_nKind), 16);
    notice.WriteBits(static_cast<std::uint32_t>(GetTargetSlot()), 8);
    notice.WriteBits(m_nOwnerSlot, 8);
    notice.WriteBits(m_nBuffId, 32);
    if (number == MSG_SC_BUFF_START) notice.WriteFloat(m_fDuration);
    notice.WriteBits(m_bTargetIsAI, 1);
    return notice;
}

MessageWriter CBuffBase::MakeNotice(std::uint32_t number) const {
    MessageWriter notice = MakeNoticeHead(number);
    notice.WriteObject(m_hTarget);
    return notice;
}
