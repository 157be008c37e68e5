/*
 * Gives a buff to team members near a flag and takes it back when they go. Each OnUpdate has
 * UpdateArea compare the players in the sphere with m_Inside, the list of those already served;
 * OnEnter and OnLeave keep that list and pass the work to the CFlagFunction in place. The function
 * only differs in which buff kind and parameters it hands to the buff manager. Buffs are recorded
 * on the character under the flag's id, so several flags can serve one character. Setup comes once
 * the flag stands in its place, since it sends the position out.
 */
#include "modes/wave/cards/commander_flag.h"

#include "character/character.h"
#include "character/find_character.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/wave_rule.h"
#include "protocol/message_numbers.h"
#include "rules/player_records.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>

REGISTER_CLASS(CCommanderFlag);

namespace {

constexpr float kUpdateInterval = 0.2f;
constexpr float kBuffTime = 100;

}  // namespace

// ---- What it gives

void CFlagFunction::Apply(HOBJECT flag, CCharacter& character) const {
    // The card's player gets the full share of 1, others m_fOthersShare.
    const bool isOwn = character.m_hObject == m_hOwner;
    const CBuffBase* const buff = AddBuff(character.m_hObject, isOwn ? 1 : m_fOthersShare);
    if (!buff) return;
    const CBuffBase* const current = character.FindFlagBuff(m_nBuffKind);
    const float strength = GetFlagBuffStrength(*buff);
    const float currentStrength = current ? GetFlagBuffStrength(*current) : 0;
    // A stronger buff goes to the front of the character's list, a weaker one to the back. At
    // equal strength only the player's own flag goes ahead: with 10 against 10, a teammate's flag
    // is put behind. With no buff of this kind yet, the comparison is against 0.
    if (strength > currentStrength || (strength == currentStrength && isOwn))
        character.PushFrontFlagBuff(flag.id, buff->m_nBuffId);
    else
        character.PushBackFlagBuff(flag.id, buff->m_nBuffId);
}

// Looks the buff up by flag and kind, the pair Apply recorded it under, so the same kind of buff
// from another flag stays.
void CFlagFunction::Remove(HOBJECT flag, CCharacter& character) const {
    if (const CBuffBase* const buff = character.TakeFlagBuff(flag.id, m_nBuffKind))
        CBuffManager::GetInstance().StopBuffById(buff->m_nBuffId);
}

CBuffBase* CFlagFunction::AddBuffWith(HOBJECT target, const void* parameters) const {
    return CBuffManager::GetInstance().AddBuff(m_nBuffKind, m_hOwner, target, parameters, kBuffTime, 1, false, 0);
}

CFlagAdvance::CFlagAdvance(HOBJECT owner, float othersShare, const FlagAdvanceParameters& gunpowder)
    : CFlagFunction(owner, kBuffFlagAdvance, othersShare), m_Gunpowder(gunpowder) {}

CBuffBase* CFlagAdvance::AddBuff(HOBJECT target, float share) const {
    // Scales a copy, so that m_Gunpowder stays whole for the next character. A damage of 200 with
    // a share of 0.5 gives 100; the other parameters are not scaled.
    FlagAdvanceParameters gunpowder = m_Gunpowder;
    gunpowder.m_fDamage *= share;
    return AddBuffWith(target, &gunpowder);
}

CFlagHeal::CFlagHeal(HOBJECT owner, float othersShare, const FlagHealParameters& heal)
    : CFlagFunction(owner, kBuffFlagHeal, othersShare), m_Heal(heal) {}

CBuffBase* CFlagHeal::AddBuff(HOBJECT target, float share) const {
    const FlagHealParameters heal{.m_fPerRun = m_Heal.m_fPerRun * share, .m_fPerDamage = m_Heal.m_fPerDamage * share};
    return AddBuffWith(target, &heal);
}

CFlagImmortal::CFlagImmortal(HOBJECT owner, float seconds)
    : CFlagFunction(owner, kBuffFlagImmortal, 1), m_fSeconds(seconds) {}

// The share plays no part: the constructor passes 1 for others too, so everyone gets the same
// seconds.
CBuffBase* CFlagImmortal::AddBuff(HOBJECT target, float /*share*/) const { return AddBuffWith(target, &m_fSeconds); }

// ---- The flag

