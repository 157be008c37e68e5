/*
 * Runs the common life of a card: it loads grade, gems and script values, counts cool-downs and
 * timed effects, and sends the messages about them. Init must set the grade and the enchant factor
 * before the card's script values are read, because both go to the script. Afterwards Update
 * announces a ready card and moves its clock on. TryActivate checks whether a use is allowed and
 * calls Activate, which a card may override to give a weapon first and start the cool-down later.
 * The owner is kept as a handle and looked up for each call, so methods have to cope with his
 * absence.
 */
#include "modes/wave/cards/tech_card.h"

#include "character/achievements.h"
#include "character/damage_types.h"
#include "character/senders.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/replication.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/read_request.h"
#include "protocol/wave.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <string>

namespace {

constexpr int kLevelsPerGrade = 5;
constexpr int kHighestGrade = 5;

// Levels 0 to 4 give grade 1, 5 to 9 give grade 2, and so on; level 25 would give 6 and is held at
// 5.
int GetGradeOfLevel(int level) { return std::clamp(level / kLevelsPerGrade + 1, 1, kHighestGrade); }

std::string OfGameType(std::string name) {
    // In this game type the script has its own functions, told apart by the suffix.
    return GetGameType() == kGameTypeSuperSoldierTM ? std::move(name) + "_TM" : std::move(name);
}

}  // namespace

TechCard::TechCard(CPlayerObj& owner, TechCardType type, std::uint16_t weaponId)
    : m_hOwner(owner.m_hObject), m_nCardType(type), m_wCardWeapon(weaponId) {}

TechCard::~TechCard() = default;

CPlayerObj* TechCard::GetOwner() const { return FindObject<CPlayerObj>(m_hOwner); }
PlayerReplicationInfo* TechCard::GetReplication() const { return FindPlayerReplicationInfo(m_hOwner); }

// ---- Its life

void TechCard::Init() {
    const CPlayerObj* const owner = GetOwner();
    PlayerReplicationInfo* const info = GetReplication();
    // Without the owner or his replication info nothing is loaded, and the card keeps its earlier
    // state.
    if (!owner || !info) return;
    const TechCardRecord& record = owner->m_TechCard;
    m_Gems.Load(record);
    m_nEnchantLevel = record.nLevel;
    ReadEnchantFactor(m_nEnchantLevel);
    info->m_TechCardType = GetCardType();

    m_bContinuous = m_bContinuousBroadcast = false;
    m_fContinuousTime = m_fContinuousElapsed = 0;
    m_bActivating = m_bActiveFinished = false;
    // The active part is one grade behind: level 12 gives grade 3 and active grade 2. Below level
    // 5 both are left as they are, and an active grade of 0 means locked.
    if (info->m_Level >= kLevelsPerGrade) {
        m_nGrade = GetGradeOfLevel(info->m_Level);
        m_nActiveGrade = m_nGrade - 1;
    }

    SendCardChange({});
    MessageWriter gems = Pack(MSG_SC_TECHCARD_GEMINFO);
    gems.WriteBits(record.nLevel, 16);
    for (const std::uint16_t gem : record.anGem) gems.WriteBits(gem, 16);
    SendToPlayer(gems, m_hOwner);
    // Comes last because the cards' versions use the grades and the enchant factor set above, and
    // may send their own info.
    ReadCardScriptData();
}

void TechCard::Update(float seconds) {
    if (IsActiveUnlocked()) {
        // ResetCoolDown clears the flag, so the card is announced anew after each plain cool-down.
        if (!m_bActiveBeginSent) {
            SendActiveBegin();
            m_bActiveBeginSent = true;
        }
        if (m_bUsesCharges)
            UpdateCharges(seconds);
        else
            UpdateCoolDown(seconds);
    }
    // Runs for a locked card too, so an effect that has begun still comes to its end.
    UpdateContinuous(seconds);
}

void TechCard::UpdateGrade() {
    const PlayerReplicationInfo* const info = GetReplication();
    if (!info) return;
    const int grade = GetGradeOfLevel(info->m_Level);
    // Called again at the same grade it does nothing, so OnGradeChanged runs only on a real
    // change.
    if (grade == m_nGrade && grade - 1 == m_nActiveGrade) return;
    m_nGrade = grade;
    m_nActiveGrade = grade - 1;
    OnGradeChanged();
}

