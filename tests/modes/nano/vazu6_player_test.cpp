/*
 * Plays players of the Vazu6 mode through requests like those of their clients and checks the
 * notices sent back and the state left behind. The fixture loads a small weapon list and rule
 * table, so most distances, times and healths in the tests can be traced to numbers here. Tests
 * add soldiers, mutants or human bosses along one axis, send requests with Say, move time on with
 * Pass and read what was sent. Sent messages pile up in engine.sent until something forgets them,
 * so the place where they are cleared decides what a count means.
 */
#include "character/damage_types.h"
#include "cheat/options.h"
#include "data/host_tables.h"
#include "data/nano_character_bute.h"
#include "data/weapon_bute.h"
#include "equipment/distribution_box.h"
#include "modes/nano/vazu6/player.h"
#include "modes/nano/vazu6/score.h"
#include "modes/nano/vazu6/vazu6.h"
#include "player/carry.h"
#include "protocol/damage.h"
#include "protocol/fire.h"
#include "protocol/items.h"
#include "protocol/match_notices.h"
#include "protocol/movement.h"
#include "protocol/nano.h"
#include "protocol/roles.h"
#include "protocol/round.h"
#include "protocol/skills.h"
#include "protocol/throwing.h"
#include "tests/player/life_fixture.h"

namespace {

// These numbers are positions in the weapon list that the fixture's constructor passes on, where
// entry 0 is empty. The rule table and SubWeaponIndex refer to them too: boss_weapon 3 is kBlade,
// box_weapon 6 is kBoxGrenade, and the blade's sub-weapon 4 is kDrawnBlade. Whoever moves an entry
// has to change these as well.
enum : std::uint16_t { kRifle = 1, kKnife, kBlade, kDrawnBlade, kStiffGrenade, kBoxGrenade };

// The values stand in the order of the names, with two columns each for debuff_0..1 and dash_1..2.
// That gives a cool-down of 5, a roar range of 800, debuffs of 0.5 and 0.25, low health at 300 and
// a cut range of 400. Several tests put players right on such a limit and one unit beyond it.
constexpr const char* kRule =
    "roar_cool_down:f roar_range:f debuff_0..1:f dash_1..2:f push_back_scale:f boss_kind:i boss_weapon:i box_weapon:i "
    "low_health:i cut_range:f speed_limit:f\n"
    "5 800 0.5 0.25 1000 2 3 7 3 6 300 400 1500\n";

class Vazu6Player : public LifeFixture {
protected:
    Vazu6Player()
        : LifeFixture({"", "(TargetSlot 0) (NanoAmmoPerMagazine 30) (NanoMaxAmmo 90)",
                       "(TargetSlot 2) (WeaponClass 7) (NanoAmmoPerMagazine 1)",
                       "(TargetSlot 2) (WeaponClass 7) (NanoAmmoPerMagazine 1) (SubWeaponIndex 4)",
                       "(TargetSlot 2) (WeaponClass 7) (NanoAmmoPerMagazine 1)",
                       "(TargetSlot 3) (WeaponClass 6) (NanoAmmoPerMagazine 1) (Range 5) (StiffEffectDuration 10) "
                       "(StiffEffectMoveSpeedPenalty 0.5)",
                       "(TargetSlot 4) (WeaponClass 6) (NanoAmmoPerMagazine 1)"}) {}
    void SetUp() override {
        StartFight(kGameTypeVazu6);
        engine.SetTable(kVazu6Table, host::ParseHostTable(kRule, "78"));
        engine.SetMilliseconds(100000);
    }

    // Messages are forgotten at the end, so a test that adds several players starts counting after
    // the last of them.
    GamePlayer_Vazu6& AddSoldier(std::uint8_t slot, float x) {
        auto& player = AddPlayer<GamePlayer_Vazu6>(slot, slot);
        Move(player, x);
        Give(player, kRifle, kTargetSlotPrimary);
        Give(player, kKnife, kTargetSlotMelee);
        player.SetCurrentWeapon(kTargetSlotPrimary, {});
        player.CreateStiffActivator();
        ForgetMessages();
        return player;
    }
    // He changes after AddSoldier has cleared the messages, so the notices of the change can still
    // be read, as the first test does with the roar's readiness.
    GamePlayer_Vazu6& AddNano(std::uint8_t slot, float x, int kind = 2) {
        GamePlayer_Vazu6& player = AddSoldier(slot, x);
        player.BecomeNano(2000, kind, kNoPlayer, true, kGameTypeVazu6);
        player.SetWeaponSlotItem(kTargetSlotPrimary, kNoWeapon);
        player.SetCurrentWeapon(kTargetSlotMelee, {});
        return player;
    }
    GamePlayer_Vazu6& AddBoss(std::uint8_t slot, float x) {
        GamePlayer_Vazu6& player = AddSoldier(slot, x);
        player.BecomeHumanBoss(3000);
        return player;
    }
    static void Move(const CCharacter& character, float x) { g_pServer->SetPosition(character.m_hObject, {x, 0, 0}); }

