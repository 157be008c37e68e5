// A match on a level that a test writes down, as host/level_file.h says.
#pragma once

#include "tests/support/fighters.h"

#include <string>
#include <string_view>
#include <vector>

class LevelFixture : public FightFixture {
protected:
    ~LevelFixture() override { engine.onPrint = {}; }  // the engine prints until its own end

    void StartLevel(std::string_view level) {
        const ModuleLink module = LinkModule(&SetMasterDatabase, &ObjectDLLSetup);
        engine.onPrint = [this](PrintLevel, std::string_view text) { m_Log += text; };
        StartFight(kGameTypeTeamMatch, host::ParseLevel(level, "test", module.classes));
        GetRoomInfo()->bStartWithAnyPlayer = false;
        RunFor(0.5f);
        m_Created = engine.sent.creationMessages;
        ForgetMessages();
    }
    void RunFor(float seconds) { RunFrames(static_cast<int>(seconds * 60)); }

    static HOBJECT Find(std::string_view name) { return g_pServer->FindObjects(name).at(0); }
    template <class Object>
    static Object& Find(std::string_view name) {
        return dynamic_cast<Object&>(*g_pServer->ObjectOf(Find(name)));
    }

    /// Those with this number, which has been read.
    std::vector<MessageReader> GetCreated(std::uint32_t number) const {
        std::vector<MessageReader> found;
        for (const SentMessage& message : m_Created)
            if (MessageReader reader = message.Reader(); reader.ReadBits(16) == number) found.push_back(reader);
        return found;
    }

    std::string m_Log;
    std::vector<SentMessage> m_Created;  ///< what clients get together with the level's objects
};
