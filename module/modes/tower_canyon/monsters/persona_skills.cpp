/*
 * Runs the boss's six skills as small timed state machines. On an update PersonaSkillSet lets
 * burning fields run down, updates the skills in turn and, if none is active, asks them in a fixed
 * order which may start. Start, Update and End keep the clocks and tell of phases, while the
 * single skills fill in OnStart and UpdatePhase. Groggy is the exception: damage taken during
 * SpitFire's first phase starts it, and it cuts the others off. LoadSettings must follow Reset,
 * which wipes the settings as well.
 */
#include "modes/tower_canyon/monsters/persona_skills.h"

#include "ai/level/sl_node.h"
#include "ai/scripted/weapon.h"
#include "ai/skills/skill_routines.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/skill_messages.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "modes/tower_canyon/monsters/common/throws.h"
#include "modes/tower_canyon/monsters/persona.h"
#include "modes/tower_canyon/monsters/persona_bottle.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/utils.h"
#include "world/character_box.h"
#include "world/damage_site.h"

#include <algorithm>
#include <limits>

namespace {

// Phases 0 and 1 are getting ready and throwing, so fields 0, 1 and 2 are told as phases 2, 3 and
// 4.
constexpr int kFirstFieldPhase = 2;  // of the bottle: the first of its places burns

}  // namespace

// --- What all of them do

void PersonaSkill::LoadSettings() {
    ReadScriptClassValues(m_Owner.m_strScriptClass, {{m_sName + "_Difficulty", &m_nDifficulty, 0},
                                                     {m_sName + "_Probability", &m_fProbability, 0},
                                                     {m_sName + "_Duration", &m_fDuration, 3},
                                                     {m_sName + "_CoolTime", &m_fCoolTime, 3}});
    // A fresh boss begins with a full cool-down, so no skill starts before its first cool time is
    // over.
    m_fCoolDown = m_fCoolTime;
}

bool PersonaSkill::IsDifficult() const { return GetDifficultyInGroupOf5() >= m_nDifficulty; }
bool PersonaSkill::RollProbability() const { return GetRandomFloat(0, 1) <= m_fProbability; }

// Asking has a price: a failed draw costs a whole cool time. Without that it would be drawn again
// on every update, and even a small probability would soon succeed.
bool PersonaSkill::CanStart() {
    if (m_bActive || !IsDifficult() || m_fCoolDown > 0) return false;
    if (RollProbability()) return true;
    m_fCoolDown = m_fCoolTime;
    return false;
}

void PersonaSkill::Start() {
    if (m_bActive || m_fCoolDown > 0) return;
    m_bActive = true;
    // Set at the start and counted down while the skill runs: with a cool time of 10 and a
    // duration of 3, 7 seconds are left at the end.
    m_fCoolDown = m_fCoolTime;
    m_fElapsed = 0;
    // Cleared before OnStart, where SpitFire and Grenade switch it on again.
    m_Owner.m_bFacesTarget = false;
    AnnounceSkill(m_Owner, m_nType);
    // Has to come before OnStart, or it would cancel the walk that DragonStrike orders there.
    m_Owner.StopMoving();
    SetPhase(0);
    OnStart();
}

void PersonaSkill::Update(float seconds) {
    // Above the check for activity, so that the wait also passes while the skill is idle.
    m_fCoolDown = std::max(m_fCoolDown - seconds, 0.0f);
    if (!m_bActive) return;
    m_fElapsed += seconds;
    m_fPhaseTime += seconds;
    // The duration caps all phases together. A skill that is still in an early phase by then ends
    // without its blow or throw.
    if (m_fElapsed >= m_fDuration)
        End(false);
    else
        UpdatePhase(seconds);
}

void PersonaSkill::End(bool) {
    // EndAll calls this on idle skills too; they must neither announce an end nor touch the
    // facing.
    if (!m_bActive) return;
    m_bActive = false;
    // Set before the announcement, which passes it on: clients learn of the end as phase -1.
    m_nPhase = -1;
    m_Owner.m_bFacesTarget = true;
    AnnounceSkillStep(m_Owner, m_nType, m_nPhase);
}

void PersonaSkill::SetPhase(int phase, float value) {
    m_nPhase = phase;
    // Each phase has its own clock, while m_fElapsed runs on over the whole skill.
    m_fPhaseTime = 0;
    AnnounceSkillStep(m_Owner, m_nType, phase, value);
}

float PersonaSkill::GetBonusDamage() const { return static_cast<float>(m_Owner.GetNamedValue(m_sName)); }

// --- Groggy

