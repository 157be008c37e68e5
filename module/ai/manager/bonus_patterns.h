// Ways that monsters take in bonus rounds: the scripts have lists of points, counted from 1.
#pragma once

#include <map>
#include <string>
#include <vector>

class BonusRoundPatterns {
public:
    explicit BonusRoundPatterns(std::string map) : m_strMap(std::move(map)) {}  ///< what the names begin with

    void Read();
    int GetCount() const { return m_nCount; }         ///< also of those without points
    const std::vector<int>* Find(int pattern) const;  ///< null for none

private:
    const std::string m_strMap;
    int m_nCount = 0;
    std::map<int, std::vector<int>> m_Patterns;
};
