// The weapon that a player's own skill gives him for a while in matches against monsters. One shot ends it.

#include "ai/manager/object_manager.h"
#include "data/weapon_bute.h"
#include "engine/host_table.h"
#include "equipment/weapon.h"
#include "player/swap_steps.h"
#include "protocol/nano.h"
#include "protocol/weapon.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/random.h"
#include "shell/senders.h"

namespace {

// Hands out the skill weapon on the client's request and takes it back. OnJumaChangeWeaponReq
// creates it while a boost is active; once he has it, further requests switch between it and his
// other weapon. JumaChangeWeapon ends it, and EndSkillWeapon calls that when the boost's time is
// over. m_bBossSkillWeapon says that the weapon is given and m_nBossSkillWeapon holds its handle,
// on all levels and not just the boss level.
constexpr int kBossLevelWeapon = 1040;
constexpr int kBossLevelWeapons = 5;
constexpr SwapLogTexts kLogTexts{"[JUMACHANGEWEAPON][NULL]Slot = %d, weaponindex = %d, weaponnum = %d", {}};

bool IsBossLevel() { return GetRoomInfo()->nAILevel == kBossLevel; }

/// -1 for none.
int ChooseWeapon() {
    if (!IsBossLevel()) return g_pAIServerObjectManager ? g_pAIServerObjectManager->m_nChainWeaponId : -1;
    const HostRow level = FindAILevel(kBossLevel);
    // Picks one of five consecutive ids: without a table row, 1040 to 1044.
    return (level ? level.Int("boss_skill_weapon") : kBossLevelWeapon) + Rand() % kBossLevelWeapons;
}

// Sends m_bBossSkillWeapon as it is now, so the callers must change it first.
void ShowEffect(const CPlayerObj& player) {
    const WeaponBute* const weapon = player.m_pWeapon ? player.m_pWeapon->m_pRecord : nullptr;
    if (!IsBossLevel() || !weapon) return;
    SendToClient(
        Pack(MSG_SC_ATTACH_QVWEAPON_FX, GAMEPROTO_SC_ATTACH_QVWEAPON_FX{.m_nPlayer = player.tCharacterIndex,
                                                                        .m_Effect = weapon->QVAttachEffect.View(),
                                                                        .m_Socket = weapon->QVAttachSocketName.View(),
                                                                        .m_bFlag = player.m_bBossSkillWeapon}),
        {});
}

}  // namespace

// False only for a message that can't be read; a request that is refused returns true.
bool CPlayerObj::OnJumaChangeWeaponReq(MessageReader message) {
    GAMEPROTO_CS_JUMA_CHANGEWEAPON request;
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    if (request.m_nPlayer != tCharacterIndex || request.m_nSkill != kWeaponSkill) return true;
    if (m_bBossSkillWeapon) {
        SwitchToOther(*this, m_nBossSkillWeapon, {}, kLogTexts.m_sNothingToHold);
        ShowEffect(*this);
        return true;
    }
    // Stands after the switch above, so a weapon already given can be switched without an active
    // boost.
    if (!m_Boost.m_bActive) return true;
    RestoreSlotWeapon();
    if (IsBossLevel() && m_LevelWeapon.m_bActive) return true;
    const std::uint16_t weapon = CreateSwapWeapon(*this, ChooseWeapon());
    // Checked before the slot is left, so a failed creation doesn't take the weapon in it.
    if (!GetWeapon(weapon)) return true;

    // Needs the old handle, which is replaced two lines below.
    LeaveSlot(*this, m_nBossSkillWeapon);
    KeepOwnWeapon(*this, kTargetSlotPrimary);
    m_nBossSkillWeapon = weapon;
    m_bBossSkillWeapon = true;
    SwitchTo(*this, kTargetSlotPrimary, weapon, {.m_bRefill = true});
    ShowEffect(*this);
    return true;
}

void CPlayerObj::JumaChangeWeapon() {
    // Read before EndSwap, which may change what is in hand.
    const WeaponBute* const inHand = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    m_bBossSkillWeapon = false;
    EndSwap(*this, m_nBossSkillWeapon, inHand ? inHand->TargetSlot : int{kTargetSlotPrimary}, {}, kLogTexts);
    ShowEffect(*this);
    // Clears the whole boost, including the points that the round kick is paid with.
    m_Boost = {};
}

void CPlayerObj::EndSkillWeapon() {
    if (!IsAIGameType(GetGameType()) || !m_Boost.m_bActive) return;
    m_Boost.m_Timer.Update(g_pServer->Milliseconds());
    if (!m_Boost.m_Timer.m_bDone) return;
    m_Boost.m_Timer = {};
    // Runs while m_bActive is still set; the flag falls only afterwards.
    OnBoostEnd();
    m_Boost.m_bActive = false;
    if (m_bBossSkillWeapon) JumaChangeWeapon();
    PrintLogMsg(kLogBoostEnds, GetName());
}