void PersonaGroggySkill::LoadSettings() {
    WithLife::LoadSettings();
    ReadScriptClassValues(m_Owner.m_strScriptClass, {{"Groggy_DamageToStart", &m_fDamageToStart, 0}});
}

// Damage counts only while SpitFire draws breath, but the sum is kept from one breath to the next:
// with 1000 to start, 600 in one and 400 in another are enough. A failed draw drops the sum and
// costs a cool time.
void PersonaGroggySkill::AccumulateDamage(float amount) {
    if (m_bActive || !IsDifficult() || m_fCoolDown > 0 || !m_Owner.m_Skills.m_SpitFire.IsDrawingBreath()) return;
    m_fDamage += amount;
    if (m_fDamage < m_fDamageToStart) return;
    if (RollProbability()) {
        // Before Start, because it ends SpitFire and also runs this skill's own End, which would
        // take the groggy flag away again. Not final, so fields that burn go on burning.
        m_Owner.m_Skills.EndAll(false);
        Start();
    } else {
        m_fDamage = 0;
        m_fCoolDown = m_fCoolTime;
    }
}

void PersonaGroggySkill::OnStart() {
    // Without a target PersonaSkillSet is not allowed to pick a skill either.
    m_Owner.GetController()->ClearTarget();
    m_Owner.m_bGroggy = true;
    m_fDamage = 0;
}

void PersonaGroggySkill::UpdatePhase(float) {
    constexpr float kGetsUp = 2;  // seconds before the end
    // With a duration of 6 seconds this comes at 4; with 2 or less it comes on the first update.
    if (m_nPhase == 0 && m_fElapsed >= m_fDuration - kGetsUp) SetPhase(2);
}

void PersonaGroggySkill::End(bool final) {
    WithLife::End(final);
    // Also done when the skill was idle, so EndAll drops whatever damage has gathered.
    m_fDamage = 0;
    m_Owner.m_bGroggy = false;
}

// --- DragonStrike

void PersonaDragonStrikeSkill::LoadSettings() {
    constexpr int kNode = 1;
    WithLife::LoadSettings();
    ReadScriptClassValues(m_Owner.m_strScriptClass, {{"DragonStrike_ReadyTime", &m_fReadyTime, 0},
                                                     {"DragonStrike_Damage", &m_fDamage, 0},
                                                     {"DragonStrike_DamageRange", &m_fDamageRange, 0, kCentimetres}});
    // The same node as that of the second fire field.
    g_pServer->GetPosition(FindSkillNode(kNode, kSLNodeNormal), m_vStrikePoint);
    // The length comes in milliseconds: 2500 becomes 2.5 seconds.
    m_fStrikeTime = static_cast<float>(GetSkillAnimationLength(m_Owner, "M-skill_03_3")) / 1000;
}

// The floor is checked first, so that on other floors no draw is made. The same goes for
// Adrenalin.
bool PersonaDragonStrikeSkill::CanStart() { return IsHardFloorNow() && WithLife::CanStart(); }

void PersonaDragonStrikeSkill::OnStart() {
    m_Owner.GetController()->ClearTarget();
    // The tree can't send it elsewhere meanwhile, since its hunting needs all skills to be idle.
    m_Owner.GetController()->MoveToward(m_vStrikePoint, true);
}

// Phase 0 walks to the point, 1 gets ready, 2 plays the strike and 3 rests for a second. Only the
// walk depends on where the boss is; the others go by the phase clock.
void PersonaDragonStrikeSkill::UpdatePhase(float) {
    constexpr float kBeforeEnd = 0.05f, kRest = 1;  // seconds
    switch (m_nPhase) {
        case 0:
            // Height is left out, and being within its own body radius is near enough, as it need
            // not hit the point exactly.
            if (HorizontalDistance(m_Owner.GetPosition(), m_vStrikePoint) <= m_Owner.m_fBodyRadius) SetPhase(1);
            break;
        case 1:
            if (m_fPhaseTime >= m_fReadyTime) SetPhase(2);
            break;
        case 2:
            // The blow falls just before the animation is over: one of 2.5 seconds strikes from
            // 2.45 on.
            if (m_fPhaseTime < m_fStrikeTime - kBeforeEnd) break;
            // The phase changes before the blow, so nothing of the skill is touched after hits
            // that may end the boss's life.
            SetPhase(3);
            StrikePlayersAround(m_Owner, m_Owner.GetPosition(), m_fDamageRange,
                                {.damage = m_fDamage + GetBonusDamage()});
            break;
        default:
            if (m_fPhaseTime > kRest) End(false);
            break;
    }
}

