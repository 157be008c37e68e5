#include "modes/arcade/weapon_master_event.h"

CRoundEndEventWeaponMaster::~CRoundEndEventWeaponMaster() = default;
