/*
 * Collects handles of level objects and a few fixed places, and lets the AI modes search, break or
 * announce them. Handles are resolved anew at each use, so an object may vanish without leaving
 * its list. Boss breakables are split at entry into an ordinary and a hard list by their index,
 * and later calls must pick the same list. Zones are gathered directly in the messages that carry
 * them, ready to be sent to whoever joins.
 */
#include "ai/level/map_object_registry.h"

#include "character/character.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "rules/ai_levels.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "world/breakable.h"
#include "world/breakable_link.h"
#include "world/door.h"
#include "world/object_property.h"

#include <algorithm>

namespace {

constexpr int kFirstHardBoss = 200;
constexpr int kFirstDropPosition = 200;

// False as well when the handle leads to no object of this class.
template <class Object>
bool IsDamageableByAI(HOBJECT handle) {
    const auto* const object = FindObject<Object>(handle);
    return object && object->IsDamageableBy(kDamageableByAI);
}

/// Hurts the players of a match against monsters.
void HurtPlayersIn(const Box& box) {
    // Empty slots and characters without a position are passed over. A player inside gets 50
    // damage from each call, so one who stands in two breaking boxes is hit twice.
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        const CCharacter* const character = GetCharacterInSlot(slot);
        LTVector position;
        if (character && g_pServer->GetPosition(character->m_hObject, position) && IsPointInsideBox(position, box))
            DamageStruct{.m_fDamageAmount = 50, .m_tWeaponType = 0}.Send({}, character->m_hObject);
    }
}

template <class Act>
void ForEachBomb(const std::map<int, HOBJECT>& bombs, Act act) {
    // The loop runs over a copy of the handles, so `act` may change the map.
    std::vector<HOBJECT> handles;
    for (const auto& [index, handle] : bombs) handles.push_back(handle);
    ForEachOf<Breakable>(handles, act);
}

// The list in the message has a fixed room. A zone that no longer fits is logged and left out, and
// the earlier ones stay.
void AddZone(GAMEPROTO_SC_WALLEFFECTZONE_POS& message, const ZoneBox& zone) {
    if (message.m_Zones.size() < message.m_Zones.capacity())
        message.m_Zones.push_back(zone);
    else
        PrintLog(PrintLevel::Error, "The level has more than %d zones of one kind", message.m_Zones.capacity());
}

// Breakables beyond the room of the message are left out without a log entry. Nothing is sent when
// there are no targets.
void SendBossTargets(MessageNumber number, const std::vector<HOBJECT>& breakables, HCLIENT client) {
    GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_POS message;
    ForEachOf<Breakable>(breakables, [&targets = message.m_Targets](const Breakable& breakable) {
        if (targets.size() < targets.capacity())
            targets.push_back({.m_nIndex = static_cast<std::uint16_t>(breakable.GetBossIndex()),
                               .m_Box = {breakable.GetDims(), breakable.GetHomePosition()}});
    });
    if (!message.m_Targets.empty()) SendToClient(Pack(number, message), client);
}

}  // namespace

// A position is the centre of an object: at height 100 with a half height of 90, the feet are at
// 10.
LTVector GetFeet(HOBJECT object) {
    LTVector position, halfExtents;
    g_pServer->GetPosition(object, position);
    g_pPhysics->GetDims(object, halfExtents);
    return position - LTVector{0, halfExtents.y, 0};
}

bool IsWorldTargetAttackable(int type, HOBJECT object) {
    switch (type) {
        case kAITargetBreakable: return IsDamageableByAI<Breakable>(object);
        case kAITargetBreakableLink: return IsDamageableByAI<BreakableLink>(object);
        case kAITargetDoor: return IsDamageableByAI<Door>(object);
        // Kinds after the door need only exist, without a question about damage. A type outside of
        // the range, such as that of an empty record, can't be attacked.
        default: return type > kAITargetDoor && type <= kAITargetLastOther && g_pServer->ObjectOf(object);
    }
}

