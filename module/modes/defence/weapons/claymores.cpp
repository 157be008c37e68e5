// Mines that hurt the monsters before them. One goes off when a monster comes, the other when its owner dies.

#include "ai/kinds.h"
#include "ai/manager/object_manager.h"
#include "ai/scripted/server_object_ex.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/aimode/ai_mode.h"
#include "modes/defence/defence_weapon.h"
#include "protocol/defence_weapons.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <cmath>

namespace {

/// Tall monsters, and those that fly, are noticed higher above the mine.
float GetExtraHeight(int aiKind) {
    if (IsOneOf(aiKind, 221, 222, 223, 241, 242, 243, kSkullTrooperKind)) return 100;
    return IsOneOf(aiKind, 230, 236) ? 50 : 0;
}

// What both mines share: the cone test, the blast and the end. The derived classes fill the three
// values below and decide when HurtMonsters and Boom run. HurtMonsters has to come first, because
// Boom requests the removal that makes it stop early.
class Mine : public CAI2DefenceWeapon {
protected:
    using CAI2DefenceWeapon::CAI2DefenceWeapon;

    /// Whether a blast from here meets it.
    virtual bool IsInCone(const AIServerObjectBase& monster) const {
        // The height is dropped, so only the direction on the ground counts. With an angle of 30,
        // a monster 25 degrees to the left is met and one at 35 is not.
        const LTVector way = GetPlaceOf(monster) - GetPosition();
        const float angle = AngleBetween(GetRotationForward(GetRotation()), Normalized({way.x, 0, way.z}));
        return angle <= InRadians(m_fAngle);
    }
    /// Its feet: the middle of a tall one is far above them.
    static LTVector GetPlaceOf(const AIServerObjectBase& monster) {
        LTVector place;
        g_pServer->GetPosition(monster.m_hObject, place);
        const auto* const tall = dynamic_cast<const AIServerObjectEx*>(&monster);
        return tall ? place - tall->GetCenterOffset() : place;
    }

    /// How many it has hurt. A hit can end the round, and the mine with it.
    int HurtMonsters() const {
        const CCharacter* const owner = GetOwner();
        // Attacker and hit are put together once, before any damage is sent, so that each monster
        // gets the same values whatever the hits bring about.
        const HOBJECT attacker = m_hOwner;
        const DamageStruct hit{.m_vSourcePos = GetPosition(),
                               .m_fDamageAmount = m_fDamage,
                               .m_tWeaponType = static_cast<std::uint16_t>(m_nWeaponId),
                               .m_eDamageType = kDamageExplosion};
        int hurt = 0;
        for (const HOBJECT object : g_pServer->ObjectsInSphere(GetPosition(), m_fDamageRange, kFindAnything)) {
            const AIServerObjectBase* const monster = FindLivingMonster(object);
            if (!monster || !IsInCone(*monster)) continue;
            ++hurt;
            // Monsters are counted even when the owner's character is gone and nothing is sent;
            // the automatic mine still goes off then.
            if (owner) hit.Send(attacker, object, true);
            if (m_bRemoveRequested) break;
        }
        return hurt;
    }

    void Boom() {
        // Lets a mine go off once: whoever comes after the removal request sends no second message
        // and doesn't notify the owner again.
        if (m_bRemoveRequested) return;
        SendToClient(Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_CLAYMORE_BOOM,
                          GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_CLAYMORE_BOOM{
                              .m_hWeapon = m_hObject, .m_nOwner = static_cast<std::uint8_t>(m_nOwnerIndex)}),
                     {});
        // Set before the owner is told, so that a call that leads back here ends at the check
        // above.
        SetRemoveRequested(true);
        NotifyOwnerExpired();
    }

    float m_fDamageRange = 0;  ///< cm
    float m_fAngle = 0;        ///< degrees to each side of where it looks
    float m_fDamage = 0;
};

