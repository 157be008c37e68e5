// What a map's events do, action by action.
#include "ai/level/event_objects.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/boss.h"
#include "protocol/monster_notices.h"
#include "protocol/object_messages.h"
#include "protocol/player_health.h"
#include "protocol/round.h"
#include "protocol/world.h"
#include "rules/round_mgr.h"
#include "shell/random.h"
#include "shell/shell_state.h"
#include "tests/ai/level/events_fixture.h"
#include "world/door.h"
#include "world/sub_zone.h"

namespace {

using Numbers = std::vector<int>;

/// Of a kind that has a header.
template <class Message>
struct WithHeader : Message {
    // Reads the header first and then hands the same archive to the message's own Fields. Without
    // this step the base would take header bits for its first field, and everything after it would
    // be shifted by 13 bits. The music and cut scene messages below are read this way.
    template <class Archive>
    void Fields(Archive& ar) {
        // The value goes into a local and is dropped. It is read to move the archive forward.
        std::uint16_t header = 0;
        ar.Bits(header, 13);
        Message::Fields(ar);
    }
};

// Show ties an event to its answer: it fires the event by its id, reads back what slot 9 heard and
// insists on exactly one message of that number. Since it goes through Fire, anything heard
// earlier has been forgotten by then.
class EventActions : public EventsFixture {
protected:
    /// The event's only message of that number.
    template <class Message>
    Message Show(int id, MessageNumber number) {
        Fire(id);
        const std::vector<Message> messages = At(9).Heard<Message>(number);
        EXPECT_EQ(messages.size(), 1u) << id;
        // The expectation above doesn't stop the test, so an empty list has to yield a default
        // message here: front() on an empty vector is undefined.
        return messages.empty() ? Message{} : messages.front();
    }
};

// One row for each case, fired one after the other in a single match. The checks compare the row's
// texts, param and delay with the fields that reach slot 9, so a change to the order of a row's
// texts shows up here.
TEST_F(EventActions, ShowAndPlaySomethingOnAllScreens) {
    SetEvents({
        {.id = 1, .action = 7, .param = 2104, .texts = {"siren", "0.5", "7"}},
        {.id = 2, .action = 7, .param = 2107, .texts = {"siren", "0.5"}},
        {.id = 3, .action = 7, .texts = {"siren", "", "7"}},
        {.id = 4, .action = 9, .param = 2601, .texts = {"", "10 20 30 40 50 60", "", "0.25"}},
        {.id = 5, .action = 10, .param = 2402, .texts = {"1,2", ""}},
        {.id = 6, .action = 10, .param = 2401, .texts = {"3", "7,8"}},
        {.id = 7, .action = 10, .param = 2405, .texts = {"4", "", "2.5", "", "1 2 3"}, .more = "delay 2"},
        {.id = 8, .action = 11, .param = 2501},
        {.id = 9, .action = 17, .param = 3105, .texts = {"1,3", "5,,6"}, .more = "delay 1.5"},
        {.id = 10, .action = 19, .texts = {"12"}},
        {.id = 11, .action = 21, .param = 3600, .texts = {"1", "", "0.5"}, .more = "delay 2"},
        {.id = 12, .action = 22, .param = 3700, .texts = {"1 2 3"}, .more = "delay 2"},
        {.id = 13, .action = 21, .param = 3601},
        {.id = 14, .action = 38, .param = 4801, .texts = {"theme"}},
        {.id = 15, .action = 39, .param = 4905},
        {.id = 16, .action = 39, .param = 4901},
        {.id = 17, .action = 31, .texts = {"night"}},
    });
    Play();
    using Sound = GAMEPROTO_SC_AIEVENT_SOUND;
    Sound sound = Show<Sound>(1, MSG_SC_AI_EVENT_SOUND);
    EXPECT_TRUE(sound.m_bFlag);
    // Row 1 has the texts "0.5" and "7", but with param 2104 neither is used: the value stays 1
    // and the number 0. Row 2 has param 2107, which gives mode 3 and does take the 0.5.
    EXPECT_EQ(std::tuple(sound.m_nMode, sound.m_fValue, sound.m_nNumber), std::tuple(1, 1.0f, 0));
    sound = Show<Sound>(2, MSG_SC_AI_EVENT_SOUND);
    EXPECT_EQ(std::tuple(sound.m_nMode, sound.m_fValue, sound.m_nNumber), std::tuple(3, 0.5f, 0));
    // Without a param the third text counts and becomes the number.
    EXPECT_EQ(Show<Sound>(3, MSG_SC_AI_EVENT_SOUND).m_nNumber, 7);

    const auto gray = Show<GAMEPROTO_SC_GRAY_SCREEN>(4, MSG_SC_GRAY_SCREEN);
    // The second text holds two colours of three decimal parts: 10 20 30 becomes 0x0A141E and 40
    // 50 60 becomes 0x28323C. They land at indices 1 and 4, and the places that the row leaves out
    // stay white.
    EXPECT_EQ(gray.m_nColors,
              (std::array<std::uint32_t, 6>{0xFFFFFF, 0x0A141E, 0xFFFFFF, 0xFFFFFF, 0x28323C, 0xFFFFFF}));
    EXPECT_EQ(gray.m_fValue, 0.25f);

    // Row 5 names lights but has an empty second text, so nothing is sent. Row 6 has "7,8" there,
    // which makes two nodes.
    Fire(5);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_STAGELIGHT_PLOT), 0u);
    const auto plot = Show<GAMEPROTO_SC_STAGELIGHT_PLOT>(6, MSG_SC_STAGELIGHT_PLOT);
    EXPECT_EQ(plot.m_nLight, 3);
    EXPECT_EQ(plot.m_Nodes.size(), 2u);
    const auto light = Show<GAMEPROTO_SC_STAGELIGHT_PROP>(7, MSG_SC_STAGELIGHT_PROP);
    // The mask tells which optional texts are filled in. After the light's number come "", "2.5",
    // "" and "1 2 3": the second and the fourth are there, so 2 + 8 = 10. The delay of 2 is sent
    // as it stands, unlike in the next messages.
    EXPECT_EQ(std::tuple(light.m_nMask, light.m_nLight, light.m_fMinRadius, light.m_fTime),
              std::tuple(10, 4, 2.5f, 2.0f));
    EXPECT_EQ(light.m_vColor, (LTVector{1, 2, 3}));

    EXPECT_TRUE(Show<GAMEPROTO_SC_SCREEN_OVERLAY>(8, MSG_SC_SCREEN_OVERLAY).m_bOn);
    const auto image = Show<GAMEPROTO_SC_EVENT_UI_IMAGE>(9, MSG_SC_EVENT_UI_IMAGE);
    // Here the mask comes from the list "1,3", one bit for each number: (1 << 1) + (1 << 3) = 10.
    // The delay of 1.5 is sent as 1500, that is, times a thousand.
    EXPECT_EQ(std::tuple(image.m_nMask, image.m_fTime), std::tuple(10, 1500.0f));
    // The empty entry in "5,,6" keeps its place and counts as 0, so that 6 stays the third value.
    // The five left out of the braces are 0 as well.
    EXPECT_EQ(image.m_fValues, (std::array<float, 8>{5, 0, 6}));
    EXPECT_EQ(Show<GAMEPROTO_SC_DSP>(10, MSG_SC_EVENT_DSP).m_nPreset, 12);
    const auto flash = Show<GAMEPROTO_SC_AI_EVENT_FLASHBANG>(11, MSG_SC_AI_EVENT_FLASHBANG);
    // An empty text between two others keeps its place here too: "1", "", "0.5" gives 1, 0, 0.5,
    // and the rest are 0.
    EXPECT_EQ(flash.m_fValues, (std::array<float, 5>{1, 0, 0.5f}));
    EXPECT_EQ(std::tuple(flash.m_fTime, flash.m_nValue), std::tuple(2000.0f, -1));
    EXPECT_EQ(Show<GAMEPROTO_SC_AI_EVENT_CAM_JITTER>(12, MSG_SC_AI_EVENT_CAM_JITTER).m_vVectors[0],
              (LTVector{1, 2, 3}));
    // The same action as row 11, but with param 3601 no client hears of a flashbang.
    Fire(13);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI_EVENT_FLASHBANG), 0u);
    const auto music = Show<WithHeader<GAMEPROTO_SC_SET_TRACKBGM>>(14, MSG_SC_SET_TRACKBGM);
    EXPECT_EQ(music.m_Track, "theme");
    EXPECT_TRUE(music.m_bFirst && !music.m_bSecond);

    // The scene's number isn't the last digit of the param: 4905 gives scene 0, which holds
    // nothing, and 4901 gives scene 4, which does.
    EXPECT_EQ(Show<WithHeader<GAMEPROTO_SC_AI_CUT_SCENE>>(15, MSG_SC_AI_CUT_SCENE).m_nScene, 0);
    EXPECT_FALSE(g_pSShell->m_bEventHold);
    EXPECT_EQ(Show<WithHeader<GAMEPROTO_SC_AI_CUT_SCENE>>(16, MSG_SC_AI_CUT_SCENE).m_nScene, 4);
    // No client answers in this test, so the hold has to end by itself. It is still there after
    // 4.4 seconds and gone after 5.6.
    Run(4.4f);
    EXPECT_TRUE(g_pSShell->m_bEventHold);
    Run(1.2f);
    EXPECT_FALSE(g_pSShell->m_bEventHold) << "whatever the clients answer";
    Fire(17);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_EVENT_CHANGE_BACKGROUNDGRAPHIC), 1u);
}

