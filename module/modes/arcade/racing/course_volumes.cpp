/*
 * Turns what happens in the volumes of a racing level into messages for the rule or for clients,
 * and hands out the places where racers start again. Each volume first reads its level properties;
 * those that refer to other objects by name look them up once all objects exist. The volumes built
 * on RacerVolume keep a pass list: CanEnter refuses whoever is on it, and OnEnter puts him there
 * before OnPass does the work. The finish line, camera, sky and boost volumes build on WaveVolume
 * directly and keep no such list.
 */
#include "modes/arcade/racing/course_volumes.h"

#include "character/character.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "modes/arcade/racing.h"
#include "protocol/arcade.h"
#include "protocol/movement.h"
#include "protocol/object_messages.h"
#include "protocol/world.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

constexpr int kStartPoints = 10;

// ReadProp builds the names StartPoint1 to StartPoint10 from kStartPoints, so the count and these
// entries have to change together.
constexpr PropertyDef kCheckPointProperties[] = {
    LongInt("CheckBonusPoint"),
    LongInt("StartPointGroup"),  // for the editor alone
    Text("StartPoint1", "", kPropertyObject),
    Text("StartPoint2", "", kPropertyObject),
    Text("StartPoint3", "", kPropertyObject),
    Text("StartPoint4", "", kPropertyObject),
    Text("StartPoint5", "", kPropertyObject),
    Text("StartPoint6", "", kPropertyObject),
    Text("StartPoint7", "", kPropertyObject),
    Text("StartPoint8", "", kPropertyObject),
    Text("StartPoint9", "", kPropertyObject),
    Text("StartPoint10", "", kPropertyObject),
};
constexpr PropertyDef kSpeedProperties[] = {
    Real("CourseSpeed"),
};
constexpr PropertyDef kAngleProperties[] = {
    LongInt("UpDownAngle"),
    LongInt("LeftRightAngle"),
};
constexpr PropertyDef kCameraProperties[] = {
    LongInt("Index"),
    Text("LinkedCamera", "", kPropertyObject),
};
constexpr PropertyDef kSkyBoxProperties[] = {
    LongInt("SkyBoxIndex"),
    Text("PostProcessorName"),
};
constexpr PropertyDef kBoostProperties[] = {
    LongInt("VolumeIndex", -1),
};

/// The line counts for whoever reaches it first.
class FinishLineVolume : public WaveVolume {
    bool CanEnter(HOBJECT object) override { return IsLivingUser(object); }
    // Looser than CanEnter: somebody who dies in the volume still counts as inside for as long as
    // his character can be found.
    bool KeepInside(HOBJECT object) override { return FindCharacterById(object) != nullptr; }
    // There is no pass list here, so the same racer can touch the line again. TouchFinishLine has
    // to cope with that, and ignores whatever comes after the first finish.
    void OnEnter(HOBJECT object, float) override { TellRule(Pack(kObjectMessageFinishLine), object); }

    LevelList<FinishLineVolume>::Entry m_Entry{*this};
};

/// Tells clients how fast the course is from here on.
class RacingSpeedVolume : public RacerVolume {
    void ReadProp(ObjectCreateInfo& info) override {
        WaveVolume::ReadProp(info);
        info.Read("CourseSpeed", m_fSpeed);
    }
    void OnPass(HOBJECT racer) override { TellRule(Pack(CourseSpeedMessage{.m_fSpeed = m_fSpeed}), racer); }

    float m_fSpeed = 0;
};

/// Turns the camera of a racer while he is inside.
class CameraAngleVolume : public RacerVolume {
    void ReadProp(ObjectCreateInfo& info) override {
        WaveVolume::ReadProp(info);
        info.Read("UpDownAngle", m_Angles.m_nUpDown);
        info.Read("LeftRightAngle", m_Angles.m_nLeftRight);
    }
    void OnPass(HOBJECT racer) override { SendToPlayer(Pack(MSG_SC_CAMERAANGLE_TOUCH, m_Angles), racer); }
    // OnPass goes through the pass list, but leaving does not: this takes back the angles that the
    // touch message has set.
    void OnLeave(HOBJECT racer) override { SendToPlayer(Pack(MSG_SC_CAMERAANGLE_UNTOUCH), racer); }

    GAMEPROTO_SC_CAMERAANGLE_TOUCH m_Angles;
};

/// Shows whoever enters through a camera of the level.
class CameraVolume : public WaveVolume {
    void ReadProp(ObjectCreateInfo& info) override {
        WaveVolume::ReadProp(info);
        info.Read("Index", m_nIndex);
        ReadText(info, "LinkedCamera", m_sCamera);
    }
    // The camera is known by name only, and may be created after this volume, so its position
    // can't be looked up in ReadProp. The notice becomes the creation message of the volume, which
    // gives clients the index and position before any start message refers to that index.
    void OnAllObjectsCreated() override {
        GAMEPROTO_SC_INIT_CAMERA_VOLUME notice{.m_nIndex = static_cast<std::uint8_t>(m_nIndex)};
        g_pServer->GetPosition(FindObjectByName(m_sCamera, m_hObject), notice.m_vPosition);
        g_pServer->SetCreationMessage(m_hObject, Pack(MSG_SC_CAMERA_VOLUME_INIT, notice));
        WaveVolume::OnAllObjectsCreated();
    }
    void OnEnter(HOBJECT object, float) override {
        const CCharacter* const character = FindCharacterById(object);
        if (!character) return;
        // The empty client addresses everybody, which is why the message also carries the slot of
        // the player it is about.
        SendToClient(Pack(MSG_SC_CAMERA_VOLUME_START,
                          GAMEPROTO_SC_START_CAMERA_VOLUME{.m_nIndex = static_cast<std::int8_t>(m_nIndex),
                                                           .m_nPlayer = character->tCharacterIndex}),
                     {});
    }

