// The checks of what clients claim. A check takes the player first and finds his record itself. True refuses the
// claim, unless its comment says otherwise. A check whose options aren't active refuses nothing.
#pragma once

#include "cheat/records.h"
#include "engine/types.h"
#include "shell/numbers.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class CCharacter;
class CPlayerObj;
class CWeaponItem;
struct GAMEPROTO_CS_CHECK_TEX;
struct GAMEPROTO_CS_CLIENTFIRE;
struct GAMEPROTO_CS_DROPPED_WEAPONHACKCHECK;
struct GAMEPROTO_CS_DZBOXSIZE;
struct GAMEPROTO_CS_FLASHBANG_CHECK;
struct GAMEPROTO_CS_HEARTBEAT_ACK;
struct GAMEPROTO_CS_PARA_CHECK;
struct GAMEPROTO_CS_VELANDROT;
struct GAMEPROTO_CS_WEAR_SACK_REQ;
struct GAMEPROTO_SC_FIRE;
struct GAMEPROTO_SC_PLAYERIN;
struct UserInfo;
struct WeaponBute;

/// The settings of one check: a section of the game's options file.
class ICheckHack {
public:
    virtual ~ICheckHack();
    virtual void ReadKeys() = 0;  ///< the keys that only this check has
    virtual const char* SectionName() const = 0;

    bool Load();  ///< the common keys, then ReadKeys()

    bool IsActive() const { return m_bActive; }
    bool IsOverLimit(int offences) const { return m_bKickUser && offences > m_nLimitCount; }
    bool IsKickoutFiltered(int subCode) const;
    int GetKickPoint(int subCode) const;  ///< hundredths, 100 when the file names none
    void LogHack(const UserInfo& user, int subCode) const;

    int m_nCode = 0;
    bool m_bActive = false;
    bool m_bKickUser = false;
    int m_nLimitCount = 0;
    std::set<int> m_KickoutFilters;     ///< sub-codes that leave no reason with the player
    std::map<int, float> m_KickPoints;  ///< by sub-code

protected:
    int GetInt(const char* key, int fallback = 0) const;
    bool GetBool(const char* key, bool fallback = false) const;
    float GetFloat(const char* key, float fallback = 0) const;
    std::string GetString(const char* key, std::size_t capacity) const;  ///< empty when it doesn't fit
    std::vector<int> GetIntArray(const char* key, std::size_t capacity) const;
    std::vector<float> GetFloatArray(const char* key, std::size_t capacity) const;
    std::uint32_t GetMilliseconds(const char* key, float fallback = 0) const;  ///< the file has seconds
    // Lists hold the numbers that are there, and not more than the count says.
    /// A list that begins with "a" stands for all game types, whatever the count.
    std::vector<int> GetGameTypes(const char* countKey, const char* key) const;
    /// The same for game types that are left out: here "a" stands for the first ones only, as many as the count says.
    std::vector<int> GetSkippedGameTypes(const char* countKey, const char* key) const;
    std::vector<int> GetMaps(const char* countKey, const char* key) const;
    /// From keys that are numbered from 1. Each holds an index and its value.
    std::map<int, int> GetPairs(const char* countKey, std::string_view keyStart) const;
};

/// The 22 blocks of cheat/options.h in loading order.
std::span<ICheckHack* const> GetCheckOptions();

/// The one block of a class.
template <class Option>
Option& GetCheckOption() {
    static Option option;
    return option;
}

bool IsCheckActiveFor(const ICheckHack& option, const CPlayerObj* player);

/// Counts an offence, and reports the player once the block's limit is passed; `force` reports him at once. False
/// when the offence was only counted.
bool ReportOptionHack(const ICheckHack& option, CPlayerObj* player, int subCode, int& offences, bool force = false);

// What all checks of a player need.

void InitPlayerChecks(CPlayerObj* player);                         ///< once, for a new player
void ResetPlayerChecks(CPlayerObj* player, std::uint8_t checker);  ///< at a normal respawn
void UpdatePlayerChecks(CPlayerObj* player, float seconds);
void SendCheckParameters(CPlayerObj* player);                           ///< to a joining client
void RestartPlaceChecks(CPlayerObj* player, const LTVector& position);  ///< like a respawn there
void ChangeChecker(CPlayerObj* player, std::uint8_t checker);           ///< the one before has left

/// A player touches a zone that speeds him up: for a while the checks of place and speed leave him alone.
void HackManagerExitSkip(CPlayerObj* player);

