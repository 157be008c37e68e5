/*
 * Reads jump stands from the level, keeps the slots of the characters on them, and hands a thrown
 * player to BeginCarry with a path and a flight time. OnEnter and OnLeave maintain m_Users, which
 * CanThrow consults; Throw itself checks nothing, so its caller has to ask first. Once the level's
 * objects exist, a stand registers with the rule and sets its creation message, through virtual
 * functions that AI3JumpStand replaces. That class adds an open state: later changes go through
 * Switch, which notes the time of closing for IsOpen, while its callers tell the clients.
 */
#include "world/jump_stand.h"

#include "character/character.h"
#include "character/find_character.h"
#include "player/player_obj.h"
#include "protocol/object_messages.h"
#include "protocol/world_machines.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "world/level_object.h"
#include "world/object_property.h"
#include "world/path_node.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace {

constexpr PropertyDef kProperties[] = {
    LongInt("StandIndex", -1),
    Text("Type", "CurveBuilder", kPropertyChoices),
    LongInt("PathStartNode", -1),  // the clients fly along a path between two of its nodes
    LongInt("PathEndNode", -1),
    LongInt("NodeMovingTime"),
    Vector("Dims", {}, kPropertyBox | 0x10),
    Bool("StartUse"),  // this and the next one: AI3 stands only
    Text("EffectName", "", 0x2000000),
};
// JumpStand registers only the first six entries, up to Dims. A new property for both classes
// belongs before StartUse, and this number has to grow with it.
constexpr std::size_t kPlainProperties = 6;

constexpr const char* kTypes[] = {"CurveBuilder"};
constexpr PropertyChoices kChoices[] = {{"Type", kTypes}};

struct CJumpStandPlugin : ChoicePlugin {
    CJumpStandPlugin() : ChoicePlugin(kChoices) {}
};

// The fields have 16 bits but the property is read with 32, starting from the field's present
// value so that its default can survive. A number outside the 16 bits wraps: 70000 becomes 4464.
void ReadWord(const ObjectCreateInfo& info, std::string_view property, std::int16_t& out) {
    std::int32_t number = out;
    info.Read(property, number);
    out = static_cast<std::int16_t>(number);
}

// The position is asked of the server at each call, while the rotation is the one OnPrecreate
// stored.
GAMEPROTO_SC_JUMPSTAND_ALLOCATE Describe(const JumpStand& stand) {
    GAMEPROTO_SC_JUMPSTAND_ALLOCATE description{.m_hStand = stand.m_hObject,
                                                .m_nIndex = stand.m_nStandIndex,
                                                .m_nStartNode = stand.m_nPathStartNode,
                                                .m_nEndNode = stand.m_nPathEndNode,
                                                .m_nNodeTime = stand.m_nNodeMovingTime,
                                                .m_vDims = stand.m_vDims,
                                                .m_rRotation = stand.m_rRotation};
    g_pServer->GetPosition(stand.m_hObject, description.m_vPosition);
    return description;
}

MessageWriter PackState(const AI3JumpStand& stand, bool timed) {
    return Pack(MSG_SC_AI3JUMPSTAND_ENABLE,
                GAMEPROTO_SC_AI3JUMPSTAND_ENABLE{
                    .m_nIndex = stand.m_nStandIndex, .m_bEnabled = stand.m_bEnabled, .m_bTimed = timed});
}

}  // namespace

JumpStand* FindJumpStand(HOBJECT object) { return FindObject<JumpStand>(object); }

REGISTER_CLASS(JumpStand, std::span(kProperties).first(kPlainProperties), MakePlugin<CJumpStandPlugin>);
REGISTER_CLASS(AI3JumpStand, kProperties, MakePlugin<CJumpStandPlugin>);

JumpStand::JumpStand() = default;
JumpStand::~JumpStand() = default;

void JumpStand::OnPrecreate(ObjectCreateInfo& info, float createdFrom) {
    ReadWord(info, "StandIndex", m_nStandIndex);
    ReadWord(info, "PathStartNode", m_nPathStartNode);
    ReadWord(info, "PathEndNode", m_nPathEndNode);
    info.Read("NodeMovingTime", m_nNodeMovingTime);
    info.Read("Dims", m_vDims);
    m_rRotation = info.rotation;
    WaveVolume::OnPrecreate(info, createdFrom);
}

