// Somebody does all that one can do with weapons, in any order. What he has in hand and in his belt stays whole, and
// his client knows it.
#include "character/damage.h"
#include "character/weapon_steps.h"
#include "data/host_tables.h"
#include "equipment/weapon.h"
#include "host/host_tables.h"
#include "player/player_obj.h"
#include "protocol/presence.h"
#include "protocol/purchase.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "rules/ai_levels.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "tests/support/characters_pistol.h"
#include "tests/support/gun_field.h"
#include "tests/support/played_match.h"
#include "tests/support/settings.h"

#include <random>

namespace {

// Sends one player through long random runs of weapon requests and checks after each step that his
// hand, his belt and his client's knowledge agree. Act picks an action with a seeded generator and
// either sends it as his client would or calls the rules directly; the match then runs on for a
// moment, and FindFault compares the server's slots with what the client was told. A second
// fixture hands out a character's pistol and checks that its owner holds it after a new round, and
// that a supply site leaves its clip alone while he uses a mounted gun.
constexpr std::string_view kGunAndRope = R"(
WorldModel
    Name             Place
    Pos              0 100 0
    Dims             3000 300 3000
WorldModel
    Name             Room
    Pos              500 0 0
    Dims             10 10 10
CMountedObject
    Name             Gun
    MountedType      1
    LocationTrigger  Place
    LocationWeapon   Room
CRappelArea
    Name             Roof
    Dims             3000 3000 3000
    Start            Top
    End              Top
SLNode
    Name             Top
    Type             RappelWayPoint
    Pos              0 500 0
)";

class JuggledWeapons : public PlayedMatch, public testing::WithParamInterface<int> {
protected:
    static bool MeetsMonsters() { return IsAIGameType(GetParam()); }
    // The monster matches here have the users 8 and 9, the others 0, 1, 8 and 9, so this slot has
    // to be among those that StayWhole passes to Begin.
    static std::uint8_t Slot() { return MeetsMonsters() ? kFirstAIModeSlot : 0; }
    MatchClient& Client() const { return At(Slot()); }
    CPlayerObj& Juggler() const { return Client().Character(); }
    // From 0 to count - 1. A count of 0 would divide by zero, and one above 256 wouldn't fit the
    // byte. All choices draw from the same generator, so a seed repeats the whole story.
    std::uint8_t Roll(int count) { return static_cast<std::uint8_t>(m_Random() % static_cast<unsigned>(count)); }
    // What an honest client would report of his clip; 0 for a slot without a weapon.
    std::uint16_t Clip(int slot) const {
        const CWeapon* const weapon = GetWeapon(Juggler().GetWeaponSlotItem(slot));
        return weapon ? static_cast<std::uint16_t>(weapon->m_nClip) : std::uint16_t{0};
    }
    std::string Act();
    std::string FindFault() const;

    std::mt19937 m_Random{static_cast<unsigned>(Setting("MATCH_SEED", 1))};
};

