// What players and the level do to monsters: blasts, kicks, bodies that run into them, and monsters thrown at players.

#include "ai/fight_tools.h"
#include "ai/manager/body_grid.h"
#include "ai/manager/object_manager.h"
#include "ai/manager/spawn_work.h"
#include "ai/server_object.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/sound_bute.h"
#include "data/weapon_bute.h"
#include "nav/nav_mesh_manager.h"
#include "player/player_obj.h"
#include "protocol/boss.h"
#include "rules/ai_levels.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

constexpr int kBlastWeapon = 654;
constexpr float kMetresPerUnit = 0.01f;

constexpr float kKickReachLoss = 30;
constexpr unsigned kPathTool = 1, kWallTool = 3;  // of the navigation mesh
constexpr int kMoveStateHunt = 1;
constexpr int kInFlight = 1;  // knock state

constexpr int kLongNamedKind = 84;
constexpr std::size_t kLongestSpawnName = 15;

/// Which launch point the name of a spawn tells. The first number is 1.
std::size_t ReadLaunchPoint(const AISpawnWork::EventSpawn& spawn) {
    // The number follows 8 characters for the long kind and 7 for others; a shorter name leaves no
    // digits, and the minimum keeps substr from throwing. For a short kind, 3 gives index 2, while
    // 0 or no digits count as 10 and give index 9. Whatever is still outside 1 to 10 gives index
    // 0, so the result always fits the ten launch points.
    const bool isLong = spawn.sourceAIKind == kLongNamedKind;
    const std::string_view name = spawn.name;
    const std::string_view digits = name.substr(std::min<std::size_t>(isLong ? 8 : 7, name.size()));
    int number = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (number == 0 && !isLong) number = 10;
    return number >= 1 && number <= 10 ? static_cast<std::size_t>(number - 1) : 0;
}

/// One of those who live, or the last one who is there.
const CCharacter* PickVictim() {
    // If nobody lives, the character in the highest filled slot is taken; null comes back only
    // when all these slots are empty.
    std::vector<const CCharacter*> alive;
    const CCharacter* last = nullptr;
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        const CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        if (!character) continue;
        last = character;
        if (character->m_bAlive) alive.push_back(character);
    }
    // The test for an empty list comes first, as the remainder would otherwise divide by zero.
    return alive.empty() ? last : alive[static_cast<std::size_t>(Rand()) % alive.size()];
}

void SendCatapultSound(const LTVector& position) {
    const std::optional<std::int16_t> sound = FindSound("AI_3SkillEject");
    // A missing sound drops the notice, but the throw has already been made by then.
    if (!sound) return;
    const MessageWriter notice =
        Pack(MSG_SC_PLAY_CATAPULT_SOUND,
             GAMEPROTO_SC_PLAY_CATAPULT_SOUND{.m_nSound = static_cast<std::uint16_t>(*sound), .m_vPosition = position});
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character && !character->IsComputerPlayer())
            g_pServer->SendToClient(notice, GetClientOf(character), Delivery::Guaranteed);
}

/// Clients may say anything.
bool IsNearLevel(const LTVector& point) {
    // The level's box grows by this much on each side: a point 4000 units outside still passes,
    // one 6000 outside doesn't.
    constexpr LTVector kMargin{5000, 5000, 5000};
    LTVector minimum, maximum;
    g_pServer->WorldBounds(minimum, maximum);
    return IsPointInBox(point, minimum - kMargin, maximum + kMargin);
}

bool IsKicked(const CPlayerObj& player, const LTVector& from, const LTVector& forward, const LTVector& target) {
    // A range of 150 reaches 120 units. The comparison uses squares and so needs no root. The
    // angle counts from straight ahead to either side, so the whole cone is twice as wide.
    const float reach = player.m_fRoundKickRange - kKickReachLoss;
    const LTVector way = target - from;
    return VectorLengthSqr(way) <= reach * reach && AngleBetween(forward, Normalized(way)) <= player.m_fRoundKickAngle;
}

}  // namespace

bool AIServerObjectManager::FindAIObjectsInSphere(std::vector<AIServerObjectBase*>& out, const LTVector& centre,
                                                  float radius, std::uint32_t mask) {
    out.clear();
    for (const HOBJECT found : g_pServer->ObjectsInSphere(centre, radius, mask))
        if (AIServerObjectBase* const object = GetAIObjectByHandle(found)) out.push_back(object);
    // These come in whatever their distance or mask. The two searches aren't merged, so a monster
    // found by both stands in the list twice.
    for (const int index : m_setHitKinds)
        if (AIServerObjectBase* const object = GetAIObject(index)) out.push_back(object);
    return !out.empty();
}

