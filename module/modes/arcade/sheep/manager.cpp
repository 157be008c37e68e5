#include "modes/arcade/sheep/manager.h"

#include "modes/arcade/sheep/kinds.h"
#include "modes/arcade/sheep/notices.h"
#include "modes/arcade/sheep/player.h"
#include "protocol/arcade.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

#include <algorithm>

namespace {

constexpr float kReach = 350;  // cm

}  // namespace

void SendSheepFollow(std::span<const KnownSheep> sheep, std::uint8_t carrier, std::uint8_t oldCarrier,
                     bool specialKill) {
    do {
        GAMEPROTO_SC_SHEEP_FOLLOW notice{
            .m_nPlayer = carrier, .m_nOldPlayer = oldCarrier, .m_bSpecialKill = specialKill};
        const std::size_t count = std::min(sheep.size(), notice.m_nIds.size());
        for (std::size_t i = 0; i < count; ++i) {
            notice.m_nIds[i] = sheep[i].m_hObject.id;
            notice.m_nKinds[i] = static_cast<std::uint8_t>(sheep[i].m_nKind);
        }
        SendToClient(Pack(MSG_SC_SHEEP_FOLLOW, notice), {});
        sheep = sheep.subspan(count);
    } while (!sheep.empty());
}

// --- Coming and going

CSheepBase* CSheepManager::CreateSheep(const SheepPoint& point, int kind) {
    ObjectCreateInfo info{.flags = 0x15000, .position = point.m_vPosition, .rotation = point.m_rRotation};
    auto* const sheep =
        dynamic_cast<CSheepBase*>(g_pServer->CreateObject(g_pServer->FindClass(GetSheepClass(kind)), info));
    if (!sheep) return nullptr;
    sheep->m_nPoint = point.m_nNumber;
    g_pServer->CompleteCreation(sheep->m_hObject);
    m_Points.SetPointOccupied(point.m_nNumber, true);
    SendSheepCreate(*sheep, {});
    return sheep;
}

void CSheepManager::Lay(int kind) {
    for (const SheepPoint& point : m_Points.CollectPoints(kind, false)) CreateSheep(point, kind);
}

void CSheepManager::LayAtPoint(int number, int kind) {
    const auto point = m_Points.FindPoint(number);
    if (point && point->m_nKind == kind && !point->m_bOccupied) CreateSheep(*point, kind);
}

void CSheepManager::RemoveSheep(CSheepBase& sheep) {
    sheep.SetOwner({});
    m_Points.SetPointOccupied(sheep.m_nPoint, false);
    g_pServer->RemoveObject(sheep.m_hObject);
}

void CSheepManager::RemoveAll() {
    LevelList<CSheepBase>::ForEach([this](CSheepBase& sheep) { RemoveSheep(sheep); });
}

void CSheepManager::RemoveAllAnnounced() {
    std::vector<HOBJECT> removed;
    for (const CSheepBase* const sheep : LevelList<CSheepBase>::All()) removed.push_back(sheep->m_hObject);
    if (removed.empty()) return;
    RemoveAll();
    SendSheepDelete(removed, {});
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
    if (old) old->m_nPoint = -1;  // if somebody has it, it goes when he loses it
    m_Points.ChangePointKind(number, kSheepCurse);
    LayAtPoint(number, kSheepCurse);
    if (old && old->IsFree()) {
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
        const auto point = m_Points.FindPoint(number);
        if (!point || point->m_nKind != kSheepCurse) continue;
        m_Points.ChangePointKind(number, kSheepNormal);
        LayAtPoint(number, kSheepNormal);
    }
    if (!removed.empty()) SendSheepDelete(removed, {});
}

// --- Players

void CSheepManager::SendSheepToClient(HCLIENT client) {
    for (const CSheepBase* const sheep : LevelList<CSheepBase>::All())
        if (sheep->IsFree()) SendSheepCreate(*sheep, client);
    ForEachPerson<GamePlayer_SheepMode>(PlaysInMatch, [=](const GamePlayer_SheepMode& player) {
        for (const CSheepBase* const sheep : player.GetCarried()) SendSheepCreate(*sheep, client);
    });
}

bool CSheepManager::OnFollowRequest(HOBJECT object, GamePlayer_SheepMode& player) {
    CSheepBase* const sheep = FindSheep(object);
    if (!sheep || !sheep->IsFree() || !IsLiving(player)) return false;
    if (VectorDistance(player.GetPosition(), sheep->m_vSpawnPosition) > kReach) return false;
    if (player.CountCarried() >= kMostSheep && (sheep->GetKind() == kSheepNormal || !player.DropOneSheep())) {
        SheepNotice(kNoticeFull).Int(0).SendTo(player.m_hClient);
        return false;
    }
    if (!sheep->SetOwner(player.m_hObject)) return false;
    m_Points.SetPointOccupied(sheep->m_nPoint, false);
    const KnownSheep taken(*sheep);
    SendSheepFollow({&taken, 1}, player.tCharacterIndex, kNoPlayer);
    ++player.m_nPickedUp;
    return true;
}