    static void Say(GamePlayer_Vazu6& player, const MessageWriter& message) {
        player.OnMessage(player.m_hObject, message);
    }
    template <class Message>
    static void Say(GamePlayer_Vazu6& player, MessageNumber number, Message message) {
        // The number follows the last one taken from this player, and the cast lets it wrap from
        // 255 to 0.
        message.m_nSequence = static_cast<std::uint8_t>(player.m_nLastSequence + 1);
        Say(player, Pack(number, message));
    }
    void Cut(GamePlayer_Vazu6& boss, const CCharacter& target) {
        MessageWriter request = Pack(MSG_CS_USE_CUTTING);
        request.WriteObject(target.m_hObject);
        Say(boss, request);
    }
    // The clock goes forward for everybody, but only the listed players have their components
    // updated. An effect that depends on somebody's update stands still while he is left out.
    void Pass(std::initializer_list<GamePlayer_Vazu6*> players, float seconds) {
        engine.SetMilliseconds(g_pServer->Milliseconds() + static_cast<std::uint32_t>(seconds * 1000));
        for (GamePlayer_Vazu6* const player : players) player->UpdateComponents(seconds);
    }

    /// Debuffs as the clients hear of them: "+kind value" and "-kind", of one character.
    std::string HeardDebuffs(const CPlayerObj& player) {
        std::string text;
        for (const SentMessage& sent : engine.sent.messages) {
            // The fields have to be read in the order in which they were written: number, object,
            // kind, and then a value that only a start carries.
            MessageReader message = sent.Reader();
            const std::uint32_t number = message.ReadBits(16);
            if (sent.to != SentMessage::To::AllClients || !IsOneOf(number, MSG_SC_BUFF_START, MSG_SC_BUFF_END))
                continue;
            if (message.ReadObject() != player.m_hObject) continue;
            const std::string kind = std::to_string(message.ReadBits(16));
            // to_string writes six decimals, so 0.5 becomes 0.500000 and is cut to 0.50.
            text += number == MSG_SC_BUFF_END
                        ? "-" + kind + " "
                        : "+" + kind + " " + std::to_string(message.ReadFloat()).substr(0, 4) + " ";
        }
        // This drops the messages about other players, too. A test that asks about two players at
        // the same moment has to put a copy back in between.
        ForgetMessages();
        return text;
    }
};

TEST_F(Vazu6Player, TheRoarDisarmsWhoeverStaysWithinReach) {
    GamePlayer_Vazu6& nano = AddNano(0, 0, 28);
    EXPECT_EQ(Heard<GAMEPROTO_SC_ROAR_READY>(nano, MSG_SC_ROAR_READY).size(), 1u);
    GamePlayer_Vazu6 &near = AddSoldier(1, 800), &far = AddSoldier(2, 801), &doomed = AddSoldier(3, 0);
    GamePlayer_Vazu6& gunner = AddSoldier(5, 0);
    gunner.TakeSpecialWeapon({}, *GetWeapon(CreateWeapon(kRifle, kNoPlayer)));
    AddNano(4, 0);
    Say(nano, Pack(MSG_CS_ROAR_START));
    Pass({&nano}, 0.5f);
    EXPECT_EQ(HeardDebuffs(near), "+0 0.50 ");
    EXPECT_EQ(near.GetCurrentWeaponSlot(), kTargetSlotPrimary);

    // Turning into a mutant lifts the first debuff at once, and half a second later he gets no
    // second one, although he stands at distance 0.
    doomed.BecomeNano(2000, kNanoUsual, 0, true, kGameTypeVazu6);
    EXPECT_EQ(HeardDebuffs(doomed), "-0 ");
    Pass({&nano}, 0.5f);
    const auto sent = engine.sent.messages;
    EXPECT_EQ(HeardDebuffs(near), "-0 +1 0.25 ");
    engine.sent.messages = sent;
    EXPECT_EQ(HeardDebuffs(far) + HeardDebuffs(doomed), "");
    EXPECT_EQ(near.GetCurrentWeaponSlot(), kTargetSlotMelee);
    EXPECT_EQ(near.GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);
    EXPECT_FALSE(gunner.m_bLentWeapon) << "he can't hold a machine gun either";
    EXPECT_EQ(gunner.GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);

    // It cools down.
    Say(nano, Pack(MSG_CS_ROAR_END));
    Say(nano, Pack(MSG_CS_ROAR_START));
    // The start just before this falls into the cool-down and does nothing: near hears his second
    // debuff end and no new first one. 4.9 and 0.2 seconds make 5.1, which is past the table's 5,
    // so the readiness comes back.
    Pass({&nano}, 4.9f);
    Pass({&nano}, 0.2f);
    const auto ready = Heard<GAMEPROTO_SC_ROAR_READY>(nano, MSG_SC_ROAR_READY);
    ASSERT_EQ(ready.size(), 2u);
    EXPECT_FALSE(ready[0].m_bReady);
    EXPECT_EQ(ready[0].m_fCoolDown, 5);
    EXPECT_TRUE(ready[1].m_bReady);
    EXPECT_EQ(HeardDebuffs(near), "-1 ");

    // His death doesn't end it, but his next life does.
    Say(nano, Pack(MSG_CS_ROAR_START));
    nano.m_bAlive = false;
    // He is marked dead after the start and before the first update, and that update still weakens
    // near. It takes the respawn to lift the debuff.
    Pass({&nano}, 0.1f);
    EXPECT_EQ(HeardDebuffs(near), "+0 0.50 ");
    nano.Respawn(true, 0, -1);
    EXPECT_EQ(HeardDebuffs(near), "-0 ");

    // Who leaves while he roars leaves nobody weak.
    Move(nano, 0);
    // From 0 he reaches near at exactly 800 again. The new kind can roar at once, although no
    // request has ended the roar before.
    nano.BecomeNano(2000, kNanoArmoured, kNoPlayer, true, kGameTypeVazu6);
    Say(nano, Pack(MSG_CS_ROAR_START));
    Pass({&nano}, 0.1f);
    EXPECT_EQ(HeardDebuffs(near), "+0 0.50 ");
    g_pCharacterMgr->DeleteCharacter(0);
    RunFrames();
    EXPECT_EQ(HeardDebuffs(near), "-0 ");
}

TEST_F(Vazu6Player, TheRoarReachesTheDeadButNobodyWhoWatches) {
    GamePlayer_Vazu6 &nano = AddNano(0, 0, 28), &dead = AddSoldier(1, 0), &watcher = AddSoldier(2, 0);
    dead.m_bAlive = false;
    // Watching is noted in the user's entry and not in the player object, so he stands at distance
    // 0 like the dead one and is passed over all the same.
    GetUserInfoSlot(2)->bObserver = true;
    Say(nano, Pack(MSG_CS_ROAR_START));
    Pass({&nano}, 0.1f);
    const auto sent = engine.sent.messages;
    EXPECT_EQ(HeardDebuffs(dead), "+0 0.50 ");
    engine.sent.messages = sent;
    EXPECT_EQ(HeardDebuffs(watcher), "");
}

TEST_F(Vazu6Player, WhoBecomesTheHumanBossOnARopeComesDownWithAFullBlade) {
    GamePlayer_Vazu6& soldier = AddSoldier(0, 0);
    soldier.OnRappelInteractiveReq(4, 2.5f, false);
    soldier.BecomeHumanBoss(3000);
    // He turned into the boss while still on the rope, so the blade is checked after he has let
    // go. Its magazine holds 1 by the weapon list, which makes a clip of 1 a full one.
    soldier.EndRappel(4);
    ASSERT_EQ(soldier.m_pWeapon->m_nWeaponId, kBlade);
    EXPECT_EQ(soldier.m_pWeapon->m_nClip, 1);
}

TEST_F(Vazu6Player, TheHumanBossCutsOneLivingMutantWithinReach) {
    GamePlayer_Vazu6 &boss = AddBoss(0, 0), &rival = AddBoss(1, 0), &soldier = AddSoldier(2, 0);
    GamePlayer_Vazu6 &nano = AddNano(3, 400), &far = AddNano(4, 401), &corpse = AddNano(5, 0);
    corpse.m_bAlive = false;
    // Refused are the boss himself, a soldier, a mutant at 401 where the range is 400, and a dead
    // one at distance 0. None of them may stay behind as a target.
    for (const CCharacter* const wrong : std::initializer_list<CCharacter*>{&boss, &soldier, &far, &corpse}) {
        Cut(boss, *wrong);
        EXPECT_FALSE(boss.HasCutTarget()) << int{wrong->tCharacterIndex};
    }
    Cut(boss, nano);
    // The second boss asks for a victim who is already taken and gets nothing, so one target is
    // announced. Low health is no condition for a cut: the mutant has his full 2000, far above the
    // 300 of the table.
    Cut(rival, nano);
    EXPECT_EQ(boss.GetCutTarget(), &nano) << "unhurt as he is";
    EXPECT_FALSE(rival.HasCutTarget());
    EXPECT_EQ(CountHeard(soldier, MSG_SC_CUTTING_TARGET), 1u);

    int cuts = 0;
    boss.SetEventHandler(Vazu6Event::Cut, [&] { ++cuts; });
    // The blow falls one second after the request: at 0.9 the mutant lives, at 1.0 he is dead. The
    // cool-down that follows is over another second later.
    Pass({&boss, &rival}, 0.9f);
    EXPECT_TRUE(nano.m_bAlive);
    Pass({&boss, &rival}, 0.1f);
    EXPECT_FALSE(nano.m_bAlive);
    EXPECT_EQ(cuts, 1);
    EXPECT_EQ(CountHeard(boss, MSG_SC_PLAYER_WARP), 1u);
    EXPECT_TRUE(IsCutCoolingDown(&boss));
    Pass({&boss}, 1);
    EXPECT_FALSE(IsCutCoolingDown(&boss));

    // Nobody inherits the blow.
    Move(far, 0);
    Cut(boss, far);
    EXPECT_TRUE(boss.HasCutTarget());
    // Slot 4 gets a new mutant before the blow is due. If the boss kept only the slot, the
    // newcomer would die in the other's place, so the target has to vanish with the character.
    g_pCharacterMgr->DeleteCharacter(4);
    const GamePlayer_Vazu6& next = AddNano(4, 0);
    EXPECT_FALSE(boss.HasCutTarget());
    Pass({&boss}, 1.1f);
    EXPECT_TRUE(next.m_bAlive);
}

TEST_F(Vazu6Player, WeakMutantsAreShownToTheHumanBoss) {
    GamePlayer_Vazu6 &boss = AddBoss(0, 0), &nano = AddNano(3, 0);
    std::string marks;
    // 300 counts as weak and 301 doesn't. A notice comes when that changes, so 200 right after 300
    // brings none, and a dead mutant with 0 is marked again.
    for (const int health : {301, 300, 200, 301, 0}) {
        nano.m_nHealth = health;
        nano.m_bAlive = health > 0;
        Pass({&boss}, 0.1f);
        for (MessageReader message : MatchFixture::Heard(boss.m_hClient, MSG_SC_LESSHP_TARGET)) {
            // The slot comes first and the object second. It is the mutant's own object when he is
            // marked and a different value when the mark is taken off.
            EXPECT_EQ(message.ReadBits(8), 3u);
            marks += std::to_string(health) + (message.ReadObject() == nano.m_hObject ? "+ " : "- ");
        }
        ForgetMessages();
    }
    EXPECT_EQ(marks, "300+ 301- 0+ ");
}

TEST_F(Vazu6Player, TheHumanBossDashesAndDefendsWithHisBlade) {
    GamePlayer_Vazu6& boss = AddSoldier(0, 0);
    boss.BecomeHumanBoss(3000);
    const auto role = Heard<GAMEPROTO_SC_HUMANBOSS_INDEX>(boss, MSG_SC_ZEDA4_HUMANBOSS_INDEX);
    ASSERT_EQ(role.size(), 1u);
    EXPECT_EQ(role[0].m_nKind, 7);
    EXPECT_EQ(role[0].m_nHealth, 3000);
    EXPECT_EQ(boss.m_pWeapon->m_nWeaponId, kBlade);
    EXPECT_EQ(boss.GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);

    const auto dash = [&](std::int16_t direction) {
        Say(boss, MSG_CS_MOVE_DASH, GAMEPROTO_CS_MOVE_DASH{.m_nDirection = direction});
    };
    dash(0);
    EXPECT_FALSE(IsDashing(&boss)) << "only in his stance";
    Say(boss, Pack(MSG_CS_STANCE_CHANGE_ACTIVATE));
    EXPECT_EQ(boss.GetActiveWeapon()->m_nWeaponId, kDrawnBlade);
    dash(1);
    dash(1);
    EXPECT_TRUE(IsDashing(&boss));
    auto& option = GetCheckOption<CKnifeHack>();
    // The option is reached by reference and outlives this test, so its old value is kept and put
    // back below.
    const CKnifeHack before = std::exchange(option, {});
    option.m_bActive = option.m_bKickUser = true;
    option.m_fDistTolerance = 1;
    const auto isTooFar = [&] {
        // True means that the check objects to a blow at a point 120 units away along x.
        return HackKnife::Check(&boss, boss.GetPosition(), kDrawnBlade, boss.GetPosition() + LTVector{120, 0, 0}, true);
    };
    EXPECT_FALSE(isTooFar()) << "since his last report he has dashed on";
    Say(boss, MSG_CS_MOVE_DASH_END, GAMEPROTO_CS_MOVE_DASH_END{});
    EXPECT_FALSE(isTooFar()) << "it was still before the end";
    // The end of the dash alone doesn't make the check strict again, since the last reported
    // position may be older than that. The next movement report does, even if it names the same
    // place.
    Say(boss, MSG_CS_VELANDROT, GAMEPROTO_CS_VELANDROT{.m_vPosition = boss.GetPosition()});
    EXPECT_TRUE(isTooFar());
    option = before;
    EXPECT_FALSE(IsDashing(&boss));
    // The square of 1e30 is beyond the range of a float, so this rotation has no finite length to
    // be scaled by.
    Say(boss, MSG_CS_MOVE_DASH, GAMEPROTO_CS_MOVE_DASH{.m_rRotation = {1e30f, 1e30f, 1e30f, 1}});
    EXPECT_FALSE(IsDashing(&boss)) << "that is no direction";
    dash(-1);
    // Five dashes were asked for and two are heard. The one outside the stance, the repeated one
    // and the one with the huge rotation bring no notice.
    const auto dashes = Heard<GAMEPROTO_SC_MOVE_DASH>(boss, MSG_SC_MOVE_DASH);
    ASSERT_EQ(dashes.size(), 2u);
    // Direction 1 gives a vector of length 1 halfway between -x and +z, and -1 gives no movement.
    // The values 1000 and 2 are dash_1 and dash_2.
    EXPECT_NEAR(VectorDistance(dashes[0].m_vDash, {-0.7071f, 0, 0.7071f}), 0, 0.001f);
    EXPECT_EQ(dashes[0].m_fValues, (std::array<float, 2>{1000, 2}));
    EXPECT_EQ(dashes[1].m_vDash, LTVector{});

    EXPECT_FALSE(boss.TryBladeDefence({0, 0, 1}));
    Say(boss, Pack(MSG_CS_DEFENSE_START));
    // He is already being carried when the blow comes, to show that the parry adds its push and
    // leaves the flight in place. The push is the direction times push_back_scale: (0, 0, 1) by 3
    // gives (0, 0, 3).
    BeginCarry(boss, {.m_Points = {{9000, 0, 0}}, .m_fAside = 100}, 5);
    EXPECT_TRUE(boss.TryBladeDefence({0, 0, 1}));
    EXPECT_TRUE(IsCarriedAt(boss, boss.GetPosition() + LTVector{0, 0, 3})) << "he is pushed there";
    EXPECT_TRUE(IsCarriedAt(boss, {9000, 0, 0})) << "he flies on";
    Say(boss, Pack(MSG_CS_DEFENSE_END));
    EXPECT_FALSE(boss.TryBladeDefence({0, 0, 1}));
    const auto parried = Heard<GAMEPROTO_SC_DEFENSE_SUCCESS>(boss, MSG_SC_DEFENSE_SUCCESS);
    ASSERT_EQ(parried.size(), 1u);
    EXPECT_EQ(parried[0].m_vPushBack, (LTVector{0, 0, 3}));

    boss.BecomeNano(2000, kNanoUsual, 3, true, kGameTypeVazu6);
    EXPECT_FALSE(boss.m_bNano) << "he is beyond infection";
}

// The grenade's Range 5 means 500 units: near at 500 is stiffened, far at 501 is not. An area
// opens for a grenade that the server has seen thrown, not on the client's word alone.
TEST_F(Vazu6Player, OnlyAThrownGrenadeStiffensMutants) {
    GamePlayer_Vazu6 &soldier = AddSoldier(0, 0), &near = AddNano(1, 500), &far = AddNano(2, 501);
    // Returns how many stiffening notices near hears within a tenth of a second. They tell of
    // other mutants as well, so two victims give 2 further down.
    const auto open = [&](std::uint8_t owner = 0) {
        ForgetMessages();
        Say(soldier, MSG_CS_STIFFAREA_ACTIVATE,
            GAMEPROTO_CS_STIFFAREA_ACTIVATE{.m_bOn = true, .m_nWeaponId = kStiffGrenade, .m_nPlayer = owner});
        Pass({&soldier}, 0.1f);
        return Heard<GAMEPROTO_SC_STIFF>(near, MSG_SC_STIFF).size();
    };
    EXPECT_EQ(open(), 0u) << "he has none";
    const auto throwOne = [&] {
        soldier.m_bAlive = true;
        soldier.m_pWeapon = &Give(soldier, kStiffGrenade, kTargetSlotThrowable1);
        soldier.m_nCurrentWeaponSlot = kTargetSlotThrowable1;
        Say(soldier, MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kStiffGrenade});
    };
    throwOne();
    EXPECT_EQ(soldier.GetWeaponSlotItem(kTargetSlotThrowable1), kNoWeapon);
    // Neither his death nor the clearing of his buffs takes the right to the area away. The
    // request with a wrong owner doesn't use it up either, as the next one succeeds.
    soldier.m_bAlive = false;
    soldier.ClearBuffIds();  // with the next life
    EXPECT_EQ(open(1), 0u) << "another one's";
    EXPECT_EQ(open(), 1u);
    EXPECT_EQ(HeardDebuffs(near), "+0 0.50 ");

