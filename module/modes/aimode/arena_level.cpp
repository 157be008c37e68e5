// What the boss arena has in its level in place of the usual objects.

#include "ai/level/ai_events.h"
#include "ai/level/drop_box_handler.h"
#include "shell/class_registration.h"

/// Some events belong to a boss, whatever the level.
class CBossArenaAIEventObject : public AIEventObject {
public:
    EventList& GetOrCreateRoundList(int roundKey, int bossKey) override {
        return AIEventObject::GetOrCreateRoundList(GetListKey(roundKey, bossKey), bossKey);
    }
    EventList* FindRoundList(int roundKey) override {
        return AIEventObject::FindRoundList(GetListKey(roundKey, m_nBossKey));
    }

private:
    static int GetListKey(int roundKey, int bossKey) {
        constexpr int kFirstBossList = 10000;
        return bossKey > 0 ? bossKey + kFirstBossList : roundKey;
    }

    int m_nBossKey = 0;  ///< 0: the level's events happen
};

class CBossArenaAIDropBoxHandler : public AIDropBoxHandler {};

REGISTER_CLASS(CBossArenaAIEventObject);
REGISTER_CLASS(CBossArenaAIDropBoxHandler);
