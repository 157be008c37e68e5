/*
 * Keeps the places where the level lets sheep or coins lie, and finds a free one for a given kind.
 * AddPoint fills the list from level objects, BeginMatch sets kinds and occupation back for a
 * match, and the other methods look places up, mark them or report them to clients. Queries hand
 * out copies, so a caller can't alter a place through what he gets; he has to name it by number.
 */
#include "modes/arcade/gathering/respawn_points.h"

#include "protocol/message_class.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "world/sheep_respawn_point.h"

#include <algorithm>
#include <utility>

namespace {

auto Fits(int number, int kind) {
    return [=](const SheepPoint& point) {
        return point.m_nNumber == number && (kind == kAnySheepKind || point.m_nKind == kind);
    };
}

}  // namespace

void CSheepRespawnPoint::AddPoint(HOBJECT object, int kind) {
    const auto* const point = FindObject<SheepRespawnPoint>(object);
    // Checked before the list grows, so that a foreign object leaves no blank entry.
    if (!point) return;
    SheepPoint& added = m_Points.emplace_back();
    added.m_nNumber = point->GetIndex();
    added.m_nKind = added.m_nLevelKind = kind;
    g_pServer->GetPosition(object, added.m_vPosition);
    g_pServer->GetRotation(object, added.m_rRotation);
}

void CSheepRespawnPoint::Clear() { m_Points.clear(); }

void CSheepRespawnPoint::BeginMatch() {
    if (m_Points.empty()) PrintLog(PrintLevel::Error, "RESPAWNPOINT FIND FAIL: the level has no SheepRespawnPoint");
    for (SheepPoint& point : m_Points) {
        point.m_nKind = point.m_nLevelKind;
        point.m_bOccupied = false;
    }
}

std::vector<SheepPoint> CSheepRespawnPoint::CollectPoints(int kind, bool withOccupied) const {
    std::vector<SheepPoint> points;
    std::ranges::copy_if(m_Points, std::back_inserter(points), [=](const SheepPoint& point) {
        return point.m_nKind == kind && (withOccupied || !point.m_bOccupied);
    });
    Shuffle(points);
    return points;
}

std::optional<SheepPoint> CSheepRespawnPoint::PickPoint(int kind, int currentNumber) const {
    std::vector<SheepPoint> points = CollectPoints(kind, false);
    // CollectPoints leaves out an occupied current place, so that one is added by hand, whatever
    // its kind. It is erased first because a free one would otherwise be in the list twice. With 3
    // and 5 free and 7 current there are three entries, and a Rand() of 8 takes the one at 8 % 3 =
    // 2, which is 7.
    std::erase_if(points, [=](const SheepPoint& point) { return point.m_nNumber == currentNumber; });
    if (const std::optional<SheepPoint> current = FindPoint(currentNumber)) points.push_back(*current);
    if (points.empty()) return {};
    return points[static_cast<std::size_t>(Rand()) % points.size()];
}

std::optional<SheepPoint> CSheepRespawnPoint::FindPoint(int number, int kind) const {
    const auto point = std::ranges::find_if(m_Points, Fits(number, kind));
    return point != m_Points.end() ? std::optional(*point) : std::nullopt;
}

SheepPoint* CSheepRespawnPoint::Find(int number, int kind) {
    const auto point = std::ranges::find_if(m_Points, Fits(number, kind));
    return point != m_Points.end() ? &*point : nullptr;
}

void CSheepRespawnPoint::ChangePointKind(int number, int oldKind, int kind) {
    // The old kind tells places with the same number apart; without a match nothing changes.
    SheepPoint* const point = Find(number, oldKind);
    if (!point) return;
    point->m_nKind = kind;
    point->m_bOccupied = false;
}

void CSheepRespawnPoint::SetPointOccupied(int number, bool occupied) {
    if (SheepPoint* const point = Find(number)) point->m_bOccupied = occupied;
}

void CSheepRespawnPoint::SendPoints(int kind, HCLIENT client) const {
    const std::vector<SheepPoint> points = CollectPoints(kind, true);
    if (points.empty()) return;
    MessageWriter message = Pack(MSG_SC_SHEEP_RESPAWNPOINT);
    FieldWriter ar(message);
    const auto write = [&](int value, unsigned bits) { message.WriteBits(static_cast<std::uint32_t>(value), bits); };
    // The count goes first, and it includes the occupied places.
    write(static_cast<int>(points.size()), 32);
    for (SheepPoint point : points) {
        constexpr int kEnabled = 1;
        write(point.m_nNumber, 32);
        write(point.m_nKind, 8);
        write(kEnabled, 8);
        ar.Raw(point.m_vPosition);
        ar.Raw(point.m_rRotation);
    }
    SendToClient(message, client);
}
