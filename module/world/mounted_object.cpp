/*
 * Runs a weapon mount from its creation in the level to its use by players. Creation sets the
 * flags and reads the properties; once the level's objects exist, the mount registers for an
 * index, gets its weapon and looks up the two objects that mark the trigger and the weapon's room.
 * From then on object messages take it, release it and switch it on or off, and the clients are
 * told. m_nUser ties these steps together: it holds the user's slot until a release or reset, and
 * CanUse refuses others while that character exists.
 */
#include "world/mounted_object.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "equipment/weapon.h"
#include "modes/arcade/big_head.h"
#include "modes/arcade/sheep.h"
#include "modes/arcade/tagging.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "protocol/object_messages.h"
#include "protocol/world_machines.h"
#include "rules/player_records.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "world/character_box.h"
#include "world/object_property.h"

#include <algorithm>
#include <utility>

namespace {

constexpr PropertyDef kProperties[] = {
    LongInt("MountedType"),
    Text("LocationTrigger", "", kPropertyObject),
    Text("LocationWeapon", "", kPropertyObject),
};

constexpr std::size_t kLongestName = 255;
constexpr LTVector kFarAway{99999, 99999, 99999};  // for a weapon that somebody uses

/// Mutants, ghosts and people in knife rooms have no use for a gun, nor has who is held to another weapon.
bool MayShoot(const CCharacter& character, const CWeapon* gun) {
    if (IsBigHead(&character) || IsGroggy(&character) || HasOnlySheepWeapon(&character)) return false;
    if (character.m_bNano || (IsGhostGameType(GetGameType()) && character.m_bFuryGhost)) return false;
    return !gun || IsWeaponAllowed(gun->m_nWeaponId, character.tCharacterIndex);
}

/// Around an object: `factor` times its size.
Box GetBoxOf(HOBJECT object, float factor) {
    LTVector position, dims;
    g_pServer->GetPosition(object, position);
    g_pPhysics->GetDims(object, dims);
    return BoxAround(position, dims * factor);
}

}  // namespace

REGISTER_CLASS(CMountedObject, kProperties);
REGISTER_CLASS(CMountedMortar, kProperties);

CMountedObject::CMountedObject() = default;
CMountedObject::~CMountedObject() {
    if (CWeapon* const weapon = GetWeapon()) weapon->ReleaseWorldObjects();
    // The manager holds plain pointers, so the mount has to leave its list before it is gone.
    CMountedObjectMgr::GetInstance().Remove(this);
}

std::uint32_t CMountedObject::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::PreCreate) {
        constexpr std::uint32_t kClientFlags = kFlagForClients | kFlagVisible;
        auto& info = *static_cast<ObjectCreateInfo*>(data);
        info.flags = kClientFlags;
        // A mount that doesn't come from the level keeps MountedType 0 and empty names.
        if (value == kCreatedFromLevel) ReadProperties(info);
    } else if (message == EngineMessage::AllObjectsCreated) {
        OnAllObjectsCreated();
    }
    return BaseClass::EngineMessageFn(message, data, value);
}

std::uint32_t CMountedObject::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // The id is in the low byte, but all 32 bits must be read, since the arguments follow them.
    switch (message.ReadBits(32) & 0xFF) {
        case kObjectMessageReset: m_nUser = kNoPlayer; break;
        case kObjectMessageUse: OnUse(sender); break;
        case kObjectMessageRelease: OnRelease(sender, static_cast<std::uint16_t>(message.ReadBits(16))); break;
        case kObjectMessageDisable: Disable(); break;
        case kObjectMessageEnable:
            // Stored before Enable switches a mortar on, because CanUse compares it with the team
            // of whoever asks.
            m_nTeam = static_cast<std::uint8_t>(message.ReadBits(8));
            Enable();
            break;
    }
    return 1;
}

void CMountedObject::ReadProperties(const ObjectCreateInfo& info) {
    m_vPosition = info.position;
    m_rRotation = info.rotation;
    info.Read("MountedType", m_nMountedType);
    ReadText(info, "LocationTrigger", m_sTrigger, kLongestName);
    ReadText(info, "LocationWeapon", m_sWeaponLocation, kLongestName);
}

void CMountedObject::OnAllObjectsCreated() {
    // The index comes first because the messages below carry it. The two lookups have to wait
    // until now, when the named objects exist, and come before SendCreateMessage, which measures
    // them.
    m_nIndex = CMountedObjectMgr::GetInstance().Register(this);
    CreateMountedWeapon();
    m_hTrigger = FindObjectByName(m_sTrigger, m_hObject);
    m_hWeaponLocation = FindObjectByName(m_sWeaponLocation, m_hObject);
    SendCreateMessage();
}

