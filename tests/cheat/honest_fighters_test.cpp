// Honest fighters with real messages, on a server that refuses what can't be.
#include "cheat/options.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "protocol/player_requests.h"
#include "protocol/weapon.h"
#include "tests/support/played_match.h"

namespace {

struct HonestFighters : PlayedMatch {
    ~HonestFighters() override {
        anim = animBefore;
        knife = knifeBefore;
    }
    void Begin() {
        PlayedMatch::Begin();
        At(0).StandAt({0, 0, 0});
        At(8).StandAt({0, 0, 350});
        Run(4);  // nobody is hurt just after his respawn
    }
    /// Whether her shot or blow does.
    bool Hurts() {
        const int before = At(8).Character().m_nHealth;
        At(0).Shoot(At(8), 5);
        return At(8).Character().m_nHealth < before;
    }

    CAnimHackOption& anim = GetCheckOption<CAnimHackOption>();
    const CAnimHackOption animBefore = anim;
    CKnifeHack& knife = GetCheckOption<CKnifeHack>();
    const CKnifeHack knifeBefore = knife;
};

TEST_F(HonestFighters, ShootWithAnotherWeaponThanTheyReload) {
    Begin();
    anim.m_bActive = true;
    ASSERT_TRUE(Hurts());
    const std::uint16_t rifle = At(0).Character().GetWeaponSlotItem(kTargetSlotPrimary);
    const auto take = [&](int slot) { At(0).TakeWeapon(slot), Run(0.2f); };
    for (const bool isCanceled : {true, false}) {
        At(0).Say(MSG_CS_AMMORELOAD, GAMEPROTO_CS_AMMORELOAD{.m_nValue = 2500});
        Run(0.2f);
        take(kTargetSlotSecondary);
        EXPECT_TRUE(Hurts());
        if (isCanceled)
            At(0).Say(MSG_CS_AMMORELOAD_CANCELED, GAMEPROTO_CS_AMMORELOAD_CANCELED{.m_nWeaponHandle = rifle});
        take(kTargetSlotPrimary);
        EXPECT_EQ(Hurts(), isCanceled) << "the rifle isn't loaded any sooner";
    }
}

TEST_F(HonestFighters, StrikeAsFarAsTheirWeaponReaches) {
    Begin();
    knife.m_bActive = knife.m_bKickUser = true;
    knife.m_nCode = 7;
    const CWeapon* const weapon = GetWeapon(At(0).Character().GetWeaponSlotItem(kTargetSlotMelee));
    auto& record = const_cast<WeaponBute&>(*weapon->m_pRecord);
    const WeaponBute before = record;
    record.SelectKnifeAttackRange = {400, 0, 0};
    At(0).TakeWeapon(kTargetSlotMelee);
    Run(1);
    EXPECT_TRUE(Hurts());
    EXPECT_FALSE(At(0).Character().m_bHackReported);
    record = before;
    Hurts();
    EXPECT_TRUE(At(0).Character().m_bHackReported);
}

}  // namespace