void AIServerObjectManager::ApplyWeaponBlastToAIObjects(const LTVector& position) {
    const WeaponBute* const weapon = GetWeaponBute(kBlastWeapon);
    if (!weapon) return;
    const int gameType = GetGameType();
    // The racing factor scales distances.
    const float loss =
        GetWeaponDamageValue(weapon, gameType, WeaponValue::DistanceFactor) / RuleHook_GetRacingFactor63();
    const float damage = GetWeaponDamageValue(weapon, gameType, WeaponValue::Damage);
    for (const int index : GetAIIndices()) {
        AIServerObjectBase* const object = GetAIObject(index);
        // An earlier hit in this loop may have killed or removed this one.
        if (!object || !object->m_bAlive) continue;
        const float metres = VectorDistance(object->GetPosition(), position) * kMetresPerUnit;
        // The loss is a share per metre. With a damage of 100 and a loss of 0.2, a monster 250
        // units away is 2.5 metres off and takes 100 * (1 - 0.5) = 50. From 5 metres on the amount
        // is held at 0 and never turns negative, though the hit is still sent.
        DamageStruct{.m_vSourcePos = position,
                     .m_fDamageAmount = damage * std::max(1 - metres * loss, 0.0f),
                     .m_tWeaponType = kBlastWeapon}
            .Send({}, object->m_hObject, true);
    }
}

void AIServerObjectManager::MoveFirstAIObjectTo(const LTVector& position) {
    LTVector minimum, maximum;
    g_pServer->WorldBounds(minimum, maximum);
    if (m_mapAIObjects.empty() || !IsPointInBox(position, minimum, maximum)) return;  // outside it would die
    // The map is sorted, so this is the lowest AI index in play.
    AIServerObjectBase* const first = m_mapAIObjects.begin()->second;
    g_pServer->SetPosition(first->m_hObject, position);
    // The path was laid from the old place and doesn't fit the new one.
    if (auto* const monster = AsMonster(first)) monster->ClearPath();
}

void AIServerObjectManager::StartGroupEvent(int dropIndex) {
    // Without this, -1 would match monsters whose own node id is -1.
    if (dropIndex == -1) return;
    for (const int index : GetAIIndices()) {
        auto* const monster = AsMonster(GetAIObject(index));
        if (!monster || monster->m_nSpawnNodeId != dropIndex) continue;
        monster->StartLifeTimer();
        monster->m_bSpawnFalling = true;
        monster->LoadDropFlag();
    }
}

// --- Bodies that meet

void AIServerObjectManager::StepBodies(float seconds) {
    // This walks the map itself, so nothing called in the loop may add or remove monsters.
    for (const auto& [index, object] : m_mapAIObjects) {
        auto* const monster = AsMonster(object);
        if (!monster) continue;
        AIBody& body = monster->m_Body;
        // Living monsters take their position from the engine before the push is worked out; a
        // dead one keeps what its body last held.
        if (monster->m_bAlive) g_pServer->GetPosition(monster->m_hObject, body.vPosition);
        if (!body.bPushed) continue;
        body.Advance(seconds);
        // A push lasts for one step: the next one needs the flag set again.
        body.bPushed = false;
        monster->m_eMoveState = kMoveStateHunt;
    }
}

void AIServerObjectManager::QueryBodyGrid(const LTVector& position, const LTVector& direction, float speed,
                                          float seconds, CPlayerObj* player) {
    // The tool mode is shared state of the navigation mesh. It must be back on kPathTool at the
    // end, so don't return early in between.
    g_pNavMeshManager->SetToolMode(kWallTool, 0);
    if (RuleHook_RacingHook74(player))  // he is boosting
        ResolveTackleKills(*this, position, direction, speed, player);
    else if (m_pBodyGrid)
        m_pBodyGrid->ResolveTackle(position, direction, speed, seconds, player);
    g_pNavMeshManager->SetToolMode(kPathTool, 0);
}

void AIServerObjectManager::QueueBodyKill(AIServerObject* object, CPlayerObj* player) {
    std::vector<AISpawnWork::BodyKill>& kills = m_pWork->m_vecBodyKills;
    const int index = object->GetAIIndex();
    // The first player to run into a monster gets the kill; later ones are ignored until the queue
    // is flushed. The slot is kept together with the object, so that the flush can notice when
    // someone else has taken the slot.
    if (std::ranges::find(kills, index, &AISpawnWork::BodyKill::aiIndex) == kills.end())
        kills.push_back({index, player->m_hObject, player->tCharacterIndex});
}

