/*
 * Runs air strikes from the call to the last hit. CallStrike and CallStrikeEC make a bomber, start
 * it and add it to one list, which the manager's Update walks in order. A bomber waits, bombs,
 * makes a last pass and ends, while a separate flight timer decides when it may leave the list.
 * Its steps do no damage themselves but raise m_bDamageDue; the manager lowers the flag and calls
 * ApplyOwnDamage, because a death can end the match and empty the list. LoadDamageValues has to
 * run first, or ordinary bombs hit for 0.
 */
#include "modes/wave/strikes/fighter_bomber.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/object_sets.h"
#include "player/player_obj.h"
#include "protocol/wave.h"
#include "rules/player_records.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <numbers>
#include <optional>

namespace {

constexpr std::uint16_t kBomberWeapon = 803;
// Milliseconds between the end of the bombing and OnPassed, which brings an ordinary bomber's last
// hit.
constexpr std::uint32_t kLastPassWait = 1000;

// Where the aircraft of the two teams come from.
constexpr const char* kMarkers[] = {"AirPlaneGR", "AirPlaneBL"};

// A name that the script lacks leaves the value as it was. Negative times become 0: -5 cast
// straight to unsigned would mean a wait of 4294967291 ms, more than 49 days.
void ReadTime(const char* name, std::uint32_t& out) {
    std::int32_t time = static_cast<std::int32_t>(out);
    if (GetScriptInt(name, time)) out = static_cast<std::uint32_t>(std::max(time, 0));
}

}  // namespace

// The order is that of kMarkers, so Start can take a team's number as the index of its near end
// and 1 minus it for the far end.
std::optional<std::array<LTVector, 2>> FindAirplaneMarkers() {
    std::array<LTVector, 2> positions;
    for (std::size_t i = 0; i < positions.size(); ++i)
        if (!g_pServer->GetPosition(FindFirstObject(kMarkers[i]), positions[i])) return {};
    return positions;
}

// --- One bomber

void FighterBomber::ReadScript() {
    GetScriptFloat("BomberMovingTimeRatioByLength", m_fTimeByLength);
    ReadTime("BomberStartWait", m_nStartWait);
    ReadTime("BomberDamageTime", m_nBombingTime);
    ReadTime("BomberDamageGap", m_nDamageGap);
    ReadTime("BomberEffectTime", m_nEffectTime);
}

void FighterBomber::StartWaiting() {
    m_StartWait.Start(m_nStartWait);
    m_eState = State::Waiting;
}

// The ratio is milliseconds for each unit of length: 24000 units at 0.25 take 6000 ms. A negative
// product gives 0.
std::uint32_t FighterBomber::GetFlightTime(const LTVector& from, const LTVector& to) const {
    return static_cast<std::uint32_t>(std::max(TruncateToInt32(double{VectorDistance(from, to)} * m_fTimeByLength), 0));
}

/// Crosses the level along the line of its markers, moved aside onto the target. A level without them has no bombers.
void FighterBomber::Start(CCharacter* owner, const LTVector& target) {
    m_hOwner = owner->m_hObject;
    // The signed cast turns 255 into -1. ApplyOwnDamage casts the victim's team in the same way,
    // so that the two can be compared.
    m_nTeam = static_cast<std::int8_t>(GetTeamRecordOfCharacter(owner));
    m_vTarget = target;
    const auto markers = FindAirplaneMarkers();
    // The state is still Idle here, and Add drops an idle bomber.
    if (!markers) return;
    if (m_nTeam == 0 || m_nTeam == 1) {
        m_vStart = (*markers)[m_nTeam];
        m_vEnd = (*markers)[1 - m_nTeam];
    }
    // Only x follows the target; height and z stay those of the markers. For a target at x 3000
    // both ends move to x 3000.
    m_vStart.x = m_vEnd.x = target.x;
    // Has to come before the next two steps: StartWaiting uses the wait that it reads, and
    // GetFlightTime the ratio.
    ReadScript();
    StartWaiting();
    m_nFlightTime = GetFlightTime(m_vStart, m_vEnd);
}