// These events find their targets by the names in their texts, so the names in the rows and in the
// level below have to agree. Most checks look at what the clients are told; those for the door,
// the zone and the gauges look at the server's own state.
TEST_F(EventActions, ChangeTheLevel) {
    SetEvents({
        {.id = 1, .action = 1, .param = 2001, .texts = {"Gate"}},
        {.id = 2, .action = 1, .param = 2008, .texts = {"CrateA,CrateB"}},
        {.id = 3, .action = 18, .param = 3200, .texts = {"CrateB"}},
        {.id = 4, .action = 1, .param = 2004, .texts = {"Gate"}},
        {.id = 5, .action = 16, .param = 3000, .texts = {"Pool", "18", "4.5"}},
        {.id = 6, .action = 6, .param = 2003, .texts = {"smoke"}},
        {.id = 7, .action = 5, .param = 2012, .texts = {"tower"}, .more = "delay 2"},
        {.id = 8, .action = 28},
        {.id = 9, .action = 29},
        {.id = 10, .action = 13, .param = 2702, .texts = {"Lamps"}},
    });
    Play(R"(
Door
    Name             Gate
    MaxOpenSliding   100
    SlidingVelocity  0 100 0
    DoorType         Trigger(OnOff)
Breakable
    Name            CrateA
    Damage1         100
    DamageableFlag  "Damageable Player"
Breakable
    Name            CrateB
    Damage1         100
    DamageableFlag  "Damageable Player"
CSubGravityZone
    Name  Pool
    Dims  10 10 10
EffectPoint
    Name  smoke
CameraPoint
    Name  tower
LightGroup
    Name  Lamps
)");
    // The cast is to a reference and throws if Gate isn't a door, so the checks below can't run on
    // a wrong object.
    const auto& gate = dynamic_cast<Door&>(*g_pServer->ObjectOf(Find("Gate")));
    // Param 2004 comes first, while the gate is still off, and must leave it so. Then it is 2001
    // alone that has switched it on.
    Fire(4);
    Run(0.5f);
    EXPECT_FALSE(gate.IsSwitchedOn());
    Fire(1);
    Run(0.5f);
    EXPECT_TRUE(gate.IsSwitchedOn());

    // Collects the objects that were reported with state 3. Fire forgets older messages, so the
    // list holds what the last event broke and nothing from before.
    const auto broken = [&] {
        std::vector<HOBJECT> objects;
        for (const auto& state : At(9).Heard<GAMEPROTO_SC_BREAKABLE_STATE>(MSG_SC_BREAKABLE_STATE))
            if (state.m_nState == 3) objects.push_back(state.m_hObject);
        return objects;
    };
    Fire(2);
    // Row 2 names both crates, yet one event breaks just CrateA. CrateB must still be whole, or
    // row 3 would have nothing left to break.
    EXPECT_EQ(broken(), std::vector{Find("CrateA")});
    Fire(3);
    EXPECT_EQ(broken(), std::vector{Find("CrateB")});

    const auto zone = Show<GAMEPROTO_SC_CHANGE_ZONE_PROPS>(5, MSG_SC_CHANGE_ZONE_PROPS);
    EXPECT_EQ(std::tuple(zone.m_hZone, zone.m_nProperty, zone.m_fValue), std::tuple(Find("Pool"), 18, 4.5f));
    SubZoneProps props;
    // Telling the clients isn't enough: the server's own zone has to change too. Property 18 is
    // the priority, so the 4.5 of the row must turn up there.
    CSubZoneMgr::GetInstance().GetZoneProps(Find("Pool"), props);
    EXPECT_EQ(props.m_fPriority, 4.5f);

    EXPECT_TRUE(Show<GAMEPROTO_SC_EVENT_EFFECT>(6, MSG_SC_EVENT_START_EFFECT).m_bStart);
    EXPECT_EQ(Show<GAMEPROTO_SC_EVENT_CAMERA>(7, MSG_SC_EVENT_START_CAMERA).m_nPoints[0], 0);
    Fire(8);
    Fire(9);
    // The flags are global and outlive this event. The player who is already in the match gets
    // full gauges at once, without any time passing: 100 for the one and 10000 for the other.
    EXPECT_TRUE(g_bUnlimitedTackle && g_bUnlimitedRoundKick);
    EXPECT_EQ(At(8).Character().m_Tackle.m_nGauge, 100);
    EXPECT_EQ(At(8).Character().m_fRoundKickGauge, 10000);
    Fire(10);
}

