// The VIP's life, from frame to frame.
#include "modes/arcade/escape/vip.h"

#include "ai/animation_names.h"
#include "ai/life.h"
#include "character/weapon_steps.h"
#include "data/ai_tables.h"
#include "data/text_values.h"
#include "equipment/weapon.h"
#include "modes/arcade/escape/vip_manager.h"
#include "modes/arcade/escape/vip_states.h"
#include "protocol/escape.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/senders.h"
#include "world/start_point.h"

#include <algorithm>
#include <array>
#include <span>
#include <string>

REGISTER_CLASS(AIVipServerObject);

namespace {

constexpr float kRestingInterval = 0.1f;  // seconds between two updates
constexpr float kActiveInterval = 0.05f;

// The order is that of m_anAnimation: TakeWeaponInHand and Play pair the two by position, so a new
// entry here needs a longer array there.
constexpr int kOwnAnimations[] = {kAnimIdle, kAnimWalk, kAnimAttack};

/// What is missing leaves its value alone.
void ReadScriptIntList(const char* name, std::span<int* const> values) {
    std::string text;
    if (!GetScriptString(name, text)) return;
    const std::vector<std::int32_t> numbers = ParseIntList(text);
    // One number for two values sets only the first, and numbers beyond the values are ignored.
    for (std::size_t i = 0; i < std::min(numbers.size(), values.size()); ++i) *values[i] = numbers[i];
}

}  // namespace

AIVipServerObject::AIVipServerObject() { m_nCharacterKind = kCharacterComputer; }
AIVipServerObject::~AIVipServerObject() = default;

void AIVipServerObject::InitialUpdate(void* data, float value, bool /*aiObject*/) {
    CCharacter::InitialUpdate(data, value, true);
    g_pServer->SetNextUpdate(m_hObject, 0);  // his manager wakes him
    g_pServer->SetActive(m_hObject, false);
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindMonster, kKindMonster);
    m_pController = std::make_unique<AIVipStateController>(*this);
    m_pController->Init();
}

// Keeps the controller and the weapon, so Setup can use the object for another VIP and needs no
// new weapon when the id is the same.
void AIVipServerObject::ResetForReuse() {
    m_nAIIndex = -1;
    m_bAlive = false;
    if (m_pController) m_pController->ResetToNone();
    static_cast<VipLife&>(*this) = {};
}

void AIVipServerObject::ReadTuning() {
    float degrees = 0;
    ReadScriptValues({{"AIVipViewRange", &m_fViewRange, 0},
                      {"AIVipViewAngle", &degrees, 0},
                      {"AIVipShootAccuracyProbability", &m_fAccuracy, 0},
                      {"AIVipShootAccuracyDist", &m_fAccuracyDistance, 0}});
    // The script gives degrees, but the cosine is kept: 0 becomes 1, 60 becomes 0.5 and 180
    // becomes -1, so a wider angle means a smaller number.
    m_fViewCosine = std::cos(InRadians(degrees));
    ReadScriptIntList("AIVipShootRepeatCount", std::array{&m_BurstLength.m_nFrom, &m_BurstLength.m_nTo});
    ReadScriptIntList("AIVipShootAttackSpeed", std::array{&m_BurstPause.m_nFrom, &m_BurstPause.m_nTo});
    ReadScriptIntList("AIVipShootModelNodeHitBoxProbability",
                      std::array{&m_anHitBoxWeight[0], &m_anHitBoxWeight[1], &m_anHitBoxWeight[2]});
}

void AIVipServerObject::Setup(const AIObjectTypeRow& type, const AIModelRow& model, int weaponId, std::uint8_t team) {
    ReadTuning();
    m_nTeam = team;
    m_AIData.nTypeId = type.nId;
    m_AIData.nMaxHealth = m_nMaxHealth = type.nHealth;
    m_fMaxSpeed = type.fMoveSpeed;
    // A negative flag becomes slot 0; converted directly, -1 would turn into the largest unsigned
    // number.
    m_nNavSlot = static_cast<unsigned>(std::max(type.nSearchFlag, 0));
    if (const int animation = GetStartAnimation(model.nStartMove); animation != -1) m_nWalkAnimation = animation;

    if (m_pWeapon && m_pWeapon->m_nWeaponId == weaponId) return;
    m_pWeapon = GetWeapon(CreateWeapon(static_cast<std::uint16_t>(weaponId), kNoPlayer));
    if (!m_pWeapon) {
        NameVipLack("The VIP has no weapon: there is none with the id " + std::to_string(weaponId));
        return;
    }
    // The weapon's own object in the world is hidden, as TakeWeaponInHand attaches the weapon to
    // his hand.
    g_pServer->SetPosition(m_pWeapon->m_hWorldObject, kInvalidVector);
    g_pCommon->SetFlags(m_pWeapon->m_hWorldObject, FlagWord::Main, 0, kFlagVisible);
}

