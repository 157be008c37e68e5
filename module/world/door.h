// A door: level geometry that slides along a line. The clients move it; the server knows how far it is, who opens it
// and who stands in its way.
#pragma once

#include "protocol/object_messages.h"
#include "world/moving_part.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>

/// What a designer sets, and what the clients learn of it: door_setup.cpp
class Door : public MovingPart {
public:
    Door();
    ~Door() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    bool IsHurtBy(HOBJECT attacker) const override { return true; }
    bool IsSwitchedOn() const override { return m_bOpenForEvents; }

    void Toggle();                                 ///< unless it moves
    bool IsUseBlocked() const;                     ///< its triggers can't move it now
    bool IsDamageableBy(std::uint32_t who) const;  ///< DamageableBy; only a closed door that damage opens
    int GetDefaultState() const { return m_nDefaultState; }
    LTVector GetSlidPosition() const { return m_vClosedPosition + GetShift(); }
    LTVector GetShift() const override { return m_vDirection * (m_fTravel - m_fWayToOpen); }
    LTVector GetReach(float seconds) const override { return m_vDirection * (m_fSpeed * seconds); }
    std::uint32_t GetTimeAtHome() const override;

    enum State : std::uint8_t {
        kClosed,
        kOpening,
        kClosing,
        kOpenLocked,  ///< open, and its triggers have to wait
        kOpen,
        kHit,  ///< only told to clients
    };

private:
    enum Motion { kSliding, kStepSliding };  ///< the second one follows another door, or leads one
    enum Activation { kTouchAuto, kTriggerAuto, kTriggerLockedAuto, kTriggerOnOff, kTriggerLockedOnOff };

    /// Opens the door when a character is in it.
    struct TouchBox {
        std::string m_sName;
        HOBJECT m_hObject;
        LTVector m_vPosition;
        LTVector m_vDims;
    };

    void ReadProperties(ObjectCreateInfo& info);
    void OnInitialUpdate() override;
    void OnAllObjectsCreated() override;
    void FindParent();
    void SendCreateMessage();

    void Update();
    void CheckTouchBoxes();
    void Slide(bool canBeBlocked);
    void Arrive(State state);
    void OnHit(HOBJECT attacker, const DamageStruct& hit) override;
    void ApplyDamage(int amount);
    void GoToDefault();    ///< a round starts
    void SnapToDefault();  ///< without sliding
    void SetState(std::uint8_t state);

    Door* GetParent() const;  ///< null without one
    bool IsLockedKind() const { return m_nActivation == kTriggerLockedAuto || m_nActivation == kTriggerLockedOnOff; }
    bool ClosesByItself() const { return m_nActivation <= kTriggerLockedAuto; }
    float GetDefaultWay() const { return m_nDefaultState == kClosed ? m_fTravel : 0; }

    void TellDoor(HOBJECT door, ObjectMessage number);  ///< how it moves
    void TellLinks();
    void OnMotionStarts();
    void SendDoorState(HCLIENT client, bool reset);  ///< to all clients only when it begins to move
    MessageWriter PackState(std::uint8_t state) const;

    std::uint8_t m_nState = kClosed;
    std::uint8_t m_nAnnouncedState = kClosed;
    bool m_bOpenForEvents = false;  ///< what the level's events know: only a change is news to them
    LTVector m_vClosedPosition;
    LTVector m_vDirection;
    LTVector m_vDims;
    float m_fSpeed = 0;      ///< cm a second
    float m_fTravel = 0;     ///< cm between closed and open
    float m_fWayToOpen = 0;  ///< cm that are left of them
    float m_fHoldTime = 0;   ///< seconds at either end
    std::uint32_t m_nLastUpdate = 0;
    std::optional<std::uint32_t> m_nClosedAt;

    int m_nDefaultState = kClosed;
    int m_nMotion = kSliding;
    int m_nActivation = kTouchAuto;
    std::array<TouchBox, 5> m_TouchBoxes;
    std::string m_sParent, m_sChild;
    HOBJECT m_hParent, m_hChild;
    std::array<HOBJECT, 2> m_hLinks;  ///< triggers that want to hear when it moves by itself

    std::uint32_t m_nDamageToOpen = 0;  ///< 0: damage doesn't open it
    std::uint32_t m_nDamage = 0;
    std::uint32_t m_nDamageable = 0;
    std::int32_t m_nPolygonGroup = -1;  ///< of the navigation mesh: the way through the door
    bool m_bNoDeath = false;
    bool m_bResetInstantly = false;

    std::string m_sOpeningSound, m_sClosingSound;
    std::string m_sEffect, m_sEffectObject;
    std::string m_sHitEffect, m_sHitSound;
    std::string m_sOpenEffect, m_sOpenEffectObject, m_sOpenEffectBox;
    HOBJECT m_hEffectObject, m_hOpenEffectObject, m_hOpenEffectBox;
};