// Breaking the cage ends the level after event 1 has armed it, and not before. The whole course
// runs twice, so that an arming left over from the first round would show in the second.
TEST_F(EventActions, ArmTheDropObjectsThatEndALevel) {
    SetEvents({{.id = 1, .action = 1, .param = 2200, .texts = {"Cage"}}});
    SetRows("027_ai_levels", "11 0 1  0 3 180 1\n11 0 2  9 3 180 0\n");
    Play(R"(
Breakable
    Name                  Cage
    Pos                   0 0 700
    Damage1               10
    DamageableFlag        "Damageable Player"
    AIDropBreakableIndex  3
)");
    // Slot 9 opens his score board before the loop. The check after the level's end relies on it.
    At(9).Say(MSG_CS_SCOREINFO_ONOFF, GAMEPROTO_CS_SCOREINFO_ONOFF{.m_bOn = true});
    for (int round = 0; round < 2; ++round) {
        // The cage breaks at 10 and the shot does 10, so the damage would be enough. The level
        // stays 1 because the event hasn't been fired in this round.
        At(8).ShootObject(Find("Cage"), 10);
        Run(1);
        EXPECT_EQ(GetRoomInfo()->nAILevel, 1);
        Fire(1);
        At(8).ShootObject(Find("Cage"), 10);
        Run(1);
        EXPECT_EQ(GetRoomInfo()->nAILevel, 2) << round;
        // Forgets the scores sent so far, so that those counted below were sent after the level
        // had ended.
        ForgetMessages();
        Run(20);
        EXPECT_GT(At(9).CountHeard(MSG_SC_ALLSCORES), 0u) << "his score board is still open";
        // The next pass expects level 1 and a whole cage again. Ending the round and waiting 7
        // seconds has to bring both back.
        g_pRoundMgr->EndRound({.m_nRoundWinner = 0});
        Run(7);
    }
}