    // A newcomer sees it, and nobody is stiffened again.
    CPlayerObj& late = AddPlayer(9, 9);
    g_pServer->SetClientObject(late.m_hClient, &late);
    soldier.SendStiffAreasTo(late.m_hClient);
    EXPECT_EQ(CountHeard(late, MSG_SC_STIFFAREA_ACTIVATE), 1u);
    EXPECT_EQ(CountHeard(late, MSG_SC_STIFF), 1u);
    EXPECT_EQ(HeardDebuffs(near), "");

    Move(far, 0);
    far.m_bAlive = false;
    Pass({&soldier}, 0.1f);
    EXPECT_EQ(HeardDebuffs(far), "+0 0.50 ") << "dead or alive";
    // 0.2 seconds have passed since the area opened, so 10 more go beyond the grenade's duration
    // of 10. The area closes without a request.
    Pass({&soldier}, 10);
    const auto areas = Heard<GAMEPROTO_SC_STIFFAREA_ACTIVATE>(late, MSG_SC_STIFFAREA_ACTIVATE);
    ASSERT_EQ(areas.size(), 1u);
    EXPECT_FALSE(areas[0].m_bOn);
    EXPECT_EQ(HeardDebuffs(near), "-0 ");

    EXPECT_EQ(open(), 0u) << "each grenade opens one";
    throwOne();
    EXPECT_EQ(open(), 2u);
    // A new activator gives up the open area, so near hears his debuff begin and end in one batch.
    soldier.CreateStiffActivator();
    EXPECT_EQ(HeardDebuffs(near), "+0 0.50 -0 ");
}

