// The rules of all modes by name, for whoever chooses among them. Each has one object, which RuleObject answers.
#pragma once

#include "rules/rule_object.h"

// Declared by name only, so whoever picks a mode doesn't need the headers of them all. That is
// enough to name a class or point to it; calling its members or converting it to its base needs
// the full definition.
class BossarenaGameRule;
class CAI3DezivIdovur_GameRule;
class CAI3RiveRariv_GameRule;
class CGameRuleAI2Mode;
class CGameRuleAI2Mode_BrokenStationHard;
class CGameRuleAIRacing;
class CGameRuleGrenadeKnife;
class CGameRuleTwistNeck;
class CGameRule_AI2BattleShip;
class CGameRule_AIMode;
class CShipyard_GameRuleAI2Mode;
class GameRule_AIBotTeamDeathMatch;
class GameRule_AIBot_TDMix;
class GameRule_BigHead;
class GameRule_CaptainMatch;
class GameRule_CoinMode;
class GameRule_EscapeTeamMatch;
class GameRule_KingsMode;
class GameRule_LightTeamMatch;
class GameRule_SheepMode;
class GameRule_SoccerMode;
class GameRule_TM2;
class GameRule_Vazu6;
class GameRule_WeaponMaster;
class GameRule_Zeda4ModeExpansion;
class GhostMatch2;
class NoneGameRule;
class SpecialRpgKnifeInfo;
class SuperSoldierTDGameInfo;
class SuperSoldierTMGameInfo;
class WaveGameInfo;
namespace BotMode {
// It has to stand in its own namespace, or this would declare a different class.
class GameRule_BotMode_TeamMatch;
}
namespace Spy {
class GameRule_Spy;
}
