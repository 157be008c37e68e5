// Opens table files and tells what is wrong with them.
#pragma once

#include "data/record_reader.h"

#include <string>

struct TableFile {
    bool exists = false;
    bool isSound = false;  ///< false: it can't be read, or not all of it
    CLTADocument text;
};

/// Without the file, the log gets the failure's text.
TableFile ReadTableFile(const std::string& path, const char* failure, TableReport& report);

/// Reads the first list with that key. False when there is none.
template <class Read>
bool ReadSection(const CLTADocument& file, const std::string& path, const char* key, Read read) {
    const std::vector<const CLTAElement*> lists = FindLTALists(file.Root(), key);
    if (lists.empty()) return false;
    TableReport report(path);
    RecordReader from(*lists.front(), report);
    read(from);
    report.FindStrayFields(*lists.front());
    if (lists.size() > 1) report.Complain(lists[1]->Line(), "only the first \"" + std::string(key) + "\" counts");
    return true;
}
