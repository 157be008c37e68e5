// A shield that stops blasts as long as it is in hand. Put on the ground it explodes, and its player hides for a while.

#include "character/character.h"
#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/explosion_shield.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/replication.h"
#include "player/player_obj.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/timers.h"
#include "shell/utils.h"

#include <cstdint>
#include <optional>
#include <utility>

namespace {

struct Place {
    LTVector position;
    LTRotation rotation;
};

/// In front of him, if there is anything that the shield can stand on or lean against.
std::optional<Place> FindPlaceForShield(const CPlayerObj& owner) {
    constexpr float kDistance = 40, kReach = 100, kAboveGround = 90, kDepth = 20;
    // Only the yaw is kept, so looking up or down neither tilts the shield nor changes how far
    // away it stands.
    const LTRotation rotation = RotationFromEuler(0, QuaternionToEuler(owner.m_rRotation).yaw, 0);
    const LTVector forward = GetRotationForward(rotation);
    LTVector position, halfExtents;
    g_pServer->GetPosition(owner.m_hObject, position);
    g_pPhysics->GetDims(owner.m_hObject, halfExtents);
    const float feet = position.y - halfExtents.y;

    // The ray runs from his centre to a point 100 ahead and 20 below his feet. With his centre at
    // height 190 and a half height of 90, the feet are at 100 and the ray ends at 80; the shield
    // is then put 40 ahead at height 190. If the ray meets nothing that CardIntersectFilter
    // accepts, there is no place.
    LTVector end = position + kReach * forward;
    end.y = feet - kDepth;
    const auto stops = [](HOBJECT object) { return CardIntersectFilter(object); };
    if (!g_pServer->CastSegment(position, end, kCastSight, stops)) return {};
    position += kDistance * forward;
    position.y = feet + kAboveGround;
    return Place{position, rotation};
}

// The shield is either in hand, which m_bContinuous tells, or on the ground, which m_hGroundShield
// tells. PlaceGroundShield goes from the first to the second and starts the hiding, which has its
// own timer and may end before or after the ground shield does.
class ShieldTech : public TechCard {
public:
    explicit ShieldTech(CPlayerObj& owner) : TechCard(owner, kCardShield, kCardWeaponShield) {}

    void Init() override {
        RemoveGroundShield();
        // TechCard::Init clears this too, but it returns early without an owner or his replication
        // info.
        m_bContinuous = false;
        TechCard::Init();
    }
    void Update(float seconds) override;
    void Release() override {
        RemoveGroundShield();
        EndHiding();
    }
    void ReadCardScriptData() override;

    // The continuous effect is that he holds the shield.

    void Activate() override {
        GiveWeapon();
        // The flag is set directly and not through BeginContinuous, so no duration runs and no
        // message goes out. While it is set, TryActivate refuses another use.
        m_bContinuous = HoldsCardWeapon(GetOwner());  // he gets none on a rope
    }
    // The base version would end the effect after a few updates, because m_fContinuousTime stays 0
    // for this card.
    void UpdateContinuous(float /*seconds*/) override {}
    void OnActiveAnimationEnd(bool /*value*/) override { OnWarheadFired(); }
    // The cool-down starts and the weapon goes back even if PlaceGroundShield finds no place for
    // the shield.
    void OnWarheadFired() override {
        TechCard::Activate();
        PlaceGroundShield();
        TakeWeaponBack();
    }
    void OnActiveStop() override {
        // With a shield on the ground, PlaceGroundShield has already cleared the flag.
        if (FindActiveShield()) return;
        m_bContinuous = false;
        if (CPlayerObj* const owner = GetOwner()) owner->SendAIShotInfo();
    }
    void OnWeaponSlotChange(int slot) override {
        // A change to the C4 slot leaves the flag alone; a change to another slot counts as
        // letting go of the shield.
        if (slot != kTargetSlotThrowableC4 && !FindActiveShield()) m_bContinuous = false;
    }
    void OnSetCurrentWeapon(std::uint16_t weaponId) override {
        if (weaponId != kCardWeaponShield) m_bContinuous = false;
    }