bool TechCard::ReadEnchantFactor(int level) {
    int levels = 0;
    GetScriptInt("nMaxEnchantFactor", levels);
    // levels stays 0 if the script gives no number, and then every level is refused. A refused
    // level keeps the old factor.
    if (level < 0 || level >= levels) return false;
    CallScriptFunction("GetEnchantFactor", level);
    GetScriptFloat("fEnchantFactor", m_fEnchantFactor);
    return true;
}

void TechCard::SetEnchantLevel(int level) {
    m_nEnchantLevel = level;
    // The script values depend on the factor, so they are read again, but only if it was accepted.
    if (ReadEnchantFactor(level)) ReadCardScriptData();
}

void TechCard::ReadActiveData(std::string_view card, std::initializer_list<ScriptValue> values) {
    if (!IsActiveUnlocked()) return;
    // The script function has to run first: it sets the values that are then read.
    CallScriptFunction(OfGameType("ActiveData_" + std::string(card)), m_nActiveGrade, m_fEnchantFactor);
    ReadScriptValues(values);
    // The base time may have changed. The flag only asks for a new cool time and leaves a running
    // one alone.
    m_bCoolTimeDirty = true;
}

void TechCard::ReadPassiveData(std::string_view card, std::initializer_list<ScriptValue> values) const {
    CallScriptFunction(OfGameType("PassiveData_" + std::string(card)), m_nGrade, m_fEnchantFactor);
    ReadScriptValues(values);
}

// ---- Cool-down and charges

bool TechCard::IsActiveUnlocked() const { return m_nActiveGrade > 0 && GetReplication(); }

// A new cool time waits until nothing is cooling down, so a run under way keeps its length. The
// end is noticed on the update after the elapsed time has passed the cool time.
void TechCard::UpdateCoolDown(float seconds) {
    if (m_bCoolingDown) {
        if (m_fCoolElapsed > m_fCoolTime)
            ResetCoolDown();
        else
            m_fCoolElapsed += seconds;
    }
    if (!m_bCoolingDown && m_bCoolTimeDirty) RecomputeCoolTime();
}

void TechCard::RecomputeCoolTime() {
    const CPlayerObj* const owner = GetOwner();
    const float percent = owner ? ApplyStatBonusByType(*owner->m_pAchieve, kAchieveCoolTime, 0) : 0;
    // With a base of 30 s and a bonus of 10 percent, 30 - 0.1 * 30 = 27 s.
    m_fCoolTime = m_fBaseCoolTime - percent / 100 * m_fBaseCoolTime;
    m_bCoolTimeDirty = false;
}

void TechCard::ResetCoolDown() {
    if (!IsActiveUnlocked()) return;
    m_fCoolElapsed = 0;
    m_bCoolingDown = false;
    // Makes the next update send the ready message; without it the client wouldn't hear of the
    // end.
    m_bActiveBeginSent = false;
    m_bActivating = false;
    m_bActiveFinished = true;
}

void TechCard::ResumeCoolDown(float seconds) {
    // The given time holds for this one run; after it the cool time is worked out from the base
    // again.
    m_bCoolTimeDirty = true;
    m_fCoolTime = seconds;
    m_fCoolElapsed = 0;
    // The begin counts as sent, or the next update would announce the card as ready in the middle
    // of the cool-down.
    m_bCoolingDown = m_bActiveBeginSent = true;
    if (m_bUsesCharges) m_nCharges = 0;
    SendActiveEnd();
}

void TechCard::SetCoolTime(float seconds) {
    m_bCoolTimeDirty = true;
    // A running cool-down is never shortened: with 60 s, 20 of them gone, a call with 30 gives
    // max(30, 40) = 40.
    m_fCoolTime = m_bCoolingDown ? std::max(seconds, m_fCoolTime - m_fCoolElapsed) : seconds;
    m_fCoolElapsed = 0;
}

void TechCard::SetCoolTimeAndBase(float seconds) {
    // The base changes as well, so the later calculation starts from the new value and doesn't
    // bring the old one back.
    m_fCoolTime = m_fBaseCoolTime = seconds;
    m_bCoolTimeDirty = true;
}

void TechCard::SetCharges(int charges) {
    m_nCharges = charges;
    // The base version is named, so this message carries the whole cool time even for cards that
    // override it, and their side effects, such as refilling shots, don't happen.
    TechCard::SendActiveBegin();
}

// ---- A use

