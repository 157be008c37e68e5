/*
 * Checks two gates that stand before the game's objects: who may hurt an object of a level, and
 * which requests of clients are read at all. Damage goes out as a real object message, so it
 * passes LevelObject's own handling before it comes to OnHit.
 */
#include "world/level_object.h"

#include "character/damage.h"
#include "protocol/object_messages.h"
#include "protocol/read_request.h"
#include "protocol/warheads.h"
#include "tests/support/fighters.h"

#include <limits>

namespace {

/// Calls its parent as every class does.
struct Core : LevelObject {
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override {
        return BaseClass::ObjectMessageFn(sender, message);
    }
    void OnHit(HOBJECT, const DamageStruct& hit) override { m_fDamage += hit.m_fDamageAmount; }
    float m_fDamage = 0;
};
// Differs from Core only in the answer to IsHurtBy, so any difference in damage comes from there.
struct Barrel : Core {
    bool IsHurtBy(HOBJECT) const override { return true; }
};

struct LevelObjects : FightFixture {};

TEST_F(LevelObjects, PlayersOnlyHurtWhatWantsIt) {
    StartFight(kGameTypeTeamMatch);
    const HOBJECT player = g_pServer->ClientObject(Join())->m_hObject, computerPlayer = Add(9, 1).m_hObject;
    const auto& core = Create<Core>("BaseClass", {.objectType = ObjectType::Model});
    const auto& barrel = Create<Barrel>("BaseClass", {.objectType = ObjectType::Model});
    for (const HOBJECT object : {core.m_hObject, barrel.m_hObject})
        for (const HOBJECT attacker : {player, computerPlayer, barrel.m_hObject, HOBJECT{}})
            DamageStruct{.m_fDamageAmount = 10}.Send(attacker, object, true);
    // Four attackers deal 10 each. Core counts two of the hits, and the barrel, which lets
    // everyone hurt it, counts all four.
    EXPECT_EQ(core.m_fDamage, 20);
    EXPECT_EQ(barrel.m_fDamage, 40);
}

TEST(Requests, AreReadWholeOrNotAtAll) {
    const auto isRead = [](float x, bool isCut = false) {
        MessageWriter message;
        // The request is written in either case. A cut one is replaced by an empty message, so the
        // reader runs out of bits. NaN arrives whole but is refused as a position.
        GAMEPROTO_CS_WARHEADWEAPON_BOOM{.m_vPosition = {x, 0, 0}}.Write(message);
        return ReadRequest<GAMEPROTO_CS_WARHEADWEAPON_BOOM>(isCut ? MessageWriter{} : message).has_value();
    };
    EXPECT_TRUE(isRead(5));
    EXPECT_FALSE(isRead(5, true));
    EXPECT_FALSE(isRead(std::numeric_limits<float>::quiet_NaN()));
}

}  // namespace
