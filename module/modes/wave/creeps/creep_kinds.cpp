/*
 * Decides what the winning team gets from each kind of creep. MakeWaveCreep picks the class, and
 * each class adds its part to OnDominated and leaves the notice and the statistics to WaveCreep.
 * The mortar links its volume to the team, the buff creep starts a team buff that ends early if
 * the creep is destroyed, and the gifts put a marker in the level, give once and score for a short
 * time. How a kind orders its own steps and the call to WaveCreep matters, because that call sends
 * the scoring time.
 */
#include "modes/wave/creeps/creep_kinds.h"

#include "character/character.h"
#include "equipment/armor.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/creeps/creep_mgr.h"
#include "modes/wave/creeps/creep_volume.h"
#include "modes/wave/replication.h"
#include "modes/wave/strikes/air_support.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/globals.h"

#include <utility>

namespace {

constexpr float kMortarTime = 120;  // seconds, as all times here
// How long a gift counts as scoring and shows its marker. What it gives is handed out at the
// start.
constexpr float kGiftTime = 10;
constexpr float kGiftBuffTime = 2;

/// Calls back for each player of the team who has a record.
template <class Function>
void ForEachPlayerOf(int team, const Function& function) {
    ForEachWavePlayer([&](CCharacter& character, PlayerReplicationInfo& player) {
        if (player.m_TeamIndex == team) function(character, player);
    });
}

void AddGiftBuff(int kind, const CCharacter& character) {
    CBuffManager::GetInstance().AddBuff(kind, character.m_hObject, character.m_hObject, nullptr, kGiftBuffTime, 1,
                                        false, 0);
}

void PutOnArmor(CCharacter& character, int part, std::uint32_t itemId) {
    constexpr std::uint16_t kExtraPoints = 450;
    // Armor is held by its index, so the old piece is given back before the new one is taken;
    // otherwise nothing would refer to it any more.
    ReleaseArmor(character.m_anArmorIndex[part]);
    const std::int8_t index = AcquireArmor(itemId);
    // Without a piece at that index there are no extra points, but the index is still stored. As a
    // byte, -1 becomes 255.
    if (CArmor* const armor = GetArmor(index)) armor->m_nExtraPoints = kExtraPoints;
    character.SetStateByte(part, static_cast<std::uint8_t>(index));
}

}  // namespace

std::shared_ptr<WaveCreep> MakeWaveCreep(int kind, CCReepVolume& volume, bool repeats, const CreepDelays& delays) {
    switch (kind) {
        case kCreepMortar: return std::make_shared<WaveCreepMortar>(kind, volume, repeats, delays);
        case kCreepArmor: return std::make_shared<WaveCreepArmor>(kind, volume, repeats, delays);
        case kCreepLaptop: return std::make_shared<WaveCreepLaptop>(kind, volume, repeats, delays);
        case kCreepMedical: return std::make_shared<WaveCreepMedical>(kind, volume, repeats, delays);
        // An unknown kind becomes a buff creep, and it carries kCreepBuff instead of the number
        // that was asked for.
        default: return std::make_shared<WaveCreepBuff>(kCreepBuff, volume, repeats, delays);
    }
}

// --- Mortar

void WaveCreepMortar::OnDominated(ScoreWaveCreepState& score) {
    // Set before WaveCreep::OnDominated, which tells the clients this duration.
    score.m_fDuration = kMortarTime;
    // Undone by WaveCreep when the scoring ends or the creep is destroyed, with kNoCaptor as the
    // team.
    if (CCReepVolume* const volume = GetVolume()) volume->SetLinkedState(true, m_nOwnerTeam);
    WaveCreep::OnDominated(score);
}

// --- Buff

void WaveCreepBuff::OnDominated(ScoreWaveCreepState& score) {
    // The scoring time isn't changed here, so the notice can go out first. It is also sent when
    // the volume has gone and there is no buff to give.
    WaveCreep::OnDominated(score);
    CCReepVolume* const volume = GetVolume();
    if (!volume) return;
    WaveTeamBuffParameters buff{.m_nTeam = m_nOwnerTeam, .m_vPosition = volume->GetPosition(), .m_pCreep = this};
    float time = 0;
    ReadScriptValues({{"TeamBuff_AIHPRate", &buff.m_fHPRate},
                      {"TeamBuff_AIDamageRate", &buff.m_fDamageRate},
                      {"TeamBuff_AITime", &time}});
    // The handles are empty because the buff belongs to a team and not to a player; the team and
    // the place are in the parameters.
    const CBuffBase* const added =
        CBuffManager::GetInstance().AddBuff(kBuffTeamStatusAI, {}, {}, &buff, time, 1, false, 0);
    // Kept so that OnDestoryed can stop this very buff; 0 stands for none.
    m_nTeamBuff = added ? added->m_nBuffId : 0;
    volume->SetCaptured(m_nOwnerTeam);
}

