/*
 * Gives a weapon its record, its world models and its owner, and carries it through drop and
 * pick-up. Init looks up the record first, since the models and the owner's bonus are read from
 * it. Drop tells the clients, sets a lifetime where the mode wants one, settles the ammunition and
 * gives the weapon away; OnPickedUp names the new holder and ends the drop clock. While a weapon
 * lies there, TickDropLifetime counts updates and HasDropTimeElapsed compares clock times, and
 * each reports the end once.
 */
#include "equipment/weapon.h"

#include "character/character_mgr.h"
#include "character/lookups.h"
#include "character/senders.h"
#include "cheat/checks.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "equipment/weapon_item.h"
#include "player/player_obj.h"
#include "protocol/pickups.h"
#include "protocol/weapon.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::uint32_t kModelFlags = 0x11200002;  // for the clients
// A charging time up to this counts as none, and the weapon gets no sub-weapon for its charge.
constexpr float kShortestCharge = 0.001f;

constexpr std::uint16_t kStaysForever = 0xFFFF;
constexpr std::uint16_t kDropUpdates = 20;
constexpr std::uint16_t kDropUpdatesInAIMode = 360;
constexpr std::uint32_t kDropMillisecondsInAIMode = 180000;

// ---- Models

bool IsOwnerWoman(std::uint8_t owner) {
    const CharacterTypeBute* const type = GetCharacterTypeOfUser(GetUserInfoSlot(owner));
    return type && type->IsWoman;
}

/// Women hold some weapons differently, so that these have a model of their own.
std::string_view ChooseModel(bool isWoman, std::string_view usual, std::string_view womans) {
    return isWoman && !womans.empty() ? womans : usual;
}

ObjectCreateInfo DescribeModel(const WeaponBute& record) {
    // Only the first skin has another version for the AI modes; the other four are shared.
    const bool hasAISkin = record.SpecialWeaponType == kSpecialFirstThrower && IsAIGameType(GetGameType());
    ObjectCreateInfo info{.objectType = ObjectType::Model, .flags = kModelFlags, .position = kInvalidVector};
    info.skins.reserve(5);
    info.renderStyles.reserve(5);
    // Empty names are added too, so that each skin and style keeps its position in the list.
    for (const std::string_view skin :
         {hasAISkin ? record.SkinFileNameAI.View() : record.SkinFileName.View(), record.SkinFileName2.View(),
          record.SkinFileName3.View(), record.SkinFileName4.View(), record.SkinFileName5.View()})
        info.skins.emplace_back(skin);
    for (const std::string_view style :
         {record.RenderStyleFileName.View(), record.RenderStyleFileName2.View(), record.RenderStyleFileName3.View(),
          record.RenderStyleFileName4.View(), record.RenderStyleFileName5.View()})
        info.renderStyles.emplace_back(style);
    return info;
}

HOBJECT CreateModel(const CWeapon& weapon, const ClassDef& itemClass, ObjectCreateInfo& info, std::string_view file) {
    // Init passes the same description for both models, and only the file differs between them.
    info.modelFile = file;
    auto* const item = dynamic_cast<CWeaponItem*>(g_pServer->CreateObject(&itemClass, info));
    // The weapon's record is read below, so it must be set before this call. Without an item
    // object the result is a null handle.
    if (!item) return {};
    item->SetWeapon(weapon);
    item->SetTargetSlot(weapon.m_pRecord->TargetSlot);
    const float size = weapon.m_pRecord->GVModelScale * RuleHook_GetRacingFactor62();  // size of weapon models
    g_pServer->SetScale(item->m_hObject, {size, size, size});
    return item->m_hObject;
}

// ---- On the ground

bool StaysOnGround() {
    // True means that Drop sets no lifetime. Two modes decide by a setting of the room, all others
    // by whether players have one life a round.
    const RoomInfo& room = *GetRoomInfo();
    if (room.nGameType == kGameTypeTeamDeathMatch) return room.nWeaponMode == kRoomNoGuns;
    if (room.nGameType == kGameTypeLimitedWeapons) return room.nWinType == kWinByRounds;
    return HasTrait(room.nGameType, kHasOneLifeARound);
}

}  // namespace

CWeapon::CWeapon() = default;
CWeapon::~CWeapon() { ReleaseWorldObjects(); }

bool CWeapon::SetWeaponId(std::uint16_t weaponId) {
    m_nWeaponId = weaponId;
    const WeaponBute* const record = GetWeaponBute(weaponId);
    if (!record) return false;
    m_pRecord = record;
    if (record->ChargingTime > kShortestCharge) m_nChargeSubWeapon = static_cast<std::uint16_t>(record->SubWeaponIndex);
    // A first value; Init works it out again with the other flag once the models exist.
    m_nBaseReserve = static_cast<std::int16_t>(GetWeaponBaseReserve(*record, false));
    return true;
}

