/*
 * Handles what all placed defence weapons have in common: script names, life time, damage, and the
 * news to clients and owner. Init stores owner, grade and mode and loads the tuning;
 * OnAllObjectsCreated then builds the creation message and starts an update every 0.1 seconds,
 * which counts the life time. A weapon without health and one whose time is up both end in
 * Destroy. The owner is kept as a handle and looked up when needed, since he may be gone.
 */
#include "modes/defence/defence_weapon.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "protocol/defence_weapons.h"
#include "protocol/game_objects.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <cmath>
#include <numbers>

namespace {

constexpr float kUpdateInterval = 0.1f;  // seconds

// `function` ends the name of the script function that sets a grade, `value` stands in the middle
// of the names of single values.
struct ScriptNames {
    int kind;
    const char* function;
    const char* value;
};
// Both drones share their names, so a script can't tell them apart by these. A kind without a row
// gets empty names from the builders below.
constexpr ScriptNames kScriptNames[] = {
    {kDefenceSentryGun, "SentrygunData", "Sentrygun"},
    {kDefenceAutoClaymore, "AutoClaymoreData", "AutoClaymore"},
    {kDefencePlasmaShocker, "PlasmaShockerData", "PlasmaShocker"},
    {kDefenceHealingBase, "RecoveryHPBaseData", "RecoveryHPBase"},
    {kDefenceDrone, "DroneData", "Drone"},
    {kDefenceCashDrone, "DroneData", "Drone"},
    {kDefenceGradeLauncher, "GradeLauncherData", "GradeLauncher"},
    {kDefenceSpikeMissile, "SpikeMissileData", "SpikeMissile"},
};

const ScriptNames* FindScriptNames(int kind) {
    for (const ScriptNames& names : kScriptNames)
        if (names.kind == kind) return &names;
    return nullptr;
}

// Draws the same line as IsAI3: from kModeTower on, scripts use the "AI3" names. The two have to
// change together.
const char* GetModeName(int mode) { return mode >= kModeTower ? "AI3" : "AI2"; }

}  // namespace

// A drone in kModeTower gives "Get_AI3DefenceWeapon_DroneData".
std::string BuildDefenceWeaponDataFunctionName(int kind, int mode) {
    const ScriptNames* const names = FindScriptNames(kind);
    return names ? FormatString("Get_%sDefenceWeapon_%s", GetModeName(mode), names->function) : std::string();
}

// A sentry gun in kModeTower with "CoolTime" gives "Val_AI3DefenceWeaponSentrygunCoolTime".
// Callers have to expect an empty name.
std::string BuildDefenceWeaponValueName(int kind, int mode, std::string_view value) {
    const ScriptNames* const names = FindScriptNames(kind);
    return names ? FormatString("Val_%sDefenceWeapon%s", GetModeName(mode), names->value).append(value) : std::string();
}

// The 120 go straight up in the level, however the weapon is turned.
LTVector GetDefenceWeaponEyePoint(HOBJECT weapon) {
    LTVector position;
    g_pServer->GetPosition(weapon, position);
    return position + LTVector{0, 120, 0};
}

// Without a manager nobody is found. A dead monster counts as none, so callers need only test for
// null.
AIServerObjectBase* FindLivingMonster(HOBJECT object) {
    AIServerObjectBase* const monster =
        g_pAIServerObjectManager ? g_pAIServerObjectManager->GetAIObjectByHandle(object) : nullptr;
    return monster && monster->IsAlive() ? monster : nullptr;
}

AIServerObject* FindLivingMonster(int aiIndex) {
    auto* const monster = AsMonster(FindAIObject(aiIndex));
    return monster && monster->IsAlive() ? monster : nullptr;
}

// The angle comes in radians: a target square to the side gives pi / 2, which becomes 90. It has
// no sign, so left and right look the same.
float GetAngleTo(const LTRotation& rotation, const LTVector& from, const LTVector& to) {
    const LTVector way = Normalized(WayOverGround(from, to));
    return AngleBetween(GetRotationForward(rotation), way) * 180 / std::numbers::pi_v<float>;
}

// ---- Its life

CAI2DefenceWeapon::CAI2DefenceWeapon(int kind, float range)
    : m_nKind(kind), m_nWeaponId(GetSpecialItemId(kind, 1)), m_fRange(range) {}

void CAI2DefenceWeapon::OnPrecreate(ObjectCreateInfo& info, bool) {
    constexpr std::uint32_t kShownFlag = 0x1000;
    info.objectType = ObjectType::Model;
    info.flags = kShownFlag;
}

// Grade and mode have to be set before LoadTuning, as the names and values of the scripts depend
// on them. A life time is asked for only in the AI3 modes; in the others it stays as LoadTuning
// leaves it, by default 0 for no end.
void CAI2DefenceWeapon::Init(HOBJECT owner, int slot, int grade, int mode) {
    m_hOwner = owner;
    m_nOwnerIndex = slot;
    m_nGrade = grade;
    m_nMode = mode;
    LoadTuning();
    const std::string lifeTime = IsAI3() ? BuildDefenceWeaponValueName(m_nKind, mode, "AutoDieTime") : std::string();
    if (!lifeTime.empty()) GetScriptFloat(lifeTime, m_fLifeTime);
}

