/*
 * Fills two maps of named points from a map's place file, one map for each kind of start point,
 * and looks points up by name. Both loaders run through Load, which empties its own map first, so
 * a pointer from an earlier lookup dangles once the same set is loaded again. Names are put in
 * lower case both when they are stored and when they are sought.
 */
#include "data/start_points.h"

#include "data/place_file.h"
#include "shell/log.h"

#include <map>

namespace {

using StartPoints = std::map<std::string, StartPointInfo, std::less<>>;
// The transparent std::less<> lets Find search with a view, without building a std::string for it.
StartPoints g_StartPoints, g_NanoStartPoints;

using PointName = FixedText<64>;

/// Map files have another ending than their tables.
std::string MakePath(std::string_view fileName) {
    // "Desert.dat" gives "rez\butes\Desert.ltc". A dot at the very start isn't taken for an
    // ending, since nothing would be left of the name.
    const std::size_t dot = fileName.rfind('.');
    if (dot != std::string_view::npos && dot > 0) fileName = fileName.substr(0, dot);
    return "rez\\butes\\" + std::string(fileName) + ".ltc";
}

/// A list that lacks its name, position or rotation has that of the one before. Of points with the same name the first
/// one counts.
int Load(StartPoints& points, std::string_view fileName, std::string_view listKey, const LTVector& offset) {
    // Emptied before the file is opened, so that no points of the previous map remain when reading
    // fails.
    points.clear();
    int count = 0;
    // Both live outside the callback, because that is what carries a missing field over from one
    // list to the next.
    PointName name;
    StartPointInfo current;
    ReadPlaceFile(MakePath(fileName), listKey, "GAMESTARTINGPOINTINFO_BUTE_FILE Loading Failed",
                  [&](RecordReader& from) {
                      from.Read(name, "Name", kNoColumn, {.lower = true});
                      ReadPlace(from, offset, current.m_vPosition, current.m_rRotation);
                      current.m_Name = name;
                      // emplace leaves an existing name alone while the count still rises: three
                      // lists of which two share a name answer 3, with two points stored.
                      points.emplace(current.m_Name, current);
                      ++count;
                  });
    return count;
}

const StartPointInfo* Find(const StartPoints& points, std::string_view name) {
    // The name passes through the same type as the stored names did, so that both sides have the
    // same form.
    const auto found = points.find(PointName(ToLowerCopy(name)).View());
    return found == points.end() ? nullptr : &found->second;
}

}  // namespace

int LoadStartPointTable(std::string_view fileName, std::string_view listKey, const LTVector& offset) {
    return Load(g_StartPoints, fileName, listKey, offset);
}

int LoadNanoStartPointTable(std::string_view fileName, std::string_view listKey, const LTVector& offset) {
    const int count = Load(g_NanoStartPoints, fileName, listKey, offset);
    if (count > 0) PrintLog(PrintLevel::Information, "[Load NanoStartPoint] %s - %d", fileName, count);
    return count;
}

const StartPointInfo* FindStartPointInfo(std::string_view name) { return Find(g_StartPoints, name); }

const StartPointInfo* GetNanoStartPointInfo(std::string_view name) {
    // A miss is logged here, unlike in FindStartPointInfo.
    const StartPointInfo* const point = Find(g_NanoStartPoints, name);
    if (!point) PrintLog(PrintLevel::Information, "[Error GetNanoStartPointInfo] %s", name);
    return point;
}
