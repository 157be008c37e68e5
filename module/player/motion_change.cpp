// Some character types change the way in which they move, and hold another weapon then.

#include "character/lookups.h"
#include "character/weapon_steps.h"
#include "data/character_type.h"
#include "data/item_abilities.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/weapon.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <utility>

namespace {

// These are the motions that come with a change of the weapon in hand.
constexpr bool ChangesWeapon(std::uint16_t motion) { return IsOneOf(motion, 77, 78); }

}  // namespace

void CPlayerObj::OnMotionChangeNotify(const GAMEPROTO_CS_MOTION_CHANGE_NOTIFY& request) {
    const CharacterTypeBute* const type = GetCharacterTypeOfUser(GetUserInfoSlot(tCharacterIndex));
    if (!m_bAlive || !type || !ContainsByte10(type->VVIPCharBuffFlag, kAbilityOwnWeapon)) return;
    // The motion's time starts again with each accepted notice, even if the motion stays the same.
    m_fMotionTime = 0;
    m_bMotionChanged = request.m_bAlternate;
    SendToClient(
        Pack(MSG_SC_MOTION_CHANGE_NOTIFY, GAMEPROTO_SC_MOTION_CHANGE_NOTIFY{.m_hPlayer = m_hObject,
                                                                            .m_bAlternate = request.m_bAlternate,
                                                                            .m_nMotion = request.m_nMotion,
                                                                            .m_nMotionValue = request.m_nMotionValue}),
        {});

    // The old motion is needed as well, since leaving 77 or 78 must also swap the model. From 77
    // to 5 goes on below; from 5 to 6 ends here.
    const std::uint16_t before = std::exchange(m_nMotion, request.m_nMotion);
    if (!ChangesWeapon(before) && !ChangesWeapon(request.m_nMotion)) return;
    // Only the model is chosen here; m_pWeapon itself stays as it is.
    const CWeapon* const weapon = request.m_bAlternate ? GetWeapon(m_nVVIPWeapon) : m_pWeapon;
    if (!weapon || !weapon->m_pRecord) return;
    // The old model has to go before the new one is attached, and the exchange clears the handle
    // so that it can't be detached twice.
    if (m_hWeaponModel) g_pServer->Detach(std::exchange(m_hWeaponModel, {}));
    AttachToHand(*this, *weapon);
    AnnounceWeapon(*this, *weapon);
}
