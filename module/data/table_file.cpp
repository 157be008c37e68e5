/*
 * Opens a table through the server, parses its packed text and hands each problem to the report.
 * The result tells a missing file from one that is there but can't be relied on.
 */
#include "data/table_file.h"

#include "shell/globals.h"

#include <algorithm>

TableFile ReadTableFile(const std::string& path, const char* failure, TableReport& report) {
    const std::unique_ptr<DataStream> stream = g_pServer->OpenDataFile(path);
    if (!stream) {
        g_pServer->Print(PrintLevel::Error, std::string(failure) + ": " + path);
        return {};
    }
    TableFile file{.exists = true};
    const bool isPacked = ParseLTAStream(*stream, true, file.text);
    if (!isPacked) {
        report.Complain(1, "this is no packed table, or one of another key than \"TableKey\" in Setting.ini");
    }
    for (const LTAProblem& problem : file.text.Problems()) report.Complain(problem.m_nLine, problem.m_Text);
    // Problems that don't spread are reported as well, but they leave the table usable.
    file.isSound = isPacked && std::ranges::none_of(file.text.Problems(), &LTAProblem::m_bSpreads);
    return file;
}
