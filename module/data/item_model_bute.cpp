#include "data/item_model_bute.h"

struct CPrivateItemButeMgr::Records {};

CPrivateItemButeMgr::CPrivateItemButeMgr() = default;
CPrivateItemButeMgr::~CPrivateItemButeMgr() = default;
CPrivateItemButeMgr::CPrivateItemButeMgr(CPrivateItemButeMgr&&) noexcept = default;
CPrivateItemButeMgr& CPrivateItemButeMgr::operator=(CPrivateItemButeMgr&&) noexcept = default;
