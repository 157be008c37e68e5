/*
 * Creates and removes the sheep of a match, tells clients about them, and checks whether a player
 * may take the one he asks for. The sheep themselves are found through the level's list, while
 * m_Points keeps which places are taken: a place is occupied from CreateSheep until RemoveSheep.
 * Removal by itself is silent, so the caller has to tell the clients or use RemoveAllAnnounced.
 */
#include "modes/arcade/gathering/flock.h"

#include "character/character.h"
#include "protocol/arcade.h"
#include "protocol/read_request.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr float kReach = 350;  // cm

}  // namespace

void SendSheepFollow(std::span<const KnownSheep> sheep, std::uint8_t carrier, std::uint8_t oldCarrier, bool specialKill,
                     int gain) {
    // Tests at the end, so an empty list still sends one message with the carriers. If a message
    // held 10 ids, 23 sheep would go out as 10, 10 and 3.
    do {
        GAMEPROTO_SC_SHEEP_FOLLOW notice{.m_nPlayer = carrier,
                                         .m_nOldPlayer = oldCarrier,
                                         .m_bSpecialKill = specialKill,
                                         .m_nScore = static_cast<std::uint16_t>(gain)};
        const std::size_t count = std::min(sheep.size(), notice.m_nIds.size());
        for (std::size_t i = 0; i < count; ++i) {
            notice.m_nIds[i] = sheep[i].m_hObject.id;
            notice.m_nKinds[i] = static_cast<std::uint8_t>(sheep[i].m_nKind);
        }
        SendToClient(Pack(MSG_SC_SHEEP_FOLLOW, notice), {});
        sheep = sheep.subspan(count);
    } while (!sheep.empty());
}

CSheepBase* Flock::CreateSheep(const SheepPoint& point, const char* className) {
    ObjectCreateInfo info{.flags = 0x15000, .position = point.m_vPosition, .rotation = point.m_rRotation};
    auto* const sheep = dynamic_cast<CSheepBase*>(g_pServer->CreateObject(g_pServer->FindClass(className), info));
    if (!sheep) return nullptr;
    // The point number must be kept, because RemoveSheep frees the place by it.
    sheep->m_nPoint = point.m_nNumber;
    g_pServer->CompleteCreation(sheep->m_hObject);
    m_Points.SetPointOccupied(point.m_nNumber, true);
    SendSheepCreate(*sheep, {});
    return sheep;
}

void Flock::RemoveSheep(CSheepBase& sheep) {
    // The owner is cleared while the sheep still exists, so that nobody is left carrying a removed
    // one.
    sheep.SetOwner({});
    m_Points.SetPointOccupied(sheep.m_nPoint, false);
    g_pServer->RemoveObject(sheep.m_hObject);
}

void Flock::RemoveAll() {
    LevelList<CSheepBase>::ForEach([this](CSheepBase& sheep) { RemoveSheep(sheep); });
}

void Flock::RemoveAllAnnounced() {
    std::vector<HOBJECT> removed;
    // The handles are collected first, since the list no longer has the sheep after RemoveAll.
    for (const CSheepBase* const sheep : LevelList<CSheepBase>::All()) removed.push_back(sheep->m_hObject);
    if (removed.empty()) return;
    RemoveAll();
    SendSheepDelete(removed, {});
}

void Flock::SendSheepToClient(HCLIENT client) {
    for (const CSheepBase* const sheep : LevelList<CSheepBase>::All())
        if (sheep->IsFree()) SendSheepCreate(*sheep, client);
    // Carried sheep are sent carrier by carrier, in the order in which each carrier holds them.
    // Free ones have gone out above, so none is sent twice.
    ForEachPerson(PlaysInMatch, [=](const CCharacter& player) {
        const auto* const carrier = dynamic_cast<const SheepCarrier*>(&player);
        if (!carrier) return;
        for (const CSheepBase* const sheep : carrier->GetCarried()) SendSheepCreate(*sheep, client);
    });
}

CSheepBase* Flock::FindRequested(CCharacter& player, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_SHEEP_FOLLOW>(message);
    // A player may ask only in his own name: the slot in the message must be his.
    if (!request || request->m_nPlayer != player.tCharacterIndex) return nullptr;
    CSheepBase* const sheep = FindSheep(HOBJECT{request->m_nId});
    if (!sheep || !sheep->IsFree() || !IsLiving(player)) return nullptr;
    // Measured to where the sheep was spawned, with the limit included: 350 is near enough, 351
    // isn't.
    return VectorDistance(player.GetPosition(), sheep->m_vSpawnPosition) <= kReach ? sheep : nullptr;
}
