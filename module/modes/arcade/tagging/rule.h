// The tagging mode. Who is shot only goes down, and anybody may help him up for a while. Somewhere lies a GPS that
// calls bombers: once somebody has picked it up, they come after a while to where it is then, or where it was planted.
#pragma once

#include "modes/arcade/counted_users.h"
#include "protocol/game_end.h"
#include "rules/game_rule.h"
#include "shell/numbers.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <optional>

struct TaggingMatch {
    bool m_bGpsActive = false;   ///< somebody has picked it up in this round
    bool m_bGpsExpired = false;  ///< its time is over. A planted bomb clears this, and so does the end of a round
    bool m_bGpsSpotted = false;
    bool m_bBombScene = false;  ///< the bombers are on their way
    std::uint8_t m_nBombWinner = kNoTeam;
    bool m_bRunByBomb = false;  ///< it was planted
    LTVector m_vBomb;
    TimeController m_GpsCountdown;
    TimeController m_StartDelay;  ///< nobody sees the place of the GPS before

    std::uint16_t m_nGps = kNoWeapon;
    HOBJECT m_hGpsSpot;
    int m_nGpsSpot = 0;
    std::uint8_t m_nGpsHolder = kNoPlayer;
    LTVector m_vGpsDropped;                     ///< where it was when it fell
    std::array<std::int32_t, 3> m_anOneTime{};  ///< keys of this round's pick-ups

    CountedUsers m_CountedUsers;  ///< whose the next two are
    std::array<std::uint8_t, kMaxPlayers> m_anPickUps{};
    std::array<std::uint8_t, kMaxPlayers> m_anBombRuns{};

    // Of the whole match, for its report.

    std::array<ReportedTaggingTeam, 2> m_Teams;
    std::uint16_t m_nKnockDowns = 0;
    std::uint16_t m_nRescues = 0;
    std::uint16_t m_nDraws = 0;
    std::uint16_t m_nRounds = 0;
};

class GameRule_TM2 : public RuleOfMatch<GameRule, TaggingMatch> {
public:
    static GameRule_TM2& GetInstance();

    const char* GetPlayerClass() override { return "GamePlayer_TM2"; }
    void OnPostStartWorld() override { LoadSettings(); }
    void ReleaseMatchObjects() override;
    void OnStartMatch() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void OnRoundEnd(RoundResult& result) override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void OnPlayerIn(CPlayerObj* player) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;

    void StartBombRun(std::uint8_t team, LTVector position, bool isByBomb, std::uint8_t planter);
    void EndBombScene();
    void SetGpsSpotted();                       ///< and tells everybody
    void SendGpsSpotted(HCLIENT client) const;  ///< nothing before
    std::optional<LTVector> GetGpsSpot() const;
    bool IsOneTimeValue(std::uint32_t value) const;

    struct Settings {
        std::int32_t m_nGroggyPV = 0;    ///< for the clients
        std::int32_t m_nGroggyTime = 0;  ///< seconds
        std::int32_t m_nTagHP = 0;
        float m_fTagTime = 0;  ///< seconds
        float m_fTagDist = 0;  ///< cm
    } m_Settings;

private:
    struct Camera {
        LTVector m_vPosition;
        LTRotation m_rRotation;
    };
    struct GpsTarget {
        std::uint8_t m_nWinner;
        LTVector m_vPosition;
    };

    void SetCountedUser(std::uint8_t player);
    void LoadSettings();
    void LoadCameras();
    void PlaceGps();
    void FindGpsSpot();
    void FindGps();
    void WatchGps();
    void ActivateGps();
    void OnGpsPickedUp(std::uint8_t player);
    void OnGpsRests(HCLIENT client, MessageReader message);
    void OnTagging(HCLIENT client, MessageReader message);
    std::optional<GpsTarget> FindGpsTarget() const;

    void SendOneTimeValues(HCLIENT client) const;
    void SendGpsSpots(HCLIENT client) const;
    void SendGpsActivate(HCLIENT client) const;
    void SendBombScene(HCLIENT client) const;

    std::array<Camera, 4> m_Cameras;  ///< one for each bomb site of the level
    bool m_bCameras = false;
};