void CMountedObject::SendCreateMessage() {
    // The clients get the trigger at its plain size, while CanUse tests twice that, so somebody
    // just outside the box is still accepted.
    const Box trigger = GetBoxOf(m_hTrigger, 1), weapon = GetBoxOf(m_hWeaponLocation, 1);
    g_pServer->SetCreationMessage(
        m_hObject, Pack(IsMortar() ? MSG_SC_MOUNTED_MORTAR_WEAPON_SITE : MSG_SC_MOUNTED_WEAPON_SITE,
                        GAMEPROTO_SC_MOUNTED_WEAPON_SITE{.m_hMount = m_hObject,
                                                         .m_vTriggerMin = trigger.minimum,
                                                         .m_vTriggerMax = trigger.maximum,
                                                         .m_vWeaponMin = weapon.minimum,
                                                         .m_vWeaponMax = weapon.maximum,
                                                         .m_nIndex = static_cast<std::uint8_t>(m_nIndex),
                                                         .m_nType = static_cast<std::uint8_t>(m_nMountedType)}));
}

// ---- The weapon

void CMountedObject::CreateMountedWeapon() {
    const HostTable* const table = g_pServer->GetHostTable(kMountedWeaponTable);
    // A missing table gives an empty row, so it ends in the same error as an unknown type; the
    // mount then stays without a weapon and OnUse ignores it.
    const HostRow row = table ? table->FindRowById(m_nMountedType) : HostRow{};
    if (!row) {
        PrintLog(PrintLevel::Error, "%s: there is no MountedType %d", g_pServer->ObjectName(m_hObject), m_nMountedType);
        return;
    }
    m_nWeapon = CreateWeapon(static_cast<std::uint16_t>(row.Int("weapon")), kNoPlayer, true, true);
    if (!GetWeapon()) return;
    PlaceWeapon(m_vPosition, !IsMortar());
    SendInit({});
}

CWeapon* CMountedObject::GetWeapon() const { return ::GetWeapon(m_nWeapon); }

void CMountedObject::PlaceWeapon(const LTVector& position, bool show) const {
    const CWeapon* const weapon = GetWeapon();
    if (!weapon) return;
    g_pServer->SetPosition(weapon->m_hWorldObject, position);
    g_pCommon->SetFlags(weapon->m_hWorldObject, FlagWord::Main, show ? kFlagVisible : ObjectFlag{}, kFlagVisible);
}

void CMountedObject::SendInit(HCLIENT client) const {
    const CWeapon* const weapon = GetWeapon();
    SendToClient(Pack(IsMortar() ? MSG_SC_INIT_MOUNTED_MORTAR : MSG_SC_INIT_MOUNTED_WEAPON,
                      GAMEPROTO_SC_INIT_MOUNTED_WEAPON{.m_hMount = m_hObject,
                                                       .m_hWeapon = weapon ? weapon->m_hWorldObject : HOBJECT{},
                                                       .m_rRotation = m_rRotation,
                                                       .m_nIndex = static_cast<std::uint8_t>(m_nIndex)}),
                 client);
}

bool CMountedObject::IsWithinReach(const LTVector& point) const {
    LTVector dims;
    if (!g_pPhysics->GetDims(m_hWeaponLocation, dims)) return false;
    // The box lies around the mount itself; the location object only lends its size.
    const Box reach = BoxAround(m_vPosition, dims * 3);
    return IsPointInBox(point, reach.minimum, reach.maximum);
}

// ---- Users

std::uint32_t CMountedObject::GetUseTime() const { return g_pServer->Milliseconds() - m_nTaken; }

bool CMountedObject::CanUse(const CCharacter& character) const {
    if (character.tCharacterIndex == kNoPlayer || !m_hTrigger || !m_hWeaponLocation) return false;
    if (!MayShoot(character, GetWeapon())) return false;
    // Only mortars are tested for m_bEnabled. It starts as false and just Enable sets it, so an
    // ordinary mount that nobody has switched on would otherwise be of no use.
    if (IsMortar() && !(m_bEnabled && GetTeamRecordOfCharacter(&character) == m_nTeam)) return false;
    if (m_nUser != kNoPlayer) {
        // Its user has left the match, but somebody else may stand at the weapon.
        const Box weapon = GetBoxOf(m_hWeaponLocation, 2);
        const auto isInWay = [&](const CCharacter* other) {
            return other && other != &character && other->m_bAlive && other->IsPlayingPerson() &&
                   IsObjectInBox(other->m_hObject, weapon);
        };
        // A user whose character still exists blocks the mount wherever he stands. If he is gone,
        // m_nUser is stale, and only another living person within twice the weapon's room is in
        // the way; the player who asks doesn't count.
        if (g_pCharacterMgr->GetCharacter(m_nUser) || std::ranges::any_of(g_pCharacterMgr->GetSlots(), isInWay))
            return false;
    }
    return IsObjectInBox(character.m_hObject, GetBoxOf(m_hTrigger, 2));
}