class CAI2DefenceWeapon_AutoClaymore : public Mine {
public:
    CAI2DefenceWeapon_AutoClaymore() : Mine(kDefenceAutoClaymore, 200) {}

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.modelFile = R"(MODELS\ITEM\ITEMBOX.ltb)";
        Mine::OnPrecreate(info, isFromLevel);
    }
    void OnUpdate() override {
        Mine::OnUpdate();
        // The search through the sphere comes last, as it costs the most; a mine that is being
        // removed or isn't ready on the clients skips it.
        if (m_bRemoveRequested || !g_pServer->IsReadyOnClients(m_hObject) || !SeesIntruder()) return;
        // Noticing and hurting use different ranges. With a search range of 500 and a damage range
        // of 200, a lone monster 450 away is seen but not hurt, and the mine stays.
        if (HurtMonsters() > 0) Boom();
    }
    void LoadTuning() override {
        ReadScriptValues({{"AI2_DefenceWeapon_AutoClaymore_Angle", &m_fAngle, 0},
                          {"AI2_DefenceWeapon_AutoClaymore_VerticalLimitPosY", &m_fHeightLimit, 0}});
        // The two values above hold for all grades; those of the grade are read apart, so that
        // they can be read again alone.
        ApplyGradeTuning();
    }
    void ApplyGradeTuning() override {
        // The scripts' function has to run before the read, which takes the values as they stand
        // at that moment.
        CallGradeFunction();
        ReadScriptValues({{GetValueName("AutoClaymoreDamage"), &m_fDamage, 0},
                          {GetValueName("AutoClaymoreRange"), &m_fDamageRange, 0, kCentimetres},
                          {GetValueName("AutoClaymoreSearchRange"), &m_fSearchRange, 0, kCentimetres}});
    }
    void DescribeTo(MessageWriter& message) const override {
        // Order and widths are the message's layout: whoever reads it must follow each change made
        // here.
        for (const float value : {m_fRange, m_fSearchRange, m_fAngle, m_fDamageRange, m_fLifeTime})
            message.WriteFloat(value);
        message.WriteBits(static_cast<std::uint32_t>(m_nGrade), 8);
    }

    bool IsInCone(const AIServerObjectBase& monster) const override {
        const float height = std::abs(GetPlaceOf(monster).y - GetPosition().y);
        // A limit of 150 becomes 250 for a kind with 100 extra. As HurtMonsters calls this
        // override too, the blast keeps to the same heights as the search.
        return height <= m_fHeightLimit + GetExtraHeight(monster.GetAIKind()) && Mine::IsInCone(monster);
    }
    /// Who can't be hurt yet is none. Bodies may touch the sphere from farther away; on the battle ship only their
    /// middle counts.
    bool SeesIntruder() const {
        constexpr float kBody = 100;
        const bool isBattleShip = GetCurrentMapKind() == kMapKindBattleShip;
        // On the battle ship the sphere is only a first, wider choice, and the distance check
        // below decides. With a search range of 300 it reaches 400, but a monster whose feet are
        // 320 away is passed over.
        const float radius = isBattleShip ? m_fSearchRange + kBody : m_fSearchRange;
        for (const HOBJECT object : g_pServer->ObjectsInSphere(GetPosition(), radius, kFindMonsters)) {
            const AIServerObject* const monster = AsMonster(FindLivingMonster(object));
            if (!monster || !IsAttackableAIKind(monster->GetAIKind()) || !monster->CanBeHurt(kDamageExplosion))
                continue;
            if (isBattleShip && HorizontalDistance(GetPlaceOf(*monster), GetPosition()) > m_fSearchRange) continue;
            if (IsInCone(*monster)) return true;
        }
        return false;
    }

    float m_fSearchRange = 0;  ///< cm, like the next one
    float m_fHeightLimit = 0;
};
REGISTER_CLASS(CAI2DefenceWeapon_AutoClaymore);

/// Nobody can get one: the shop only has the automatic ones.
class CAI2DefenceWeapon_Claymore : public Mine {
public:
    CAI2DefenceWeapon_Claymore() : Mine(kDefenceClaymore, 110) {}

    void OnOwnerDeath() override {
        Mine::OnOwnerDeath();
        // Must stay before Boom: with the removal already requested, the loop would end after its
        // first monster. Unlike the automatic mine, this one goes off even if nobody was hurt.
        HurtMonsters();
        Boom();
    }

private:
    void OnAllObjectsCreated() override {
        g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindRideTower, kKindRideTower);
        Mine::OnAllObjectsCreated();
    }
    void LoadTuning() override {
        ReadScriptValues({{"AI2_DefenceWeapon_Claymore_Angle", &m_fAngle, 0}});
        ApplyGradeTuning();
    }
    void ApplyGradeTuning() override {
        CallScriptFunction("Get_AI2DefenceWeapon_ClaymoreData", m_nGrade);
        ReadScriptValues({{"Val_AI2DefenceWeaponClaymoreDamage", &m_fDamage, 0},
                          {"Val_AI2DefenceWeaponClaymoreRange", &m_fDamageRange, 0, kCentimetres}});
    }
    void DescribeTo(MessageWriter& message) const override {
        // Shorter than the automatic mine's description: neither life time nor grade is sent, so
        // the two can't be read alike.
        for (const float value : {m_fRange, m_fDamageRange, m_fAngle}) message.WriteFloat(value);
    }
};
REGISTER_CLASS(CAI2DefenceWeapon_Claymore);

}  // namespace
