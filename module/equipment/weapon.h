// Weapons as instances: the very weapon that somebody holds or that lies on the ground. They live in one table and are
// known by their handle, which never changes while the world lasts. Released ones are handed out again. Whose they are,
// and for how long, says equipment/weapon_place.h.
#pragma once

#include "engine/types.h"
#include "equipment/weapon_place.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <map>
#include <vector>

class CCharacter;
struct GAMEPROTO_SC_DROPWEAPON;
struct WeaponBute;

inline constexpr std::uint16_t kMaxWeaponHandle = 32767;  ///< the table never gives a higher one

/// How many rounds are in the magazine and beside it.
struct LoadedAmmo {
    std::int16_t m_nClip = 0;
    std::int16_t m_nReserve = 0;
};

/// Weapons with a linked second function are a group: each is an instance, and the main one stands for all.
class CWeapon {
public:
    // weapon.cpp: the instance and its models.

    CWeapon();
    virtual ~CWeapon();
    CWeapon(const CWeapon&) = delete;
    CWeapon& operator=(const CWeapon&) = delete;

    bool Init(std::uint16_t weaponId, std::uint8_t owner);  ///< with models in the world
    bool SetWeaponId(std::uint16_t weaponId);               ///< without
    void SetHandle(std::uint16_t handle) { m_nHandle = handle; }
    void SetOwner(std::uint8_t slot);
    void CopyOwnerState(const CWeapon& other);
    void ReleaseWorldObjects();
    void PutAway();  ///< out of everybody's sight, for as long as it lies nowhere

    void Drop(const LTVector& position, const LTRotation& rotation, bool valid, bool deathDrop);
    void OnPickedUp(std::uint8_t owner, HOBJECT picker);  ///< kNoPlayer: it is gone from the world
    bool TickDropLifetime();                              ///< true once, when its time on the ground is over
    bool HasDropTimeElapsed();                            ///< the same for the AI modes, after 180 s
    void SaveOrRestoreDropAmmo();
    GAMEPROTO_SC_DROPWEAPON GetDropNotice() const;  ///< where it lies

    // weapon_ammo.cpp. The owner is told of every change.

    int GetAmmoPerShot() const;
    int GetMaxClip(bool applyLink = true) const;  ///< a linked weapon gets the bonus of the main one
    int GetMaxReserveAmmo() const;
    bool HasClipAmmoForShot() const { return m_nClip >= GetAmmoPerShot(); }
    bool HasReserveAmmoForShot() const { return m_nReserve >= GetAmmoPerShot(); }
    bool HasAmmoForShot() const { return HasClipAmmoForShot() || HasReserveAmmoForShot(); }
    int GetThrowAmmoPerMagazine() const;
    bool SetClipAmmo(int rounds);  ///< false, and nothing but the limits applied, when it is too much
    bool SetReserveAmmo(int rounds);
    void FillClip();
    void FillUp();  ///< the reserve as well
    void ClampAmmo();
    bool ConsumeShot();
    bool ConsumeAmmo(int rounds);
    void Reload();
    void CancelReload();
    void FinishReload();
    /// An extra fraction of the maximum clip (Wave) and reserve. `fill` also fills the clip.
    void SetAmmoRate(float rate, CCharacter* character, bool fill);
    void NotifyOwnerAmmoChanged();

    // weapon_links.cpp: the group, and the ammunition that belongs to an owner's items.

    CWeapon* GetLinkWeapon() const;
    CWeapon* GetMainWeapon() const;
    CWeapon* GetChargeLinkWeapon() const;
    CWeapon* GetModeLinkedWeapon() const;
    CWeapon* GetFlagLinkedWeapon(int value) const;
    CWeapon* GetSecondPart() const;  ///< as a rifle's launcher; null before its first use
    bool IsLinkedSubWeapon() const;
    void AddLinkedHandle(std::uint16_t handle);
    void AddModeLink(std::uint16_t handle, int weaponId, const WeaponBute* record);
    void AddFlagLink(std::uint16_t handle, int weaponId, const WeaponBute* record);
    void ResetLinks();
    void RememberLinkedAmmo(const CWeapon& other);
    LoadedAmmo TakeOverLinkedAmmo(const CWeapon& other, CCharacter* character);
    void RecordOwnerBonus(bool skipDead);
    void RecordOwnerBonusWithLinked(bool skipDead);
    void AdjustOwnerBonus(std::uint8_t newOwner, CWeapon& main);
    void AdjustOwnerBonusWithLinked(std::uint8_t newOwner);

    void SetScopeValue(int kind, float value) {  ///< kinds 1 and 2
        if (kind == 1 || kind == 2) m_afScope[kind - 1] = value;
    }

    std::uint16_t m_nHandle = kNoWeapon;
    std::uint16_t m_nWeaponId = kNoWeapon;
    const WeaponBute* m_pRecord = nullptr;
    bool m_bItemOption = false;  ///< as it was created

