/*
 * Puts supply boxes on start points of the level, gives their contents to players who touch them,
 * and tells clients of both. Waiting groups fall due by the round's clock, checked once a second,
 * or by an event key; a due group leaves the list, draws spots and turns into box records under
 * fresh ids. A touch looks up the record, gives what it holds, and removes it only if that worked.
 * A spot stays marked as occupied until its box is removed; boxes taken by RemoveSpecialBoxes
 * leave the mark until RemoveAllBoxes.
 */
#include "ai/level/drop_box_handler.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/pickups.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"
#include "world/start_point.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kUpdateInterval = 1;  // seconds
// Ids run from 10001 to 19999 and then start again, so the 20001 below can't belong to a box of
// this handler.
constexpr std::uint32_t kFirstBoxId = 10001, kEndOfBoxIds = 20000;
constexpr int kRefusedBox = 20001;

std::uint32_t TakeBoxId() {
    // Static, so a new handler goes on counting instead of starting with the ids of the one
    // before.
    static std::uint32_t s_nNext = kFirstBoxId;
    const std::uint32_t id = s_nNext++;
    if (s_nNext >= kEndOfBoxIds) s_nNext = kFirstBoxId;
    return id;
}

GameStartPoint* GetSpot(HOBJECT object) { return FindObject<GameStartPoint>(object); }

void FreeSpot(HOBJECT spot) {
    if (GameStartPoint* const place = GetSpot(spot)) place->SetBoxOccupied(false);
}

// The list must not be empty: the upper bound of the draw would be -1.
template <class T>
const T& PickOne(const std::vector<T>& list) {
    return list[static_cast<std::size_t>(GetRandomInt(0, static_cast<int>(list.size()) - 1))];
}

// An empty list gives kNoWeapon, which Give refuses, so that a touch leaves such a box standing.
std::uint16_t PickItem(const std::vector<int>& items) {
    return items.empty() ? kNoWeapon : static_cast<std::uint16_t>(PickOne(items));
}

bool GiveSpecialWeapon(const DropBoxRecord& box, CCharacter& character) {
    auto* const player = dynamic_cast<CPlayerObj*>(&character);
    // True uses the box up although nothing is given; the false below leaves it for a player who
    // has no special weapon yet.
    if (!player || player->m_bModeWeapon) return true;
    if (player->HasSpecialWeapon()) return false;
    player->RestoreSlotWeapon();
    // The box id is the key under which PlaceBox has had the weapon registered.
    g_pSpecialWeaponMgr->GiveToPlayer(static_cast<int>(box.id), player->tCharacterIndex);
    return true;
}

/// False when he can't have it.
bool Give(const DropBoxRecord& box, BoxKind kind, CCharacter& character) {
    switch (kind) {
        case kBoxMainWeapon:
        case kBoxSubWeapon:
        case kBoxGrenade: return box.itemId != kNoWeapon && character.GiveWeapon(box.itemId);
        case kBoxHpCapsule: {
            auto* const player = dynamic_cast<CPlayerObj*>(&character);
            return player && player->AddDroppedHpCapsule();
        }
        case kBoxAmmo: character.RefillWeaponSlot(kTargetSlotPrimary); return true;
        case kBoxSpecialWeapon: return GiveSpecialWeapon(box, character);
        case kBoxAirStrike:
            if (g_pRoundMgr) g_pRoundMgr->ForwardToAIModeEvent(&character, box.airStrikeA, box.airStrikeB);
            return true;
        // Other kinds give nothing here, but the box goes and the caller learns its kind.
        default: return true;
    }
}

}  // namespace

REGISTER_CLASS(AIDropBoxHandler);

AIDropBoxHandler::AIDropBoxHandler() = default;
AIDropBoxHandler::~AIDropBoxHandler() = default;

AIDropBoxHandler* GetDropBoxHandler() { return FindObject<AIDropBoxHandler>(g_pSShell->m_hDropBoxHandler); }

// ---- Boxes come

void AIDropBoxHandler::OnInitialUpdate() { g_pServer->SetNextUpdate(m_hObject, kUpdateInterval); }