bool CWeapon::Init(std::uint16_t weaponId, std::uint8_t owner) {
    static const ClassDef* itemClass = nullptr;
    // Kept after the first success. As long as the class is not found, each call looks for it
    // again.
    if (!itemClass) itemClass = g_pServer->FindClass("CWeaponItem");
    if (!itemClass || !SetWeaponId(weaponId)) return false;

    const bool isWoman = IsOwnerWoman(owner);
    ObjectCreateInfo info = DescribeModel(*m_pRecord);
    // The woman's version of the main model also needs the options table; the one of the second
    // model below does not.
    m_hWorldObject = CreateModel(*this, *itemClass, info,
                                 ChooseModel(isWoman && g_pServer->GetHostTable(kOptionsTable),
                                             m_pRecord->ModelFileName, m_pRecord->WModelFileName));
    // Set for each type but 0, while only kDoubleMagazine gets a second model.
    m_bDualMag = m_pRecord->DMZType != 0;
    if (m_pRecord->DMZType == kDoubleMagazine)
        m_hAlternateObject = CreateModel(
            *this, *itemClass, info, ChooseModel(isWoman, m_pRecord->ModelFileNameDMZ, m_pRecord->WModelFileNameDMZ));

    m_nBaseReserve = static_cast<std::int16_t>(GetWeaponBaseReserve(*m_pRecord, true));
    m_nThrowMagazine = m_pRecord->ThrowAmmoPerMagazine;
    // After SetWeaponId, because without a record SetOwner returns before it reads the user's
    // bonus and parts.
    SetOwner(owner);
    return true;
}

void CWeapon::SetOwner(std::uint8_t slot) {
    m_nOwner = slot;
    // Cleared before the user is looked up, so that an empty slot leaves no bonus of the previous
    // owner. The loadout is cleared only further down and stays as it was in that case.
    m_bBonusRemoved = false;
    m_nBonusClip = m_nBonusReserve = 0;
    m_anOwnerClassValue = {};
    const UserInfo* const user = GetUserInfoSlot(slot);
    if (!user || !m_pRecord) return;

    // The class is an index into both bonus lists, so one beyond the end leaves the values at
    // zero.
    if (m_pRecord->WeaponClass < user->anItemBonus.size())
        m_anOwnerClassValue = {static_cast<std::uint32_t>(user->anItemBonus[m_pRecord->WeaponClass]),
                               static_cast<std::uint32_t>(user->anAIItemBonus[m_pRecord->WeaponClass])};
    m_anLoadout = {};
    const auto* const player = dynamic_cast<const CPlayerObj*>(g_pCharacterMgr->GetCharacter(slot));
    const int target = m_pRecord->TargetSlot;
    // Bag and target slot are indexes too. Parts exist only for a player with a valid bag and a
    // target slot from 0 to kTargetSlotMelee; anything else keeps the empty loadout.
    if (player && player->m_nBag >= 0 && player->m_nBag < kBagCount && target >= 0 && target <= kTargetSlotMelee)
        m_anLoadout = user->tWeaponState[player->m_nBag][target].tParts;
}

void CWeapon::CopyOwnerState(const CWeapon& other) {
    // These are the fields that SetOwner writes. One that is added there belongs here as well.
    m_nOwner = other.m_nOwner;
    m_bBonusRemoved = other.m_bBonusRemoved;
    m_nBonusClip = other.m_nBonusClip;
    m_nBonusReserve = other.m_nBonusReserve;
    m_anOwnerClassValue = other.m_anOwnerClassValue;
    m_anLoadout = other.m_anLoadout;
}

void CWeapon::ReleaseWorldObjects() {
    // Each handle is emptied before its object is removed, so that a second call, such as the
    // destructor's, finds nothing to remove.
    for (HOBJECT* const object : {&m_hWorldObject, &m_hAlternateObject})
        if (*object) g_pServer->RemoveObject(std::exchange(*object, {}));
    m_pRecord = nullptr;
    SetOwner(kNoPlayer);
    ResetLinks();
}

void CWeapon::PutAway() {
    // The objects live on, unlike in ReleaseWorldObjects: they are moved away and lose touch,
    // gravity and box physics.
    for (const HOBJECT object : {m_hWorldObject, m_hAlternateObject}) {
        g_pServer->SetPosition(object, kInvalidVector);
        g_pCommon->SetFlags(object, FlagWord::Main, 0, kFlagTouch | kFlagGravity | kFlagBoxPhysics);
    }
}