    void OnOwnerDeath(CCharacter* character) override {
        // Only his own death ends the holding and the hiding. A shield that already stands on the
        // ground isn't removed here.
        if (character && character->m_hObject == m_hOwner) {
            m_bContinuous = false;
            EndHiding();
        }
        TechCard::OnOwnerDeath(character);
    }
    void OnOwnerRespawn() override { EndHiding(); }
    void OnOwnerLogOut(HCLIENT /*client*/, CCharacter* character) override {
        if (character && FindShield()) RemoveGroundShield();
    }
    void OnPlayerFire(CCharacter* /*player*/, DamageStruct& /*hit*/) override { EndHiding(); }
    void OnPlayerShot(CCharacter* attacker, DamageStruct& hit, HOBJECT /*target*/, const LTVector& /*point*/,
                      const LTRotation& /*rotation*/, int /*entry*/, int /*index*/) override {
        // Only a knife attack with the shield in hand gets the card's damage; other hits keep
        // theirs.
        if (hit.m_bKnifeAttack && HoldsCardWeapon(attacker)) hit.m_fDamageAmount = m_fMeleeDamage;
    }
    void OnDamaged(HOBJECT /*attacker*/, DamageStruct& hit) override {
        // A tower's shot on the shield in hand uses it up: it is taken away and the cool-down
        // starts, but nothing is put on the ground and he doesn't hide.
        if (hit.m_eDamageType != kDamageTowerShotOnShield || !HoldsCardWeapon(GetOwner())) return;
        TakeWeaponBack();
        TechCard::Activate();
    }

    void SendStateToClient(HCLIENT client) override;
    float GetMoveSpeedRate() const override { return m_bHiding ? m_fHideMoveSpeed : 0; }
    bool IsHiddenFromAI() const override { return m_bHiding; }
    bool AbsorbsBlast(const LTVector& source, CCharacter* character) const override {
        // Only a shield in hand absorbs; as long as one exists on the ground, he gets no cover
        // from this method.
        if (!character || !m_bContinuous || FindShield()) return false;
        // way runs from the blast to him, against forward when he faces it. With forward (0, 0, 1)
        // and a blast 100 in front of him, way is (0, 0, -100) and the sum is -100, so it is
        // absorbed; 100 behind him it is 100 and he is hit.
        const LTVector forward = GetRotationForward(character->m_rRotation), way = character->GetPosition() - source;
        return way.x * forward.x + forward.y * forward.y + way.z * forward.z < 0;  // the height doesn't count
    }
    bool IsCardObject(HOBJECT object, int team) const override {
        const CExplosionShield* const shield = FindActiveShield();
        // The object counts only when asked for another team than the shield's own, and only while
        // the shield is active.
        return shield && shield->GetTeam() != team && object == m_hGroundShield;
    }
    bool GetCardObjectPos(LTVector& position) const override {
        return FindActiveShield() && g_pServer->GetPosition(m_hGroundShield, position);
    }

private:
    // Only the handle is kept, and the object is looked up on each call, so callers must expect
    // null.
    CExplosionShield* FindShield() const { return FindObject<CExplosionShield>(m_hGroundShield); }
    // A shield can still exist after it has stopped being active; Update removes it then. Methods
    // that care about its effect use this one, and those that care about the object use
    // FindShield.
    CExplosionShield* FindActiveShield() const {
        CExplosionShield* const shield = FindShield();
        return shield && shield->IsActive() ? shield : nullptr;
    }
    void PlaceGroundShield();
    void RemoveGroundShield() {
        if (CExplosionShield* const shield = FindShield()) shield->Finish(false);
        // The handle is tested and not the object, so the flag is cleared even if the shield is
        // already gone.
        if (m_hGroundShield) m_bContinuous = false;
        // The handle is emptied in the same step, so none stays behind that points to a removed
        // object.
        g_pServer->RemoveObject(std::exchange(m_hGroundShield, {}));
    }
    void EndHiding();
    MessageWriter MakeNotice(MessageNumber number, const Place& place) const;

