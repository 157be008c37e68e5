/*
 * Defines what tower and canyon share: ranks, boxes, the damage chart, the base player and the
 * base rule. The overrides of player and rule pass their arguments unchanged to the Ex classes of
 * the AI mode and give back their answer, so the behaviour is that of those bases. The remaining
 * calls keep no state and send nothing; where they have a result, it is fixed: false, 0, null or
 * rank B. GetAI3Rule is how other code gets from the current game rule to this one.
 */
#include "ai/object_manager_ex.h"
#include "data/item_bute.h"
#include "modes/ai3/player.h"
#include "modes/ai3/rule.h"
#include "rules/rule_selector.h"
#include "shell/class_registration.h"

REGISTER_CLASS(CAI3Base_PlayerController);

void AI3RankPoints::Read(const std::string& map) {}
// The grade is rank B for every input; difficulty, damage, place and the two flags have no
// influence.
int AI3RankPoints::ComputeGrade(int difficulty, int damage, int place, bool isAlive, bool isHighLevel) const {
    return kRankB;
}
// Gives null for each record, so a caller has to check before using the player.
CAI3Base_PlayerController* AI3RankRecord::FindPlayer() const { return nullptr; }
// The records come in by a changeable reference but keep their order and contents, and the result
// is false.
bool RankPlayers(std::vector<AI3RankRecord>& records, const AI3RankPoints& points) { return false; }
void SendRanks(MessageNumber message, int number, const std::vector<AI3RankRecord>& records) {}

void CAI3BossClearRankSystem::Reset() {}
void CAI3BossClearRankSystem::ComputeRanks(const AI3ServerObject& boss) {}
void CAI3BossClearRankSystem::CollectBoxResults() {}
void CAI3BossClearRankSystem::SendRankData() const {}
void CAI3BossClearBoxSystem::Reset() {}
void CAI3BossClearBoxSystem::DrawBoxes(int boss) {}
void CAI3LowLevelPartySystem::Evaluate(int leaver) {}

void CAI3DamageChartSystem::Reset() {}
void CAI3DamageChartSystem::Start(int slot) {}
void CAI3DamageChartSystem::Update() {}
void CAI3DamageChartSystem::AddDamage(int amount) {}
void CAI3DamageChartSystem::AddBonusDamage(int amount, int attribute) {}
void CAI3DamageChartSystem::Send(HCLIENT client) const {}

// The tower's player keeps this 3; the canyon's sets 4 in his own constructor, which runs after
// this one.
CAI3Base_PlayerController::CAI3Base_PlayerController() { m_DefenceSystem.m_nMode = 3; }
void CAI3Base_PlayerController::OnDamageDealt(const DamageStruct& hit) {}
void CAI3Base_PlayerController::OnBonusDamage(int amount, int attribute) {}
void CAI3Base_PlayerController::OnKill(std::uint16_t weaponId) {}
void CAI3Base_PlayerController::SendDamageChart() {}
void CAI3Base_PlayerController::SendDamageSiteEffect(int effect, int value) {}
void CAI3Base_PlayerController::ResetDefenceWeapons() {}

std::uint32_t CAI3Base_GameRule::GetStateDuration() const { return 0; }
void CAI3Base_GameRule::Decide(AI3Outcome outcome) {}
void CAI3Base_GameRule::EndGame() {}
void CAI3Base_GameRule::FillAI3GameEndRecord(GAMEPROTO_SS_GAMEEND& report) {}
void CAI3Base_GameRule::SetNextLevel() {}
void CAI3Base_GameRule::SendLevelEnd(int monsters, int kind) {}
void CAI3Base_GameRule::TellServerAppLevel() {}
void CAI3Base_GameRule::ApplyAutoBalance() {}
void CAI3Base_GameRule::StartTimeLapse() {}
void CAI3Base_GameRule::StopTimeLapse() {}
bool CAI3Base_GameRule::IsSpawnFinished() { return false; }
// The tower's override calls this before it reads its own rows and points, so work added here is
// done ahead of them.
void CAI3Base_GameRule::LoadRespawnData() {}
int CAI3Base_GameRule::PrepareLevelRespawnGroups(int level, std::uint32_t wait) { return 0; }
void CAI3Base_GameRule::UpdateRespawnGroups(float seconds) {}
void CAI3Base_GameRule::ClearRespawnGroups() {}
void CAI3Base_GameRule::SpawnAtPosition(AI3ServerObject& monster, const LTVector& position,
                                        const LTRotation& rotation) {}
