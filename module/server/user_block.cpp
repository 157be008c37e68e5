/*
 * Reads one user's block out of a message into his record and adds up his item bonuses on the way.
 * ReadUserBlock makes a UserBlock, whose constructor works out from the kind of message and the
 * room's settings which optional fields are present, and Read then takes the fields in the order
 * in which they were sent. The methods share one position in the message, so a value that isn't
 * wanted must still be read, or everything after it shifts. Dress, owned items and the privilege
 * flag feed the bonus totals as soon as they are read.
 */
#include "server/user_block.h"

#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "protocol/record_image.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

// Part of the message layout: another number here would shift all fields that follow the
// achievements.
constexpr int kSentAchievements = 19;
constexpr int kMaxDefenceWeaponLevel = 7;
constexpr int kMasterDefenceWeapon = 6;  ///< always has the highest level

/// What the items that a user wears or owns add to his bonus totals.
class BonusTotals {
public:
    // Keeps a reference to the user and adds to the totals already in his record, so these have to
    // start at zero.
    BonusTotals(UserInfo& user, int gameType) : m_User(user), m_nGameType(gameType) {}

    // An id without an item record adds nothing.
    void AddDress(std::int32_t id) {
        const ItemBute* const item = GetItemBute(static_cast<std::uint32_t>(id));
        if (!item) return;
        if (item->GetEffectCode() == kUseAllGuns) AddToFirst(m_User.anItemBonus, 5, item->GetEffectValue());
        // Effect 27 raises the total of class 5, 28 that of class 2, and 32, the last one, that of
        // class 0. Effect 33 gives index 6, which is outside the table and adds nothing here.
        constexpr int kWeaponClasses[] = {5, 2, 3, 4, 1, 0};  // of the effects from 27 on
        const int index = item->GetEffectCode() - 27;
        if (index >= 0 && index < static_cast<int>(std::size(kWeaponClasses)))
            Add(m_User.anItemBonus[kWeaponClasses[index]], item->GetEffectValue());
    }

    void AddOwned(const ItemBute& item) {
        // A negative category becomes a huge number in this cast, so the one comparison with the
        // size below rejects it as well.
        const auto weaponClass = static_cast<std::size_t>(item.ItemCategory2);
        switch (item.GetEffectCode()) {
            case kUseOneWeaponClass:
                if (weaponClass < m_User.anItemBonus.size())
                    Add(m_User.anItemBonus[weaponClass], item.GetEffectValue());
                break;
            case kUseMutantMatches:
                // These totals are separate from the ordinary ones and grow only in modes with
                // mutants.
                if (HasMutants(m_nGameType)) AddToFirst(m_User.anAIItemBonus, 6, item.GetEffectValue());
                break;
            // Or-ed in, so a later item can't clear what an earlier one has set.
            case kUseEndlessAmmo: m_User.bInfiniteAmmo |= IsAIGameType(m_nGameType); break;
        }
    }

    void AddPrivilege() { AddToFirst(m_User.anItemBonus, 6, 1); }

private:
    static void Add(std::int32_t& total, int value) { total = CappedSum(total, value); }
    // The count must not exceed the 13 totals. The callers pass 5 or 6.
    static void AddToFirst(std::array<std::int32_t, 13>& totals, int count, int value) {
        for (int i = 0; i < count; ++i) Add(totals[i], value);
    }

    UserInfo& m_User;
    int m_nGameType;
};

// Serves for a single Read: the message position moves on and the bonuses add up, so a second call
// would neither reread the block nor start the totals afresh.
class UserBlock {
public:
    UserBlock(MessageReader& message, UserMessage from, RoomInfo& room, UserInfo& user)
        : m_Message(message),
          m_Ar(message),
          m_bLate(from == UserMessage::LateJoin),
          m_Room(room),
          m_User(user),
          m_Bonus(user, room.nGameType) {
        // Tutorial, weapon training and rooms that start with any player don't count as a match
        // here.
        const bool isMatch =
            !IsOneOf(room.nGameType, kGameTypeTutorial, kGameTypeWeaponTraining) && !room.bStartWithAnyPlayer;
        m_bOptions = isMatch && !room.bReadyAtOnce;
        // Owned items count in more cases than the options. In a bot match that is ready at once,
        // m_bOptions is false but m_bItems is true, so the items are used while the user's tech
        // card is not expected.
        m_bItems = m_bLate || m_bOptions || (isMatch && IsBotGameType(room.nGameType));
    }

