// What single modes hang on a character: the soccer ball and lists of buffs.

#include "character/character.h"
#include "modes/arcade/soccer.h"
#include "modes/wave/buffs/buff_manager.h"
#include "protocol/items.h"
#include "shell/senders.h"

#include <algorithm>

void CCharacter::DropSoccerBall(bool lost, HCLIENT client) {
    if (!IsSoccerMap() || !m_bHoldsSoccerBall) return;
    const HOBJECT ball = GetSoccerBall();
    if (!ball) return;
    // Read once, so that the ball is placed exactly where the clients are told it lies.
    const LTVector position = GetPosition();
    PlaceSoccerBall(tCharacterIndex, position);
    // A lost ball stays where it was put; otherwise it is kicked the way the character faces.
    if (!lost) KickSoccerBall(m_rRotation);
    SendToClient(Pack(MSG_SC_SOCCER_DROP_BALL, GAMEPROTO_SC_SOCCER_DROP_BALL{.m_hBall = ball,
                                                                             .m_vPosition = position,
                                                                             .m_rRotation = m_rRotation,
                                                                             .m_nKind = lost,
                                                                             .m_nPlayer = tCharacterIndex}),
                 client);
    m_bHoldsSoccerBall = false;
}

void CCharacter::RemoveBuffById(std::uint16_t weaponId) {
    // Only the first entry with this id goes. If the id stands in the list twice, HasBuffId still
    // finds it afterwards.
    if (const auto place = std::ranges::find(m_lstBuffIds, weaponId); place != m_lstBuffIds.end())
        m_lstBuffIds.erase(place);
}

bool CCharacter::HasBuffId(std::uint16_t weaponId) const {
    return std::ranges::find(m_lstBuffIds, weaponId) != m_lstBuffIds.end();
}

CBuffBase* CCharacter::FindFlagBuff(int kind) {
    for (const FlagBuff& entry : m_lstFlagBuffs) {
        // The list holds ids, not pointers, so a buff that the manager no longer finds is passed
        // over.
        CBuffBase* const buff = CBuffManager::GetInstance().FindBuffById(entry.m_nBuff);
        if (buff && buff->m_nKind == kind) return buff;
    }
    return nullptr;
}

// Both the flag and the kind have to match. Only the list entry is removed; the buff itself is
// handed to the caller as it is.
CBuffBase* CCharacter::TakeFlagBuff(std::uint32_t flag, int kind) {
    for (auto entry = m_lstFlagBuffs.begin(); entry != m_lstFlagBuffs.end(); ++entry) {
        CBuffBase* const buff =
            entry->m_nFlag == flag ? CBuffManager::GetInstance().FindBuffById(entry->m_nBuff) : nullptr;
        if (!buff || buff->m_nKind != kind) continue;
        // Erasing ends the use of this iterator, which is why the buff was looked up before and
        // the loop is left at once.
        m_lstFlagBuffs.erase(entry);
        return buff;
    }
    return nullptr;
}
