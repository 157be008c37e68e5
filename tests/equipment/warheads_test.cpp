/*
 * Fires warheads from a weapon in hand, strikes them, and checks what the client hears and what
 * monsters are hit with. The fixture packs requests into messages and hands them straight to the
 * one WarheadRegistry; only the first test goes through the player's own message handler. The
 * answer to a shot carries the key that a strike must name, so Shoot has to come before Strike.
 * The registry outlives a single test, which is why TearDown empties it.
 */
#include "equipment/warheads.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "player/player_obj.h"
#include "protocol/object_messages.h"
#include "protocol/warheads.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "tests/support/armoury.h"

#include <limits>

namespace {

/// Keeps what it is hit with.
struct Monster : AIServerObjectBase {
    // The first 32 bits say what kind of message it is. Reading them leaves the reader at the
    // start of the damage, where ReadFromMessage has to begin.
    std::uint32_t ObjectMessageFn(HOBJECT, MessageReader message) override {
        if (message.ReadBits(32) == kObjectMessageDamage) m_Hit.ReadFromMessage(message);
        return 0;
    }
    DamageStruct m_Hit;
};

struct Warheads : Armoury {
    Warheads()
        : Armoury({"(AmmoPerMagazine 3) (IsWarheadWeapon 1) (WarheadIndex 1) (Range 5) (AmmoDamage 1000)",
                   "(AmmoPerMagazine 3)"}) {}

    void SetUp() override {
        StartFight(kGameTypeAI);
        client = engine.AddClient();
        shooter = &Add(0, 0);
        // SetWarheadData changes the attack range alone, so whatever kind is asked for, the flight
        // takes 2.0 and has no curve. The last test counts on both.
        RunScriptString(
            "::ResultWarheadInfo_AttackRange <- 0; ::ResultWarheadInfo_MoveTime <- 2.0;"
            "::ResultWarheadInfo_StraightPointRange <- 0.0; ::ResultWarheadInfo_CurveY <- 0.0;"
            "function SetWarheadData(kind) { ::ResultWarheadInfo_AttackRange = kind * 10; }");
    }
    void TearDown() override { WarheadRegistry::GetInstance().ReleaseAll(); }

    CWeapon& TakeInHand(std::uint16_t weaponId) {
        CWeapon& weapon = Give(*shooter, weaponId, 0);
        shooter->SetCurrentWeapon(kTargetSlotPrimary, {});
        return weapon;
    }
    // The slot is written into the message while the sender is always the shooter, so a test can
    // claim a slot that isn't his.
    void Shoot(std::uint8_t slot, std::uint16_t weaponId) {
        MessageWriter message;
        GAMEPROTO_CS_WARHEADWEAPON_SHOOT{.m_nPlayer = slot, .m_nWeaponId = weaponId}.Write(message);
        WarheadRegistry::GetInstance().OnClientFire(shooter->m_hObject, message);
    }
    void Strike(const CCharacter& sender, std::uint32_t key, std::uint8_t slot, const LTVector& position = {}) {
        MessageWriter message;
        GAMEPROTO_CS_WARHEADWEAPON_BOOM{.m_nKey = key, .m_nPlayer = slot, .m_vPosition = position}.Write(message);
        WarheadRegistry::GetInstance().OnClientBoom(sender.m_hObject, message);
    }
    std::vector<GAMEPROTO_SC_WARHEADWEAPON_SHOOT_ACK> Shots() const {
        return Heard<GAMEPROTO_SC_WARHEADWEAPON_SHOOT_ACK>(client, MSG_SC_WARHEADWEAPON_SHOOT_ACK);
    }