TEST_F(Vazu6Player, HitsAreToldWithoutTheirSender) {
    GamePlayer_Vazu6 &nano = AddNano(0, 0), &soldier = AddSoldier(1, 0);
    const auto hit = [&](float amount) {
        ForgetMessages();
        Hit(soldier, nano, amount);
        return Heard<GAMEPROTO_SC_DAMAGE>(nano, MSG_SC_DAMAGE);
    };
    // 300 doesn't fit into the eight bits of the notice and arrives as 300 - 256 = 44. Health and
    // score keep the whole number: 2000 - 300 = 1700.
    auto notices = hit(300);
    ASSERT_EQ(notices.size(), 1u);
    EXPECT_EQ(notices[0].m_nAttacker, kNoPlayer);
    EXPECT_EQ(notices[0].m_nDamage, 44) << "the low byte";
    EXPECT_EQ(nano.m_nHealth, 1700);
    EXPECT_EQ(Heard<GAMEPROTO_SC_SCORE>(nano, MSG_SC_SCORE).at(0).m_nHealth, 1700);

    nano.m_bDamageTenth = true;
    nano.StartTimedModifier(10);
    // With the flag set and the modifier running, 1234 costs 1 point, while 900 costs none and
    // isn't even told. That fits a thousandth, rounded down.
    EXPECT_EQ(hit(1234).size(), 1u);
    EXPECT_EQ(nano.m_nHealth, 1699);
    EXPECT_TRUE(hit(900).empty());
    engine.SetMilliseconds(g_pServer->Milliseconds() + 10000);
    nano.m_bDamageTenth = false;
    // 1699 - 1200 = 499 brings the warning; the next hit leaves 399 and doesn't repeat it.
    hit(1200);
    EXPECT_EQ(CountHeard(soldier, MSG_SC_NANOGHOST_EVE_OF_DEATH), 1u);
    hit(100);
    EXPECT_EQ(CountHeard(soldier, MSG_SC_NANOGHOST_EVE_OF_DEATH), 0u);
    EXPECT_EQ(nano.m_nHealth, 399);

    // The human boss is hurt by claws.
    soldier.BecomeHumanBoss(3000);
    Hit(nano, soldier, 200, kDamageMelee);
    EXPECT_EQ(soldier.m_nHealth, 2800);
}

