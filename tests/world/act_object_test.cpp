/*
 * Creates objects of two classes while a listener stands in for the rule of the round, then
 * compares what they told it and which kind names they answer to.
 */
#include "world/act_object.h"

#include "protocol/object_messages.h"
#include "rules/round_end_event.h"
#include "tests/world/level_fixture.h"

namespace {

// Keeps the sender and the leading 32 bits of each message, in order of arrival.
struct Collector : IRoundEndEvent {
    std::uint32_t OnObjectMessage(HOBJECT sender, MessageReader message) override {
        m_Heard.emplace_back(sender, message.ReadBits(32));
        return 1;
    }
    std::vector<std::pair<HOBJECT, std::uint32_t>> m_Heard;
};

struct ActObjects : LevelFixture {};

TEST_F(ActObjects, TellTheRuleAndAreFoundByTheirKind) {
    StartLevel("");
    Collector collector;
    // Has to be set before anything is created, as the messages come during creation.
    g_pRoundMgr->m_pRoundEndEvent = &collector;
    const auto create = [&](const char* objectClass) {
        BaseClass* const object = g_pServer->CreateObject(g_pServer->FindClass(objectClass), {});
        g_pServer->CompleteCreation(object->m_hObject);
        return dynamic_cast<ActObject*>(object);
    };
    const ActObject* const path = create("CenterNaviPath");
    const ActObject* const model = create("WorldActObject");
    // The collector is local, so the manager must not keep its address beyond the test.
    g_pRoundMgr->m_pRoundEndEvent = nullptr;
    // The order counts too: the path reports as navigation point first, then as act object.
    EXPECT_EQ(collector.m_Heard, (decltype(collector.m_Heard){{path->m_hObject, kObjectMessageNavigationPoint},
                                                              {path->m_hObject, kObjectMessageActObject},
                                                              {model->m_hObject, kObjectMessageActObject}}));
    EXPECT_TRUE(path->IsType("CenterNaviPath"));
    EXPECT_FALSE(path->IsType("AINaviPath"));
    EXPECT_TRUE(model->IsType("ActObject"));
}

}  // namespace