void TechCard::SendActiveBegin() {
    if (m_nActiveGrade < 1) return;
    MessageWriter message = Pack(MSG_SC_TECHCARD_ACTIVE_BEGIN);
    message.WriteBits(static_cast<std::uint32_t>(m_nCharges), 16);
    message.WriteFloat(m_fCoolTime);
    SendCardMessage(message, false);
}

void TechCard::SendActiveEnd() {
    MessageWriter message = Pack(MSG_SC_TECHCARD_ACTIVE_END);
    message.WriteBits(GetCardType(), 16);
    message.WriteFloat(m_fCoolTime);
    SendCardMessage(message, false);
}

void TechCard::TryActivate() {
    if (!GetOwner() || !IsActiveUnlocked() || IsCoolingDown() || m_bContinuous) return;
    if (m_bUsesCharges && m_nCharges <= 0) return;
    // Set before Activate, because the base version clears it. For cards that only give a weapon
    // at first, it stays set until the use is completed or cancelled.
    m_bActivating = true;
    Activate();
}

void TechCard::Activate() {
    if (CPlayerObj* const owner = GetOwner()) ++owner->m_nTechCardUses;
    // The charge itself isn't taken off here; a card that uses charges does that after this call.
    // With charges left, the recharge keeps its progress.
    if (m_bUsesCharges && m_bInstantRecharge && m_nCharges > 0) {
        m_bCoolingDown = false;
    } else {
        m_bCoolingDown = true;
        m_fCoolElapsed = 0;
    }
    SendActiveEnd();
    m_bActivating = false;
}

void TechCard::CancelActive() {
    // The cool-down starts from the beginning, although the use isn't counted in m_nTechCardUses.
    m_fCoolElapsed = 0;
    m_bCoolingDown = m_bActiveBeginSent = true;  // it may have got ready just now
    SendActiveEnd();
    m_bActivating = false;
    if (CPlayerObj* const owner = GetOwner()) PutCardWeaponAway(*owner);
}

void TechCard::GiveWeapon() { GiveCardWeaponSaving(GetOwner(), m_wCardWeapon, m_wSavedWeapon, m_nSavedWeaponSlot); }

void TechCard::TakeWeaponBack() {
    RemoveCardWeapon(GetOwner(), m_wCardWeapon);
    // The slot was saved by GiveWeapon; the card weapon has to be gone before it is restored.
    RestoreWeaponSlot(GetOwner(), m_nSavedWeaponSlot);
}

/// At a mounted weapon he can't choose.
void TechCard::PutAwayThrown() {
    CPlayerObj* const owner = GetOwner();
    if (owner && owner->m_bLentWeapon)
        TakeWeaponBack();
    else
        RemoveCardWeapon(owner, m_wCardWeapon);
}

bool TechCard::PrepareCardWeapon(std::uint16_t handle) {
    CWeapon* const weapon = GetWeapon(handle);
    CPlayerObj* const owner = GetOwner();
    if (!weapon || !owner) return false;
    weapon->m_nBaseReserve =
        static_cast<std::int16_t>(owner->GetWeaponAmmoCapacity(GetUserInfoSlot(owner->tCharacterIndex), *weapon));
    weapon->FillUp();
    return true;
}

// ---- The continuous effect

void TechCard::BeginContinuous(float duration, bool broadcast) {
    m_fContinuousElapsed = 0;
    m_bContinuous = true;
    // Remembered so that the end of the effect goes to the same receivers as its beginning.
    m_bContinuousBroadcast = broadcast;
    // Must be set before WriteContinuousOn, which writes it into the message.
    m_fContinuousTime = duration;
    MessageWriter message = Pack(MSG_SC_TECHCARD_ACTIVE_CONTINUOUS_ON);
    WriteContinuousOn(message);
    SendCardMessage(message, broadcast);
}

void TechCard::EndContinuous(std::uint8_t reason) {
    // Ending an effect that isn't on sends nothing, so callers needn't ask first.
    if (!m_bContinuous) return;
    m_bContinuous = false;
    m_fContinuousElapsed = 0;
    MessageWriter message = Pack(MSG_SC_TECHCARD_ACTIVE_CONTINUOUS_OFF);
    WriteContinuousOff(message, reason);
    SendCardMessage(message, m_bContinuousBroadcast);
}

