// What the manager does in each frame beside calling monsters: corpses, players who join late, dodge zones, and the end
// of a round that nobody fights for any more.

#include "ai/fight_tools.h"
#include "ai/level/event_objects.h"
#include "ai/level/zones.h"
#include "ai/manager/object_manager.h"
#include "ai/manager/spawn_work.h"
#include "ai/server_object.h"
#include "ai/unarmed_hits.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "engine/host_table.h"
#include "player/player_obj.h"
#include "rules/ai_levels.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

// A full pass of UpdateDodgeZoneWeights takes 1 off each weight, so one pass with a player in a
// zone takes 1000 later passes to fade.
constexpr int kPlayerDanger = 1000;
constexpr int kNearDanger = 500;
constexpr float kRepositionInterval = 1;  // seconds

/// The level's clock starts anew while corpses lie there.
bool IsCorpseDue(const AIServerObjectBase& dead) {
    // The order decides: removal at once beats everything, and a monster that destructs waits for
    // its done flag however long the corpse delay is.
    if (const auto* const monster = AsMonster(&dead)) {
        if (monster->m_bRemoveCorpseAtOnce) return true;
        if (monster->m_bDeathDestruct) return monster->m_bDeathDestructDone;
    }
    const float seconds = GetAIRoundClock() - dead.m_fDeathTime;
    // With a death at 300 and a clock restarted to 5, the difference is -295. Without the first
    // test that corpse would lie until the clock had passed 300 again.
    return seconds < 0 || seconds >= dead.GetCorpseDelay();
}

/// Who enters while monsters are there, also somebody of the first players whose level took long to load.
CPlayerObj* FindJoiner(int slot) {
    const UserInfo* const user = GetPresentUser(slot);
    if (!user || user->nTeamNumber == -1 || user->bAIListSent) return nullptr;
    auto* const player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(slot));
    return player && player->m_bFirstUpdateDone && player->m_hClient ? player : nullptr;
}

}  // namespace

float GetAIRoundClock() {
    if (!g_pRoundMgr) return 0;
    return GetGameType() == kGameTypeAI2 ? g_pRoundMgr->m_fRoundPlayTime2 : g_pRoundMgr->m_fRoundPlayTime;
}

// --- The dead

void AIServerObjectManager::UpdateDeadAIObjects() {
    for (std::size_t i = 0; i < m_listDeadAI.size();) {
        AIServerObjectBase* const dead = m_listDeadAI[i];
        if (IsCorpseDue(*dead)) DeleteAIObject(*dead);
        // The next corpse moves into place i after a deletion, so i stays. The old pointer is only
        // compared here, not followed.
        if (i < m_listDeadAI.size() && m_listDeadAI[i] == dead) ++i;  // who is deleted leaves the list
    }
}

// The reset comes last, because the two calls before it still work with the object of the life
// that ends.
void AIServerObjectManager::DeleteAIObject(AIServerObjectBase& object) {
    ReturnAIObject(&object);
    SendAIRemove(&object);
    object.ResetForReuse();
}

void AIServerObjectManager::KillAllAIObjects(BaseClass* attacker, bool includeBoss) {
    for (const int index : GetAIIndices()) {
        AIServerObjectBase* const object = GetAIObject(index);
        // m_bNoKillAll spares a monster even when bosses are included.
        if (!object || !object->m_bAlive || object->m_bNoKillAll || (object->m_bBossHP && !includeBoss)) continue;
        object->Kill(kKilledWithAll, attacker, kDamageUnscaled, kScriptedHit);
    }
}

void AIServerObjectManager::StartKillTimer() {
    // The dead still count in the map until they are returned. Signed arithmetic keeps the
    // difference from wrapping round.
    const int left = static_cast<int>(m_mapAIObjects.size()) - static_cast<int>(m_listDeadAI.size());
    AISpawnWork::KillTimer& timer = m_pWork->m_KillTimer;
    // With 12 in the map, 9 of them dead and a threshold of 5, 3 are left and the timer starts
    // now. Each call starts it anew or stops it; a threshold of 0 can never start it.
    timer.start = left > 0 && left < timer.threshold && g_pRoundMgr ? g_pRoundMgr->m_fRoundPlayTime : 0;
}

void AIServerObjectManager::UpdateKillTimer() {
    const AISpawnWork::KillTimer& timer = m_pWork->m_KillTimer;
    if (timer.threshold == 0 || timer.start == 0 || !g_pRoundMgr) return;
    // A start of 100 and a duration of 60 let the kill happen once the round time is past 160.
    // Bosses die too, and nobody is named as attacker.
    if (g_pRoundMgr->m_fRoundPlayTime > timer.start + timer.duration) KillAllAIObjects(nullptr, true);
}

// --- Players who join late

