// What is left of the towers and armoured cars of a Wave match: solid, and nothing else happens to them.

#include "protocol/message_class.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "world/level_object.h"

#include <optional>

namespace {

// What differs between the wrecks. Each set of values is a template argument of Wreck, so the
// choices between them are made while compiling.
struct WreckTraits {
    const char* model;
    float scale;
    const char* animation;  ///< has the size of its body; null keeps the engine's
    std::optional<LTVector> finalDims;
    MessageNumber message;
    int car;  ///< as clients know it, 0 for a tower
};

// The only wreck with a final size of its own: it is placed by the size from the animation and
// then shrunk to 5, 5, 5.
constexpr WreckTraits kTower{.model = "Models/weapons/Turret/Turret_Broken_CollisionBox.ltb",
                             .scale = 2.1f,
                             .animation = "Turret_Broken_CollisionBox",
                             .finalDims = LTVector{5, 5, 5},
                             .message = MSG_SC_WAVEOBJECT_BROKEN_TOWER,
                             .car = 0};
constexpr WreckTraits kCar{.model = "Models/weapons/Turret/TurretCar_CollisionBox.ltb",
                           .scale = 2.1f,
                           .animation = "TurretCar_CollisionBox",
                           .finalDims = {},
                           .message = MSG_SC_WAVEOBJECT_BROKEN_HUMMERTOWER,
                           .car = 3};
// Without an animation it skips StandOnGround, so it keeps both the engine's size and the position
// at which it was created.
constexpr WreckTraits kOneWayCar{.model = "Models/weapons/Turret/OnewayCar_CollisionBox.ltb",
                                 .scale = 1.0f,
                                 .animation = nullptr,
                                 .finalDims = {},
                                 .message = MSG_SC_WAVEOBJECT_BROKEN_HUMMERTOWER,
                                 .car = 4};

// One class for all wrecks. OnPrecreate chooses the model and remembers the team, and
// OnAllObjectsCreated fits size and position before it sets the message for clients.
template <const WreckTraits& kTraits>
class Wreck : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool /*isFromLevel*/) override {
        info.objectType = ObjectType::Model;
        info.flags = kFlagSolid | 0x1000;
        info.scale = {kTraits.scale, kTraits.scale, kTraits.scale};
        info.modelFile = kTraits.model;
        // Whoever creates the wreck passes the team in the user value; it is kept because the
        // creation message is made only later.
        m_nTeam = static_cast<std::uint8_t>(info.userValue);
    }

    void OnAllObjectsCreated() override {
        g_pCommon->SetFlags(m_hObject, FlagWord::User, 1, 0x7F);
        if constexpr (kTraits.animation != nullptr) StandOnGround();
        MessageWriter message = Pack(kTraits.message);
        message.WriteBits(m_nTeam, 8);
        // Both cars share a message number, and this byte tells them apart. The tower's message
        // ends after the team.
        if (kTraits.car) message.WriteBits(kTraits.car, 8);
        SetCreationMessage(message);
    }

    void StandOnGround() const {
        LTVector dims;
        // Read first, so that the lift below has a size to work with even when the model lacks the
        // animation.
        g_pPhysics->GetDims(m_hObject, dims);
        const int animation = g_pModel->FindAnimation(m_hObject, kTraits.animation);
        // The multiplication changes dims itself, so the lift below uses the tripled size: a
        // height of 20 in the animation becomes 60 and raises the wreck by 30.
        if (animation >= 0 && g_pModel->GetAnimationDims(m_hObject, animation, dims))
            g_pPhysics->SetDims(m_hObject, dims *= 3);
        g_pServer->SetPosition(m_hObject, GetPosition() + LTVector{0, dims.y * 0.5f, 0});
        // Has to follow the lift, which is worked out from the larger size.
        if (kTraits.finalDims) g_pPhysics->SetDims(m_hObject, *kTraits.finalDims);
    }

    std::uint8_t m_nTeam = 0;
};

using Wave_BrokenTower = Wreck<kTower>;
using Wave_BrokenHummerTower = Wreck<kCar>;
using Wave_OneWayBrokenHummerTower = Wreck<kOneWayCar>;

}  // namespace

REGISTER_CLASS(Wave_BrokenTower);
REGISTER_CLASS(Wave_BrokenHummerTower);
REGISTER_CLASS(Wave_OneWayBrokenHummerTower);
