#include "data/basic_player_info.h"
#include "data/bot_name.h"
#include "data/distribution_box_bute.h"
#include "data/ep_bute.h"
#include "data/gp_bute.h"
#include "data/match_item_bute.h"
#include "data/mission_bute.h"
#include "data/model_bute.h"
#include "data/nano_character_bute.h"
#include "data/sound_bute.h"
#include "data/start_points.h"
#include "data/texture_bute.h"
#include "data/tp_bute.h"

[[gnu::weak]] bool LoadBasicPlayerInfoTable() { return true; }
[[gnu::weak]] void ClearBasicPlayerInfoTable() {}
[[gnu::weak]] const BasicPlayerInfoBute* GetBasicPlayerInfoBute(int) { return nullptr; }

[[gnu::weak]] bool LoadBotNameTable() { return true; }
[[gnu::weak]] void ClearBotNameTable() {}
[[gnu::weak]] int GetBotNameCount() { return 0; }
[[gnu::weak]] const BotNameBute* GetBotName(int) { return nullptr; }

[[gnu::weak]] bool LoadBoxStartPoints(std::string_view, const LTVector&) { return false; }
[[gnu::weak]] int GetBoxStartPointCount() { return 0; }
[[gnu::weak]] const BoxStartPoint* GetBoxStartPoint(int) { return nullptr; }

[[gnu::weak]] bool LoadEPButeTable() { return true; }
[[gnu::weak]] void ClearEPButeTable() {}
[[gnu::weak]] const EPBute* GetEPBute() { return nullptr; }
[[gnu::weak]] const std::int32_t* GetEPSection(EPSection) { return nullptr; }

[[gnu::weak]] bool LoadGPButeTable() { return true; }
[[gnu::weak]] void ClearGPButeTable() {}
[[gnu::weak]] const GPBute* GetGPBute() { return nullptr; }

[[gnu::weak]] bool LoadMatchItemButeTable() { return true; }
[[gnu::weak]] void ClearMatchItemButeTable() {}
[[gnu::weak]] const MatchItemBute* GetMatchItemBute(int) { return nullptr; }
[[gnu::weak]] const MatchItemGroup* GetMatchItemGroup(int) { return nullptr; }

[[gnu::weak]] bool LoadMissionButeTable() { return true; }
[[gnu::weak]] void ClearMissionButeTable() {}
[[gnu::weak]] const MissionBute* GetMissionBute(std::uint8_t) { return nullptr; }

[[gnu::weak]] bool LoadModelButeTable() { return true; }
[[gnu::weak]] void ClearModelButeTable() {}
[[gnu::weak]] const ModelNodeBute* GetModelBute(int) { return nullptr; }
[[gnu::weak]] ModelNodeRange GetModelNodeRange(std::uint8_t) { return {}; }

[[gnu::weak]] bool LoadNanoCharacterButeTable() { return true; }
[[gnu::weak]] void ClearNanoCharacterButeTable() {}
[[gnu::weak]] const NanoCharacterBute* GetNanoCharacterBute(int) { return nullptr; }

[[gnu::weak]] bool LoadSoundButeTable() { return true; }
[[gnu::weak]] void ClearSoundButeTable() {}
[[gnu::weak]] int GetSoundButeCount() { return 0; }
[[gnu::weak]] const SoundBute* FindSoundButeIndex(std::string_view name, std::uint16_t* number) {
    if (number && !name.empty()) *number = kNoSound;
    return nullptr;
}

[[gnu::weak]] int LoadStartPointTable(std::string_view, std::string_view, const LTVector&) { return 0; }
[[gnu::weak]] int LoadNanoStartPointTable(std::string_view, std::string_view, const LTVector&) { return 0; }
[[gnu::weak]] const StartPointInfo* FindStartPointInfo(std::string_view) { return nullptr; }
[[gnu::weak]] const StartPointInfo* GetNanoStartPointInfo(std::string_view) { return nullptr; }

[[gnu::weak]] bool LoadTextureButeTable() { return true; }
[[gnu::weak]] void ClearTextureButeTable() {}
[[gnu::weak]] const TextureBute* GetTextureBute(int) { return nullptr; }

[[gnu::weak]] bool LoadTPButeTable() { return true; }
[[gnu::weak]] void ClearTPButeTable() {}
[[gnu::weak]] const TPBute* GetTPBute() { return nullptr; }