void FighterBomber::SendStart(const LTVector& start, const LTVector& end) const {
    // The owner may be gone by now; the aircraft then flies under kNoPlayer.
    const CCharacter* const owner = FindCharacterById(m_hOwner);
    SendToClient(Pack(MSC_SC_FIGHTERBOMBER_START,
                      GAMEPROTO_SC_FIGHTERBOMBER_START{.m_nOwner = owner ? owner->tCharacterIndex : kNoPlayer,
                                                       .m_vStart = start,
                                                       .m_vEnd = end,
                                                       .m_vTarget = m_vTarget,
                                                       .m_nFlightTime = m_nFlightTime,
                                                       .m_nKind = static_cast<std::uint8_t>(m_eKind)}),
                 {});
}

void FighterBomber::SendBoom() const {
    SendToClient(
        Pack(MSC_SC_FIGHTERBOMBER_BOOM, GAMEPROTO_SC_FIGHTERBOMBER_BOOM{.m_vPosition = m_vTarget,
                                                                        .m_fRadius = m_fRadius,
                                                                        .m_nEffectTime = m_nEffectTime,
                                                                        .m_nKind = static_cast<std::uint8_t>(m_eKind)}),
        {});
}

void FighterBomber::OnTakeOff() {
    SendStart(m_vStart, m_vEnd);
    // The first escort comes after 100 to 799 ms. FighterBomberEC replaces this method and so
    // never starts the escort timer.
    m_Escort.Start(static_cast<std::uint32_t>(100 + Rand() % 700));
    if (m_eKind != BomberKind::Tagging) SendBoom();  // there the first one waits for its time
}

void FighterBomber::Update() {
    switch (m_eState) {
        case State::Waiting:
            if (!HasJustEnded(m_StartWait)) break;
            m_eState = State::Bombing;
            m_Flight.Start(m_nFlightTime);
            m_Bombing.Start(m_nBombingTime);
            m_DamageGap.Start(m_nDamageGap);
            OnTakeOff();
            break;
        case State::Bombing: {
            const bool isOver = HasJustEnded(m_Bombing);
            // A gap that ends in the same frame as the bombing still counts, since the state
            // changes only below.
            if (HasJustEnded(m_DamageGap)) {
                m_DamageGap.Start(m_nDamageGap);
                OnDamageGap();
            }
            if (!isOver) break;
            // Stops the gap timer, so that no hit is left over from the bombing.
            m_DamageGap = {};
            m_eState = State::LastPass;
            m_LastPass.Start(kLastPassWait);
            OnLastPass();
            break;
        }
        case State::LastPass:
            if (!HasJustEnded(m_LastPass)) break;
            m_eState = State::Ending;
            OnPassed();
            break;
        case State::Idle:
        case State::Ending: break;
    }
    m_Flight.Update(g_pServer->Milliseconds());
    // A bomber whose last pass is over stays until its flight ends. One that was stopped while
    // waiting has no flight running and is finished at once.
    if (m_eState == State::Ending && !m_Flight.IsRunning()) m_bFinished = true;  // also if it has never taken off

    // More aircraft, which do no damage.
    if (!HasJustEnded(m_Escort) || m_bFinished) return;
    LTVector start = m_vStart, end = m_vEnd;
    // Shifts the whole line sideways by -2000 to 1999: with m_vStart.x at 5000 the escort flies
    // somewhere from 3000 to 6999.
    start.x = end.x = m_vStart.x - 2000 + static_cast<float>(Rand() % 4000);
    SendStart(start, end);
    m_Escort.Start(static_cast<std::uint32_t>(500 + Rand() % 500));
}