void CAIMapObjectRegistry::ClearAll() { *this = {}; }

// --- Targets

void CAIMapObjectRegistry::AddAITarget(int kind, BaseClass* object) {
    m_AITargets.push_back({.m_eType = kind, .m_hObject = object->m_hObject});
}

void CAIMapObjectRegistry::RemoveAITarget(BaseClass* object) {
    // Erases every record of the object, whatever its kind.
    std::erase_if(m_AITargets, [=](const AITargetRecord& target) { return target.m_hObject == object->m_hObject; });
}

AITargetRecord CAIMapObjectRegistry::FindNearestAITarget(HOBJECT searcher, float range) const {
    AITargetRecord nearest;
    // Written this way round, the test also turns away a range that is not a number.
    if (!searcher || !(range > 0)) return nearest;
    const LTVector feet = GetFeet(searcher);
    for (const AITargetRecord& target : m_AITargets) {
        if (!IsWorldTargetAttackable(target.m_eType, target.m_hObject)) continue;
        const float distance = VectorDistance(GetFeet(target.m_hObject), feet);
        // Until something is found, a target exactly at the range still counts; after that only a
        // nearer one does. With a range of 500, a target at 500 is taken, a second one at 500 is
        // skipped, and one at 300 replaces the first and shrinks the range to 300.
        if (nearest.m_hObject ? distance >= range : distance > range) continue;  // the first one of several as near
        nearest = target;
        range = distance;
    }
    return nearest;
}

// --- Drop objects

void CAIMapObjectRegistry::AddDropBreakable(Breakable* breakable) { Enter(m_DropBreakables, breakable->m_hObject); }

void CAIMapObjectRegistry::AdvanceDropBreakables() {
    ForEachOf<Breakable>(m_DropBreakables, [](Breakable& breakable) { breakable.BreakDrop(); });
}

bool CAIMapObjectRegistry::IsDropBreakableBroken(int dropIndex) const {
    bool isBroken = false;
    ForEachOf<Breakable>(m_DropBreakables, [&](const Breakable& breakable) {
        // One broken object of the index is enough, even if others of it still stand.
        isBroken |= breakable.GetDropIndex() == dropIndex && !breakable.IsActive();
    });
    return isBroken;
}

LTVector CAIMapObjectRegistry::GetDropBreakablePosition(int index) const {
    for (const HOBJECT handle : m_DropBreakables)
        if (const auto* const breakable = FindObject<Breakable>(handle);
            breakable && breakable->GetDropIndex() == kFirstDropPosition + index)
            return breakable->GetHomePosition();
    return {};
}

// --- What bosses destroy

void CAIMapObjectRegistry::AddBossBreakable(Breakable* breakable) {
    // Index 199 goes to the ordinary list, 200 to the hard one.
    Enter(breakable->GetBossIndex() >= kFirstHardBoss ? m_HardBossBreakables : m_BossBreakables, breakable->m_hObject);
}

bool CAIMapObjectRegistry::IsBossBreakableNear(int bossIndex, const LTVector& place, float distance) const {
    bool isNear = false;
    ForEachOf<Breakable>(
        bossIndex >= kFirstHardBoss ? m_HardBossBreakables : m_BossBreakables, [&](const Breakable& breakable) {
            // The box grows by the distance on each side: a half extent of 50 and a distance of
            // 100 reach 150 from the centre. At the corners this is farther than the distance
            // itself. Broken objects count too.
            const LTVector reach = breakable.GetDims() + LTVector{distance, distance, distance};
            isNear |= breakable.GetBossIndex() == bossIndex &&
                      IsPointInsideBox(place, BoxAround(breakable.GetHomePosition(), reach));
        });
    return isNear;
}

void CAIMapObjectRegistry::BreakBossBreakables(int bossIndex) {
    ForEachOf<Breakable>(m_BossBreakables, [=](Breakable& breakable) {
        // Objects already broken are skipped, so a repeated call doesn't hurt players at an empty
        // place.
        if (!breakable.IsActive() || breakable.GetBossIndex() != bossIndex) return;
        HurtPlayersIn(BoxAround(breakable.GetHomePosition(), breakable.GetDims()));
        breakable.DestroyByBoss(true);
    });
}

