/*
 * Sets up a fighter, strips it between rounds and answers simple questions about it. The
 * constructor creates the helper objects that other methods use without a null test, as
 * ResetForRound does with m_pAchieve. ResetForRound ends the match items, empties the hand through
 * PutAway and clears achievements and buff ids. Each stop watch is a pair of calls: the start
 * notes the server's clock, and the touch brings the measured time up to date from it.
 */
#include "character/character.h"

#include "character/achievements.h"
#include "character/character_mgr.h"
#include "character/lookups.h"
#include "equipment/weapon.h"
#include "modes/wave/recv_damage_queue.h"
#include "protocol/player.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/timers.h"
#include "world/camping_region.h"
#include "world/sub_zone.h"

REGISTER_CLASS(CCharacter);

namespace {

constexpr std::size_t kMaxNameLength = 13;

/// Hides the weapon and takes its model out of the hand.
void PutAway(WeaponInHand& weapon, HOBJECT& model) {
    if (!weapon) return;
    // The world object is reached through the weapon, so the pointer may be cleared only after
    // this.
    g_pCommon->SetFlags(weapon->m_hWorldObject, FlagWord::Main, 0, kFlagVisible);
    g_pServer->Detach(model);
    model = {};
    weapon = nullptr;
}

}  // namespace

CCharacter::CCharacter()
    : m_msgUpperAnim(std::make_unique<GAMEPROTO_SC_ANIM>()),
      m_msgLowerAnim(std::make_unique<GAMEPROTO_SC_ANIM>()),
      m_tCurrentRegion(std::make_unique<SubZoneProps>()),
      m_pAchieve(std::make_unique<CCharAchieve>()),
      m_RecvDamageQueue(std::make_unique<WaveRecvDamageQueue>()) {}

CCharacter::~CCharacter() {
    // The manager may be gone already when the last characters are destroyed.
    if (g_pCharacterMgr) g_pCharacterMgr->Forget(this);
}

void CCharacter::ResetForRound() {
    EndMatchItems();
    m_nConfirmedDrops = 0;
    g_pServer->SetNextUpdate(m_hObject, 0);

    PutAway(m_pWeapon, m_hWeaponModel);
    const int type = GetGameType();
    // In other modes a second weapon part stays as it is.
    if (IsAIGameType(type) || type == kGameTypeNano3) PutAway(m_pAltWeapon, m_hWeaponModel);
    m_pAchieve->Clear();
    ClearBuffIds();
}

LTVector CCharacter::GetPosition() {
    LTVector position;
    g_pServer->GetPosition(m_hObject, position);
    return position;
}

// Shorter names are kept whole, as substr stops at the end.
void CCharacter::SetName(std::string_view name) { m_szName = name.substr(0, kMaxNameLength); }

bool CCharacter::IsComputerPlayer() const {
    const UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    // Either mark is enough. With no user in the slot, the kind alone decides.
    return m_nCharacterKind == kCharacterComputer || (user && user->bComputer);
}

bool CCharacter::HasSpecialDress() const { return GetDressItemKind(GetUserInfoSlot(tCharacterIndex)) != kNoItem; }

void CCharacter::StartAction() { m_nActionStart = g_pServer->Milliseconds(); }
void CCharacter::TouchActionTime() { StopWatch(m_nActionStart, m_nActionTime); }
void CCharacter::StartAction2() { m_nAction2Start = g_pServer->Milliseconds(); }
void CCharacter::TouchAction2Time() { StopWatch(m_nAction2Start, m_nAction2Time); }
