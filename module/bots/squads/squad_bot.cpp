/*
 * Drives the body of a squad's leader: each update runs controller, aim, animation, fight and
 * movement in turn, for as long as the life lasts in which the update began. The squad steers it
 * by changing the controller's state, and the bot reports back through TellSquad when it arrives
 * or dies with the bomb. What belongs to one life is kept in m_Squad, which BeginSquadLife
 * replaces after each kind of respawn. The bomb's defusing and pickup are handled here as well.
 */
#include "bots/squads/squad_bot.h"

#include "bots/aim.h"
#include "bots/animation.h"
#include "bots/controller.h"
#include "bots/jump.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "equipment/weapon_item.h"
#include "rules/player_records.h"
#include "rules/round_end_bomb.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/object_list.h"

REGISTER_CLASS(AIServerObject_Squad_Bot);

namespace {

constexpr float kUpdateInterval = 0.1f;  // seconds

}  // namespace

// ---- Its life

/// It walks at once, but neither looks nor shoots before the round has got going.
void AIServerObject_Squad_Bot::Update() {
    constexpr std::uint32_t kStartDelay = 8000;  // ms
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    const float seconds = g_pServer->FrameTime(m_hObject);
    const std::uint32_t now = g_pServer->Milliseconds();

    // Each step may end its life.
    const auto then = [this, life = m_nRespawnCount](auto&& step) {
        // The life is the respawn count from before the first step, so a step that ends that life
        // skips those after it, even if a new life has already begun.
        if (IsInLife(life)) step();
    };
    then([&] { AIServerObjectBase::Update(); });
    then([&] {
        // Counted from the spawn time that BeginSquadLife sets, so the delay applies after every
        // respawn, not just at the start of a round.
        if (now - m_Squad.m_nSpawnTime > kStartDelay) GetController()->Update();
    });
    then([&] { GetAim()->Update(); });
    then([&] { GetAnimation()->Update(); });
    then([&] { UpdateFight(); });
    then([&] {
        UpdateBlindness(seconds);
        UpdateSpawnProtection(seconds);
        UpdateMovement(seconds);
        m_Squad.m_AttackerTimer.Update(now);
        if (m_Squad.m_AttackerTimer.m_bDone) m_Squad.m_hAttacker = {};
        m_Squad.m_SeenAgainTimer.Update(now);
    });
}

void AIServerObject_Squad_Bot::BeginSquadLife() {
    constexpr float kProtection = 3;  // seconds
    ClearMediator();
    m_Mover.Reset();
    // Replaces the whole struct, so that timers, attacker and follow-up attack of the last life
    // return to their defaults.
    m_Squad = {.m_nSpawnTime = g_pServer->Milliseconds()};
    SetMoveStance(BotStance::Run, true);
    if (GetController()) GetController()->ChangeState(kBotStateSquadMove);
    StartSuperModeFor(kProtection);
}

void AIServerObject_Squad_Bot::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    AIServerObject_Bot::Respawn(nano, option, respawnCode);
    BeginSquadLife();
}

bool AIServerObject_Squad_Bot::ResumedRespawn(bool nano) {
    // If the base class refuses, the squad state of the present life stays untouched.
    if (!AIServerObject_Bot::ResumedRespawn(nano)) return false;
    BeginSquadLife();
    return true;
}

void AIServerObject_Squad_Bot::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    if (m_Walk.m_fHeightOffset != 0) {  // it doesn't lie in the ground
        m_Walk.m_fHeightOffset = 0;
        SendVelocity(GetPosition(), {}, false, false, true);
    }
    // Looked up before the base class handles the death, so that nothing it does with the weapons
    // can change the answer. The slot alone isn't enough; the class has to be that of the bomb,
    // too.
    const CWeapon* const bomb = GetWeapon(GetWeaponSlotItem(kTargetSlotBomb));
    if (bomb && bomb->m_pRecord && bomb->m_pRecord->WeaponClass == kWeaponClassBomb) TellSquad(kC4CarrierDied);
    AIServerObject_Bot::OnDeath(killer, blow);
}

// ---- Its ways

