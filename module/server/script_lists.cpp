// The scripts that are loaded at the start of a server, in this order: later ones use and replace what earlier ones
// say.

#include "script/script_host.h"
#include "server/server_shell.h"

#include <initializer_list>
#include <string>
#include <string_view>

namespace {

/// One that is missing is left out, one that is wrong reported, and the others are loaded all the same.
void LoadScripts(std::string_view folder, std::initializer_list<std::string_view> files) {
    // The folder and the file name are simply joined, so a folder must end with its own slash:
    // "Script/" and "Exp.nut" give "Script/Exp.nut". The list is walked from left to right, which
    // makes the order inside the braces the order of loading.
    for (const std::string_view file : files) LoadScriptFile(std::string(folder).append(file));
}

/// Loads the files that a script names one by one: `function` puts the name of a number into `name`.
template <class Load>
void LoadNamedScripts(std::string_view count, std::string_view function, std::string_view name, Load load) {
    // Starts at 0, so if GetScriptInt writes nothing here, the loop below has no rounds and no
    // file is asked for.
    int files = 0;
    GetScriptInt(count, files);
    // The script hands over one name per call: `function` gets the index, leaves its answer in the
    // script variable `name`, and that is read back at once, before the next call replaces it. A
    // count of 3 makes calls with 0, 1 and 2. The count was read beforehand, so a file loaded on
    // the way that changes it doesn't change the number of rounds.
    for (int i = 0; i < files; ++i) {
        CallScriptFunction(function, i);
        // Declared inside the loop so that each round begins with an empty string; a name from the
        // round before can't be loaded a second time.
        std::string file;
        GetScriptString(name, file);
        // An index without a name is passed over, and the following ones are still asked for. The
        // name goes to `load` as the script gave it, with no folder put before it as LoadScripts
        // does.
        if (!file.empty()) load(file);
    }
}

// A new call begins wherever the folder changes. Joining the calls of one folder would move files
// past those of other folders, and so change which definition comes last and wins.
void LoadCommonScripts() {
    LoadScripts("Script/", {"MapObjectSetting.nut", "Exp.nut", "Leveling.nut"});
    LoadScripts("script/", {"AI.nut"});
    LoadScripts("Script/TechCardData/", {"TechCard.nut"});
    LoadScripts("Script/", {"TechCardBlaster.nut", "TechCardDemolition.nut", "TechCardJuggernaut.nut",
                            "TechCardMarksman.nut", "TechCardMedic.nut", "TechCardPanther.nut", "TechCardHunter.nut",
                            "TechCardShock.nut", "TechCardShield.nut", "TechCardGoldBlaster.nut", "TechCardFuzzy.nut",
                            "TechCardCommander.nut", "TechCardJoker.nut"});
    // These come after the plain lists: Leveling.nut and TechCardMedic.nut, for instance, have run
    // before Leveling_TM.nut and TechCardMedic_TM.nut, which can therefore use or replace what
    // those define.
    LoadScripts("Script/SuperSoldierTM/",
                {"Leveling_TM.nut", "TechCardHunter_TM.nut", "TechCardMedic_TM.nut", "TechCardBlaster_TM.nut",
                 "TechCardCommander_TM.nut", "TechCardDemolition_TM.nut", "TechCardFuzzy_TM.nut",
                 "TechCardJoker_TM.nut", "TechCardJuggernaut_TM.nut", "TechCardMarksman_TM.nut",
                 "TechCardPanther_TM.nut", "TechCardShield_TM.nut", "TechCardShock_TM.nut"});
    LoadScripts("Script/", {"Gems.nut"});
    LoadScripts("script/", {"Environment.nut"});
    LoadScripts("Script/", {"NJWeapon.nut", "SpecialRpgKnife.nut", "WarheadInfo.nut", "OriginalAI.nut"});
    LoadScripts("script/", {"nanovsghost.nut"});
    LoadScripts("Script/", {"AIBossArena.nut", "AIBossArena_scorpion.nut", "AIBossArena_BigBear.nut"});
    LoadScripts("script/mode/spy/", {"spyrule.nut", "spydoubtgauge.nut"});
    LoadScripts("script/", {"ThrowAxeMode.nut"});
    LoadScripts("Script/", {"AISpecialRpgKnife.nut"});
}

void LoadBotPathScripts() {
    LoadScripts("Script/AIBot/",
                {"BotStateControll.nut", "BotRotationCtrlr.nut", "ScriptPreFix.nut", "PathPointsFiles.nut"});
    // The names are asked for only after the four files above have run, so whatever they define is
    // there for the count and the function. These names go through LoadScriptFileLowercase, unlike
    // those of the point scripts below, which go through LoadScriptFile.
    LoadNamedScripts("AIBOT_PATHPOINTS_SCRIPTS_COUNT", "SetAIBot_PathPoints_ScriptFileName",
                     "AIBOT_PATHPOINTS_SCRIPTS_FILENAME", LoadScriptFileLowercase);
}

void LoadBotPointScripts() {
    LoadScripts("Script/AIBot/PointEx/", {"PointExFiles.nut"});
    // The same exchange as for the path points, with variables and a function of its own, so the
    // two lists can't disturb each other's count or name. PointExFiles.nut has to run first for
    // the same reason as above.
    LoadNamedScripts("AIBOT_POINTEX_SCRIPTS_COUNT", "SetAIBot_PointEx_ScriptFileName", "AIBOT_POINTEX_SCRIPTS_FILENAME",
                     LoadScriptFile);
}

void LoadAI2DefenceScripts() {
    // The first of the AI2 lists. Those for the shipyard, the hard broken station and the battle
    // ship run later, so where two of them define the same name, the later list prevails over this
    // one.
    LoadScripts("Script_Host/AI2_Defence/", {"AI2_EnergySpeater.nut",
                                             "AI2BaseData.nut",
                                             "AI2RespawnInfo.nut",
                                             "AI2_Sprinter.nut",
                                             "AI2_SparkMole.nut",
                                             "AI2_KaboomPot.nut",
                                             "AI2_AcidPot.nut",
                                             "AI2_Stagger.nut",
                                             "AI2_StoneLouser.nut",
                                             "AI2_disaster.nut",
                                             "AI2_demolisher.nut",
                                             "AI2_ghostrunner.nut",
                                             "AI2_BigCrawler.nut",
                                             "AI2_Crawler.nut",
                                             "DefenceWeapon_AirStrike.nut",
                                             "DefenceWeapon_PlasmaShocker.nut",
                                             "AI2FarmingSystem.nut",
                                             "AI2_DefenceWeapon_SentryGun.nut",
                                             "AI2_DefenceWeapon_Claymore.nut",
                                             "AI2_DefenceWeapon_AutoClaymore.nut",
                                             "AI2_DefenceFence.nut",
                                             "AI2_FuelChargeSystem.nut",
                                             "AI2_FuelShop.nut",
                                             "AI2_ComboSystem.nut",
                                             "AI2_RoundEvent.nut",
                                             "AI2GradeSystem.nut"});
    // Another folder, hence a call of its own; it runs when the whole defence list is through.
    LoadScripts("Script_Host/AI2SpecialWeapon/", {"AI2SpecialWeapon_ElectricClaw.nut"});
}

void LoadAI2ShipyardScripts() {
    LoadScripts(
        "Script_Host/AI2_Shipyard/",
        {"AI2_WaterSpeedilo.nut", "AI2_SiceCrab.nut", "AI2_HarpoonDrone.nut", "AI2_TriPod.nut",
         "AI2_MachingunDrone.nut", "AI2_SharkMerMan.nut", "AI2_DefenceTower.nut", "AI2_ShipYard_RespawnData.nut",
         "AI2Shipyard_BaseData.nut", "AI2Shipyard_RespawnInfo.nut", "AI2_DropBox.nut", "DefenceWeapon_CrossBow.nut",
         "DefenceWeapon_MultipleAirStrike.nut", "AI2_BonusStageSystem.nut", "AI2_DefenceWeapon_RecoveryHPBase.nut",
         "AI2Shipyard_GradeSystem.nut", "AI2_AirBomberEvent.nut"});
}

void LoadAI2BrokenStationHardScripts() {
    LoadScripts("Script_Host/AI2_BrokenstationHard/",
                {"AI2BrokenStationHard_BaseData.nut", "AI2BrokenStationHard_RespawnInfo.nut"});
    // The folder is written with a capital S here and a small one above. LoadScripts passes both
    // on letter for letter, and the two data files above run before the rest.
    LoadScripts("Script_Host/AI2_BrokenStationHard/",
                {"EliteAIKilled_RandomBuff.nut", "AI2_EliteEnergySpeater.nut", "AI2_EliteSparkMole.nut",
                 "AI2_EliteStagger.nut", "AI2_EliteDisaster.nut", "AI2_EliteDemolisher.nut", "AI2_EliteBigCrawler.nut",
                 "AI2_EliteCrawler.nut", "AI2BrokenStationHard_FarmingSystem.nut", "AI2_BrokenStationHardDropBox.nut"});
}

void LoadAI2BattleShipScripts() {
    LoadScripts("Script_Host/AI2_BattleShip/",
                {"AI2BattleShip_BaseData.nut", "AI2BattleShip_RespawnInfo.nut", "AI2_BattleShipBonusSystem.nut",
                 "AI2_BattleShipSearchLightSystem.nut", "AI2_SuicideBoomCrawler.nut", "AI2_SpeediloHost.nut",
                 "AI2_BattleShipHarpoonDrone.nut", "AI2_JetPackDemolisher.nut", "AI2_MotherCrawler.nut",
                 "AI2_JetPackTrooper.nut", "AI2_ForceFieldTrooper.nut", "AI2_MortarBot.nut", "AI2_Cocoon.nut",
                 "AI2_Behemoth.nut", "AI2_ReactorBehemoth.nut", "DefenceWeapon_LightningRod.nut",
                 "AI2_BattleShip_RespawnData.nut", "AI2_BattleShipDropBox.nut"});
}

void LoadAI3CommonScripts() {
    // The order matters within this list too: AIWeaponEx.nut runs before AI3Weapon.nut, and
    // AIServerObjectEx.nut before AI3ServerObject.nut. A script class can only extend one that
    // exists when its file runs.
    LoadScripts("Script_Host/", {"AIWeaponEx.nut", "AI3Weapon.nut", "AIServerObjectEx.nut", "AI3ServerObject.nut"});
    LoadScripts(
        "Script_Host/AI_DefenceWeapon/AI3/",
        {"AI3_DefenceWeapon_SentryGun.nut", "AI3_DefenceWeapon_AutoClaymore.nut", "AI3_DefenceWeapon_PlasmaShocker.nut",
         "AI3_DefenceWeapon_RecoveryHPBase.nut", "AI3_DefenceWeapon_Drone.nut", "AI3_DefenceWeapon_GradeLauncher.nut",
         "AI3_DefenceWeapon_CashDrone.nut", "AI3_DefenceWeapon_SpikeMissile.nut"});
    LoadScripts("Script_Host/AIModeCommon/", {"AIMode_RideTower.nut"});
    LoadScripts("Script_Host/AI_DefenceWeapon/", {"AIModeMissile.nut"});
}

void LoadRiveRarivScripts() {
    LoadScripts("Script_Host/AI3_RiveRariv/",
                {"AI3_RiveRariv_BaseData.nut", "AI3_RiveRariv_RespawnData.nut", "AI3_RiveRariv_RespawnGroup.nut",
                 "AI3_RiveRariv_GradeSystem.nut", "AI3_RiveRariv_BossClearRank.nut", "AI3_RiveRariv_ClearBoxData.nut",
                 "AI3_RiveRariv_DamageZone.nut", "AI3_RiveRariv_BonusSystem.nut"});
    // A plain script function, called without arguments once the files above have run, since a
    // function in a script exists only after its file was executed. It runs before any script of
    // the lists that follow.
    CallScriptFunction("RiveRariv_LoadAllScripts");
}

void LoadDezivIdovurScripts() {
    LoadScripts("Script_Host/AI3_DezivIdovur/",
                {"AI3DezivIdovur.nut", "AI3DezivIdovur_RespawnData.nut", "AI3DezivIdovur_RespawnGroup.nut",
                 "AI3DezivIdovur_StartPoint.nut", "AI3DezivIdovur_ClearBoxData.nut", "AI3_DezivIdovur_GradeSystem.nut",
                 "AI3_DezivIdovur_MissionClearRank.nut"});
    // Here the function is looked up in `AI3DezivIdovur` and not among the global ones, so that
    // name must exist in the scripts by now.
    CallScriptMemberFunction("AI3DezivIdovur", "LoadAIScripts");
}

void LoadKingsScripts() {
    LoadScripts("Script/Mode/Kings/", {"KingsDataInfo.nut"});
    LoadScripts("Script_Host/Mode/Kings/", {"KingsRule.nut", "KingsProbability.nut"});
    LoadScripts(
        "Script_Host/Mode/Kings/MissionCard/",
        {"MissionCard_Default.nut", "MissionCard_ThrowBomb.nut", "MissionCard_Mate.nut", "MissionCard_C4Defuse.nut",
         "MissionCard_ThrowAxe.nut", "MissionCard_GetItem.nut", "MissionCard_ShootFixedTarget.nut",
         "MissionCard_ShootFloatTarget.nut", "MissionCard_DeathJump.nut", "MissionCard_RockPaperScissors.nut",
         "MissionCard_SpeedSpecialAction.nut", "MissionCard_ShootMoveTarget.nut", "MissionCard_MateJump.nut",
         "MissionCard_ShootNumberTarget.nut", "MissionCard_CubeCube.nut", "MissionCard_LaserTrap.nut"});
    // From the same folder as the rule, but kept apart so that it runs after the mission cards.
    LoadScripts("Script_Host/Mode/Kings/", {"Kings_AirStrike.nut"});
}

void LoadSmallModeScripts() {
    LoadScripts("Script/Mode/TM2/", {"TM2.nut", "TM2_Camera.nut"});
    LoadScripts("Script/Mode/BigHead/", {"BigHead.nut"});
    LoadScripts("Script/Mode/Zeda4Expansion/", {"Zeda4Expansion.nut"});
    // Follows Zeda4Expansion.nut from the `Script/` side, so what that file defines can be used
    // here.
    LoadScripts("Script_Host/Mode/Zeda4Expansion/", {"Zeda4Expansion_Host.nut"});
    LoadScripts("Script_Host/ForceLeavePoll/", {"ForceLeavePoll_ApprovalCnt.nut"});
    LoadScripts("Script_Host/Mode/EscapeTeamMatch/", {"EscapeTeamMatchRule.nut"});
}

void LoadWeaponMasterScripts() {
    LoadScripts("Script_Host/Mode/WeaponMaster/",
                {"WeaponMaster_Level.nut", "WeaponMaster_Weapon.nut", "WeaponMaster_WeaponGroupList.nut"});
}

}  // namespace

// Called at the end of OnServerInitialized, when the script machine exists and its classes are
// registered. The game type isn't asked: the room is described only later, so the scripts of all
// these modes are loaded at each start. Nothing is returned, and a script that fails doesn't stop
// the server from starting. A new list belongs after those whose definitions it uses.
void LoadAllScripts() {
    LoadCommonScripts();
    LoadBotPathScripts();
    LoadBotPointScripts();
    LoadAI2DefenceScripts();
    LoadAI2ShipyardScripts();
    LoadAI2BrokenStationHardScripts();
    LoadAI2BattleShipScripts();
    LoadAI3CommonScripts();
    LoadRiveRarivScripts();
    LoadDezivIdovurScripts();
    // A single file, called directly without a function of its own; its place between the lists
    // still counts.
    LoadScripts("script/mode/sheep/", {"sheepbasedata.nut"});
    LoadKingsScripts();
    LoadSmallModeScripts();
    LoadWeaponMasterScripts();
}
