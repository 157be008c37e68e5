#include "character/parts.h"

[[gnu::weak]] bool CParts::CreateParts(HOBJECT owner, int partKey) { return false; }
[[gnu::weak]] void CParts::SendAddPartsToPlayer(HOBJECT owner) {}
[[gnu::weak]] int CParts::GetPartState(HOBJECT owner, int partId) { return 0; }
[[gnu::weak]] CParts* CParts::FindPart(HOBJECT part) { return nullptr; }
[[gnu::weak]] HOBJECT CParts::FindPartObject(HOBJECT part, int partId, int aiIndex) { return {}; }
[[gnu::weak]] void CParts::RemovePartsOfOwner(HOBJECT owner) {}
[[gnu::weak]] std::uint32_t CParts::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}
[[gnu::weak]] std::uint32_t CParts::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    return BaseClass::ObjectMessageFn(sender, message);
}
[[gnu::weak]] void CParts::SetState(int state) {}
[[gnu::weak]] void CParts::SetPartsState(HOBJECT owner, int state, std::optional<int> partId,
                                         std::optional<int> ordinal) {}
