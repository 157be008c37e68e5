/*
 * Adapts a player to a match with a VIP, who is no player but can hit and kill like one. Client
 * requests for the VIP's object go to its manager, and the attacker lookup and death notice take
 * the VIP into account. A player who has escaped is spared some kinds of damage until he respawns.
 */
#include "modes/arcade/escape/player.h"

#include "character/damage_types.h"
#include "character/find_character.h"
#include "modes/arcade/escape/vip.h"
#include "modes/arcade/escape/vip_manager.h"
#include "player/dispatch.h"
#include "protocol/ai.h"
#include "protocol/player.h"
#include "protocol/skills.h"
#include "shell/class_registration.h"

REGISTER_CLASS(GamePlayer_EscapeTeamMatch);

namespace {

constexpr ClientRequest kRequests[] = {
    {MSG_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ, Answer<&GamePlayer_EscapeTeamMatch::OnVipAddReq>,
     kReportBroken | kCheckSequence},
};

}  // namespace

void GamePlayer_EscapeTeamMatch::OnMessage(HOBJECT sender, MessageReader message) {
    // Reading goes on in a copy, so that the base class gets an unhandled message from its
    // beginning, number included.
    MessageReader body = message;
    const auto number = static_cast<std::uint16_t>(body.ReadBits(16));
    if (!HandleRequest(kRequests, *this, number, body)) FindablePlayer::OnMessage(sender, message);
}

void GamePlayer_EscapeTeamMatch::OnVipAddReq(const GAMEPROTO_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ& request) {
    // Without a manager the request goes unanswered.
    if (AIVipServerObjectManager* const manager = GetVipManager())
        manager->QueueObjectForClient(m_hClient, request.m_nAIIndex);
}

void GamePlayer_EscapeTeamMatch::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    FindablePlayer::Respawn(nano, option, respawnCode);
    // A new life can be hit by everything again.
    m_bEscaped = false;
}

const FightSteps& GamePlayer_EscapeTeamMatch::GetFightSteps() const {
    // Static, because a reference to it is returned.
    static constexpr FightSteps kSteps{.m_bHitBoxes = false,
                                       .m_bCountsShots = false,
                                       .m_bHitsMonsters = true,
                                       .m_bKicksReloading = true,
                                       .m_bCampingRegions = false,
                                       .m_bMarksLastKill = false,
                                       .m_bForSpectators = false};
    return kSteps;
}

bool GamePlayer_EscapeTeamMatch::RefusesHit(HOBJECT /*attacker*/, const DamageStruct& hit) {
    // Other kinds of damage still reach somebody who has escaped.
    return m_bEscaped && IsOneOf(hit.m_eDamageType, kDamageShot, kDamageExplosion);
}

CCharacter* GamePlayer_EscapeTeamMatch::FindAttacker(HOBJECT attacker) {
    // Players come first, and the VIP is looked up just when none has this object. The result is
    // null if it belongs to neither.
    CCharacter* const player = FindCharacterById(attacker);
    AIVipServerObject* const vip = player ? nullptr : FindVip();
    return vip && vip->m_hObject == attacker ? vip : player;
}

void GamePlayer_EscapeTeamMatch::DescribeDeath(const CCharacter* killer, GAMEPROTO_SC_PLAYERDIE& notice) {
    // The VIP is named by its AI index. For another killer, or none, the notice stays as the
    // caller filled it.
    if (const auto* const vip = dynamic_cast<const AIVipServerObject*>(killer))
        notice.m_nAttacker = static_cast<std::uint8_t>(vip->GetAIIndex());
}

/// The VIP tells it himself with each hit.
void GamePlayer_EscapeTeamMatch::TellMonsterHealth(const CCharacter& /*attacker*/, GAMEPROTO_SC_HPINFO_AI& /*notice*/) {
}
