// Charges that go off after a while, unless somebody defuses them.
#pragma once

#include "modes/kings/objects/object_base.h"
#include "shell/numbers.h"
#include "shell/timers.h"

#include <cstdint>

class CCharacter;
class CPlayerObj;

struct C4Blast {
    float m_fRadius = 0;  ///< also how far away one can defuse it
    float m_fPower = 0;   ///< damage in its middle; at its edge it is half as much
    std::uint16_t m_tWeaponType = kNoWeapon;
};

/// The client's own character, if it is that of the slot and may still do something.
CPlayerObj* FindC4User(HCLIENT client, std::uint8_t player);

class CKingsServerObjectC4DefuseC4 : public CKingsServerObjectBase {
public:
    /// The time is in milliseconds.
    virtual void Arm(const LTVector& position, const LTRotation& rotation, std::uint32_t time, const C4Blast& blast);

    void OnAnnounced(HCLIENT client) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;

protected:
    void ArmAt(const LTVector& position, const LTRotation& rotation, std::uint32_t time, const C4Blast& blast);

    // Of who has thrown it.
    bool m_bThrown = false;
    LTRotation m_rThrower;
    std::uint8_t m_nThrower = kNoPlayer;

private:
    void OnUpdate() override;
    void Explode();
    void OnDefuseRequest(HCLIENT client, MessageReader message);
    void OnCancelRequest(HCLIENT client, MessageReader message);
    void OnDefused(const CCharacter& defuser);
    CCharacter* GetDefuser() const;  ///< null also when he has left or died

    C4Blast m_Blast;
    TimeController m_Explosion;
    TimeController m_Defuse;
    HOBJECT m_hDefuser;
};

class CKingsServerObjectC4DefuseC4Throwable : public CKingsServerObjectC4DefuseC4 {
public:
    void Arm(const LTVector& position, const LTRotation& rotation, std::uint32_t time, const C4Blast& blast) override;
    void SetThrowerInfo(bool thrown, const LTRotation& rotation, std::uint8_t player);
    bool Stick(const LTVector& position, const LTRotation& rotation);  ///< false when it has stuck before

private:
    bool m_bStuck = false;
};