TEST_F(Vazu6Player, SupplyBoxesServeTheLivingOnce) {
    GamePlayer_Vazu6 &nano = AddNano(0, 0), &soldier = AddSoldier(1, 0);
    int taken = 0;
    for (GamePlayer_Vazu6* const player : {&nano, &soldier})
        player->SetEventHandler(Vazu6Event::BoxTaken, [&] { ++taken; });
    CDistributionBoxMgr& boxes = CDistributionBoxMgr::Instance();
    boxes.Reset();
    const auto touch = [&](GamePlayer_Vazu6& player, int id) {
        Say(player, MSG_CS_TOUCH_DISTRIBUTIONBOX, GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX{.m_nBoxId = id});
    };
    const auto place = [&](int kind) {
        boxes.SpawnBoxAt(kind, {}, {});
        // Takes the highest id for the new box, which holds as long as ids grow. It also means
        // that the next number is still free.
        return boxes.m_Boxes.rbegin()->first;
    };
    const int first = place(1);
    touch(nano, first + 1);
    EXPECT_EQ(taken, 0) << "there is no such box";
    nano.m_bAlive = false;
    touch(nano, first);
    EXPECT_EQ(taken, 0);
    nano.m_bAlive = true;
    touch(nano, first);
    touch(nano, first);
    EXPECT_EQ(taken, 1);

    // Who has the box's grenade already leaves it to others.
    const int weaponBox = place(1);
    // This is the table's box_weapon, so his touch leaves the box standing. Once the slot is
    // empty, the same box is taken.
    Give(soldier, kBoxGrenade, kTargetSlotThrowable2);
    touch(soldier, weaponBox);
    EXPECT_TRUE(boxes.FindBox(weaponBox));
    soldier.SetWeaponSlotItem(kTargetSlotThrowable2, kNoWeapon);
    touch(soldier, weaponBox);
    EXPECT_FALSE(boxes.FindBox(weaponBox));
    EXPECT_EQ(taken, 2);

    EXPECT_TRUE(soldier.AddShieldCharges(3));
    // No charges are added while some are left. The 3 stay, and one infection spends one of them.
    EXPECT_FALSE(soldier.AddShieldCharges(1));
    EXPECT_TRUE(soldier.SpendInfectionShield(&nano));
    EXPECT_EQ(soldier.m_nAntiNanoShield, 2);
}

