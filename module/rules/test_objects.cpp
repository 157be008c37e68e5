/*
 * Creates and removes CExplosive objects at a client's request while the shell marks the room as a
 * test room. OnTestObjectMessage reads the message number and hands the rest to Create or calls
 * RemoveNewest. Both share one list of handles, whose end is the newest object.
 */
#include "rules/test_objects.h"

#include "equipment/explosive.h"
#include "protocol/message_numbers.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/shell_state.h"

#include <vector>

namespace {

constexpr std::size_t kLongestPath = 259;

/// In the order in which they were made. A new world takes all of them along.
std::vector<HOBJECT>& GetTestObjects() {
    static std::vector<HOBJECT> objects;
    // Objects may vanish without RemoveNewest, so dead handles are dropped at each access. The
    // last entry is then an object that still exists.
    std::erase_if(objects, [](HOBJECT object) { return !g_pServer->ObjectOf(object); });
    return objects;
}

void Create(MessageReader message) {
    ObjectCreateInfo info;
    info.objectType = ObjectType::Model;
    info.flags = 0x2826A01;
    info.flags2 = 0x280;
    // The reads must keep this order, as each one continues where the previous ended, right behind
    // the 16 bits of the message number.
    info.position = message.ReadPosition();
    info.rotation = message.ReadRotation();
    info.modelFile = message.ReadString(kLongestPath);
    info.skins = {message.ReadString(kLongestPath)};
    const ClassDef* const objectClass = g_pServer->FindClass("CExplosive");
    if (!objectClass || !IsFinite(info.position)) return;

    CExplosive* const bomb = g_pExplosive;  // the match keeps its own
    const BaseClass* const object = g_pServer->CreateObject(objectClass, info);
    g_pExplosive = bomb;
    if (object) GetTestObjects().push_back(object->m_hObject);
}

void RemoveNewest() {
    std::vector<HOBJECT>& objects = GetTestObjects();
    if (objects.empty()) return;
    g_pServer->RemoveObject(objects.back());
    objects.pop_back();
}

}  // namespace

void OnTestObjectMessage(MessageReader message) {
    if (!g_pSShell || !g_pSShell->m_bTestRoom) return;
    message.Rewind();
    const std::uint32_t number = message.ReadBits(16);
    if (number == MSG_CS_TEST_CREATE) Create(message);
    if (number == MSG_CS_TEST_REMOVE) RemoveNewest();
}
