/*
 * Marks fighters and towers that are inside a box-shaped volume, for as long as the volume lives.
 * CreateSmokeVolume makes the object and starts its life timer; updates then look for objects in
 * the box and set their flag, and leaving clears it. When the timer runs out, the volume
 * unregisters, clears its objects and removes itself.
 */
#include "modes/wave/smoke_volume.h"

#include "ai/states/state_steps.h"
#include "character/character.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/structures/tower.h"
#include "modes/wave/volume_observers.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/timers.h"
#include "world/volume.h"

namespace {

constexpr float kHalfExtent = 1000, kModelScale = 10;
constexpr float kCheckInterval = 0.2f;  // seconds

void SetInSmoke(HOBJECT object, bool isInSmoke) {
    // The flag exists on two unrelated types, so the fighter is tried first and the tower second;
    // a target that is neither stays as it is.
    if (!WaveObjectSets::GetInstance().IsValidTarget(object)) return;
    if (CCharacter* const fighter = FindFighter(object))
        fighter->m_bInSmoke = isInSmoke;
    else if (auto* const tower = FindObject<WaveTurret>(object))
        tower->m_bInSmoke = isInSmoke;
}

}  // namespace

class SmokeGrenadeVolume : public WaveVolume, public VolumeObserver {
public:
    void StartLife(std::uint32_t duration) { m_Life.Start(duration); }

private:
    void OnPrecreate(ObjectCreateInfo& info, float /*createdFrom*/) override {
        info.objectType = ObjectType::Model;
        info.flags = kFlagTouch | 0x1000;
        info.scale = {kModelScale, kModelScale, kModelScale};
        info.modelFile = "Working/PhysicsTestBox.ltb";
        info.nextUpdate = kCheckInterval;
    }
    void OnAllObjectsCreated() override {
        g_pPhysics->SetDims(m_hObject, {kHalfExtent, kHalfExtent, kHalfExtent});
        VolumeObserverRegistry::GetInstance().Register(*this);
        WaveVolume::OnAllObjectsCreated();
    }

    bool CanEnter(HOBJECT object) override {
        constexpr std::uint32_t kKinds = kKindPlayer | kKindSquad | kKindPlacedWeapon | kKindRideTower;
        return (g_pCommon->Flags(object, FlagWord::Kind) & kKinds) != 0;
    }
    void OnEnter(HOBJECT object, float /*force*/) override { SetInSmoke(object, true); }
    void OnLeave(HOBJECT object) override {
        // The object may no longer exist when it leaves, so it is looked up before its flag is
        // touched.
        if (FindObject(object)) SetInSmoke(object, false);
    }
    void OnClear(HOBJECT object) override { SetInSmoke(object, false); }

    void OnUpdate() override {
        m_Life.Update(g_pServer->Milliseconds());
        if (m_Life.m_bDone) {
            // Unregistering comes before the removal, so that the registry doesn't keep a
            // reference to a removed volume. The return keeps the code below from using it.
            VolumeObserverRegistry::GetInstance().Unregister(*this);
            ClearObjects();
            g_pServer->RemoveObject(m_hObject);
            return;
        }
        WaveVolume::OnUpdate();
        for (const HOBJECT object : g_pServer->ObjectsInBox(m_vFirstCorner, m_vSecondCorner)) OnTouch(object, 1);
        // The flag is a plain bool, not a count. With two overlapping clouds, leaving the first
        // clears it although the second still covers him, and the second sets it again here at its
        // next update.
        for (const HOBJECT object : m_Inside) SetInSmoke(object, true);  // he may have left another cloud
    }

    void OnObjectRemoved(HOBJECT object) override {
        // The flag is cleared first, while the object is still listed as inside.
        OnLeave(object);
        RemoveObject(object);
    }
    std::uint32_t GetKey() const override { return m_hObject.id; }

    TimeController m_Life;
};
REGISTER_CLASS(SmokeGrenadeVolume);

void CreateSmokeVolume(const LTVector& position, std::uint32_t lifeTime) {
    auto* const volume = dynamic_cast<SmokeGrenadeVolume*>(
        g_pServer->CreateObject(g_pServer->FindClass("SmokeGrenadeVolume"), {.position = position}));
    // The cast gives null when no object was made or it has another class; then there is no life
    // to start.
    if (volume) volume->StartLife(lifeTime);
}
