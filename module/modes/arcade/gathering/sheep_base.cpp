/*
 * Lets sheep trail behind a character in a chain. Carrier and sheep both record the bond, the
 * carrier as a list of object handles and the sheep as its owner and his slot, and SetOwner is
 * what changes both sides together. Each sheep then updates itself every frame and moves towards
 * the one before it, or towards the carrier if it is the first. Handles are looked up anew at each
 * use, since an object in the chain may be gone.
 */
#include "modes/arcade/gathering/sheep_base.h"

#include "character/character.h"
#include "character/find_character.h"
#include "protocol/arcade.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr float kUpdateInterval = 0.001f;  // seconds: with every frame
constexpr float kStep = 20;                // in each of them
constexpr float kDistance = 100;           // that it keeps, and how high above his feet it follows a player

SheepCarrier* FindCarrier(HOBJECT object) { return dynamic_cast<SheepCarrier*>(FindCharacterById(object)); }

}  // namespace

CSheepBase* FindSheep(HOBJECT object) { return FindObject<CSheepBase>(object); }

std::vector<CSheepBase*> SheepCarrier::GetCarried() const {
    std::vector<CSheepBase*> carried;
    for (const HOBJECT object : m_Chain)
        if (CSheepBase* const sheep = FindSheep(object)) carried.push_back(sheep);
    return carried;
}

CSheepBase* SheepCarrier::FindCarriedKind(int kind) const {
    for (const HOBJECT object : m_Chain)
        if (CSheepBase* const sheep = FindSheep(object); sheep && sheep->GetKind() == kind) return sheep;
    return nullptr;
}

CSheepBase* SheepCarrier::FindBefore(const CSheepBase& sheep) const {
    auto place = std::ranges::find(m_Chain, sheep.m_hObject);
    if (place == m_Chain.end()) return nullptr;
    // Walks towards the front past handles that no longer lead to a sheep: in a chain of A, a
    // vanished B and C, the one before C is A.
    while (place != m_Chain.begin())
        if (CSheepBase* const before = FindSheep(*--place)) return before;
    return nullptr;
}

bool CSheepBase::SetOwner(HOBJECT carrier) {
    SheepCarrier* const next = FindCarrier(carrier);
    // Refused before anything has changed, so the sheep keeps the carrier it had.
    if (carrier && !next) return false;
    // Has to be read before m_hCarrier changes, or OnFollowerAdded could not tell a sheep from the
    // ground from a stolen one.
    const bool isFirstTake = IsFree();
    if (SheepCarrier* const old = FindCarrier(m_hCarrier)) {
        // Called only when the sheep goes free, not when it passes to another carrier, and before
        // the chain and the owner change, so that OnReleased still finds him.
        if (!next) OnReleased();
        std::erase(old->m_Chain, m_hObject);
    }
    m_hCarrier = carrier;
    m_nCarrier = next ? FindCharacterById(carrier)->tCharacterIndex : kNoPlayer;
    if (!next) return true;
    Enter(next->m_Chain, m_hObject);
    next->OnFollowerAdded(*this, isFirstTake);
    // OnFollowerAdded may call SetOwner again for this sheep, so OnTaken is called only if the
    // carrier is still the same.
    if (m_hCarrier == carrier) OnTaken();  // a full chain may have let it go already
    return true;
}

void CSheepBase::OnAllObjectsCreated() {
    ReadTuning();
    m_vSpawnPosition = m_vCurrentPosition = GetPosition();
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

void CSheepBase::OnUpdate() {
    // Read afresh, so that a move made from elsewhere is the start of the next step.
    m_vCurrentPosition = GetPosition();
    Follow();
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

void CSheepBase::Follow() {
    CCharacter* const character = FindCharacterById(m_hCarrier);
    const auto* const carrier = dynamic_cast<const SheepCarrier*>(character);
    if (!carrier) return;
    const CSheepBase* const before = carrier->FindBefore(*this);
    const LTVector goal = before ? before->m_vCurrentPosition : character->GetPosition() + LTVector{0, kDistance, 0};
    const LTVector way = goal - m_vCurrentPosition;
    const float length = VectorLength(way);
    // This also keeps the division below from meeting a length of 0. From 160 away the sheep steps
    // to 140, 120 and 100 and then rests; a step of 20 can't overshoot a goal more than 100 away.
    if (length <= kDistance) return;
    m_vCurrentPosition += kStep / length * way;
    g_pServer->SetPosition(m_hObject, m_vCurrentPosition);
}

void SendSheepCreate(const CSheepBase& sheep, HCLIENT client) {
    SendToClient(Pack(MSG_SC_SHEEP_CREATE, GAMEPROTO_SC_SHEEP_CREATE{.m_nPoint = sheep.m_nPoint,
                                                                     .m_nPlayer = sheep.GetOwnerSlot(),
                                                                     .m_nId = sheep.m_hObject.id,
                                                                     .m_vPosition = sheep.m_vSpawnPosition,
                                                                     .m_nKind = sheep.GetKind()}),
                 client);
}

void SendSheepDelete(const std::vector<HOBJECT>& sheep, HCLIENT client) {
    MessageWriter message = Pack(MSG_SC_SHEEP_DELETE);
    // The count tells the receiver how many ids follow; an empty list still sends a 0.
    message.WriteBits(static_cast<std::uint32_t>(sheep.size()), 32);
    for (const HOBJECT object : sheep) message.WriteBits(object.id, 32);
    SendToClient(message, client);
}
