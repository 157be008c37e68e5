/*
 * Keeps a list of the objects inside a box and calls hooks when they come and go. Entry is driven
 * by the engine's touch messages through OnTouch. Leaving is found by OnUpdate, which asks at each
 * interval what is still in the box. The corners for that question are worked out once, in
 * OnAllObjectsCreated, so it has to run before the checks mean anything.
 */
#include "world/volume.h"

#include "character/character.h"
#include "character/find_character.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/math.h"

#include <algorithm>

namespace {

constexpr std::uint32_t kObjectFlags = 0x21210000;  // kFlagTouch, and what only clients look at
constexpr float kCheckInterval = 0.2f;

/// The clients of the dead and of observers go on reporting places.
bool IsOutOfPlay(HOBJECT object) {
    const CCharacter* const character = FindCharacterById(object);
    return character && !IsLiving(*character);
}

}  // namespace

WaveVolume::WaveVolume() = default;
WaveVolume::~WaveVolume() = default;

std::uint32_t WaveVolume::EngineMessageFn(EngineMessage message, void* data, float value) {
    switch (message) {
        case EngineMessage::PreCreate: OnPrecreate(*static_cast<ObjectCreateInfo*>(data), value); break;
        case EngineMessage::Update: OnUpdate(); break;
        case EngineMessage::Touch: OnTouch(static_cast<const Contact*>(data)->object, value); break;
        case EngineMessage::AllObjectsCreated: OnAllObjectsCreated(); break;
        default: break;
    }
    // The parent gets each message too, after the volume has dealt with it.
    return BaseClass::EngineMessageFn(message, data, value);
}

void WaveVolume::OnPrecreate(ObjectCreateInfo& info, float createdFrom) {
    info.flags |= kObjectFlags;
    info.objectType = ObjectType::Volume;
    // Starts the checks; OnUpdate then asks for each following one itself.
    info.nextUpdate = kCheckInterval;
    if (createdFrom == kCreatedFromLevel) ReadProp(info);
}

void WaveVolume::ReadProp(ObjectCreateInfo& info) {
    info.modelFile = info.name.substr(0, 127);  // the level keeps its brushes by name
    info.Read("VolumeIndex", m_nVolumeIndex);
}

/// The corners turn about the world's origin, as the levels expect.
void WaveVolume::OnAllObjectsCreated() {
    LTVector position, dims;
    LTRotation rotation;
    g_pServer->GetPosition(m_hObject, position);
    g_pServer->GetRotation(m_hObject, rotation);
    g_pPhysics->GetDims(m_hObject, dims);
    const Matrix4 turn = QuaternionToMatrix(rotation);
    // The dims are half sizes: at (10, 0, 0) with dims (1, 1, 1) and no rotation the corners are
    // (9, -1, -1) and (11, 1, 1), and the floor is at y = -1.
    m_vFirstCorner = TransformPoint(turn, position - dims);
    m_vSecondCorner = TransformPoint(turn, position + dims);
    m_vReference = {position.x, m_vFirstCorner.y, position.z};
}

void WaveVolume::OnTouch(HOBJECT object, float force) {
    // Touches can repeat while an object stays inside; the last test keeps it from being listed
    // and entered twice.
    if (IsOutOfPlay(object) || !CanEnter(object) || FindObject(object)) return;
    m_Inside.push_back(object);
    OnEnter(object, force);
}

void WaveVolume::OnUpdate() {
    // Goes over a copy, because OnLeave may change m_Inside and that would break the loop.
    for (const HOBJECT object : std::vector(m_Inside)) {
        if (!FindObject(object)) continue;  // an earlier one has taken it along
        if (KeepInside(object)) {
            if (!IsOutOfPlay(object) && IsTouching(object)) continue;
            OnLeave(object);
        }
        // Does nothing if OnLeave has removed the object already.
        std::erase(m_Inside, object);
    }
    g_pServer->SetNextUpdate(m_hObject, kCheckInterval);
}

void WaveVolume::RemoveObject(HOBJECT object) { std::erase(m_Inside, object); }

bool WaveVolume::IsTouching(HOBJECT object) const {
    const std::vector<HOBJECT> touching = g_pServer->ObjectsInBox(m_vFirstCorner, m_vSecondCorner);
    return std::ranges::find(touching, object) != touching.end();
}

HOBJECT WaveVolume::FindObject(HOBJECT object) const {
    return std::ranges::find(m_Inside, object) != m_Inside.end() ? object : HOBJECT{};
}

void WaveVolume::ClearObjects() {
    for (const HOBJECT object : std::vector(m_Inside)) OnClear(object);
    // Also drops what OnClear may have added in the meantime.
    m_Inside.clear();
}

bool IsLivingUser(HOBJECT object) {
    const CCharacter* const character = FindCharacterById(object);
    const UserInfo* const user = character ? GetUserInfoSlot(character->tCharacterIndex) : nullptr;
    // Without a character user is null, so the first test also guards the call on character.
    return user && character->IsAlive() && user->bInUse && !user->bComputer;
}