std::string JuggledWeapons::Act() {
    MatchClient& client = Client();
    CPlayerObj& juggler = Juggler();
    const auto current = static_cast<std::uint8_t>(juggler.GetCurrentWeaponSlot());
    // Only matches against monsters reach the last three actions, as Roll(12) ends at 11. Changing
    // weapons and throwing have two cases each and so come twice as often as the others.
    switch (Roll(MeetsMonsters() ? 15 : 12)) {
        case 0:
        case 1: {
            // The choice doesn't look at his belt, so he can also ask for a slot that is empty or
            // for the one he has in hand.
            const std::uint8_t slot = Roll(7);
            client.Say(MSG_CS_REQ_CHANGEWEAPON,
                       GAMEPROTO_CS_REQ_CHANGEWEAPON{.m_nSlot = slot, .m_nClip = Clip(current), .m_nOldSlot = current});
            return "take " + std::to_string(slot);
        }
        case 2: {
            const std::uint8_t bag = Roll(3);
            client.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = static_cast<std::int8_t>(bag)});
            return "bag " + std::to_string(bag);
        }
        case 3:
        case 4:
            // Sent with whatever he holds, be it a grenade or not. With nothing in hand there is
            // no id to send, and the step passes without a request.
            if (juggler.m_pWeapon)
                client.Say(MSG_CS_THROWGRENADE,
                           GAMEPROTO_CS_THROWGRENADE{.m_vPosition = client.Eyes(),
                                                     .m_nWeaponId = juggler.m_pWeapon->m_nWeaponId});
            return "throw";
        case 5: {
            const std::uint8_t slot = Roll(2);
            client.Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = slot, .m_nClip = Clip(slot)});
            return "drop " + std::to_string(slot);
        }
        case 6:
            // About half of what lies around is asked for, from wherever he stands; whether he is
            // near enough is left to the server.
            for (const CWeapon* const weapon : GetDroppedWeapons())
                if (Roll(2) != 0)
                    client.Say(MSG_CS_PICKUPWEAPONREQ,
                               GAMEPROTO_CS_PICKUPWEAPONREQ{.m_nWeaponHandle = weapon->m_nHandle,
                                                            .m_vPosition = client.Middle(),
                                                            .m_vWeaponPosition = weapon->m_vDropPosition});
            return "pick up";
        case 7: {
            constexpr std::uint16_t kForSale[] = {1, 4, 8, 9, 12, 13, 14};
            const std::uint16_t weapon = kForSale[Roll(std::size(kForSale))];
            // Time and money are granted just before each purchase, so that neither runs out in a
            // match of many minutes.
            g_pRoundMgr->GetRespawnInfo(Slot())->m_fBuyTimeLeft = 1;
            juggler.AddGameMoney(5000);
            client.Say(MSG_CS_BUYWEAPON, GAMEPROTO_CS_BUYWEAPON{.m_nWeaponId = weapon});
            return "buy " + std::to_string(weapon);
        }
        case 8: client.AskForRope(Roll(2) != 0); return "rope";
        case 9:
            client.Say(MSG_CS_USE_MOUNTED_WEAPON_REQ,
                       GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ{.m_hUser = juggler.m_hObject, .m_nIndex = 0});
            return "sit down";
        case 10: client.Say(MSG_CS_RELEASE_MOUNTED_WEAPON_REQ); return "get up";
        case 11:
            // In a death match one step in 60 kills him (1 of 12 actions, then 1 of 5), against
            // monsters one in 75. In team and money matches this action only waits.
            if (Roll(5) != 0 || IsOneOf(GetParam(), kGameTypeTeamMatch, kGameTypeMoneyMatch)) return "wait";
            // Set anew before each death, so that many deaths in one match can't use it up.
            juggler.m_nBaseLife = 5;
            DamageStruct{.m_fDamageAmount = 500}.Send({}, juggler.m_hObject, true);
            return "die";
        case 12: RoundEndEventAI::GetInstance().GiveLevelWeapon(&juggler, 7, 40); return "level weapon";
        case 13: g_pRoundMgr->SendEndFALCustomTime(); return "end of the level weapon";
        default: RoundEndEventAI::GetInstance().GiveSpecialWeapon(&juggler, 11 + Roll(4)); return "special weapon";
    }
}

/// Empty for none. Whoever has thrown his last grenade takes something else in hand by himself.
std::string JuggledWeapons::FindFault() const {
    const CPlayerObj& juggler = Juggler();
    const CWeapon* const inHand = juggler.m_pWeapon;
    const int current = juggler.m_nCurrentWeaponSlot;
    // For a dead player nothing is compared, not even his belt.
    if (!juggler.m_bAlive) return {};
    if (!inHand) return "nothing in hand";
    if (IsThrowableSlot(current) && !inHand->HasAmmoForShot()) return {};
    // Handles are compared and not weapon ids, so another weapon of the same model in that slot is
    // a fault as well.
    if (inHand->m_nHandle != juggler.GetWeaponSlotItem(current)) return "what is in hand isn't in its slot";
    // The gun he sits at is lent to him in the primary slot, so that slot has to be the current
    // one until he gets up.
    if (juggler.m_bLentWeapon && current != kTargetSlotPrimary) return "sits at a gun with something else in hand";
    std::set<std::uint16_t> handles;
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        const CWeapon* const weapon = GetWeapon(juggler.GetWeaponSlotItem(slot));
        if (weapon && !handles.insert(weapon->m_nHandle).second) return "twice in the belt";
        // A grenade slot without ammunition still holds its weapon on the server, but the client
        // has to believe it empty: for it kNoWeapon is expected, as for a slot with nothing in it.
        const bool isTold = weapon && (!IsThrowableSlot(slot) || weapon->HasAmmoForShot());
        if (Client().WeaponIn(slot) != (isTold ? weapon->m_nWeaponId : kNoWeapon))
            return "his client doesn't know slot " + std::to_string(slot);
    }
    return {};
}

