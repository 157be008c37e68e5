// What all tech cards share. The card of these tests gives a launcher, as real ones do.
#include "character/achievements.h"
#include "cheat/options.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "host/host_tables.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/replication.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/movement.h"
#include "protocol/throwing.h"
#include "protocol/wave.h"
#include "protocol/weapon.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "tests/support/characters_pistol.h"
#include "tests/support/played_match.h"

namespace {

// Plays wave mode matches with two registered test cards and checks how a card is made, graded,
// used, cooled down, swapped for a while and dropped. The fixture registers the card factories,
// starts a match and gives cards to three players; the tests then act through client messages or
// direct calls on the card. Results are read from the server's objects and from the messages that
// each client heard. Script functions and levels have to be in place before the cards are made.
constexpr auto kTestCard = static_cast<TechCardType>(7), kOtherCard = static_cast<TechCardType>(9);

// Activate() only hands out the launcher. The base class's Activate() waits until the warhead is
// fired, so a launcher that is held but not fired is not yet a use.
class LauncherCard : public TechCard {
public:
    explicit LauncherCard(CPlayerObj& owner) : TechCard(owner, kTestCard, kCardWeaponBlaster) {}
    void OnGradeChanged() override { ++m_nChanges; }
    void Activate() override { GiveWeapon(); }
    void OnWarheadFired() override {
        TechCard::Activate();
        TakeWeaponBack();
    }
    void FillWarheadParams(std::array<float, 4>& out) override { out[0] = 120; }

    // Counts real changes of grade; GrowWithTheLevel relies on an update that keeps the grade not
    // calling OnGradeChanged().
    int m_nChanges = 0;
};

class OtherCard : public TechCard {
public:
    explicit OtherCard(CPlayerObj& owner) : TechCard(owner, kOtherCard, kCardWeaponBlaster) {}
};

struct TechCards : PlayedMatch {
    TechCards() {
        // The registration objects are temporaries that end with their statement, while the
        // factories are needed later, when BeginWithCards() asks for a card by its type.
        TechCardRegistration(kTestCard, MakeTechCard<LauncherCard>, MakeTechCard<LauncherCard>);
        TechCardRegistration(kOtherCard, MakeTechCard<OtherCard>, MakeTechCard<OtherCard>);
    }
    // The cards were built on references to their players. This body runs before the base class's
    // destructor, so the cards go while the match still stands.
    ~TechCards() override { ReleaseTechCards(); }

    // The order matters: the script function gives the maximum health of 300 that the tests
    // expect, Info() needs a replication record to dereference, and the level must be set before
    // the card is made. Slots 0 and 1 are on one team, slot 8 on the other.
    void BeginWithCards(int level) {
        Begin({.gameType = kGameTypeWave});
        RunScriptString("function GetHP(level) { ::CurHP <- 300; }");
        if (!FindPlayerReplicationInfo(At(0).Object())) RebuildReplicationRegistry(-1);
        for (const int slot : {0, 1, 8}) {
            Info(slot).m_Level = level;
            // A failed ASSERT leaves only this helper; the test that called it goes on.
            ASSERT_TRUE(ReplaceTechCard(&At(slot).Character(), kTestCard));
        }
    }
    PlayerReplicationInfo& Info(int slot) const { return *FindPlayerReplicationInfo(At(slot).Object()); }
    // Looks the card up afresh on each call. After a swap it gives the new card, while a reference
    // taken earlier still means the old one.
    TechCard& Card(int slot) const { return *FindTechCard(At(slot).Object()); }
    // Steps the cards alone, without running the match. Time goes in halves of a second, so
    // Wait(11) makes 22 updates, and a value between two steps is rounded up.
    static void Wait(float seconds) {
        for (; seconds > 0; seconds -= 0.5f) UpdateTechCards(0.5f);
    }
    void RequestWarhead(int slot) {
        MessageWriter request = Pack(MSG_CS_REQ_FIRE_TECHCARDWARHEAD);
        request.WriteBits(kTestCard, 16);
        Send(At(slot).Client(), request);
    }
    void FireWarhead(int slot) {
        Send(At(slot).Client(), Pack(MSG_CS_FIRE_TECHCARDWARHEAD, GAMEPROTO_SC_TECHCARDWARHEAD_FIRE{.m_nIndex = 4}));
    }
};

TEST_F(TechCards, GiveAWeaponForOneUse) {
    BeginWithCards(5);
    CPlayerObj& anna = At(0).Character();
    const int slot = anna.m_nCurrentWeaponSlot;
    const std::uint16_t rifle = anna.m_pWeapon->m_nWeaponId;
    EXPECT_EQ(anna.m_nMaxHealth, 300);
    // Everybody hears of all three cards, the other team too, but the gems on the next line are
    // told to a player only for his own card.
    EXPECT_EQ(At(8).CountHeard(MSG_SC_TECHCARD_CHANGE), 3u);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_TECHCARD_GEMINFO), 1u);

    ForgetMessages();
    FireWarhead(0);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_FIRE_TECHCARDWARHEAD), 0u) << "he hasn't got the launcher";

    Card(0).TryActivate();
    ASSERT_TRUE(HoldsCardWeapon(&anna));
    EXPECT_EQ(anna.m_nCurrentWeaponSlot, kTargetSlotThrowableC4);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_SETCURWEAPON), 1u);
    RequestWarhead(0);
    RequestWarhead(0);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ACK_FIRE_TECHCARDWARHEAD), 1u) << "there is one round in it";
    FireWarhead(0);
    FireWarhead(0);
    const std::vector<MessageReader> shots = Heard(At(8).Client(), MSG_SC_FIRE_TECHCARDWARHEAD);
    ASSERT_EQ(shots.size(), 1u);
    MessageReader shot = shots[0];
    // The card type comes in 16 bits ahead of the struct, so it must be read first.
    EXPECT_EQ(shot.ReadBits(16), kTestCard);
    const auto warhead = host::Read<GAMEPROTO_SC_TECHCARDWARHEAD_FIRE>(shot);
    EXPECT_EQ(warhead.m_nIndex, 4);
    EXPECT_EQ(warhead.m_fParameters[0], 120);

    // The shot takes the launcher back at once: the former slot and rifle return, the launcher's
    // slot is empty, and two fire messages have made one use.
    EXPECT_EQ(anna.m_nCurrentWeaponSlot, slot);
    ASSERT_TRUE(anna.m_pWeapon);
    EXPECT_EQ(anna.m_pWeapon->m_nWeaponId, rifle);
    EXPECT_EQ(anna.GetWeaponSlotItem(kTargetSlotThrowableC4), kNoWeapon);
    EXPECT_EQ(anna.m_nTechCardUses, 1);
    Card(0).TryActivate();
    EXPECT_FALSE(HoldsCardWeapon(&anna)) << "it cools down";
    Wait(11);
    Card(0).TryActivate();
    EXPECT_TRUE(HoldsCardWeapon(&anna));
}

