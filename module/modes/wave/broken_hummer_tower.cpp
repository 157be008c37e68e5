// What is left of a one-way armoured car in a Wave match: solid, and nothing else happens to it.

#include "protocol/message_numbers.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

// The team comes in with the creation data at PreCreate and goes out in the message that Announce
// builds at AllObjectsCreated, so m_nTeam has to be stored in the first step.
class Wave_OneWayBrokenHummerTower : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        // `data` is read as an ObjectCreateInfo for this message alone, so the cast must stay
        // behind the test. The base class gets the message afterwards and sees the info already
        // filled in.
        if (message == EngineMessage::PreCreate) OnPreCreate(*static_cast<ObjectCreateInfo*>(data));
        if (message == EngineMessage::AllObjectsCreated) Announce();
        return BaseClass::EngineMessageFn(message, data, value);
    }

private:
    void OnPreCreate(ObjectCreateInfo& info) {
        info.objectType = ObjectType::Model;
        info.flags = kFlagSolid | 0x1000;
        info.scale = {1, 1, 1};
        info.modelFile = "Models/weapons/Turret/OnewayCar_CollisionBox.ltb";
        // The cast keeps the low 8 bits, the same width that Announce writes.
        m_nTeam = static_cast<std::uint8_t>(info.userValue);
    }

    void Announce() {
        constexpr int kOneWayCar = 4;
        g_pCommon->SetFlags(m_hObject, FlagWord::User, 1, 0x7F);
        MessageWriter message;
        message.WriteBits(MSG_SC_WAVEOBJECT_BROKEN_HUMMERTOWER, 16);
        message.WriteBits(m_nTeam, 8);
        message.WriteBits(kOneWayCar, 8);
        g_pServer->SetCreationMessage(m_hObject, message.Reader());
    }

    std::uint8_t m_nTeam = 0;
};

REGISTER_CLASS(Wave_OneWayBrokenHummerTower);
