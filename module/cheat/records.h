// What the cheat checks keep about one player. `CPlayerObj` carries one record of each kind, in this order.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"
#include "shell/pace.h"

#include <array>
#include <bitset>
#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

struct hackInfo_t {
    int m_nOffences = 0;  ///< counted ones; each check says when it forgets them
};

/// Where a player was and how far he had come since the window began. Times are hundredths of a second by his client's
/// clock.
struct MoveSample {
    LTVector m_vPosition;
    std::uint32_t m_nTime = 0;
    float m_fDistance = 0;
    std::uint32_t m_nDuckTime = 0;
    float m_fDuckDistance = 0;
    bool m_bDuck = false;
};

struct speedHackInfo_t : hackInfo_t {
    float m_fSpeedLimit = 0;            ///< distance allowed in one second of the client
    float m_fCompensation = 0;          ///< a tenth of it
    float m_fAllowed = 0;               ///< the same distance with all that makes him faster
    std::uint32_t m_nAllowedTime = 0;   ///< clock, ms: when he was last allowed so much
    std::uint32_t m_nLastHostTime = 0;  ///< clock, ms
    bool m_bSettling = false;           ///< reports are skipped after a reset
    int m_nSettleCount = 0;
    int m_nTimeDiffCount = 0;
    std::uint16_t m_nLastWeapon = kNoWeapon;

    // The window. Of its samples only these matter, so a player who stands still costs nothing.
    int m_nSamples = 0;
    MoveSample m_Oldest;
    MoveSample m_Newest;
    int m_nDuckRun = 0;  ///< ducking samples in a row, up to the newest
    bool m_bDuckRunFound = false;
    MoveSample m_DuckRunEnd;  ///< newest sample of the last run that was long enough

    bool m_bKnockBack = false;  ///< was hit, may be thrown about
    bool m_bBoostZone = false;
    std::uint8_t m_nBoostCountdown = 0;  ///< reports
    bool m_bPassMap = false;
    bool m_bWeightless = false;  ///< was in a zone of other gravity and hasn't landed for good since
    bool m_bLandingWait = false;
    int m_nGroundCount = 0;
    int m_nMapMoveKind = -1;
    int m_nZeroTimeCount = 0;
    std::uint32_t m_nLastPacketTime = 0;  ///< clock, ms; 0 before the first
    float m_fUnitTime = 0;                ///< seconds
    int m_nUnitPackets = 0;
};

struct fullbagInfo_t : hackInfo_t {
    bool m_bFired = false;     ///< since the respawn
    bool m_bDropped = false;   ///< a weapon, since the respawn
    bool m_bFireSkip = false;  ///< shots are forgiven
    int m_nSkippedShots = 0;
};

struct sprayAbuseInfo_t : hackInfo_t {};

struct c4kitAbuseInfo_t : hackInfo_t {
    std::array<std::optional<std::uint32_t>, 2> m_Starts;  ///< clock, ms: of planting and of defusing
    bool m_bLoggedWithoutStart = false;
    std::uint16_t m_nPlantAnimation = 0;
};

struct knifeHackInfo_t : hackInfo_t {
    bool m_bPassMap = false;
    int m_nTwistedNecks = 0;
    float m_fCarried = 0;  ///< cm that a dash or a jump stand may have carried him since his last report
};

struct attackSpeedHackInfo_t : hackInfo_t {
    std::uint32_t m_nLastShot = 0;  ///< clock, ms; 0 before the first
    int m_nThrows = 0;
    std::vector<std::pair<std::uint16_t, Pace>> m_Shots;  ///< those that hurt, by the weapon's number
    Pace m_Kicks;
};

struct wallHackInfo_t : hackInfo_t {
    bool m_bClientCheck = false;
    bool m_bHostCheck = false;
    float m_fInterval = 0;  ///< seconds between two marked shots
    float m_fElapsed = 0;
    bool m_bArmed = false;               ///< the next shot is marked for the other clients
    bool m_bShotMarked = false;          ///< one was: now their answers count
    std::bitset<kMaxPlayers> m_Answers;  ///< who saw it go through a wall
};

struct damageHackInfo_t : hackInfo_t {
    bool m_bClientCheck = false;
    bool m_bHostCheck = false;
    std::uint8_t m_nLastChecker = 0;
    std::bitset<kMaxPlayers> m_PendingCheckers;  ///< asked about the current shot, not yet answered
    float m_fInterval = 0;                       ///< seconds until the next shot is sampled
    float m_fElapsed = 0;
    int m_nInvalidDamage = 0;
    int m_nOverRange = 0;
    int m_nOverRangeHuman = 0;
    bool m_bPassMap = false;
    int m_nTotalsMismatch = 0;
};

struct animHackInfo_t : hackInfo_t {
    std::array<std::uint32_t, 3> m_anDownStart{};  ///< animations from one to the other: the player lies down
    std::array<std::uint32_t, 3> m_anDownEnd{};
    std::uint32_t m_nRespawnTime = 0;  ///< clock, ms
    bool m_bArmed = false;             ///< a suspicious animation came soon after the respawn
    std::uint32_t m_nBanTime = 0;      ///< no shot for so many ms after a reload or weapon change; 0 for no ban
    std::uint32_t m_nBanStart = 0;
    int m_nBanSubCode = 0;           ///< 3 after a reload, 4 after a weapon change
    std::uint32_t m_nValidTime = 0;  ///< ms that the last reload takes; 0 once it is over
    std::uint32_t m_nValidStart = 0;
    std::uint32_t m_nReloadBegin = 0;           ///< clock, ms: of the first of several that follow each other at once
    std::uint16_t m_nReloadWeapon = kNoWeapon;  ///< its handle
};

