/*
 * Lets characters touch weapons on the ground and checks who gets them. Drop makes a weapon
 * without a holder and lays it down, and Touch calls the item object in the world as a collision
 * would. Whether the toucher gets it depends on his free slots, his state and the room's game
 * type, so the tests change the shared RoomInfo before they touch anything.
 */
#include "equipment/weapon_item.h"

#include "data/weapon_bute.h"
#include "modes/team/captain/player.h"
#include "player/player_obj.h"
#include "protocol/object_messages.h"
#include "protocol/pickups.h"
#include "shell/map_kinds.h"
#include "tests/support/armoury.h"

namespace {

// These are the positions of the rows given to Armoury below, so both must keep the same order.
enum : std::uint16_t { kRifle, kPistol, kBomb };

// Keeps the handle from a weapon-touched message. The conditions read the message in its order:
// the kind, a 32-bit value that must be 1, then the 16-bit handle.
struct SpyPlayer : CCharacter {
    std::uint32_t ObjectMessageFn(HOBJECT, MessageReader message) override {
        if (message.ReadBits(32) == kObjectMessageWeaponTouched && message.ReadBits(32) == 1)
            m_nTouched = static_cast<std::uint16_t>(message.ReadBits(16));
        return 0;
    }
    std::uint16_t m_nTouched = kNoWeapon;
};

struct DroppedWeapons : Armoury {
    DroppedWeapons() : Armoury({"(AmmoPerMagazine 30)", "(TargetSlot 1)", "(WeaponClass 9) (TargetSlot 6)"}) {}

    // Slot 0 plays in team 0 and slot 1 in team 1. The bomb team is 1, so at first only slot 1 is
    // on the side that may carry the bomb.
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        GetRoomInfo()->nBombTeam = 1;
        for (const std::uint8_t slot : {0, 1}) Add(slot, slot);
    }
    static CWeapon& Drop(std::uint16_t weaponId) {
        CWeapon& weapon = *GetWeapon(CreateWeapon(weaponId, kNoPlayer, false, true));
        weapon.Drop({}, {}, true, false);
        return weapon;
    }
    // The item is found through the weapon's world object, which is still there after a pickup;
    // the first test touches a rifle that is already in somebody's hand. The cast throws if the
    // object is no CWeaponItem.
    static bool Touch(const CWeapon& weapon, const CCharacter& toucher) {
        return dynamic_cast<CWeaponItem&>(*g_pServer->ObjectOf(weapon.m_hWorldObject)).TouchNotify(toucher.m_hObject);
    }
};

TEST_F(DroppedWeapons, GoToWhoeverHasRoomForThem) {
    const HCLIENT client = engine.AddClient();
    CCharacter& fighter = *g_pCharacterMgr->GetCharacter(0);
    const CWeapon &rifle = Drop(kRifle), &pistol = Drop(kPistol), &second = Drop(kRifle);
    // The notices from before are dropped, so that HeardOnce meets only the pickup that follows.
    ForgetMessages();
    EXPECT_TRUE(Touch(rifle, fighter));
    EXPECT_EQ(fighter.m_pWeapon, &rifle);
    EXPECT_EQ(GetWeaponHolderSlot(rifle.m_nHandle), 0);
    const auto notice = HeardOnce<GAMEPROTO_SC_PICKUPWEAPON>(client, MSG_SC_PICKUPWEAPON);
    EXPECT_EQ(notice.m_nWeaponHandle, rifle.m_nHandle);
    EXPECT_EQ(notice.m_nPlayer, 0);

    EXPECT_FALSE(Touch(rifle, *g_pCharacterMgr->GetCharacter(1))) << "it is in somebody's hand";
    EXPECT_FALSE(Touch(second, fighter)) << "he has one";
    EXPECT_TRUE(Touch(pistol, fighter));
    EXPECT_EQ(fighter.GetWeaponSlotItem(kTargetSlotSecondary), pistol.m_nHandle);
    EXPECT_EQ(fighter.m_pWeapon, &rifle) << "the better one stays in his hand";

    CCharacter& dead = *g_pCharacterMgr->GetCharacter(1);
    dead.m_bAlive = false;
    EXPECT_FALSE(Touch(second, dead));
}

