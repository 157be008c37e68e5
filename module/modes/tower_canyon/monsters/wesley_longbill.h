// The boss in the middle of the canyon, a gunman. He leaps from place to place: plants an explosive, throws gas, aims
// from afar, or shoots from a hiding place. How he thinks is in longbill_controller.h.
#pragma once

#include "modes/tower_canyon/server_object.h"

class WesleyLongbill : public AI3ServerObject {
public:
    WesleyLongbill();
    std::unique_ptr<AIObjectController> CreateController() override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void ResetForReuse() override;

    // What players do to the explosive that he has planted. Nothing for a null player.

    void StartBreakupSettingC4(CCharacter* player);
    void StopBreakupSettingC4(CCharacter* player);
    void BreakupSettingC4(CCharacter* player);  ///< when he has worked on it long enough
};
