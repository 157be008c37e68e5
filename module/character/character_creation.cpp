// A client or a computer player gets his character.

#include "character/achievements.h"
#include "character/character_mgr.h"
#include "character/lookups.h"
#include "cheat/checks.h"
#include "data/item_bute.h"
#include "data/item_converter.h"
#include "data/text_values.h"
#include "equipment/weapon.h"
#include "modes/team/captain_match.h"
#include "player/player_obj.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/client_identity.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/map_kinds.h"
#include "shell/utils.h"

#include <array>
#include <bit>

namespace {

constexpr std::uint32_t kCharacterFlag = 0x200;  // for the clients

/// A racing map turns everybody with such an item into a rider; in some rooms the character itself is one.
bool HasSpecialLook(const UserInfo& user) {
    // In a bReadyAtOnce room the character item alone decides; neither the map nor the dress items
    // are looked at.
    if (GetRoomInfo()->bReadyAtOnce)
        return GetSpecialDressId(GetItemBute(static_cast<std::uint32_t>(user.tCharItemInfoIndex))) != -1;
    return GetGameType() == kGameTypeAI && GetCurrentMapKind() == kMapKindRacing && GetDressItemKind(&user) != kNoItem;
}

// In an AI game the comparison itself is the side, true being 1 and false 0: with nMaxUser 4, team
// number 3 gives side 1 and team number 4 gives side 0. Other games ignore the team number and go
// by the argument.
std::uint8_t GetSide(const UserInfo& user, std::uint8_t team) {
    const RoomInfo& room = *GetRoomInfo();
    return IsAIGameType(room.nGameType) ? user.nTeamNumber < room.nMaxUser : GetTeamOfSlot(room.nGameType, team);
}

/// A user without a look gets a plain body: he can play, and be hit, all the same.
ObjectCreateInfo MakeLook(const CCharacterMgr& manager, const UserInfo& user, std::uint8_t team, bool isComputer) {
    const bool isSpecial = !isComputer && HasSpecialLook(user);
    // A special look converts the character item itself, an ordinary one the dress item at index
    // 1. A computer player takes the ordinary way whatever he wears.
    const std::int32_t worn = isSpecial ? user.tCharItemInfoIndex : user.aDressItemInfoIndex[1];
    const ItemBute* const item = GetItemBute(static_cast<std::uint32_t>(worn));
    const int type =
        isSpecial ? manager.GetCharacterTypeByDressItems(&user) : GetCharacterTypeOfItem(user.tCharItemInfoIndex);
    const int wornType = isSpecial ? type : GetCharacterTypeOfItem(worn);

    ObjectCreateInfo look;
    CItemConverterCharacter().Convert(type, wornType != 0 ? wornType : type, item ? item->ItemButeType : 0,
                                      item ? item->ItemIndexInBute : 0, GetSide(user, team), GetGameType(), look,
                                      isSpecial);
    if (look.objectType == ObjectType::Plain) {
        look.objectType = ObjectType::Model;
        look.flags = kFlagVisible | kFlagSolid;
    }
    look.position = kInvalidVector;
    // Has to come after the plain body above, which assigns the flags afresh and would wipe this
    // bit out.
    look.flags |= kCharacterFlag;
    return look;
}

void LogFailure(const UserInfo& user) {
    const auto& dress = user.aDressItemInfoIndex;
    PrintLog(PrintLevel::Information, "!err: CCharacterMgr::CreateCharacter(), line_319\n");
    PrintLog(PrintLevel::Information, "pUserInfo->szUserID: %s\n", user.szUserID);
    PrintLog(PrintLevel::Information, "pUserInfo->szUserCharname: %s\n", user.szUserCharname);
    PrintLog(PrintLevel::Information, "pUserInfo->tCharItemInfoIndex: %d %d %d %d %d %d %d %d\n",
             user.tCharItemInfoIndex, dress[0], dress[1], dress[2], dress[3], dress[4], dress[5], dress[6]);
}

void TakeBelongings(CCharacter& character, const UserInfo& user) {
    character.m_aInventory = user.tItem;
    for (std::size_t i = 0; i < user.tItem.size(); ++i) {
        const OwnedItem& item = user.tItem[i];
        if (item.nId <= 0) continue;
        // One more than the last used index, not the number of items: with items at 0 and 3 it
        // becomes 4, so a loop up to it also meets the gaps.
        character.m_nInventoryCount = static_cast<int>(i) + 1;
        // kCapsuleWeapon replaces whatever was found, while kOtherItemWeapon only fills in for -1.
        // So the capsule wins whether it stands before or after the other.
        if (item.nType == kUseHeal &&
            (item.nValue == kCapsuleWeapon || (item.nValue == kOtherItemWeapon && character.m_nItemAmmoKind == -1)))
            character.m_nItemAmmoKind = item.nValue;
        if (item.nType != kUseMonsterDrops) continue;
        const ItemBute* const record = GetItemBute(static_cast<std::uint32_t>(item.nId));
        // Without a record the item still becomes a candidate, with a chance of 0.
        const double chance = record ? ParseReal(record->Func[5]) : 0;
        character.AddDropCandidate(item.nValue, item.nId, item.nCount, static_cast<float>(chance));
    }
}

void SetUpPlayer(CPlayerObj& player, HCLIENT client, const UserInfo& user) {
    // IsTaken and DeleteCharacter look up the client object by this handle to tell whether the
    // player is still the one connected.
    player.m_hClient = client;
    for (const Achievement& achievement : user.tAchievement)
        if (achievement.nType != 0) player.m_pAchieve->AddAchieve(achievement);
    player.SetWeaponKillRecords(user.tWeaponKill);
    player.BuildItemEffectList();
    player.ApplyExtraLifeItems();
    InitPlayerChecks(&player);
}

void SetBaseLife(CCharacter& character, const UserInfo& user) {
    character.m_nBaseLife = character.m_nMaxBaseLife = GetRoomInfo()->nBaseLife;
    PrintLogMsg(kLogBaseLife, user.szUserCharname, character.m_nBaseLife);
}

/// Whether a client may not have the slot: it is a computer player's, or the user plays there already.
bool IsTaken(const CCharacter* owner, const UserInfo& user, HCLIENT client) {
    // An empty slot gives a null player, which doesn't block anybody. Neither does an owner with
    // the same client, who is simply replaced, nor one whose client has another object by now.
    const auto* const player = dynamic_cast<const CPlayerObj*>(owner);
    return user.bComputer ||
           (player && player->m_hClient != client && g_pServer->ClientObject(player->m_hClient) == player);
}

}  // namespace