void AIServerObjectManager::FlushQueuedKills() {
    std::vector<AISpawnWork::BodyKill>& kills = m_pWork->m_vecBodyKills;
    // Sorting makes the order of hits depend on the AI indices and not on who ran into what first.
    std::ranges::sort(kills, {}, &AISpawnWork::BodyKill::aiIndex);
    for (std::size_t i = 0; i < kills.size(); ++i) {
        // The entry is copied and the loop goes by index because a hit may queue more kills, and a
        // growing vector would invalidate references and iterators.
        const AISpawnWork::BodyKill kill = kills[i];
        AIServerObjectBase* const object = GetAIObject(kill.aiIndex);
        const CCharacter* const player = g_pCharacterMgr->GetCharacter(kill.slot);
        // Time has passed since the kill was queued: the monster may be dead or gone, and the slot
        // may be empty or hold another player's object.
        if (!object || !object->m_bAlive || !player || player->m_hObject != kill.player) continue;
        auto* const monster = AsMonster(object);
        // An ordinary monster gets damage worked out from its health so that it dies. One with an
        // active rule, or an object that isn't a monster, gets a plain body hit with no amount set
        // here.
        if (monster && !monster->m_bRuleActive)
            SendFatalHit(*monster, kill.player,
                         {.m_fDamageAmount = GetFatalDamage(object->m_nHealth), .m_eDamageType = kDamageDeadlyBody});
        else
            DamageStruct{.m_tWeaponType = 0, .m_eDamageType = kDamageBody}.Send(kill.player, object->m_hObject, true);
    }
    kills.clear();
}

void AIServerObjectManager::ApplyRoundKick(CPlayerObj* player) {
    LTRotation rotation;
    g_pServer->GetRotation(player->m_hObject, rotation);
    // Place and direction are read once, so all monsters are measured against the same kick.
    const LTVector from = player->GetPosition(), forward = GetRotationForward(rotation);
    for (const int index : GetAIIndices()) {
        auto* const monster = AsMonster(GetAIObject(index));
        // A monster already flying from a knock can't be kicked again until it leaves that state.
        if (!monster || !monster->m_bAlive || monster->m_eKnockState == kInFlight) continue;
        if (!IsKicked(*player, from, forward, monster->CCharacter::GetPosition())) continue;
        DamageStruct{
            .m_fDamageAmount = player->m_fRoundKickDamage, .m_tWeaponType = 0, .m_eDamageType = kDamageRoundKick}
            .Send(player->m_hObject, monster->m_hObject, true);
        ++player->m_nRoundKickHits;
    }
}

// --- Monsters that an event throws

void AIServerObjectManager::SetClientParams(const GAMEPROTO_CS_GET_EVENT_SOCKET& message) {
    // This flag opens LaunchEventSpawns; queued throws wait until it is set.
    m_bClientParamsSet = true;
    m_avLaunchPoints = message.m_vSockets;
}

void AIServerObjectManager::QueueEventSpawn(int kind, AIServerObjectBase* source, AIServerObject* object, float degrees,
                                            float rate, std::string_view name) {
    if (!object) return;
    // The entry may wait for many frames, so it holds handles and not pointers. Without a source
    // the kind is 0, and the name is then read as a short one.
    m_pWork->m_vecEventSpawns.push_back({.kind = kind,
                                         .source = source ? source->m_hObject : HOBJECT{},
                                         .sourceAIKind = source ? source->GetAIKind() : 0,
                                         .object = object->m_hObject,
                                         .degrees = degrees,
                                         .rate = rate,
                                         .name = std::string(name.substr(0, kLongestSpawnName))});
}

/// One a frame, once a client has told from where.
void AIServerObjectManager::LaunchEventSpawns() {
    std::vector<AISpawnWork::EventSpawn>& spawns = m_pWork->m_vecEventSpawns;
    // Once the queue has run empty, the reported points count as used up, and the next throws wait
    // for a new message.
    if (spawns.empty()) m_bClientParamsSet = false;
    if (!m_bClientParamsSet) return;
    // Entries that aren't ready stay in the queue without blocking those behind them. A monster
    // must have been announced and have spawned before it can be thrown.
    const auto ready = std::ranges::find_if(spawns, [this](const AISpawnWork::EventSpawn& spawn) {
        const auto* const object = FindObject<AIServerObject>(spawn.object);
        return spawn.kind == 0 && object && !IsPendingAdd(object) && object->IsSpawned();
    });
    const CCharacter* const victim = ready != spawns.end() ? PickVictim() : nullptr;
    // With nobody to aim at, the entry stays and is tried again in the next frame.
    if (!victim) return;
    // Copied first, because erasing invalidates the iterator.
    const AISpawnWork::EventSpawn spawn = *ready;
    spawns.erase(ready);

    LTRotation rotation;
    LTVector target;
    g_pServer->GetRotation(spawn.source, rotation);
    g_pServer->GetPosition(victim->m_hObject, target);
    // The search above has already found this handle as an AIServerObject, so the cast, which
    // would throw on another class, holds.
    auto& monster = dynamic_cast<AIServerObject&>(*g_pServer->ObjectOf(spawn.object));
    const LTVector& reported = m_avLaunchPoints[ReadLaunchPoint(spawn)];
    // A reported point too far outside the level is replaced by the place where the monster
    // stands.
    const LTVector start = IsNearLevel(reported) ? reported : monster.GetPosition();
    // Rate and degrees lose their fractions towards zero: 12.7 becomes 12 and -3.5 becomes -3.
    monster.WallNaviJump(start, target, rotation, std::trunc(spawn.rate), std::trunc(spawn.degrees));
    SendCatapultSound(start);
}
