#include "character/character.h"

#include "character/achievements.h"
#include "character/character_mgr.h"
#include "modes/wave/recv_damage_queue.h"
#include "protocol/player.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/camping_region.h"
#include "world/sub_zone.h"

REGISTER_CLASS(CCharacter);

CCharacter::CCharacter()
    : m_msgUpperAnim(std::make_unique<GAMEPROTO_SC_ANIM>()),
      m_msgLowerAnim(std::make_unique<GAMEPROTO_SC_ANIM>()),
      m_tCurrentRegion(std::make_unique<SubZoneProps>()),
      m_pAchieve(std::make_unique<CCharAchieve>()),
      m_RecvDamageQueue(std::make_unique<WaveRecvDamageQueue>()) {}

CCharacter::~CCharacter() {
    if (g_pCharacterMgr) g_pCharacterMgr->Forget(this);
}

void CCharacter::SendScoreBoardOnce() {
    m_bScoreBoard = true;
    m_nScoreBoardWait = 0;
    OnScoreInfoOnOff();
    m_bScoreBoard = false;
    m_nScoreBoardWait = 0;
}

// A record takes two entries: the id with the hits taken above it, then the hits.

WeaponUse CCharacter::GetWeaponUse(int bag, int targetSlot) const {
    const int entry = kScoreWeaponUse + 2 * (bag * 3 + targetSlot);
    const auto first = static_cast<std::uint32_t>(m_tScore.at(entry));
    return {static_cast<std::uint16_t>(first), static_cast<std::uint16_t>(first >> 16),
            static_cast<std::uint32_t>(m_tScore.at(entry + 1))};
}

void CCharacter::SetWeaponUse(int bag, int targetSlot, const WeaponUse& use) {
    const int entry = kScoreWeaponUse + 2 * (bag * 3 + targetSlot);
    m_tScore.at(entry) = static_cast<std::int32_t>(use.m_nWeaponId | std::uint32_t{use.m_nHitsTaken} << 16);
    m_tScore.at(entry + 1) = static_cast<std::int32_t>(use.m_nHits);
}