GAMEPROTO_SC_DROPWEAPON CWeapon::GetDropNotice() const {
    GAMEPROTO_SC_DROPWEAPON notice{.m_hObject = m_hWorldObject,
                                   .m_nWeaponHandle = m_nHandle,
                                   .m_nWeaponId = m_nWeaponId,
                                   .m_vPosition = m_vDropPosition,
                                   .m_rRotation = m_rDropRotation,
                                   .m_nValid = m_bDropValid,
                                   .m_nPlayer = m_nDropper};
    // The loadout holds 64 bits for each part, the message only the lower 32.
    std::ranges::transform(m_anLoadout, notice.m_nParts.begin(),
                           [](std::uint64_t part) { return static_cast<std::uint32_t>(part); });
    return notice;
}

void CWeapon::Drop(const LTVector& position, const LTRotation& rotation, bool valid, bool deathDrop) {
    const bool isAIMode = IsAIGameType(GetGameType());
    // In the AI modes a mounted weapon cannot be dropped: nothing changes and no client is told.
    if (isAIMode && IsMountedWeaponIndex(m_nWeaponId)) return;
    // GetDropNotice reads these fields, so they are set before it is sent. The dropper is not set
    // here and must be known before the call.
    m_bDropped = true;
    m_bDeathDrop = deathDrop;
    m_bDropValid = valid;
    m_vDropPosition = position;
    m_rDropRotation = rotation;
    SendToClient(Pack(MSG_SC_DROPWEAPON, GetDropNotice()), {});

    if (isAIMode) {
        m_nDropLifetime = kDropUpdatesInAIMode;
        // At least 1, because 0 means that no drop clock runs.
        m_nDropTime = std::max(g_pServer->Milliseconds(), 1u);
    } else if (!StaysOnGround()) {
        m_nDropLifetime = kDropUpdates;
    }
    // Before ClampAmmo, so that counts which were put back are limited too.
    SaveOrRestoreDropAmmo();
    ClampAmmo();
    FinishReload();
    RecordOwnerBonusWithLinked(true);
    GiveWeaponAway(m_nHandle);
}

void CWeapon::OnPickedUp(std::uint8_t owner, HOBJECT picker) {
    SetWeaponHolderSlotWithLinked(m_nHandle, owner);
    SendToClient(Pack(MSG_SC_PICKUPWEAPON,
                      GAMEPROTO_SC_PICKUPWEAPON{
                          .m_nWeaponHandle = m_nHandle, .m_vPosition = m_vDropPosition, .m_nPlayer = owner}),
                 {});
    // The sound and the remembered weapon need a picker; without one only the holder changes.
    if (picker) SendPlaySound("PickupSomething", picker);
    m_bDropped = false;
    m_nDropTime = 0;
    if (picker && m_nWeaponId != kNoWeapon) {
        auto* const player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(owner));
        if (player && player->IsPlayingPerson()) player->RememberPickedWeaponId(m_nWeaponId);
    }
    AdjustOwnerBonusWithLinked(owner);
    // Saved counts end with the pick-up, so a later drop cannot bring back ammunition from before
    // it.
    m_bAmmoSaved = false;
    m_SavedAmmo = {};
    ClampAmmo();
}

bool CWeapon::TickDropLifetime() {
    // Neither 0 nor kStaysForever is counted down. A lifetime of 20 gives false 19 times and true
    // at the twentieth call; kStaysForever then keeps it from reporting again.
    if (m_nDropLifetime == 0 || m_nDropLifetime == kStaysForever || --m_nDropLifetime > 0) return false;
    m_nDropLifetime = kStaysForever;
    return true;
}

bool CWeapon::HasDropTimeElapsed() {
    // Dropped at 1000, it is first true at 181000, three minutes later. Clearing the time makes
    // the next call false.
    if (m_nDropTime == 0 || g_pServer->Milliseconds() - m_nDropTime < kDropMillisecondsInAIMode) return false;
    m_nDropTime = 0;
    return true;
}

void CWeapon::SaveOrRestoreDropAmmo() {
    const UserInfo* const dropper = GetUserInfoSlot(m_nDropper);
    if (!dropper) return;
    // A dropper with limited ammunition has his counts saved. With infinite ammunition the present
    // counts mean nothing, so saved ones replace them if there are any.
    if (!dropper->bInfiniteAmmo) {
        m_bAmmoSaved = true;
        m_SavedAmmo = {m_nClip, m_nReserve};
    } else if (m_bAmmoSaved) {
        m_nClip = m_SavedAmmo.m_nClip;
        m_nReserve = m_SavedAmmo.m_nReserve;
    }
}
