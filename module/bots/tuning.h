// How bots of one level play with weapons of one class: a row of host table 89, or 102 in the matches of squads.
#pragma once

#include <array>

/// What the tables don't say is 0. Where there are two values, a bot draws between them each time.
struct BotTuning {
    // Times in ms, distances in cm, chances in percent.
    int m_nReadyDelayMin = 0;  ///< from seeing an enemy to the attack
    int m_nReadyDelayMax = 0;
    int m_nFireRestMin = 0;  ///< between two bursts
    int m_nFireRestMax = 0;
    int m_nBurstLengthMin = 0;  ///< shots
    int m_nBurstLengthMax = 0;
    int m_nAttackPeriodMin = 0;  ///< until it thinks about its way to attack again
    int m_nAttackPeriodMax = 0;

    int m_nHitChanceDistance = 0;
    float m_fHitChanceBase = 0;
    int m_nAimError = 0;                     ///< once the target has moved
    std::array<int, 3> m_anHitPartWeight{};  ///< head, body, legs

    float m_fSightRange = 0;
    int m_nViewAngle = 0;  ///< degrees to either side
    float m_fHearingRange = 0;
    float m_fEngageRange = 0;
    float m_fAttackRange = 0;
    int m_nTrackChance = 0;  ///< that it follows an enemy out of sight
    int m_nTrackTime = 0;

    std::array<int, 5> m_anAttackKindWeight{};
    int m_nWalkPathChanceBonus = 0;
    int m_nJumpPathChanceBonus = 0;
    int m_nCrouchChance = 0;
    int m_nGrenadeChangeChanceBonus = 0;
    bool m_bFastDefuse = false;
};
