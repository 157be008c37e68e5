// What the events of a map do. Each action is a function; event_actions.cpp says which number it has.
#pragma once

#include "ai/level/event_info.h"

#include <string>
#include <string_view>

struct EventRun {
    const AIEventInfo& m_Event;
    HOBJECT m_hSender;       ///< the object that runs the map's events
    HCLIENT m_hClient;       ///< the player whom it is for; null: everybody
    bool m_bReplay = false;  ///< he has joined, and is only told what the others know

    const std::string& Text(std::size_t index) const { return m_Event.m_strParam[index]; }
    int Number(std::size_t index) const;
    float Real(std::size_t index, float otherwise) const;  ///< `otherwise` for a text that is no number
    LTVector Vector(std::size_t index) const;

    /// Who gets a message that is for all players.
    HCLIENT Everybody() const { return m_bReplay ? m_hClient : HCLIENT{}; }
};

void RunEventAction(const EventRun& run);

/// Which effect, sound or light it changes; empty where all events of an action change the same.
std::string GetEventSubject(const AIEventInfo& event);

enum EventActionNumber : std::int32_t {
    kActionTellTargets = 1,
    kActionControlAI = 2,
    kActionEffect = 6,
    kActionSound = 7,
    kActionTimeLapse = 8,
    kActionGrayScreen = 9,
    kActionStageLights = 10,
    kActionOverlay = 11,
    kActionChain = 12,  ///< does nothing itself
    kActionSwitches = 13,
    kActionDelay = 14,  ///< only its delay runs
    kActionZones = 16,
    kActionDestroy = 18,
    kActionBoxes = 26,
    kActionSkyBox = 30,
    kActionBackground = 31,
    kActionTrackMusic = 38,
};

/// Variants of kActionControlAI whose first text can be the name of an object.
enum PlacingVariant : std::int32_t {
    kCallAI = 2100,  ///< the number of another monster, too
    kPlaceAI = 2101,
};

/// Variants that last, until another one for the same effect or sound.
enum LastingVariant : std::int32_t {
    kEffectRepeating = 2004,
    kSoundLooping = 2104,
    kSoundChangeVolume = 2107,
    kSlowMotionOn = 2301,
    kLightProperties = 2405,
    kOverlayOn = 2501,
    kGrayOn = 2601,
};
/// Variants that end them.
enum EndingVariant : std::int32_t {
    kEffectOff = 2005,
    kSoundStop = 2105,
    kSoundFade = 2106,
    kSlowMotionOff = 2302,
    kLightStop = 2404,
    kOverlayOff = 2502,
    kGrayOff = 2602,
    kSkyBoxOff = 4601,
    kTrackStop = 0,
};

/// Whole numbers with commas between them, as far as the system reads such a list.
std::vector<std::int32_t> ParseShortList(std::string_view text);
/// The same with a 0 for each place without a text: one at least.
std::vector<std::int32_t> ParseEveryPlace(std::string_view text);

// Monsters: event_actions_ai.cpp

void ResetAIAnimations(const EventRun& run);
void ControlAI(const EventRun& run);
void SendAIToPoint(const EventRun& run);
void AddAIPath(const EventRun& run);
void OpenTransport(const EventRun& run);
void AddPatrolRoute(const EventRun& run);

// The level and the players in it: event_actions_level.cpp

void TellTargets(const EventRun& run);
void StartCameraShot(const EventRun& run);
void ShowEffect(const EventRun& run);
void TellSwitches(const EventRun& run);
void ChangeZones(const EventRun& run);
void DestroyTargets(const EventRun& run);
void ArmBombs(const EventRun& run);
void RenewBoxes(const EventRun& run);
void FreeTackles(const EventRun& run);
void FreeRoundKicks(const EventRun& run);
void FlyHelicopter(const EventRun& run);
void BoostRacers(const EventRun& run);
void BreakBossObjects(const EventRun& run);

// What clients show: event_actions_screen.cpp

void ShowEventText(const EventRun& run);
void PlayEventSound(const EventRun& run);
void ChangeTimeScale(const EventRun& run);
void ShowGrayScreen(const EventRun& run);
void ChangeStageLights(const EventRun& run);
void ShowOverlay(const EventRun& run);
void ShowImage(const EventRun& run);
void ChangeSoundPreset(const EventRun& run);
void Flash(const EventRun& run);
void ShakeCamera(const EventRun& run);
void ShowSkyBox(const EventRun& run);
void ChangeBackground(const EventRun& run);
void PlayTrackMusic(const EventRun& run);
void StartCutScene(const EventRun& run);
