#include "player/player_obj.h"

[[gnu::weak]] void CPlayerObj::OnTrigger(MessageReader, std::uint32_t) {}
[[gnu::weak]] void CPlayerObj::OnInitMountedWeapon(const GAMEPROTO_CS_INIT_MOUNTED_WEAPON_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnUseMountedWeapon(const GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnReleaseMountedWeapon() {}
[[gnu::weak]] void CPlayerObj::OnRappelInteractive(const GAMEPROTO_CS_RAPPEL_INTERACTIVE_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnRappelVelAndRot(const GAMEPROTO_CS_RAPPEL_VELANDROT&) {}
[[gnu::weak]] void CPlayerObj::OnEndSlidingWall(const GAMEPROTO_CS_END_SLIDINGWALL&) {}
[[gnu::weak]] void CPlayerObj::OnInterruptSkill(const GAMEPROTO_CS_INTERRUPT_SKILL_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnEndSkill(const GAMEPROTO_SC_ENDSKILL_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnPassiveWeaknessDestroy(const GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnCatapultSocket(const GAMEPROTO_CS_CATAPULT_SOCKET&) {}
[[gnu::weak]] void CPlayerObj::OnFragmenSocket(const GAMEPROTO_CS_FRAGMEN_SOCKET&) {}
[[gnu::weak]] void CPlayerObj::OnEventCatapultSocket(const GAMEPROTO_CS_GET_EVENT_SOCKET&) {}
[[gnu::weak]] void CPlayerObj::OnFragmenCatapultBoom(const GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM&) {}
[[gnu::weak]] void CPlayerObj::OnBossDive(const GAMEPROTO_SC_ZUMABOSS_DODIVE_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnBossDestroyObject(const GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_REQ&) {}
[[gnu::weak]] void CPlayerObj::OnHoldPunchDamage(MessageReader) {}
[[gnu::weak]] void CPlayerObj::OnAttachSensor(const GAMEPROTO_CS_SPECIALWEAPON_ATTACHSENSOR&) {}
[[gnu::weak]] void CPlayerObj::OnSetRandomKnife(const GAMEPROTO_CS_SET_RANDOM_KNIFE&) {}
[[gnu::weak]] void CPlayerObj::OnCreateSoccerBall() {}
[[gnu::weak]] void CPlayerObj::OnSoccerPickUpBall(const GAMEPROTO_CS_SOCCER_PICKUP_BALL&) {}
[[gnu::weak]] void CPlayerObj::OnSoccerDropBall(const GAMEPROTO_CS_SOCCER_DROP_BALL&) {}
[[gnu::weak]] void CPlayerObj::OnSoccerMoveBall(const GAMEPROTO_CS_SOCCER_DROP_BALL_MOVE_POS&) {}
[[gnu::weak]] void CPlayerObj::OnSoccerBallRests(const GAMEPROTO_CS_SOCCER_DROP_BALL_LAST_POS&) {}
[[gnu::weak]] void CPlayerObj::OnSoccerGoal(const GAMEPROTO_CS_SOCCER_BALLGOAL_IN&) {}
[[gnu::weak]] void CPlayerObj::OnVvipScan(const GAMEPROTO_CS_VVIP_SCAN&) {}
[[gnu::weak]] void CPlayerObj::OnVvipThere(const GAMEPROTO_CS_VVIP_THERE&) {}
