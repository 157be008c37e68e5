/*
 * Sets up a team's camp from its level properties, puts it on the ground and keeps it closed to
 * damage until a message opens it. OnPrecreate reads team, type and health, and
 * OnAllObjectsCreated uses them to find the final place. ObjectMessageFn sets m_bOpen, which
 * TakeDamage checks before it lets the parent class count a hit. When the camp falls, the other
 * team gets a point.
 */
#include "modes/wave/structures/base_camp.h"

#include "character/character.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "modes/wave/structures/tower_factory.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "shell/choices.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/senders.h"
#include "world/object_property.h"

#include <numbers>

namespace {

constexpr const char* kTeams[] = {"GR_TEAM", "BL_TEAM", "ANY_TEAM"};

constexpr PropertyDef kProperties[] = {
    Text("Team", "GR_TEAM", kPropertyChoices),
    Text("Type", "NangpaLa", kPropertyChoices),
    LongInt("Health", 35000, kPropertyChoices),
};

constexpr PropertyChoices kChoices[] = {{"Team", kTeams}, {"Type", kBaseCampTypes}};

struct BaseCampPlugin : ChoicePlugin {
    BaseCampPlugin() : ChoicePlugin(kChoices) {}
};

// Used for the model and again for its dims, so that the two keep the same size.
constexpr float kScale = 2.1f;
constexpr LTVector kUp{0, 1, 0};

// The numbers don't follow the order of kTeams: BL_TEAM is 0 and GR_TEAM 1. Any other text,
// ANY_TEAM included, gives kNoTeam.
std::uint8_t ReadTeam(const ObjectCreateInfo& info) {
    std::string team;
    info.Read("Team", team);
    return team == "BL_TEAM" ? 0 : team == "GR_TEAM" ? 1 : kNoTeam;
}

}  // namespace

/// The levels place the camps by other models than the one that is hit.
void Wave_BaseCamp::OnPrecreate(ObjectCreateInfo& info, bool /*isFromLevel*/) {
    info.objectType = ObjectType::Model;
    info.flags = kFlagSolid | 0x1000;
    info.modelFile = "Models/WEAPONS/Turret/Skyguard_CollisionBox.ltb";
    info.scale = {kScale, kScale, kScale};

    info.Read("Health", m_nHealth);
    // Tuning, where there is some, wins over the level: 35000 there and 50000 here give 50000. The
    // maximum is taken only afterwards, so the camp starts at full health.
    if (TowerTuning tuning; ReadTowerTuning(TowerGroup::BaseCamp, tuning))
        m_nHealth = TruncateToInt32(tuning.m_fHealth);
    m_nMaxHealth = m_nHealth;
    m_nTeam = ReadTeam(info);
    std::string type;
    info.Read("Type", type);
    if (type == "OneWay") m_nKind = kWaveOneWayBaseCamp;

    if (m_nTeam == 1) {
        // Both turns are around the same axis and add up: 15 - 20 = -5 degrees.
        RotateAroundAxis(info.rotation, kUp, 0.2617994f);
        RotateAroundAxis(info.rotation, kUp, -InRadians(20));
        if (m_nKind == kWaveBaseCamp) info.position += {430, 50, -50};
    } else if (m_nTeam == 0 && m_nKind == kWaveBaseCamp) {
        info.position.y += 500;
    }
}

void Wave_BaseCamp::OnAllObjectsCreated() {
    SetDimsFromAnimation("Skyguard_CollisionBox", kScale);
    LTVector position = GetPosition();
    LTRotation rotation = GetRotation();
    // Uses the rotation before the half turn below; after it, the camp would move 1200 the other
    // way. It also precedes the cast, so the ground is that of the new place.
    if (m_nKind == kWaveBaseCamp && m_nTeam == 1) position += GetRotationForward(rotation) * 1200;
    const auto isOther = [this](HOBJECT object) { return object != m_hObject; };
    // Looks from 600 above to 200 below: at height 100, from 700 down to -100. The camp itself is
    // left out, or the ray could stop at its own box. Without a hit the height stays.
    if (const auto ground = g_pServer->CastSegment(position + LTVector{0, 600, 0}, position - LTVector{0, 200, 0},
                                                   kCastObjects | kCastReportPolygon, isOther))
        position.y = ground->point.y;
    g_pServer->SetPosition(m_hObject, position);
    RotateAroundAxis(rotation, kUp, std::numbers::pi_v<float>);
    g_pServer->SetRotation(m_hObject, rotation);
    g_pCommon->SetFlags(m_hObject, FlagWord::User, 0x7F, 0x7F);
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindCore, kKindCore);
    WaveObject::OnAllObjectsCreated();
}

std::uint32_t Wave_BaseCamp::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    MessageReader body = message;  // the parent gets the message unread
    const std::uint32_t number = body.ReadBits(32);
    // The fields are read in order: number, team, and for kObjectMessageOpenCampFor a player's
    // slot. A message for another team opens nothing.
    if (IsOneOf(number, kObjectMessageOpenCamp, kObjectMessageOpenCampFor) &&
        IsTeam(static_cast<int>(body.ReadBits(8)))) {
        m_bOpen = true;
        if (number == kObjectMessageOpenCamp)
            TellThatOpen({});
        else if (const HCLIENT client = GetClientOf(GetCharacterInSlot(static_cast<int>(body.ReadBits(8)))))
            TellThatOpen(client);
    }
    return WaveObject::ObjectMessageFn(sender, message);
}

void Wave_BaseCamp::TellThatOpen(HCLIENT client) const {
    constexpr int kIsOpen = 4;
    MessageWriter message = Pack(MSG_SC_WAVEOBJECT_MESSAGE);
    message.WriteObject(m_hObject);
    message.WriteBits(kIsOpen, 16);
    message.WriteBits(m_nTeam, 16);
    SendToClient(message, client, Delivery::Unreliable);
}

void Wave_BaseCamp::TakeDamage(HOBJECT attacker, DamageStruct& hit) {
    if (m_bOpen && !IsTeam(GetAttackerTeam(attacker))) WaveObject::TakeDamage(attacker, hit);
}

void Wave_BaseCamp::OnDestroyed(HOBJECT attacker, const DamageStruct& hit) {
    SendPointsToRoundMgr(GetOtherTeam(), 1);
    WaveObject::OnDestroyed(attacker, hit);
}

REGISTER_CLASS(Wave_BaseCamp, kProperties, MakePlugin<BaseCampPlugin>);
