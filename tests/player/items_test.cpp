/*
 * Checks what a player gains from the effects of his weapons and items: extra lives, scans, a
 * place among those chosen at the match's end, healing and revival. Weapon data and bags are
 * filled first, then BuildItemEffectList gathers the weapons that count, and the later queries
 * work on that list. How much an effect is worth comes from the ability table, number 61, which
 * the tests put into the engine themselves. A test that changes bags or weapon data therefore has
 * to do so before the list is built.
 */
#include "protocol/items.h"

#include "data/item_bute.h"
#include "player/player_obj.h"
#include "protocol/match_notices.h"
#include "protocol/player_requests.h"
#include "tests/player/combat_fixture.h"

namespace {

constexpr int kAbility = 24;  // extra lives

struct PlayerItems : CombatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        player = &AddPlayer(0, 0);
    }
    // Writes to the bags of slot 0, the slot SetUp gives the player; a player elsewhere wouldn't
    // own these weapons.
    void Own(int bag, int place, std::uint16_t weaponId) { GetUserInfoSlot(0)->tBag[bag].anWeapon[place] = weaponId; }

    Fighter* player = nullptr;
};

HostTable MakeAbilities() {
    HostTable table(
        {"ability", "key_a", "key_b", "weapon_class", "key_d", "unused_5", "level", "value_1", "value_2", "value_3"});
    // The values are 1.9 and 2.9, not whole, while the number of lives taken from them is.
    for (const int level : {1, 2}) table.AddRow({kAbility, 1, 1, -1, 0, 0, level, level + 0.9f, 0.0f, 0.0f});
    table.AddRow({60, 1, 1, -1, 0, 0, 2, 2.5f, 1.4f, 0.0f});
    return table;
}

}  // namespace

TEST_F(PlayerItems, CountAbilities) {
    // Rifle and shotgun carry the same two effects in opposite places, so an effect has to be
    // found in either place.
    Change(kRifle).VVIPBuffFlag = {kAbility, 60};
    Change(kShotgun).VVIPBuffFlag = {60, kAbility};
    Change(kKnife).VVIPBuffFlag = {kAbility};
    WeaponBute& rifle = Change(kRifle);
    // Place 1 links the rifle to the knife, which lies in no bag itself.
    rifle.LinkWeaponModeCheck[1] = 2;
    rifle.LinkWeaponModeIndex[1] = kKnife;
    Own(0, 0, kRifle);
    Own(3, 0, kShotgun);
    player->BuildItemEffectList();
    // A linked weapon follows directly after its owner, and bag 0 comes before bag 3.
    EXPECT_EQ(player->m_ItemEffects, (std::vector<std::uint16_t>{kRifle, kKnife, kShotgun}));
    EXPECT_EQ(player->GetItemEffectValue(kAbility, 13), 2) << "the knife comes with the rifle";
    EXPECT_EQ(player->GetItemEffectValue(kAbility, GetWeaponBute(kShotgun)->WeaponClass), 1);
    EXPECT_EQ(player->GetItemEffectValue(25, 13), 0);
    // The shotgun has effect 60 as well, but the rifle stands first in the list.
    EXPECT_EQ(player->FindItemEffect(60), kRifle);
    EXPECT_EQ(player->FindItemEffect(25), kNoWeapon);

    EXPECT_EQ(player->GetVvipScanLimit(), 0) << "no table";
    engine.SetTable(61, MakeAbilities());
    // From the row of ability 60: 2.5 becomes a limit of 3, and 1.4 a window of 1000 milliseconds.
    EXPECT_EQ(player->GetVvipScanLimit(), 3);
    EXPECT_EQ(player->GetVvipScanWindow(), 1000u);
    EXPECT_EQ(player->GetVvipMarkerInterval(), 0u);
    GetUserInfoSlot(player->tCharacterIndex)->nScanWeapon = kRifle;
    player->m_nPing = 300;
    // The window excludes its end: 999 is in time, 1000 is not, and the ping of 300 doesn't
    // stretch it. The second pass also has to clear the flag that the first one set.
    for (const auto& [elapsed, isInTime] : {std::pair(999u, true), {1000u, false}}) {
        player->m_ScannedWeapon.m_nDeathTime = g_pServer->Milliseconds() - elapsed;
        player->OnVvipScan({});
        EXPECT_EQ(player->m_ScannedWeapon.m_bReady, isInTime) << elapsed;
    }
    player->ApplyExtraLifeItems();
    EXPECT_EQ(player->m_nBaseLife, 2);
}

