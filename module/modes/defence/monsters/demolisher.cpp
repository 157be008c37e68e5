/*
 * A clawing monster that may harden when hit: for a time its speed and damage scale are multiplied
 * by script rates, then the saved values return. OnHit starts this and OnUpdate counts it down.
 * Its controller turns down targets too far above or below, and its weapon keeps separate damages
 * for players and for everything else.
 */
#include "modes/defence/monsters/demolisher.h"

#include "modes/defence/monsters/common/skill_messages.h"
#include "modes/defence/monsters/common/targets.h"
#include "shell/class_registration.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <cmath>

REGISTER_CLASS(Demolisher);
REGISTER_CLASS(DemolisherWeapon);

Demolisher::Demolisher() {
    m_strTypeName = "Demolisher";
    m_vCenterOffset = {0, 100, 0};
}

std::unique_ptr<AIObjectController> Demolisher::CreateController() {
    return std::make_unique<DemolisherController>(this);
}

void Demolisher::LoadKindRecord() {
    WithLife::LoadKindRecord();
    ReadKindValues("Demolisher");
    ReadScriptValues({{"Demolisher_SearchCharacterRange", &m_fSearchRange, 3000}});
    ReadSkillValues("Demolisher");
    ApplyGradeScale();
}

HOBJECT Demolisher::ResolveTarget(HOBJECT attacker, const DamageStruct& hit) {
    return StrikeBackAtWeapons(*this, attacker, hit);
}

// --- It hardens

void Demolisher::ReadSkillValues(const std::string& kind) {
    // No defaults are given here, so a missing text leaves its member as it is.
    ReadScriptValues({{kind + "_SkillActiveRate", &m_fSkillActiveRate},
                      {kind + "_SkillActiveTime", &m_fSkillActiveTime},
                      {kind + "_SkillDefenseRate", &m_fSkillDefenseRate},
                      {kind + "_SkillSpeedRate", &m_fSkillSpeedRate}});
}

void Demolisher::OnHit(const DamageStruct&, bool) {
    // The rate is a percentage: at 25, a draw of 0.2 gives 20 and starts the skill. The draw can
    // be exactly 0, so a rate of 0 needs its own test to mean never. While the skill is active no
    // new one may start, or StartSkill would save the changed values as the usual ones.
    if (!m_bSkillActive && m_fSkillActiveRate > 0 && GetRandomClosed() * 100 <= m_fSkillActiveRate) StartSkill();
}

void Demolisher::OnUpdate(float seconds) {
    WithLife::OnUpdate(seconds);
    // The time is only taken off while the skill is active, as the second half isn't evaluated
    // otherwise.
    if (m_bSkillActive && (m_fSkillTimeLeft -= seconds) <= 0) EndSkill();
}

void Demolisher::StartSkill() {
    m_bSkillActive = true;
    m_fSkillTimeLeft = m_fSkillActiveTime;
    // Both must be saved before they are multiplied. With a speed of 200 and a rate of 0.5 it
    // moves at 100, and EndSkill writes back 200; nothing is divided, so even a rate of 0 can be
    // undone.
    m_fUsualSpeed = m_fMoveSpeed;
    m_fUsualDamageScale = m_AIData.fDamageScale;
    m_fMoveSpeed *= m_fSkillSpeedRate;
    m_AIData.fDamageScale *= m_fSkillDefenseRate;
    // The clients get the duration along with the start; EndSkill sends them nothing.
    SendSkillStart(*this, m_fSkillActiveTime);
}

void Demolisher::EndSkill() {
    m_bSkillActive = false;
    m_fMoveSpeed = m_fUsualSpeed;
    m_AIData.fDamageScale = m_fUsualDamageScale;
}

// --- Whom it goes for

bool DemolisherController::SetTarget(HOBJECT target, int kinds) {
    constexpr float kReachForWeapons = 550, kReachForPlayers = 1000;
    const bool isWeapon = target && HasObjectKindFlags(kKindPlacedWeapon, target);
    if (isWeapon || (target && HasObjectKindFlags(kKindPlayer, target))) {
        LTVector position;
        g_pServer->GetPosition(target, position);
        // Only the difference in height counts, up or down: 600 above it, a weapon is refused but
        // a player is accepted. Cores and a null target skip this check.
        if (std::abs(position.y - GetOwnerPosition().y) > (isWeapon ? kReachForWeapons : kReachForPlayers))
            return false;
    }
    return HunterController::SetTarget(target, kinds);
}

// The base's answer is worked out first, but it matters only for objects that are neither weapon,
// player nor core.
bool DemolisherController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    return WeaponsThenPlayersThenCore(present, other, HunterController::CanChangeTarget(present, other));
}

// --- Its claws

DemolisherWeapon::DemolisherWeapon(const char* kind)
    : ClawWeapon(
          {.kind = kind,
           .attacks = {{.animation = "M-combo1", .shown = kAnimAttackStanding, .intervalName = "Attack1_Interval1"},
                       {.animation = "M-combo1_nano", .shown = kAnimAttack, .intervalName = "Attack1_Interval2"}},
           .damageRange = 400,
           .unit = 1,
           .damageSuffix = "Tower"}) {}

void DemolisherWeapon::ReadDamages(const std::string& kind) {
    // The base reads the texts that end in "Tower", such as "_Weapon_Damage1Tower"; those for
    // players end in "User".
    ClawWeapon::ReadDamages(kind);
    ReadScriptValues(
        {{kind + "_Weapon_Damage1User", &m_anPlayerDamage[0]}, {kind + "_Weapon_Damage2User", &m_anPlayerDamage[1]}});
}

int DemolisherWeapon::GetBlowDamage(HOBJECT target) const {
    const auto attack = static_cast<std::size_t>(GetAttackIndex());
    // The "Tower" damage thus holds for all targets but players.
    if (!HasObjectKindFlags(kKindPlayer, target)) return ClawWeapon::GetBlowDamage(target);
    // A negative index has become a huge one through the cast, so this one comparison catches both
    // ends, and such a blow does a player no damage.
    return attack < m_anPlayerDamage.size() ? m_anPlayerDamage[attack] : 0;
}