void TechCard::UpdateContinuous(float seconds) {
    if (!m_bContinuous) return;
    // The test is strict and comes before the adding. With a duration of 5 and steps of 1, the sum
    // is 6 after the sixth update, and the seventh ends the effect. A card can tell this end from
    // others by kEndStopped.
    if (m_fContinuousElapsed > m_fContinuousTime)
        EndContinuous(kEndStopped);
    else
        m_fContinuousElapsed += seconds;
}

void TechCard::WriteContinuousOn(MessageWriter& message) {
    message.WriteBits(m_nCardType, 32);
    message.WriteFloat(m_fContinuousTime);
}

void TechCard::WriteContinuousOff(MessageWriter& message, std::uint8_t reason) {
    message.WriteBits(m_nCardType, 32);
    message.WriteBits(reason, 8);
}

// ---- The owner

bool TechCard::IsHurtBy(HOBJECT attacker, const DamageStruct& hit) const {
    if (!(hit.m_fDamageAmount > 0)) return false;
    // Explosions and air strikes hurt team mates even in rooms without team damage.
    if (GetRoomInfo()->bTeamDamage || IsOneOf(hit.m_eDamageType, kDamageExplosion, kDamageAirStrike)) return true;
    const PlayerReplicationInfo *const by = FindPlayerReplicationInfo(attacker), *const own = GetReplication();
    // If either side has no replication info, the teams can't be compared and the hit counts.
    return !by || !own || by->m_TeamIndex != own->m_TeamIndex;
}

void TechCard::OnOwnerDeath(CCharacter* character) {
    if (!character) return;
    ResetCoolDown();
    ForgetCoolDowns(m_hOwner);
}

void TechCard::ApplyLevelHP(CCharacter* player) {
    const PlayerReplicationInfo* const info = player ? FindPlayerReplicationInfo(player->m_hObject) : nullptr;
    if (!info) return;
    CallScriptFunction(OfGameType("GetHP"), info->m_Level);
    int health = 0;
    GetScriptInt("CurHP", health);
    ApplyLevelHP(player, health);
}

// Keeps the share of health when the maximum changes: 50 of 100 becomes 75 of 150. Without an old
// maximum he gets the full new one.
void TechCard::ApplyLevelHP(CCharacter* player, int healthOfLevel) {
    PlayerReplicationInfo* const info = player ? FindPlayerReplicationInfo(player->m_hObject) : nullptr;
    if (!info) return;
    const auto oldMaximum = static_cast<std::uint32_t>(info->m_MaxHealth);
    const int maximum = GetMaxHealth(healthOfLevel);
    const int share =
        oldMaximum == 0
            ? maximum
            : TruncateToInt32(static_cast<double>(static_cast<std::uint32_t>(info->m_Health)) * maximum / oldMaximum);
    // Rounding must not kill him: 1 of 300 at a new maximum of 100 comes to 0 and is raised to 1.
    // Someone at 0 isn't raised.
    const int health = info->m_Health > 0 ? std::max(share, 1) : share;
    SetCharacterMaxHealth(player, maximum);
    SetCharacterHealth(player, health);
    info->m_MaxHealth = maximum;
    info->m_Health = health;
}

void TechCard::HealOwner(CCharacter* character, int amount, int extra) {
    PlayerReplicationInfo* const info = character ? FindPlayerReplicationInfo(character->m_hObject) : nullptr;
    // Healing doesn't bring back the dead, and either of the two health values at 0 is enough to
    // refuse it.
    if (!info || !character->IsAlive() || character->m_nHealth == 0 || info->m_Health == 0) return;
    // The new health stops at the maximum: 90 + 30 of 100 gives 100. The message carries this
    // result, not the amount, and extra is only passed on.
    const int health = std::min(character->m_nHealth + amount, info->m_MaxHealth);
    SetCharacterHealth(character, health);
    info->m_Health = health;
    character->SendThirdPlayerHpToAll();
    MessageWriter message = Pack(MSG_SC_TECHCARD_MEDIC_RECOVERY_HP);
    message.WriteBits(character->tCharacterIndex, 8);
    message.WriteBits(static_cast<std::uint32_t>(health), 32);
    message.WriteBits(static_cast<std::uint32_t>(extra), 32);
    SendCardMessage(message, true);
}

// ---- Messages

void TechCard::SendCardMessage(const MessageWriter& message, bool toAll) {
    // An empty client means everybody; otherwise the message goes to the owner alone, and to
    // nobody if he is gone.
    if (toAll)
        SendToClient(message, {});
    else if (GetOwner())
        SendToPlayer(message, m_hOwner);
}

