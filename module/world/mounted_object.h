// Weapons that are mounted in a level. A player who stands at one can take it over.
#pragma once

#include "engine/object.h"
#include "shell/numbers.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

class CCharacter;
class CWeapon;

class CMountedObject : public BaseClass {
public:
    CMountedObject();
    ~CMountedObject() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    void SendInit(HCLIENT client) const;  ///< its weapon; to all for a null client
    void SendEnableState(HCLIENT client, std::uint8_t user) const;
    void AnnounceUser() const;
    bool IsWithinReach(const LTVector& point) const;  ///< three times the weapon's size

    std::uint8_t GetUser() const { return m_nUser; }       ///< the player's slot, kNoPlayer for nobody
    std::uint32_t GetUseTime() const;                      ///< ms since he has got it
    CWeapon* GetWeapon() const;                            ///< may be null
    int GetMountedType() const { return m_nMountedType; }  ///< its row in host table 48
    int GetIndex() const { return m_nIndex; }
    bool IsEnabled() const { return m_bEnabled; }

protected:
    virtual bool IsMortar() const { return false; }  ///< its weapon is never shown
    virtual void GiveTo(CCharacter& character, const CWeapon& weapon);
    virtual void Disable();

    void PlaceWeapon(const LTVector& position, bool show) const;
    const LTVector& GetPosition() const { return m_vPosition; }

    std::uint8_t m_nUser = kNoPlayer;
    bool m_bEnabled = false;

private:
    void ReadProperties(const ObjectCreateInfo& info);
    void OnAllObjectsCreated();
    void CreateMountedWeapon();
    void SendCreateMessage();
    bool CanUse(const CCharacter& character) const;
    void OnUse(HOBJECT sender);
    void OnRelease(HOBJECT sender, std::uint16_t ammo);
    void Enable();
    void SendUser(bool granted, std::uint8_t user) const;

    int m_nIndex = -1;  ///< place among all mounts of the level
    std::int32_t m_nMountedType = 0;
    std::uint32_t m_nTaken = 0;  ///< clock: when its user has got it
    LTVector m_vPosition;
    LTRotation m_rRotation;
    std::uint8_t m_nTeam = kNoTeam;       ///< that may use a mortar while it is enabled
    std::uint16_t m_nWeapon = kNoWeapon;  ///< a handle
    std::string m_sTrigger, m_sWeaponLocation;
    HOBJECT m_hTrigger;         ///< where a player has to stand
    HOBJECT m_hWeaponLocation;  ///< the room that the weapon takes up
};

/// Has a few shots only.
class CMountedMortar : public CMountedObject {
public:
    CMountedMortar();
    ~CMountedMortar() override;

    void SetRotation(const LTRotation& rotation);
    bool SetMortarValue(std::int16_t shots);  ///< false, and a full load, for less than one

private:
    bool IsMortar() const override { return true; }
    void GiveTo(CCharacter& character, const CWeapon& weapon) override;
    void Disable() override;

    static constexpr std::int16_t kFullLoad = 3;
    std::int16_t m_nShots = kFullLoad;
};

class CMountedObjectMgr {
public:
    static CMountedObjectMgr& GetInstance();

    void Clear();                         ///< before a world starts
    int Register(CMountedObject* mount);  ///< answers its index
    void Remove(const CMountedObject* mount);

    std::span<CMountedObject* const> GetMounts() const { return m_Mounts; }
    CMountedObject* GetMount(int index) const;  ///< null for a bad index
    CMountedObject* FindByUser(std::uint8_t player) const;
    CMountedMortar* FindMortarByUser(std::uint8_t player) const;

    void SendInitTo(HCLIENT client) const;         ///< the disabled mounts, to a client that starts
    void SendEnableStateTo(HCLIENT client) const;  ///< of every mount with a weapon
    void SendAllTo(HCLIENT client) const;          ///< where they stand, and to everybody who uses them

private:
    std::vector<CMountedObject*> m_Mounts;
    int m_nNextIndex = 0;
};
