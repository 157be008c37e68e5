// A character comes into play: at the start of a round, and after each death.

#include "character/respawn_steps.h"
#include "protocol/nano.h"
#include "protocol/player.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/senders.h"
#include "world/camping_region.h"
#include "world/start_point.h"

namespace {

constexpr int kNanoHealth = 6000;

/// Played in rounds that begin with everybody alive.
bool IsRoundMatch() { return HasTrait(GetGameType(), kHasOneLifeARound) || IsLimitedWeaponsByRounds(*GetRoomInfo()); }

// Without a round manager no round counts, so CountLife leaves the lives alone and the protection
// time takes its longer values.
bool IsInCountedRound() { return g_pRoundMgr && g_pRoundMgr->m_bCountedRound; }

// Whoever respawns in the ordinary way gives up his claim to the resumed match: with bInUse
// cleared, TakeRecord passes these records over and ResumedRespawn answers false. The loop runs to
// the end because one user may have several records.
void ForgetResumedMatch(const CCharacter& character) {
    const UserInfo* const user = GetUserInfoSlot(character.tCharacterIndex);
    if (!user) return;
    for (ResumeRecord& record : GetRoomExtInfo()->tSlot)
        if (record.nUserNumber == user->nUserNumber) record.bInUse = false;
}

/// A mutant's health comes from its tables, except in kGameTypeNano.
void RestoreHealth(CCharacter& character) {
    // Comes before the mutant branch, which in kGameTypeNano sets the ceiling again. A ceiling
    // marked by m_bNanoHealthSet is kept.
    if (!character.m_bNanoHealthSet) character.m_nHealthCeiling = 0;
    if (character.m_bNano) {
        if (GetGameType() == kGameTypeNano) character.m_nHealth = character.m_nHealthCeiling = kNanoHealth;
        return;
    }
    character.m_nHealth = kHumanHealth;
    // Humans in transformation modes get 100 health too, but their m_nMaxHealth stays as it is and
    // the respawn hooks below do not run.
    if (IsTransformationGameType(GetGameType())) return;
    character.m_nMaxHealth = kHumanHealth;
    RuleHook_OnRespawned(&character);
    if (GetGameType() == kGameTypeAI3) RuleHook_OnAI3Respawn(&character);
}

// Both values go in as the present place and come out as the new one, so PlaceAt can be called
// without asking whether a start point was found.
void Place(CCharacter& character, bool nano, std::uint32_t option) {
    LTVector position;
    LTRotation rotation;
    g_pServer->GetPosition(character.m_hObject, position);  // it stays there when no start is found
    g_pServer->GetRotation(character.m_hObject, rotation);
    // In the tutorial the upper half of the slots takes fixed points by slot number. The lower
    // half is placed by SelectRespawnPoint like everybody in other modes.
    if (GetGameType() == kGameTypeTutorial && character.tCharacterIndex >= kMaxPlayers / 2) {
        if (const auto place = GetGameStartPoint()->GetRespawnPoint(character.tCharacterIndex))
            position = place->m_vPosition, rotation = place->m_rRotation;
    } else {
        character.SelectRespawnPoint(position, rotation, nano, option);
    }
    PlaceAt(character, position, rotation);
}

// Outside round matches and transformation modes the entry is held at 1, however often he
// respawns. Otherwise it grows by one for each respawn in a counted round: three of them take it
// from 0 to 3, and one in an uncounted round changes nothing.
void CountLife(CCharacter& character) {
    std::int32_t& lives = character.m_tScore[kScoreLives];
    if (!IsRoundMatch() && !IsTransformationGameType(GetGameType()))
        lives = 1;
    else if (IsInCountedRound())
        ++lives;
}

void Announce(const CCharacter& character, int respawnCode) {
    GAMEPROTO_SC_PLAYERRESPAWN notice{.m_nPlayer = character.tCharacterIndex,
                                      .m_nRespawnCode = static_cast<std::uint8_t>(respawnCode),
                                      .m_hPlayer = character.m_hObject,
                                      .m_nStock = character.m_nBaseLife + character.m_nSecondLife,
                                      .m_bRage = character.m_bRageState};
    if (const RespawnInfo* const info = GetRespawnRecordOfSlot(character.tCharacterIndex))
        notice.m_nTeamSlots = {info->m_nReviver, info->m_nRevived};
    SendToClient(Pack(MSG_SC_PLAYERRESPAWN, notice), {});
    if (g_pRoundMgr) g_pRoundMgr->RecordRespawnedUser(character.tCharacterIndex);
}

// A round match outside a counted round falls through to the second line, so a one-life mode that
// is neither of the two named there gets 3, then 1 once the round counts.
float GetProtectionTime() {
    if (IsRoundMatch() && IsInCountedRound()) return 1;
    return IsOneOf(GetGameType(), kGameTypeDeathMatch, kGameTypeWeaponMaster) ? 2 : 3;
}

}  // namespace

