// A monster as an object of the engine: what it owns, and when it comes and goes.

#include "ai/server_object.h"

#include "ai/animation_names.h"
#include "ai/manager/object_manager.h"
#include "ai/path_util.h"
#include "ai/skills/skill_list.h"
#include "ai/skills/steered_skills.h"
#include "ai/states/controller.h"
#include "character/parts.h"
#include "protocol/monster_notices.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

REGISTER_CLASS(AIServerObjectBase);
REGISTER_CLASS(AIServerObject);

// --- The common root

AIServerObjectBase::AIServerObjectBase() = default;

AIServerObjectBase::~AIServerObjectBase() {
    // The manager may already be gone when the last objects are destroyed.
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->ForgetAIObject(*this);
}

AIServerObjectBase* AIServerObjectBase::FindBlockingAIObject(const LTVector&, const LTVector&, LTVector&) {
    // The last argument is left untouched, so a caller may read it only after a result that isn't
    // null.
    return nullptr;
}

// --- The monster

AIServerObject::AIServerObject()
    : m_pPathUtil(std::make_shared<AIObjectPathUtil>()), m_pSkillList(std::make_shared<AISkillList>()) {
    // The body points back at this very object, so a plain copy of the monster would carry a
    // pointer to the wrong owner.
    m_Body.pOwner = this;
    constexpr std::size_t kUsualPathPoints = 32;
    // Room set aside to avoid early reallocation, not a limit: a longer path still fits.
    m_vecPathPoints.reserve(kUsualPathPoints);
    m_vecPathFlags.reserve(kUsualPathPoints);
    m_vecPathNormals.reserve(kUsualPathPoints);
    m_vecPathPolys.reserve(kUsualPathPoints);
    m_listPlayerInfo.reserve(kMaxPlayers);
}

AIServerObject::~AIServerObject() {
    // Taken off the manager's books first, while the controller, timers and skills are still
    // there.
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->ForgetAIObject(*this);
    // A destructor doesn't reach overrides of derived classes, so what such a class adds it must
    // release itself.
    AIServerObject::ReleaseParts();
}

void AIServerObject::InitialUpdate(void* data, float value, bool /*aiObject*/) {
    CCharacter::InitialUpdate(data, value, true);
    g_pServer->SetNextUpdate(m_hObject, 0);  // its manager wakes it
    g_pServer->SetActive(m_hObject, false);

    m_pController = CreateController();
    m_pController->Init();
    m_pTimeControllerMgr = std::make_unique<TimeControllerManager>();
    m_pTimeControllerMgr->Reset();
    // These are bare pointers to timers that the time controller manager owns, which is why
    // ReleaseParts clears them before it destroys the manager.
    for (TimeController*& timer : m_pTimer) timer = m_pTimeControllerMgr->CreateController();
    m_pPatrolTimer = m_pTimeControllerMgr->CreateController();
    Reset();

    // Set after Reset, so these values are the ones that a new monster starts with.
    m_fScale = 1;
    m_bFirstSpawn = true;
    m_nAnimSet = false;
    m_bWeaponObject = true;
    m_bUseFarRange = false;
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindMonster, kKindMonster);
}

std::unique_ptr<AIObjectController> AIServerObject::CreateController() {
    return std::make_unique<AIObjectController>(this);
}

void AIServerObject::ReleaseParts() {
    // The states are cleared while the timers, skills and path helper still exist, since all of
    // those go further down. The null checks here and on the skill list let this run when they
    // have already been released.
    if (m_pController) m_pController->ClearStates();
    m_pController.reset();
    m_pTimer = {};
    for (TimeController** const timer : {&m_pPatrolTimer, &m_pLifeTimer, &m_pSpawnGuardTimer, &m_pSpawnTimer,
                                         &m_pDwellTimer, &m_pAnimRateTimer, &m_pGrabTimer})
        *timer = nullptr;
    m_pTimeControllerMgr.reset();
    // The list is held by a shared pointer and could outlive the reset below, so it is told to
    // forget first.
    if (m_pSkillList) m_pSkillList->Forget();
    m_pCurrentSkill = nullptr;
    m_pSkillList.reset();
    m_pPathUtil.reset();
    CParts::RemovePartsOfOwner(m_hObject);
}

