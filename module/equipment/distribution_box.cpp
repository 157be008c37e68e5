/*
 * Puts supply boxes on the map at timed intervals and hands the bonus to the player who takes one.
 * A box's kind and its place are drawn at random from two pools, and a draw removes the entry from
 * its pool. Init or InitVazu6 must run after the start points are loaded, because they number the
 * free places and restart the timer; from then on Update or UpdateVazu6 spawns boxes when the
 * interval is over. PickUpBox returns the place to its pool, but not the kind. Clients get a
 * message when a box appears and when it is taken.
 */
#include "equipment/distribution_box.h"

#include "character/character_mgr.h"
#include "data/distribution_box_bute.h"
#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "data/vazu6_rule.h"
#include "protocol/pickups.h"
#include "protocol/sender_notices.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <numeric>
#include <string>
#include <utility>

namespace {

constexpr int kHighestId = 10'000;
constexpr int kFarthestDraw = 1000;
constexpr int kPlayersForOneBox = 8;
constexpr int kNone = -1;

constexpr std::uint32_t kInterval = 50'000;
constexpr std::uint32_t kExpansionInterval = 25'000;

/// What a box gives ("BonusType").
enum BonusType { kWeaponBonus = 1, kAmmoBonus = 2, kCallersBonus = 3 };

struct FileName {
    int mapRuleType;
    std::string_view prefix;
};
constexpr FileName kFileNames[] = {{kMapRuleNano3, "NANO3_BoxStartPoint_"},
                                   {kMapRuleZeda4Expansion, "ZEDA4_BoxStartPoint_"},
                                   {kMapRuleZeda4, "NANO5_BoxStartPoint_"},
                                   {kMapRuleVazu6, "VAZU6_BoxStartPoint_"}};

// Neither Reset nor StartAnew sets this back, so the numbers run on from one match to the next.
int g_nNextId = 0;

// Without a row for the rule the answer is kNoWeapon.
std::uint16_t GetVazu6Weapon() {
    const HostRow rule = GetVazu6Rule();
    return rule ? static_cast<std::uint16_t>(rule.Int("box_weapon")) : kNoWeapon;
}

// Draws without putting back: the entry is erased, so a number that is in the list three times can
// come up three times. An empty list gives kNone, which callers must check before they use the
// result.
int TakeRandom(std::vector<int>& numbers) {
    if (numbers.empty()) return kNone;
    // The index ends at 1000, so in a longer list the entries behind it come up only after earlier
    // ones are gone. With 100 entries the cap changes nothing: a Rand() of 257 takes index 57.
    const auto drawn = numbers.begin() + std::min(Rand() % static_cast<int>(numbers.size()), kFarthestDraw);
    const int number = *drawn;
    numbers.erase(drawn);
    return number;
}

// An empty client handle sends to everybody. A box without a definition is not announced, since
// its kind comes from there.
void SendBox(const CDistributionBox& box, const LTVector& position, const LTRotation& rotation, HCLIENT client) {
    const DistributionBoxBute* const definition = GetDistributionBoxBute(box.m_nDefinition);
    if (!definition) return;
    SendToClient(Pack(MSG_SC_DISTRIBUTIONBOX_RESPAWN,
                      GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN{.m_nBoxId = box.m_nId,
                                                           .m_vPosition = position,
                                                           .m_rRotation = rotation,
                                                           .m_nKind = static_cast<std::uint8_t>(definition->BoxType)}),
                 client);
}

// Goes to all clients. If the definition can't be found the kind is sent as 0, so the box still
// disappears for them.
void SendEnd(const CDistributionBox& box, std::uint8_t player) {
    const DistributionBoxBute* const definition = GetDistributionBoxBute(box.m_nDefinition);
    SendToClient(Pack(MSG_SC_DESTROY_DISTRIBUTIONBOX,
                      GAMEPROTO_SC_DESTROY_DISTRIBUTIONBOX{
                          .m_nBoxId = box.m_nId, .m_nKind = definition ? definition->BoxType : 0, .m_nPlayer = player}),
                 {});
}

BoxResult GiveAmmo(CCharacter& character) {
    character.RefillWeaponSlot(kTargetSlotPrimary);
    return BoxResult::Ammo;
}

/// Heroes keep their weapon. Mutants and the human boss get nothing.
BoxResult Open(const DistributionBoxBute& box, std::uint8_t slot) {
    const bool isVazu6 = GetGameType() == kGameTypeVazu6;
    CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    if (!character || !character->IsAlive() || character->m_bNano || character->m_bHumanBoss) return BoxResult::Nothing;
    // This tests BoxType, while the switch below goes by BonusType; in this mode a box needs a
    // fitting value in both to give something.
    if (isVazu6 && !IsOneOf(box.BoxType, 0, 1)) return BoxResult::Nothing;

    switch (box.BonusType) {
        case kWeaponBonus:
            if (character->m_bHero) return GiveAmmo(*character);
            character->GiveWeapon(isVazu6 ? GetVazu6Weapon() : box.WeaponType);
            return BoxResult::Weapon;
        case kAmmoBonus: return GiveAmmo(*character);
        // Nothing is handed out here: ByCaller leaves the bonus to whoever called PickUpBox.
        // Heroes get ammunition at once instead.
        case kCallersBonus:
            if (isVazu6) return BoxResult::Nothing;
            return character->m_bHero ? GiveAmmo(*character) : BoxResult::ByCaller;
        default: return BoxResult::Nothing;
    }
}

}  // namespace