bool CheckMountedWeaponDim(CPlayerObj* player, std::uint16_t weaponId, const LTVector& muzzle,
                           const LTVector& hitPoint);
bool IsMountedWeaponIndex(std::uint16_t weaponId);  ///< does a mount of the level use it

/// A checker's verdict (MSG_CS_DZCC_CLIENT_ACK) on the player that he checks.
void KickUserPosition(CPlayerObj* responder, int message, std::uint8_t player, std::uint8_t value);

// Tools of the checks.

float GetWeaponDamageForRoom(const WeaponBute* weapon);  ///< 0 without a record
bool IsNotModelFilter(HOBJECT object);                   ///< lets rays pass through characters

namespace HackAnim {
void Init(CPlayerObj* player);
void Reset(CPlayerObj* player);
void CancelReload(CPlayerObj* player, std::uint16_t weaponHandle);
void SetReloadBanTime(CPlayerObj* player, std::uint32_t milliseconds);
void SetFireBanTime(CPlayerObj* player, std::uint32_t milliseconds, float bonus);
void CheckValidTime(CPlayerObj* player, std::uint16_t clientTime);
bool CheckFireTime(CPlayerObj* player, std::uint16_t fireTime, bool knifeAttack);
bool CheckAnim(CPlayerObj* player, std::uint16_t animation, std::uint8_t kind, std::string_view name);
void Update(CPlayerObj* player);
}  // namespace HackAnim

namespace HackAttackSpeed {
void Reset(CPlayerObj* player);
bool Check(CPlayerObj* player, const GAMEPROTO_CS_CLIENTFIRE& fire);  ///< once for each fire message
bool CheckThrowAxe(CPlayerObj* player, std::uint32_t lastThrow);
}  // namespace HackAttackSpeed

namespace HackAutoAim {
void Reset(CPlayerObj* player);
void SetBaseFromRotation(CPlayerObj* player, const LTRotation& rotation);
void AddBase(CPlayerObj* player, float pitch, float yaw);
void SetBase(CPlayerObj* player, float pitch, float yaw);
bool Check(CPlayerObj* player, float pitch, float yaw, float pitchChange, float yawChange);
}  // namespace HackAutoAim

namespace HackKnockBack {
void Reset(CPlayerObj* player);
void OnHit(CPlayerObj* player);
void OnAck(CPlayerObj* player);
bool Detect(CPlayerObj* player);
}  // namespace HackKnockBack

enum class BombWork { Plants = 0, Defuses = 1 };  ///< the check's sub-codes, too

namespace HackC4Kit {
void Reset(CPlayerObj* player);
void InitAnims(CPlayerObj* player, int gameType);
void OnStart(CPlayerObj* player, BombWork work, std::uint16_t animation);
bool Check(CPlayerObj* player, BombWork work);  ///< done too fast
}  // namespace HackC4Kit

namespace HackGacha {
void Reset(CPlayerObj* player);
void Check(CPlayerObj* player, const GAMEPROTO_CS_PARA_CHECK& message);
}  // namespace HackGacha

namespace HackCheckUserPosition {
void SendHackParameters(CPlayerObj* player);
void InitPlayer(CPlayerObj* player);
void ResetRecord(CPlayerObj* player, std::uint8_t checker);
void Reset(CPlayerObj* player);  ///< keeps the checker
void SetRespawnPosition(CPlayerObj* player, const LTVector& position);
void SetSkipCount(CPlayerObj* player, std::uint8_t count);
void SetEventSceneState(CPlayerObj* player, std::uint8_t state);
void PushPosition(CPlayerObj* player, const LTVector& position);
void CheckLevitation(CPlayerObj* player, const GAMEPROTO_CS_VELANDROT& report);
void CheckDamageZoneBox(CPlayerObj* player, const GAMEPROTO_CS_VELANDROT& report);
void OnDamageZoneBox(CPlayerObj* player, const GAMEPROTO_CS_DZBOXSIZE& message);
void OnReceiveWallPassPacket(CPlayerObj* responder, int message, std::uint8_t player);
void OnHackAck(CPlayerObj* responder, int message, std::uint8_t player);
void OnSuperJumpCheck(CPlayerObj* player, std::uint8_t jumper, bool superJump);
void CheckAfterFreezing(CPlayerObj* player);  ///< at the end of the freeze time
}  // namespace HackCheckUserPosition

