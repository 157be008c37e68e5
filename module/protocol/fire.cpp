/*
 * Trims the hit nodes that a client reports with its shot.
 */
#include "protocol/fire.h"

void GAMEPROTO_CS_CLIENTFIRE::WalkHitEntries() {
    // Differs from Bullets() when the count is too high: for 9, that gives all 8 bullets, while
    // this walks the first alone.
    const std::size_t count = m_nBulletCount > m_Bullets.size() ? 1 : m_nBulletCount;
    for (ClientBullet& bullet : std::span(m_Bullets).first(count)) {
        for (ClientHit& hit : bullet.Hits()) hit.m_nHitNode &= 0xFFFF;
    }
}