void AIVipServerObject::Respawn(bool /*nano*/, std::uint32_t /*option*/, int /*respawnCode*/) {
    // Wipes path, target, animations and the escaped mode in one step. With m_anPlaying back at
    // -1, the SetAnimation below can start the idle animation on both trackers.
    static_cast<VipLife&>(*this) = {};
    m_rRotation = {};
    // Without the start point he still comes to life, at the place where the object happens to be
    // and with a default rotation.
    if (const auto start = FindObjectPlace("GameStartPointAIVip")) {
        m_rRotation = start->m_rRotation;
        g_pServer->SetPosition(m_hObject, start->m_vPosition);
    } else {
        NameVipLack("The level has no \"GameStartPointAIVip\", where the VIP starts");
    }
    g_pServer->SetRotation(m_hObject, m_rRotation);
    g_pPhysics->SetMass(m_hObject, 1);
    m_nHealth = m_nMaxHealth;
    m_bAlive = true;
    ++m_nRespawnCount;
    // Without a state he counts as idle and waits until RequestReadyState.
    if (m_pController) m_pController->ResetToNone();
    // Has to come before SetAnimation, since Play needs the animation indices that are looked up
    // here for his weapon.
    TakeWeaponInHand();
    SetAnimation(kAnimIdle);
    ResetPath();
}

void AIVipServerObject::TakeWeaponInHand() {
    if (m_hWeaponModel) g_pServer->Detach(std::exchange(m_hWeaponModel, {}));
    if (!m_pWeapon) return;
    AttachToHand(*this, *m_pWeapon);
    std::ranges::transform(kOwnAnimations, m_anAnimation.begin(), [this](int animation) {
        return g_pModel->FindAnimation(m_hObject, GetAIAnimationName(animation, m_pWeapon->m_nWeaponId, false));
    });
}

void AIVipServerObject::Update() {
    // The steps below can end this life. It is checked again after UpdateAttack, so that the turn
    // and the base update don't run on a dead VIP or on a life that has just begun.
    const SameLife sameLife(*this);
    const float seconds = g_pServer->FrameTime(m_hObject);
    // Between rounds his states stand still, though animation and movement go on while he lives.
    if (m_pController && g_pRoundMgr && !g_pRoundMgr->IsBetweenRounds()) m_pController->Update();
    if (m_bAlive) {
        UpdateAnimation(seconds);
        UpdateMovement(seconds);
        UpdateAttack(seconds);
        if (sameLife && m_bAlive) UpdateTurn(seconds);
        if (sameLife && m_bAlive) AIServerObjectBase::Update();
    }
    // Only the life that began this update books the next one: 20 a second while he acts, 10 while
    // he is idle.
    if (sameLife) g_pServer->SetNextUpdate(m_hObject, IsControllerIdle() ? kRestingInterval : kActiveInterval);
}

bool AIVipServerObject::IsControllerIdle() const { return !m_pController || !m_pController->GetCurrentState(); }

void AIVipServerObject::RequestReadyState() {
    if (m_pController) m_pController->ChangeState(kVipStateReady);
}

void AIVipServerObject::OnEscaped() {
    // Comes before the check for life, so the controller rests either way. A dead VIP doesn't get
    // the escaped mode, so CheckRoundEnd can't take him for saved.
    if (m_pController) m_pController->ResetToNone();
    if (!m_bAlive) return;
    ResetPath();
    SetMoveMode(kVipEscaped);
}

// --- Animations

void AIVipServerObject::SetAnimation(int animation) {
    if (!m_pWeapon) return;
    m_nPreviousAnimation = std::exchange(m_nAnimation, animation);
    m_fShotAnimation = 0;  // a shot that it breaks off doesn't come back
    Play(animation);
    SendAnimation({});
}

/// Other ways to walk are only shown by the clients.
void AIVipServerObject::Play(int animation) {
    const auto* const kind = std::ranges::find(kOwnAnimations, animation);
    const int index = kind != std::end(kOwnAnimations) ? m_anAnimation[kind - std::begin(kOwnAnimations)] : -1;
    if (index == -1) return;
    const bool isShot = animation == kAnimAttack;
    // A shot uses the upper tracker only, so the legs walk on. When the walk returns afterwards,
    // the upper tracker starts it again, while the lower one still plays it and isn't restarted.
    const std::array trackers{m_nUpperTracker, m_nLowerTracker};
    for (std::size_t i = 0; i < (isShot ? 1 : trackers.size()); ++i)
        if (std::exchange(m_anPlaying[i], index) != index) PlayAnimation(index, trackers[i], !isShot, 1);
    // The model gives milliseconds: 800 become 0.8 seconds.
    if (isShot) m_fShotAnimation = static_cast<float>(g_pModel->AnimationLength(m_hObject, index)) / 1000;
}

void AIVipServerObject::UpdateAnimation(float seconds) {
    if (m_fShotAnimation <= 0) return;
    // The clamp makes the end exactly 0, which the next line tests: 0.03 left less 0.05 gives 0,
    // not -0.02.
    m_fShotAnimation = std::max(m_fShotAnimation - seconds, 0.0f);
    if (m_fShotAnimation == 0) SetAnimation(m_nPreviousAnimation);
}

void AIVipServerObject::SendAnimation(HCLIENT client) const {
    // The clients get the animation's number, not the index in the model, which depends on his
    // weapon.
    SendToClient(Pack(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_ANIMATION,
                      GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_ANIMATION{
                          .m_nAIIndex = m_nAIIndex, .m_nAnimation = static_cast<std::uint16_t>(m_nAnimation)}),
                 client);
}

void AIVipServerObject::SendHealth(HCLIENT client) const {
    SendToClient(Pack(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_HP_INFO,
                      GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_HP_INFO{
                          .m_nAIIndex = m_nAIIndex, .m_hObject = m_hObject, .m_nHealth = m_nHealth}),
                 client);
}

void AIVipServerObject::ResyncToClients(HCLIENT client) {
    SendAnimation(client);
    SendPosVelocity(client);
    SendHealth(client);
}