namespace HackDamageHack {
void InitPlayer(CPlayerObj* player);
void AddTime(CPlayerObj* player, float seconds);
void Reset(CPlayerObj* player);

/// One hit as a client claims it.
struct ShotClaim {
    std::uint16_t m_nWeaponId = kNoWeapon;
    LTVector m_vMuzzle;
    LTVector m_vHitPoint;
    std::uint16_t m_nDamage = 0;
    std::uint8_t m_nHitNode = 0;
    bool m_bKnifeAttack = false;
    std::uint8_t m_nTargetModel = 0;  ///< model type of a monster, 0 for all others
    std::uint8_t m_nAttackKind = 0;
    std::uint32_t m_nDamageLimit = 0;
};
bool OnReceiveShotPacket(CPlayerObj* player, const ShotClaim& shot);  ///< false refuses the hit

/// False refuses the hit.
bool CheckHitBox(CPlayerObj* player, std::uint16_t nodeChecksum, std::uint16_t nodeIndex, HOBJECT target);
bool CheckDamageTotals(CPlayerObj* player, const GAMEPROTO_CS_CLIENTFIRE& fire);  ///< refuses the whole message
bool CheckWeaponDamage(CPlayerObj* player, const WeaponBute& weapon, std::uint16_t damage, bool knifeAttack);

/// Damage that MSG_CS_DAMAGE and MSG_CS_DAMAGE_AI report. False refuses it.
bool CheckDamagePacket(CPlayerObj* player, std::uint16_t weaponId, std::uint16_t damage, int damageType);
bool CheckDamageSource(CPlayerObj* attacker, const LTVector& claimed, HOBJECT victim, std::uint16_t weaponId, int kind);

/// False refuses the throw.
bool CheckThrowGrenadeType(CPlayerObj* player, std::uint16_t weaponInHand, std::uint16_t thrown, int slot);
int CheckThrowGrenadeTypeByBag(CPlayerObj* player);  ///< slot that holds the weapon in hand, -1 for none; only logs
float ClampAIDamage(CCharacter* attacker, std::uint16_t weaponId, float damage, bool useVVIPRate);
float ClampBombStrikeDamage(std::uint16_t weaponId, float damage);
void OnVerificationAck(CPlayerObj* responder, std::uint8_t shooter);
}  // namespace HackDamageHack

namespace HackEarth {
void InitPlayer(CPlayerObj* player);
void SetChecker(CPlayerObj* player, std::uint8_t checker);
void SendHackParameters(CPlayerObj* player);
void OnVerificationAck(CPlayerObj* responder, std::uint8_t player);
}  // namespace HackEarth

namespace HackEdit {
void InitPlayer(CPlayerObj* player);
void SendTargets(CPlayerObj* player, GAMEPROTO_SC_PLAYERIN& message);  ///< fills the names of the files to check
bool CheckNaNVector(CPlayerObj* player, const LTVector& vector);
void CheckTargetChecksums(CPlayerObj* player, const GAMEPROTO_CS_CHECK_TEX& message);
void OnResourceDuplicate(CPlayerObj* player, const GAMEPROTO_CS_CHECK_TEX& message);
void CheckFuncItems(CPlayerObj* player, const GAMEPROTO_CS_CHECK_TEX& message);
void CheckDressItems(CPlayerObj* player, const GAMEPROTO_CS_CHECK_TEX& message);
void CheckRezList(CPlayerObj* player, const GAMEPROTO_CS_CHECK_TEX& message);
void CheckWearSack(CPlayerObj* player, const GAMEPROTO_CS_WEAR_SACK_REQ& request);
bool CheckBoostingDamage(CPlayerObj* player, int skill, int boostPoints);  ///< kBoostSkill and kWeaponSkill
bool CheckWeaponPickup(CPlayerObj* player, const CWeaponItem& item);
void OnDroppedWeaponCheck(CPlayerObj* sender, const GAMEPROTO_CS_DROPPED_WEAPONHACKCHECK& message);
}  // namespace HackEdit

namespace HackMoveSpeed {
// Of the level's zones; the same three stand in HackEscapeWarp.
void ResetZoneFactors();
void MarkSubGravityZone();
void AddSubGravityZone(float acceleration);
void AddZoneSpeedFactor(float rate);

void Reset(CPlayerObj* player);
void ResetIfActive(CPlayerObj* player);
void FlagCompensation(CCharacter* character);  ///< was hit
void SetBoostZone(CPlayerObj* player, std::uint8_t countdown);
bool Detect(CPlayerObj* player, std::uint16_t weaponId, const GAMEPROTO_CS_VELANDROT& report);

/// Moved while the soccer rule holds everybody. True whenever he has been seen to move at all.
bool CheckHoldPosition(CPlayerObj* player, const GAMEPROTO_CS_VELANDROT& report);
}  // namespace HackMoveSpeed