TEST_F(TechCards, GrowWithTheLevel) {
    BeginWithCards(4);
    Card(0).TryActivate();
    EXPECT_FALSE(HoldsCardWeapon(&At(0).Character()));
    EXPECT_EQ(At(0).CountHeard(MSG_SC_TECHCARD_ACTIVE_BEGIN), 0u);
    // Grade 1 has active grade 0, which is why TryActivate() did nothing at level 4.
    for (const auto& [level, grade] : {std::pair{5, 2}, {9, 2}, {10, 3}, {19, 4}, {20, 5}, {30, 5}, {1, 1}}) {
        Info(0).m_Level = level;
        Card(0).UpdateGrade();
        EXPECT_EQ(Card(0).m_nGrade, grade) << level;
        EXPECT_EQ(Card(0).m_nActiveGrade, grade - 1) << level;
    }
    // Of the seven updates five change the grade: 1 to 2, 3, 4, 5 and back to 1. Levels 9 and 30
    // keep the grade they find.
    EXPECT_EQ(dynamic_cast<LauncherCard&>(Card(0)).m_nChanges, 5);
}

TEST_F(TechCards, LeaveEverybodyHisShareOfHealth) {
    BeginWithCards(5);
    CPlayerObj& anna = At(0).Character();
    // With an unchanged maximum every value must come back exactly; a share that is rounded down
    // could lose a point at some of them.
    for (int health = 1; health <= 300; ++health) {
        Info(0).m_Health = health;
        Card(0).ApplyLevelHP(&anna);
        ASSERT_EQ(anna.m_nHealth, health);
    }
    RunScriptString("function GetHP(level) { ::CurHP <- 100; }");
    // 299 of 300 becomes 99.67 of 100 and is cut to 99. 1 of 300 would be cut to 0, so a living
    // player is kept at 1.
    for (const auto& [before, after] : {std::pair{1, 1}, {299, 99}}) {
        Info(0).m_Health = before;
        // Set again for each pair, so that both are scaled from 300 and not from the new maximum.
        Info(0).m_MaxHealth = 300;
        Card(0).ApplyLevelHP(&anna);
        EXPECT_EQ(anna.m_nHealth, after);
    }
}

