// How long a flash blinds a player, and how much he sees through flashes and smoke.

#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "data/host_tables.h"
#include "data/item_bute.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/cheat.h"
#include "protocol/damage.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

const CFlashBangHackOption& FlashOption() { return GetCheckOption<CFlashBangHackOption>(); }
const CGachaCharacterOption& OpacityOption() { return GetCheckOption<CGachaCharacterOption>(); }

enum MessageKind { kSmoke = 1, kFlash = 2 };
constexpr int kOpacityOffence = 1;

constexpr int kItemClass = 1;  // "ItemType" of what is worn on the head

constexpr std::uint32_t kMagicFlash = 1;
constexpr std::uint32_t kAll = 100;  // per cent

/// An id that doesn't fit is no weapon.
std::uint16_t ToWeaponId(float value) {
    const std::int32_t id = TruncateToInt32(value);
    return id >= 0 && id <= kNoWeapon ? static_cast<std::uint16_t>(id) : kNoWeapon;
}

// The cap for each item also keeps the sum over all worn items in GetFlashOpacity small.
std::uint32_t GetPercent(const ItemBute& item) {
    return std::min(static_cast<std::uint32_t>(item.GetEffectValue()), kAll);
}

/// What belongs to the character that the user has chosen.
std::uint32_t GetCharacterEffect(const UserInfo& user, int effect) {
    const ItemBute* const character = GetItemBute(static_cast<std::uint32_t>(user.tCharItemInfoIndex));
    if (!character) return 0;
    // An empty code or "-" ends the list, so whatever stands behind it isn't looked at, while a
    // code without a record is passed over. Only the first item with the effect counts; further
    // ones aren't added.
    for (const auto& code : character->DefaultFuncItem) {
        if (code.View().empty() || code.View() == "-") return 0;
        const ItemBute* const item = FindItemButeByCode(code.View());
        if (item && item->GetEffectCode() == effect) return GetPercent(*item);
    }
    return 0;
}

// Takes a share of what is left, not of the whole: 0.8 less 25 per cent is 0.6. Reductions in a
// row therefore multiply instead of adding up.
float Reduce(float opacity, float percent) {
    return std::max(opacity - std::min(percent, static_cast<float>(kAll)) * 0.01f * opacity, 0.0f);
}

// Goggles are added up over everything worn and capped at 100; then the character's effect takes
// its share of the rest. Goggles of 30 and 20 leave 0.5, and a character effect of 20 brings that
// to 0.4.
float GetFlashOpacity(const UserInfo& user, std::uint16_t weaponId) {
    std::uint32_t goggles = 0;
    for (const std::int32_t id : user.aDressItemInfoIndex) {
        const ItemBute* const item = GetItemBute(static_cast<std::uint32_t>(id));
        if (item && item->GetEffectCode() == kUseGoggles) goggles += GetPercent(*item);
    }
    const float opacity = Reduce(1.0f - static_cast<float>(std::min(goggles, kAll)) * 0.01f,
                                 static_cast<float>(GetCharacterEffect(user, kUseLessFlash)));
    // The exact comparison works because the steps above yield exactly 1 when neither goggles nor
    // character reduce anything. Only then does the weapon's magic option count; it never adds to
    // the other two.
    const WeaponBute* const weapon = opacity == 1 ? GetWeaponBute(weaponId) : nullptr;
    if (!weapon) return opacity;
    return Reduce(opacity, FindRowByMask(g_pServer->GetHostTable(kMagicOptionTable), kMagicFlash,
                                         static_cast<std::uint32_t>(weapon->MagicOptionFlag))
                               .Real("flash_reduction"));
}

float GetSmokeOpacity(const UserInfo& user, std::uint16_t weaponId) {
    const ItemBute* const hat = GetItemBute(static_cast<std::uint32_t>(user.aDressItemInfoIndex[0]));
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    const bool seesThrough = hat && hat->ItemType == kItemClass && hat->GetEffectCode() == kUseSmokeGoggles;
    return Reduce(seesThrough && weapon ? weapon->SmokeAlpha : 1,
                  static_cast<float>(GetCharacterEffect(user, kUseLessSmoke)));
}

