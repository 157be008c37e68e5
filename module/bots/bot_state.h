// What a bot remembers between two steps of its fights and of its ways. Both begin anew with each life.
#pragma once

#include "bots/move_path.h"
#include "engine/types.h"
#include "shell/timers.h"

/// How it moves. Its mover and its animations go by the same numbers.
enum class BotStance : int {
    Run = 0,
    Stand = 1,
    Walk = 2,
    Jump = 3,
    Crouch = 4,
    CrouchWalk = 5,
    None = 6,  ///< before its first step
};

enum class BotNoise { Footstep, Gunshot };

struct BotFight {
    HOBJECT m_hTarget;
    LTVector m_vTrackPosition;  ///< where it has last seen or heard somebody
    bool m_bFreeLook = true;    ///< it may look around while it walks
    int m_nBurstShots = 0;      ///< still to be fired
    int m_nAimError = 0;        ///< percent off its chance to hit
    TimeController m_ShotTimer;
    TimeController m_ReloadTimer;
    TimeController m_WeaponTimer;  ///< until the next weapon is in its hand
    int m_nNextSlot = 0;           ///< of that weapon
    int m_nShellsToLoad = 0;
    int m_nReloadState = -1;  ///< -1: the whole magazine at once
};

struct BotWalk {
    BotMovePath m_Path;
    int m_nPathIndex = 0;  ///< the point that it walks to; 0: none
    int m_nTargetPoint = -1;
    int m_nPreviousTargetPoint = -1;
    bool m_bOnPath = true;  ///< follows path points, and no way of its own
    LTVector m_vVelocity;
    LTVector m_vMoveDirection;  ///< over the ground, at its start to the current point
    float m_fRunSpeed = 970;
    float m_fHeightOffset = 0;  ///< below 0 while it crouches
    BotStance m_eStance = BotStance::None;
    BotStance m_eStanceBeforeJump = BotStance::None;
    BotStance m_eRequestedStance = BotStance::None;
    bool m_bSideStep = false;
    LTVector m_vSideStep;
    int m_nSidesTaken = 0;      ///< by others, since its last step
    int m_nBlocked = 0;         ///< steps
    bool m_bReplanned = false;  ///< its way was planned where it had left the mesh
};