/// All others end with a boss, also those that its death calls.
TEST_F(EventActions, CallMonstersWithTheDeathOfABoss) {
    SetRows("021_ai_models", "1\n  kind 1 model monster.ltb\n");
    SetRows("023_ai_strength", "1\n  health_factor 1 move_factor 1 damage_scale 1\n");
    SetRows("026_ai_weapons", "1\n  weapon 1 attack_range 100\n");
    SetRows("029_ai_data", "1\n");
    const std::string more = "\n  burrow_key -1 linked_ai_index -1 wait_group_key -1\n";
    // Keys 3 and 4 come by themselves, and the loop below waits for them. Key 5 comes through the
    // event. Their fifth numbers differ accordingly: 5 and 0 against 2, which is also what all
    // monsters have in the next test, where events call them.
    SetRows("025_ai_control", "3 11 0 1 5 0 10 1 1 1 0 1" + more + "4 11 0 1 0 0 11 1 1 1 0 1" + more +
                                  "5 11 0 1 2 0 11 1 1 1 0 1" + more);
    const auto find = [](int key) {
        // Gives null both when there is no object with this key and when it is of another class.
        // That is why the results are tested, or waited for, before they are used.
        return dynamic_cast<AIServerObject*>(g_pAIServerObjectManager->FindAIObjectByControlKey(key));
    };
    // In the first pass the death itself calls key 5, who arrives in the dying boss's level and
    // dies too. In the second the boss has kill_all and the event waits for the start of a level,
    // so key 5 arrives after the change and lives.
    for (const bool endsLevel : {false, true}) {
        SCOPED_TRACE(endsLevel);
        SetRows("022_ai_object_types", std::string("10\n  ai_kind 1 health 100 kill_all ") + (endsLevel ? "1" : "0") +
                                           "\n11\n  ai_kind 1 health 100\n");
        SetEvents({{.id = 1,
                    .action = 2,
                    .param = 2100,
                    .trigger = endsLevel ? kTriggerLevelStart : kTriggerAIDeath,
                    .more = "level_value_0 5"}});
        Play();
        RunUntil([&] { return find(3) && find(4); });
        Run(1);
        // Taken before the kill, so that the check afterwards looks at the same monster whether or
        // not its key can still be found.
        AIServerObject& other = *find(4);
        // No time runs between this call and the checks: the other monster's death and the arrival
        // of key 5 both have to happen within Kill.
        find(3)->Kill(1, nullptr, kDamageUnscaled, kScriptedHit);
        EXPECT_FALSE(other.m_bAlive);
        ASSERT_TRUE(find(5));
        EXPECT_EQ(find(5)->m_bAlive, endsLevel) << "he takes whoever comes to this level along";
    }
}