    void Read() {
        ReadIdentity();
        ReadAchievements();
        ReadSeat();
        ReadLook();
        for (OwnedItem& item : m_User.tItem) ReadItem(item);
        // The check items stand in one of two places: before the tech card for a late joiner,
        // after it in the room's message, and there only with options.
        if (m_bLate) AllBits(m_Ar, m_User.anCheckItem, 16);
        if (m_bOptions) ReadTechCard(m_User.tTechCard);
        if (m_bOptions && !m_bLate) AllBits(m_Ar, m_User.anCheckItem, 16);
        ReadEquipment();
        ReadStanding();
        // At most two accessories are read, whatever the count says.
        for (int count = std::min<int>(m_Message.ReadBits(8), 2); count > 0; --count) ReadAccessory();
        ReadWeaponRecords();
        ReadDefenceWeapon();
        // Without a round manager a late joiner gets 0 too.
        m_User.fJoinTime = m_bLate && g_pRoundMgr ? g_pRoundMgr->GetMatchTime() : 0;  // else the match begins anew
    }

private:
    const char* MessageName() const { return m_bLate ? "INSERTCHARACTER" : "SETROOMINFO"; }

    /// A number of 8 bits with a sign in a field without one: 255 becomes kNoWeapon.
    std::uint16_t ReadWeaponId() { return static_cast<std::uint16_t>(static_cast<std::int8_t>(m_Message.ReadBits(8))); }

    // An unused seat doesn't end the reading: its block has the same fields and is read to the
    // end.
    void ReadIdentity() {
        m_Ar.Flag(m_User.bInUse);
        m_Ar.Bits(m_User.nUserNumber, 32);
        m_User.szUserID = m_Message.ReadString(12);
        PrintLog(PrintLevel::Information, "[ACHIEVE_LOG][SERVERAPPMSG_%s] Achieve Info UserID:%s ", MessageName(),
                 m_User.szUserID);
        m_User.szUserCharname = m_Message.ReadString(13);
    }

    void ReadAchievements() {
        for (int i = 0; i < kSentAchievements; ++i) {
            Achievement& achievement = m_User.tAchievement[i];
            // The order of this list is the order in the message, not just a convenience.
            for (std::int32_t* value : {&achievement.nMainCode, &achievement.nLevel, &achievement.nType,
                                        &achievement.nValue, &achievement.nLimitCount})
                m_Ar.Bits(*value, 32);
            // The entry has been read and stored by now, so skipping it only keeps it out of the
            // log.
            if (achievement.nType == 0) continue;
            PrintLog(PrintLevel::Information,
                     m_bLate ? "[ACHIEVE_LOG][SERVERAPPMSG_%s] MainCode:%d, Level:%d, Type:%d, Value:%d"
                             : "[ACHIEVE_LOG][SERVERAPPMSG_%s] MainCode:%d, Level:%d, Type:%d, Value:%d, LimitCount:%d",
                     MessageName(), achievement.nMainCode, achievement.nLevel, achievement.nType, achievement.nValue,
                     achievement.nLimitCount);
        }
    }

    void ReadSeat() {
        m_User.szText3 = m_Message.ReadString(m_bLate ? 14 : 15);
        m_Ar.Bits(m_User.nValue7, 32);
        m_Ar.Bits(m_User.nTeamNumber, 8);
        m_Ar.Flag(m_User.bObserver);
        m_Ar.Flag(m_User.bComputer);
        m_Ar.Bits(m_User.nTeam, 8);
    }

    void ReadLook() {
        m_Ar.Bits(m_User.tCharItemInfoIndex, 32);
        for (std::int32_t& dress : m_User.aDressItemInfoIndex) {
            m_Ar.Bits(dress, 32);
            m_Bonus.AddDress(dress);
        }
    }

    /// Id and count always travel, but don't always count.
    void ReadItem(OwnedItem& item) {
        m_Ar.Bits(item.nId, 32);
        m_Ar.Bits(item.nCount, 16);
        // Id and count have been consumed, so the position is right. The slot is then reset as a
        // whole, with -1 as its id, and adds no bonus.
        if (!m_bItems) {
            item = {.nId = -1};
            return;
        }
        // In the room's message for a bot match that is ready at once, items count but come
        // without serial numbers.
        if (m_bLate || !m_Room.bReadyAtOnce) m_Ar.Bits64(item.nSerial);
        const ItemBute* const record = GetItemBute(static_cast<std::uint32_t>(item.nId));
        // An unknown item keeps the id, count and serial that were read, but gets no type or value
        // from here and adds no bonus.
        if (!record) return;
        item.nType = static_cast<std::uint16_t>(record->GetEffectCode());
        item.nValue = record->GetEffectValue();
        m_Bonus.AddOwned(*record);
    }