TEST_F(Vazu6Player, MutantsChooseTheirKindOnceForEachLife) {
    GamePlayer_Vazu6& nano = AddNano(0, 0, 1);
    int changes = 0;
    nano.SetEventHandler(Vazu6Event::KindChanged, [&] { ++changes; });
    const auto choose = [&](std::uint8_t kind) {
        Say(nano, MSG_CS_NANO_TRANSFORM_REQ, GAMEPROTO_CS_NANO_TRANSFORM_REQ{.m_nNanoKind = kind});
        return nano.m_nNanoCharacterId;
    };
    const auto acknowledge = [&] { Say(nano, MSG_CS_RESPAWN_ACK, GAMEPROTO_CS_RESPAWN_ACK{}); };
    EXPECT_EQ(choose(2), 1) << "not allowed yet";
    // The choice opens when his client has acknowledged the new life. Refused requests, before or
    // after that, don't use it up.
    ExpectRespawnAck(nano);
    acknowledge();
    for (const std::uint8_t kind : {28, 29, 30, 200}) EXPECT_EQ(choose(kind), 1);
    EXPECT_EQ(choose(3), 3) << "of any grade";
    acknowledge();
    EXPECT_EQ(choose(1), 3) << "once";
    EXPECT_EQ(changes, 1);

    // A mutant comes back with the health that he had.
    nano.m_nHealth = 10;
    // -1 names no health of its own: he gets the 2000 with which he was made a mutant, not the 10
    // he has left.
    nano.BecomeNano(-1, 3, kNoPlayer, true, kGameTypeVazu6);
    EXPECT_EQ(nano.m_nHealth, 2000);
}