    std::int32_t m_nIndex = 0;
    std::string m_sCamera;
};

/// Another sky, with a picture filter of the client.
class SkyBoxChangeVolume : public WaveVolume {
    void ReadProp(ObjectCreateInfo& info) override {
        WaveVolume::ReadProp(info);
        info.Read("SkyBoxIndex", m_Sky.m_nIndex);
        ReadValue(info, "PostProcessorName", m_Sky.m_PostProcessor);
    }
    bool CanEnter(HOBJECT object) override { return IsLivingUser(object); }
    bool KeepInside(HOBJECT object) override { return FindCharacterById(object) != nullptr; }
    void OnEnter(HOBJECT object, float) override { TellRule(Pack(m_Sky), object); }

    SkyBoxMessage m_Sky;
};

/// From here on he can boost without end.
class InfiniteBoostingRange : public WaveVolume {
    void OnEnter(HOBJECT object, float) override {
        // Characters without a client get nothing. The flags mean start, not for everybody, and
        // the argument for StartUnlimited, so only the gauge of this racer changes.
        if (const HCLIENT client = GetClientOf(FindCharacterById(object)))
            RuleHook_RacingHook76(client, true, false, true);
    }
};

}  // namespace

REGISTER_CLASS(CCheckPointVolume, kCheckPointProperties);
REGISTER_CLASS(FinishLineVolume);
REGISTER_CLASS(RacingSpeedVolume, kSpeedProperties);
REGISTER_CLASS(CameraAngleVolume, kAngleProperties);
REGISTER_CLASS(CameraVolume, kCameraProperties);
REGISTER_CLASS(SkyBoxChangeVolume, kSkyBoxProperties);
REGISTER_CLASS(InfiniteBoostingRange, kBoostProperties);

bool HasFinishLine() { return !LevelList<FinishLineVolume>::All().empty(); }

bool RacerVolume::KeepInside(HOBJECT object) { return FindCharacterById(object) != nullptr; }

void RacerVolume::OnEnter(HOBJECT object, float) {
    // The racer goes on the list before OnPass, so whoever handles the message already finds him
    // counted. IsFirstCheckPointPass relies on this order.
    m_Passers.Add(object);
    OnPass(object);
}

void CCheckPointVolume::ReadProp(ObjectCreateInfo& info) {
    WaveVolume::ReadProp(info);
    info.Read("CheckBonusPoint", m_nBonus);
    // Gaps in the numbering do no harm: with only StartPoint1 and StartPoint4 filled in,
    // m_StartNames holds two names. The handles come later, from MixStartPoints.
    for (int i = 1; i <= kStartPoints; ++i) {
        std::string name;
        ReadText(info, "StartPoint" + std::to_string(i), name);
        if (!name.empty()) m_StartNames.push_back(name);
    }
}

// The start points are other objects of the level, so their names can be resolved from here on,
// not in ReadProp. The rule hears of the checkpoint with the volume itself as the sender, before
// anybody can pass it.
void CCheckPointVolume::OnAllObjectsCreated() {
    MixStartPoints();
    TellRule(Pack(kObjectMessageCheckpointAdded), m_hObject);
    g_pServer->SetCreationMessage(m_hObject, Pack(MSG_SC_CREATE_CHECKPOINT));
    WaveVolume::OnAllObjectsCreated();
}

void CCheckPointVolume::OnPass(HOBJECT racer) {
    TellRule(Pack(CheckpointMessage{.m_nBonus = m_nBonus, .m_hVolume = m_hObject}), racer);
}

/// Always from the same order, so that nothing of the last match decides.
void CCheckPointVolume::MixStartPoints() {
    // Rebuilding from m_StartNames undoes earlier shuffles and drops handles from before. Names
    // that no object bears are left out, so the list can be shorter than the names, or empty.
    m_nNext = 0;
    m_StartPoints.clear();
    for (const std::string& name : m_StartNames)
        if (const HOBJECT point = FindObjectByName(name, m_hObject)) m_StartPoints.push_back(point);
    Shuffle(m_StartPoints);
}

HOBJECT CCheckPointVolume::PickStartPoint() {
    if (m_StartPoints.empty()) return {};
    // With three points, calls one to three take places 0, 1 and 2. The fourth finds m_nNext at 3,
    // shuffles again and takes place 0. The last point of one round may therefore come first in
    // the next.
    if (m_nNext >= m_StartPoints.size()) {
        m_nNext = 0;
        Shuffle(m_StartPoints);
    }
    return m_StartPoints[m_nNext++];
}

bool IsFirstCheckPointPass(HOBJECT volume) {
    const auto* const checkpoint = FindObject<CCheckPointVolume>(volume);
    // The passer is already on the list when the rule hears of him, so a count of 1 still means
    // the first. A handle that is no checkpoint gives false.
    return checkpoint && checkpoint->m_Passers.Count() <= 1;
}