TEST_F(PlayerItems, MayChooseTheirOwnerAtTheMatchsEnd) {
    constexpr int kChance = 15;
    Change(kRifle).VVIPBuffFlag = {kChance};
    Own(0, 0, kRifle);
    player->BuildItemEffectList();
    AddPlayer(8, 1);
    // With a limit of one round, ending that round ends the match.
    GetRoomInfo()->nRoundLimit = 1;
    // Chances of 0 and 1.1 lie at or beyond the ends of the range, so the result doesn't hang on a
    // random number.
    for (const float chance : {0.0f, 1.1f}) {
        HostTable abilities = MakeAbilities();
        abilities.AddRow({kChance, 1, 1, -1, 0, 0, 1, chance, 0.0f, 0.0f});
        engine.SetTable(61, std::move(abilities));
        ForgetMessages();
        g_pRoundMgr->EndRound({.m_nRoundWinner = 0});
        const auto chosen =
            HeardOnce<GAMEPROTO_SC_VVIPTEAM_GAMEEND_MSG>(player->m_hClient, MSG_SC_VVIPTEAM_GAMEEND_MSG).m_Players;
        // The braces make a list with one element, slot 0, and not an empty one.
        EXPECT_EQ(std::vector<int>(chosen.begin(), chosen.end()), chance > 1 ? std::vector{0} : std::vector<int>());
    }
}

// Somebody at 0 can be healed, to 10, but -5 is merely set to 0 and counts as not healed, like a
// player who is already at 100.
TEST_F(PlayerItems, HealUpToAHundred) {
    const struct {
        int health, amount, after;
        bool isHealed;
    } cases[] = {{95, 10, 100, true}, {50, 10, 60, true}, {0, 10, 10, true}, {100, 5, 100, false}, {-5, 10, 0, false}};
    for (const auto& [health, amount, after, isHealed] : cases) {
        player->m_nHealth = health;
        EXPECT_EQ(player->AddHealthCapped(amount), isHealed) << health;
        EXPECT_EQ(player->m_nHealth, after);
    }
}

TEST_F(PlayerItems, ReviveWhoIsNear) {
    ItemBute revive;
    revive.Func4Number = 45;
    GetRoomInfo()->nReviveLimit = 1;
    // The limit is a squared distance: 200 along x gives 40000 of the allowed 62500, while 260
    // gives 67600.
    GetRoomInfo()->fReviveDistance = 250 * 250;
    Fighter& fallen = AddPlayer(3, 0);
    fallen.m_bAlive = false;
    RespawnInfo& record = g_pRoundMgr->m_RespawnInfo[3];
    record = {.m_bInUse = true,
              .m_bReady = true,
              .m_bDead = true,
              .m_fTimeToRespawn = kNoRespawn,
              .m_fReviveCountdown = 5,
              .m_hCharacter = fallen.m_hObject};
    const struct {
        LTVector place;
        // An offset of -140 in y adds 19600 and stays within reach; -160 adds 25600 and doesn't.
        // Positive y weighs far less, and the numbers fit a tenth: 1400 counts like 140, while
        // 1500 like 150 gives exactly 62500, which is already too far.
        bool isNear;
    } cases[] = {{{200, 0, 0}, true},     {{260, 0, 0}, false},   {{200, -140, 0}, true},
                 {{200, -160, 0}, false}, {{200, 1400, 0}, true}, {{200, 1500, 0}, false}};
    for (const auto& [place, isNear] : cases) {
        g_pServer->SetPosition(fallen.m_hObject, place);
        // Reset for each place, or a 3 from an earlier success would hide a failure.
        player->m_nFuncItemTarget = -1;
        EXPECT_EQ(player->OnUseFuncItem(revive), isNear) << place.x << ' ' << place.y;
        EXPECT_EQ(player->m_nFuncItemTarget, isNear ? 3 : -1);
    }

    g_pServer->SetPosition(fallen.m_hObject, {});
    player->m_bAlive = false;
    // A copy of the fallen player's record, which still names his object until the next line puts
    // in the player's own.
    g_pRoundMgr->m_RespawnInfo[0] = record;
    g_pRoundMgr->m_RespawnInfo[0].m_hCharacter = player->m_hObject;
    EXPECT_TRUE(player->OnUseFuncItem(revive));
    EXPECT_EQ(player->m_nFuncItemTarget, 0) << "himself first";
    // One use reaches the room's limit of 1, so the same request is now refused.
    player->m_nFuncItemUses = 1;
    EXPECT_FALSE(player->OnUseFuncItem(revive));
}
