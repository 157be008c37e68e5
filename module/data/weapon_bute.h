// The weapon table: one record for each weapon that the game knows.
#pragma once

#include "data/record_types.h"
#include "shell/numbers.h"

/// What happens at a shot of continuous fire.
struct WeaponMotion {
    std::int32_t m_nShots = 0;  ///< applies up to this shot
    FixedText<80> m_Name;
    float m_fRate = 0;
    bool m_bFlag = false;
    bool m_bSecondOnly = false;  ///< the entry holds a second motion and no first one
    FixedText<80> m_SecondName;
    float m_fSecondRate = 0;
    bool m_bSecondFlag = false;
};

struct WeaponReact {
    std::uint8_t m_nValue = 0;
    float m_fMinimum = 0;
    float m_fMaximum = 0;
};

struct WeaponDirection {
    FixedText<32> m_Text1;
    FixedText<32> m_Text2;
    std::uint8_t m_nCode = 0;  ///< 0 for a free entry
};

struct WeaponDecal {
    std::array<FixedText<256>, 3> m_Texts;
    std::int32_t m_nValue = 0;
    float m_fValue = 0;
    bool m_bFlag = false;
};

/// The fields have the names of their keys in the table, where each stands with what belongs to it
/// (data/weapon_fields.inc). Ranges are in centimetres, angles that the table gives in degrees are in radians.
struct WeaponBute {
    template <std::size_t Count>
    using Floats = std::array<float, Count>;
    template <std::size_t Count>
    using Ints = std::array<std::int32_t, Count>;
    template <std::size_t Count>
    using Words = std::array<std::uint16_t, Count>;
    template <std::size_t Count>
    using Bytes = std::array<std::uint8_t, Count>;
    template <std::size_t Count>
    using Flags = std::array<bool, Count>;
    template <std::size_t Count>
    using FlagWords = std::array<std::uint32_t, Count>;
    template <std::size_t Count>
    using Texts32 = std::array<FixedText<32>, Count>;
    template <std::size_t Count>
    using Texts40 = std::array<FixedText<40>, Count>;
    template <std::size_t Count>
    using Texts101 = std::array<FixedText<101>, Count>;
    template <std::size_t Count>
    using Texts256 = std::array<FixedText<256>, Count>;
    template <std::size_t Count>
    using Reacts = std::array<WeaponReact, Count>;
    using Floats3x5 = std::array<Floats<5>, 3>;
    using Floats3x30 = std::array<Floats<30>, 3>;
    using Bytes13x4 = std::array<Bytes<4>, 13>;
    using Reacts3x13 = std::array<Reacts<13>, 3>;
    using Motions = std::array<WeaponMotion, 50>;
    using Directions = std::array<WeaponDirection, 10>;
    using Decals = std::array<WeaponDecal, 10>;

    static constexpr Floats<4> kNoDamageOverTime{-1, -1, -1, 1};
    static constexpr Reacts<13> kFirstCameraReact{{{255, 1, 1}}};

#define FIELD(type, name, start, ...) type name = start;
#define SPECIAL FIELD
#define RESERVED(name, bytes) Bytes<bytes> name{};
#include "data/weapon_fields.inc"
#undef FIELD
#undef SPECIAL
#undef RESERVED
};
static_assert(sizeof(WeaponBute) == 47916);

inline constexpr int kMaxWeapons = 3072;

/// "WeaponClass"
enum WeaponClass : std::uint8_t {
    kWeaponClassPistol = 0,
    kWeaponClassShotgun = 1,
    kWeaponClassSubmachineGun = 2,
    kWeaponClassRifle = 3,
    kWeaponClassSniper = 4,
    kWeaponClassMachineGun = 5,
    kWeaponClassGrenade = 6,
    kWeaponClassKnife = 7,
    kWeaponClassBomb = 9,
    kWeaponClassLauncher = 10,
    kWeaponClassSpecialKick = 12,
    kWeaponClassWithoutRate = 20,  ///< tech cards don't change how much ammunition it has
    kWeaponClassPlasmaKnife = 24,
};

/// "SubType" of some weapons with rules of their own. Item weapons have others: data/item_bute.h.
enum WeaponSubType : std::uint8_t {
    kFlashGrenade = 1,
    kSmokeGrenade = 2,
    kGhostGrenade = 3,  ///< for ghosts
    kSpareKnife = 4,    ///< pierces armour, and gives way to another one of the bag
    kGrenadeRifle = 5,  ///< has a launcher below its barrel
    kShellType = 13,
    kCharacterPistol = 16,  ///< comes with a character, for want of another one
    kThrowerType = 19,      ///< the client asks before it throws a grenade, as with kFireType
    kParasiteGrenade = 21,
    kFireType = 22,          ///< hurts over time
    kSharedBuffWeapon = 23,  ///< has the abilities of the weapon in hand
    kThrowingAxe = 26,
};

/// "SpecialWeaponType", 0 for an ordinary weapon.
enum SpecialWeaponKind : std::uint8_t {
    kSpecialBomb = 3,
    kSpecialFirstBarrier = 7,  ///< each one breaks the barrier of its stage
    kSpecialLastBarrier = 11,
    kSpecialElectricClaw = 17,
    kSpecialFirstThrower = 18,  ///< of those that throw grenades; the only one without a second part
    kSpecialLastThrower = 25,
};