    void ReadTechCard(TechCardRecord& card) {
        m_Ar.Bits(card.nType, 8);
        m_Ar.Bits(card.nLevel, 8);
        AllBits(m_Ar, card.anGem, 32);
    }

    void ReadEquipment() {
        for (std::uint16_t& weapon : m_User.anWeapon) weapon = ReadWeaponId();
        m_Ar.Bits(m_User.nHelmet, 8);
        m_Ar.Bits(m_User.nBodyArmor, 8);
        for (WeaponBag& bag : m_User.tBag) ReadBag(bag);
    }

    void ReadBag(WeaponBag& bag) {
        m_Ar.Bits(bag.nLook, 8);
        for (std::size_t place = 0; place < bag.anWeapon.size(); ++place) {
            // Id and flag are read before PackWeapon decides, so a rejected weapon still uses up
            // its 33 bits.
            const std::uint32_t item = m_Message.ReadBits(32);
            const bool flag = m_Message.ReadBits(1) != 0;
            PackWeapon(bag, place, GetItemBute(item), flag);
        }
        // A late joiner's bags have a tech card even when m_bOptions is false, unlike the card of
        // the user himself in Read.
        if (m_bOptions || m_bLate) ReadTechCard(bag.tTechCard);
        m_Ar.Flag(bag.bCarriedAmmo);
        AllBits(m_Ar, bag.anCarriedAmmo, 8);
    }

    // With start money, a weapon stays in the place in which it was sent. Without it, the weapon's
    // own slot decides the place, and weapons that the mode forbids are dropped, except for a late
    // joiner. A second gun for the same slot replaces the first.
    void PackWeapon(WeaponBag& bag, std::size_t place, const ItemBute* item, bool flag) {
        if (!item) return;
        const auto weaponId = static_cast<std::uint16_t>(item->ItemIndexInBute);
        if (m_Room.nStartMoney == 0) {
            const WeaponBute* const weapon = GetWeaponBute(weaponId);
            if (!weapon || (!m_bLate && !IsWeaponAllowedInMode(weapon, m_Room.nGameType))) return;
            place = FindPlace(bag, weapon->TargetSlot);
        }
        // Also catches the answer of FindPlace for no place, which is the size of the bag.
        if (place >= bag.anWeapon.size()) return;
        bag.anWeapon[place] = weaponId;
        bag.abWeaponFlag[place] = flag;
    }

    /// Guns and melee weapons have a place each, throwables take the next free one. Beyond the last one: none.
    static std::size_t FindPlace(const WeaponBag& bag, int targetSlot) {
        if (targetSlot < kTargetSlotPrimary || targetSlot > kTargetSlotThrowable3) return bag.anWeapon.size();
        if (targetSlot <= kTargetSlotMelee) return static_cast<std::size_t>(targetSlot);
        // Relies on free places holding kNoWeapon. If the first throwable place is taken, the
        // second is returned; if all are taken, the search ends at end(), which gives the size.
        const auto free = std::find(bag.anWeapon.begin() + kTargetSlotThrowable1, bag.anWeapon.end(), kNoWeapon);
        return static_cast<std::size_t>(free - bag.anWeapon.begin());
    }

    void ReadStanding() {
        m_Ar.Bits(m_User.nRank, 32);
        m_Ar.Raw(m_User.tClientBlock);
        m_Ar.Bits64(m_User.nSerial);
        m_Ar.Flag(m_User.bNoDamage);
        m_Ar.Flag(m_User.bPrivilege);
        if (m_User.bPrivilege) m_Bonus.AddPrivilege();
        m_Ar.Bits(m_User.nVoteImmunity, 8);
        m_Ar.Bits(m_User.nEntryLevel, 8);
        m_Ar.Bits(m_User.nSavedAIScore, 32);
        AllBits(m_Ar, m_User.anClientValue, 16);
        // The option belongs to the room but travels in each user's block. A late joiner's block
        // lacks it, so the room keeps its setting.
        if (!m_bLate) m_Ar.Flag(m_Room.bTagOption);
        AllFlags(m_Ar, m_User.abClientFlag);
    }