void AIServerObject_Squad_Bot::UpdateMovement(float /*seconds*/) {
    constexpr LTVector kPull{0, -9.8f, 0};
    // The pull is added to what is sent and not to m_vVelocity, so it stays the same from update
    // to update instead of building up.
    SendVelocity(GetPosition() + LTVector{0, m_Walk.m_fHeightOffset, 0}, m_Walk.m_vVelocity + kPull, false, false,
                 true);
}

void AIServerObject_Squad_Bot::ShowStance(bool /*force*/) {
    if (m_Walk.m_eStance == BotStance::Jump) GetAnimation()->PlayJumpOrCrouch(false);
}

void AIServerObject_Squad_Bot::OnJumpLanded() {
    constexpr std::uint32_t kSettles = 200;  // ms
    m_Squad.m_LandingTimer.Start(kSettles);
    GetJump()->Land();
    // Goes back to the stance last asked for, as the jump had taken its place.
    SetMoveStance(m_Walk.m_eRequestedStance, true);
    m_Mover.OnLanded();
}

bool AIServerObject_Squad_Bot::IsLandingSettled() {
    // Update doesn't advance this timer, so it is brought up to date here before it is read.
    m_Squad.m_LandingTimer.Update(g_pServer->Milliseconds());
    return !m_Squad.m_LandingTimer.IsRunning();
}

void AIServerObject_Squad_Bot::OnMoverArrived() {
    const AIObjectController_Bot* const controller = GetController();
    // An arrival makes the squad arbitrate at once, which could break off planting or defusing.
    // IsInOrEnters also covers a change of state that is still pending.
    if (controller && !controller->IsInOrEnters(kBotStatePlantC4) && !controller->IsInOrEnters(kBotStateDefuseC4))
        TellSquad(kSquadBotArrived);
}

// ---- What the squad wants

void AIServerObject_Squad_Bot::ForceLeaderSquadMove() {
    if (GetController()) GetController()->ChangeState(kBotStateSquadMove);
}

void AIServerObject_Squad_Bot::StartPlantC4() {
    if (GetController()) GetController()->ChangeState(kBotStatePlantC4);
}

void AIServerObject_Squad_Bot::StartDefuseC4() {
    if (GetController()) GetController()->ChangeState(kBotStateDefuseC4);
}

void AIServerObject_Squad_Bot::SetFollowUpAttack(int state) {
    // Stored before the change of state, because the bot first gets ready and the attack to follow
    // is read from here.
    m_Squad.m_eFollowUpAttack = state;
    if (GetController()) GetController()->ChangeState(kBotStateSquadAttackReady);
}

void AIServerObject_Squad_Bot::LookAlong(const LTVector& direction) {
    if (GetAim()) GetAim()->LookToward(direction);
}

// ---- The bomb

/// It has got as near as its way leads.
bool AIServerObject_Squad_Bot::OnReqCanDefuseC4() {
    // The bomb's own position is passed, not that of the bot, so the bot's distance plays no part
    // in this request. Without a bomb the answer is false, and the sound is played on success
    // alone.
    if (!g_pExplosive || !g_pExplosive->StartDefuse(GetUserNumberOfCharacter(this), g_pExplosive->m_vPosition))
        return false;
    SendPlaySound("DefuseStart", m_hObject);
    return true;
}

void AIServerObject_Squad_Bot::PickUpWeapon(CWeapon& weapon) {
    constexpr float kReach = 351;
    // Height doesn't count for the reach, and a weapon at exactly 351 is still within it.
    if (!weapon.m_bDropped || !weapon.m_pRecord || HorizontalDistance(weapon.m_vDropPosition, GetPosition()) > kReach)
        return;
    PrintLog(PrintLevel::Information, "PICKUPWEAPON : CharID:%d WeaponType:%d", tCharacterIndex,
             weapon.m_pRecord->WeaponId);
    // Other weapons in reach are logged but left lying, and so is the bomb if the bot's team isn't
    // the one that carries it.
    if (weapon.m_pRecord->TargetSlot != kTargetSlotBomb ||
        GetTeamOfSlotIndex(tCharacterIndex) != GetRoomInfo()->nBombTeam)
        return;
    auto* const item = FindObject<CWeaponItem>(weapon.m_hWorldObject);
    // The new carrier is announced after the item has accepted the touch, so a failed pickup
    // announces nobody.
    if (item && item->TouchNotify(m_hObject)) SendBombCarrier(tCharacterIndex);
}