TEST_F(Vazu6Player, AMutantsThrowCostsNoHealth) {
    GamePlayer_Vazu6& nano = AddNano(0, 0);
    auto& kind = const_cast<NanoCharacterBute&>(*GetNanoCharacterBute(kNanoUsual));
    kind.NanoSkill = kThrowSkill;
    kind.NanoSkillWeaponIndex = kStiffGrenade;
    nano.m_pWeapon = &Give(nano, kStiffGrenade, kTargetSlotThrowable1);
    nano.m_nCurrentWeaponSlot = kTargetSlotThrowable1;
    Pass({&nano}, 0.2f);
    Say(nano, MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kStiffGrenade});
    EXPECT_EQ(CountHeard(nano, MSG_SC_THROWGRENADE), 1u);
    EXPECT_EQ(nano.m_nHealth, 2000);
}

TEST_F(Vazu6Player, AMutantHardensByHisOwnSkillOnly) {
    GamePlayer_Vazu6& nano = AddNano(0, 0);
    engine.SetTable(kSkillTable, host::ParseHostTable("id:i duration:i\n10 30000\n", "32"));
    const auto harden = [&](std::uint32_t wait) {
        engine.SetMilliseconds(g_pServer->Milliseconds() + wait);
        GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL report;
        report.m_nSkill = kHardSkin;
        Say(nano, MSG_CS_NANO_REPORT_ACTIVE_SKILL, report);
        return nano.UpdateTimedModifier();
    };
    EXPECT_FALSE(harden(1000));
    const_cast<NanoCharacterBute&>(*GetNanoCharacterBute(kNanoUsual)).NanoSkill = kHardSkin;
    ExpectRespawnAck(nano);
    EXPECT_FALSE(harden(0)) << "his client doesn't know of this life yet";
    // Takes acknowledgements until his messages count for the new life. The bound of 100 keeps a
    // failure from hanging the test.
    for (int i = 0; i < 100 && SpeaksOfOldLife(nano); ++i) TakeRespawnAck(nano);
    EXPECT_TRUE(harden(0));
    // After 10000 ms the effect is over and a new report is refused. Another 20000 make 30000
    // since the granted one, as in the table, so the refused report hasn't started the wait anew.
    EXPECT_FALSE(harden(10000)) << "it has to cool down";
    EXPECT_TRUE(harden(20000));
}

