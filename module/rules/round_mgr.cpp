#include "rules/round_mgr.h"

#include "character/accessory_effects.h"
#include "protocol/game_end.h"
#include "rules/round_end_checker.h"
#include "rules/round_end_event.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/random.h"
#include "world/map_region.h"

REGISTER_CLASS(CRoundMgr);

CRoundMgr::CRoundMgr()
    : m_nHostKey(static_cast<std::uint8_t>(GetRandomInt(0, 255))),
      m_AccessoryEffects(std::make_unique<AccessoryEffects>()),
      m_pEventChecker(std::make_unique<Event::EventChecker>()) {
    if (g_pMapRegionMgr) g_pMapRegionMgr->Reset();
    g_pRoundMgr = this;
}

CRoundMgr::~CRoundMgr() {
    if (g_pMapRegionMgr) g_pMapRegionMgr->ClearRegions();
    if (g_pRoundMgr == this) g_pRoundMgr = nullptr;
}

std::uint32_t CRoundMgr::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    RuleHook_OnRoundMgrMessage(sender, message);
    return m_pRoundEndEvent ? m_pRoundEndEvent->OnObjectMessage(sender, message) : 1;
}
