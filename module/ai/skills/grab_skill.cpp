/*
 * Lets a flying boss sweep along a drawn line, catch a player, carry him about, and take him up
 * and down again at a fixed node. Update runs the states in order; NextPoint hands out the points
 * of the line and turns a sweep without a catch into a release, and kToThrow lasts until
 * BeginThrow is called. The victim is held as a slot together with an object handle, and
 * FindCaught trusts the pair only while both still fit. End lets him go whatever the state, and
 * ReturnWeapons gives him his weapons back after that.
 */
#include "ai/level/map_tables.h"
#include "ai/level/sl_node.h"
#include "ai/server_object.h"
#include "ai/skills/skill_routines.h"
#include "ai/skills/steered_skills.h"
#include "character/find_character.h"
#include "player/carry.h"
#include "player/player_obj.h"
#include "protocol/boss.h"
#include "protocol/monster_notices.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// The numbers run from 610 to 746, as the fault text in Update says; change them together.
constexpr int kFirstPoint = 610, kPoints = 137;  // respawn points that a line may use
constexpr int kThrowNode = 200;
constexpr float kThrowHeight = 6000;
constexpr std::uint16_t kCarriedWeapon = 953;
constexpr std::uint32_t kWindUpTime = 500, kLineTime = 1000, kLandedTime = 500;  // ms
constexpr std::uint32_t kLongestFlight = 60000;                                  // to one point

/// Null for others than people.
CPlayerObj* AsPerson(CCharacter* character) {
    return character && !IsCharacterComputerSlot(character->m_hObject) ? dynamic_cast<CPlayerObj*>(character) : nullptr;
}

const SkillRegistration<ServerGrabSkill> kGrab{kSkillGrab};

}  // namespace

bool ServerGrabSkill::Reset() {
    m_nState = kIdle;
    m_nNextPoint = 0;
    m_nCaughtSlot = -1;
    m_hCaught = {};
    return ServerSkill::Reset();
}

bool ServerGrabSkill::Start(bool announce) {
    if (!ServerSkill::Start(announce)) return false;
    m_pOwner->StopMoving();
    m_nNextPoint = 0;
    m_nCaughtSlot = -1;
    m_hCaught = {};
    Enter(kWindUp);
    return true;
}

// Sets the clock from which Update, Carry and Throw measure, so a state that depends on time must
// be entered here.
void ServerGrabSkill::Enter(State state) {
    m_nState = state;
    m_nStateStart = g_pServer->Milliseconds();
}

// The state goes out as its plain number, so a new order of the states would change what clients
// receive.
void ServerGrabSkill::SendPhase() const {
    SendToClient(Pack(MSG_SC_GRAB_CHANGE_PHASE,
                      GAMEPROTO_SC_GRAB_CHANGE_PHASE{.m_nAIIndex = m_pOwner->GetAIIndex(), .m_nPhase = m_nState}),
                 {});
}

int ServerGrabSkill::GetCaughtSlot() const { return FindCaught() ? m_nCaughtSlot : -1; }

CCharacter* ServerGrabSkill::FindCaught() const {
    CCharacter* const character = m_nCaughtSlot >= 0 ? GetCharacterInSlot(m_nCaughtSlot) : nullptr;
    // The handle is compared as well, because another character may have taken the slot since.
    return IsAliveTarget(character) && character->m_hObject == m_hCaught ? character : nullptr;
}

// ---- The end

bool ServerGrabSkill::End() {
    if (!HasOwner()) return ServerSkill::End();
    // Undoes the carrying speed that Catch has set.
    m_pOwner->SetMoveSpeedRate(1);
    LetGo();
    ServerSkill::End();
    MarkTimeOver();
    // Asked again, since the steps before may have cost the skill its owner.
    if (!HasOwner()) return true;
    ReturnToHoverHeight(*m_pOwner);
    SendEndSkill();
    return true;
}

/// He has his own weapons back a little later: his own update sees to that.
void ServerGrabSkill::LetGo() {
    // Unlike FindCaught this doesn't ask whether he is alive: a dead victim must be freed too. The
    // fields are emptied before he is touched, so a second call finds nobody.
    CCharacter* const character = m_nCaughtSlot >= 0 ? GetCharacterInSlot(m_nCaughtSlot) : nullptr;
    auto* const player =
        character && character->m_hObject == m_hCaught ? dynamic_cast<CPlayerObj*>(character) : nullptr;
    m_nCaughtSlot = -1;
    m_hCaught = {};
    if (!player) return;
    player->m_bCarriedByGrab = false;
    EndCarry(*player);
    if (AsPerson(player)) player->SetGrabbed(true);
}

void ServerGrabSkill::GiveBack() { LetGo(); }

// ---- Where it flies

