/*
 * Answers bot room questions with zeros and an empty name from one shared agent.
 */
#include "bots/table_agent.h"

[[gnu::weak]] TableAgent::BotRoomDataAgent& TableAgent::BotRoomDataAgent::GetInstance() {
    static BotRoomDataAgent agent;
    return agent;
}
// The agent is a function-local static, so it stays alive and references from GetInstance remain
// valid after this call.
[[gnu::weak]] void TableAgent::BotRoomDataAgent::DeleteInstance() {}
[[gnu::weak]] void TableAgent::BotRoomDataAgent::FillRoomBotInfo(int, int) {}
[[gnu::weak]] int TableAgent::BotRoomDataAgent::GetSlotBotLevel(int) const { return 0; }
[[gnu::weak]] int TableAgent::BotRoomDataAgent::GetSlotBotWeapon(int) const { return 0; }
[[gnu::weak]] int TableAgent::BotRoomDataAgent::PickSlotCharacter(int) const { return 0; }
// The result is a reference, so the string needs static storage; a local one would be gone on
// return.
[[gnu::weak]] const std::string& TableAgent::BotRoomDataAgent::GetRoomBotName() const {
    static const std::string name;
    return name;
}
[[gnu::weak]] int TableAgent::BotRoomDataAgent::GetRoomBotNameValue() const { return 0; }
// Returns -1, unlike the 0 of the slot getters.
[[gnu::weak]] int TableAgent::BotRoomDataAgent::PickTableVariant(int, int) const { return -1; }
[[gnu::weak]] void TableAgent::BotTableHostAgent::DeleteInstance() {}
