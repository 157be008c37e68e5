// What the engine tells a character, how its model moves, and where it starts.

#include "ai/level/zones.h"
#include "ai/server_object.h"
#include "ai/skills/skill.h"
#include "character/achievements.h"
#include "character/character.h"
#include "character/damage_types.h"
#include "character/lookups.h"
#include "character/respawn_steps.h"
#include "data/host_tables.h"
#include "data/table_searches.h"
#include "data/text_values.h"
#include "data/tp_bute.h"
#include "data/weapon_bute.h"
#include "engine/host_table.h"
#include "equipment/weapon.h"
#include "modes/wave/recv_damage_queue.h"
#include "protocol/nano.h"
#include "protocol/player_motion.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/senders.h"
#include "world/camping_region.h"
#include "world/start_point.h"

#include <algorithm>

namespace {

constexpr std::uint32_t kCharacterFlag = 0x80000;
constexpr float kFirstUpdateDelay = 3;             // seconds
constexpr float kTallBodyHeight = 28;              // cm
constexpr std::uint32_t kUsualRegainDelay = 2000;  // ms

// ---- Start values

std::uint32_t GetNanoRegainDelay(int gameType) {
    // The Nano3 type takes seconds from the first row of its table: 1.5 becomes 1500 ms. If the
    // table or the row is missing, it falls back on 2000. Types that aren't named here get 0.
    if (IsZeda4GameType(gameType) || IsOneOf(gameType, kGameTypeNano, kGameTypeNanoSpecial)) return kUsualRegainDelay;
    if (gameType != kGameTypeNano3) return 0;
    const HostTable* const table = g_pServer->GetHostTable(kNano3SettingsTable);
    const HostRow row = table ? table->GetRowAt(0) : HostRow{};
    return row ? static_cast<std::uint32_t>(TruncateToInt32(row.Real("regain_delay") * 1000.0)) : kUsualRegainDelay;
}

/// The table's, unless the room has its own.
std::uint16_t GetStartMoney() {
    const TPBute* const prices = GetTPBute();
    const std::uint16_t ofRoom = GetRoomInfo()->nStartMoney;
    // The clamp comes before the cast to 16 bits: a table value of 70000 gives 65535, where the
    // bare cast would give 4464, and a negative one gives 0. A room value of 0 means none of its
    // own; without the table it stays 0.
    return ofRoom == 0 && prices ? static_cast<std::uint16_t>(std::clamp(prices->GameStartTP, 0, 0xFFFF)) : ofRoom;
}

void ClearNanoState(CCharacter& character) {
    character.m_bNano = false;
    character.m_bNanoHealthSet = false;
    character.m_bEveOfDeath = false;
    character.m_bAbsorbedDeadNano = false;
    character.m_nNanoDamageAccum = 0;
    character.m_fDamageStepAccum = 0;
    character.m_nNanoCharacterId = kNanoUsual;
    character.m_nAntiNanoShield = 0;
    character.m_nHealthCeiling = 0;
    character.m_nReentryHealth = 0;
    character.m_nSpecialWeaponLevel = 0;
    character.m_tNanoTimer = {};
    character.m_nRegainDelayMs = GetNanoRegainDelay(GetGameType());
}

void ClearWeaponState(CCharacter& character) {
    character.m_anSpareWeapon = {};
    character.m_nBossSkillWeapon = kNoWeapon;
    character.m_bBossSkillWeapon = false;
    character.m_pAltWeapon = nullptr;
    character.m_nMarkByte = 255;
    character.m_bFirstSlotHeld = false;
}

void ClearModeStates(CCharacter& character) {
    character.m_bRageState = false;
    character.m_fRageStateMoveSpeedRate = 1;
    character.m_fRageStateAttackSpeedRate = 1;
    character.m_fRageStateDecreaseDamageRate = 1;
    character.m_nRageUses = 0;
    character.m_bFuryGhost = false;
    character.m_bHoldsSoccerBall = false;
    character.m_nAIStageCount = 0;
    character.m_nActionStart = character.m_nActionTime = 0;
    character.m_nAction2Start = character.m_nAction2Time = 0;
}

void ClearBooks(CCharacter& character) {
    character.m_tScore.fill(0);
    for (const int bag : {0, 1})
        for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary, kTargetSlotMelee})
            character.SetWeaponUse(bag, slot, {});
    character.m_tMissionProgress.m_pOwner = &character;
    character.m_pAchieve->Clear();
    // What follows is for characters in AI matches that aren't AI objects: their start round is
    // booked as the room's AI level instead of 0.
    if (!IsAIGameType(GetGameType()) || character.m_bAIObject) return;
    character.m_tScore[kScoreAIStartRound] = GetRoomInfo()->nAILevel;
    PrintLogMsg(kLogAIStartLevel, character.m_szName, GetRoomInfo()->nAILevel);
}