void CAIMapObjectRegistry::BreakHardBossBreakables(int bossIndex, bool flag) {
    ForEachOf<Breakable>(m_HardBossBreakables, [=](Breakable& breakable) {
        // Unlike the ordinary ones, these hurt nobody from here, and DestroyByBoss is also called
        // for those already broken.
        if (breakable.GetBossIndex() == bossIndex) breakable.DestroyByBoss(flag);
    });
}

// --- Bombs

void CAIMapObjectRegistry::AddBombBreakable(int bombIndex, Breakable* breakable) {
    // A new index starts with an empty handle and is filled below. An index whose object is gone
    // goes to the newcomer; a living bomb keeps its place.
    HOBJECT& bomb = m_BombBreakables[bombIndex];
    if (!g_pServer->ObjectOf(bomb)) bomb = breakable->m_hObject;
}

void CAIMapObjectRegistry::DetonateBombBreakables(bool fromRegistry, bool pastLevel) {
    // Only both flags together pass true; one alone works like none.
    ForEachBomb(m_BombBreakables, [=](Breakable& bomb) { bomb.ExplodeBomb(fromRegistry && pastLevel); });
}

void CAIMapObjectRegistry::ArmBombBreakables(int bombIndex, float minimum, float maximum, int level) {
    ForEachBomb(m_BombBreakables, [=](Breakable& bomb) {
        // Bombs of other indices keep their settings.
        if (bomb.GetBombIndex() == bombIndex) bomb.SetBombRespawn(minimum, maximum, level);
    });
}

void CAIMapObjectRegistry::UpdateBombBreakables() {
    ForEachBomb(m_BombBreakables, [](Breakable& bomb) { bomb.UpdateBombRespawn(); });
}

// --- Places

void CAIMapObjectRegistry::AddStrikePosition(int index, const LTVector& position) {
    m_StrikePositions.try_emplace(index, position);
}

LTVector CAIMapObjectRegistry::FindStrikePosition(int index) const {
    const auto found = m_StrikePositions.find(index);
    if (found != m_StrikePositions.end()) return found->second;
    PrintLog(PrintLevel::Error, "Strike Position Find Fail : %d", index);
    // The caller can't tell this from a marker at the origin; only the log shows the difference.
    return {};
}

void CAIMapObjectRegistry::AddDropBoxDestroyZone(const LTVector& halfExtents, const LTVector& position) {
    AddZone(m_DropBoxDestroyZones, {halfExtents, position});
}

void CAIMapObjectRegistry::AddWallEffectZone(const LTVector& halfExtents, const LTVector& position) {
    AddZone(m_WallEffectZones, {halfExtents, position});
}

// --- Messages

void CAIMapObjectRegistry::SendBossDestroyPositions(HCLIENT client) {
    SendBossTargets(MSG_SC_JUMA_BOSSDESTROYPOS, m_BossBreakables, client);
}

void CAIMapObjectRegistry::SendHardBossDestroyPositions(HCLIENT client) {
    SendBossTargets(MSG_SC_JUMA_BOSSDESTROYPOS_HARD, m_HardBossBreakables, client);
}

void CAIMapObjectRegistry::SendDropBoxDestroyZones(HCLIENT client) {
    if (!m_DropBoxDestroyZones.m_Zones.empty())
        SendToClient(Pack(MSG_SC_AI_DROPBOX_DESTROYZONE, m_DropBoxDestroyZones), client);
}

void CAIMapObjectRegistry::SendWallEffectZones() {
    // The empty client handle addresses everybody.
    if (!m_WallEffectZones.m_Zones.empty()) SendToClient(Pack(MSG_SC_WALL_EFFECT_ZONE, m_WallEffectZones), {});
}