TEST_F(DroppedWeapons, AreNotForEverybody) {
    CCharacter& fighter = *g_pCharacterMgr->GetCharacter(1);
    // Each call drops a new weapon and afterwards empties both slots. Otherwise a rifle taken in
    // one case would fill the slot and make the next case fail for the wrong reason.
    const auto canTake = [&](std::uint16_t weaponId) {
        const bool taken = Touch(Drop(weaponId), fighter);
        fighter.SetWeaponSlotItem(kTargetSlotPrimary, kNoWeapon);
        fighter.SetWeaponSlotItem(kTargetSlotBomb, kNoWeapon);
        return taken;
    };
    // The fighter is in team 1. A bomb team of 0 therefore keeps the bomb from him in a team match
    // but not in tagging. Being a ghost, by hidden team or by his own flag, costs him the rifle
    // and leaves him the bomb, while a nano gets neither.
    const struct {
        int gameType, bombTeam, hiddenTeam;
        bool ghost, nano, takesRifle, takesBomb;
    } cases[] = {
        {kGameTypeTeamMatch, 1, 0, false, false, true, true},
        {kGameTypeTeamMatch, 0, 0, false, false, true, false},
        {kGameTypeTagging, 0, 0, false, false, true, true},
        {kGameTypeGhostMatch, 1, 1, false, false, false, true},
        {kGameTypeGhostElimination, 1, 0, true, false, false, true},
        {kGameTypeNano, 1, 0, false, true, false, false},
        {kGameTypeVazu6, 1, 0, false, true, false, false},
        {kGameTypeCaptainMatch, 1, 0, false, false, false, false},  // this one is no player
    };
    for (const auto& expected : cases) {
        RoomInfo& room = *GetRoomInfo();
        room.nGameType = expected.gameType;
        room.nBombTeam = static_cast<std::uint8_t>(expected.bombTeam);
        room.nHiddenTeam = static_cast<std::uint8_t>(expected.hiddenTeam);
        // Both flags are set in every round of the loop, so no case inherits them from the one
        // before.
        fighter.m_bFuryGhost = expected.ghost;
        fighter.m_bNano = expected.nano;
        EXPECT_EQ(canTake(kRifle), expected.takesRifle) << expected.gameType;
        EXPECT_EQ(canTake(kBomb), expected.takesBomb) << expected.gameType;
    }
}

TEST_F(DroppedWeapons, AreHandedOutBySpiesThemselves) {
    auto& spy = Add<SpyPlayer>(2, 0);
    GetRoomInfo()->nGameType = kGameTypeSpy;
    GetRoomInfo()->nMapKind = kMapKindSpy;
    const CWeapon& rifle = Drop(kRifle);
    EXPECT_TRUE(Touch(rifle, spy));
    EXPECT_EQ(spy.m_nTouched, rifle.m_nHandle);
    // The touch counts as handled, but the spy has only been told of the handle. The rifle stays
    // on the ground, and so the computer player below can still take it.
    EXPECT_TRUE(rifle.m_bDropped);

    CCharacter& computer = *g_pCharacterMgr->GetCharacter(1);
    computer.m_nCharacterKind = kCharacterComputer;
    EXPECT_TRUE(Touch(rifle, computer));
    EXPECT_EQ(computer.m_pWeapon, &rifle);
}

TEST_F(DroppedWeapons, GoToAComputerPlayerWhoFightsInACaptainMatch) {
    GetRoomInfo()->nGameType = kGameTypeCaptainMatch;
    auto& computer = Add<GameAIObj_CaptainMatch>(2, 0);
    const CWeapon& rifle = Drop(kRifle);
    // A refusal leaves the rifle where it is, so the same one can be touched again once his state
    // has changed.
    EXPECT_FALSE(Touch(rifle, computer));
    computer.m_nState = kCaptainFights;
    EXPECT_TRUE(Touch(rifle, computer));
}

}  // namespace
