// One strong shot that marks its target.

#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/model_bute.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/tech_card.h"
#include "player/player_obj.h"
#include "protocol/message_numbers.h"
#include "script/script_host.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <cstdint>

namespace {

/// How well the gun hits that part of the body.
float GetPartFactor(int hitNode) {
    const WeaponBute* const gun = GetWeaponBute(kHunterGun);
    if (!gun) return 1;
    // Goes up with each factor, even where there is no node record, because a factor belongs to
    // the node with the same index. The first node of the wanted type decides.
    int index = 0;
    for (const float factor : gun->DamageRatioPerNode) {
        const ModelNodeBute* const node = GetModelBute(index++);
        if (node && node->ModelNodeType == hitNode) return factor;
    }
    // 1 leaves the damage as it is when no node matches.
    return 1;
}

// Activate arms one shot, OnPlayerFire stamps it as kDamageCardShot, and OnPlayerShot gives that
// stamp its extra damage and its mark. Ordinary shots pass through the same methods, but there
// they only update the shot count and the low health flag.
class HunterTech : public TechCard {
public:
    explicit HunterTech(CPlayerObj& owner) : TechCard(owner, kCardHunter, kHunterGun) {}

    void Init() override {
        m_bArmed = m_bLowHealthTarget = false;
        TechCard::Init();
    }
    void ReadCardScriptData() override;

    void Activate() override {
        m_bArmed = m_bLoaded = true;
        // PrepareCardWeapon puts this number into the clip, so the gun holds just the special
        // shot.
        m_nShots = 1;
        GiveWeapon();
    }
    void OnActiveAnimationEnd(bool /*value*/) override { TakeWeaponBack(); }
    bool PrepareCardWeapon(std::uint16_t handle) override {
        // With no shot left the weapon isn't prepared at all.
        if (m_nShots < 1 || !TechCard::PrepareCardWeapon(handle)) return false;
        GetWeapon(handle)->SetClipAmmo(m_nShots);
        return true;
    }