    // Read into a local record first, because the state in it chooses the slot: 0 or 1 is the
    // index in tAccessory. With another state the record is read and dropped, and of two with the
    // same state the later one stays.
    void ReadAccessory() {
        AccessoryRecord accessory;
        m_Ar.Bits(accessory.nState, 32);
        AllBits(m_Ar, accessory.anValue, 32);
        accessory.bActive = m_Message.ReadBits(8) != 0;
        m_Ar.Bits(accessory.nMainFunction, 32);
        for (AccessoryEffect& effect : accessory.tEffect) {
            m_Ar.Bits(effect.nId, 32);
            m_Ar.Bits(effect.nLevel, 32);
            m_Ar.Bits(effect.nValue, 32);
        }
        if (accessory.nState == 0 || accessory.nState == 1) m_User.tAccessory[accessory.nState] = accessory;
    }

    // All kill records come first and all weapon states after them, so the two loops can't be
    // merged.
    void ReadWeaponRecords() {
        for (int bag = 0; bag < kBagCount; ++bag) {
            for (int slot = 0; slot < 3; ++slot) {
                WeaponKillRecord& record = m_User.tWeaponKill[bag][slot];
                m_Ar.Bits64(record.nSerial);
                m_Ar.Bits(record.nKills, 32);
                if (record.nSerial != 0 && !m_bLate)
                    PrintLog(PrintLevel::Information, "SetRoomInfo ID:%s sack %d throw %d, srl %lld kill %d",
                             m_User.szUserID, bag, slot, record.nSerial, record.nKills);
            }
        }
        for (auto& bag : m_User.tWeaponState)
            for (WeaponStateRecord& weapon : bag)
                for (std::uint64_t& part : weapon.tParts) m_Ar.Bits64(part);
    }

    void ReadDefenceWeapon() {
        m_Ar.Bits(m_User.nPVLevel, 8);
        m_Ar.Bits(m_User.nDefenceWeaponType, 8);
        const std::uint32_t level = m_Message.ReadBits(8);
        const bool isMaster = m_User.nDefenceWeaponType == kMasterDefenceWeapon;
        // The sent level is raised by one and capped at 7: 0 becomes 1, 6 becomes 7 and 9 becomes
        // 7 as well. The sum is cut to eight bits before the cap, so 255 becomes 0. The master
        // weapon ignores the sent level.
        m_User.nDefenceWeaponLevel = static_cast<std::uint8_t>(
            isMaster ? kMaxDefenceWeaponLevel : std::min<int>((level + 1) & 0xFF, kMaxDefenceWeaponLevel));
        AllBits(m_Ar, m_User.anDefenceWeapon, 8);
        // All fields have been read here, so returning skips nothing but the log line.
        if (m_Room.nGameType != kGameTypeAI3 || !m_User.bInUse || m_User.bComputer) return;
        PrintLog(PrintLevel::Information,
                 "[AI3] CLTServerShell::OnMsg_ServerApp_%s(), PVLevel = %d, SelectDWType = %d, Recv DWLevel = %d, "
                 "Real DWLevel = %d",
                 m_bLate ? "InsertCharacter" : "SetRoomInfo", m_User.nPVLevel, m_User.nDefenceWeaponType, level,
                 m_User.nDefenceWeaponLevel);
    }

    MessageReader& m_Message;
    // Works on the same message as m_Message, so calls to both can be mixed as long as they follow
    // the order of the fields.
    FieldReader m_Ar;
    const bool m_bLate;
    // Whether owned items are kept and add bonuses, or are read and emptied.
    bool m_bItems = false;
    // Whether the fields that depend on the room's options, such as the user's tech card, are in
    // the message.
    bool m_bOptions = false;
    RoomInfo& m_Room;
    UserInfo& m_User;
    BonusTotals m_Bonus;
};

}  // namespace

// The room's game type, start money and start flags must be set before the call, since they decide
// what is read and what is kept.
void ReadUserBlock(MessageReader& message, UserMessage from, RoomInfo& room, UserInfo& user) {
    UserBlock(message, from, room, user).Read();
}

// Number 9 gets team 10 in a mode with the trait, but 9 % 8 + 1 = 2 in the others, where numbers 1
// and 9 share a team.
int GetScoreBoardTeam(int gameType, int number) {
    const bool isAlone = HasTrait(gameType, kIsBoardedAlone);
    return (isAlone ? number : number % 8) + 1;
}