TEST_F(TechCards, CoolDownsAreNeverCutShort) {
    BeginWithCards(5);
    TechCard& card = Card(0);
    // Puts the card some seconds into a cool down of 10, imposes another one and returns what is
    // left to wait.
    const auto getRest = [&](float passed, float imposed) {
        card.SetCoolTimeAndBase(10);
        card.m_bCoolTimeDirty = false;
        card.m_bCoolingDown = true;
        card.m_fCoolElapsed = passed;
        card.SetCoolTime(imposed);
        return card.m_fCoolTime - card.m_fCoolElapsed;
    };
    // After 3 of 10 seconds 7 are left, so an imposed 3 changes nothing, while an imposed 12 is
    // longer and replaces the rest.
    EXPECT_FLOAT_EQ(getRest(3, 3), 7);
    EXPECT_FLOAT_EQ(getRest(3, 12), 12);
    Wait(12.5f);
    EXPECT_TRUE(card.m_bCoolingDown);
    Wait(1);
    EXPECT_FALSE(card.m_bCoolingDown);
    EXPECT_FLOAT_EQ(card.m_fCoolTime, 10) << "the usual one is back";

    At(0).Character().m_pAchieve->AddAchieve({.nType = kAchieveCoolTime, .nValue = 20});
    // The cut is taken from the base of 10 each time. Taken from the last result it would give 8,
    // 6.4 and 5.12.
    for (int times = 0; times < 3; ++times) {
        card.SetCoolTime(1);
        Wait(1);
        EXPECT_FLOAT_EQ(card.m_fCoolTime, 8) << "a fifth less, however often";
    }
}

TEST_F(TechCards, ATemporaryCardGoesAfterItsUse) {
    BeginWithCards(5);
    CPlayerObj& anna = At(0).Character();
    // Kept as a pointer because the very same object has to come back, not a new card of the same
    // type.
    const TechCard* const own = &Card(0);
    ASSERT_TRUE(SwapToTemporaryCard(&anna, kOtherCard, nullptr));
    ASSERT_TRUE(SwapToTemporaryCard(&anna, kOtherCard, nullptr));
    EXPECT_EQ(FindSavedTechCard(anna.m_hObject), own) << "the first one that was set aside";
    Wait(20);
    EXPECT_EQ(Card(0).GetCardType(), kOtherCard) << "he hasn't used it";
    // OtherCard keeps the base Activate(), so its use counts at once; it is still there after 9
    // seconds and gone after 12.
    Card(0).TryActivate();
    Wait(9);
    EXPECT_EQ(Card(0).GetCardType(), kOtherCard);
    Wait(3);
    EXPECT_EQ(&Card(0), own);
    EXPECT_EQ(Info(0).m_TechCardType, kTestCard);

    ASSERT_TRUE(SwapToTemporaryCard(&anna, kOtherCard, nullptr));
    RestoreSavedTechCard(&anna);
    EXPECT_EQ(&Card(0), own) << "a new life";

    ASSERT_TRUE(SwapToTemporaryCard(&anna, kOtherCard, nullptr));
    // Logging out must drop both the card in use and the one set aside.
    OnTechCardLogOut(At(0).Client(), 0);
    EXPECT_FALSE(FindTechCard(anna.m_hObject));
    EXPECT_FALSE(FindSavedTechCard(anna.m_hObject));
}

TEST_F(TechCards, GemsAddToWhatWeaponsHold) {
    BeginWithCards(5);
    RunScriptString("function SetAmmoRate(level) { ::AmmoRate <- 0.25; } Topaz <- 0.05; Ruby <- 0.1;");
    CPlayerObj& anna = At(0).Character();
    anna.m_TechCard.anGem = {170, 170, 174, 174, 65535, 170};
    // The card from BeginWithCards() was made before these gems were set, so a new one is made.
    ASSERT_TRUE(ReplaceTechCard(&anna, kTestCard));
    EXPECT_FLOAT_EQ(Card(0).GetGems().m_fAttackBonus, 0.2f);
    EXPECT_FLOAT_EQ(GetWaveAmmoRate(*anna.m_pWeapon, &anna), 0.351f);
    RemoveTechCard(anna.m_hObject);
    // Without a card only the script's rate for the level is left.
    EXPECT_FLOAT_EQ(GetWaveAmmoRate(*anna.m_pWeapon, &anna), 0.25f);
}