void AIDropBoxHandler::OnUpdate() {
    Update();
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

void AIDropBoxHandler::Update() {
    const int level = GetRoomInfo()->nAILevel;
    if (!g_pRoundMgr || level < 1) return;
    std::erase_if(m_Groups, [=](const BoxGroup& group) { return group.level < level; });
    const int now = TruncateToInt32(g_pRoundMgr->m_fRoundPlayTime2);
    // Whole seconds, strictly later: a group for 30 still waits at 30.9, when now is 30, and comes
    // at the first check from 31.0 on.
    SpawnGroups(
        [=](const BoxGroup& group) { return group.level == level && group.spawnTime != -1 && group.spawnTime < now; });
}

void AIDropBoxHandler::SpawnGroupsByKey(std::uint32_t key) {
    if (!g_pRoundMgr || GetRoomInfo()->nAILevel < 1) return;
    // Neither the level nor the time of a group counts here. One that a key has brought won't come
    // again by the clock.
    SpawnGroups([=](const BoxGroup& group) { return group.eventKey == key; });
}

template <class Test>
void AIDropBoxHandler::SpawnGroups(Test isDue) {
    // Due groups are moved out of the list before the first one spawns, because derived handlers
    // can replace SpawnBoxGroup and may touch the list there. Each group gets this one chance,
    // even if it can't place all its boxes.
    const auto first = std::stable_partition(m_Groups.begin(), m_Groups.end(), std::not_fn(isDue));
    std::vector<BoxGroup> due(std::make_move_iterator(first), std::make_move_iterator(m_Groups.end()));
    m_Groups.erase(first, m_Groups.end());
    for (BoxGroup& group : due) SpawnBoxGroup(group);
}

void AIDropBoxHandler::ShiftGroupTimes(int level) {
    if (!g_pRoundMgr) return;
    for (BoxGroup& group : m_Groups)
        if (group.level == level && group.spawnTime != -1)
            group.spawnTime = CappedSum(group.spawnTime, TruncateToInt32(g_pRoundMgr->m_fRoundPlayTime));
}

// Each pass uses up one drawn spot, so the loop ends even when the count can't be reached. A spot
// that is gone or occupied doesn't lower the count: 3 boxes for 5 spots, 3 of them occupied, give
// 2 boxes. Groups with specials ignore the mark, since RemoveSpecialBoxes leaves it set.
void AIDropBoxHandler::SpawnBoxGroup(BoxGroup& group) {
    while (group.count > 0 && !group.spots.empty()) {
        const auto drawn = group.spots.begin() + GetRandomInt(0, static_cast<int>(group.spots.size()) - 1);
        // A copy, as the erase below would leave a reference dangling.
        const BoxGroup::Spot spot = *drawn;
        group.spots.erase(drawn);
        GameStartPoint* const place = GetSpot(spot.object);
        if (!place || (group.specials.empty() && place->IsBoxOccupied())) continue;
        place->SetBoxOccupied(true);
        PlaceBox(group, spot);
        --group.count;
    }
}

void AIDropBoxHandler::PlaceBox(const BoxGroup& group, const BoxGroup::Spot& spot) {
    DropBoxRecord box{.id = TakeBoxId(), .spot = spot.object, .valueA = group.valueA, .valueB = group.valueB};
    // A group must list at least one kind; only the item lists may be empty.
    box.kind = PickOne(group.kinds);
    switch (box.kind) {
        case kBoxMainWeapon: box.itemId = PickItem(group.mainWeapons); break;
        case kBoxSubWeapon: box.itemId = PickItem(group.subWeapons); break;
        case kBoxGrenade: box.itemId = PickItem(group.grenades); break;
        case kBoxSpecialWeapon:
            if (!group.specials.empty()) {
                const int id = PickOne(group.specials);
                // An id other than 0 is also what lets RemoveSpecialBoxes find the box later.
                box.specialId = static_cast<std::uint8_t>(id);
                if (const auto weapon = FindSpecialWeaponSource(id))
                    RegisterSpecialWeaponBox(box.id, spot.name, *weapon);
            }
            box.spawnStamp = g_pServer->Milliseconds();
            break;
        case kBoxAirStrike:
            // With fewer than two values, both stay 0.
            if (group.specials.size() >= 2) box.airStrikeA = group.specials[0], box.airStrikeB = group.specials[1];
            break;
        case kBoxOfMode: box.spawnStamp = g_pServer->Milliseconds(); break;
        default: break;
    }
    SendBoxRespawn(box, {}, false);
    m_Boxes.insert_or_assign(box.id, box);
}

void AIDropBoxHandler::RegisterSpecialWeaponBox(std::uint32_t boxId, const std::string& place,
                                                const SpecialWeaponSource& weapon) {
    g_pSpecialWeaponMgr->AddSpecialWeapon(static_cast<int>(boxId), place, weapon);
}

// ---- Boxes go

std::uint32_t AIDropBoxHandler::OnBoxPickedUp(std::uint32_t boxId, std::uint8_t player, bool removeOnly) {
    const auto found = m_Boxes.find(boxId);
    CCharacter* const character = g_pCharacterMgr->GetCharacter(player);
    if (found == m_Boxes.end() || !character) return kBoxNone;
    if (character->m_pWeapon && IsSpecialItem(character->m_pWeapon->m_nWeaponId)) return kBoxNone;
    const DropBoxRecord box = found->second;  // what it gives may end the level, and the boxes with it
    // The drawn kind is not stored, so a refused touch leaves the box random. The caller gets the
    // drawn kind, not kBoxRandom.
    const BoxKind kind =
        box.kind == kBoxRandom ? static_cast<BoxKind>(GetRandomInt(kBoxMainWeapon, kBoxHeal)) : box.kind;
    if (!removeOnly && !Give(box, kind, *character)) return kBoxNone;
    // If giving has already cleared the boxes, this finds no record and sends nothing.
    RemoveBox(boxId, player);
    return kind;
}

void AIDropBoxHandler::RemoveBox(std::uint32_t boxId, std::uint8_t player) { FreeSpot(TakeAway(boxId, player)); }

HOBJECT AIDropBoxHandler::TakeAway(std::uint32_t boxId, std::uint8_t player) {
    // The record leaves the map but lives on in the extracted node for the message and the answer.
    // The spot keeps its mark: RemoveBox frees it, RemoveSpecialBoxes remembers it.
    const auto box = m_Boxes.extract(boxId);
    if (!box) return {};
    // What nobody has taken is gone with its box.
    if (g_pSpecialWeaponMgr) g_pSpecialWeaponMgr->EraseReleasedWithKey(static_cast<int>(boxId));
    SendDestroyBox(box.mapped(), player, true);
    return box.mapped().spot;
}

/// Their spots stay taken: only special weapons and air strikes come there again.
void AIDropBoxHandler::RemoveSpecialBoxes() {
    // The ids are gathered first, since TakeAway erases from the map and would invalidate the
    // iterator of the loop.
    std::vector<std::uint32_t> ids;
    for (const auto& [id, box] : m_Boxes)
        if (box.specialId != 0 || box.kind == kBoxAirStrike) ids.push_back(id);
    for (const std::uint32_t id : ids) m_LeftSpots.push_back(TakeAway(id, kNoPlayer));
}

void AIDropBoxHandler::RemoveAllBoxes() {
    // The mark sits on the start point, not here, so it would outlast this object if it were not
    // taken back.
    for (const HOBJECT spot : std::exchange(m_LeftSpots, {})) FreeSpot(spot);
    while (!m_Boxes.empty()) RemoveBox(m_Boxes.begin()->first, kNoPlayer);
}

void AIDropBoxHandler::ApplySpecialBox(CPlayerObj*, const GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX&) {}

// ---- What clients hear

void AIDropBoxHandler::SendBoxesToClient(HCLIENT client, bool joinedLate) const {
    const CCharacter* const player = g_pCharacterMgr->GetCharacterByClient(client);
    for (const auto& [id, box] : m_Boxes)
        if (HasShareIn(id, player)) SendBoxRespawn(box, client, joinedLate);
}

LTVector AIDropBoxHandler::GetBoxSpotPosition(std::uint32_t boxId) const {
    LTVector position;
    if (const auto box = m_Boxes.find(boxId); box != m_Boxes.end()) g_pServer->GetPosition(box->second.spot, position);
    return position;
}

void AIDropBoxHandler::SendBoxRespawn(const DropBoxRecord& box, HCLIENT client, bool joinedLate) const {
    // The item of a weapon box and the values of an air strike are not sent; clients learn the
    // kind and the special id.
    GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN notice{.m_nBoxId = static_cast<std::int32_t>(box.id),
                                                .m_nKind = static_cast<std::uint8_t>(box.kind),
                                                .m_bFlag = joinedLate,
                                                .m_fValues = {box.valueA, box.valueB},
                                                .m_nValue = box.specialId};
    g_pServer->GetPosition(box.spot, notice.m_vPosition);
    g_pServer->GetRotation(box.spot, notice.m_rRotation);
    SendToClient(Pack(MSG_SC_DISTRIBUTIONBOX_RESPAWN, notice), client);
}

void AIDropBoxHandler::SendDestroyBox(const DropBoxRecord& box, std::uint8_t player, bool toAll) const {
    const HCLIENT client = toAll ? HCLIENT{} : GetClientOf(g_pCharacterMgr->GetCharacter(player));
    // An empty client means everybody, so a notice for one player has to stop here when he has no
    // client.
    if (!toAll && !client) return;
    SendToClient(Pack(MSG_SC_DESTROY_DISTRIBUTIONBOX,
                      GAMEPROTO_SC_DESTROY_DISTRIBUTIONBOX{.m_nBoxId = static_cast<std::int32_t>(box.id),
                                                           .m_nPlayer = player,
                                                           .m_nValue = static_cast<std::int32_t>(box.spot.id)}),
                 client);
}

// Goes to everybody and carries the player's number to tell whom it concerns.
void SendBoxTouchRefused(std::uint8_t player) {
    SendToClient(
        Pack(MSG_SC_DESTROY_DISTRIBUTIONBOX,
             GAMEPROTO_SC_DESTROY_DISTRIBUTIONBOX{.m_nBoxId = kRefusedBox, .m_nKind = -1, .m_nPlayer = player}),
        {});
}
