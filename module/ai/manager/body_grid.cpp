/*
 * Sorts objects into square cells by x and z, so that those near a place are found without looking
 * at all of them. A position becomes a cell number and the number a cell, or null outside the
 * grid, which is what the other methods test. Each object remembers its cell number, and Insert
 * and UpdateCell must change it together with the cell's list, because Remove relies on it.
 * Monsters that turn up outside are given a short time until they despawn.
 */
#include "ai/manager/body_grid.h"

#include "ai/server_object.h"
#include "shell/globals.h"
#include "shell/numbers.h"

#include <algorithm>

namespace {

constexpr int kMostCellsPerRow = 1000;        // a level of 2 km
constexpr std::uint32_t kOutsideLife = 1000;  // ms
constexpr int kUsualLists = 64, kUsualObjects = 8;

}  // namespace

AIObjectGrid::AIObjectGrid(const LTVector& minimum, const LTVector& maximum) : m_vOrigin(minimum) {
    const LTVector span = maximum - minimum;
    // The longer side decides, rounded down to whole cells: 4150 gives 20 per row. The lower limit
    // of 0 turns a reversed box into an empty grid instead of a negative size.
    m_nCellsPerRow = std::clamp(TruncateToInt32(std::max(span.x, span.z)) / kCellSize, 0, kMostCellsPerRow);
    m_Cells.resize(static_cast<std::size_t>(m_nCellsPerRow) * static_cast<std::size_t>(m_nCellsPerRow));
    m_SpareLists.resize(kUsualLists);
    for (auto& list : m_SpareLists) list.reserve(kUsualObjects);
}

int AIObjectGrid::GetCellIndex(const LTVector& position) const {
    const int row = TruncateToInt32((position.z - m_vOrigin.z) / kCellSize);
    const int column = TruncateToInt32((position.x - m_vOrigin.x) / kCellSize);
    // So far behind the last cell that it has no neighbour either.
    const double beyond = static_cast<double>(m_Cells.size()) + m_nCellsPerRow + 1;
    // Calculated as double, since the product could overflow an int. With 20 cells per row the
    // upper limit is 421, and its neighbour at -21 is 400, just past the last cell, 399.
    return TruncateToInt32(std::clamp(static_cast<double>(row) * m_nCellsPerRow + column, -1.0, beyond));
}

AIGridCell* AIObjectGrid::GetCell(int index) {
    // A negative number becomes a huge one, so a single comparison covers both ends.
    const std::size_t place = static_cast<std::size_t>(index);
    return place < m_Cells.size() ? &m_Cells[place] : nullptr;
}

void AIObjectGrid::Enter(AIGridCell& cell, AIServerObjectBase* object) {
    // No capacity means that the cell has no list of its own yet or has given it back.
    if (cell.m_vecObjects.capacity() == 0 && !m_SpareLists.empty()) {
        cell.m_vecObjects = std::move(m_SpareLists.back());
        m_SpareLists.pop_back();
    }
    cell.m_vecObjects.push_back(object);
}

void AIObjectGrid::Leave(AIGridCell& cell, AIServerObjectBase* object) {
    const auto place = std::ranges::find(cell.m_vecObjects, object);
    if (place == cell.m_vecObjects.end()) return;
    cell.m_vecObjects.erase(place);
    // The exchange leaves the cell with a vector without capacity, by which Enter knows that it
    // needs a list.
    if (cell.m_vecObjects.empty()) m_SpareLists.push_back(std::exchange(cell.m_vecObjects, {}));
}

void AIObjectGrid::Insert(AIServerObjectBase* object) {
    const int index = GetCellIndex(object->GetPosition());
    if (AIGridCell* const cell = GetCell(index)) {
        // Leaves the remembered cell first, so that inserting twice doesn't list an object twice.
        Remove(object);
        Enter(*cell, object);
        object->SetGridCell(index);
    } else if (AsMonster(object)) {
        object->StartDespawnTimer(kOutsideLife);
    }
}

void AIObjectGrid::UpdateCell(AIServerObjectBase* object) {
    const int index = GetCellIndex(object->GetPosition()), oldIndex = object->GetGridCell();
    AIGridCell* const cell = GetCell(index);
    AIGridCell* const oldCell = GetCell(oldIndex);
    // Neither list is touched here: the object keeps its old number and its old entry, if it has
    // one.
    if (!cell || !oldCell) {
        object->StartDespawnTimer(kOutsideLife);
    } else if (cell != oldCell) {
        Leave(*oldCell, object);
        Enter(*cell, object);
        object->SetGridCell(index);
    }
}

void AIObjectGrid::Remove(AIServerObjectBase* object) {
    if (AIGridCell* const cell = GetCell(object->GetGridCell())) Leave(*cell, object);
}

bool AIObjectGrid::GetNeighbours(std::array<AIGridCell*, 9>& out, const LTVector& position) {
    // Needed because the cell number is rounded towards zero: a place just before the origin would
    // otherwise count as cell 0.
    if (position.x < m_vOrigin.x || position.z < m_vOrigin.z) return false;
    const int centre = GetCellIndex(position), row = m_nCellsPerRow;
    const auto cellAt = [this](int index) {
        AIGridCell* const cell = GetCell(index);
        if (cell) cell->m_nCellIndex = index;
        return cell;
    };
    out[0] = cellAt(centre);
    // With 20 cells per row, the numbers 0 to 20 end here. The first place is already filled then,
    // the others are as the caller left them.
    if (!GetCell(centre - row - 1)) return false;
    const std::array offsets{-row - 1, -row, -row + 1, -1, 1, row - 1, row, row + 1};
    const bool isLast = !GetCell(centre + row + 1);
    for (std::size_t i = 0; i < offsets.size(); ++i)
        out[i + 1] = isLast && offsets[i] > 0 ? nullptr : cellAt(centre + offsets[i]);
    return true;
}
