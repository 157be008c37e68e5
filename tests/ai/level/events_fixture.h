// A played match against monsters, in a level with events and supply boxes that a test writes down. Its players are in
// slots 8 and 9.
#pragma once

#include "ai/level/ai_events.h"
#include "host/host_tables.h"
#include "protocol/level_events.h"
#include "protocol/object_messages.h"
#include "shell/globals.h"
#include "shell/shell_state.h"
#include "tests/support/played_match.h"
#include "tests/support/sample_tables.h"

#include <sstream>

class EventsFixture : public PlayedMatch {
protected:
    EventsFixture() {
        SetRows("000_options", "USE_AI_MODE 1\n");
        SetRows("025_ai_control", "");  // no monsters but those that a test calls
    }

    static constexpr int kMap = 11;

    /// A row of the table of events. The next ones are those that follow at once.
    struct Event {
        int id = 0;
        int action = 12;
        int param = 0;
        std::vector<std::string> texts{};
        int trigger = kTriggerLink;
        std::string source{};
        int condition = 0;
        std::string more{};  ///< columns by name
        int round = 1;
    };
    void SetEvents(const std::vector<Event>& events) {
        std::string rows;
        for (const Event& event : events) {
            std::ostringstream row;
            row << event.id << ' ' << kMap << " 100 " << event.round << ' ' << event.trigger << " \"" << event.source
                << "\" " << event.condition << ' ' << event.action << ' ' << event.param;
            for (const std::string& text : event.texts) row << " \"" << text << '"';
            rows += row.str() + '\n';
            if (!event.more.empty()) rows += "  " + event.more + '\n';
        }
        SetRows("030_ai_events", rows);
    }
    void SetRows(const std::string& table, const std::string& rows) {
        engine.SetTable(std::stoi(table), MakeTable(table + ".txt", rows));
    }

    void Play(std::string_view objects = {}) {
        host::Room description{.gameType = kGameTypeAI, .winType = 5};
        for (const int slot : {8, 9}) description.users[slot] = {.character = 1, .weapons = {101, 108, 110, 112}};
        Begin(description, objects);
    }

    /// As the map's objects tell the events what happens.
    static void Tell(MessageReader message, HOBJECT sender = {}) {
        g_pServer->SendToObject(message, sender, g_pSShell->m_hAIEventObject);
    }
    static MessageWriter With(ObjectMessage number, int value) {
        MessageWriter message = Pack(number);
        message.WriteBits(static_cast<std::uint32_t>(value), 32);
        return message;
    }
    void Fire(int id) {
        ForgetMessages();
        Tell(With(kObjectMessagePlayCamera, id));
    }
    static HOBJECT Find(std::string_view name) { return g_pServer->FindObjects(name).at(0); }

    /// Numbers of the event texts that everybody has been told.
    std::vector<int> Texts(int slot = 8) {
        std::vector<int> numbers;
        for (const auto& text : At(slot).Heard<GAMEPROTO_SC_AIEVENTMESSAGE>(MSG_SC_AI_EVENTMESSAGE))
            numbers.push_back(text.m_nParam);
        return numbers;
    }
};
