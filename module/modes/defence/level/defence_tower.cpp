// A tower beside the monsters' way: who pays for it shoots from it for a while.
#include "modes/defence/level/defence_structure.h"
#include "modes/defence/tower_controller.h"
#include "protocol/game_objects.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

namespace {

constexpr float kNextFrame = 0.001f;

constexpr PropertyDef kProperties[] = {
    LongInt("TowerIndex", -1),  // for the level editor
};

class AI2DefenceTower : public AI2DefenceStructure {
public:
    // Reading advances a reader, so the number and the payload are taken from a copy. The base
    // class gets `message` still at its start and can read the number again.
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override {
        MessageReader body = message;
        const std::uint32_t number = body.ReadBits(32);
        if (number == kObjectMessageFireTower && m_pController)
            m_pController->Fire(sender, Unpack<FireTowerMessage>(body).m_vPoint);
        if (number == kObjectMessageLeaveTower && m_pController) m_pController->Cancel(sender);
        return AI2DefenceStructure::ObjectMessageFn(sender, message);
    }
    // With a null client only the base state goes out, to everybody. What the controller has to
    // tell is sent to a single client, and only once there is a controller.
    void SendState(HCLIENT client) const override {
        AI2DefenceStructure::SendState(client);
        if (client && m_pController) m_pController->Sync(client);
    }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool) override {
        info.objectType = ObjectType::Model;
        info.flags = 0x1000;
        info.scale = {1, 1, 1};
        info.modelFile = "Models/weapons/Turret/TurretCar_CollisionBox.ltb";
        info.nextUpdate = kNextFrame;
    }
    void OnAllObjectsCreated() override {
        SetDefenceObjectMessage(m_hObject, kObjectDefenceTower);
        ReadScriptValues({{"AI2_DefenceTower_NeedFuel", &m_nFuelRequirement, 0},
                          {"AI2_DefenceTower_OperatingTime", &m_fOperatingTime, 0}});
        // The operating time must have been read by now, since Init takes it. Until this point the
        // pointer is null, which is why the other methods test it.
        m_pController = std::make_unique<CAI2DefenceTowerContoller>(m_hObject);
        m_pController->Init(m_fOperatingTime);
    }
    void OnUpdate() override {
        if (m_pController) m_pController->Update(g_pServer->FrameTime(m_hObject));
        // Each update asks for the next one. Without this line the controller would get no more
        // time and a running operation would not advance.
        g_pServer->SetNextUpdate(m_hObject, kNextFrame);
    }
    void Activate(HOBJECT user) override {
        // The base class switches the structure on first, then the controller equips the player
        // who paid. Deactivate keeps the same order.
        AI2DefenceStructure::Activate(user);
        if (m_pController) m_pController->Equip(user);
    }
    void Deactivate() override {
        AI2DefenceStructure::Deactivate();
        if (m_pController) m_pController->Stop();
    }

    std::unique_ptr<CAI2DefenceTowerContoller> m_pController;  ///< once all objects exist
};
REGISTER_CLASS(AI2DefenceTower, kProperties);

}  // namespace
