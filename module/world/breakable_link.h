// A piece of the level that can be shot away, and that then shows, hides or starts up to three other objects. They can
// be links themselves.
#pragma once

#include "world/level_object.h"

#include <cstdint>
#include <string>

class BreakableLink : public LevelObject {
public:
    BreakableLink();
    ~BreakableLink() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    bool IsHurtBy(HOBJECT attacker) const override { return true; }
    bool IsDamageableBy(std::uint32_t who) const;  ///< DamageableBy

private:
    /// What the linked objects hear.
    enum class News { Owner, RoundStart, Broken };

    void OnAllObjectsCreated() override;
    void OnReset(HOBJECT sender, MessageReader message);
    void OnHit(HOBJECT attacker, const DamageStruct& hit) override;
    void ApplyDamage(int amount);
    bool IsBroken() const { return m_nDamage == m_nArmor; }
    void Break();
    void Restore();
    bool SetThere(bool there);  ///< false when nothing changes
    bool IsThere() const;
    void TellMeshes() const;  ///< whether there is a way through it
    void NotifyLinks(News news);

    std::uint32_t m_nDamageable = 3;  ///< DamageableBy
    std::uint32_t m_nDamage = 0;
    std::uint32_t m_nArmor = 0;  ///< the damage that breaks it; without any it is always broken
    std::string m_sSound;
    std::string m_sResetObject, m_sHideObject, m_sEffectObject;
    HOBJECT m_hResetObject;             ///< comes back when this one breaks
    HOBJECT m_hHideObject;              ///< goes with it
    HOBJECT m_hEffectObject;            ///< the same, and is told to play
    std::int32_t m_nPolygonGroup = -1;  ///< of the navigation mesh: the way through it
    bool m_bHasOwner = false;           ///< another link restores it
    bool m_bNotifying = false;          ///< links can form a ring
};