void StartLife(CCharacter& character) {
    // Has to be asked before m_bAlive is set, or a corpse would keep its smaller size.
    if (!character.m_bAlive) TakeStandingSize(character);
    character.m_bAlive = true;
    character.m_bJustSpawned = true;
    // Resets only the fields of this base class. Whatever must outlast the reset has to be set
    // after it or live outside that base.
    static_cast<CharacterLifeRecord&>(character) = {};
    character.m_fLifeStart = g_pServer->GameTime();
    g_pPhysics->SetMass(character.m_hObject, 1);
}

// Writes the place into the character's own fields and into the engine object, so that both agree.
// ResumedRespawn uses it too.
void PlaceAt(CCharacter& character, const LTVector& position, const LTRotation& rotation) {
    g_pPhysics->SetVelocity(character.m_hObject, {});
    character.m_vRespawnPos = character.m_vReportedPos = position;
    character.m_rRotation = rotation;
    character.m_GunDirection = QuaternionToEuler(rotation);
    g_pServer->SetPosition(character.m_hObject, position);
    g_pServer->SetRotation(character.m_hObject, rotation);
}

float CCharacter::GetLifeTime() const { return IsComputerPlayer() ? 0 : g_pServer->GameTime() - m_fLifeStart; }

void CCharacter::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    PrintLog(PrintLevel::Information, "-----------Respawn");
    RuleHook_OnRespawnLoadout(this);
    ForgetResumedMatch(*this);

    // Read before StartLife makes everybody alive; Arm needs to know who has survived.
    const bool wasAlive = m_bAlive;
    // With nStartMoney at 800 a survivor keeps his armour and gets no refill. With 0, or after a
    // death, the armour goes and the weapons are refilled.
    const bool keepsEquipment = wasAlive && GetRoomInfo()->nStartMoney != 0;
    // Set before RestoreHealth, which chooses between mutant and human health by it.
    m_bNano = nano;
    if (!nano) m_nNanoCharacterId = kNanoUsual;
    EndMatchItems();  // of who has survived the last round
    RestoreHealth(*this);
    StartLife(*this);
    EndExtraArmor();
    if (!keepsEquipment) TakeArmorOff();
    Place(*this, nano, option);

    Arm(*this, wasAlive);
    CountLife(*this);
    if (IsGhostGameType(GetGameType())) SendFuryGhostIndex(m_bFuryGhost, true);
    // If all slots are empty LoadWeapons takes nothing in hand, and the pointer stays null instead
    // of naming the weapon of the last life.
    m_pWeapon = nullptr;
    LoadWeapons(*this, !keepsEquipment);

    Announce(*this, respawnCode);
    ++m_nRespawnCount;
    // The steps above still run with the states of the former life, those below with fresh ones.
    static_cast<CharacterLifeStates&>(*this) = {};
    if (m_pCampingTracker) m_pCampingTracker->OnRespawn();
    StartSuperModeFor(GetProtectionTime());
    SendPlayerInfoToObservers();
    PrintLogMsg(kLogSuperModeStarts);
    if (GetGameType() == kGameTypeDeathMatch)
        ResetMatchRecordForLife();
    else
        ResetMatchRecord();
}
