/*
 * Passes on what happens to the boss to his controller, which keeps his state and the things he
 * has made; the monster itself holds none of that here. Landed gas, death and reuse go to the
 * controller directly, and what players do to the explosive goes through FindC4. Where there is no
 * controller or no explosive, that part is skipped and the base class still does its own work.
 */
#include "modes/tower_canyon/monsters/wesley_longbill.h"

#include "modes/tower_canyon/monsters/common/leaps.h"
#include "modes/tower_canyon/monsters/longbill_controller.h"
#include "modes/tower_canyon/monsters/longbill_objects.h"
#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

REGISTER_CLASS(WesleyLongbill);

namespace {

/// Null before his first update.
WesleyLongbillController* MindOf(const WesleyLongbill& monster) {
    return dynamic_cast<WesleyLongbillController*>(monster.m_pController.get());
}

/// Null when there is none, and for nobody.
WesleyLongbillSettingC4* FindC4(const WesleyLongbill& monster, const CCharacter* player) {
    const WesleyLongbillController* const mind = MindOf(monster);
    return mind && player ? mind->GetSettingC4() : nullptr;
}

}  // namespace

WesleyLongbill::WesleyLongbill() { m_strTypeName = "WesleyLongbill"; }

std::unique_ptr<AIObjectController> WesleyLongbill::CreateController() {
    return std::make_unique<WesleyLongbillController>(this);
}

std::uint32_t WesleyLongbill::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // Copied before the base gets the message, so this reader still stands at the start: the
    // 32-bit number comes first, and the landing point is unpacked from what follows it.
    MessageReader body = message;
    const std::uint32_t result = AI3ServerObject::ObjectMessageFn(sender, message);
    if (body.ReadBits(32) == kObjectMessageGasLanded)
        if (WesleyLongbillController* const mind = MindOf(*this))
            mind->SpawnGasSmoke(Unpack<GasLandedMessage>(body).m_vPoint);
    return result;
}

void WesleyLongbill::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    WesleyLongbillController* const mind = MindOf(*this);
    // Asked before the base handles the death, so a call for one who is already dead doesn't enter
    // kDead again.
    if (m_bAlive && mind) mind->FSM::ChangeState(WesleyLongbillController::kDead);
    const SameLife sameLife(*this);
    // Read before the base call, since dying may end the leap. Whoever dies in the middle of one
    // is then set down on the ground below, unless that call has already ended this life.
    const bool isInTheAir = IsLeaping(*this);
    AI3ServerObject::OnDeath(killer, blow);
    if (sameLife && isInTheAir) g_pServer->SetPosition(m_hObject, FindGroundPoint(GetPosition(), false));
}

/// Some go without dying.
void WesleyLongbill::ResetForReuse() {
    if (WesleyLongbillController* const mind = MindOf(*this)) mind->RemoveCreations();
    AI3ServerObject::ResetForReuse();
}

void WesleyLongbill::StartBreakupSettingC4(CCharacter* player) {
    if (WesleyLongbillSettingC4* const explosive = FindC4(*this, player)) explosive->StartBreakup(*player);
}

void WesleyLongbill::StopBreakupSettingC4(CCharacter* player) {
    if (WesleyLongbillSettingC4* const explosive = FindC4(*this, player)) explosive->StopBreakup(*player);
}

void WesleyLongbill::BreakupSettingC4(CCharacter* player) {
    if (WesleyLongbillSettingC4* const explosive = FindC4(*this, player)) explosive->Breakup(*player);
}