void TechCard::SendCardChange(HCLIENT client) {
    const CPlayerObj* const owner = GetOwner();
    if (!owner) return;
    MessageWriter message = Pack(MSG_SC_TECHCARD_CHANGE);
    message.WriteBits(owner->tCharacterIndex, 8);
    message.WriteBits(GetCardType(), 16);
    message.WriteBits(m_bTemporary, 1);
    WriteCardChange(message);
    SendToClient(message, client);
}

void TechCard::WriteOwner(MessageWriter& message) const {
    const CPlayerObj* const owner = GetOwner();
    message.WriteBits(owner ? owner->tCharacterIndex : kNoPlayer, 8);
}

// Cards add their own values behind these two fields and then send the message, so the start is
// the same for each card.
MessageWriter TechCard::MakeCardInfo() const {
    MessageWriter message = Pack(MSG_SC_TECHCARD_INFO);
    message.WriteObject(m_hOwner);
    message.WriteBits(m_nCardType, 32);
    return message;
}

void TechCard::SendGemBonus() {
    MessageWriter message = Pack(MSG_SC_TECHCARD_GEM_MOVESPEED_BONUS);
    message.WriteFloat(m_Gems.m_fMoveSpeedBonus);
    SendCardMessage(message, false);
}

// ---- Warheads

bool TechCard::RequestWarheadFire(std::uint16_t type, HCLIENT client) {
    const CPlayerObj* const owner = GetOwner();
    if (type != GetCardType() || !IsActiveUnlocked() || !owner || !owner->m_pWeapon) return false;
    if (m_bUsesCharges && m_nCharges < 1) return false;
    // The result is true even if the weapon gives no shot; only the answer to the client is left
    // out then. No charge is spent yet, as that happens in OnWarheadFired.
    if (owner->m_pWeapon->ConsumeShot()) SendWarheadAck(client);
    return true;
}

bool TechCard::SendWarheadAck(HCLIENT client) {
    if (!client) return true;
    GAMEPROTO_SC_ACK_TECHCARDWARHEAD_FIRE answer;
    // May use up values that are given only once, such as the extra of a warhead, so it is called
    // only when there is a client to answer.
    FillWarheadParams(answer.m_fParameters);
    MessageWriter message = Pack(MSG_SC_ACK_FIRE_TECHCARDWARHEAD);
    message.WriteBits(GetCardType(), 16);
    answer.Write(message);
    SendToClient(message, client);
    return true;
}

void TechCard::NoteWarhead() const {
    CPlayerObj* const shooter = GetOwner();
    // A card without shot damage leaves no launch behind.
    if (const float damage = GetShotDamage(); shooter && damage > 0)
        NoteLaunch(*shooter, {.weaponId = m_wCardWeapon, .start = shooter->GetPosition(), .damage = damage});
}

bool TechCard::OnFireWarhead(MessageReader message) {
    auto warhead = ReadRequest<GAMEPROTO_SC_TECHCARDWARHEAD_FIRE>(message);
    if (!warhead) return false;
    // The message was readable, so it counts as handled, though nothing is fired.
    if (!GetReplication()) return true;
    std::array<float, 4> parameters{};
    std::ranges::copy(warhead->m_fParameters, parameters.begin());
    // The client's numbers are put in first and the card's own written over them, so a value from
    // the client remains only where the card sets none.
    FillWarheadParams(parameters);
    // Copies back as many values as the message holds, which must not be more than the four in the
    // array.
    std::copy_n(parameters.begin(), warhead->m_fParameters.size(), warhead->m_fParameters.begin());
    NoteWarhead();
    // The card spends its shot or charge before the clients are told of the warhead.
    OnWarheadFired();
    MessageWriter notice = Pack(MSG_SC_FIRE_TECHCARDWARHEAD);
    notice.WriteBits(GetCardType(), 16);
    warhead->Write(notice);
    SendToClient(notice, {});
    return true;
}

// Accepts what a card's object can rest on: the world, world models, and the models of towers and
// cores. Other models, such as those of another kind, don't stop the ray.
bool CardIntersectFilter(HOBJECT object) {
    if (g_pPhysics->IsWorldObject(object)) return true;
    const auto type = g_pCommon->TypeOf(object);
    if (type == ObjectType::WorldModel) return true;
    return type == ObjectType::Model && IsOneOf(GetObjectKind(object), kTargetTower, kTargetCore);
}