// ---- Keys of an animation that plays

/// The moments at which a player's animation throws or plants what he holds.
void UseWeapon(CCharacter& character, const std::string& key) {
    // In the Nano3 type a character that holds the second part fires with it. If that pointer is
    // null, the key is ignored, without falling back on m_pWeapon.
    const bool usesSecondPart = GetGameType() == kGameTypeNano3 && character.m_bAltWeapon;
    const CWeapon* const weapon = usesSecondPart ? character.m_pAltWeapon : character.m_pWeapon;
    if (!weapon || !weapon->m_pRecord) return;
    // Shoot is refused for an AI object, whose blow is struck in Strike, and for throwable
    // weapons. Plant works only with a weapon of the bomb's slot; other keys fire nothing.
    const bool fires = key == "Shoot" ? !character.m_bAIObject && !IsThrowableSlot(*weapon->m_pRecord)
                                      : key == "Plant" && weapon->m_pRecord->TargetSlot == kTargetSlotBomb;
    if (fires) character.OnMsgFire(key);
}

/// The moments of a monster's blows.
void Strike(AIServerObject& monster, const std::string& key) {
    // The target is cleared after the blow, so a further key doesn't strike it again until it is
    // set anew.
    if ((key == "KnifeAttack" || key == "Shoot") && monster.IsAlive()) {
        monster.AttackHitTest(monster.m_ThirdTarget, 0, 0, 0, kDamageMelee);
        monster.m_ThirdTarget.Clear();
    }
    // This key is matched in upper or lower case, unlike the ones above, and it doesn't ask
    // whether the monster lives.
    if (monster.m_pCurrentSkill && ToLowerCopy(key) == "skill") monster.m_pCurrentSkill->OnSkillKey();
}

void OnModelKey(CCharacter& character, const std::string& key) {
    UseWeapon(character, key);
    if (key == "ReloadEnd") PrintLogMsg(kLogReloadEnds);
    if (!character.m_bAIObject) return;
    if (auto* const monster = dynamic_cast<AIServerObject*>(&character)) Strike(*monster, key);
}

}  // namespace

// The message decides what data points to, so each case casts it differently. Creation, initial
// update and model keys end here with 1, though OnPreCreate calls the base class itself; Update
// and unhandled messages go on to it.
std::uint32_t CCharacter::EngineMessageFn(EngineMessage message, void* data, float value) {
    switch (message) {
        case EngineMessage::PreCreate: OnPreCreate(*static_cast<ObjectCreateInfo*>(data), value); return 1;
        case EngineMessage::InitialUpdate: InitialUpdate(data, value, false); return 1;
        case EngineMessage::ModelKeys:
            for (const std::string& key : *static_cast<const std::vector<std::string>*>(data)) OnModelKey(*this, key);
            return 1;
        case EngineMessage::Update: Update(); break;
        default: break;
    }
    return BaseClass::EngineMessageFn(message, data, value);
}

void CCharacter::OnPreCreate(ObjectCreateInfo& info, float creationKind) {
    // The base class goes first, so that it can't overwrite the type and the flag set below.
    BaseClass::EngineMessageFn(EngineMessage::PreCreate, &info, creationKind);
    info.objectType = ObjectType::Model;
    info.flags |= kCharacterFlag;
    if (creationKind == kCreatedFromLevel) info.Read("Name", info.name);
    m_nDropTotal = 0;
}

void CCharacter::InitialUpdate(void* /*data*/, float /*value*/, bool aiObject) {
    // ClearBooks reads this flag, so it has to be set before that call; otherwise a monster could
    // be booked with a start level.
    m_bAIObject = aiObject;
    m_nRespawnCount = 0;
    m_vRespawnPos = {};
    g_pModel->AddTracker(m_hObject, m_nUpperTracker, "Upper");
    g_pModel->AddTracker(m_hObject, m_nLowerTracker, "Lower");

    // A first update that was asked for before this point is made up for here, unless it is
    // already done. The Clear functions run after it and have the last word on the fields they
    // reset.
    if (m_bFirstUpdateRequested && !m_bFirstUpdateDone) {
        PrintLogMsg(kLogFirstUpdateOnCreation);
        OnMsgFirstUpdate();
    }
    g_pServer->SetNextUpdate(m_hObject, kFirstUpdateDelay);

    if (GetGameType() == kGameTypeMoneyMatch) m_nGameMoney = GetStartMoney();
    ClearBooks(*this);
    ClearNanoState(*this);
    ClearWeaponState(*this);
    ClearModeStates(*this);
    m_RecvDamageQueue->SetOwner(m_hObject);
    // The record is made only if the regions are active at this moment, so code that uses
    // m_pCampingTracker has to reckon with null.
    if (Damage_CampingRegionManager::GetInstance().IsActive()) {
        m_pCampingTracker = std::make_unique<Damage_CampingRecord>();
        m_pCampingTracker->Init(m_hObject);
    }
}

