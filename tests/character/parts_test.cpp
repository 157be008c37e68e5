/*
 * Checks the parts hung on a monster: how hits wear them down, what of it reaches the owner and
 * how their state changes. A part takes its values from a table by key, so the table is set before
 * any part is made. A hit goes to the part, which scales it, lowers its own health and may send
 * damage on to the owner or to a linked character; the Owner class notes what arrives.
 */
#include "character/parts.h"
#include "character/damage_types.h"
#include "data/host_tables.h"

#include "protocol/message_class.h"
#include "tests/support/fighters.h"

namespace {

struct Owner : CCharacter {
    std::uint32_t ObjectMessageFn(HOBJECT, MessageReader message) override {
        // Reading the first 32 bits also moves past them, so the damage is read from the right
        // place. Messages of other kinds are answered and left out.
        if (message.ReadBits(32) == 1) m_Hits.emplace_back().ReadFromMessage(message);
        return 1;
    }

    std::vector<DamageStruct> m_Hits;
};

struct Parts : FightFixture {
    void SetUp() override {
        HostTable table({"id", "kind", "damage_factor", "health", "owner_bonus_damage", "linked_ai"});
        // Key 1 doubles damage and passes it on with 5 extra; key 2 is of another kind.
        table.AddRow({1, 0, 2.0f, 30, 5, -1});
        table.AddRow({2, 2, 1.0f, 30, 5, -1});
        engine.SetTable(kAIPartTable, std::move(table));
        StartMatch();
        m_pOwner = &Create<Owner>("CCharacter");
    }

    CParts& Add(int key) {
        EXPECT_TRUE(CParts::CreateParts(m_pOwner->m_hObject, key));
        // Parts stand at the origin, and the newest is taken from the end of what is found there.
        return *CParts::FindPart(g_pServer->ObjectsInSphere({}, 1, kFindAnything).back());
    }
    void Hit(const CParts& part, float amount) {
        DamageStruct{.m_fDamageAmount = amount, .m_eDamageType = kDamageShot}.Send({}, part.m_hObject);
    }
    int StateOf(int partId) { return CParts::GetPartState(m_pOwner->m_hObject, partId); }

    Owner* m_pOwner = nullptr;
};

}  // namespace

TEST_F(Parts, PassOnNoMoreThanTheyHad) {
    const CParts& part = Add(1);
    Hit(part, 0.5f);  // doubled, that is exactly 1: too little to pass on
    EXPECT_EQ(part.m_nHealth, 29);
    EXPECT_TRUE(m_pOwner->m_Hits.empty());
    // Doubled this is 200, but the part had just 29 left. The owner gets these 29 and the bonus of
    // 5, so 34.
    Hit(part, 100);
    ASSERT_EQ(m_pOwner->m_Hits.size(), 1u);
    EXPECT_EQ(m_pOwner->m_Hits[0].m_fDamageAmount, 29 + 5);
    EXPECT_EQ(m_pOwner->m_Hits[0].m_eDamageType, kDamageFromPart);
    EXPECT_EQ(StateOf(1), kPartDestroyed);

    Hit(Add(2), 100);
    EXPECT_EQ(m_pOwner->m_Hits.size(), 1u) << "this kind keeps its hits";
}

TEST_F(Parts, AreChosenByIdAndPlace) {
    const HCLIENT client = engine.AddClient();
    const CParts &first = Add(1), &second = Add(1), &other = Add(2);
    // Names id 1 and place 2, so the second part made with that id changes and the first doesn't.
    CParts::SetPartsState(m_pOwner->m_hObject, kPartDestroyed, 1, 2);
    CParts::SetPartsState(m_pOwner->m_hObject, kPartShown);
    EXPECT_EQ(first.m_nState, kPartShown);
    EXPECT_EQ(second.m_nState, kPartDestroyed) << "for good";
    EXPECT_EQ(other.m_nState, kPartShown);
    // One notice for the destruction and two for the parts shown again; the destroyed one sends
    // none.
    EXPECT_EQ(Heard(client, MSG_SC_PARTS_CHANGE_PROPS_ACK).size(), 3u);
}

TEST_F(Parts, OutliveTheMonsterTheyAreLinkedTo) {
    CParts& part = Add(1);
    auto& linked = Create<Owner>("CCharacter");
    linked.m_bAlive = true;
    part.m_hLinkedCharacter = linked.m_hObject;
    // The hit is worth 200 against 30 health, yet the part is held at 10 and the linked character
    // gets the damage.
    Hit(part, 100);
    EXPECT_EQ(linked.m_Hits.size(), 1u);
    EXPECT_EQ(part.m_nHealth, 10) << "not destroyed while it lives";

    g_pServer->RemoveObject(linked.m_hObject);
    // The removal has to be worked through before the next hit, which then goes to the owner and
    // no longer to the link.
    RunFrames();
    Hit(part, 100);
    EXPECT_EQ(m_pOwner->m_Hits.size(), 1u);

    g_pServer->RemoveObject(part.m_hObject);
    RunFrames();
    EXPECT_EQ(StateOf(1), 0) << "a part that goes alone is forgotten";
}
