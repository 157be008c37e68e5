// The classes that scripts know, under the names and with the members that they use.

#include "ai/scripted/server_object_ex.h"
#include "ai/scripted/weapon.h"
#include "character/damage.h"
#include "modes/defence/server_object.h"
#include "modes/tower_canyon/server_object.h"
#include "modes/tower_canyon/weapon.h"
#include "modes/wave/replication.h"
#include "script/ai_mode_records.h"
#include "script/binding.h"
#include "script/script_host.h"
#include "shell/math.h"

namespace {

LTVector Add(const LTVector& a, const LTVector& b) { return a + b; }
// Swapping the operands turns the sign. Where CrossProduct(a, b) gives (0, 0, 1), a script that
// calls cross on a with b gets (0, 0, -1).
LTVector Cross(const LTVector& a, const LTVector& b) { return CrossProduct(b, a); }  // scripts expect this order

// Lets a list be bound through a free function whose first parameter is the object, as Add does
// for vectors. The list needs a value_type and a push_back. The item comes by constant reference,
// so the script's own object isn't changed by the call.
template <class List>
void PushBack(List& list, const typename List::value_type& item) {
    list.push_back(item);
}

// Has no state. It only gives scripts an object through which they can load a further script by
// its path. The method returns nothing, so a script learns no result from the call.
struct ScriptLoader {
    void LoadScript(const std::string& path) { LoadScriptFile(path); }
};

// The quoted names here and in the functions below are the interface to the scripts. They must
// stay letter for letter, normaize and _add included, or scripts that use them no longer find the
// member. The C++ side can be renamed freely as long as the string stays.
void BindSharedClasses() {
    ScriptClass<LTVector>("LTVector")
        .Function<Add>("_add")
        .Function<Normalize>("normaize")
        .Function<DotProduct3>("dot")
        .Function<Cross>("cross")
        .Variable<&LTVector::x>("x")
        .Variable<&LTVector::y>("y")
        .Variable<&LTVector::z>("z");
    ScriptClass<PlayerReplicationInfo>("PlayerReplicationInfo")
        .Variable<&PlayerReplicationInfo::m_TeamIndex>("m_TeamIndex")
        .Variable<&PlayerReplicationInfo::m_Health>("m_Health")
        .Variable<&PlayerReplicationInfo::m_MaxHealth>("m_MaxHealth")
        .Variable<&PlayerReplicationInfo::m_DeathCount>("m_DeathCount")
        .Variable<&PlayerReplicationInfo::m_Level>("m_Level")
        .Variable<&PlayerReplicationInfo::m_Exp>("m_Exp")
        .Variable<&PlayerReplicationInfo::m_KillCount>("m_KillCount")
        .Variable<&PlayerReplicationInfo::m_TechCardType>("m_TechCardType");
    // The second template argument of m_tWeaponType sets the type in which scripts see the value.
    // As a signed 16-bit number, 65535 reads as -1, which is what a script compares with.
    ScriptClass<DamageStruct>("DamageStruct")
        .Variable<&DamageStruct::m_fDamageAmount>("m_fDamageAmount")
        .Variable<&DamageStruct::m_tWeaponType, std::int16_t>("m_tWeaponType")  // scripts know -1 for no weapon
        .Variable<&DamageStruct::m_eDamageType>("m_eDamageType")
        .Variable<&DamageStruct::m_bKnifeAttack>("m_bKnifeAttack");
    ScriptClass<ScriptLoader>("ScriptLoader").Function<&ScriptLoader::LoadScript>("LoadScript");
}

void BindMonsters() {
    // The numbers are written out and start at 1, so 0 has no name in scripts. They aren't taken
    // from a C++ enumeration, so a change to the numbers that the monsters work with has to be
    // repeated here.
    BindScriptEnumeration(
        "AgroType", {{"RANDOM", 1}, {"FAR", 2}, {"NEAR", 3}, {"MOST_DAMAGE", 4}, {"MOST_HP", 5}, {"LEAST_HP", 6}});
    // Many script names differ from the members behind them, which matters when you search for the
    // effect of a script value. NaviType sets m_nSearchFlag, CollisionRadius sets m_fBodyRadius,
    // and StoppingPenalty and LimitStoppingPenalty set m_fHitSlowScale and m_fHitSlowMin.
    ScriptClass<AIServerObjectEx>("AIServerObjectEx")
        .Variable<&AIServerObjectEx::m_fMoveSpeed>("Speed")
        .Variable<&AIServerObjectEx::m_fFirstSearchDelay>("FirstSearchDelay")
        .Variable<&AIServerObjectEx::m_bRandomSearchInterval>("RandomSerchInterval")
        .Variable<&AIServerObjectEx::m_fSearchInterval>("SearchInterval")
        .Variable<&AIServerObjectEx::m_fSearchRange>("SearchRange")
        .Variable<&AIServerObjectEx::m_fSearchRangeAngle>("SearchRangeAngle")
        .Variable<&AIServerObjectEx::m_fSearchRangeMin>("SearchRangeMin")
        .Variable<&AIServerObjectEx::m_nHP>("HP")
        .Variable<&AIServerObjectEx::m_nFuel>("Fuel")
        .Variable<&AIServerObjectEx::m_nCoreDamage>("CoreDamage")
        .Variable<&AIServerObjectEx::m_nSearchFlag>("NaviType")
        .Variable<&AIServerObjectEx::m_fBodyRadius>("CollisionRadius")
        .Variable<&AIServerObjectEx::m_nAttributeType>("AttributeType")
        .Variable<&AIServerObjectEx::m_fHitSlowScale>("StoppingPenalty")
        .Variable<&AIServerObjectEx::m_fHitSlowMin>("LimitStoppingPenalty")
        .Function<&AIServerObjectEx::AddWeapon>("AddWeapon")
        .Function<&AIServerObjectEx::InitSkill>("InitSkill")
        .Function<&AIServerObjectEx::InitPatternState>("InitPatternState")
        .Function<&AIServerObjectEx::SetAgroType>("SetAgroType");
    // The second template argument names the base class, which is bound just above. This class
    // adds no members of its own, so whatever a script uses on it must be bound for
    // AIServerObjectEx.
    ScriptClass<AI2ServerObject, AIServerObjectEx>("AI2Object");
    // Has one member beyond those of the base. A value that both kinds of monster need belongs in
    // the binding of AIServerObjectEx instead.
    ScriptClass<AI3ServerObject, AIServerObjectEx>("AI3ServerObject")
        .Variable<&AI3ServerObject::m_fStuckLifeTime>("StuckLifeTime");
}

void BindMonsterWeapons() {
    // Only setters are bound and no variables, so scripts can't read back through this binding
    // what they have set on a weapon.
    ScriptClass<AIWeaponEx>("AIWeaponEx")
        .Function<&AIWeaponEx::SetFireInterval>("SetFireInterval")
        .Function<&AIWeaponEx::SetFireType>("SetFireType")
        .Function<&AIWeaponEx::SetFireModeAnimName>("SetFireModeAnimName")
        .Function<&AIWeaponEx::SetFireAnimIndex>("SetFireAnimIndex")
        .Function<&AIWeaponEx::SetFireDamageAmount>("SetFireDamageAmount")
        .Function<&AIWeaponEx::SetFireDamageType>("SetFireDamageType")
        .Function<&AIWeaponEx::SetFireRange>("SetFireRange")
        .Function<&AIWeaponEx::SetDamageRange>("SetDamageRange")
        .Function<&AIWeaponEx::SetFireAttackDelay>("SetFireAttackDelay");
    // Counts from 0, unlike AgroType, which starts at 1.
    BindScriptEnumeration("WeaponType", {{"INSTANT_FIRE", 0}, {"PROJECTILE_FIRE", 1}, {"CUSTOM_FIRE", 2}});
    // Adds nothing to its base but the name under which scripts know it.
    ScriptClass<AI3Weapon, AIWeaponEx>("AI3Weapon");
}

void BindAI2Records() {
    // The script name has nothing in common with the C++ name, so search for WindArray in scripts
    // and for ScirptArray in the code.
    ScriptClass<ScirptArray>("WindArray").Function<PushBack<ScirptArray>>("push_back");
    ScriptClass<AI2RespawnData>("AI2RespawnData")
        .Variable<&AI2RespawnData::nRound>("nRound")
        .Variable<&AI2RespawnData::nType>("nType")
        .Variable<&AI2RespawnData::fValue0>("fValue0")
        .Variable<&AI2RespawnData::nControlNum>("nControlNum")
        .Variable<&AI2RespawnData::fTimeRespawnDelay>("fTimeRespawnDelay");
    // Here too the names differ: scripts say AI2ControlNameData for stNameData.
    ScriptClass<stNameData>("AI2ControlNameData")
        .Variable<&stNameData::strName>("strName")
        .Variable<&stNameData::nCount>("nCount");
    // A record with values of its own that also takes entries. It therefore binds its own
    // push_back, whereas the plain lists go through PushBack.
    ScriptClass<AI2ControlData>("AI2ControlData")
        .Variable<&AI2ControlData::nAIId>("nAIId")
        .Variable<&AI2ControlData::nTeamIndex>("nTeamIndex")
        .Variable<&AI2ControlData::nAiCount>("nAiCount")
        .Function<&AI2ControlData::push_back>("push_back");
    ScriptClass<AI2EventRespawnData>("AI2EventRespawnData")
        .Variable<&AI2EventRespawnData::nRound>("nRound")
        .Variable<&AI2EventRespawnData::nTeamIndex>("nTeamIndex")
        .Variable<&AI2EventRespawnData::nType>("nType")
        .Variable<&AI2EventRespawnData::nValue0>("nValue0")
        .Variable<&AI2EventRespawnData::strName>("strName")
        .Variable<&AI2EventRespawnData::nNum>("nNum")
        .Variable<&AI2EventRespawnData::bIsUse>("bIsUse");
    // Scripts call this AI2ControlDataArray, but what it accepts is decided by the value_type of
    // ControlNameDataScriptArray and not by the script name.
    ScriptClass<ControlNameDataScriptArray>("AI2ControlDataArray")
        .Function<PushBack<ControlNameDataScriptArray>>("push_back");

    using Bonus = AI2BonusStageSystem::AI2BonusRespawnData;
    // The type is nested in AI2BonusStageSystem; the alias only keeps the lines short, and scripts
    // see the plain name.
    ScriptClass<Bonus>("AI2BonusRespawnData")
        .Variable<&Bonus::fRoundPassedDelayTime>("fRoundPassedDelayTime")
        .Variable<&Bonus::fRespawnIntervalTime>("fRespawnIntervalTime")
        .Variable<&Bonus::strAIClassName>("strAIClassName")
        .Variable<&Bonus::nMaxCount>("nMaxCount")
        .Variable<&Bonus::nEjectIndex>("nEjectIndex")
        .Variable<&Bonus::nPassIndex>("nPassIndex")
        .Variable<&Bonus::nEjectCount>("nEjectCount")
        .Variable<&Bonus::fNextTime>("fNextTime");
    // A standard vector is bound directly, with push_back as its only member. Scripts can fill the
    // list but have no bound way to read or shorten it.
    ScriptClass<std::vector<Bonus>>("AI2BonusRespawnDataArray").Function<PushBack<std::vector<Bonus>>>("push_back");

    ScriptClass<RespawnAIData>("RespawnAIData")
        .Variable<&RespawnAIData::m_AIName>("m_AIName")
        .Variable<&RespawnAIData::m_AICount>("m_AICount");
    // The spelling m_RespawnPrioirty is the same in the member and in the string. If the member is
    // ever renamed, the string has to stay. AI3RespawnData below has the same name.
    ScriptClass<RespawnData>("RespawnData")
        .Variable<&RespawnData::m_Round>("m_Round")
        .Variable<&RespawnData::m_RespawnPrioirty>("m_RespawnPrioirty")
        .Variable<&RespawnData::m_fStartTime>("m_fStartTime")
        .Variable<&RespawnData::m_fRespawnTime>("m_fRespawnTime")
        .Variable<&RespawnData::m_RespawnMaxCount>("m_RespawnMaxCount")
        .Variable<&RespawnData::m_TotalAICount>("m_TotalAICount")
        .Function<&RespawnData::push_back>("push_back");
    ScriptClass<RespawnDataScriptArray>("RespawnDataArray").Function<PushBack<RespawnDataScriptArray>>("push_back");
    // Uses the push_back of the class itself, as the records do, and not the PushBack template.
    ScriptClass<RespawnTeamindexScriptArray>("TeamindexArray")
        .Function<&RespawnTeamindexScriptArray::push_back>("push_back");
}

// Binds the eight members that all three kinds of search light share, and returns the class so
// that the caller can chain what only its kind has. A type without one of these members doesn't
// compile. The word template is needed in the chain because the type of the object depends on
// Light.
template <class Light>
ScriptClass<Light> BindSearchLight(std::string_view name) {
    return ScriptClass<Light>(name)
        .template Variable<&Light::fElapsedTime>("fElapsedTime")
        .template Variable<&Light::fDulationTime>("fDulationTime")
        .template Variable<&Light::nLightNodeIndex>("nLightNodeIndex")
        .template Variable<&Light::fMinRadius>("fMinRadius")
        .template Variable<&Light::fMaxRadius>("fMaxRadius")
        .template Variable<&Light::nRed>("nRed")
        .template Variable<&Light::nGreen>("nGreen")
        .template Variable<&Light::nBlue>("nBlue");
}

// Binds the list for one kind of light. Each kind needs its own call and its own script name, as
// vectors of different records are unrelated types.
template <class Light>
void BindSearchLights(std::string_view name) {
    ScriptClass<std::vector<Light>>(name).template Function<PushBack<std::vector<Light>>>("push_back");
}

void BindSearchLightRecords() {
    BindSearchLight<SearchLightData>("AI2BattleShip_SearchLightData")
        .Variable<&SearchLightData::nRoundNum>("nRoundNum")
        .Function<&SearchLightData::push_back>("push_back");
    // The only one of the three lights without push_back, so scripts can't add entries to it. It
    // has an index into an AI table instead.
    BindSearchLight<SearchLightData_AI>("AI2BattleShip_SearchLightData_AI")
        .Variable<&SearchLightData_AI::nRoundNum>("nRoundNum")
        .Variable<&SearchLightData_AI::nAITableIndex>("nAITableIndex");
    BindSearchLight<SearchLightData_DefenceCore>("AI2BattleShip_SearchLightData_DefenceCore")
        .Variable<&SearchLightData_DefenceCore::fCoolTime>("fCoolTime")
        .Function<&SearchLightData_DefenceCore::push_back>("push_back");
    BindSearchLights<SearchLightData>("AI2BattleShip_SearchLightDataContainer");
    BindSearchLights<SearchLightData_AI>("AI2BattleShip_SearchLightDataContainer_AI");
    BindSearchLights<SearchLightData_DefenceCore>("AI2BattleShip_SearchLightDataContainer_DefenceCore");
}

void BindAI3Records() {
    // Takes m_AIName and m_AICount from RespawnAIData, which BindAI2Records has bound before. Only
    // the two additional members are listed here.
    ScriptClass<RespawnAIDataEx, RespawnAIData>("RespawnAIDataEx")
        .Variable<&RespawnAIDataEx::m_scriptName>("m_scriptName")
        .Variable<&RespawnAIDataEx::m_modelId>("m_modelId");
    ScriptClass<AI3RespawnData>("AI3RespawnData")
        .Variable<&AI3RespawnData::m_Round>("m_Round")
        .Variable<&AI3RespawnData::m_RespawnPrioirty>("m_RespawnPrioirty")
        .Variable<&AI3RespawnData::m_fStartTime>("m_fStartTime")
        .Variable<&AI3RespawnData::m_fRespawnTime>("m_fRespawnTime")
        .Variable<&AI3RespawnData::m_RespawnMaxCount>("m_RespawnMaxCount")
        .Variable<&AI3RespawnData::m_RespawnPointGroup>("m_RespawnPointGroup")
        .Function<&AI3RespawnData::push_back>("push_back");
    // The script names of the lists in this function mostly end in Arry, and AiMissionInfoArray is
    // the exception. Copy them exactly when you write a script.
    ScriptClass<AI3RespawnDataScriptArray>("AI3RespawnDataArry")
        .Function<PushBack<AI3RespawnDataScriptArray>>("push_back");
    ScriptClass<AI3RiveRarivDZData>("AI3RiveRarivDZData")
        .Variable<&AI3RiveRarivDZData::m_nRound>("m_nRound")
        .Variable<&AI3RiveRarivDZData::m_fFirstTime>("m_fFirstTime")
        .Variable<&AI3RiveRarivDZData::m_fSecondTime>("m_fSecondTime")
        .Variable<&AI3RiveRarivDZData::m_fStartCoolTime>("m_fStartCoolTime")
        .Variable<&AI3RiveRarivDZData::m_fLoopTime>("m_fLoopTime")
        .Function<&AI3RiveRarivDZData::push_back>("push_back");
    // Scripts know the list under a general name for damage zones, while its records keep the name
    // AI3RiveRarivDZData.
    ScriptClass<AI3RiveRarivDZDataScriptArray>("AI3DamageZoneDataArry")
        .Function<PushBack<AI3RiveRarivDZDataScriptArray>>("push_back");
    // This list knows only push, bound to its own method. The list of jump stands below takes both
    // push_back and push, and there both names lead to the same function.
    ScriptClass<AI3FatalCantonStartPointScriptArray>("AI3StartPointArry")
        .Function<&AI3FatalCantonStartPointScriptArray::push>("push");
    ScriptClass<AI3StartPointInfo>("AI3StartPointInfo")
        .Variable<&AI3StartPointInfo::m_nStandIndex>("m_nStandIndex")
        .Variable<&AI3StartPointInfo::m_fOpenTime>("m_fOpenTime");
    ScriptClass<AI3FatalCantonJumpStandScriptArray>("AI3JumpStandArry")
        .Function<PushBack<AI3FatalCantonJumpStandScriptArray>>("push_back")
        .Function<PushBack<AI3FatalCantonJumpStandScriptArray>>("push");  // some scripts call it so
    // The member m_nValumeIndex is bound under exactly this spelling, so scripts have to write it
    // the same way.
    ScriptClass<AI3JumpStandInfo>("AI3JumpStandInfo")
        .Variable<&AI3JumpStandInfo::m_nValumeIndex>("m_nValumeIndex")
        .Variable<&AI3JumpStandInfo::m_nStandIndex>("m_nStandIndex")
        .Variable<&AI3JumpStandInfo::m_fOpenTime>("m_fOpenTime")
        .Variable<&AI3JumpStandInfo::m_nEnable>("m_nEnable");
    ScriptClass<AiMissionInfo>("AiMissionInfo")
        .Variable<&AiMissionInfo::m_iTimeEndType>("m_iTimeEndType")
        .Variable<&AiMissionInfo::m_fMissionTime>("m_fMissionTime")
        .Variable<&AiMissionInfo::m_iType>("m_iType")
        .Variable<&AiMissionInfo::m_iStartIndex>("m_iStartIndex")
        .Variable<&AiMissionInfo::m_iEndIndex>("m_iEndIndex")
        .Variable<&AiMissionInfo::m_iSubType>("m_iSubType")
        .Variable<&AiMissionInfo::m_iRewardIndex>("m_iRewardIndex");
    ScriptClass<AiMissionInfoScriptArray>("AiMissionInfoArray")
        .Function<PushBack<AiMissionInfoScriptArray>>("push_back");
}

}  // namespace

// Adds every class and enumeration of the functions above to the scripts. BindAI2Records stands
// before BindAI3Records, so that RespawnAIData is bound before RespawnAIDataEx names it as its
// base. Keep a base ahead of its derived classes when you add a function here.
void RegisterScriptClasses() {
    BindSharedClasses();
    BindMonsters();
    BindMonsterWeapons();
    BindAI2Records();
    BindSearchLightRecords();
    BindAI3Records();
}
