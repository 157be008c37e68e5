// How long a character has stayed in a region that nobody may stay in: a count, a warning, then damage.

#include "character/character.h"
#include "character/find_character.h"
#include "protocol/notices.h"
#include "protocol/world.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"
#include "world/camping_region.h"

#include <utility>

namespace {

// Seconds.
constexpr float kLongCount = 20;
constexpr float kShortCount = 5;
constexpr float kWarning = 10;
constexpr float kLongestPause = 5;
constexpr float kDamageInterval = 1;

constexpr int kDamage = 3;

float GetTime() { return g_pRoundMgr ? g_pRoundMgr->m_fRoundTimeLeft : 0; }
// The round clock runs down, so time passed is the mark minus now: marked at 100 and read at 80
// gives 20 seconds.
float Since(float mark) { return mark - GetTime(); }

// Goes to all clients, with the player's index in it. Nothing is sent when the character can't be
// found.
void SendState(HOBJECT object, MessageNumber number, bool show, float secondsLeft) {
    const CCharacter* const character = FindCharacterById(object);
    if (!character) return;
    SendToClient(Pack(number,
                      GAMEPROTO_SC_DAMAGE_CAMPING_REGION_UI_VIEWWARNING{
                          .m_nPlayer = character->tCharacterIndex, .m_bShow = show, .m_fSecondsLeft = secondsLeft}),
                 {});
}

void SendDamage(HOBJECT object) {
    const CCharacter* const character = FindCharacterById(object);
    if (!character) return;
    SendToClient(Pack(MSG_SC_DAMAGE_CAMPING_REGION_UI_VIEWDAMAGE,
                      GAMEPROTO_SC_DAMAGE_CAMPING_REGION_UI_VIEWDAMAGE{.m_nPlayer = character->tCharacterIndex}),
                 {});
}

}  // namespace

void Damage_CampingRecord::Init(HOBJECT character) {
    *this = {};
    m_hCharacter = character;
}

void Damage_CampingRecord::OnRespawn() {
    // Has to come before Init, which forgets the flags that tell Reset what clients still show.
    if (m_bWarning || m_bDamaging) Reset();  // he has survived the last round
    Init(m_hCharacter);
    m_bLongCount = true;
    m_fStayMark = GetTime();
}

void Damage_CampingRecord::Reset() {
    if (m_bPaused) SendPause(false);
    // Neither idle nor counting means that a warning or damage is running, so there is something
    // to hide.
    if (!m_bIdle && !IsCounting()) SendWarning(false);
    Init(m_hCharacter);
    // If the character is still in the region, the next SetInside(true) counts as a new entry and
    // starts the short count.
    m_bInside = false;
    m_bIdle = true;
}

void Damage_CampingRecord::SetInside(bool inside) {
    // Only a change matters, so repeated calls with the same value are harmless to the counts.
    if (std::exchange(m_bInside, inside) == inside) return;
    if (!inside) {
        if (m_bIdle) return;
        if (IsCounting()) {
            // Leaving during a count drops it, and the next entry starts the short one. Once the
            // warning has begun, leaving only pauses it.
            m_bLongCount = m_bShortCount = false;
            m_bIdle = true;
        } else {
            m_bPaused = true;
            m_fPauseMark = GetTime();
        }
        return;
    }

    SendPause(false);
    if (std::exchange(m_bIdle, false)) {
        m_bShortCount = true;
        m_fEntryMark = GetTime();
    } else if (std::exchange(m_bPaused, false)) {
        const float pause = Since(m_fPauseMark);  // doesn't count
        // Marks are lowered because the clock runs down. A warning marked at 100, paused at 96 and
        // resumed at 93 moves to 97, so 4 seconds have passed, as before the pause.
        for (float* const mark : {&m_fStayMark, &m_fEntryMark, &m_fWarningMark, &m_fDamageMark}) *mark -= pause;
    }
}

int Damage_CampingRecord::Update() {
    if (m_bPaused) {
        // Five seconds outside end the whole matter. Until then each update sends the time left,
        // and no damage is dealt.
        if (Since(m_fPauseMark) >= kLongestPause)
            Reset();
        else
            SendPause(true);
        return 0;
    }

    int damage = 0;
    // Stands before the warning's end on purpose of order: the update that switches to damage
    // returns 0, and the first 3 points follow a second later.
    if (m_bDamaging && Since(m_fDamageMark) >= kDamageInterval) {
        SendDamage(m_hCharacter);
        // Counts from now, so a late update deals damage once and doesn't catch up on missed
        // seconds.
        m_fDamageMark = GetTime();
        damage = kDamage;
    }
    if (m_bWarning && Since(m_fWarningMark) >= kWarning) {
        m_bWarning = false;
        m_bDamaging = true;
        m_fDamageMark = GetTime();
        SendDamage(m_hCharacter);
        if (const CCharacter* const character = FindCharacterById(m_hCharacter))
            PrintLog(PrintLevel::Information, "[TURTLE TACTICS COUNTER] Apply Damage Start!!!!! : idx = %d, name = %s",
                     character->tCharacterIndex, character->GetName());
    } else if (m_bWarning) {
        SendWarning(true);
    }
    // A respawn allows 20 seconds, a later entry 5. StartWarning clears both flags, so this fires
    // once for each count.
    if ((m_bLongCount && Since(m_fStayMark) >= kLongCount) || (m_bShortCount && Since(m_fEntryMark) >= kShortCount))
        StartWarning();
    return damage;
}

void Damage_CampingRecord::StartWarning() {
    m_bLongCount = m_bShortCount = false;
    m_bWarning = true;
    m_fWarningMark = GetTime();
    SendWarning(true);
}

void Damage_CampingRecord::SendWarning(bool show) const {
    // Sends what is left of the 10 seconds: a warning marked at 90 shows 6 when the clock is at
    // 86.
    SendState(m_hCharacter, MSG_SC_DAMAGE_CAMPING_REGION_UI_VIEWWARNING, show, kWarning - Since(m_fWarningMark));
}

void Damage_CampingRecord::SendPause(bool show) const {
    SendState(m_hCharacter, MSG_SC_DAMAGE_CAMPING_REGION_UI_VIEWWARNINGPAUSE, show,
              kLongestPause - Since(m_fPauseMark));
}