void TakeStandingSize(CCharacter& character) {
    constexpr int kStanding = 0;  // the first one of each model
    LTVector dims;
    // Without the animation the body keeps the size it had. A tall body adds to the height alone:
    // 60 becomes 88.
    if (!g_pModel->GetAnimationDims(character.m_hObject, kStanding, dims)) return;
    if (character.m_bTallBody) dims.y += kTallBodyHeight;
    g_pPhysics->SetDims(character.m_hObject, dims);
}

// Here -1 stands for no animation and counts as success with nothing played. The size is asked for
// first, since it also shows whether the model has the animation; so on false nothing has been
// played or resized.
bool CCharacter::PlayAnimation(int animation, std::uint8_t tracker, bool looping, float rate) {
    if (animation == -1) return true;
    LTVector dims;
    if (!g_pModel->GetAnimationDims(m_hObject, animation, dims)) return false;  // its model has none of that number
    g_pModel->Play(m_hObject, tracker, animation, looping, std::max(rate, 0.0f));
    if (m_bTallBody) dims.y += kTallBodyHeight;
    g_pPhysics->SetDims(m_hObject, dims);
    return true;
}

void CCharacter::OnAnimRate(std::uint8_t tracker, float rate) {
    SendToClient(
        Pack(MSG_SC_ANIM_RATE, GAMEPROTO_SC_ANIM_RATE{.m_nTracker = tracker, .m_fRate = rate, .m_hPlayer = m_hObject}),
        {});
}

void CCharacter::OnSniperZoomIn(std::uint16_t zoom) {
    SendToClient(
        Pack(MSG_SC_SNIPER_ZOOMIN,
             GAMEPROTO_SC_SNIPER_ZOOMIN{.m_nPlayer = tCharacterIndex, .m_nZoom = zoom, .m_hPlayer = m_hObject}),
        {});
    m_nSniperZoom = static_cast<std::uint8_t>(zoom);
}

// The answer comes through position and rotation; the returned handle is empty on each path. If
// neither search finds a place, both keep what the caller put in, so they need a usable value
// beforehand.
HOBJECT CCharacter::SelectRespawnPoint(LTVector& position, LTRotation& rotation, bool nano, std::uint32_t option) {
    const bool isTestRoom = GetRoomInfo()->bStartWithAnyPlayer;
    const bool hasSpawned = m_vRespawnPos != LTVector{};
    // A computer character of an AI match in a test room goes back to m_vRespawnPos without a
    // search, and its rotation isn't set. The zero vector means that no position is stored yet, so
    // such a spawn takes the usual way below.
    if (isTestRoom && hasSpawned && IsAIGameType(GetGameType()) && m_nCharacterKind == kCharacterComputer) {
        position = m_vRespawnPos;
        g_pServer->SetPosition(m_hObject, position);
        SendVelocity(position, {}, true, false, true);
        return {};
    }

    StartPointQuery query{.m_nTeam = GetTeamOfSlotIndex(tCharacterIndex),
                          .m_bEscape = option != 0,
                          .m_bSidesChanged = g_pRoundMgr && g_pRoundMgr->m_bTeamChangeRoundStarted,
                          .m_bNano = nano};
    if (m_bKeepPositionOnRespawn && !isTestRoom) query.m_vNear = GetPosition();
    GameStartPoint& starts = *GetGameStartPoint();
    auto place = starts.GetStartPoint(tCharacterIndex, query);
    // The second search is given only the slot, not the team, the sides or the nano state, so it
    // is left for when the exact query finds nothing.
    if (!place) place = starts.GetAnyStart(tCharacterIndex);
    if (place) {
        position = place->m_vPosition;
        rotation = place->m_rRotation;
    }
    return {};
}

// Gives -1 for the dead as well as for a level without zones. For the living, the engine's list of
// containers around the object decides.
int CCharacter::GetActiveRespawnZone() {
    const CActiveRespawnZoneMgr& zones = CActiveRespawnZoneMgr::GetInstance();
    if (!m_bAlive || zones.GetZoneCount() == 0) return -1;
    return zones.FindZoneIndex(g_pServer->ContainersOf(m_hObject));
}

bool CCharacter::GetMapHostFlag1028() { return GetCurrentMapRow().Bool("host_flag_3"); }
