// An electric fence: it shocks the monsters that come into its volume while it works.
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "modes/defence/level/defence_structure.h"
#include "modes/defence/level/event_volume.h"
#include "protocol/game_objects.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "world/object_property.h"

namespace {

// Less than a frame lasts, so the fence is updated in every frame.
constexpr float kNextFrame = 0.001f;

// Fuel, state and the news to clients come from the base class; added here are the shock, the look
// and the end after the operating time. The trigger further down reports who comes and goes.
class AI2DefenceFence : public AI2DefenceStructure {
public:
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override {
        MessageReader body = message;
        // Shocks come only from these messages, not from the update. A monster that entered while
        // the fence was off isn't shocked by switching it on.
        if (body.ReadBits(32) == kObjectMessageFence && IsSwitchedOn()) {
            const auto visitor = Unpack<FenceMessage>(body);
            if (visitor.m_bEntered) Shock(visitor.m_hMonster);
            Show(visitor.m_bEntered ? Look::Shocks : Look::On);
        }
        return AI2DefenceStructure::ObjectMessageFn(sender, message);
    }

private:
    enum class Look : std::uint32_t { Off, On, Shocks };  // clients see it by these

    void OnPrecreate(ObjectCreateInfo& info, bool) override {
        info.objectType = ObjectType::Model;
        info.flags = kFlagForClients;
        info.modelFile = "Models/character/AI_Boss_Arena/AI_PoisonScorpion_Tail.ltb";
        info.nextUpdate = kNextFrame;
    }
    void OnAllObjectsCreated() override {
        SetDefenceObjectMessage(m_hObject, kObjectDefenceFence);
        // If the requirement stays 0, TakeFuel refuses every offer and the fence can't be switched
        // on with fuel.
        ReadScriptValues({{"AI2_DefenceFence_FuelRequirement", &m_nFuelRequirement, 0},
                          {"AI2_DefenceFence_OperatingTime", &m_fOperatingTime, 0}});
        g_pServer->SetNextUpdate(m_hObject, 0.1f);
    }
    // Goes on while the fence is off, so Activate needn't start it. With an operating time of 20,
    // the first frame that brings the sum above 20 switches it off.
    void OnUpdate() override {
        if (IsSwitchedOn()) {
            m_fRunTime += g_pServer->FrameTime(m_hObject);
            if (m_fRunTime > m_fOperatingTime) Deactivate();
        }
        g_pServer->SetNextUpdate(m_hObject, kNextFrame);
    }

    // Look and run time are set first; then the base class marks it active and tells the clients.
    // Deactivate keeps the same order.
    void Activate(HOBJECT user) override {
        Begin(Look::On);
        AI2DefenceStructure::Activate(user);
    }
    void Deactivate() override {
        Begin(Look::Off);
        AI2DefenceStructure::Deactivate();
    }
    // Starting from 0 each time gives every activation the full operating time, whatever an
    // earlier one had used up.
    void Begin(Look look) {
        Show(look);
        m_fRunTime = 0;
    }
    void Show(Look look) const {
        // Clears the lowest and the highest four bits of the word and puts the look into the
        // lowest: 0, 1 or 2. The bits between belong to others and stay. A new look has to fit
        // into four bits.
        constexpr std::uint32_t kMask = 0xF000000F;
        g_pCommon->SetFlags(m_hObject, FlagWord::User, static_cast<std::uint32_t>(look), kMask);
    }
    /// The weapon's record says what it does to the monster.
    static void Shock(HOBJECT monster) {
        constexpr std::uint16_t kFenceWeapon = 951;
        DamageStruct{.m_tWeaponType = kFenceWeapon, .m_eDamageType = kDamageSpecialWeapon}.Send({}, monster, true);
    }

    float m_fRunTime = 0;  ///< seconds since it was switched on
};
REGISTER_CLASS(AI2DefenceFence);

constexpr PropertyDef kTriggerProperties[] = {
    Text("ParentObject", "", kPropertyObject),  // the fence
};

// Ties an event volume to a fence that the level names in "ParentObject".
class AI2EventVolumeTrigger_Fence : public AI2EventVolumeTrigger {
    void OnPrecreate(ObjectCreateInfo& info, bool) override { info.Read("ParentObject", m_strFence); }
    void OnAllObjectsCreated() override {
        // Looked up only now, because the fence may be created after its trigger.
        m_hFence = FindObjectByName(m_strFence, m_hObject);
        AI2EventVolumeTrigger::OnAllObjectsCreated();
    }
    void OnEnter(HOBJECT object, const AI2EventVolume&) override {
        // Characters aren't reported when they enter, so the fence doesn't shock them.
        if (!FindCharacterById(object)) Tell(object, true);
    }
    void OnLeave(HOBJECT object) override { Tell(object, false); }
    void Tell(HOBJECT object, bool hasEntered) const {
        // Nothing is sent if the name led to no object, to one of another class, or to a fence
        // that is gone.
        if (FindObject<AI2DefenceFence>(m_hFence))
            g_pServer->SendToObject(Pack(FenceMessage{.m_hMonster = object, .m_bEntered = hasEntered}), {}, m_hFence);
    }

    std::string m_strFence;
    HOBJECT m_hFence;
};
REGISTER_CLASS(AI2EventVolumeTrigger_Fence, kTriggerProperties);

}  // namespace