TEST_F(TechCards, GemsMakeNobodyTooFast) {
    auto& option = GetCheckOption<CMoveSpeedOption>();
    const CMoveSpeedOption before = std::exchange(option, {});
    BeginWithCards(5);
    RunScriptString("HighAmethyst <- 0.02;");
    At(0).Character().m_TechCard.anGem.fill(177);
    // Both get a new card and then move alike, so the gems of slot 0 are the only difference
    // between them.
    for (const int slot : {0, 1}) ASSERT_TRUE(ReplaceTechCard(&At(slot).Character(), kTestCard));
    option.m_bActive = option.m_bKickUser = true;
    option.m_nCode = 3;
    option.m_nMaxDistNormal = 400;
    for (const int slot : {0, 1}) HackMoveSpeed::Reset(&At(slot).Character());
    for (int i = 0; i < 30; ++i) {
        for (const int slot : {0, 1})
            At(slot).Say(MSG_CS_VELANDROT, GAMEPROTO_CS_VELANDROT{.m_vPosition = {i * 46.0f - 900, 90, slot * 200.0f},
                                                                  .m_nInterval = 10});
        Run(0.1f);
    }
    EXPECT_FALSE(At(0).Character().m_bHackReported);
    EXPECT_TRUE(At(1).Character().m_bHackReported) << "she has none";
    option = before;
}

TEST_F(TechCards, APingReachesTheTeam) {
    Begin({.gameType = kGameTypeWave});
    At(0).Say(MSG_CS_RADAR_PING_COMMAND_REQ,
              GAMEPROTO_CS_RADAR_PING_COMMAND{.m_nPing = 3, .m_vPosition = {1, 2, 3}, .m_nValue = 9});
    const auto pings = At(1).Heard<GAMEPROTO_SC_RADAR_PING_COMMAND>(MSG_SC_RADAR_PING_COMMAND_NOTIFY);
    ASSERT_EQ(pings.size(), 1u);
    EXPECT_EQ(pings[0].m_nTeam, 0);
    EXPECT_EQ(pings[0].m_vPosition, LTVector(1, 2, 3));
    EXPECT_EQ(pings[0].m_nValue, 9);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_RADAR_PING_COMMAND_NOTIFY), 1u);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_RADAR_PING_COMMAND_NOTIFY), 0u);
}

TEST_F(TechCards, EachGrenadeGoesOffOnce) {
    Begin({.gameType = kGameTypeWave});
    CPlayerObj &anna = At(0).Character(), &ada = At(1).Character();
    // Both throws are anna's, so the landing claimed by ada finds nothing. The first smoke landing
    // takes 14, the second falls back to 13, and the third finds none left.
    for (const std::uint16_t weapon : {std::uint16_t{13}, std::uint16_t{14}})
        RuleHook_OnThrowGrenade(&anna, {.m_nWeaponId = weapon});
    EXPECT_FALSE(TakeGrenadeLanding(ada, kFlashGrenade, {}));
    const WeaponBute* const smoke = TakeGrenadeLanding(anna, kSmokeGrenade, {});
    ASSERT_TRUE(smoke);
    EXPECT_EQ(smoke->WeaponId, 14);
    EXPECT_TRUE(TakeGrenadeLanding(anna, kSmokeGrenade, {})) << "of another kind, if there is no other";
    EXPECT_FALSE(TakeGrenadeLanding(anna, kFlashGrenade, {}));
}

/// His weapon shares its slot with the pistol that he has in hand.
struct CharactersWeaponAndCard : TechCards {
    static constexpr std::uint16_t kPistol = 8;

    void SetUp() override {
        BeginWithCards(5);
        MatchClient& anna = At(0);
        charactersPistol.Give(anna);
        Run(5);
        // The two weapons share a slot, so a selection may bring up either; a second try is
        // allowed before the check.
        for (int i = 0; i < 2 && InHand() != kPistol; ++i) {
            charactersPistol.Select(anna);
            Run(0.5f);
        }
        ASSERT_EQ(InHand(), kPistol);
    }
    int InHand() const {
        const CWeapon* const weapon = At(0).Character().m_pWeapon;
        // No weapon id is negative, so -1 never equals kPistol.
        return weapon ? weapon->m_nWeaponId : -1;
    }

    CharactersPistol charactersPistol{engine};
};

TEST_F(CharactersWeaponAndCard, LeaveHimThePistolThatHeHadInHand) {
    GetWeapon(At(0).Character().m_nCharacterWeapon)->SetClipAmmo(0);
    Card(0).TryActivate();
    ASSERT_TRUE(HoldsCardWeapon(&At(0).Character()));
    RequestWarhead(0);
    FireWarhead(0);
    // Compares the weapon's id, since the slot number would be the same for the character's
    // weapon.
    EXPECT_EQ(InHand(), kPistol);
}

TEST_F(CharactersWeaponAndCard, LeaveAJokerHisPistolToo) {
    ASSERT_TRUE(ReplaceTechCard(&At(0).Character(), kCardJoker));
    Card(0).TryActivate();
    ASSERT_TRUE(HoldsCardWeapon(&At(0).Character()));
    // Here the launcher goes back by the player's own stop message, without a shot.
    At(0).Say(MSG_CS_TECHCARD_ACTIVE_STOP);
    EXPECT_EQ(InHand(), kPistol);
}

}  // namespace
