/*
 * Goes through the lists of a file that have a given key and lets the caller read each one, with
 * one report for the whole file. ReadPlace is a helper for such callers and reads a position and a
 * rotation.
 */
#include "data/place_file.h"

#include "data/table_file.h"
#include "shell/globals.h"

bool ReadPlaceFile(const std::string& path, std::string_view listKey, const char* failure,
                   const std::function<void(RecordReader&)>& read) {
    TableReport report(path);
    const TableFile file = ReadTableFile(path, failure, report);
    for (const CLTAElement* list : FindLTALists(file.text.Root(), listKey)) {
        RecordReader from(*list, report);
        read(from);
        // Has to follow read, whose lookups tell the report which keys are expected.
        report.FindStrayFields(*list);
    }
    return file.exists;
}

void ReadPlace(RecordReader& from, const LTVector& offset, LTVector& position, LTRotation& rotation) {
    if (from.Find("Pos")) {
        LTVector inFile;
        from.Read(inFile, "Pos", kNoColumn, {.needs = 3});
        position = inFile + offset;
    }
    if (from.Find("Rot")) {
        LTVector angles;
        from.Read(angles, "Rot", kNoColumn, {.needs = 3});
        rotation = g_pServer->Common()->EulerToRotation(angles.x, angles.y, angles.z);
    }
}