void LogSmoke(const CPlayerObj& player, const UserInfo& user, float opacity, std::uint16_t weaponId) {
    const CWeapon* const inHand = player.GetActiveWeapon();
    const auto& dress = user.aDressItemInfoIndex;
    PrintLog(PrintLevel::Information,
             "[29_2]USN : %d, fAlpha : %f, CharIndex : %d, throwWeapon : %d, EquipWeapon : %d, H : %d, F : %d, FA : "
             "%d, S : %d, B : %d, W : %d, T : %d",
             user.nUserNumber, opacity, user.tCharItemInfoIndex, weaponId, inHand ? inHand->m_nWeaponId : -1, dress[0],
             dress[1], dress[2], dress[3], dress[4], dress[5], dress[6]);
}

}  // namespace

// Clears the count of offences, too.
void HackFlashBang::Reset(CPlayerObj* player) { player->m_FlashBangHackInfo = {}; }

void HackFlashBang::OnFlashBangCheck(CPlayerObj* player, const GAMEPROTO_CS_FLASHBANG_CHECK& message) {
    flashBangHackInfo_t& info = player->m_FlashBangHackInfo;
    // Each message that isn't the end starts the clock again. The end clears only m_bBlind; an
    // m_bOverdue that Update has set stays.
    info.m_bBlind = !message.m_bEnded;
    if (info.m_bBlind) info.m_nBlindSince = g_pServer->Milliseconds();
}

void HackFlashBang::Update(CPlayerObj* player) {
    if (!IsCheckActiveFor(FlashOption(), player) || !player->m_bAlive) return;
    flashBangHackInfo_t& info = player->m_FlashBangHackInfo;
    if (info.m_bBlind) {
        // Waits for the client to tell the end. Begun at 1000 with a limit of 5000, a blindness is
        // still waited for at 5999; at 6000 it is closed here and marked overdue.
        if (g_pServer->Milliseconds() - info.m_nBlindSince < FlashOption().m_nMaxFlashBangTime) return;
        info.m_bOverdue = true;
        info.m_bBlind = false;
    }
    // Nothing in Update clears m_bOverdue, so each later update that gets here counts another
    // offence until Reset.
    if (info.m_bOverdue) ReportOptionHack(FlashOption(), player, 0, info.m_nOffences);
}

void HackGacha::Reset(CPlayerObj* player) {
    if (IsCheckActiveFor(OpacityOption(), player)) player->m_GachaInfo.m_nOffences = 0;
}

void HackGacha::Check(CPlayerObj* player, const GAMEPROTO_CS_PARA_CHECK& message) {
    const CGachaCharacterOption& option = OpacityOption();
    const UserInfo* const user = player ? GetUserInfoSlot(player->tCharacterIndex) : nullptr;
    if (!IsCheckActiveFor(option, player) || !IsFighting(*player) || !user) return;
    // The two kinds use the fields the other way round: a flash message has the opacity first and
    // the weapon second, a smoke message the weapon first and the opacity second.
    if (message.m_nKind == kFlash) {
        const float expected = GetFlashOpacity(*user, ToWeaponId(message.m_fSecond));
        // The gap is in hundredths: around an expected 0.4, a gap of 5 accepts about 0.35 to 0.45.
        // An opacity that is no number is never near, so it counts as an offence.
        if (!IsNear(message.m_fFirst, expected, static_cast<float>(option.m_nFlashBangGap) * 0.01f))
            ReportOptionHack(option, player, kOpacityOffence, player->m_GachaInfo.m_nOffences);
    } else if (message.m_nKind == kSmoke) {
        const std::uint16_t weaponId = ToWeaponId(message.m_fFirst);
        // A wrong smoke opacity is only logged and counts no offence.
        if (!IsNear(message.m_fSecond, GetSmokeOpacity(*user, weaponId),
                    static_cast<float>(option.m_nSmokeAlphaGap) * 0.01f))
            LogSmoke(*player, *user, message.m_fSecond, weaponId);
    }
}