/// Those that wait for their announcement are announced to everybody. The dead would look alive.
void AIServerObjectManager::TellOfMonsters(CPlayerObj& player) {
    const auto isWaiting = [this](const AIServerObjectBase* object) {
        return IsPendingAdd(object) || std::ranges::count(m_listRespawnDelay, object);
    };
    const auto announce = [&](AIServerObjectBase* object) {
        // A waiting monster gets no message of its own here, since the player would receive it
        // twice, but the player is entered with it all the same.
        if (!isWaiting(object)) SendAIAdd(object, player.m_hClient, true);
        object->AddPlayerInfo(&player);
    };
    for (const auto& [index, object] : m_mapAIObjects) {
        if (!object->m_bAlive || !g_pServer->IsReadyOnClients(object->m_hObject)) continue;
        announce(object);
        object->SyncToClient(player.m_hClient);
    }
    for (AIServerObjectBase* const object : m_listDeferredAdd)
        if (g_pServer->IsReadyOnClients(object->m_hObject)) announce(object);
}

void AIServerObjectManager::UpdateJoinedPlayers() {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        CPlayerObj* const player = FindJoiner(slot);
        if (!player) continue;
        TellOfMonsters(*player);
        UserInfo& user = *GetUserInfoSlot(slot);
        // FindJoiner passes over this slot from now on, so the list goes out once.
        user.bAIListSent = true;
        const bool hasHeardOfBoxes = GetGameType() == kGameTypeAI && !user.bJoinedLate;  // by his first update
        if (!hasHeardOfBoxes) SendDropBoxesTo(player->m_hClient, true);
        if (!user.bJoinedLate || !IsAIGameType(GetGameType())) continue;
        const HostRow level = FindCurrentAILevel(*this);
        if (!level) return;
        for (int i = 0; const char* const column : {"default_weapon_0", "default_weapon_1"}) {
            // A -1 leaves the player's weapon as it is. The index still advances, so the second
            // column always fills the second entry.
            if (const int weapon = level.Int(column); weapon != -1) player->m_anDefaultWeapon[i] = weapon;
            ++i;
        }
    }
}

// --- Dodge zones

void AIServerObjectManager::SetDodgeZonePoint(int zone, const LTVector& position, bool flag) {
    // A negative zone becomes a huge unsigned number, so the one range check below rejects it too.
    const std::size_t place = static_cast<std::size_t>(zone);
    if (place >= m_pWork->m_aDodgeZones.size()) return;
    AISpawnWork::DodgeZone& entry = m_pWork->m_aDodgeZones[place];
    entry.registered = true;
    entry.flag = flag;
    entry.position = position;
}

// Null for a zone out of range or never entered. The pointer leads into the table itself, so a
// later SetDodgeZonePoint changes what it shows.
const LTVector* AIServerObjectManager::GetDodgeZonePoint(int zone) const {
    const std::size_t place = static_cast<std::size_t>(zone);
    if (place >= m_pWork->m_aDodgeZones.size() || !m_pWork->m_aDodgeZones[place].registered) return nullptr;
    return &m_pWork->m_aDodgeZones[place].position;
}

void AIServerObjectManager::UpdateDodgeZoneWeights(int zone) {
    const CSubAIDodgeZoneMgr& zones = CSubAIDodgeZoneMgr::GetInstance();
    if (!zones.HasZones()) return;
    auto& entries = m_pWork->m_aDodgeZones;
    // Any zone but -1 only raises that one weight; -1 asks for the full pass with fading and
    // players.
    if (zone != -1) {
        if (static_cast<std::size_t>(zone) < entries.size())
            entries[static_cast<std::size_t>(zone)].weight += kNearDanger;
        return;
    }
    for (AISpawnWork::DodgeZone& entry : entries) entry.weight = std::max(entry.weight - 1, 0);
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        const int own = character ? character->FindDodgeZone() : -1;
        if (own < 0 || own >= std::ssize(entries)) continue;
        entries[static_cast<std::size_t>(own)].weight += kPlayerDanger;
        // As long as the zone table, since both share their index. An entry that is still -1 after
        // the call was not marked.
        std::array<int, 19> marks;
        marks.fill(-1);
        zones.MarkNearZones(own, marks);
        for (std::size_t i = 0; i < marks.size(); ++i)
            if (marks[i] != -1) entries[i].weight += kNearDanger;
    }
}

/// Any client can ask for it at any time.
bool AIServerObjectManager::RepositionAIObjects() {
    const float now = g_pServer->GameTime();
    // The result is true during the wait as well, so it doesn't tell whether monsters were sent.
    if (now < m_pWork->m_fRepositionTime) return true;
    m_pWork->m_fRepositionTime = now + kRepositionInterval;
    for (const int index : GetAIIndices()) {
        auto* const monster = AsMonster(GetAIObject(index));
        // Whoever isn't a monster, or chooses a zone without a point, keeps its present way.
        const LTVector* const point = monster ? GetDodgeZonePoint(monster->ChooseZone()) : nullptr;
        if (!point) continue;
        // Only x and z come from the zone. The height is the monster's own, lowered by
        // kMonsterHeight, from which FindGroundPoint then looks for the ground.
        const LTVector place{point->x, monster->CCharacter::GetPosition().y - kMonsterHeight, point->z};
        monster->FollowPath(monster->FindGroundPoint(place, false));
    }
    return true;
}