bool IsWithinReach(CCharacter& player, const CDistributionBox& box) {
    constexpr float kReach = 400;  // over the ground
    // Height doesn't count, and a distance of exactly 400 is still within reach.
    return HorizontalDistance(player.GetPosition(), box.m_vPosition) <= kReach;
}

CDistributionBoxMgr& CDistributionBoxMgr::Instance() {
    static CDistributionBoxMgr manager;
    return manager;
}

bool CDistributionBoxMgr::LoadBoxStartPoints() {
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    if (!map) return false;
    // Map rules that are not in the list use the plain prefix.
    const auto special = std::ranges::find(kFileNames, map->MapRuleType, &FileName::mapRuleType);
    std::string name(special != std::end(kFileNames) ? special->prefix : "BoxStartPoint_");
    name += map->MapFileName.View();
    // A map file "town.dat" becomes "BoxStartPoint_town". Without a dot rfind gives npos, which
    // min turns into the size, so erase removes nothing; npos itself would make it throw.
    name.erase(std::min(name.rfind('.'), name.size()));  // map files have another ending than their tables
    ::LoadBoxStartPoints("rez\\butes\\" + name + ".ltc", GetShellMapOffset());
    return true;
}

// ---- Start of a match

void CDistributionBoxMgr::Init(bool keepPool) {
    StartAnew();
    // With keepPool the kinds that are left from before stay in the pool, so the draws go on where
    // they stopped.
    if (!keepPool) FillKindPool();
    const int gameType = GetGameType();
    if (gameType != kGameTypeVazu6)
        m_nSpawnInterval = gameType == kGameTypeZeda4Expansion ? kExpansionInterval : kInterval;
}

void CDistributionBoxMgr::InitVazu6() {
    constexpr int kShieldBox = 4;
    StartAnew();
    SetVazu6Interval("first_box_delay");
    // The pool gets 100 kinds: 46 shield boxes and 27 each of 1 and 0. The first draw is thus a
    // shield box in 46 of 100 cases.
    m_KindPool.assign(46, kShieldBox);
    for (int pair = 0; pair < 27; ++pair) m_KindPool.insert(m_KindPool.end(), {1, 0});
}

// Forgets everything without a message to the clients; StartAnew is the one that announces the end
// of standing boxes.
void CDistributionBoxMgr::Reset() {
    m_Boxes.clear();
    m_KindPool.clear();
    m_UsedStartPoints.clear();
    m_FreeStartPoints.clear();
}

void CDistributionBoxMgr::StartAnew() {
    // The map is emptied before the messages go out, and the loop runs over the old content that
    // exchange returns.
    for (const auto& [id, box] : std::exchange(m_Boxes, {})) SendEnd(box, kNoPlayer);
    RestartTimer();
    m_UsedStartPoints.clear();
    m_FreeStartPoints.resize(static_cast<std::size_t>(GetBoxStartPointCount()));
    // All places are free again: with 4 start points the list is 0, 1, 2, 3.
    std::iota(m_FreeStartPoints.begin(), m_FreeStartPoints.end(), 0);
}

void CDistributionBoxMgr::FillKindPool() {
    m_KindPool.clear();
    // A definition at index 2 with a count of 3 adds 2, 2, 2. A negative count adds nothing.
    for (int index = 0; index < GetDistributionBoxCount(); ++index)
        if (const DistributionBoxBute* const definition = GetDistributionBoxBute(index))
            m_KindPool.insert(m_KindPool.end(), static_cast<std::size_t>(std::max(definition->NumberOfDistribution, 0)),
                              index);
}

// ---- New boxes

void CDistributionBoxMgr::Update() {
    if (GetGameType() != kGameTypeZeda4) SpawnInTime();
}

void CDistributionBoxMgr::UpdateVazu6() {
    // The delay for the first boxes holds until they have come; after that the regular interval
    // takes over.
    if (SpawnInTime()) SetVazu6Interval("box_interval");
}