// The user record has to exist first, since the slot is found by its user id. Both failures drop
// the client and return null before the slot is cleared, so whoever stands there stays.
CCharacter* CCharacterMgr::CreateCharacter(HCLIENT client, std::uint8_t team, CharacterKind kind, int botNumber) {
    const bool isComputer = kind == kCharacterComputer;
    // Computer players are found by a made-up id with a leading space: number 3 looks for "
    // BOTS03".
    const int slot =
        FindUserSlotByUserId(isComputer ? FormatString(" BOTS%02d", botNumber) : ParseClientUserName(client).name);
    const UserInfo* const user = GetUserInfoSlot(slot);
    const ClassDef* const objectClass = isComputer ? GetAIClassHandle() : GetPlayerClassHandle();
    if (!user || !objectClass || (!isComputer && IsTaken(GetCharacter(slot), *user, client))) {
        g_pServer->DropClient(client);
        return nullptr;
    }

    const ObjectCreateInfo look = MakeLook(*this, *user, team, isComputer);
    auto* const character = dynamic_cast<CCharacter*>(g_pServer->CreateObject(objectClass, look));
    if (!character) {
        LogFailure(*user);
        g_pServer->DropClient(client);
        return nullptr;
    }

    DeleteCharacter(slot);  // the weapons there are still his predecessor's
    character->SetCharacterIndex(static_cast<std::uint8_t>(slot));
    if (IsAIGameType(GetGameType())) SetBaseLife(*character, *user);
    g_pServer->SetClientObject(client, character);
    const float scale = RuleHook_GetRacingFactor61();  // size of characters
    g_pServer->SetScale(character->m_hObject, {scale, scale, scale});
    character->SetWeaponSlotItem(kTargetSlotMelee,
                                 CreateWeapon(user->anWeapon[kTargetSlotMelee], character->tCharacterIndex));
    if (!user->bComputer) {
        TakeBelongings(*character, *user);
        // The bytes are reread as four 16-bit numbers; this compiles only while anClientValue is
        // exactly 8 bytes long.
        SetCaptainMatchValues(character, std::bit_cast<std::array<std::int16_t, 4>>(user->anClientValue));
    }
    // Set before SetCharacter, which asks IsPlayingPerson whether the human count goes up.
    if (kind == kCharacterObserver) character->m_nCharacterKind = kind;
    // This clears the slot again, but DeleteCharacter finds it empty by now and returns at once,
    // so the new melee weapon isn't released.
    SetCharacter(character, slot);
    if (auto* const player = dynamic_cast<CPlayerObj*>(character)) SetUpPlayer(*player, client, *user);
    character->LoadVVIPBuffValue();
    character->LoadVVIPBuffWeapon();
    character->LoadVVIPBuffRate();
    return character;
}
