// What clients and server call the things of a Kings match by number.
#pragma once

#include <cstdint>

enum KingsStage : int {
    kKingsNoStage,
    kKingsOpening,
    kKingsCommanderPreparation,
    kKingsCommanderFight,
    kKingsCommanderAnnouncement,
    kKingsChoice,
    kKingsRandomReveal,
    kKingsChoiceConfirmation,
    kKingsPreparation,
    kKingsMission,
    kKingsResult,
    kKingsSetEnd,
    kKingsPenalty,
    kKingsPenaltyResult,
    kKingsCommanderLost,
    kKingsCandidatePreparation,
    kKingsBlockerFight,
    kKingsBlockerAnnouncement,
    kKingsKingFight,
    kKingsNewCommander,
    kKingsKingAnnouncement,
    kKingsCoronation,
    kKingsTransition,
};

/// What a character is to the others.
enum KingsRole : std::uint8_t {
    kKingsNoRole,     ///< has left
    kKingsContender,  ///< fights, with too few points for a king
    kKingsWaiting,    ///< came during the match, and takes part from the next fight on
    kKingsCommander,  ///< chooses the missions
    kKingsFollower,   ///< has to do them
    kKingsSucceeded,  ///< a follower who has done it
    kKingsFailed,
    kKingsBlocker,  ///< fights the candidates
    kKingsCandidate,
    kKingsKing,
};

inline constexpr int kKingsOffers = 3;  ///< missions that the commander can choose from

/// In the table of cards, too.
enum MissionCardKind : int {
    kCardDefault,  ///< between the missions
    kCardGrenade,
    kCardThrowBomb,
    kCardSpecialAction,
    kCardMate,
    kCardC4Defuse,
    kCardThrowAxe,
    kCardGetItem,
    kCardShootFixedTarget,
    kCardShootFloatTarget,
    kCardDeathJump,
    kCardRockPaperScissors,
    kCardSpeedSpecialAction,
    kCardShootMoveTarget,
    kCardCubeCube,
    kCardRandom,  ///< becomes another one when it is chosen
    kCardMateJump,
    kCardShootNumberTarget,
    kCardLaserTrap,
};
inline constexpr int kMissionCardKinds = 19;

/// Kinds, by their rows in the table of objects. What the table has beside them belongs to it alone.
enum KingsObjectKind : int {
    kKingsObjectMate = 0,
    kKingsObjectC4 = 1,
    kKingsObjectThrownC4 = 2,
    kKingsObjectGetItem = 3,
    kKingsObjectFixedTarget = 4,
    kKingsObjectFloatTarget = 5,
    kKingsObjectDeathJump = 6,
    kKingsObjectRockPaperScissors = 7,
    kKingsObjectMateJump = 8,
    kKingsObjectFirstNumber = 9,  ///< fixed targets with the numbers 1 to 45
    kKingsObjectLastNumber = 53,
    kKingsObjectLaserTrap = 54,
};

/// What a mission can order.
enum OrderedMotion : int {
    kMotionNone,
    kMotionRun,
    kMotionRunBack,
    kMotionRunLeft,
    kMotionRunRight,
    kMotionWalk,
    kMotionCrouch,
    kMotionJump,
    kMotionDropGun,
    kMotionTakeSecondGun,
    kMotionTakeBlade,
    kMotionShoot,
    kMotionReload,
    kMotionStrike,
    kMotionThrow,
    kMotionShootSecondGun,
};