inline constexpr int kDoubleMagazine = 1;  ///< "DMZType": each reload shows the weapon's other model

/// "LinkWeaponModeCheck": where a weapon has the linked ones.
enum LinkCheck : std::int32_t { kLinkInAIMode = 1, kLinkWithBuff = 2 };
inline constexpr int kSelfLoadingLink = 7;  ///< last value of "LinkWeaponIndex"

/// Words of `WeaponBute::GunAttributes`.
enum WeaponFlagKind { kLeftClickFlags = 0, kRightClickFlags = 1, kZoomFlags = 2, kReloadFlags = 3 };

/// Bits of the words, by the names that the table gives them.
namespace WeaponFlag {
enum LeftClick : std::uint32_t {
    SingleFire = 0x1,
    RepeatFire = 0x2,
    ShrapnelFire = 0x4,
    DelayFire = 0x8,
    AlternateFire = 0x10,
};
enum RightClick : std::uint32_t {
    NoMode = 0x1,  ///< also "LinkWeaponMode"
    ZoomMode = 0x2,
    ThreeRepeatFireMode = 0x4,
    TwoRepeatFireMode = 0x8,
    OneRepeatFireMode = 0x10,
    DoubleFire = 0x20,
    Stab = 0x40,
    BoomShell = 0x80,
    ChangeBullet = 0x100,
    ChargeShot = 0x200,
    RapidFireMode = 0x400,
};
enum Zoom : std::uint32_t {
    NoZoom = 0x1,
    FullZoom = 0x2,
    HalfZoom = 0x4,
    HalfZoomNoImage = 0x8,
    RepeatFireInZoom = 0x10,
    BackUpZoom = 0x20,
    VariableScope = 0x40,
};
enum Reload : std::uint32_t {
    NoRepeatReload = 0x1,
    HasPreReload = 0x2,
    HasPostReload = 0x4,
    EnableInterruptPreReload = 0x8,
    EnableInterruptPostReload = 0x10,
    EnableInterruptReload = 0x20,
    RepeatReload = 0x40,
    TwoWayReload = 0x80,
    HasGV3Motion = 0x100,
    DualMagazine = 0x200,
    WhenReloadThrowAttack = 0x400,
};
enum KnifeLeftClick : std::uint32_t {
    KnifeNormalAttack = 0x1,
    KnifeEnableComboAttack = 0x2,
    KnifeThrowingAttack = 0x4,
};
enum KnifeRightClick : std::uint32_t {
    KnifeNoRightclickAction = 0x1,
    KnifeSpecialAttack = 0x2,
    KnifeCriticalMode = 0x4,
    KnifeLinkAttack = 0x8,
    KnifeLinkAttackOptionCheckChgBigShot = 0x10,
    KnifeLinkAttackUnAvailable = 0x20,
    KnifeHoldChargeAttack = 0x40,
};
}  // namespace WeaponFlag

bool LoadWeaponButeTable();
void ClearWeaponButeTable();

int GetWeaponButeCount();  ///< bound of the valid ids, at most kMaxWeapons
/// Null for an id without a weapon. Ids count as signed 16-bit numbers, so that kNoWeapon has none.
const WeaponBute* GetWeaponBute(int weaponId);
std::uint32_t GetWeaponFlags(int kind, int weaponId);  ///< all bits for an id out of range, 0 without a weapon
std::uint32_t TestWeaponFlags(int kind, int weaponId, std::uint32_t mask);
std::uint32_t GetWeaponKnifeFlags(int which, int weaponId);  ///< 0 left click, 1 right click
bool IsWeaponType16(int weaponId);                           ///< a kCharacterPistol

// What depends on the game type. None of these minds a null record.

enum class WeaponValue { Damage = 0, Range = 1, DistanceFactor = 2 };
float GetWeaponDamageValue(const WeaponBute* weapon, int gameType, WeaponValue which);
void SetAIModeWeaponScaling(int gameType, int stageKind, bool on);
void ResetAIModeWeaponScaling();
void SetAIModeWeaponMultipliers(int gameType, int stageKind);  ///< at each round start

struct WeaponModeAmmo {
    int m_nMaximum = 0;
    int m_nMagazine = 0;
};
WeaponModeAmmo GetWeaponModeValuePair(const WeaponBute* weapon, int gameType);
bool IsWeaponAllowedInMode(const WeaponBute* weapon, int gameType);
bool IsWeaponUsableByKind(const WeaponBute* weapon, int gameType, std::uint8_t selectorA, std::uint8_t selectorB);
int GetLinkWeaponForMode(const WeaponBute* weapon, int gameType);  ///< -1 for none, also below
int GetLinkWeaponForBuff(const WeaponBute* weapon, int buff);
/// The selector is `RoomInfo::nMapKind`.
int GetAIModeLinkWeaponForBuff(const WeaponBute* weapon, int gameType, int selector, int buff);
/// "ChargeShot" is set and "SpecialWeaponType" is 0. It says nothing about dropping.
bool IsPlainChargeShotWeapon(const WeaponBute* weapon);
bool HasMagicOption(const WeaponBute* weapon);
float GetWallShotDamageRatio(const WeaponBute* weapon, int index);  ///< 0 to 12
