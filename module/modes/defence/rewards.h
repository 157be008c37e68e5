// What players of a defence map find by killing, and what they get for a cleared match.
#pragma once

#include "modes/defence/hit_table.h"

#include <array>
#include <map>
#include <string>

class CPlayerObj;
struct UserInfo;

/// Up to three limits and twelve chances, by levels 1 to 5, 6 to 10 and 11 to 15 and by the number of players.
struct FarmingChances {
    std::array<int, 3> m_anLimit{};  ///< items for each player and level
    std::array<std::array<float, 4>, 3> m_fPercent{};

    void Read(const std::string& prefix);           ///< of the script values; missing ones count as 0
    void SetAllPercents(float percent);             ///< 0 to 100
    int GetLimit(int level) const;                  ///< -1 outside the levels
    float GetChance(int players, int level) const;  ///< 0 to 1
};

class AI2FarmingManager {
public:
    static constexpr int kLevels = 20;

    struct AI2FarmingInfo {
        std::array<std::array<int, 4>, kLevels> m_anItems{};  ///< found in each level; column 3: hunter boxes
        int m_nHunterTotal = 0;
        AI2HitTable m_HitTable;
    };

    AI2FarmingManager(int tableSize, AI2HitTable::Mode tableMode) : m_nTableSize(tableSize), m_TableMode(tableMode) {}
    virtual ~AI2FarmingManager() = default;

    virtual void ReadTuning();
    virtual void StartLevel(int level);
    virtual void SelectChance(int players, int level);
    virtual void SetupHitTables();
    virtual void OnMonsterKilled(CPlayerObj* player);
    virtual void AddPlayer(CPlayerObj* player);
    virtual void OnEliteKilled(CPlayerObj* player) {}
    virtual void SetAllPercents(float percent);
    int GetLimit(int level) const { return m_Chances.GetLimit(level); }
    float GetPercent() const { return m_fChance * 100; }  ///< of the kills that bring an item in this level

    int m_nLevel = 1;
    int m_nPlayers = 1;

protected:
    AI2FarmingInfo* FindInfo(const CPlayerObj* player);       ///< null for none
    std::array<int, 4>& ItemsOf(AI2FarmingInfo& info) const;  ///< in this level

    FarmingChances m_Chances;
    float m_fChance = 0;

private:
    int m_nTableSize;
    AI2HitTable::Mode m_TableMode;
    std::map<int, AI2FarmingInfo> m_Infos;  ///< by `GetUserKey`
};

class AI2ClearRewardManager {
public:
    enum State : int { kWaits = 0, kDone = 4 };

    explicit AI2ClearRewardManager(int boxes) : m_nBoxes(boxes) {}
    virtual ~AI2ClearRewardManager() = default;

    virtual void Reset();
    virtual void PrepareCodes();
    void BeginPayout();  ///< once: from now on everybody who is there is paid, also if he leaves
    void PayAll();
    void PayLeaver(int slot);  ///< he gets nothing more when he comes back
    virtual void PayPlayer(int slot);

    int m_nState = kWaits;
    bool m_bPaying = false;
    std::map<int, int> m_Rewarded;  ///< slot to user number

protected:
    UserInfo* FindRewarded(int slot) const;                ///< null when somebody else is there now
    static std::string GetRoomCode(int group, int index);  ///< a test room has one of its own for all

private:
    int m_nBoxes;
    std::array<std::array<std::string, 5>, 2> m_strCodes;
};