    // Ammunition.
    std::int16_t m_nClip = 0;
    std::int16_t m_nReserve = 0;
    std::int16_t m_nReloadClip = -1;  ///< before the reload that is going on, -1 for none
    std::int16_t m_nReloadReserve = -1;
    std::int16_t m_nBaseReserve = 0;
    std::int16_t m_nLentRounds = 0;  ///< of a weapon that is lent: all of them lie in the magazine
    float m_fAmmoRate = 0;
    std::int32_t m_nThrowMagazine = 0;
    std::array<float, 2> m_afScope{};
    bool m_bDualMag = false;        ///< dual-magazine mode
    bool m_bSpecialBullet = false;  ///< switched by its owner

    // In the world.
    HOBJECT m_hWorldObject;      ///< a CWeaponItem
    HOBJECT m_hAlternateObject;  ///< takes its place at each reload
    bool m_bDropped = false;
    bool m_bDeathDrop = false;
    bool m_bDropValid = false;               ///< sent with the drop
    std::uint16_t m_nDropLifetime = 0xFFFF;  ///< updates of the round manager; 0xFFFF: it stays
    std::uint32_t m_nDropTime = 0;           ///< milliseconds, in the AI modes only
    LTVector m_vDropPosition;
    LTRotation m_rDropRotation;
    std::uint8_t m_nDropper = kNoPlayer;  ///< set it before Drop
    bool m_bAmmoSaved = false;
    LoadedAmmo m_SavedAmmo;
    int m_nGhostState = 0;  ///< of who dropped it; ends with the round
    float m_fGhostGauge = 0;

    // The owner whom it was made for. Who holds it now is in the table.
    std::uint8_t m_nOwner = kNoPlayer;
    bool m_bBonusRemoved = false;  ///< taken off, as another one holds the weapon
    std::int16_t m_nBonusClip = 0;
    std::int16_t m_nBonusReserve = 0;
    std::array<std::uint32_t, 2> m_anOwnerClassValue{};
    std::array<std::uint64_t, 5> m_anLoadout{};  ///< serials of the items on it

    // The group.
    std::uint16_t m_nChargeSubWeapon = kNoWeapon;  ///< a weapon id
    std::uint16_t m_nLinkSource = kNoWeapon;       ///< weapon id of the instance that this one was created for
    std::uint16_t m_nLinkHandle = kNoWeapon;
    std::uint16_t m_nMainHandle = kNoWeapon;  ///< the own handle in the main instance
    std::uint16_t m_nChargeLinkHandle = kNoWeapon;
    std::vector<std::uint16_t> m_LinkedHandles;        ///< all others of the group
    std::map<std::uint16_t, LoadedAmmo> m_LinkedAmmo;  ///< by main handle
    const WeaponBute* m_pModeLinkRecord = nullptr;
    std::map<int, std::uint16_t> m_ModeLinks;  ///< handles by weapon id
    const WeaponBute* m_pFlagLinkRecord = nullptr;
    std::map<int, std::uint16_t> m_FlagLinks;
    std::uint16_t m_nSecondPart = kNoWeapon;
};

// What a weapon holds without its owner's items: weapon_ammo.cpp

int GetWeaponBaseClip(std::uint16_t weaponId);
/// `ofGameType`: with the numbers that the weapon has for a game type alone.
int GetWeaponBaseReserve(const WeaponBute& record, bool ofGameType);

// weapon_table.cpp

/// All weapons that carry a link to another one come with it when `withLinked` is set. kNoWeapon when there is no such
/// weapon, or no room. The bag changes nothing.
std::uint16_t CreateWeapon(std::uint16_t weaponId, std::uint8_t owner, bool itemOption = false, bool noCheck = false,
                           bool fullSetUp = true, int bag = -1, bool withLinked = true);

/// One that isn't there yet, of its "SubWeaponIndex". It goes wherever the weapon goes. Null when it can't be made.
CWeapon* CreateSecondPart(const CWeapon& weapon);

CWeapon* GetWeapon(std::uint16_t handle);      ///< null for a bad handle
CWeapon* GetHeldWeapon(std::uint16_t handle);  ///< also null when nobody has it
int GetWeaponTableSize();                      ///< the handles below it are good
std::vector<CWeapon*> GetDroppedWeapons();     ///< all that lie on the ground, by handle
std::uint8_t GetWeaponHolderSlot(std::uint16_t handle);
void SetWeaponHolderSlotWithLinked(std::uint16_t handle, std::uint8_t slot);

void GiveWeaponAway(std::uint16_t handle);     ///< with all that belongs to it: its owner's places are empty then
void MarkWeaponDropped(std::uint16_t handle);  ///< used up; it stays where it is until the next round at most
/// The second part goes too, and the weapons that a mode or a buff could have put in its place.
void ReleaseWeapon(std::uint16_t handle);
void ReleaseWeaponWithLinked(std::uint16_t handle);
void ReleaseWeaponsOf(std::uint8_t slot);  ///< who leaves; what he has dropped belongs to nobody then

// A round start runs these four in this order.
void ReleaseAllDroppedWeapons();
void ReleaseMarkedWeapons();
void ReleaseBombWeapons();
void ResetWeaponRoundCounters();

inline constexpr std::uint8_t kKnifeTeam = 0;  ///< of kGameTypeGhostMatch

/// Some maps and sides have knives only.
bool IsWeaponAllowed(std::uint16_t weaponId, std::uint8_t owner);

void ClearWeaponTable();
bool FindDroppedBombPosition(LTVector* position = nullptr);  ///< does a bomb lie on the ground