/// Without ten points some come again.
bool ServerGrabSkill::ChooseLine() {
    std::array<LTVector, kPoints> points;
    std::size_t count = 0;
    for (int number = kFirstPoint; g_pAIRespawnPointManager && number < kFirstPoint + kPoints; ++number)
        if (const AIRespawnPointData* const point = g_pAIRespawnPointManager->FindRespawnPoint(number))
            points[count++] = point->m_vPosition;
    if (count == 0) return false;
    const std::size_t drawn = std::min(count, m_vLine.size());
    // Shuffles just the places that are needed: place i is swapped with one drawn from i to the
    // end, so no point is drawn twice.
    for (std::size_t i = 0; i < drawn; ++i)
        std::swap(points[i], points[i + static_cast<std::size_t>(Rand()) % (count - i)]);
    // With 4 points, places 0 to 3 take them in turn, place 4 takes the first again and place 5
    // the second.
    for (std::size_t i = 0; i < m_vLine.size(); ++i) m_vLine[i] = points[i % drawn];
    return true;
}

LTVector ServerGrabSkill::NextPoint() {
    // The line is used up without a catch. The next test then returns the boss's own place, so he
    // stays where he is until Update releases.
    if (m_nNextPoint == m_vLine.size() && m_nState == kSweep) m_nState = kRelease;
    if (!HasOwner() || (m_nState != kSweep && m_nState != kCarry))
        return HasOwner() ? m_pOwner->CCharacter::GetPosition() : LTVector{};
    // In a sweep the time limit holds for one point. In kCarry the clock must run on, as it
    // measures the whole carrying time.
    if (m_nState == kSweep) m_nStateStart = g_pServer->Milliseconds();
    // Reached while carrying: the line is flown again from its start.
    if (m_nNextPoint == m_vLine.size()) m_nNextPoint = 0;
    return m_vLine[m_nNextPoint++];
}

void ServerGrabSkill::FlyTo(const LTVector& point) {
    if (m_pOwner->FollowPath(point))
        m_pOwner->m_bMoving = true;
    else
        End();
}

// ---- Every frame

void ServerGrabSkill::Update() {
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    TakeAlong();
    // Relies on the order of the states. If the victim dies or leaves before the landing, there is
    // nothing left to throw; kLanded does without him.
    if (m_nState >= kCarry && m_nState <= kThrow && !FindCaught()) {
        End();
        return;
    }
    const std::uint32_t elapsed = g_pServer->Milliseconds() - m_nStateStart;
    switch (m_nState) {
        case kIdle: break;
        case kWindUp:
            if (elapsed <= kWindUpTime) break;
            if (!ChooseLine()) {
                ReportSkillFault("The level has no AIRespawnPoint from 610 to 746");
                End();
                break;
            }
            SendToClient(Pack(MSG_SC_GRAB_LINE,
                              GAMEPROTO_SC_GRAB_LINE{.m_nAIIndex = m_pOwner->GetAIIndex(), .m_vPoints = m_vLine}),
                         {});
            Enter(kLineShown);
            SendPhase();
            break;
        case kLineShown:
            if (elapsed <= kLineTime) break;
            // Must come before NextPoint, which in kLineShown would return the boss's own place.
            Enter(kSweep);
            m_nNextPoint = 0;
            FlyTo(NextPoint());
            break;
        case kSweep:
            TryToCatch();
            // A catch has changed the state, and elapsed then belongs to the old one.
            if (m_nState == kSweep && elapsed > kLongestFlight) End();
            break;
        case kCarry: Carry(); break;
        case kToThrow:
            g_pServer->SetPosition(m_hCaught, m_pOwner->GetPosition() + LTVector{0, 0, 50});
            if (elapsed > kLongestFlight) End();
            break;
        case kThrow: Throw(); break;
        case kLanded:
            if (FindCaught()) g_pServer->SetPosition(m_hCaught, m_pOwner->GetPosition());
            if (elapsed <= kLandedTime) break;
            m_pOwner->StartGrabTimer();
            Enter(kRelease);
            break;
        case kRelease: ReturnWeapons(); break;
    }
}

/// His client moves him, and sees the boss a little later.
void ServerGrabSkill::TakeAlong() const {
    constexpr float kAside = 1000, kLongestDelay = 2;  // cm, seconds
    if (!FindCaught()) return;
    // Set for computer players too; the carry area below is for people.
    m_pOwner->m_nLastHold = g_pServer->Milliseconds();
    CPlayerObj* const player = AsPerson(FindCaught());
    if (!player) return;
    LTVector low = m_pOwner->GetPosition(), high = low;
    // From the throw on he may be seen at any height of it, so the area covers the whole way up.
    if (m_nState >= kThrow) {
        low.y = m_fStartHeight;
        high.y = m_fStartHeight + kThrowHeight;
    }
    // With a carrying speed of 800 the margin is 1000 + 2 * 800 = 2600 to each side.
    const float aside = kAside + kLongestDelay * static_cast<float>(m_Info.m_nCarrySpeed);
    const LTVector margin{aside, aside, aside};
    BeginCarry(*player, {.m_Area = Box{low - margin, high + margin}}, 0);
}

