#include "ai/skills/laser_tools.h"

#include "ai/server_object.h"
#include "ai/skills/skill_routines.h"
#include "character/find_character.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

#include <algorithm>
#include <cmath>

bool HasPassed(std::uint32_t start, std::int64_t span) {
    const std::uint32_t elapsed = g_pServer->Milliseconds() - start;
    return elapsed > std::max<std::int64_t>(span, 0);
}

// ---- Players

LivingPlayers::LivingPlayers(int lastSlot) {
    for (int slot = kFirstAIModeSlot; slot <= lastSlot; ++slot)
        if (CCharacter* const player = GetCharacterInSlot(slot); IsAliveTarget(player)) m_Players[m_nCount++] = player;
}

CCharacter* LivingPlayers::Draw() {
    if (m_nCount == 0) return nullptr;
    const auto drawn = m_Players.begin() + Rand() % static_cast<int>(m_nCount);
    CCharacter* const player = *drawn;
    std::move(drawn + 1, m_Players.begin() + static_cast<std::ptrdiff_t>(m_nCount--), drawn);
    return player;
}

void LivingPlayers::KeepBelow(float height) {
    const auto end = std::remove_if(m_Players.begin(), m_Players.begin() + static_cast<std::ptrdiff_t>(m_nCount),
                                    [&](CCharacter* player) { return !(player->GetPosition().y < height); });
    m_nCount = static_cast<std::size_t>(end - m_Players.begin());
}

// ---- Beams

bool BeamHitsSphere(const LTVector& origin, const LTVector& through, const LTVector& centre, float radius) {
    constexpr float kBeamLength = 50000;
    const LTVector direction = Normalized(through - origin);
    if (direction == LTVector{}) return false;
    const LTVector way = centre - origin;
    const float nearest = DotProduct3(way, direction);  // how far along the beam it passes the centre
    const float rest = radius * radius - VectorLengthSqr(way - direction * nearest);
    if (!(rest >= 0)) return false;
    const float half = std::sqrt(rest);
    const auto isOnBeam = [](float place) { return place > 0 && place < kBeamLength; };
    return isOnBeam(nearest - half) || isOnBeam(nearest + half);
}

void ExposeToBeam(const AIServerObject& owner, const CCharacter& victim, float& exposure, float gain) {
    constexpr float kPortion = 10;
    exposure += gain;
    if (!(exposure > kPortion)) return;
    exposure -= kPortion;
    ApplyArenaHit(owner.m_hObject, victim.m_hObject, kPortion);
}