// --- Adrenalin

void PersonaAdrenalinSkill::LoadSettings() {
    WithLife::LoadSettings();
    ReadScriptClassValues(m_Owner.m_strScriptClass, {{"Adrenalin_ReadyTime", &m_fReadyTime, 0},
                                                     {"Adrenalin_DamageRate", &m_fDamageRate, 1},
                                                     {"Adrenalin_SpeedRate", &m_fSpeedRate, 1}});
}

bool PersonaAdrenalinSkill::CanStart() { return IsHardFloorNow() && WithLife::CanStart(); }

void PersonaAdrenalinSkill::SetDamageRate(float rate) {
    // Without a weapon in hand the rate is simply not applied.
    if (AIWeapon* const weapon = m_Owner.GetCurrentWeapon()) weapon->m_fDamageScale = rate;
}

void PersonaAdrenalinSkill::OnStart() { SetDamageRate(m_fDamageRate); }

void PersonaAdrenalinSkill::UpdatePhase(float) {
    // Phase 1 is the one in which IsIdle is true again, so from here on the boss moves and strikes
    // with the raised rates.
    if (m_nPhase == 0 && m_fPhaseTime >= m_fReadyTime) SetPhase(1);
}

void PersonaAdrenalinSkill::End(bool final) {
    // Must come before the shared End, which clears m_bActive. An idle skill leaves the weapon's
    // scale alone.
    if (m_bActive) SetDamageRate(1);
    WithLife::End(final);
}

// --- FireBottle

void PersonaFireBottleSkill::LoadSettings() {
    WithLife::LoadSettings();
    ReadScriptClassValues(m_Owner.m_strScriptClass, {{"FireBottle_ReadyTime", &m_fReadyTime, 0},
                                                     {"FireBottle_ThrowSpeed", &m_fThrowSpeed, 0, kCentimetres},
                                                     {"FireBottle_ThrowAngle", &m_fThrowAngle, 0},
                                                     {"FireBottle_Damage", &m_fDamage, 0},
                                                     {"FireBottle_FieldTime", &m_fFieldTime, 0}});
    int number = 0;
    for (FireField& field : m_Fields) {
        // The names end in 00, 01 and 02, and the nodes carry the same numbers.
        const HOBJECT site = FindFirstObject("DamageSite_persona_0" + std::to_string(number));
        const bool hasPlace = g_pServer->GetPosition(FindSkillNode(number, kSLNodeNormal), field.place);
        // A field counts only if it has both a node and a damage site that the round manager
        // knows. Otherwise its site stays null, and it is never chosen.
        if (hasPlace && site && g_pRoundMgr->FindDamageSite(site)) field.site = site;
        ++number;
    }
}

bool PersonaFireBottleSkill::CanStart() {
    // Looks for a usable field before anything is drawn. ChooseField relies on there being at
    // least one.
    return std::ranges::any_of(m_Fields, [](const FireField& field) { return !!field.site; }) && WithLife::CanStart();
}

/// One of the two that are further away.
int PersonaFireBottleSkill::ChooseField() const {
    std::array<std::pair<float, int>, 3> fields;
    std::size_t count = 0;
    const LTVector position = m_Owner.GetPosition();
    for (int i = 0; i < 3; ++i) {
        const FireField& field = m_Fields[static_cast<std::size_t>(i)];
        // Known fields are packed to the front, each with its index, because sorting loses their
        // places.
        if (field.site) fields[count++] = {VectorDistanceSqr(field.place, position), i};
    }
    // Furthest first; squared distances give the same order as real ones.
    std::sort(fields.begin(), fields.begin() + static_cast<std::ptrdiff_t>(count), std::greater());
    // With all three known, at 500, 1200 and 900 cm, it draws between those at 1200 and 900. With
    // one or two known it takes the furthest.
    return fields[count > 2 ? static_cast<std::size_t>(GetRandomInt(0, 1)) : 0].second;
}

void PersonaFireBottleSkill::OnStart() {
    m_bThrown = false;
    m_nField = ChooseField();
    m_Owner.SetFacing(Normalized(m_Fields[static_cast<std::size_t>(m_nField)].place - m_Owner.GetPosition()));
}

void PersonaFireBottleSkill::UpdatePhase(float) {
    constexpr float kThrowTime = 0.2f;  // seconds
    if (m_nPhase == 0 && m_fPhaseTime >= m_fReadyTime) return SetPhase(1);
    // The phase stays 1 until the bottle lands, so without the flag a new one would fly on every
    // update.
    if (m_nPhase == 1 && m_fPhaseTime >= kThrowTime && !std::exchange(m_bThrown, true)) Throw();
}