// Follows five equal monsters, keys 3 to 7, from their call to their death. The steps build on
// each other: later events move, send home or kill the monsters that earlier ones called, so their
// order can't be changed freely.
TEST_F(EventActions, CallMoveAndEndMonsters) {
    SetRows("021_ai_models", "1\n  kind 1 model monster.ltb\n");
    SetRows("022_ai_object_types", "10\n  ai_kind 1 health 100\n");
    SetRows("023_ai_strength", "1\n  health_factor 1 move_factor 1 damage_scale 1\n");
    SetRows("026_ai_weapons", "1\n  weapon 1 attack_range 100\n");
    SetRows("029_ai_data", "1\n");
    std::string rows;
    for (const int key : {3, 4, 5, 6, 7})
        rows +=
            std::to_string(key) + " 11 0 1 2 0 10 1 1 1 0 1\n  burrow_key -1 linked_ai_index -1 wait_group_key -1\n";
    SetRows("025_ai_control", rows);
    // Events for a single monster carry its key in level_value_0. Those for several leave it at 0
    // and list the keys in their texts.
    const auto row = [](int id, int param, int key, std::vector<std::string> texts = {}, int action = 2) {
        return Event{.id = id,
                     .action = action,
                     .param = param,
                     .texts = std::move(texts),
                     .more = "level_value_0 " + std::to_string(key)};
    };
    SetEvents({row(1, 2100, 3, {"", "5"}), row(2, 2100, 4, {"Gate"}), row(3, 2120, 5), row(4, 2121, 5),
               row(5, 2101, 3, {"Gate"}), row(6, 0, 3, {"", "8,6"}, 24), row(7, 4503, 3), row(8, 4702, 0, {"4,,5"}),
               row(9, 4701, 0, {"6", "", "7"}), row(10, 0, 0, {"", "5,6"}, 41), row(11, 4501, 4, {"a", "10", "1", "2"}),
               row(12, 4711, 4), row(13, 1001, 0, {}, 0), row(14, 0, 4, {"9", "5"}, 23)});
    Play(
        "AIRespawnPoint\n    Name  AIRespawnPoint5\n    Pos   700 0 0\nLightGroup\n    Name  Gate\n    Pos  0 0 900\n");

    const auto find = [](int key) {
        return dynamic_cast<AIServerObject*>(g_pAIServerObjectManager->FindAIObjectByControlKey(key));
    };
    const auto position = [&](int key) {
        LTVector at;
        if (find(key)) g_pServer->GetPosition(find(key)->m_hObject, at);
        return at;
    };
    // The place comes from the second text: 5 stands for AIRespawnPoint5, which is at x 700. Event
    // 2 gives a name in the first text instead, and any object with that name will do, here a
    // light group at z 900.
    Fire(1);
    ASSERT_TRUE(find(3));
    EXPECT_EQ(position(3).x, 700);
    Fire(2);
    EXPECT_EQ(position(4).z, 900);
    // Param 2120 calls a monster that has to wait: it can be found among the deferred ones alone.
    // Event 4, with 2121, brings the same key into the level and tells the clients its kind.
    Fire(3);
    EXPECT_FALSE(find(5));
    EXPECT_TRUE(g_pAIServerObjectManager->FindDeferredAIObjectByControlKey(5));
    EXPECT_EQ(Show<GAMEPROTO_SC_AIBOSS_EVENT_RESPAWN>(4, MSG_SC_AI_BOSS_EVENT_RESPAWN).m_nAIKind, 1);
    EXPECT_TRUE(find(5));
    // Param 2101 moves a monster that is already there: key 3 goes from x 700 to the gate at z
    // 900.
    Fire(5);
    EXPECT_EQ(position(3).z, 900);
    Fire(6);
    // Fired again at once, this one must be ignored. The third, 1.2 seconds later, counts, so 8
    // and 6 are there twice and not three times.
    Fire(6);
    Run(1.2f);
    Fire(6);
    EXPECT_EQ(find(3)->m_vecPatrolPoints, (Numbers{8, 6, 8, 6})) << "it isn't ready again before the next second";
    find(4)->m_bMobile = false;  // the level has no ways
    Fire(14);
    EXPECT_TRUE(find(4)->m_bReturnHome);

    Show<GAMEPROTO_SC_GET_EVENT_SOCKET>(11, MSG_SC_GET_EVENT_SOCKET);
    Fire(12);
    Fire(7);
    EXPECT_FALSE(find(3)->m_bAlive);
    // The list "4,,5" has an empty entry in the middle. It is passed over, and the key behind it
    // still dies.
    Fire(8);
    EXPECT_TRUE(!find(4)->m_bAlive && !find(5)->m_bAlive);
    // The seed makes each run draw alike. Twenty draws are enough here for both 6 and 7 to turn
    // up, and the pause of 1.1 seconds lets the event get ready again in between.
    SRand(1);
    for (int i = 0; i < 20; ++i) {
        Fire(9);
        Run(1.1f);
    }
    EXPECT_TRUE(find(6) && find(7)) << "one of the lists each time";
    Fire(10);
    EXPECT_EQ(g_pAIServerObjectManager->m_vecPatrolRoutes, (std::vector<Numbers>{{5, 6}}));
    // This row ends the level rather than touching a monster, so it has to come last.
    Fire(13);
    Run(1);
    EXPECT_EQ(GetRoomInfo()->nAILevel, 2);
}

}  // namespace
