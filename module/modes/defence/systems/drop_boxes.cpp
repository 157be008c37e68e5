// The supply boxes of the defence maps. Everybody has a share in each: a box goes for him who takes it, and for all
// once nobody is left who was there when it came and hasn't taken it.
#include "ai/level/drop_box_handler.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "modes/defence/player.h"
#include "protocol/items.h"
#include "rules/participants.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/utils.h"
#include "world/start_point.h"

#include <map>
#include <vector>

namespace {

/// Null where boxes stay until they are taken.
const char* GetSustainTimeKey() {
    switch (GetCurrentMapKind()) {
        case kMapKindBrokenStation:
            return GetRoomInfo()->nDifficulty == kDifficultyHard ? "AI2BrokenStationHardDropBox_SustainTime" : nullptr;
        case kMapKindShipyard: return "AI2DropBox_SustainTime";
        case kMapKindBattleShip: return "AI2BattleShipDropBox_SustainTime";
        default: return nullptr;
    }
}

/// Whoever has a special weapon already gets no other one.
void GiveSpecialWeapon(const DropBoxRecord& box, const CPlayerObj& player) {
    const auto weapon = FindSpecialWeaponSource(box.specialId);
    if (!weapon || player.HasSpecialWeapon()) return;
    const int key = static_cast<int>(box.spot.id);
    g_pSpecialWeaponMgr->AddSpecialWeapon(key, g_pServer->ObjectName(box.spot), *weapon, player.tCharacterIndex);
    g_pSpecialWeaponMgr->GiveToPlayer(key, player.tCharacterIndex);
}

/// False when he can't have it.
bool Give(const DropBoxRecord& box, CPlayerObj& player) {
    switch (box.kind) {
        case kBoxHpCapsule: return player.AddDroppedHpCapsule();
        case kBoxSpecialWeapon: GiveSpecialWeapon(box, player); return true;
        case kBoxOfMode: return true;  // ApplySpecialBox follows
        default: return false;
    }
}

class CAI2DropBoxHandler : public AIDropBoxHandler {
public:
    std::uint32_t OnBoxPickedUp(std::uint32_t boxId, std::uint8_t slot, bool removeOnly) override;
    void Update() override;
    void SpawnBoxGroup(BoxGroup& group) override;
    /// Each player gets a weapon of his own.
    void RegisterSpecialWeaponBox(std::uint32_t, const std::string&, const SpecialWeaponSource&) override {}
    void RemoveSpecialBoxes() override;
    void ApplySpecialBox(CPlayerObj* player, const GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX& touch) override;

private:
    /// `GetUserKey` of those who were there when the box came, and of all who have taken it: have they?
    using Shares = std::map<int, bool>;

    bool HasShareIn(std::uint32_t boxId, const CCharacter* player) const override;
    static bool IsUsedUp(const Shares& shares);
    void RemoveOldBoxes();

    std::map<std::uint32_t, Shares> m_Shares;  ///< by the boxes' ids
};
REGISTER_CLASS(CAI2DropBoxHandler);

// --- Boxes come

void CAI2DropBoxHandler::SpawnBoxGroup(BoxGroup& group) {
    AIDropBoxHandler::SpawnBoxGroup(group);
    for (const auto& [id, box] : m_Boxes) {
        const auto [shares, isNew] = m_Shares.try_emplace(id);
        if (!isNew) continue;
        ForEachPerson(PlaysInMatch, [&](const CCharacter& player) { shares->second[GetUserKey(player)] = false; });
    }
}

// --- Boxes are taken

std::uint32_t CAI2DropBoxHandler::OnBoxPickedUp(std::uint32_t boxId, std::uint8_t slot, bool removeOnly) {
    const auto found = m_Boxes.find(boxId);
    auto* const player = dynamic_cast<CAI2PlayerController*>(g_pCharacterMgr->GetCharacter(slot));
    if (found == m_Boxes.end() || !player || player->HoldsSpecialItem()) return kBoxNone;
    const DropBoxRecord box = found->second;
    if (removeOnly) {
        RemoveBox(boxId, slot);
        return box.kind;
    }
    if (!HasShareIn(boxId, player) || !Give(box, *player)) return kBoxNone;
    Shares& shares = m_Shares[boxId];
    shares[GetUserKey(*player)] = true;
    if (IsUsedUp(shares))
        RemoveBox(boxId, slot);
    else
        SendDestroyBox(box, slot, false);
    return box.kind;
}

/// Also who comes later, or comes back without having taken it.
bool CAI2DropBoxHandler::HasShareIn(std::uint32_t boxId, const CCharacter* player) const {
    const auto shares = m_Shares.find(boxId);
    if (shares == m_Shares.end()) return true;
    const auto share = shares->second.find(GetUserKey(*player));
    return share == shares->second.end() || !share->second;
}

bool CAI2DropBoxHandler::IsUsedUp(const Shares& shares) {
    bool isTaken = false, isWaited = false;
    for (const auto& [user, hasTaken] : shares) isTaken |= hasTaken;
    ForEachPerson(PlaysInMatch, [&](const CCharacter& player) {
        const auto share = shares.find(GetUserKey(player));
        isWaited |= share != shares.end() && !share->second;
    });
    return isTaken && !isWaited;
}

void CAI2DropBoxHandler::ApplySpecialBox(CPlayerObj* player, const GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX& touch) {
    auto* const defender = dynamic_cast<CAI2PlayerController*>(player);
    if (!defender || touch.m_bRemoveOnly) return;
    int fuel = 0;
    ReadScriptValues({{"AI2ShipyardSpecialBox_FuelCharge_ChargeValue", &fuel}});
    defender->AddFuel(fuel);
}

// --- Boxes go

void CAI2DropBoxHandler::Update() {
    RemoveOldBoxes();
    AIDropBoxHandler::Update();
}

/// Also those for which only people have waited who have left.
void CAI2DropBoxHandler::RemoveOldBoxes() {
    if (m_Boxes.empty()) return m_Shares.clear();
    float seconds = 0;
    if (const char* const key = GetSustainTimeKey()) ReadScriptValues({{key, &seconds}});
    const std::uint32_t sustainTime = ToMilliseconds(seconds);
    const std::uint32_t now = g_pServer->Milliseconds();
    std::vector<std::uint32_t> over;
    for (const auto& [id, box] : m_Boxes) {
        const bool isOld = sustainTime > 0 && now - box.spawnStamp >= sustainTime;
        if (isOld || IsUsedUp(m_Shares[id])) over.push_back(id);
    }
    for (const std::uint32_t id : over) RemoveBox(id, kNoPlayer);
    std::erase_if(m_Shares, [this](const auto& entry) { return !m_Boxes.contains(entry.first); });
}

/// All their markers are free for the next ones, also of those that stay.
void CAI2DropBoxHandler::RemoveSpecialBoxes() {
    const auto boxes = m_Boxes;
    AIDropBoxHandler::RemoveSpecialBoxes();
    for (const auto& [id, box] : boxes)
        if (auto* const marker = FindObject<GameStartPoint>(box.spot)) marker->SetBoxOccupied(false);
}

}  // namespace