// Unlike ReleaseParts, this keeps the controller, the timers and the skill list itself, and only
// empties the list. It must not follow ReleaseParts, after which there is no list to clear.
void AIServerObject::ResetForReuse() {
    ResetAnimRate();
    CParts::RemovePartsOfOwner(m_hObject);
    m_pSkillList->Clear();
    Reset();
}

// --- Small things that others ask of it

void AIServerObject::SetOwnerManager(AIServerObjectManager* manager) { m_pOwnerManager = manager; }

void AIServerObject::AttachPart(int partId) { CParts::CreateParts(m_hObject, partId); }

void AIServerObject::SetAttackStance(bool on, float interval, float range, int /*damage*/) {
    // Interval, range and the running animation are set even when the stance is switched off. The
    // damage argument has no effect.
    m_bAuraAttack = on;
    m_fAuraInterval = interval;
    m_fAuraRange = range;
    m_eMoveAnim = kAnimRun;
}

void AIServerObject::ScaleDamage(int& damage) { damage = TruncateToInt32(double{m_AIData.fDamageScale} * damage); }

/// A monster has no books of its own kills.
void AIServerObject::CountKill(const KillRecord& /*kill*/) {}

void AIServerObject::SendDamageMessageId() {
    // A negative id means that there is no message; 0 is a valid id and is sent.
    if (m_nDamageMessageId < 0) return;
    SendToClient(
        Pack(MSG_SC_AIOBJECT_ONDAMAGE_MESG, GAMEPROTO_SC_AIOBJECT_ONDAMAGE_MESG{.m_nMessage = m_nDamageMessageId}), {});
}

bool AIServerObject::StopSpinSkill() {
    // The cast gives null both for another kind of skill and for no skill at all, so either
    // answers false. A spin is ended through the same call as an arrival.
    auto* const spin = dynamic_cast<NodeSpinSkill*>(m_pCurrentSkill);
    if (!spin) return false;
    spin->OnArrive();
    return true;
}

AIServerObject* AIServerObject::GetLinkedAIObject() const {
    // Both -1 and 0 stand for no link, so neither is looked up as a control key.
    if (!g_pAIServerObjectManager || m_nLinkedAIIndex == -1 || m_nLinkedAIIndex == 0) return nullptr;
    return AsMonster(g_pAIServerObjectManager->FindAIObjectByControlKey(m_nLinkedAIIndex));
}

// --- Timers that it starts itself

namespace {

// The manager keeps the timer, and the caller gets only a pointer, to be given back through Remove
// and not deleted.
TimeController* StartTimer(AIServerObject& monster, std::uint32_t milliseconds) {
    TimeController* const timer = monster.m_pTimeControllerMgr->CreateController();
    *timer = {};
    timer->Start(milliseconds);
    return timer;
}

}  // namespace

void AIServerObject::StartLifeTimer() {
    // A second call starts the time afresh, and the old timer is removed so that it doesn't linger
    // in the manager. The timer is m_pDwellTimer; m_pLifeTimer belongs to StartDespawnTimer.
    if (m_pDwellTimer) m_pTimeControllerMgr->Remove(m_pDwellTimer);
    // Without the lower bound, a dwell time of -1 would turn into 4294967295 ms, about 49 days.
    m_pDwellTimer = StartTimer(*this, static_cast<std::uint32_t>(std::max(m_nDwellTime, 0)));
}

void AIServerObject::StartDespawnTimer(std::uint32_t milliseconds) {
    // The first call wins: 5000 followed by 1000 still ends after 5000. A monster with m_bBossHP
    // set gets no such timer.
    if (!m_pLifeTimer && !m_bBossHP) m_pLifeTimer = StartTimer(*this, milliseconds);
}

void AIServerObject::StartGrabTimer() {
    constexpr std::uint32_t kGrabTime = 1000;
    // Further calls don't prolong a grab, because a new timer starts only once the pointer is null
    // again.
    if (!m_pGrabTimer) m_pGrabTimer = StartTimer(*this, kGrabTime);
}
