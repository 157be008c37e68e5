// The map table: one record for each map.
#pragma once

#include "data/record_types.h"
#include "engine/types.h"

/// The fields have the names of their keys in the table. Fields that begin with "Host" come from the hosting server
/// only.
struct MapBute {
    std::uint16_t MapIndex = 0;
    FixedText<32> MapName;
    FixedText<81> MapFileName;
    FixedText<81> MapLobbyIcon;
    FixedText<81> MapRoomIcon;
    FixedText<81> LoadingTexFileNameGR;
    FixedText<81> LoadingTexFileNameBL;
    FixedText<32> MapNaviFileName;
    FixedText<81> MinimapFileNameGR;
    FixedText<81> MinimapFileNameBL;
    FixedText<81> MusicName;
    FixedText<81> WaterEnvSound;
    FixedText<129> MapSearchSubName;
    std::uint8_t TeamToGiveExplosive = 0;
    std::int32_t MapRuleType = 0;     ///< decides the game type
    std::int32_t MapRuleSubType = 0;  ///< the map kind: decides the rule on this map
    std::int32_t MaxPlayers = 0;
    std::int32_t MapTurns = 0;
    bool RevitalizeMap = false;
    bool NewMap = false;
    bool RandomRespawnTeamDeathMatch = false;  ///< chooses the "R_..." start points
    LTVector DefaultCameraPosition;
    LTRotation DefaultCameraRotation{0, 0, 0, 0};
    LTVector C4CameraPositionA;
    LTVector C4CameraPositionB;
    LTRotation C4CameraRotationA{0, 0, 0, 0};
    LTRotation C4CameraRotationB{0, 0, 0, 0};
    float MinimapWidth = 0;
    float MinimapHeight = 0;
    std::array<LTVector, 10> CameraPositions;
    std::array<std::array<float, 10>, 4> CameraRotations{};  ///< x of all ten cameras, then y, z and w
    std::array<float, 6> OrthoCameraPosAndRot{};
    std::uint16_t OrthoWidth = 0;
    std::uint16_t OrthoHeight = 0;
    std::array<FixedText<33>, 10> AdditionalConsoleString;
    float HellPosY = 0;                               ///< who falls below it dies
    std::array<std::uint16_t, 100> SpotWeaponType{};  ///< kNoWeapon for none
    bool HasSpotWeapons = false;
    bool Environment = false;
    FixedText<258> FXname;
    float EmissionInterval = 0;
    std::int32_t ParticlesPerEmission = 0;
    std::int32_t GravityAccel = 0;
    std::int32_t EmissionMaxSize = 0;
    float LimitY = 0;
    float SightDist = 0;
    float StartOffsetY = 0;
    bool NewObserverCameraMode = false;
    FixedText<16> MapRezFile;
    FixedText<16> TexRezFile;
    std::uint32_t MapCheckSum = 0;
    std::uint32_t TexCheckSum = 0;
    std::array<bool, 6> UseWeapons{};  ///< groups of weapons that the map allows
    std::array<std::uint8_t, 3> Reserved1{};
    std::array<bool, 6> HostUseWeapons{};
    std::array<std::uint8_t, 3> Reserved2{};
    bool UsableBag = false;
    std::int32_t SynopsisFirst = 0;
    std::int32_t SynopsisLast = 0;
    float EPRate = 0;  ///< factor of the experience that is earned here
    std::uint8_t Reserved3 = 0;
    bool HostFlag1 = false;
    bool HostFlag2 = false;
    bool HostFlag3 = false;  ///< no damage from landing
    bool HostFlag4 = false;  ///< allows the rage of the throwing axe
    FixedText<81> HostText1;
    FixedText<81> HostText2;
    FixedText<81> HostText3;
    bool HostFlag5 = false;  ///< clients show the blow that killed somebody
    FixedText<83> HostText4;
};
static_assert(sizeof(MapBute) == 2580);

inline constexpr int kMaxMaps = 512;

bool LoadMapButeTable();
void ClearMapButeTable();

int GetMapButeCount();
const MapBute* GetMapBute(int mapIndex);  ///< null for an index without a map; 1000 to 1036 never have one
