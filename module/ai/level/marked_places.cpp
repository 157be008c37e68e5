// Places of a level: where bosses aim at, where walls show an effect, and where supply boxes are destroyed.

#include "ai/level/map_object_registry.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/level_object.h"

namespace {

constexpr std::uint32_t kNumberFlag = 0x100000;  // for the level editor

constexpr PropertyDef kStrikeProperties[] = {
    LongInt("Index", 0, kNumberFlag),
};
constexpr PropertyDef kBoxProperties[] = {
    Vector("Dims", {}, kPropertyBox),
};
constexpr PropertyDef kWallProperties[] = {
    Vector("Dims", {}, kPropertyBox),
    LongInt("ID_Index", 0, kNumberFlag),
};

}  // namespace

// The index is read at precreation, but the entry waits until all objects exist. If two share an
// index, the one that enters first keeps it.
class AIStrikePosition : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags |= kFlagForClients;
        if (isFromLevel) info.Read("Index", m_nIndex);
    }
    // The registry isn't checked for null here or in the boxes below, so it must exist before a
    // level's objects are created.
    void OnAllObjectsCreated() override { g_pAIMapObjectRegistry->AddStrikePosition(m_nIndex, GetPosition()); }

    std::int32_t m_nIndex = 0;
};
REGISTER_CLASS(AIStrikePosition, kStrikeProperties);

// Reads the size for both kinds of boxes; the derived classes only choose the list that they
// enter.
class MarkedBox : public LevelObject {
protected:
    LTVector m_vDims;

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        // Adds to the flags that are already set instead of replacing them.
        info.flags |= kFlagForClients;
        if (isFromLevel) info.Read("Dims", m_vDims);
    }
};

class AIWallEffectZone : public MarkedBox {
    // Size and place are copied into the registry now, so a box that moves later has no effect on
    // the zone.
    void OnAllObjectsCreated() override { g_pAIMapObjectRegistry->AddWallEffectZone(m_vDims, GetPosition()); }
};
REGISTER_CLASS(AIWallEffectZone, kWallProperties);

class AIDropBoxDestroyZone : public MarkedBox {
    // The size goes first here, while AddStrikePosition takes the index and then the place; both
    // vectors have the same type, so a swap would compile.
    void OnAllObjectsCreated() override { g_pAIMapObjectRegistry->AddDropBoxDestroyZone(m_vDims, GetPosition()); }
};
REGISTER_CLASS(AIDropBoxDestroyZone, kBoxProperties);