/// Team-mates get off lightly, but not those whom the computer plays.
void FighterBomber::ApplyOwnDamage() {
    if (!m_hOwner) return;
    const FighterBomberManager& bombers = FighterBomberManager::GetInstance();
    // An owner who is no valid target any more isn't named as the sender, but his bombs still
    // hurt.
    const HOBJECT sender = WaveObjectSets::GetInstance().IsValidTarget(m_hOwner) ? m_hOwner : HOBJECT{};
    for (const HOBJECT object :
         g_pServer->ObjectsInSphere(m_vTarget, m_fRadius, kFindMonsters | kFindPlayers | kFindBots)) {
        const auto* const victim = FindObject<CCharacter>(object);
        if (!victim || !victim->IsAlive()) continue;
        // The full amount is the default, for enemy players too. With 500 for the AI and 50 for
        // players, an enemy or a computer player takes 500, and a human team-mate or the owner
        // himself 50.
        int damage = bombers.GetDamageToAI();
        if (!victim->m_bAIObject && !victim->IsComputerPlayer()) {
            if (victim->m_nCharacterKind == kCharacterObserver) continue;
            if (static_cast<std::int8_t>(GetTeamRecordOfCharacter(victim)) == m_nTeam)
                damage = bombers.GetDamageToPlayer();
            const TechCard* const card = FindTechCard(object);
            // Comes after the choice by team, so that this card brings the damage to 0 for friend
            // and enemy alike.
            if (card && card->GetCardType() == kCardJuggernaut && card->m_bContinuous) damage = 0;
        }
        DamageStruct{.m_fDamageAmount = static_cast<float>(damage),
                     .m_tWeaponType = kBomberWeapon,
                     .m_eDamageType = kDamageAirStrike}
            .Send(sender, object);
    }
}

// --- In matches against monsters

/// From above the middle of the level towards the target and beyond.
void FighterBomberEC::Start(CCharacter* owner, const LTVector& target) {
    constexpr float kHeight = 8000, kBehind = 5000, kBeyond = 20000;
    m_hOwner = owner->m_hObject;
    m_eKind = BomberKind::Boss;
    m_nTeam = 0;
    m_vTarget = target;
    // Directions are taken from the origin. A target at (3000, 0, 4000) gives (0.6, 0, 0.8), so
    // the flight goes from (-3000, 8000, -4000) to (12000, 8000, 16000). A target right above or
    // at the origin has no such direction and gets +z.
    LTVector way = Normalized(target);
    if (way.x == 0 && way.z == 0) way = {0, 0, 1};
    m_vStart = {-kBehind * way.x, kHeight, -kBehind * way.z};
    m_vEnd = {kBeyond * way.x, kHeight, kBeyond * way.z};
    ReadScript();
    // Set after ReadScript, so these two replace the script's values. With a gap of 1000 ms, 2500
    // ms leave room for two gaps: one plane at take-off and two more make three.
    m_nEffectTime = 4000;
    m_nBombingTime = 2500;
    StartWaiting();
    m_nFlightTime = 2 * GetFlightTime(m_vTarget, m_vStart);
}

/// The first one flies straight on, the others to its left and right.
void FighterBomberEC::SendPlane() {
    if (m_nPlanesLeft == 0) return;
    constexpr float kAngle = std::numbers::pi_v<float> / 12;
    // The count runs 3, 2, 1, which gives 0, -15 and 15 degrees. Index 0 is never read, because
    // the method returns when no plane is left.
    constexpr std::array<float, 4> kAngles{0, kAngle, -kAngle, 0};  // by the planes that are left
    const LTVector way = m_vEnd - m_vStart;
    LTRotation rotation = MakeRotationFromForwardUp(Normalized(way));
    if (const float angle = kAngles[m_nPlanesLeft]; angle != 0) RotateAroundAxis(rotation, {0, 1, 0}, angle);
    SendStart(m_vStart, m_vStart + VectorLength(way) * GetRotationForward(rotation));
    --m_nPlanesLeft;
}

void FighterBomberEC::OnLastPass() {
    // The only step of this kind that makes damage due, so the boss is hit once, together with the
    // boom.
    m_bDamageDue = true;
    SendBoom();
}