TEST_F(Vazu6Player, ARoundIsWorthMoreAmongManyPlayers) {
    for (const std::uint8_t slot : {0, 1, 2, 3}) AddSoldier(slot, 0);
    const auto getBonus = [] {
        Nano::PlayerScore_Vazu6 score;
        score.AddSurvivalBonus();
        return score.m_nRewardA;
    };
    EXPECT_EQ(getBonus(), 2);
    // With one of the four watching, three are counted, and the bonus falls from 2 to 1.
    GetUserInfoSlot(3)->bObserver = true;
    EXPECT_EQ(getBonus(), 1);
}

TEST_F(Vazu6Player, GunsAreSilentInTheHandsOfAMutant) {
    GamePlayer_Vazu6& soldier = AddSoldier(0, 0);
    const auto fire = [&] {
        const int before = soldier.m_pWeapon->m_nClip;
        GAMEPROTO_CS_CLIENTFIRE shot{.m_nBulletCount = 1, .m_nWeaponId = kRifle};
        engine.SetMilliseconds(g_pServer->Milliseconds() + 1000);
        Say(soldier, MSG_CS_CLIENTFIRE, shot);
        return before - soldier.m_pWeapon->m_nClip;
    };
    EXPECT_EQ(fire(), 1);
    // He is changed directly because AddNano would take the rifle away, and then there would be
    // nothing to fire.
    soldier.BecomeNano(2000, kNanoUsual, kNoPlayer, true, kGameTypeVazu6);
    EXPECT_EQ(fire(), 0);
}

TEST_F(Vazu6Player, LevelsAddMagazines) {
    GamePlayer_Vazu6& soldier = AddSoldier(0, 0);
    const CWeapon& rifle = *soldier.m_pWeapon;
    soldier.RegisterWeaponAndSubs(*soldier.m_pWeapon);
    ASSERT_EQ(rifle.m_nReserve, 90);
    soldier.GrantExtraMagazines(1);
    EXPECT_EQ(rifle.m_nReserve, 120);
    soldier.m_pWeapon->SetReserveAmmo(0);
    // The argument is a total and not an addition: after 1, a grant of 3 brings two more
    // magazines, 2 * 30 = 60, into the empty reserve. The maximum becomes 90 + 3 * 30 = 180.
    soldier.GrantExtraMagazines(3);
    EXPECT_EQ(rifle.m_nReserve, 60);
    EXPECT_EQ(rifle.GetMaxReserveAmmo(), 180);
}

}  // namespace
