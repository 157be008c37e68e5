// Objects of a level that a player sets going: triggers, mounted weapons, ropes, sensors.

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "equipment/special_weapons.h"
#include "modes/arcade/tagging.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "player/attack.h"
#include "player/player_obj.h"
#include "protocol/combat.h"
#include "protocol/movement.h"
#include "protocol/object_messages.h"
#include "protocol/presence.h"
#include "protocol/weapon.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "world/mounted_object.h"
#include "world/rappel_area.h"
#include "world/trigger.h"

namespace {

constexpr float kLongestSlide = 10;       // seconds
constexpr std::size_t kMostSensors = 32;  // on one monster

// The message carries one set bit. Without a receiver nothing is sent.
void Switch(HOBJECT sender, HOBJECT receiver, ObjectMessage number) {
    if (!receiver) return;
    MessageWriter message = Pack(number);
    message.WriteBits(1, 1);
    g_pServer->SendToObject(message, sender, receiver);
}

/// As often as he likes, but he has to leave the wall before its time begins anew.
void SlideAlong(CPlayerObj& player, int wall, const CRappelArea& area) {
    // -1 means that he isn't at a wall. Only then do the 10 seconds start; a second slide without
    // leaving, or one on the next wall, goes on with what is left.
    if (player.m_nSlidingWall == -1) player.m_fProtectedTime = kLongestSlide;
    player.m_nSlidingWall = wall;
    player.m_bRappelSlide = player.m_fProtectedTime > 0;
    BeginCarry(player, area.GetWay(), kLongestSlide);  // he slides all the same
}

void TakeRope(CPlayerObj& player, int index) {
    CRappelArea* const area = FindRappelArea(index);
    if (!area) return;
    if (!player.m_bAlive || IsGroggy(&player) || !area->IsPlayerInside(player.m_hObject)) {
        // A refusal is settled on both sides: the area lets go of the rope, and the player's
        // rappel ends.
        area->ReleaseRope(player.tCharacterIndex);
        player.EndRappel(index);
        player.m_bRappelSlide = false;
        return;
    }
    if (area->m_bSlidingWall) {
        SlideAlong(player, index, *area);
    } else {
        // Only a rope is taken under a player's index; a sliding wall above is claimed by nobody.
        area->TakeRope(player.tCharacterIndex);
        BeginRope(player, area->GetWay());
    }
    player.OnRappelInteractiveReq(index, area->m_fRopeValue, area->m_bSlidingWall);
}

}  // namespace

void CPlayerObj::OnTrigger(MessageReader message, std::uint32_t objectMessage) {
    // The handle comes with the message, so it is used only if it belongs to a Trigger; other
    // objects are ignored.
    const HOBJECT trigger = message.ReadObject();
    if (FindObject<Trigger>(trigger))  // what it drives isn't for players
        Switch(m_hObject, trigger, static_cast<ObjectMessage>(objectMessage));
}

// ---- Mounted weapons

void CPlayerObj::OnInitMountedWeapon(const GAMEPROTO_CS_INIT_MOUNTED_WEAPON_REQ& request) {
    CMountedObjectMgr& mounts = CMountedObjectMgr::GetInstance();
    // With a weapon handle the manager answers, whichever weapon it is; without one the index
    // picks a single mount, and an unknown index gets no answer.
    if (request.m_hWeapon)
        mounts.SendInitTo(m_hClient);
    else if (CMountedObject* const mount = mounts.GetMount(request.m_nIndex))
        mount->SendInit(m_hClient);
}

void CPlayerObj::OnUseMountedWeapon(const GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ& request) {
    m_bMounted = true;
    const CMountedObject* mount = FindObject<CMountedObject>(request.m_hWeapon);
    // The index counts only without a handle. A handle that isn't a mount leaves null, which ends
    // in ReturnSpecialWeapon.
    if (!request.m_hWeapon) mount = CMountedObjectMgr::GetInstance().GetMount(request.m_nIndex);
    if (mount && request.m_hUser == m_hObject)  // nobody sits down for others
        Switch(m_hObject, mount->m_hObject, kObjectMessageUse);
    else
        ReturnSpecialWeapon();
}

void CPlayerObj::OnReleaseMountedWeapon() {
    m_bMounted = false;
    ReturnSpecialWeapon();
    TechCardHook_OnReleaseMountedWeapon(m_hObject);
}

// ---- Ropes and sliding walls

void CPlayerObj::OnRappelInteractive(const GAMEPROTO_CS_RAPPEL_INTERACTIVE_REQ& request) {
    // A start is ignored while he is on a rope or when it names another player, but the hook below
    // runs for every request.
    if (!request.m_bStart) {
        LetRopeGo(*this);
    } else if (request.m_nPlayer == tCharacterIndex && !m_bOnRappel) {
        TakeRope(*this, request.m_nArea);
    }
    TechCardHook_OnRappelInteract(m_hObject);
}

void CPlayerObj::NoteWhetherHeLeftTheWall() {
    if (m_nSlidingWall == -1) return;
    const CRappelArea* const area = FindRappelArea(m_nSlidingWall);
    // An area that can't be found counts as left. With -1 the next slide gets its full time again.
    if (!area || !area->IsPlayerInside(m_hObject)) m_nSlidingWall = -1;
}

void CPlayerObj::OnRappelVelAndRot(const GAMEPROTO_CS_RAPPEL_VELANDROT& movement) {
    // Only movement on the rope that he holds is relayed; late messages about an earlier one are
    // dropped.
    if (movement.m_nPlayer != tCharacterIndex || movement.m_nArea != m_nRappelId) return;
    if (CRappelArea* const area = FindRappelArea(m_nRappelId)) area->RelayVelAndRot(movement);
}

void CPlayerObj::OnEndSlidingWall(const GAMEPROTO_CS_END_SLIDINGWALL& request) {
    enum Kind { kSlide = 0, kRoundKick = 1 };
    if (request.m_nPlayer != tCharacterIndex) return;
    // The exchange lets one slide end the carry once; a repeated request leaves alone a carry that
    // has begun since.
    if (request.m_nKind == kSlide && std::exchange(m_bRappelSlide, false)) EndCarry(*this);
    if (request.m_nKind == kRoundKick) m_bRoundKick = false;
}

// ---- Sensors of special weapons

void CPlayerObj::OnAttachSensor(const GAMEPROTO_CS_SPECIALWEAPON_ATTACHSENSOR& request) {
    if (request.m_nIndex != tCharacterIndex) return;
    const std::string name(request.m_Name);
    auto* const monster = AsMonster(FindMonster(request.m_hTarget));
    // A full list, or a target that isn't a monster, only skips the entry; the manager below is
    // still told.
    if (monster && monster->m_listSpecialWeapons.size() < kMostSensors)
        monster->m_listSpecialWeapons.push_back({.kind = request.m_nIndex, .value = request.m_nValue, .name = name});
    if (g_pSpecialWeaponMgr) g_pSpecialWeaponMgr->OnWeaponObject(request.m_nIndex, request.m_hSensor, name, false);
}