namespace HackEscapeWarp {
void ResetZoneFactors();
void MarkSubGravityZone();
void AddSubGravityZone(float acceleration);

void InitPlayer(CPlayerObj* player);
void OnRespawn(CPlayerObj* player);
void SetBoostZone(CPlayerObj* player, std::uint8_t countdown);
bool OnPositionPacket(CPlayerObj* player, const LTVector& position);
void OnWarpAck(CPlayerObj* player);
void SendHackParameters(CPlayerObj* player);
float GetMaxNanoSkillTime();
}  // namespace HackEscapeWarp

namespace HackFlashBang {
void Reset(CPlayerObj* player);
void OnFlashBangCheck(CPlayerObj* player, const GAMEPROTO_CS_FLASHBANG_CHECK& message);
void Update(CPlayerObj* player);
}  // namespace HackFlashBang

namespace HackFullbag {
void Reset(CPlayerObj* player);
void SetFireSkip(CPlayerObj* player, bool skip);
void CountFire(CPlayerObj* player, bool melee, bool thrown);
void MarkDropped(CPlayerObj* player);
bool CheckBag(CPlayerObj* player);
void CheckPickUp(CPlayerObj* player, std::uint16_t weaponHandle);
}  // namespace HackFullbag

namespace HackGrenadeType {
bool OnVerificationAck(CPlayerObj* player, int value, int subCode);
}

/// What somebody uses that may have to be bought: a weapon, by its id, or a kind of mutant.
enum class ItemClaim { Weapon, Nano };

namespace HackItemAbuse {
bool Check(CPlayerObj* player, ItemClaim claim, int id);
bool DetectHeroWeapon(CPlayerObj* player, std::uint16_t weaponId);
bool CheckSpray(CPlayerObj* player, std::uint8_t kind, std::uint16_t item);  ///< kind 0: picture; 1: text
int GetMaxNanoSkillTime();                                                   ///< ms
}  // namespace HackItemAbuse

namespace HackKnife {
void InitPlayer(CPlayerObj* player);
bool IsWithinPositionGap(float distanceSqr);  ///< true: judge the hit by the client's position
bool Check(CPlayerObj* player, const LTVector& shooter, std::uint16_t weaponId, const LTVector& target, bool melee);
void CountTwistNeck(CPlayerObj* player);
void NoteCarry(CPlayerObj* player);  ///< before it ends: until his next report it counts
}  // namespace HackKnife

namespace HackSoccer {
void Reset(CPlayerObj* player);
void ClearThrowPosition();
void OnDropBall(CPlayerObj* player);
bool CheckDropDistance(CPlayerObj* player, const LTVector& landing);                        ///< false refuses
bool CheckCatchDistance(CPlayerObj* player, const LTVector& ball, bool isReported = true);  ///< the same
void OnGoalRejected(CPlayerObj* player);
}  // namespace HackSoccer

namespace HackWallHack {
void InitPlayer(CPlayerObj* player);
void AddTime(CPlayerObj* player, float seconds);
void SendHackParameters(CPlayerObj* player);

/// False refuses the hit.
bool OnReceiveShotPacket(CPlayerObj* player, std::uint16_t weaponId, const LTVector& muzzle, const LTVector& hitPoint);
void RecordShotPosition(CPlayerObj* player, GAMEPROTO_SC_FIRE& broadcast, const LTVector& muzzle);
void OnVerificationAck(CPlayerObj* responder, std::uint8_t shooter);
}  // namespace HackWallHack

namespace HackHidden {
/// What the record of a weapon or character type adds up to. Both are never 0, which means "no answer".
struct ButeChecksum {
    std::uint16_t m_nCrc = 1;
    std::uint32_t m_nChecksum = 1;

    friend bool operator==(const ButeChecksum&, const ButeChecksum&) = default;
};
ButeChecksum WeaponButeChecksum(std::uint16_t weaponId);
ButeChecksum CharacterButeChecksum(std::uint16_t characterType);

void Reset(CPlayerObj* player);
bool CountPacket(CPlayerObj* player);
bool CheckOnFire(CPlayerObj* player, bool respawnAck);
bool Update(CPlayerObj* player, float seconds);
void OnHeartBeatAck(CPlayerObj* player, int gameType);
void CheckBute(CPlayerObj* player, const GAMEPROTO_CS_HEARTBEAT_ACK& message);
}  // namespace HackHidden