void JumpStand::OnAllObjectsCreated() {
    WaveVolume::OnAllObjectsCreated();
    // Both ends count: from node 3 to node 7 there are 5 nodes, which at 500 ms each make a moving
    // time of 2500 ms.
    const std::int64_t nodes = std::abs(m_nPathEndNode - m_nPathStartNode + 1);
    m_nMovingTime = static_cast<int>(nodes * m_nNodeMovingTime);
    Register();
    SendCreateMessage();
}

void JumpStand::Register() { TellRule(Pack(kObjectMessageJumpStandAdded), m_hObject); }

void JumpStand::SendCreateMessage() {
    g_pServer->SetCreationMessage(m_hObject, Pack(MSG_SC_JUMPSTAND_ALLOCATE, Describe(*this)));
}

// ---- Who stands on it

bool JumpStand::CanEnter(HOBJECT object) { return IsLivingUser(object) && !FindUser(FindCharacterById(object), false); }

// The search repeats the one in CanEnter and keeps a slot from being listed twice.
void JumpStand::OnEnter(HOBJECT object, float /*force*/) {
    const CCharacter* const character = FindCharacterById(object);
    if (character && !FindUser(character, false)) m_Users.push_back(character->tCharacterIndex);
}

/// Of a player who has left the match only the empty slot is known: the next one there can use the stand again.
void JumpStand::OnLeave(HOBJECT object) {
    if (const CCharacter* const character = FindCharacterById(object))
        RemoveUser(character->tCharacterIndex);
    else
        std::erase_if(m_Users, [](std::uint8_t slot) { return !GetCharacterInSlot(slot); });
}

// The answer tells whether he was listed before the call, so it is true even when this call has
// just removed him.
bool JumpStand::FindUser(const CCharacter* character, bool remove) {
    if (!character || std::ranges::find(m_Users, character->tCharacterIndex) == m_Users.end()) return false;
    if (remove) RemoveUser(character->tCharacterIndex);
    return true;
}

void JumpStand::RemoveUser(std::uint8_t slot) { std::erase(m_Users, slot); }

// ---- Who flies

bool JumpStand::CanThrow(CCharacter& character) const {
    constexpr float kAside = 300;  // cm
    LTVector place;
    g_pServer->GetPosition(m_hObject, place);
    // Being listed isn't enough, since an AI3JumpStand keeps its users after they walk off; he
    // must also be near. With Dims of 100 on each axis the limit is about 173 + 300 = 473 cm from
    // the stand's position.
    return IsOpen() && std::ranges::find(m_Users, character.tCharacterIndex) != m_Users.end() &&
           VectorDistance(place, character.GetPosition()) <= VectorLength(m_vDims) + kAside;
}

void JumpStand::Throw(CPlayerObj& player) const {
    constexpr float kUnknownFlight = 8;                 // seconds, where the level doesn't say how long it takes
    constexpr float kLeastAside = 500, kCurve = 0.25f;  // the way is a curve through its nodes
    LTVector place;
    g_pServer->GetPosition(m_hObject, place);
    CarryWay way{
        .m_Points = FindPath(m_nPathStartNode, m_nPathEndNode, place), .m_fAside = kLeastAside, .m_bFlight = true};
    // The stand's own position becomes the first point, so that the leg up to the first node
    // counts below. An empty path stays empty.
    if (!way.m_Points.empty()) way.m_Points.insert(way.m_Points.begin(), place);
    // The longest leg decides how far aside he may be: one of 2000 cm allows 500 + 0.25 * 2000 =
    // 1000 cm. Without legs the least value stays.
    for (std::size_t i = 1; i < way.m_Points.size(); ++i)
        way.m_fAside =
            std::max(way.m_fAside, kLeastAside + kCurve * VectorDistance(way.m_Points[i - 1], way.m_Points[i]));
    // The moving time of a path that leads backwards leaves nodes out.
    const float seconds = std::max(static_cast<float>(m_nMovingTime),
                                   static_cast<float>(way.m_Points.size()) * static_cast<float>(m_nNodeMovingTime)) /
                          1000;
    // Five nodes and the stand make six points, at 500 ms each 3 seconds, which wins over a moving
    // time of 2500 ms. With a NodeMovingTime of 0 both are 0, and the flight gets 8 seconds.
    BeginCarry(player, std::move(way), seconds > 0 ? seconds : kUnknownFlight);
}

