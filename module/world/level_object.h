// The base of a level's objects. What can be hit says so in two functions:
//
//     class DefenseCore : public LevelObject {
//         void OnHit(HOBJECT attacker, const DamageStruct& hit) override { … }  // only hits that count come here
//         bool IsHurtBy(HOBJECT attacker) const override { … }  // only where players may hurt it, too
//     };
#pragma once

#include "engine/object.h"

struct DamageStruct;

inline constexpr std::uint32_t kBodilessFlags = kFlagForClients | 0x20000000;  ///< of a place or an area

class LevelObject : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    virtual bool IsSwitchedOn() const { return false; }  ///< asked by a map's events

    /// Whose hits count. A client says itself what its player has hit, and could name any object: those of players
    /// only count where a class wants them. The attacker is null for what nobody did.
    virtual bool IsHurtBy(HOBJECT attacker) const;

protected:
    /// What a class calls its parent, so that nobody passes over the functions here. The engine's is ::BaseClass.
    using BaseClass = LevelObject;

    virtual void OnHit(HOBJECT attacker, const DamageStruct& hit) {}

    virtual void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {}
    virtual void OnInitialUpdate() {}
    virtual void OnUpdate() {}
    virtual void OnAllObjectsCreated() {}

    LTVector GetPosition() const;
    LTRotation GetRotation() const;
    void SetCreationMessage(MessageReader message) const;

private:
    bool m_bRestored = false;  ///< out of a saved match: it hears of updates only, as the clients know it
};

/// Tells the rule, through the round manager, that the level has such an object.
void TellRule(MessageReader message, HOBJECT sender);
