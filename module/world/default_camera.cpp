/*
 * Tells the clients position, rotation and number of a camera placed in the level, by a creation
 * message; on the server the object does nothing else.
 */
#include "protocol/movement.h"
#include "shell/class_registration.h"
#include "world/level_object.h"

constexpr PropertyDef kProperties[] = {LongInt("DefaultCameraIndex")};

/// From where those watch who don't play.
class DefaultCamera : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags = kFlagForClients;
        info.Read("DefaultCameraIndex", m_nIndex);
    }
    void OnInitialUpdate() override {
        // Packed once, so a later move of the object wouldn't change what the message says.
        SetCreationMessage(Pack(MSG_SC_DEFAULT_CAMERA,
                                GAMEPROTO_SC_DEFAULT_CAMERA{
                                    .m_vPosition = GetPosition(), .m_rRotation = GetRotation(), .m_nIndex = m_nIndex}));
    }

    std::int32_t m_nIndex = 0;
};
REGISTER_CLASS(DefaultCamera, kProperties);
