/*
 * Follows special weapons from being offered under a key to being given, lent, emptied or thrown.
 * AddSpecialWeapon makes an entry in m_Weapons, GiveToPlayer sets its owner, and Update runs the
 * times. An entry goes when its loan ends or when ReleaseOwnedBy lets go of it, except for an
 * armed bomb, which stays until it explodes. The tests read m_Weapons and the messages to the
 * owner's client.
 */
#include "equipment/special_weapons.h"
#include "player/player_obj.h"
#include "protocol/pickups.h"
#include "tests/support/armoury.h"

namespace {

// These are the places of the two entries in the fixture's weapon list.
constexpr std::uint16_t kLauncher = 0, kBomb = 1;

struct Player : CPlayerObj {
    // Drops the special weapon at once, so HasSpecialWeapon shows right after an update whether
    // the manager has taken it back.
    void SendChangeRealWeapon() override { m_nSpecialWeapon = kNoWeapon; }
};

struct SpecialWeapons : Armoury {
    SpecialWeapons() : Armoury({"(SpecialWeaponType 5) (AmmoPerMagazine 5) (MaxAmmo 5)", "(SpecialWeaponType 3)"}) {}

    void SetUp() override {
        StartFight(kGameTypeAI);
        player = &Add<Player>(8, 0);
        player->m_hClient = client = engine.AddClient();
        player->m_nSpecialWeapon = CreateWeapon(kLauncher, 8);
        GetWeapon(player->m_nSpecialWeapon)->m_nClip = 1;
    }
    std::vector<int> Countdown() const {
        std::vector<int> seconds;
        for (const auto& notice : Heard<GAMEPROTO_SC_SPECIALWEAPON_COUNTDOWN>(client, MSG_SC_SPECIALWEAPON_COUNTDOWN))
            seconds.push_back(notice.m_nSeconds);
        return seconds;
    }
    // Passes the time to the manager alone, in quarter seconds; the engine's clock stands still.
    void Wait(float seconds) {
        for (; seconds > 0; seconds -= 0.25f) manager.Update(0.25f);
    }

    CSpecialWeaponMgr manager;
    Player* player = nullptr;
    HCLIENT client;
};

TEST_F(SpecialWeapons, GoToWhoComesFirst) {
    manager.AddSpecialWeapon(7, "A", {.m_nWeaponId = kLauncher}, 9);
    manager.AddSpecialWeapon(7, "B", {.m_nWeaponId = kLauncher});
    manager.AddSpecialWeapon(7, "C", {.m_nWeaponId = kLauncher});
    manager.AddSpecialWeapon(7, "D", {.m_nWeaponId = 99});
    ASSERT_EQ(manager.m_Weapons.size(), 3u) << "no such weapon";
    // One call hands out one weapon: B, added before C. A was added with a 9 and isn't given to
    // player 8, and key 6 has nothing to give.
    manager.GiveToPlayer(7, 8);
    manager.GiveToPlayer(6, 8);
    for (const auto& [key, weapon] : manager.m_Weapons)
        EXPECT_EQ(weapon.m_nOwner, weapon.m_sPosition == "B" ? 8 : kNoPlayer) << weapon.m_sPosition;
    // Both calls remove entries without an owner, this one just those under its key. Nothing has
    // key 6, so all three stay until EraseReleased, which leaves B.
    manager.EraseReleasedWithKey(6);
    EXPECT_EQ(manager.m_Weapons.size(), 3u);
    manager.EraseReleased();
    EXPECT_EQ(manager.m_Weapons.size(), 1u);
}

TEST_F(SpecialWeapons, AreForAllWhoPlay) {
    const Player& last = Add<Player>(13, 0);
    manager.AddSpecialWeapon(1, "A", {.m_nWeaponId = kLauncher});
    manager.GiveToPlayer(1, 13);
    EXPECT_TRUE(last.HasSpecialWeapon());
}

TEST_F(SpecialWeapons, AnArmedBombGoesWithItsOwner) {
    manager.AddSpecialWeapon(1, "A", {.m_nWeaponId = kBomb, .m_fArmTime = 2});
    manager.GiveToPlayer(1, 8);
    manager.OnWeaponObject(8, player->m_hObject, "A", false);
    manager.ReleaseOwnedBy(8, player);
    // The armed bomb outlives the release. Forget then cuts its tie to the slot, so a later player
    // there doesn't set it off.
    ASSERT_EQ(manager.m_Weapons.size(), 1u);
    manager.Forget(8);
    ForgetMessages();
    Wait(5);
    EXPECT_TRUE(Heard(client, MSG_SC_BOOMGRENADE).empty()) << "whoever has the slot now";
}

TEST_F(SpecialWeapons, AreLentForSomeTime) {
    manager.AddSpecialWeapon(1, "", {.m_nWeaponId = kLauncher, .m_fHoldTime = 2.4f});
    // The loan doesn't run before somebody has the weapon, nor, further down, while the game type
    // is the team match.
    Wait(5);
    manager.GiveToPlayer(1, 8);
    GetRoomInfo()->nGameType = kGameTypeTeamMatch;
    Wait(5);
    EXPECT_TRUE(Countdown().empty());
    GetRoomInfo()->nGameType = kGameTypeAI;
    Wait(5);
    // Of 2.4 seconds the whole seconds 1 and 0 are announced, and 255 marks the end.
    EXPECT_EQ(Countdown(), (std::vector{1, 0, 255}));
    EXPECT_FALSE(player->HasSpecialWeapon());
    EXPECT_TRUE(manager.m_Weapons.empty());
}

TEST_F(SpecialWeapons, GoWhenTheyAreEmpty) {
    for (const bool limited : {false, true}) {
        // The long hold time keeps the loan from ending first, so only the empty clip can take the
        // weapon away, and it does so just when the ammunition is limited.
        manager.AddSpecialWeapon(1, "", {.m_nWeaponId = kLauncher, .m_bAmmoLimited = limited, .m_fHoldTime = 99});
        manager.GiveToPlayer(1, 8);
        GetWeapon(player->m_nSpecialWeapon)->m_nClip = 0;
        Wait(0.25f);
        EXPECT_EQ(player->HasSpecialWeapon(), !limited);
        manager.ReleaseOwnedBy(8, player);
        EXPECT_TRUE(manager.m_Weapons.empty());
        // The next pass needs a player with a special weapon in hand, as SetUp left him.
        player->m_nSpecialWeapon = CreateWeapon(kLauncher, 8);
    }
}

TEST_F(SpecialWeapons, ExplodeOnceTheyAreThrown) {
    const std::string place = "BehindTheGenerator";  // longer than the clients know it
    manager.AddSpecialWeapon(1, place, {.m_nWeaponId = kBomb, .m_fArmTime = 3});
    manager.GiveToPlayer(1, 8);
    // Carrying the bomb doesn't use up its arm time: the 3 seconds begin with OnWeaponObject, so
    // nothing is heard at 2.75, and the explosion comes within the next second.
    Wait(5);
    // The client's name has 13 characters, "BehindTheGene", and must still find the entry with the
    // full name.
    manager.OnWeaponObject(8, player->m_hObject, place.substr(0, 13), false);
    manager.ReleaseOwnedBy(8, player);
    Wait(2.75f);
    EXPECT_TRUE(Heard(client, MSG_SC_BOOMGRENADE).empty());
    Wait(1);
    EXPECT_EQ(Heard(client, MSG_SC_BOOMGRENADE).size(), 1u);
    EXPECT_TRUE(manager.m_Weapons.empty());
}

}  // namespace