struct escapeWarpHackInfo_t : hackInfo_t {
    struct Entry {
        LTVector m_vPosition;
        std::uint32_t m_nElapsed = 0;  ///< ms since the entry before
    };

    bool m_bPassMap = false;
    bool m_bStarted = false;
    int m_nPacketsSinceRespawn = 0;
    std::vector<Entry> m_History;      ///< oldest first; keeps its memory when it is emptied
    std::uint32_t m_nAccumulated = 0;  ///< ms of all entries
    std::uint32_t m_nSampleTime = 0;   ///< clock at the newest one
    bool m_bBoostZone = false;
    std::uint8_t m_nBoostCountdown = 0;  ///< reports
    LTVector m_vRespawnPos;
    std::optional<std::uint32_t> m_nRespawnTime;  ///< clock, ms; none once his distance from there was looked at
    bool m_bRespawnSkip = false;
    float m_fFallHeight = 0;    ///< where he was when he didn't fall yet
    bool m_bWarpReset = false;  ///< the server moved the player: the next report starts afresh
};

struct flashBangHackInfo_t : hackInfo_t {
    std::uint32_t m_nBlindSince = 0;  ///< clock, ms
    bool m_bBlind = false;
    bool m_bOverdue = false;
};

struct CheckUserPositionHackInfo_t : hackInfo_t {
    CheckUserPositionHackInfo_t() = default;
    CheckUserPositionHackInfo_t(const CheckUserPositionHackInfo_t&) = delete;
    CheckUserPositionHackInfo_t& operator=(const CheckUserPositionHackInfo_t&) = delete;
    ~CheckUserPositionHackInfo_t();  ///< removes the probe

    int m_nWallPasses = 0;
    int m_nFreezeMoves = 0;
    std::uint8_t m_nChecker = 0;  ///< only his answers count
    LTVector m_vRespawnPos;       ///< as the client acknowledged it
    LTVector m_vPreviousPos;
    LTVector m_vPosition;
    bool m_bClientCheck = false;
    bool m_bHostCheck = false;
    std::uint32_t m_nPassedPackets = 0;
    std::uint32_t m_nAirbornePackets = 0;
    bool m_bOnGround = true;
    float m_fTakeOffHeight = 0;
    // How much longer and higher than elsewhere one flies in the zones that he has been in since then; 0 before the
    // first.
    float m_fZoneRatio = 0;
    float m_fJumpRate = 0;
    HOBJECT m_hProbe;  ///< box that is swept along the way, never solid
    bool m_bSkip = false;
    std::uint8_t m_nSkipCount = 0;
    int m_nCrossChecks = 0;

    // Levitation
    float m_fLastHeight = 0;
    float m_fLastVerticalSpeed = 0;
    int m_nSameHeight = 0;  ///< reports in a row
    int m_nSameSpeed = 0;
    bool m_bPassMap = false;
    int m_nLevitations = 0;
    bool m_bLevitating = false;

    // Damage zone, as the client sent it
    bool m_bWallPassSkipMap = false;
    LTVector m_vZoneMin;
    LTVector m_vZoneMax;
    int m_nOutsideZone = 0;
    int m_nZoneVersion = 100;
    bool m_bZoneReceived = false;
    int m_nZonePacketsSkipped = 0;

    bool m_bPositionPassMap = false;  ///< no position check on this map
    bool m_bCrossCheckSkipMap = false;
    std::uint8_t m_nEventScene = 0;  ///< 1 while the client plays a scene
};

struct grenadeTypeHackInfo_t : hackInfo_t {};

struct earthHackInfo_t : hackInfo_t {
    std::uint8_t m_nChecker = kNoPlayer;
    bool m_bPassMap = false;
};

struct ItemAbuseInfo_t : hackInfo_t {};

struct HiddenHackInfo_t : hackInfo_t {
    float m_fHeartBeat = -1.0f;  ///< seconds, below 0 while it rests
    int m_nUnanswered = 0;
    int m_nMoveReports = 0;
    std::uint16_t m_nPendingValue = 65535;  ///< weapon or character asked about, 65535 for none
    int m_nHeartBeatsSinceCheck = 0;
    std::uint16_t m_nCheckKind = 0;  ///< 0 weapon, 1 character
};

struct GachaInfo_t : hackInfo_t {};

struct AutoAimInfo_t : hackInfo_t {
    float m_fBasePitch = 0;  ///< where he looks, as his client has told it so far
    float m_fBaseYaw = 0;
};

struct KnockBackInfo_t : hackInfo_t {
    int m_nWaiting = 0;            ///< hits whose acknowledgement is to come
    std::uint32_t m_nLastHit = 0;  ///< clock, ms
};

struct EditHackInfo_t : hackInfo_t {
    int m_nPickUps = 0;  ///< suspicious ones
    bool m_bSkip = false;
    LTVector m_vClientPos;  ///< in the last request to pick up a weapon
    int m_nDroppedWeaponAnswers = 0;
    std::bitset<kMaxPlayers> m_Accusers;  ///< whose answers have spoken against him
};

struct SoccerHackInfo_t : hackInfo_t {
    bool m_bGoal = false;  ///< the rule has accepted one: no catch distance until the next respawn
};