void PersonaFireBottleSkill::Throw() {
    auto* const bottle = dynamic_cast<PersonaFireBottleProjectile*>(
        ThrowFrom(m_Owner, "PersonaFireBottleProjectile", GetThrowingHand(m_Owner),
                  {.target = m_Fields[static_cast<std::size_t>(m_nField)].place,
                   .angle = m_fThrowAngle,
                   .speed = m_fThrowSpeed}));
    if (!bottle) return;
    // Filled in after the throw and read when the bottle arrives: the field to light, and which
    // life of the boss threw it.
    bottle->m_nField = m_nField;
    bottle->m_nThrower = m_Owner.m_nAIIndex;
}

// Called by the bottle as it lands, which may be after the skill has ended; the fire keeps its own
// time in the field.
void PersonaFireBottleSkill::IgniteField(int number) {
    FireField& field = m_Fields[static_cast<std::size_t>(number)];
    DamageSite* const site = g_pRoundMgr->FindDamageSite(field.site);
    if (!site) return;
    // A time of 0 would read as not burning, and UpdateFields would never switch the site off
    // again.
    field.burnTime = std::max(std::numeric_limits<float>::min(), m_fFieldTime);  // at least until the next update
    site->SetDamagePerUpdate(TruncateToInt32(m_fDamage + GetBonusDamage()));
    site->SetOn(true);
    // The burn time goes along, so that clients know how long to show the fire.
    SetPhase(number + kFirstFieldPhase, m_fFieldTime);
}

void PersonaFireBottleSkill::TellOfFires(HCLIENT client) const {
    int phase = kFirstFieldPhase;
    for (const FireField& field : m_Fields) {
        // A late joiner gets the same phase number as the others did, but with the time that is
        // left.
        if (field.burnTime > 0) TellSkillStep(client, m_Owner, m_nType, phase, field.burnTime);
        ++phase;
    }
}

void PersonaFireBottleSkill::UpdateFields(float seconds) {
    for (FireField& field : m_Fields) {
        // The second half also does the counting down, so it must run exactly once for each
        // burning field and update.
        if (!(field.burnTime > 0) || (field.burnTime -= seconds) > 0) continue;
        field.burnTime = 0;
        if (DamageSite* const site = g_pRoundMgr->FindDamageSite(field.site)) site->SetOn(false);
    }
}

void PersonaFireBottleSkill::End(bool final) {
    WithLife::End(final);
    // Taking off the largest float brings any burn time below zero, so all fires go out through
    // the usual path. An end that isn't final leaves them.
    if (final) UpdateFields(std::numeric_limits<float>::max());
}

// --- SpitFire

void PersonaSpitFireSkill::LoadSettings() {
    WithLife::LoadSettings();
    ReadScriptClassValues(m_Owner.m_strScriptClass, {{"SpitFire_ReadyTime", &m_fReadyTime, 0},
                                                     {"SpitFire_SpitTime", &m_fSpitTime, 0},
                                                     {"SpitFire_Range", &m_fRange, 0, kCentimetres},
                                                     {"SpitFire_RangeAngle", &m_fRangeAngle, 0},
                                                     {"SpitFire_FirstDamage", &m_fFirstDamage, 0},
                                                     {"SpitFire_ContinualDamage", &m_fContinualDamage, 0}});
}

void PersonaSpitFireSkill::OnStart() {
    m_fSpitTimer = 0;
    // It follows its target while it draws breath, until the first flame fixes its direction.
    m_Owner.m_bFacesTarget = true;
}

void PersonaSpitFireSkill::UpdatePhase(float seconds) {
    constexpr float kInterval = 1;  // seconds
    if (m_nPhase == 0 && m_fPhaseTime >= m_fReadyTime) {
        SetPhase(1);
        m_Owner.m_bFacesTarget = false;
        // The last step of this branch, so its result needs no check.
        Spit(m_fFirstDamage);
    } else if (m_nPhase == 1) {
        m_fSpitTimer += seconds;
        if (m_fSpitTimer >= kInterval) {
            // Set to 0 rather than lowered by a second, so the excess is lost: steps of 0.3
            // seconds strike at about 1.2 and 2.4, not at 1 and 2.
            m_fSpitTimer = 0;
            // The boss's time in the match may be over after these hits, so its phase must not be
            // touched any more.
            if (!Spit(m_fContinualDamage)) return;
        }
        if (m_fPhaseTime >= m_fSpitTime) SetPhase(2);
    }
}