// ---- Stands that open and close

AI3JumpStand::AI3JumpStand() = default;
AI3JumpStand::~AI3JumpStand() = default;

void AI3JumpStand::OnPrecreate(ObjectCreateInfo& info, float createdFrom) {
    info.Read("StartUse", m_bStartsEnabled);
    // Set directly, without Switch, as there is nobody to tell yet; the creation message made in
    // OnAllObjectsCreated carries this state.
    m_bEnabled = m_bStartsEnabled;
    ReadText(info, "EffectName", m_sEffectName, 127);
    JumpStand::OnPrecreate(info, createdFrom);
}

/// Whoever has stepped on it stays its user until the rule takes him off.
void AI3JumpStand::OnUpdate() {}

void AI3JumpStand::Register() { TellRule(Pack(kObjectMessageAI3JumpStandAdded), m_hObject); }

void AI3JumpStand::SendCreateMessage() {
    MessageWriter message = Pack(MSG_SC_AI3JUMPSTAND_ALLOCATE, Describe(*this));
    // The open state is a single bit behind the packed description, so the reader has to take it
    // after those fields.
    message.WriteBits(m_bEnabled, 1);
    g_pServer->SetCreationMessage(m_hObject, message);
}

bool AI3JumpStand::IsOpen() const {
    constexpr std::uint32_t kLateRequests = 1000;  // ms
    // A stand closed at 5000 still counts as open at 5999 but no longer at 6000. The unsigned
    // difference stays right when the clock wraps, and a stand that has never closed has no such
    // second.
    return m_bEnabled || (m_nClosed && g_pServer->Milliseconds() - *m_nClosed < kLateRequests);
}

void AI3JumpStand::Switch(bool on) {
    // The exchange yields the old state, so the time is noted only when an open stand closes.
    // Closing it again doesn't lengthen the time for late requests.
    if (std::exchange(m_bEnabled, on) && !on) m_nClosed = g_pServer->Milliseconds();
}

void AI3JumpStand::BeginMatch() {
    // A timer of 0 stops a pending toggle, and without its uses Update can't close the stand on
    // behalf of the last match.
    m_fToggleTimer = 0;
    m_Uses.clear();
    if (m_bEnabled != m_bStartsEnabled) SetEnabled(m_bStartsEnabled);
}

void AI3JumpStand::SetEnabled(bool on) {
    Switch(on);
    SendCreateMessage();  // for whoever comes later
    SendToClient(PackState(*this, false), {});
}

// The state changes for the whole stand on the server, but only the client of this player hears of
// it, and the creation message stays as it was. An empty slot changes nothing.
void AI3JumpStand::StartUse(bool on, std::uint8_t slot, float seconds) {
    CCharacter* const character = GetCharacterInSlot(slot);
    if (!character) return;
    Switch(on);
    if (on) {
        LTVector position;
        g_pServer->GetPosition(m_hObject, position);
        if (auto* const player = dynamic_cast<CPlayerObj*>(character)) player->SendPlayerWarp(position);
        m_Uses.push_back({slot, seconds});
    }
    g_pServer->SendToClient(PackState(*this, false), GetClientOf(character), Delivery::Guaranteed);
}

void AI3JumpStand::Update(float seconds) {
    // A use ends when its time is up or its slot is empty. Either way the stand closes; the
    // message goes out only if there is still a character to tell.
    std::erase_if(m_Uses, [&](Use& use) {
        use.m_fTimeLeft -= seconds;
        const CCharacter* const character = GetCharacterInSlot(use.m_nPlayer);
        if (character && use.m_fTimeLeft > 0) return false;
        Switch(false);
        if (character) g_pServer->SendToClient(PackState(*this, false), GetClientOf(character), Delivery::Guaranteed);
        return true;
    });

    // A timer of 0 means that none runs. Set to 2 with frames of 0.5 seconds, it reaches 0 in the
    // fourth, switches the stand once, and the next frame returns here.
    if (m_fToggleTimer <= 0) return;
    m_fToggleTimer = std::max(m_fToggleTimer - seconds, 0.0f);
    if (m_fToggleTimer > 0) return;
    Switch(!m_bEnabled);
    // Renewed after the switch, so that clients who come later get the new state as well as those
    // told below.
    SendCreateMessage();
    SendToClient(PackState(*this, true), {});
}
