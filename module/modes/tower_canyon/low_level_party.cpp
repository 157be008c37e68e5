/*
 * Decides whether beginners and veterans play together, gives each player his role and a beginner
 * his extra life. Evaluate goes over the players twice, because no role is known before the whole
 * party has been seen.
 */
#include "modes/tower_canyon/low_level_party.h"

#include "modes/tower_canyon/player.h"
#include "protocol/message_class.h"
#include "rules/participants.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <utility>

namespace {

constexpr int kHighestBeginner = 10, kLowestVeteran = 20;
constexpr int kNobody = -1;  ///< several test clients can have this number

// The slot must have user info, as the pointer is used at once.
const UserInfo& GetUser(const CCharacter& player) { return *GetUserInfoSlot(player.tCharacterIndex); }

void GiveExtraLife(CAI3Base_PlayerController& player) {
    player.m_nExtraLife = 1;
    MessageWriter notice = Pack(MSG_SC_AI3_PLAYER_LOWLEVELPARTY_BASELIFE);
    notice.WriteBits(player.tCharacterIndex, 8);
    notice.WriteBits(static_cast<std::uint32_t>(player.m_nBaseLife + 1), 32);
    SendToClient(notice, {});
}

void TellRole(const CAI3Base_PlayerController& player) {
    MessageWriter notice = Pack(MSG_SC_AI3_PLAYER_LOWLEVELPARTY_ACTIVE);
    notice.WriteBits(player.tCharacterIndex, 8);
    notice.WriteBits(static_cast<std::uint32_t>(player.m_nPartyRole), 8);
    g_pServer->SendToClient(notice, player.m_hClient, Delivery::Guaranteed);
}

}  // namespace

void CAI3LowLevelPartySystem::Evaluate(int leaver) {
    bool hasBeginner = false, hasVeteran = false;
    ForEachPerson(PlaysInMatch, [&](const CCharacter& player) {
        if (player.tCharacterIndex == leaver) return;
        hasBeginner |= GetUser(player).nPVLevel <= kHighestBeginner;
        hasVeteran |= GetUser(player).nPVLevel >= kLowestVeteran;
    });
    // Levels 8 and 25 make such a party, 8 and 15 don't. Somebody from 11 to 19 gets no role in
    // either case.
    const bool isLowLevelParty = hasBeginner && hasVeteran;
    ForEachPerson<CAI3Base_PlayerController>(PlaysInMatch, [&](CAI3Base_PlayerController& player) {
        const int level = GetUser(player).nPVLevel;
        player.m_nPartyRole = !isLowLevelParty            ? kNone
                              : level <= kHighestBeginner ? kBeginner
                              : level >= kLowestVeteran   ? kVeteran
                                                          : kNone;
        if (player.m_nPartyRole == kBeginner) {
            // A beginner whose flag is already set leaves here, so a further call neither gives
            // the life nor sends the notice again.
            if (std::exchange(player.m_bExtraLife, true)) return;
            const int number = GetUser(player).nUserNumber;
            // The set remembers user numbers, so one who comes back as a new character gets no
            // second life. The shared number skips it, or only the first test client would be
            // helped.
            if (number == kNobody || m_Helped.insert(number).second) GiveExtraLife(player);
        }
        TellRole(player);
    });
}
