/*
 * Builds the records from which the engine objects of monsters are created. Load walks the AI
 * model table by id and lets FillAIModelCreateData fill one record at a time; Get hands them out
 * by place. FillAIModelCreateData also works alone, since it looks the table up itself, and it
 * leaves the given record untouched when it returns false.
 */
#include "data/ai_create_data.h"

#include "data/host_tables.h"
#include "engine/host_table.h"
#include "shell/globals.h"
#include "shell/numbers.h"

namespace {

constexpr std::uint32_t kMonsterFlags = 0x018C2A03;
constexpr std::uint32_t kServerModeFlag = 0x200;
constexpr std::uint32_t kMonsterFlags2 = 8;

constexpr int kFlameMonarchKind = 126;  // has more skins than the table can name

}  // namespace

AICreateDataManager::AICreateDataManager() = default;
AICreateDataManager::~AICreateDataManager() = default;

/// As many places as the table has rows. An id without an AI model gets an empty one.
bool AICreateDataManager::Load() {
    Clear();
    const HostTable* const table = g_pServer->GetHostTable(kAIModelTable);
    const int count = table ? table->GetRowCount() : 0;
    m_Models.reserve(static_cast<std::size_t>(count));
    // Ids start at 1 and places at 0, so id 5 lands in place 4. The place is added before the row
    // is looked up, so a missing id doesn't shift those after it.
    for (int id = 1; id <= count; ++id) FillAIModelCreateData(m_Models.emplace_back(), id);
    return true;
}

void AICreateDataManager::Clear() { m_Models.clear(); }

const AICreateData* AICreateDataManager::Get(int index) const {
    // A negative index turns into a huge number here and fails the bound below, so -1 gives null.
    const std::size_t place = static_cast<std::size_t>(index);
    return place < m_Models.size() ? &m_Models[place] : nullptr;
}

bool FillAIModelCreateData(AICreateData& data, int id) {
    const HostTable* const table = g_pServer->GetHostTable(kAIModelTable);
    const HostRow row = table ? table->FindRowById(id) : HostRow();
    if (!row) return false;
    // Replaces the whole record, m_CreateInfo included, so the create info has to be filled
    // afterwards.
    data = {.m_nValue1 = static_cast<std::uint8_t>(row.Int("value_1")),
            .m_fValue2 = row.Real("value_2"),
            .m_nValue3 = static_cast<std::uint8_t>(row.Int("value_3")),
            .m_nValue4 = static_cast<std::uint32_t>(row.Int("value_4"))};
    ObjectCreateInfo& info = data.m_CreateInfo;
    info.objectType = ObjectType::Model;
    // With the server mode flag set, 0x018C2A03 becomes 0x018C2803.
    info.flags = g_pServer->IsServerModeFlagSet() ? kMonsterFlags & ~kServerModeFlag : kMonsterFlags;
    info.flags2 = kMonsterFlags2;
    info.modelFile = row.Text("model");
    info.childModels = {row.Text("motion_model")};
    info.skins = {row.Text("skin_1"), row.Text("skin_2"), row.Text("skin_3")};
    info.renderStyles = {row.Text("render_style_1"), row.Text("render_style_2"), row.Text("render_style_3")};
    if (row.Int("kind") == kFlameMonarchKind) {
        // Appended behind the three skins of the table, which keep places 0 to 2.
        info.skins.insert(info.skins.end(), {"ModelTextures/Character/FURYGHOST/Fire.dtx",
                                             "MODELTEXTURES/CHARACTER/AI5_HARD/AI_Flamemonarch_ice.dtx",
                                             "MODELTEXTURES/CHARACTER/AI5_HARD/AI_Flamemonarch_WingMask.dtx"});
    }
    return true;
}

int MapKindCode(int attributeType) {
    constexpr int kOther = 11;
    return IsOneOf(attributeType, 1, 2, 3) ? attributeType : kOther;
}