void WaveCreepBuff::OnDestoryed() {
    WaveCreep::OnDestoryed();
    // Takes the buff from the team before its own time is over.
    CBuffManager::GetInstance().StopBuffById(m_nTeamBuff);
}

// --- Gifts

WaveCreepGift::~WaveCreepGift() { RemoveMarker(); }

void WaveCreepGift::OnDominated(ScoreWaveCreepState& score) {
    score.m_fDuration = kGiftTime;
    CreateMarker();
    // Reaches those who are in the team at this moment. Someone who joins it during the scoring
    // time gets nothing.
    Give();
    WaveCreep::OnDominated(score);
}

void WaveCreepGift::OnEndScore() {
    // Gone before WaveCreep starts the next round, so CreateMarker finds no old handle when the
    // creep is won again.
    RemoveMarker();
    WaveCreep::OnEndScore();
}

void WaveCreepGift::CreateMarker() {
    const CCReepVolume* const volume = GetVolume();
    // One marker at a time: a second one would overwrite the handle, and the first could not be
    // removed any more.
    if (!volume || m_hMarker) return;
    const Marker marker = GetMarker();
    ObjectCreateInfo info;
    info.objectType = ObjectType::Model;
    info.flags = 0x2826001;
    info.flags2 = 0x280;
    // The model is set lower than the centre of the volume: with a depth of 120 and a volume at
    // height 300 it is at 180.
    info.position = volume->GetPosition() - LTVector{0, marker.m_fDepth, 0};
    info.modelFile = marker.m_Model;
    info.skins = {marker.m_Skin};
    if (const BaseClass* const created = g_pServer->CreateObject(g_pServer->FindClass("BaseClass"), info))
        m_hMarker = created->m_hObject;
}

// The handle is emptied in the same step, so the destructor doesn't ask for the same object again
// after OnEndScore.
void WaveCreepGift::RemoveMarker() { g_pServer->RemoveObject(std::exchange(m_hMarker, {})); }

WaveCreepGift::Marker WaveCreepArmor::GetMarker() const {
    return {"Models/WAVE/Buff/CreepArmor.ltb", "Models/WAVE/Buff/CreepArmor.dtx", 120};
}

// Replaces what the players wear: part 1 is the body armor and part 0 the helmet, each with the
// extra points of PutOnArmor.
void WaveCreepArmor::Give() {
    constexpr std::uint32_t kBody = 225, kHelmet = 226;
    ForEachPlayerOf(m_nOwnerTeam, [](CCharacter& character, const PlayerReplicationInfo&) {
        PutOnArmor(character, 1, kBody);
        PutOnArmor(character, 0, kHelmet);
        character.SendAIScore();
        AddGiftBuff(kBuffCreepArmor, character);
    });
}

WaveCreepGift::Marker WaveCreepLaptop::GetMarker() const {
    return {"Models/WAVE/Buff/CreepLaptop.ltb", "Models/WAVE/Buff/CreepLaptop.dtx", 200};
}

void WaveCreepLaptop::Give() { WaveAirSupport::GetInstance().OfferAirStrike(m_nOwnerTeam); }

WaveCreepGift::Marker WaveCreepMedical::GetMarker() const {
    return {"Models/WAVE/Buff/CreepMedical.ltb", "Models/WAVE/Buff/CreepMedical.dtx", 120};
}

void WaveCreepMedical::Give() {
    ForEachPlayerOf(m_nOwnerTeam, [](CCharacter& character, PlayerReplicationInfo& player) {
        // The gift heals but doesn't bring the dead back, and it passes over players who can't be
        // hurt at the moment.
        if (!character.IsAlive() || character.m_bImmortal) return;
        SetCharacterHealth(&character, player.m_MaxHealth);
        // The record has its own copy of the health, which has to follow the character's.
        player.m_Health = player.m_MaxHealth;
        AddGiftBuff(kBuffCreepMedical, character);
    });
}