void FighterBomberEC::ApplyOwnDamage() {
    if (!m_hOwner) return;
    constexpr int kPointsByScore = 10;
    if (const AIServerObject* const boss =
            g_pAIServerObjectManager ? g_pAIServerObjectManager->FindBossAIObject() : nullptr)
        DamageStruct{.m_fDamageAmount = static_cast<float>(m_nBossDamage),
                     .m_tWeaponType = kBomberWeapon,
                     .m_eDamageType = kDamageAirStrike}
            .Send({}, boss->m_hObject, true);

    CCharacter* const owner = FindCharacterById(m_hOwner);
    if (!owner) return;
    // The owner gets ten points for each unit of score, so 50 brings 500, while the notice below
    // carries the plain 50. He gets them even if no boss was found.
    owner->ADDAIKillScorePoint(kPointsByScore * m_nScore);
    if (!dynamic_cast<CPlayerObj*>(owner)) return;
    owner->SendScoreBoardOnce();
    MessageWriter notice = Pack(MSG_SC_AI_BOSS_EVENT_SCORE);
    notice.WriteBits(static_cast<std::uint32_t>(m_nScore), 32);
    SendToPlayer(notice, m_hOwner);
}

// --- All of them

FighterBomberManager& FighterBomberManager::GetInstance() {
    static FighterBomberManager manager;
    return manager;
}

void FighterBomberManager::Update() {
    for (std::size_t i = 0; i < m_Bombers.size();) {
        // A copy of the pointer, not a reference: it keeps the bomber alive if its own damage
        // leads to Clear.
        const std::shared_ptr<FighterBomber> bomber = m_Bombers[i];
        bomber->Update();
        // Applied before the check of m_bFinished, so that a last hit isn't lost when the flight
        // is already over. The flag is lowered first, so each raise brings one call.
        if (std::exchange(bomber->m_bDamageDue, false)) bomber->ApplyOwnDamage();
        // If the list has changed, i no longer points at this bomber, and going on could skip or
        // erase another one.
        if (i >= m_Bombers.size() || m_Bombers[i] != bomber) return;  // a death has ended the match
        if (bomber->m_bFinished)
            m_Bombers.erase(m_Bombers.begin() + static_cast<std::ptrdiff_t>(i));
        else
            ++i;
    }
}

void FighterBomberManager::Clear() { m_Bombers.clear(); }

// Nothing is erased here, so an Update that is under way keeps its place. Planes already in the
// air stay until their flight ends.
void FighterBomberManager::StopAll() {
    for (const auto& bomber : m_Bombers) bomber->m_eState = FighterBomber::State::Ending;
}

void FighterBomberManager::StopOwner(HOBJECT owner) {
    for (const auto& bomber : m_Bombers) {
        if (bomber->m_hOwner != owner) continue;
        bomber->m_eState = FighterBomber::State::Ending;
        // Drops a hit that was raised but not yet applied, which the state alone wouldn't prevent.
        bomber->m_bDamageDue = false;
    }
}

void FighterBomberManager::LoadDamageValues() {
    ReadScriptValues({{"BomberDamageToAI", &m_nDamageToAI}, {"BomberDamageToPlayer", &m_nDamageToPlayer}});
}

void FighterBomberManager::Add(std::shared_ptr<FighterBomber> bomber) {
    // Idle means that Start gave up for want of markers.
    if (bomber->m_eState != FighterBomber::State::Idle) m_Bombers.push_back(std::move(bomber));
}

void FighterBomberManager::CallStrike(CCharacter* owner, const LTVector& target) {
    const auto bomber = std::make_shared<FighterBomber>();
    bomber->Start(owner, target);
    Add(bomber);
}

void FighterBomberManager::CallStrikeEC(CCharacter* owner, const LTVector& target, int bossDamage, int score) {
    const auto bomber = std::make_shared<FighterBomberEC>(bossDamage, score);
    bomber->Start(owner, target);
    Add(bomber);
}
