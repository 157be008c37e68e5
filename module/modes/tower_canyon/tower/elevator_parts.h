// What the tower's lift is made of in the level. Only the cabin moves here; what the doors do, the clients show.
#pragma once

#include "world/level_object.h"

class AI3RiveRarivElevator : public LevelObject {
public:
    /// Clients know them by these numbers, and further ones that only they are told.
    enum State : int {
        kAtRest = 0,
        kGoingDown = 2,
        kGoingToBottom = 4,
        kGoingUp = 5,  ///< only when an object message says so
        kReturning = 7,
        kBackAtTop = 8,
        kDoorsOpen = 9,
    };

    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    void BeginMatch();  ///< where the level has it
    void SetState(int state, const LTVector& target);
    void Ride(float seconds);
    bool IsAtRest() const { return m_nState == kAtRest; }
    void SendCreate(HCLIENT client) const;  ///< null: to all, like all that follow

private:
    void OnAllObjectsCreated() override;
    void SendStateChange();
    void CarryPassengers(float speed) const;
    void Arrive(int state, LTVector& position);

    int m_nState = kAtRest;
    int m_nArrivalKind = 0;  ///< 1: at a floor, 2: at the bottom
    float m_fElapsed = 0;    ///< seconds in this state
    LTVector m_vTarget;
    LTVector m_vHome;
};

/// Where the cabin stops.
class AI3RiveRarivElevatorHook : public LevelObject {
public:
    int GetIndex() const { return m_nIndex; }  ///< floor, 0 is the top

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    int m_nIndex = -1;
};

class AI3RiveRarivElevatorDoor : public LevelObject {
public:
    int GetIndex() const { return m_nIndex; }
    void SendCreate(HCLIENT client, float lowered) const;  ///< so far below its place in the level

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    int m_nIndex = -1;
    float m_fMaxOpenSliding = 0;
    LTVector m_vSlidingVelocity;
};
