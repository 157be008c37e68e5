// Something that a monster throws at a point, where it hurts all around.
#pragma once

#include "protocol/game_objects.h"
#include "protocol/message_numbers.h"
#include "shell/object_list.h"
#include "shell/spline.h"
#include "world/level_object.h"

#include <cstdint>
#include <string>

/// `ObjectCreateInfo::userData` of a projectile.
struct ProjectileLaunch {
    LTVector target;
    float angle = 0;  ///< degrees
    float speed = 0;  ///< cm a second
    float damage = 0;
    float radius = 0;
    HOBJECT owner;
};

/// What monsters throw. It doesn't outlive the match.
class ThrownThing : public LevelObject {
public:
    virtual void Remove() = 0;  ///< the clients hear of it

private:
    LevelList<ThrownThing>::Entry m_Entry{*this};
};

class Wind_Projectile : public ThrownThing {
public:
    Wind_Projectile();
    ~Wind_Projectile() override;
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;  ///< it flies off
    void OnUpdate() override;

    virtual void DamageTarget(HOBJECT object);
    virtual void Advance(float seconds);
    virtual void Arrive();
    void Remove() override;
    virtual void SendCreateMessage();  ///< the clients draw the flight: here nothing moves
    virtual void AddToCreateMessage(MessageWriter& message) const {}  ///< what clients know of a kind beside its flight
    void SendDestroyMessage() const;

    ProjectileLaunch m_Launch;
    LTVector m_vStart;
    LTVector m_vControlPoint;
    LTVector m_vEnd;  ///< the ground under the target, or the target itself
    SplinePath m_Path;
    float m_fFlightTime = 0;  ///< seconds
    float m_fElapsed = 0;
    float m_fProgress = 0;  ///< 0 to 1
    std::string m_strModel = "Models/character/AI_Boss_Arena/AI_PoisonScorpion_Tail.ltb";
    std::uint32_t m_nSearchFilter = 16;
    bool m_bFallsToGround = true;
    std::uint32_t m_nObjectKind = kObjectProjectile;
    bool m_bHasReservedWord = false;  ///< in that notice, behind its handle
    bool m_bTellsAngle = false;       ///< there, before its way
    MessageNumber m_nDestroyNotice = MSG_SC_GAMEOBJECT_DESTROY;
};
