/*
 * Fills a table of monster strengths from the scripts, by kind and round, and looks them up.
 */
#include "modes/defence/grades.h"

#include "script/script_host.h"
#include "shell/log.h"

#include <algorithm>
#include <sstream>

namespace {

/// Factors of health and speed, factor of the damage taken, and the damage bonus.
AI2GradeValues ReadGrade(std::string text) {
    // "1.5,2,1,10" becomes "1.5 2 1 10", which the stream can split. If one of the four can't be
    // read, all of them fall back to the neutral defaults.
    std::ranges::replace(text, ',', ' ');
    std::istringstream values(text);
    AI2GradeValues grade;
    if (values >> grade.hp >> grade.speed >> grade.damageTaken >> grade.damageBonus) return grade;
    return {};
}

}  // namespace

void AI2GradeInfoTable::Build(const std::map<std::string, int>& kinds, const std::string& map) {
    const std::string function = "GetAI2" + map + "GradeInfo", value = "AI2" + map + "_GradeInfo";
    // Cleared before the check, so without the script function every lookup gives neutral values
    // and none of an earlier map.
    m_Grades.clear();
    if (!HasScriptValue(function)) return PrintLog(PrintLevel::Error, "The scripts lack %s", function);
    for (const auto& [name, kind] : kinds)
        for (int round = 0; round < kRounds; ++round) {
            CallScriptFunction(function, kind, round);
            std::string text;
            // The first text for a kind creates all its rounds with neutral values; a round
            // without text keeps them.
            if (GetScriptString(value, text)) m_Grades[kind][round] = ReadGrade(text);
        }
}

AI2GradeValues AI2GradeInfoTable::GetGradeValues(int kind, int round) const {
    const auto grades = m_Grades.find(kind);
    return grades == m_Grades.end() || round < 0 || round >= kRounds ? AI2GradeValues{} : grades->second[round];
}
