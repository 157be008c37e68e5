// Small steps of a fight that not every mode has. A mode's characters say so by an answer of their own to
// `CCharacter::GetFightSteps`; larger steps are virtual operations of CCharacter, CPlayerObj and PlayerShot.
#pragma once

struct FightSteps {
    // What he does.
    bool m_bHitBoxes = true;         ///< the damage sums and hit boxes that his client reports are checked
    bool m_bCountsShots = true;      ///< his shots and hits are counted for the match
    bool m_bHitsMonsters = false;    ///< in every game type, not only in matches against them
    bool m_bKicksReloading = false;  ///< also while another weapon is being reloaded
    bool m_bThrowsAxes = false;      ///< in every room, not only in those for axes

    // What happens to him.
    bool m_bCampingRegions = true;
    bool m_bTimedModifier = false;  ///< `m_tTimedModifier` counts in every game type
    bool m_bMarksLastKill = true;   ///< whoever kills the last one of his team is remembered

    bool m_bForSpectators = true;  ///< the spectating server hears of his shots, kicks and damage, and where he dies
};