    float m_fMeleeDamage = 0;
    float m_fHideTime = 0;
    float m_fHideMoveSpeed = 0;
    // Filled from the script and handed to the shield when it is started.
    CExplosionShield::Charge m_Charge;
    HOBJECT m_hGroundShield;
    bool m_bHiding = false;
    TimeController m_HideTimer;
};

void ShieldTech::ReadCardScriptData() {
    ReadActiveData("Shield", {{"CoolTime_Shield", &m_fBaseCoolTime},
                              {"Damage_Shield", &m_Charge.m_fDamage},
                              {"MeleeDamage_Shield", &m_fMeleeDamage},
                              {"Radius_Shield", &m_Charge.m_fRadius, {}, kCentimetres},
                              {"HideTime_Shield", &m_fHideTime},
                              {"HideMoveSpeed_Shield", &m_fHideMoveSpeed},
                              {"ShieldExplosionTime", &m_Charge.m_fTime},
                              {"ShieldExplosionAngle", &m_Charge.m_fAngle}});
    CallScriptFunction("PassiveData_Shield", m_nGrade, m_fEnchantFactor);
}

void ShieldTech::Update(float seconds) {
    // If a Tick makes the shield inactive, it is removed on the next update, not in the same one.
    if (CExplosionShield* const shield = FindShield()) {
        if (shield->IsActive())
            shield->Tick();
        else
            RemoveGroundShield();
    }
    if (m_bHiding) {
        m_HideTimer.Update(g_pServer->Milliseconds());
        if (m_HideTimer.m_bDone) EndHiding();
    }
    TechCard::Update(seconds);
}

void ShieldTech::PlaceGroundShield() {
    const CPlayerObj* const owner = GetOwner();
    // One shield at a time: the handle holds only one, and a second would leave the first without
    // anyone to tick or remove it.
    if (!owner || FindShield()) return;
    const auto place = FindPlaceForShield(*owner);
    // Without a place there is no hiding either, since both begin below.
    if (!place) return;
    auto* const shield = dynamic_cast<CExplosionShield*>(g_pServer->CreateObject(
        g_pServer->FindClass("CExplosionShield"), {.objectType = ObjectType::Model,
                                                   .flags = 0x7000,
                                                   .position = place->position,
                                                   .rotation = place->rotation,
                                                   .scale = {1.5f, 1.5f, 1.5f},
                                                   .modelFile = "Models/WEAPONS/Shield/QV-WAVE_Shield_Ground.ltb",
                                                   .skins = {"ModelTextures/Weapons/Shield/QV-AI_WAVE-Shield.dtx"}}));
    // The cast gives null for a missing object as well as for one of another class. Nothing of the
    // card's state has been changed up to here.
    if (!shield) return;
    m_hGroundShield = shield->m_hObject;
    shield->SetOwner(*owner);
    shield->Start(m_Charge);
    SendToClient(MakeNotice(MSG_SC_TECHCARD_SHIELD_CREATE, *place), {});
    m_bHiding = true;
    // A fresh timer, so that the end of an earlier hiding can't finish this one at once.
    m_HideTimer = {};
    m_HideTimer.Start(ToMilliseconds(m_fHideTime));
    // It is out of his hand now. TryActivate is then held back by the cool-down that
    // OnWarheadFired started before this call.
    m_bContinuous = false;
}

void ShieldTech::EndHiding() {
    // Firing, death, respawn, release and the timer all lead here, so the flag is tested and
    // cleared in one step and the clients get one notice for each hiding. It is cleared even if
    // the owner can't be found any more.
    if (!std::exchange(m_bHiding, false)) return;
    m_HideTimer = {};
    const CPlayerObj* const owner = GetOwner();
    if (!owner) return;
    MessageWriter notice = Pack(MSG_SC_TECHCARD_SHIELD_HIDE_CANCEL);
    notice.WriteBits(owner->tCharacterIndex, 8);
    SendToClient(notice, {});
}

// Builds the same fields for the creation of a shield and for a client that gets the state later,
// so both messages keep one layout. Without an owner the index is kNoPlayer, and without
// replication info the team is -1, sent as 32 set bits.
MessageWriter ShieldTech::MakeNotice(MessageNumber number, const Place& place) const {
    const CPlayerObj* const owner = GetOwner();
    const PlayerReplicationInfo* const info = GetReplication();
    MessageWriter notice = Pack(number);
    notice.WriteBits(owner ? owner->tCharacterIndex : kNoPlayer, 8);
    notice.WriteDirection(place.position);
    notice.WriteRotation(place.rotation);
    notice.WriteFloat(m_fHideTime);
    notice.WriteFloat(m_fHideMoveSpeed);
    notice.WriteBits(static_cast<std::uint32_t>(info ? info->m_TeamIndex : -1), 32);
    return notice;
}

void ShieldTech::SendStateToClient(HCLIENT client) {
    TechCard::SendStateToClient(client);
    // Only a hiding player needs the extra notice; a ground shield whose player is no longer
    // hiding isn't announced by it.
    if (!m_bHiding) return;
    const CExplosionShield* const shield = FindShield();
    // Hiding can outlast the shield, and then the notice carries an empty place.
    const Place place = shield ? Place{shield->GetPosition(), shield->GetRotation()} : Place{};
    SendToClient(MakeNotice(MSG_SC_TECHCARD_SHIELD_LOGIN_CREATE, place), client);
}

REGISTER_TECH_CARD(kCardShield, ShieldTech, ShieldTech);

}  // namespace