    HCLIENT client;
    CCharacter* shooter = nullptr;
};

TEST_F(Warheads, AreShotByTheClient) {
    GameRuleSelector::GetInstance().SetGameType(kGameTypeAI);
    shooter = &Add<CPlayerObj>(0, 0);
    TakeInHand(0);
    GAMEPROTO_CS_WARHEADWEAPON_SHOOT request{.m_nPlayer = 0, .m_nWeaponId = 0};
    shooter->OnMessage({}, Pack(MSG_CS_WARHEADWEAPON_SHOOT, request));
    EXPECT_EQ(Shots().size(), 1u);
}

TEST_F(Warheads, FlyFromTheWeaponInHand) {
    CWeapon& gun = TakeInHand(1);
    Shoot(0, 1);
    EXPECT_EQ(gun.m_nClip, 3) << "an ordinary weapon";
    const CWeapon& bazooka = TakeInHand(0);
    // Slot 1 isn't the shooter's, and in the next line weapon 1 is no longer the one in his hand.
    // Neither request may cost a round or be answered.
    Shoot(1, 0);
    Shoot(0, 1);
    EXPECT_EQ(bazooka.m_nClip, 3);
    EXPECT_TRUE(Shots().empty());

    // Four requests meet a magazine of 3, so the last one finds it empty and gets no answer.
    for (int i = 0; i < 4; ++i) Shoot(0, 0);
    EXPECT_EQ(bazooka.m_nClip, 0);
    ASSERT_EQ(Shots().size(), 3u) << "one for each round";
    EXPECT_NE(Shots()[0].m_nKey, Shots()[1].m_nKey) << "both in one millisecond";
    EXPECT_EQ(Shots()[0].m_vStart, (LTVector{0, 70, 100}));
    EXPECT_EQ(Shots()[0].m_vEnd, (LTVector{0, 70, 2100}));
}

TEST_F(Warheads, FlyOnWhateverOthersSay) {
    const CCharacter& other = Add(5, 0);
    TakeInHand(0);
    Shoot(0, 0);
    const std::uint32_t key = Shots().at(0).m_nKey;
    // Add refuses a key that is already taken, which shows that the warhead is still there. With a
    // free key it really adds an entry, so once this has returned false it can't be asked again
    // about the same warhead.
    const auto isFlying = [&] { return !WarheadRegistry::GetInstance().Add(key, 1); };
    // The other character tries the shooter's slot and then his own; the sender has to be the
    // shooter as well.
    for (const std::uint8_t slot : {0, 5}) Strike(other, key, slot);
    Strike(*shooter, key, 5);
    Strike(*shooter, key, 0, {std::numeric_limits<float>::quiet_NaN(), 0, 0});
    EXPECT_TRUE(isFlying());
    Strike(*shooter, key, 0);
    EXPECT_FALSE(isFlying());
}

TEST_F(Warheads, StrikeWhereTheyAreWhenTheirShooterSaysSo) {
    AIServerObjectManager manager;
    // The manager lives on this test's stack, so the global pointer must be put back before the
    // test can return. That is why the result is kept in isHeard and asserted only after the
    // pointer is restored.
    const auto previous = std::exchange(g_pAIServerObjectManager, &manager);
    std::array<Monster*, 3> monsters{};
    for (int i = 0; i < 3; ++i) {
        monsters[i] = &Create<Monster>("CCharacter", {.objectType = ObjectType::Model});
        monsters[i]->m_bAlive = true;
        monsters[i]->m_nAIIndex = i;
        g_pCommon->SetFlags(monsters[i]->m_hObject, FlagWord::Kind, kKindMonster, kKindMonster);
        g_pServer->SetPosition(monsters[i]->m_hObject, {0, 70, 1100 + 240.0f * static_cast<float>(i)});
        manager.m_mapAIObjects[i] = monsters[i];
    }
    TakeInHand(0);
    Shoot(0, 0);
    WarheadRegistry::GetInstance().UpdateAll(1);  // half way
    // The message gives the origin as its position, yet the damage is centred on z 1100, half way
    // from 100 to 2100. The place comes from the server's own flight, not from the client.
    Strike(*shooter, Shots()[0].m_nKey, 0);
    const bool isHeard = Heard(client, MSG_SC_WARHEADWEAPON_BOOM).size() == 1;
    g_pAIServerObjectManager = previous;
    ASSERT_TRUE(isHeard);

    EXPECT_FLOAT_EQ(monsters[0]->m_Hit.m_fDamageAmount, 1000);
    // The monsters are 0, 240 and 480 away. The damage fits a straight fall to nothing at 500:
    // 1000 * (1 - 240 / 500) = 520. At 480 that would leave 40, so the least damage of 100 counts
    // instead.
    EXPECT_FLOAT_EQ(monsters[1]->m_Hit.m_fDamageAmount, 520);
    EXPECT_FLOAT_EQ(monsters[2]->m_Hit.m_fDamageAmount, 100) << "the least";
    EXPECT_EQ(monsters[0]->m_Hit.m_tWeaponType, 0);
    EXPECT_FALSE(shooter->HasBuffId(0));
}

}  // namespace