TEST_P(JuggledWeapons, StayWhole) {
    // One mounted gun with the id 1, to which MountedType 1 of the world's Gun refers; it lends
    // weapon 7.
    engine.SetTable(kMountedWeaponTable, host::ParseHostTable("id:i weapon:i angle_1..2:f\n1 7 1 1\n", "mounts"));
    const bool isForKills = GetParam() == kGameTypeDeathMatch;
    constexpr int kQuarry = 11, kEasy = 5;
    // isForKills serves as winType, too: a death match gets 1 with a goal of 200, team and money
    // matches get 0 with none.
    Begin({.gameType = GetParam(),
           .winType = MeetsMonsters() ? kEasy : isForKills,
           .goal = isForKills ? 200 : 0,
           .rounds = 9,
           .respawnTime = 1,
           .users = MeetsMonsters() ? Users({8, 9}) : Users({0, 1, 8, 9})},
          kGunAndRope, MeetsMonsters() ? kQuarry : 0);
    // The bags can only be filled once Begin has brought the users in. Both leave some places
    // empty, so a change of bags also has to take weapons out of slots.
    auto& bags = GetUserInfoSlot(Slot())->tBag;
    bags[1].anWeapon = {4, 9, 11, 14, 13, kNoWeapon};
    bags[2].anWeapon = {kNoWeapon, 9, 11, 12, kNoWeapon, kNoWeapon};

    std::string story;
    for (int step = 0; step < 1500; ++step) {
        story += Act() + ", ";
        // Three steps in four last 0.1 seconds, so that requests come while earlier ones still
        // have their effect. On average a step takes 0.275 seconds, and all 1500 about seven
        // minutes.
        Run(Roll(4) != 0 ? 0.1f : 0.8f);
        // Only a fault that is still there after half a second counts.
        if (!FindFault().empty()) Run(0.5f);  // in a new life he has just asked for his bag
        // A failure shows the last 200 characters of the story; the minimum keeps the start from
        // wrapping below zero while the story is shorter.
        ASSERT_EQ(FindFault(), "") << step << ": "
                                   << story.substr(story.size() - std::min<std::size_t>(story.size(), 200));
        ForgetMessages();
    }
}

INSTANTIATE_TEST_SUITE_P(All, JuggledWeapons,
                         testing::Values(kGameTypeTeamMatch, kGameTypeMoneyMatch, kGameTypeDeathMatch, kGameTypeAI),
                         [](const auto& info) { return "GameType" + std::to_string(info.param); });

// The engine belongs to the base class, which is constructed before this member, so it can be
// handed over here.
struct CharactersWeapon : PlayedMatch {
    CharactersPistol charactersPistol{engine};
};

/// It takes turns with his pistol, but only when he selects the slot again.
TEST_F(CharactersWeapon, LeavesASurvivorHisPistol) {
    constexpr std::uint16_t kPistol = 8;
    host::Room match{.gameType = kGameTypeTeamMatch, .rounds = 9, .users = Users({0, 8})};
    match.users[0].weapons = {108, 110};
    Begin(match);
    MatchClient& anna = At(0);
    charactersPistol.Give(anna);
    // First with a round left in the pistol, then with an empty one, in the same match.
    for (const int rounds : {1, 0}) {
        CPlayerObj& player = anna.Character();
        Run(5);
        // Each selection may bring up the other weapon of the slot, so he selects until it is the
        // pistol, ten times at most.
        for (int i = 0; i < 10 && player.m_pWeapon->m_nWeaponId != kPistol; ++i)
            charactersPistol.Select(anna), Run(0.5f);
        ASSERT_EQ(player.m_pWeapon->m_nWeaponId, kPistol) << rounds;
        GetWeapon(player.m_nCharacterWeapon)->SetClipAmmo(rounds);
        // The only opponent dies, so the round ends and the survivor goes into the next one.
        Kill(anna, At(8));
        // His client has just heard of the new round, and has asked for nothing yet.
        const std::uint32_t lives = player.m_nRespawnCount;
        // At most a minute. Only the engine runs, so his client answers nothing, and the loop
        // stops in the very frame in which his new life begins.
        for (int frame = 0; frame < 3600 && player.m_nRespawnCount == lives; ++frame)
            ForgetMessages(), engine.RunFrame(1.0f / 60);
        ASSERT_NE(player.m_nRespawnCount, lives) << rounds;
        ASSERT_TRUE(player.m_pWeapon) << rounds;
        EXPECT_EQ(player.m_pWeapon->m_nWeaponId, kPistol) << rounds;
    }
}

TEST_F(CharactersWeapon, IsntFilledAtASupplySiteBesideAMachineGun) {
    host::Room match{.gameType = kGameTypeTeamMatch, .rounds = 9, .users = Users({0, 8})};
    match.users[0].weapons = {101, 110};
    Begin(match, std::string(GunField::kObjects) + "AmmoSupplySite\n Name Site\n Pos 0 90 0\n Dims 90 90 90\n");
    MatchClient& anna = At(0);
    charactersPistol.Give(anna);
    CWeapon* const pistol = GetWeapon(anna.Character().m_nCharacterWeapon);
    ASSERT_TRUE(pistol);
    // Makes sure that the pistol is in his belt. Otherwise its unchanged clip would prove nothing
    // at the end.
    ASSERT_EQ(anna.Character().GetWeaponSlotItem(kTargetSlotSecondary), pistol->m_nHandle);
    pistol->SetClipAmmo(1);
    ASSERT_EQ(GunField{engine}.Use(anna), 0);
    anna.AskForAmmunition();
    // The request was granted and told once, so the pistol's clip stays at 1 by choice and not
    // because nothing was filled.
    EXPECT_EQ(anna.CountHeard(MSG_SC_RECHARGEALLWEAPON), 1u);
    EXPECT_EQ(pistol->m_nClip, 1);
}

}  // namespace