/// As seen from above, for it is tall.
bool PersonaSpitFireSkill::Spit(float damage) {
    const LTVector position = m_Owner.GetPosition();
    const LTRotation rotation = m_Owner.GetRotation();
    // The angle covers both sides together: 90 degrees reach 45 to the left and 45 to the right.
    return StrikePlayers(m_Owner, {.damage = damage + GetBonusDamage()}, [&](CCharacter& player) {
        return IsObjectInSphere(player.m_hObject, position, m_fRange) &&
               IsAhead(rotation, player.GetPosition() - position, m_fRangeAngle / 2);
    });
}

void PersonaSpitFireSkill::End(bool final) {
    // Kept because the shared End clears m_bActive, and because EndAll gets here for an idle skill
    // too, whose end must not disturb the facing.
    const bool wasActive = m_bActive;
    WithLife::End(final);
    if (wasActive) m_Owner.m_bFacesTarget = false;
}

// --- Grenade

void PersonaGrenadeSkill::LoadSettings() {
    WithLife::LoadSettings();
    ReadScriptClassValues(m_Owner.m_strScriptClass, {{"Grenade_ReadyTime", &m_fReadyTime, 0},
                                                     {"Grenade_ThrowSpeed", &m_fThrowSpeed, 0, kCentimetres},
                                                     {"Grenade_ThrowAngle", &m_fThrowAngle, 0},
                                                     {"Grenade_Damage", &m_fDamage, 0},
                                                     {"Grenade_DamageRange", &m_fDamageRange, 0, kCentimetres}});
}

// It turns with its target through getting ready and throwing alike.
void PersonaGrenadeSkill::OnStart() { m_Owner.m_bFacesTarget = true; }

void PersonaGrenadeSkill::UpdatePhase(float) {
    constexpr float kThrowTime = 0.3f;  // seconds
    if (m_nPhase == 0 && m_fPhaseTime >= m_fReadyTime) {
        SetPhase(1);
    } else if (m_nPhase == 1 && m_fPhaseTime >= kThrowTime) {
        Throw(m_Owner, "PersonaGrenadeProjectile",
              {.angle = m_fThrowAngle,
               .speed = m_fThrowSpeed,
               .damage = m_fDamage + GetBonusDamage(),
               .radius = m_fDamageRange});
        // Leaving phase 1 is what keeps it to one grenade; phase 2 just waits for the duration to
        // run out.
        SetPhase(2);
    }
}

// --- All together

PersonaSkillSet::PersonaSkillSet(Persona& owner)
    : m_Groggy(owner),
      m_DragonStrike(owner),
      m_Adrenalin(owner),
      m_FireBottle(owner),
      m_SpitFire(owner),
      m_Grenade(owner),
      m_Owner(owner),
      m_Skills{&m_Groggy, &m_DragonStrike, &m_Adrenalin, &m_FireBottle, &m_SpitFire, &m_Grenade} {}

void PersonaSkillSet::Reset() {
    for (PersonaSkill* const skill : m_Skills) skill->Reset();
}

void PersonaSkillSet::LoadSettings() {
    for (PersonaSkill* const skill : m_Skills) skill->LoadSettings();
}

void PersonaSkillSet::EndAll(bool final) {
    for (PersonaSkill* const skill : m_Skills) skill->End(final);
}

// Idle here means free to move and fight, not inactive: Adrenalin counts as idle in its second
// phase.
bool PersonaSkillSet::AreAllIdle() const { return std::ranges::all_of(m_Skills, &PersonaSkill::IsIdle); }

void PersonaSkillSet::Update(float seconds, bool mayPick) {
    // A skill's hits may end the boss's life or his time in the match, which is why it is checked
    // after each skill.
    const SameLife sameLife(m_Owner);
    // Outside the skill's own update, because fields burn on when FireBottle is no longer active.
    m_FireBottle.UpdateFields(seconds);
    for (PersonaSkill* const skill : m_Skills) {
        skill->Update(seconds);
        if (!sameLife || !m_Owner.m_bAlive) return;
    }
    // Looks at m_bActive and not at IsIdle, so a running Adrenalin lets the boss fight but holds
    // back further skills.
    if (!mayPick || std::ranges::any_of(m_Skills, &PersonaSkill::m_bActive)) return;
    // The first that may start wins, and those behind it are not asked, so they neither draw nor
    // lose a cool time. Groggy always declines.
    const auto next = std::ranges::find_if(m_Skills, &PersonaSkill::CanStart);
    if (next != m_Skills.end()) (*next)->Start();
}