void CCommanderFlag::OnPrecreate(ObjectCreateInfo& info, bool /*isFromLevel*/) {
    info.objectType = ObjectType::Model;
    info.modelFile = "Models/WAVE/Commander/QV_Commander_Flag.ltb";
    info.nextUpdate = kUpdateInterval;
}

void CCommanderFlag::OnAllObjectsCreated() { g_pCommon->SetFlags(m_hObject, FlagWord::User, 0x8F, 0x8F); }

void CCommanderFlag::Setup(const CCharacter& owner, const Plan& plan) {
    m_hOwner = owner.m_hObject;
    m_nTeam = GetTeamOfSlotIndex(owner.tCharacterIndex);
    m_Plan = plan;
    m_Inside.clear();
    // A negative life becomes 0. Cast to unsigned as it is, -1 would be 4294967295 ms, some 49
    // days.
    m_Life.Start(static_cast<std::uint32_t>(std::max(0, plan.m_nLife)));
    SendCreate({});
}

void CCommanderFlag::SetFunction(std::unique_ptr<CFlagFunction> function) {
    // The old function has to be in place still, because OnLeave calls its Remove. This also
    // empties m_Inside, so the next UpdateArea lets those nearby in again, with the new function.
    if (m_pFunction) RemoveAll();
    m_pFunction = std::move(function);
}

void CCommanderFlag::SendCreate(HCLIENT client) const {
    MessageWriter notice = Pack(MSG_SC_COMMANDER_FLAG_CREATE);
    notice.WriteObject(m_hOwner);
    notice.WriteBits(m_hObject.id, 32);
    notice.WriteBits(m_Plan.m_nCode, 16);
    notice.WritePosition(GetPosition());
    notice.WriteRotation(GetRotation());
    SendToClient(notice, client);
}

void CCommanderFlag::Destroy() {
    MessageWriter notice = Pack(MSG_SC_COMMANDER_FLAG_DESTORY);
    notice.WriteBits(m_hObject.id, 32);
    SendToClient(notice, {});
    RemoveAll();
    g_pServer->RemoveObject(m_hObject);
}

void CCommanderFlag::OnUpdate() {
    UpdateArea();
    m_Life.Update(g_pServer->Milliseconds());
    const WaveGameInfo* const rule = GetWaveRule();
    // Without a running match the flag goes, whatever its life. An untimed plan ignores m_Life and
    // stays until then. After Destroy no further update is asked for.
    if (!rule || !rule->m_byMatchState || (m_Plan.m_bTimed && m_Life.m_bDone))
        Destroy();
    else
        g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

void CCommanderFlag::UpdateArea() {
    const LTVector centre = GetGameType() == kGameTypeSuperSoldierTM ? m_vAnchor : GetPosition();
    // Starts with all who have the buff and strikes off each one found in the sphere; who remains
    // has left. With {A, B} inside and {B, C} found, B is struck off, C enters and A leaves. A
    // radius of 0 finds nobody, so all leave.
    std::vector<HOBJECT> left = m_Inside;
    if (m_Plan.m_fRadius > 0)
        for (const HOBJECT object : g_pServer->ObjectsInSphere(centre, m_Plan.m_fRadius, kFindPlayers))
            if (IsCharacterObject(object) && std::erase(left, object) == 0) OnEnter(object);
    for (const HOBJECT object : left) OnLeave(object);
}

// Someone refused here is not listed, so he is tried again at each update: a dead teammate gets
// the buff once he is alive in the area.
void CCommanderFlag::OnEnter(HOBJECT object) {
    CCharacter* const character = FindCharacterById(object);
    if (!m_pFunction || !character || !character->IsAlive()) return;
    if (GetTeamOfSlotIndex(character->tCharacterIndex) != m_nTeam) return;
    m_pFunction->Apply(m_hObject, *character);
    m_Inside.push_back(object);
}

void CCommanderFlag::OnLeave(HOBJECT object) {
    if (CCharacter* const character = FindCharacterById(object); character && m_pFunction)
        m_pFunction->Remove(m_hObject, *character);
    // Erased even when the character can't be found, or the list would keep his handle.
    std::erase(m_Inside, object);
}

void CCommanderFlag::RemoveAll() {
    // Goes through a copy, because OnLeave erases from m_Inside, which would break the iteration.
    for (const HOBJECT object : std::vector(m_Inside)) OnLeave(object);
}