bool CDistributionBoxMgr::SpawnInTime() {
    const std::uint32_t now = g_pServer->Milliseconds();
    // The unsigned difference stays right when the millisecond clock wraps around to 0.
    m_nSpawnTime += now - m_nLastClock;
    m_nLastClock = now;
    if (m_nSpawnTime < m_nSpawnInterval) return false;
    // Up to 8 players get one box at a time, 9 or more get two.
    SpawnBoxes(CountPlayers(PlaysInMatch) <= kPlayersForOneBox ? 1 : 2);
    // Time beyond the interval is dropped, not carried over to the next boxes.
    RestartTimer();
    return true;
}

void CDistributionBoxMgr::RestartTimer() {
    m_nSpawnTime = 0;
    m_nLastClock = g_pServer->Milliseconds();
}

/// Without the rule's table it stays as it is.
void CDistributionBoxMgr::SetVazu6Interval(const char* column) {
    if (const HostRow rule = GetVazu6Rule()) m_nSpawnInterval = ToMilliseconds(rule.Real(column));
}

bool CDistributionBoxMgr::SpawnBoxes(int count) {
    for (int i = 0; i < count; ++i) {
        const int kind = TakeRandom(m_KindPool);
        // An empty pool ends the round of spawning: it is filled again from the table, and boxes
        // come from it at the next call. The help message is left out then.
        if (kind == kNone) {
            FillKindPool();
            return true;
        }
        const int place = TakeRandom(m_FreeStartPoints);
        // With every place taken the drawn kind is used up without a box.
        if (place == kNone) continue;
        m_UsedStartPoints.push_back(place);
        const BoxStartPoint* const start = GetBoxStartPoint(place);
        if (start && GetDistributionBoxBute(kind))
            SendBox(AddBox(kind, place, start->m_vPosition), start->m_vPosition, start->m_rRotation, {});
    }
    SendMessage51Simple(kHelpBoxes, 0, 0);
    return false;
}

void CDistributionBoxMgr::SpawnBoxAt(int definition, const LTVector& position, const LTRotation& rotation,
                                     std::span<const HCLIENT> clients) {
    if (!GetDistributionBoxBute(definition)) return;
    // Such a box has no start point, so it takes no place from the pool and gives none back.
    const CDistributionBox& box = AddBox(definition, kNone, position);
    if (clients.empty()) SendBox(box, position, rotation, {});
    for (const HCLIENT client : clients)
        if (client) SendBox(box, position, rotation, client);
}

/// Numbers begin again at 0 some time; a box that still stands keeps its own.
const CDistributionBox& CDistributionBoxMgr::AddBox(int definition, int startPoint, const LTVector& position) {
    int id;
    // Skips numbers of boxes that still stand. The size test ends the search once all 10001
    // numbers from 0 to 10000 are taken, which would otherwise loop forever.
    do {
        id = g_nNextId;
        g_nNextId = id < kHighestId ? id + 1 : 0;
    } while (m_Boxes.contains(id) && std::ssize(m_Boxes) <= kHighestId);
    return m_Boxes[id] = {id, definition, startPoint, position};
}

// ---- Players

BoxResult CDistributionBoxMgr::PickUpBox(int id, std::uint8_t slot) {
    const auto found = m_Boxes.find(id);
    if (found == m_Boxes.end()) return BoxResult::Nothing;
    // A copy, because erase destroys the entry and the box is needed until the end. It is gone
    // even if the player gets nothing.
    const CDistributionBox box = found->second;
    m_Boxes.erase(found);
    std::erase(m_UsedStartPoints, box.m_nStartPoint);
    if (GetBoxStartPoint(box.m_nStartPoint)) m_FreeStartPoints.push_back(box.m_nStartPoint);

    const DistributionBoxBute* const definition = GetDistributionBoxBute(box.m_nDefinition);
    const BoxResult result = definition ? Open(*definition, slot) : BoxResult::Nothing;
    SendEnd(box, slot);
    return result;
}

void CDistributionBoxMgr::SendAllBoxes(HCLIENT client) {
    // The rotation isn't kept in the box, so it is read from the start point; boxes without one
    // are skipped.
    for (const auto& [id, box] : m_Boxes)
        if (const BoxStartPoint* const start = GetBoxStartPoint(box.m_nStartPoint))
            SendBox(box, start->m_vPosition, start->m_rRotation, client);
}

CDistributionBox* CDistributionBoxMgr::FindBox(int id) {
    const auto found = m_Boxes.find(id);
    return found != m_Boxes.end() ? &found->second : nullptr;
}