// A refusal by CanUse is answered too, with nobody as the user. A missing character or weapon, or
// a player who already has a mount, gets no answer from here.
void CMountedObject::OnUse(HOBJECT sender) {
    CCharacter* const character = FindCharacterById(sender);
    const CWeapon* const weapon = GetWeapon();
    if (!character || !weapon) return;
    // One mount for each player: this also catches a repeated request from the user of this mount.
    if (CMountedObjectMgr::GetInstance().FindByUser(character->tCharacterIndex)) {
        PrintLog(PrintLevel::Information, "Invalid trigger from CMountedObject charID: %d", character->tCharacterIndex);
        return;
    }
    const bool isGranted = CanUse(*character);
    if (isGranted) {
        m_nUser = character->tCharacterIndex;
        m_nTaken = g_pServer->Milliseconds();
        GiveTo(*character, *weapon);
        TechCardHook_OnMountWeapon(sender);
    }
    SendUser(isGranted, isGranted ? m_nUser : kNoPlayer);
}

// The world weapon goes out of sight while the character holds it, and OnRelease brings it back.
// CMountedMortar overrides this, since its weapon is hidden anyway, and passes the shots along.
void CMountedObject::GiveTo(CCharacter& character, const CWeapon& weapon) {
    character.TakeSpecialWeapon(m_hObject, weapon);
    PlaceWeapon(kFarAway, false);
}

// Only the user's own release frees the mount. Anybody else's leaves m_nUser and the weapon alone:
// a mortar then stays silent, an ordinary mount still answers, with ammo and player left at the
// message's defaults.
void CMountedObject::OnRelease(HOBJECT sender, std::uint16_t ammo) {
    const CCharacter* const character = FindCharacterById(sender);
    if (!character) return;
    GAMEPROTO_SC_RELEASE_MOUNTED_WEAPON_ACK ack{.m_nIndex = static_cast<std::uint8_t>(m_nIndex)};
    if (character->tCharacterIndex == m_nUser) {
        ack.m_nAmmo = ammo;
        ack.m_nPlayer = std::exchange(m_nUser, kNoPlayer);
        PlaceWeapon(m_vPosition, !IsMortar());
    } else if (IsMortar()) {
        return;
    }
    SendToClient(Pack(MSG_SC_RELEASE_MOUNTED_WEAPON_ACK, ack), {});
}

void CMountedObject::SendUser(bool granted, std::uint8_t user) const {
    SendToClient(Pack(MSG_SC_USE_MOUNTED_WEAPON_ACK,
                      GAMEPROTO_SC_MOUNTED_WEAPON_SITE_ACK{.m_bGranted = granted,
                                                           .m_nIndex = static_cast<std::uint8_t>(m_nIndex),
                                                           .m_nType = static_cast<std::uint8_t>(m_nMountedType),
                                                           .m_nPlayer = user}),
                 {});
}

void CMountedObject::AnnounceUser() const { SendUser(true, m_nUser); }

// ---- Some modes switch mounts off and on

void CMountedObject::Disable() {
    const CWeapon* const weapon = GetWeapon();
    if (!weapon) return;
    // Position and m_nUser stay as they are: hiding the weapon doesn't end its use on the server.
    g_pCommon->SetFlags(weapon->m_hWorldObject, FlagWord::Main, 0, kFlagVisible);
    m_bEnabled = false;
    SendEnableState({}, m_nUser);
}

// A mortar's user from before the last Disable has to return his weapon first, because Disable
// left him in m_nUser. The test of m_bEnabled keeps a repeated Enable from taking the mortar from
// its present user.
void CMountedObject::Enable() {
    if (IsMortar()) {
        // Who hasn't got up since his team has lost it does so now.
        if (CCharacter* const user = m_bEnabled ? nullptr : g_pCharacterMgr->GetCharacter(m_nUser))
            user->ReturnSpecialWeapon();
    } else {
        const CWeapon* const weapon = GetWeapon();
        if (!weapon) return;
        g_pCommon->SetFlags(weapon->m_hWorldObject, FlagWord::Main, kFlagVisible, kFlagVisible);
    }
    m_bEnabled = true;
    SendEnableState({}, m_nUser);
}

// The user is an argument because a mortar's Disable reports kNoPlayer while m_nUser may still
// hold a slot.
void CMountedObject::SendEnableState(HCLIENT client, std::uint8_t user) const {
    SendToClient(
        Pack(MSG_SC_ENABLE_MOUNTED_WEAPON,
             GAMEPROTO_SC_ENABLE_MOUNTED_WEAPON{
                 .m_nIndex = static_cast<std::uint16_t>(m_nIndex), .m_bEnabled = m_bEnabled, .m_nPlayer = user}),
        client);
}
