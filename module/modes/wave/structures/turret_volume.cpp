/*
 * Heals the players of one team while they stand in the volume. OnEnter lists those of the right
 * team, OnLeave takes them off, and each change of the list is told by a message. While the list
 * isn't empty, OnUpdate calls Recover, which adds health once a second. The level supplies only
 * the team; the amount comes through SetTeamAndRecovery and is 0 until then.
 */
#include "modes/wave/structures/turret_volume.h"

#include "character/character.h"
#include "character/find_character.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/replication.h"
#include "protocol/message_class.h"
#include "rules/rule_hooks.h"
#include "shell/capped_sum.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>

namespace {

constexpr PropertyDef kProperties[] = {
    Vector("Dims", {}, kPropertyBox),
};

constexpr std::uint32_t kTick = 1000;  // ms

void TellOfRecovery(MessageNumber number, HOBJECT player) {
    MessageWriter message = Pack(number);
    message.WriteObject(player);
    SendToClient(message, {});
}

}  // namespace

void CTurretVolume::ReadProp(ObjectCreateInfo& info) {
    info.Read("Team", m_nTeam);
    WaveVolume::ReadProp(info);
}

void CTurretVolume::OnAllObjectsCreated() {
    m_Tick.Start(kTick);
    WaveVolume::OnAllObjectsCreated();
}

bool CTurretVolume::CanEnter(HOBJECT object) {
    // Characters of either team may enter; the team is compared only in OnEnter.
    return IsCharacterObject(object) && !IsObjectOfClass("AIServerObject_Wave", object);
}

void CTurretVolume::OnEnter(HOBJECT object, float /*force*/) {
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(object);
    if (!player || player->m_TeamIndex != m_nTeam) return;
    m_Recovering.push_back(object);
    TellOfRecovery(MSG_SC_VOLUME_RECOVERERY_START, object);
}

void CTurretVolume::OnLeave(HOBJECT object) {
    // The list decides whether there is anything to end, so a player of the other team leaves
    // without a message.
    if (std::erase(m_Recovering, object) > 0) TellOfRecovery(MSG_SC_VOLUME_RECOVERERY_END, object);
}

void CTurretVolume::OnUpdate() {
    WaveVolume::OnUpdate();
    if (!m_Recovering.empty()) Recover();
}

void CTurretVolume::Recover() {
    m_Tick.Update(g_pServer->Milliseconds());
    if (!m_Tick.m_bDone) return;
    m_Tick.Start(kTick);
    // Must come before the loop, which dereferences the replication info of each listed player
    // without a check.
    std::erase_if(m_Recovering, [](HOBJECT object) { return !FindPlayerReplicationInfo(object); });
    for (const HOBJECT object : m_Recovering) {
        const PlayerReplicationInfo& player = *FindPlayerReplicationInfo(object);
        CCharacter* const character = FindCharacterById(object);
        // Whoever is skipped here stays on the list and is looked at again at the next tick.
        if (!character || !character->IsAlive() || character->m_bImmortal ||
            character->m_nHealth == player.m_MaxHealth || CBuffManager::GetInstance().HasBuff(object, kBuffTarget))
            continue;
        // With 950 of 1000 health and a recovery of 100, the player gets 1000.
        SetCharacterHealth(character, std::min(CappedSum(character->m_nHealth, m_nRecovery), player.m_MaxHealth));
    }
}

void CTurretVolume::OnTowerDestroyed() {
    g_pServer->RemoveObject(m_hObject);
    // The list is emptied before the messages go out, so a later OnLeave finds nobody and sends no
    // second end.
    for (const HOBJECT object : std::exchange(m_Recovering, {})) TellOfRecovery(MSG_SC_VOLUME_RECOVERERY_END, object);
}

REGISTER_CLASS(CTurretVolume, kProperties);
