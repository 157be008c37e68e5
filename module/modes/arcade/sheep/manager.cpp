/*
 * Lays sheep on the points kept in m_Points and gives them to players who ask for one. A sheep
 * holds the number of its point in m_nPoint, and FindByPoint leads from that number back to the
 * sheep. LayCurse turns a normal point into a curse point, and RestoreCursePoints turns it back
 * when the curse has been let go. Both change the kind of the point first, because LayAtPoint
 * looks it up by number and kind.
 */
#include "modes/arcade/sheep/manager.h"

#include "modes/arcade/sheep/kinds.h"
#include "modes/arcade/sheep/notices.h"
#include "modes/arcade/sheep/player.h"
#include "shell/random.h"

// --- Coming and going

void CSheepManager::Lay(int kind) {
    for (const SheepPoint& point : m_Points.CollectPoints(kind, false)) CreateSheep(point, GetSheepClass(kind));
}

void CSheepManager::LayAtPoint(int number, int kind) {
    const auto point = m_Points.FindPoint(number, kind);
    if (point && !point->m_bOccupied) CreateSheep(*point, GetSheepClass(kind));
}

CSheepBase* CSheepManager::FindByPoint(int number) {
    return LevelList<CSheepBase>::Find([=](const CSheepBase& sheep) { return sheep.m_nPoint == number; });
}

// --- Curses

void CSheepManager::LayCurse() {
    const std::vector<SheepPoint> points = m_Points.CollectPoints(kSheepNormal, true);
    if (points.empty()) return;
    const int number = points[static_cast<std::size_t>(Rand()) % points.size()].m_nNumber;
    CSheepBase* const old = FindByPoint(number);
    // The number must be off the old sheep before the curse is laid, or FindByPoint could find
    // either of the two.
    if (old) old->m_nPoint = -1;  // if somebody has it, it goes when he loses it
    m_Points.ChangePointKind(number, kSheepNormal, kSheepCurse);
    LayAtPoint(number, kSheepCurse);
    if (old && old->IsFree()) {
        // Copied first, because the message still needs the handle after the removal.
        const HOBJECT object = old->m_hObject;
        RemoveSheep(*old);
        SendSheepDelete({object}, {});
    }
    SheepNotice(kNoticeCursePoint).Int(number).SendTo({});
}

void CSheepManager::RestoreCursePoints(std::span<const HOBJECT> curses) {
    std::vector<HOBJECT> removed;
    for (const HOBJECT object : curses) {
        CSheepBase* const sheep = FindSheep(object);
        if (!sheep) continue;
        const int number = sheep->m_nPoint;
        RemoveSheep(*sheep);
        removed.push_back(object);
        // A curse whose point is no longer a curse point is deleted all the same, but nothing is
        // laid in its place.
        if (!m_Points.FindPoint(number, kSheepCurse)) continue;
        m_Points.ChangePointKind(number, kSheepCurse, kSheepNormal);
        LayAtPoint(number, kSheepNormal);
    }
    if (!removed.empty()) SendSheepDelete(removed, {});
}

// --- Players

CSheepBase* CSheepManager::OnFollowRequest(GamePlayer_SheepMode& player, MessageReader message) {
    CSheepBase* const sheep = FindRequested(player, message);
    if (!sheep) return nullptr;
    // With seven sheep a normal one is refused at once. Another kind makes room through
    // DropOneSheep, which fails if all he has are scary ones.
    if (player.CountCarried() >= kMostSheep && (sheep->GetKind() == kSheepNormal || !player.DropOneSheep())) {
        SheepNotice(kNoticeFull).Int(0).SendTo(player.m_hClient);
        return nullptr;
    }
    if (!sheep->SetOwner(player.m_hObject)) return nullptr;
    m_Points.SetPointOccupied(sheep->m_nPoint, false);
    const KnownSheep taken(*sheep);
    SendSheepFollow({&taken, 1}, player.tCharacterIndex, kNoPlayer);
    ++player.m_nPickedUp;
    return sheep;
}
