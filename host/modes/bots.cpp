/*
 * Keeps the playground's monsters in step with the bots that the server spawns and kills, and
 * reports grenades that went off. A respawn in a slot without a made-up player adds a monster, and
 * a death removes it. The reports count up a key that all copies for one explosion share.
 */
#include "host/modes/bots.h"

#include "protocol/player.h"
#include "protocol/throwing.h"

namespace host {

void Bots::HearEverybody(std::uint32_t number, MessageReader message) {
    if (number == MSG_SC_PLAYERRESPAWN) {
        const auto life = Read<GAMEPROTO_SC_PLAYERRESPAWN>(message);
        if (m_Ground.InSlot(life.m_nPlayer)) return;
        // Removes an entry left from an earlier life, so that the same object isn't listed twice.
        m_Ground.ForgetMonster(life.m_hPlayer);
        m_Ground.monsters.push_back({.object = life.m_hPlayer, .team = TeamOfSlot(life.m_nPlayer)});
    } else if (number == MSG_SC_PLAYERDIE) {
        m_Ground.ForgetMonster(Read<GAMEPROTO_SC_PLAYERDIE>(message).m_hVictim);
    }
}

/// Everybody sees a bot's grenade, and all of them report it.
void Bots::Explode(const LTVector& place, std::uint16_t weapon, std::uint8_t thrower) {
    constexpr int kFlashGrenade = 13;
    const GAMEPROTO_CS_GRENADEBOOM_INFO report{.m_nWeaponId = weapon,
                                               .m_nKind = weapon == kFlashGrenade,
                                               .m_nKey = ++m_nGrenades,
                                               .m_nThrower = thrower,
                                               .m_vPoint = place,
                                               .m_fRadius = m_Ground.Weapon(weapon).range};
    // A made-up thrower reports his own grenade alone; for any other thrower every player who is
    // inside does.
    for (const auto& player : m_Ground.players)
        if (player->IsInside() && (player->Slot() == thrower || !m_Ground.InSlot(thrower)))
            player->Say(MSG_CS_GRENADEBOOM_INFO, report);
}

namespace {

const ModeFor<WithBots<ModePlay>> kBots({kGameTypeBotDeathMatch, kGameTypeBotMixedMatch});

}  // namespace

}  // namespace host
