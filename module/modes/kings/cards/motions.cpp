/*
 * Recognises ordered motions in the ordinary messages of a client, and draws up the lists of
 * motions to order. A message is first sorted by its id: animations are judged by their name and
 * the weapon in hand, changes and drops of weapons by the requested slot and its weapon. The
 * resulting motion is then compared with the expected one and the forbidden ones. Whatever can't
 * be read or matched counts as no motion, and so as no answer.
 */
#include "modes/kings/cards/motions.h"

#include "character/character.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "protocol/presence.h"
#include "protocol/read_request.h"
#include "protocol/weapon.h"
#include "shell/globals.h"
#include "shell/random.h"

#include <algorithm>
#include <cctype>
#include <string>

namespace {

constexpr int kPasses = 5;
// Five passes of five make the 25 motions of a list.
constexpr std::size_t kMotionsOfPass = 5;

struct NamedMotion {
    std::string_view m_Beginning;  ///< of the animation's name
    OrderedMotion m_nMotion;
};

/// The first one counts.
constexpr NamedMotion kMovements[] = {
    {"m-run-bside", kMotionRunBack}, {"m-run-lside", kMotionRunLeft}, {"m-run-rside", kMotionRunRight},
    {"m-run", kMotionRun},           {"m-walk", kMotionWalk},         {"m-c-walk", kMotionCrouch},
    {"m-c-idle", kMotionCrouch},     {"m-jump", kMotionJump},
};

OrderedMotion ClassifyAttack(const std::string& name, int slot) {
    if (name.starts_with("m-shoot")) {
        // Guns and grenades share this beginning, so only the slot in hand tells a shot from a
        // throw.
        if (slot == kTargetSlotPrimary) return kMotionShoot;
        if (slot == kTargetSlotSecondary) return kMotionShootSecondGun;
        return IsOneOf(slot, kTargetSlotThrowable1, kTargetSlotThrowable2, kTargetSlotThrowable3) ? kMotionThrow
                                                                                                  : kMotionNone;
    }
    if (name.starts_with("m-reload")) return slot == kTargetSlotPrimary ? kMotionReload : kMotionNone;
    const bool isBlow = name.starts_with("m-combo") || name.starts_with("m-bigshot");
    return isBlow && slot == kTargetSlotMelee ? kMotionStrike : kMotionNone;
}

OrderedMotion ClassifyAnimation(const CCharacter& character, int animation) {
    std::string name = g_pModel->AnimationName(character.m_hObject, animation).value_or("");
    // The beginnings in the table are in small letters. The unsigned type matters, as std::tolower
    // isn't defined for negative values.
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return std::tolower(letter); });
    // Longer beginnings have to stand before shorter ones they contain: m-run-bside also starts
    // with m-run, and would count as plain running if that came first.
    const auto movement = std::ranges::find_if(
        kMovements, [&](const NamedMotion& motion) { return name.starts_with(motion.m_Beginning); });
    return movement != std::end(kMovements) ? movement->m_nMotion
                                            : ClassifyAttack(name, character.GetCurrentWeaponSlot());
}

/// Null as well for somebody who can't change or drop it.
const WeaponBute* FindFreeWeapon(const CCharacter& character, int slot) {
    if (!character.IsAlive() || character.m_bLentWeapon || character.m_bOnRappel) return nullptr;
    const CWeapon* const weapon = GetWeapon(character.GetWeaponSlotItem(slot));
    return weapon ? weapon->m_pRecord : nullptr;
}

OrderedMotion ClassifyWeaponChange(const CCharacter& character, int slot) {
    // This looks at the slot he asks for, not the one in hand, so an empty slot gives no motion.
    const WeaponBute* const weapon = FindFreeWeapon(character, slot);
    if (!weapon) return kMotionNone;
    if (slot == kTargetSlotSecondary && weapon->WeaponClass == kWeaponClassPistol) return kMotionTakeSecondGun;
    return slot == kTargetSlotMelee && weapon->WeaponClass == kWeaponClassKnife ? kMotionTakeBlade : kMotionNone;
}

OrderedMotion ClassifyWeaponDrop(const CCharacter& character, int slot) {
    const WeaponBute* const weapon = slot == kTargetSlotPrimary ? FindFreeWeapon(character, slot) : nullptr;
    return weapon && !IsWeaponType16(weapon->WeaponId) ? kMotionDropGun : kMotionNone;
}

OrderedMotion ClassifyMessage(const CCharacter& character, MessageReader message) {
    // Reading the id moves the reader on to the body, which the cases then read.
    switch (message.ReadBits(16)) {
        case MSG_CS_ANIM: {
            const auto report = ReadRequest<GAMEPROTO_CS_ANIM>(message);
            return report ? ClassifyAnimation(character, report->m_nAnimation) : kMotionNone;
        }
        case MSG_CS_REQ_CHANGEWEAPON: {
            const auto request = ReadRequest<GAMEPROTO_CS_REQ_CHANGEWEAPON>(message);
            return request ? ClassifyWeaponChange(character, request->m_nSlot) : kMotionNone;
        }
        case MSG_CS_REQ_DROPWEAPON: {
            const auto request = ReadRequest<GAMEPROTO_CS_REQ_DROPWEAPON>(message);
            return request ? ClassifyWeaponDrop(character, request->m_nSlot) : kMotionNone;
        }
        default: return kMotionNone;
    }
}

}  // namespace

MotionAnswer ClassifyActionMessage(std::span<const int> wrong, int expected, const CCharacter& character,
                                   MessageReader message) {
    const int motion = ClassifyMessage(character, message);
    if (motion == kMotionNone) return MotionAnswer::None;
    // Checked before the wrong ones, so a motion that stands among them is still right while it is
    // the expected one. A motion in neither place costs nothing.
    if (motion == expected) return MotionAnswer::Right;
    return std::ranges::count(wrong, motion) > 0 ? MotionAnswer::Wrong : MotionAnswer::None;
}

std::vector<int> BuildActionList(std::span<const int> without) {
    std::vector<int> pool;
    // Relies on the motions being numbered without gaps between these two.
    for (int motion = kMotionRun; motion <= kMotionShootSecondGun; ++motion)
        if (std::ranges::count(without, motion) == 0) pool.push_back(motion);
    std::vector<int> actions;
    for (int pass = 0; pass < kPasses; ++pass) {
        // Shuffled anew for each pass, so a motion doesn't come twice within a pass, but may end
        // one and begin the next.
        Shuffle(pool);
        for (std::size_t i = 0; i < kMotionsOfPass; ++i) {
            // There is no check of the size, so `without` must leave at least five motions besides
            // the throw.
            actions.push_back(pool[i]);
            // Gone for all later passes too. The rest moves up by one, so the motion after the
            // throw is passed over this time: from throw, A, B, C, D, E the pass takes throw, B,
            // C, D, E.
            if (pool[i] == kMotionThrow) pool.erase(pool.begin() + static_cast<std::ptrdiff_t>(i));
        }
    }
    return actions;
}