void ServerGrabSkill::TryToCatch() {
    const LTVector place = m_pOwner->GetPosition();
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        CCharacter* const character = GetCharacterInSlot(slot);
        // The first in slot order is caught, not the nearest.
        if (IsAliveTarget(character) && HorizontalDistance(place, character->GetPosition()) < m_Info.m_fCatchRange)
            return Catch(*character);
    }
}

void ServerGrabSkill::Catch(CCharacter& character) {
    CPlayerObj* const player = AsPerson(&character);
    m_nCaughtSlot = character.tCharacterIndex;
    m_hCaught = character.m_hObject;
    // Comes before the change to the carried weapon, so that it isn't undone by it.
    if (player) player->RestoreSlotWeapon();
    Enter(kCarry);
    SendToClient(Pack(MSG_SC_GRAB_CATCH_PLAYER,
                      GAMEPROTO_SC_GRAB_CATCH_PLAYER{.m_nAIIndex = m_pOwner->GetAIIndex(), .m_nPlayer = m_nCaughtSlot}),
                 {});
    if (player) {
        player->SetGrabbed(false);  // by another one, earlier
        player->ChangeToModeWeaponA(kCarriedWeapon);
    }
    const float speed = m_pOwner->m_fMoveSpeed;
    // A rate, not a speed: to carry at 900 with a move speed of 600 it is 1.5. A speed of 0 can't
    // divide and leaves the rate at 1.
    m_pOwner->SetMoveSpeedRate(speed > 0 ? static_cast<float>(m_Info.m_nCarrySpeed) / speed : 1);
}

void ServerGrabSkill::Carry() {
    if (auto* const player = dynamic_cast<CPlayerObj*>(FindCaught())) player->m_bCarriedByGrab = true;
    if (HasPassed(m_nStateStart, m_Info.m_nCarryTime)) FlyToThrow();
}

void ServerGrabSkill::FlyToThrow() {
    Enter(kToThrow);
    const SLNode* const node = GetSLNodeObject(kThrowNode);
    if (!node) {
        End();
        return;
    }
    // Drops the rest of the line, so that the node is the next goal.
    m_pOwner->ClearPath();
    FlyTo(node->GetPosition());
}

void ServerGrabSkill::BeginThrow() {
    if (!m_bActive) return;
    Enter(kThrow);
    // Both Throw and TakeAlong reckon from this height, so it is kept before the boss leaves it.
    m_fStartHeight = m_pOwner->GetPosition().y;
    SendPhase();
    m_pOwner->StopMoving();
}

/// Up and down again.
void ServerGrabSkill::Throw() {
    const auto elapsed = static_cast<float>(g_pServer->Milliseconds() - m_nStateStart);
    LTVector place = m_pOwner->GetPosition();
    // The way up is even: with a rise time of 1500, he is 2000 up after 500. A rise time of 0
    // skips this part.
    if (m_Info.m_fRiseTime > elapsed) {
        place.y = m_fStartHeight + elapsed * kThrowHeight / m_Info.m_fRiseTime;
    } else {
        const float falling = elapsed - std::max(m_Info.m_fRiseTime, 0.0f);
        const bool isDown = !(m_Info.m_fFallTime > 0) || falling > m_Info.m_fFallTime;
        // With a fall time of 1000, he is still 4500 up after 250. Once down he gets the exact
        // start height, however late the frame comes; a fall time of 0 puts him down at once.
        place.y = m_fStartHeight + (isDown ? 0 : kThrowHeight - falling * kThrowHeight / m_Info.m_fFallTime);
        if (isDown) Enter(kLanded);
    }
    g_pServer->SetPosition(m_pOwner->m_hObject, place);
}

void ServerGrabSkill::ReturnWeapons() {
    SendPhase();
    // Kept before End, where LetGo empties the field.
    const HOBJECT caught = m_hCaught;
    End();
    if (!HasOwner()) return;
    m_pOwner->StartGrabTimer();
    CPlayerObj* const player = AsPerson(FindCharacterById(caught));
    if (!player || !player->HasModeWeapon()) return;
    player->SendChangeRealWeapon();
    player->ChangeToModeWeaponB();
    // Takes back the mark that LetGo has just set within End, as his weapons are returned here
    // already.
    player->SetGrabbed(false);
}
