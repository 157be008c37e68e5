// Which rule is active. The answer follows the game type and the current map at once.
#pragma once

#include "rules/game_rule.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Event {
class RoundEndChecker;
}

class GameRuleSelector {
public:
    static GameRuleSelector& GetInstance();

    void SetGameType(int gameType) { m_nGameType = gameType; }
    void SetSubType(std::uint8_t subType) { m_nSubType = subType; }

    // The hard variant of a defence map has files of its own. These put its mark into a file name, if it is played.

    void ApplyHardMapFileName(std::string& file, int mapKind) const;
    void ApplyHardNavMeshFileName(std::string& file, int mapKind, int wallVariant, bool wall) const;

    GameRule* Select(int mapKind) const;  ///< null as below

    int m_nGameType = 0;
    std::uint8_t m_nSubType = 0;  ///< 7: the hard variant of the map of kMapKindBrokenStation

private:
    bool IsHardDefence(int mapKind) const;
};

GameRule* GetGameRule();  ///< null in a few game types on maps that aren't theirs
std::vector<GameRule*> GetAllGameRules();
int GetCurrentMapKind();  ///< a MapKind; -1 without a map

const ClassDef* GetPlayerClassHandle();
const ClassDef* GetAIClassHandle();
std::unique_ptr<Event::RoundEndChecker> CreateRoundEndChecker();  ///< with the condition of the active rule