void CAI3Base_GameRule::SpawnAtGroupPoint(AI3ServerObject& monster, int group) {}
int CAI3Base_GameRule::CountMonsters() const { return 0; }
void CAI3Base_GameRule::SendLoginInfo(HCLIENT client) {}
void CAI3Base_GameRule::RefreshWeaponsInHand() {}
void CAI3Base_GameRule::PayRoundClearPoints() {}
void CAI3Base_GameRule::CountBossKill() {}
// The tower passes the script name of a count and the prefix of its points' names.
void CAI3Base_GameRule::ReadPointGroups(const std::string& countName, const std::string& prefix) {}

// Null without a game rule or under one of another mode, since the cast fails then.
// FillAI3LeaveReport relies on this to leave its report alone.
CAI3Base_GameRule* GetAI3Rule() { return dynamic_cast<CAI3Base_GameRule*>(GetGameRule()); }

// The qualified name matters in this and the following overrides: a plain call would be virtual,
// land here again and never end. The reader goes on before anything is read from it, so the base
// starts where the caller left it.
std::uint32_t CAI3Base_PlayerController::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    return CAIModePlayerControllerEx::ObjectMessageFn(sender, message);
}
void CAI3Base_PlayerController::OnMessage(HOBJECT player, MessageReader message) {
    // Returning a call without a result is valid C++ in a void function, and the overrides below
    // do the same.
    return CAIModePlayerControllerEx::OnMessage(player, message);
}
void CAI3Base_PlayerController::OnUpdated() { return CAIModePlayerControllerEx::OnUpdated(); }
void CAI3Base_PlayerController::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // The killer is passed on without a check, so a null one reaches the base as null.
    return CAIModePlayerControllerEx::OnDeath(killer, blow);
}
void CAI3Base_PlayerController::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    return CAIModePlayerControllerEx::Respawn(nano, option, respawnCode);
}
void CAI3Base_PlayerController::QuickRespawn() { return CAIModePlayerControllerEx::QuickRespawn(); }
void CAI3Base_PlayerController::ResetAIMode() { return CAIModePlayerControllerEx::ResetAIMode(); }
void CAI3Base_PlayerController::OnMatchStart() { return CAIModePlayerControllerEx::OnMatchStart(); }
void CAI3Base_PlayerController::CreateSystems() { return CAIModePlayerControllerEx::CreateSystems(); }
void CAI3Base_PlayerController::SetupDefenceWeapon() { return CAIModePlayerControllerEx::SetupDefenceWeapon(); }
void CAI3Base_PlayerController::OnEnterAIMode() { return CAIModePlayerControllerEx::OnEnterAIMode(); }
// The damage is a reference, so whatever the base takes off is missing from the caller's own
// number afterwards.
void CAI3Base_PlayerController::AbsorbByShield(int damageType, int& damage) {
    return CAIModePlayerControllerEx::AbsorbByShield(damageType, damage);
}
// Here too the base works on the caller's variable: a changed time reaches the caller without a
// return value.
void CAI3Base_PlayerController::AdjustRespawnTime(float& seconds) {
    return CAIModePlayerControllerEx::AdjustRespawnTime(seconds);
}
void CAI3Base_PlayerController::SendReviveCountdown(int seconds, HCLIENT client) {
    return CAIModePlayerControllerEx::SendReviveCountdown(seconds, client);
}
bool CAI3Base_PlayerController::IsAboveRoomLimit(int entry) const {
    return CAIModePlayerControllerEx::IsAboveRoomLimit(entry);
}
void CAI3Base_PlayerController::OnHealGiven(int health) { return CAIModePlayerControllerEx::OnHealGiven(health); }
// The result is the base's, not a sign that the whole amount was added.
bool CAI3Base_PlayerController::AddHealthCapped(int amount) {
    return CAIModePlayerControllerEx::AddHealthCapped(amount);
}
bool CAI3Base_PlayerController::ShareSpecialItemScore(std::uint16_t weaponId, int damage, bool score) {
    return CAIModePlayerControllerEx::ShareSpecialItemScore(weaponId, damage, score);
}
bool CAI3Base_PlayerController::OnUseFuncItem(const ItemBute& item) {
    return CAIModePlayerControllerEx::OnUseFuncItem(item);
}
void CAI3Base_PlayerController::OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    return CAIModePlayerControllerEx::OnMsgWearSackReq(request);
}
// The manager's ownership passes through: the base's unique_ptr goes straight to the caller, and
// the rule keeps no pointer here.
std::unique_ptr<AIServerObjectManager> CAI3Base_GameRule::CreateAIServerObjectManager() {
    return CGameRule_AIModeEx::CreateAIServerObjectManager();
}
void CAI3Base_GameRule::OnWorldStarting() { return CGameRule_AIModeEx::OnWorldStarting(); }
void CAI3Base_GameRule::OnPostStartWorld() { return CGameRule_AIModeEx::OnPostStartWorld(); }
// The span is a view of the caller's array, so changes that the base makes to a user show up
// there.
void CAI3Base_GameRule::OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) {
    return CGameRule_AIModeEx::OnRoomInfoSet(roundMgr, users);
}
void CAI3Base_GameRule::ReleaseMatchObjects() { return CGameRule_AIModeEx::ReleaseMatchObjects(); }
void CAI3Base_GameRule::StartMatch() { return CGameRule_AIModeEx::StartMatch(); }
void CAI3Base_GameRule::Update(float seconds) { return CGameRule_AIModeEx::Update(seconds); }
// State numbers go on unfiltered, here and in OnGameStateEnd. The tower's own states, 7 to 11,
// therefore reach the base as well, and code for them has to go into an override.
void CAI3Base_GameRule::OnGameStateBegin(int state) { return CGameRule_AIModeEx::OnGameStateBegin(state); }
void CAI3Base_GameRule::OnGameStateEnd(int state) { return CGameRule_AIModeEx::OnGameStateEnd(state); }
void CAI3Base_GameRule::LogInClient(HCLIENT client, std::uint8_t player) {
    return CGameRule_AIModeEx::LogInClient(client, player);
}
void CAI3Base_GameRule::LogOutClient(HCLIENT client, std::uint8_t player) {
    return CGameRule_AIModeEx::LogOutClient(client, player);
}
// The slots of victim and killer go on unchecked, and the records are a view of the caller's
// array, not a copy.
void CAI3Base_GameRule::OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t killer,
                                    int damageType) {
    return CGameRule_AIModeEx::OnPlayerDie(victim, records, killer, damageType);
}
void CAI3Base_GameRule::OnRespawned(CCharacter* character) { return CGameRule_AIModeEx::OnRespawned(character); }
void CAI3Base_GameRule::OnAI3Respawn(CCharacter* character) { return CGameRule_AIModeEx::OnAI3Respawn(character); }
// Both the records and the round manager are the caller's own objects, so the base's changes to
// them last beyond this call.
void CAI3Base_GameRule::UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    return CGameRule_AIModeEx::UpdateRespawn(records, roundMgr, seconds);
}
void CAI3Base_GameRule::OnSecondCountdown(std::span<RespawnInfo> records, CRoundMgr& roundMgr, std::uint8_t player) {
    return CGameRule_AIModeEx::OnSecondCountdown(records, roundMgr, player);
}
void CAI3Base_GameRule::OnAIModePlayerInit(int kind) { return CGameRule_AIModeEx::OnAIModePlayerInit(kind); }
// Nothing is read from the message here; a read added before this call could move the base's
// starting point.
void CAI3Base_GameRule::OnDefenceWeaponChoice(HCLIENT client, MessageReader message) {
    return CGameRule_AIModeEx::OnDefenceWeaponChoice(client, message);
}
void CAI3Base_GameRule::ResetPlayerDefenceWeapons(HCLIENT client) {
    return CGameRule_AIModeEx::ResetPlayerDefenceWeapons(client);
}