    // Disarms but leaves m_bLoaded alone, so that it is still known whether the shot was fired.
    void OnWeaponSlotChange(int /*slot*/) override { m_bArmed = false; }
    void OnMountWeapon() override { m_bArmed = false; }
    void OnDismount() override {
        // Mounting a weapon disarmed the shot; this arms it again, unless it has been fired
        // already.
        if (HoldsCardWeapon(GetOwner())) m_bArmed = m_bLoaded;
    }
    void OnPlayerFire(CCharacter* player, DamageStruct& hit) override {
        if (!m_bArmed || !HoldsCardWeapon(player)) return;  // he may have died with it
        // The base activation waits for the shot itself; the override only hands out the gun.
        TechCard::Activate();
        m_bArmed = m_bLoaded = false;
        // OnPlayerShot tells the special shot by this type, since m_bArmed is already cleared by
        // then.
        hit.m_eDamageType = kDamageCardShot;
    }
    void OnPlayerShot(CCharacter* attacker, DamageStruct& hit, HOBJECT target, const LTVector& point,
                      const LTRotation& rotation, int entry, int index) override;
    // Applies to whatever he hits while the flag is set, not just to the character that set it.
    float GetAttackRate(const DamageStruct& /*hit*/) const override {
        return m_bLowHealthTarget ? m_fPassiveAttackRate : 0;
    }

protected:
    float m_fDetectDistance = 0;
    float m_fDetectTime = 0;

private:
    float m_fMarkDuration = 0;
    float m_fShotDamageRate = 0;
    float m_fChargingTime = 0;
    float m_fPassiveAttackRate = 0;
    bool m_bLowHealthTarget = false;  ///< he has hit somebody who had half his health or less
    bool m_bArmed = false;            ///< the next shot is the special one
    bool m_bLoaded = false;           ///< he hasn't fired it yet
    int m_nShots = 0;
};

void HunterTech::ReadCardScriptData() {
    ReadActiveData("Hunter", {{"CoolTime_Hunter", &m_fBaseCoolTime},
                              {"Duration_Hunter", &m_fMarkDuration},
                              {"Damage_Hunter", &m_fShotDamageRate},
                              {"ChargingTime_Hunter", &m_fChargingTime},
                              {"DetectDistance", &m_fDetectDistance},
                              {"DetectTime", &m_fDetectTime}});
    // Damage_Hunter is read twice with different meanings: above as the rate of the special shot,
    // here as the passive rate. The two reads can't be merged.
    ReadPassiveData("Hunter", {{"Damage_Hunter", &m_fPassiveAttackRate}});
    MessageWriter info = MakeCardInfo();
    info.WriteFloat(m_fChargingTime);
    SendCardMessage(info, true);
}

void HunterTech::OnPlayerShot(CCharacter* attacker, DamageStruct& hit, HOBJECT target, const LTVector& /*point*/,
                              const LTRotation& /*rotation*/, int /*entry*/, int /*index*/) {
    // Counts misses too, as it stands before the target check. It may fall below 0, which
    // PrepareCardWeapon treats like 0.
    --m_nShots;
    if (!target || !attacker) return;
    // Another kind of target leaves the flag as the last character set it. Of 100 health, 50
    // counts as low (100 <= 100) and 51 doesn't (102 > 100).
    if (const CCharacter* const victim = FindCharacterById(target); victim && victim->m_nMaxHealth > 0)
        m_bLowHealthTarget = victim->m_nHealth * 2.0 <= victim->m_nMaxHealth;
    if (hit.m_eDamageType != kDamageCardShot) return;

    if (IsCharacterObject(target)) {
        if (!GetReplication() || attacker->m_nCurrentWeaponSlot != kTargetSlotThrowableC4) return;
        // Scales the damage that came in: 100 with a part factor of 2 and a rate of 3 becomes 600.
        hit.m_fDamageAmount *= GetPartFactor(hit.m_nHitNode) * m_fShotDamageRate;
        // The Medic card looks for this same buff and doesn't heal whoever has it.
        CBuffManager::GetInstance().AddBuff(kBuffTarget, m_hOwner, target, nullptr, m_fMarkDuration, 1, false, 0);
    } else if (IsOneOf(GetObjectKind(target), kTargetTower, kTargetCore)) {
        // Replaces the amount instead of scaling it, so for towers and cores the damage that came
        // in doesn't count.
        hit.m_fDamageAmount = GetPartFactor(hit.m_nHitNode) * m_fShotDamageRate;
    }
}

/// In kGameTypeSuperSoldierTM all see where a bolt sticks.
class HunterTech_TM : public HunterTech {
public:
    using HunterTech::HunterTech;

    void OnPlayerShot(CCharacter* attacker, DamageStruct& hit, HOBJECT target, const LTVector& point,
                      const LTRotation& rotation, int entry, int index) override {
        if (HoldsCardWeapon(attacker)) {
            m_vBoltPoint = point;
            // Without a target the old handle stays; OnMutatorNotice clears it once the bolt has
            // been told of.
            if (target) m_hBoltTarget = target;
        }
        HunterTech::OnPlayerShot(attacker, hit, target, point, rotation, entry, index);
    }
    // Sends what OnPlayerShot stored, so it has to come after it. Both are then emptied, so that
    // the next bolt doesn't inherit them.
    void OnMutatorNotice(CCharacter* player) override {
        if (!HoldsCardWeapon(player)) return;
        MessageWriter notice = Pack(MSG_SC_CREATE_BOLT);
        notice.WriteObject(player->m_hObject);
        notice.WriteObject(m_hBoltTarget);
        notice.WriteDirection(m_vBoltPoint);
        notice.WriteFloat(m_fDetectDistance);
        notice.WriteFloat(m_fDetectTime);
        notice.WriteBits(player->tCharacterIndex, 8);
        SendToClient(notice, {});
        m_hBoltTarget = {};
        m_vBoltPoint = {};
    }

private:
    LTVector m_vBoltPoint;
    HOBJECT m_hBoltTarget;
};

REGISTER_TECH_CARD(kCardHunter, HunterTech, HunterTech_TM);

}  // namespace