// Init has run by now, so the message carries the real owner slot and whatever the tuning has set.
void CAI2DefenceWeapon::OnAllObjectsCreated() {
    RefreshCreationMessage();
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

void CAI2DefenceWeapon::OnUpdate() {
    if (m_fLifeTime > 0) {
        m_fElapsed += g_pServer->FrameTime(m_hObject);
        if (m_fElapsed >= m_fLifeTime) {
            Destroy();
            NotifyOwnerExpired();
            // No new update is asked for here, so the 0 that Destroy has set stands.
            return;
        }
    }
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

// The life time grows only in OnUpdate, so stopping the updates also stops its count while the
// weapon is lifted.
void CAI2DefenceWeapon::SetPickedUp(bool pickedUp) {
    m_bPickedUp = pickedUp;
    g_pServer->SetNextUpdate(m_hObject, pickedUp ? 0 : kUpdateInterval);
}

// The reach is an upright cylinder: up to 430 above or below, and the weapon's range plus an arm's
// length to the side. A range of 300 lets a player pick it up from 450 away.
bool CAI2DefenceWeapon::IsWithinReach(const LTVector& point) const {
    constexpr float kHeight = 430, kArm = 150;
    const LTVector position = GetPosition();
    return std::abs(position.y - point.y) <= kHeight && HorizontalDistance(position, point) <= m_fRange + kArm;
}

// Only a lifted weapon is made whole again; one that stands in the level keeps its damage.
void CAI2DefenceWeapon::OnOwnerDeath() {
    if (m_bPickedUp) m_nHP = m_nMaxHP;
}

// The mark comes first, so IsActive is already false for whoever reacts to the messages. Health of
// 0 tells clients that it was shot and not that its time was up. The owner is told last, because
// his answer is to remove the weapon.
void CAI2DefenceWeapon::Destroy() {
    SetRemoveRequested(true);
    SendRemove(m_nHP <= 0);
    g_pServer->SetNextUpdate(m_hObject, 0);
    g_pServer->SendToObject(Pack(kObjectMessagePlacedWeaponGone), m_hObject, m_hOwner);
}

// The cast also yields null for an owner who is gone or of another class; then nobody is told.
void CAI2DefenceWeapon::NotifyOwnerExpired() const {
    if (const auto* const owner = dynamic_cast<const CAIModePlayerControllerEx*>(GetOwner()))
        owner->OnDefenceWeaponExpired();
}

CCharacter* CAI2DefenceWeapon::GetOwner() const { return FindCharacterById(m_hOwner); }

// ---- Hits

/// Who aimed at it before it was picked up hits nothing.
void CAI2DefenceWeapon::OnHit(HOBJECT, const DamageStruct& hit) {
    // Also false once Destroy has run, so a further hit doesn't announce the end a second time.
    if (IsActive()) TakeDamage(hit.m_fDamageAmount);
}

void CAI2DefenceWeapon::TakeDamage(float amount) {
    // A hit that equals the health left already destroys. The rest is cut to whole points: 100
    // less 30.5 leaves 69.
    if (amount < static_cast<float>(m_nHP)) {
        m_nHP = TruncateToInt32(m_nHP - static_cast<double>(amount));
        return;
    }
    m_nHP = 0;
    Destroy();
}

// ---- What clients and scripts know of it

void CAI2DefenceWeapon::RefreshCreationMessage() const {
    // Clients read the fields in this order and width, and what a derived class adds in DescribeTo
    // comes last. The values are those of this moment, so a later change needs another call to get
    // in.
    MessageWriter message = Pack(MSG_SC_GAMEOBJECT_CREATE);
    message.WriteBits(kObjectDefenceWeapon, 16);
    message.WriteObject(m_hObject);
    message.WriteBits(static_cast<std::uint32_t>(m_nKind), 8);
    message.WriteBits(static_cast<std::uint32_t>(m_nOwnerIndex), 8);
    DescribeTo(message);
    SetCreationMessage(message);
}

void CAI2DefenceWeapon::SendRemove(bool destroyed) const {
    SendToClient(Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_REMOVE,
                      GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_REMOVE{.m_hWeapon = m_hObject, .m_bDestroyed = destroyed}),
                 {});
}

void CAI2DefenceWeapon::SendRecreate(const LTVector& position, const LTRotation& rotation) const {
    SendToClient(
        Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_RECREATE, GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_RECREATE{.m_hWeapon = m_hObject,
                                                                                                .m_vPosition = position,
                                                                                                .m_rRotation = rotation,
                                                                                                .m_nGrade = m_nGrade,
                                                                                                .m_nHP = m_nHP}),
        {});
}

void CAI2DefenceWeapon::SendUpgrade() const {
    SendToClient(Pack(MSG_SC_DEFENCEWEAPON_UPGRADE,
                      GAMEPROTO_SC_DEFENCEWEAPON_UPGRADE{.m_hWeapon = m_hObject,
                                                         .m_nOwner = static_cast<std::uint8_t>(m_nOwnerIndex),
                                                         .m_nKind = static_cast<std::uint8_t>(m_nKind),
                                                         .m_nGrade = m_nGrade,
                                                         .m_nMaxHP = m_nMaxHP}),
                 {});
}

// The results land in script values whose names hold no kind, see GetValueName. Read them right
// after the call, before another weapon's call replaces them.
void CAI2DefenceWeapon::CallGradeFunction() const {
    CallScriptFunction(BuildDefenceWeaponDataFunctionName(m_nKind, m_nMode), m_nGrade);
}

std::string CAI2DefenceWeapon::GetValueName(std::string_view value) const {
    return FormatString("Val_%sDefenceWeapon", GetModeName(m_nMode)).append(value);
}
