// A flag that makes friends stronger. He chooses how.

#include "character/character.h"
#include "data/weapon_bute.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/commander_flag.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "player/player_obj.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <utility>

namespace {

// The values index kFlagWeapons and choose the effect in CreateFlagFunction, so both must follow a
// change of this order.
enum FlagIndex { kFlagAdvance, kFlagHeal, kFlagImmortal };
constexpr std::array<std::uint16_t, 3> kFlagWeapons{1145, 1144, 1143};

/// In front of him, on the ground; where he stands when a wall is there.
LTVector GetFlagPlantPosition(CCharacter& character) {
    constexpr float kDistance = 100, kAboveGround = 100;
    const LTVector position = character.GetPosition();
    // Flattened but not stretched again, so the distance shrinks as he looks up or down: at 60
    // degrees it is 50 instead of 100.
    LTVector forward = GetRotationForward(character.m_rRotation);
    forward.y = 0;
    const LTVector end = position + kDistance * forward;
    if (g_pServer->CastSegment(position, end, 0)) return position;
    return FindGroundBelow(end) + LTVector{0, kAboveGround, 0};
}

/// Null when it can't be.
CCommanderFlag* CreateFlag(const LTVector& position, const std::string& name = {}) {
    // The cast also turns a failed creation into null.
    return dynamic_cast<CCommanderFlag*>(
        g_pServer->CreateObject(g_pServer->FindClass("CCommanderFlag"), {.position = position, .name = name}));
}

CCommanderFlag* FindFlag(HOBJECT flag) { return FindObject<CCommanderFlag>(flag); }

// Empties the caller's handle before the flag is destroyed, so whatever happens during Destroy no
// longer finds it there. A handle whose flag is already gone is simply cleared.
void DestroyFlag(HOBJECT& handle) {
    if (CCommanderFlag* const flag = FindFlag(std::exchange(handle, {}))) flag->Destroy();
}

// TryActivate puts a flag into his hand, and pressing again changes its kind. A shot plants it
// through OnPlayerFire, and the next Update takes the weapon away and runs the base class's
// Activate, which has been put off until then.
class CommanderTech : public TechCard {
public:
    explicit CommanderTech(CPlayerObj& owner) : TechCard(owner, kCardCommander, kFlagWeapons[kFlagAdvance]) {}

    void Init() override {
        m_nFlagsToPlace = 0;
        m_bHoldingFlag = false;
        // Forgets the flag without destroying it, so one that is already planted stays. PlantFlag
        // finds it again by its name.
        m_hFlag = {};
        TechCard::Init();
    }
    void Update(float seconds) override {
        // Waits for the Update after the shot, so that OnPlayerFire doesn't take away the weapon
        // while its shot is still being handled.
        if (m_bHoldingFlag && m_nFlagsToPlace <= 0) PutAwayFlagWeapon();
        TechCard::Update(seconds);
    }
    void ReadCardScriptData() override;

    void TryActivate() override {
        if (m_bHoldingFlag)
            NextFlagFunction();
        else
            Activate();
    }
    void Activate() override {
        m_bHoldingFlag = true;
        // One flag for each activation; OnPlayerFire counts it down.
        m_nFlagsToPlace = 1;
        GiveWeapon();
    }
    void OnOwnerDeath(CCharacter* character) override {
        if (!IsActiveUnlocked()) return;
        // Death with an unlocked card runs the base class's Activate as a planted flag does,
        // whether or not he has placed one.
        TechCard::Activate();
        PutFlagsAway();
        TechCard::OnOwnerDeath(character);
    }
    void OnWeaponSlotChange(int slot) override {
        // Having changed to another weapon he can't plant, and the next TryActivate starts afresh
        // with the kind chosen last.
        if (slot != kTargetSlotThrowableC4) m_bHoldingFlag = false;
    }
    void OnOwnerRespawn() override { DestroyFlag(m_hFlag); }
    void OnPlayerFire(CCharacter* player, DamageStruct& hit) override;
    void OnOwnerLogOut(HCLIENT /*client*/, CCharacter* /*character*/) override {
        if (IsActiveUnlocked()) DestroyFlag(m_hFlag);
    }
    void SendStateToClient(HCLIENT client) override {
        TechCard::SendStateToClient(client);
        // Reading the values again also sends the card info with the range of the secondary
        // weapon, which the base class's state doesn't include.
        ReadCardScriptData();
    }
    float GetAttackRate(const DamageStruct& hit) const override {
        const WeaponBute* const weapon = GetWeaponBute(hit.m_tWeaponType);
        // The answer is the part on top of the usual damage: a factor of 1.2 gives 0.2, and for
        // weapons of other slots it is 0.
        return weapon && weapon->TargetSlot == kTargetSlotSecondary ? m_fSecondWeaponDamage - 1 : 0;
    }
    int GetFlagFunctionIndex() const override { return m_nFunctionIndex; }

protected:
    virtual void NextFlagFunction() {
        // Goes round from advance to heal to immortal and back: (2 + 1) % 3 = 0.
        SelectFunction((m_nFunctionIndex + 1) % static_cast<int>(kFlagWeapons.size()));
        // Given without saving, as he holds a flag at this moment and the weapon noted earlier is
        // the one to return to.
        GiveCardWeapon(GetOwner(), m_wCardWeapon);
    }
    /// The card's weapon is the flag that he has chosen.
    void SelectFunction(int index) {
        // The index must be from 0 to 2, for it goes straight into kFlagWeapons.
        m_nFunctionIndex = index;
        m_wCardWeapon = kFlagWeapons[index];
    }
    std::unique_ptr<CFlagFunction> CreateFlagFunction() const;
    void PutFlagsAway() {
        m_bHoldingFlag = false;
        // Compares with m_wCardWeapon, so the kind must not be changed before this call.
        RemoveCardWeapon(GetOwner(), m_wCardWeapon);
        DestroyFlag(m_hFlag);
    }

    float m_fFlagRadius = 0;  ///< cm

private:
    void PutAwayFlagWeapon() {
        TechCard::Activate();
        m_bHoldingFlag = false;
        // He may have changed weapons since the shot, and then there is nothing to take back.
        if (HoldsCardWeapon(GetOwner())) TakeWeaponBack();
    }
    void PlantFlag(const CCharacter& owner, const LTVector& position);

    float m_fSecondWeaponDamage = 1;  ///< times the usual
    float m_fSecondWeaponRange = 0;
    float m_fFlagTime = 0;            ///< ms
    float m_fOtherEffectPercent = 0;  ///< a part
    FlagHealParameters m_Heal;
    FlagAdvanceParameters m_Gunpowder;
    float m_fImmortalTime = 0;
    bool m_bHoldingFlag = false;
    int m_nFlagsToPlace = 0;
    int m_nFunctionIndex = kFlagAdvance;
    HOBJECT m_hFlag;
};

void CommanderTech::ReadCardScriptData() {
    ReadActiveData("Commander", {{"CoolTime_Commander", &m_fBaseCoolTime},
                                 {"FlagTime_Commander", &m_fFlagTime},
                                 {"FlagRadius_Commander", &m_fFlagRadius, {}, kCentimetres},
                                 {"OtherEffectPercent_Commander", &m_fOtherEffectPercent},
                                 {"HealPerDamage_Commander", &m_Heal.m_fPerDamage},
                                 {"HealPerTime_Commander", &m_Heal.m_fPerRun},
                                 {"GunpowderMakeTime_Commander", &m_Gunpowder.m_fMakeTime},
                                 {"GunpowderDamage_Commander", &m_Gunpowder.m_fDamage},
                                 {"GunpowderRadius_Commander", &m_Gunpowder.m_fRadius, {}, kCentimetres},
                                 {"ImmortalTime_Commander", &m_fImmortalTime}});
    ReadPassiveData("Commander", {{"IncSecondWeaponDamage_Commander", &m_fSecondWeaponDamage},
                                  {"IncSecondWeaponRange_Commander", &m_fSecondWeaponRange}});
    // Sent after both reads, as it carries a value of the passive data.
    MessageWriter info = MakeCardInfo();
    info.WriteFloat(m_fSecondWeaponRange);
    SendCardMessage(info, true);
}

// Makes a new object on each call, which the flag then owns. The default is the immortal kind.
std::unique_ptr<CFlagFunction> CommanderTech::CreateFlagFunction() const {
    switch (m_nFunctionIndex) {
        case kFlagAdvance: return std::make_unique<CFlagAdvance>(m_hOwner, m_fOtherEffectPercent, m_Gunpowder);
        case kFlagHeal: return std::make_unique<CFlagHeal>(m_hOwner, m_fOtherEffectPercent, m_Heal);
        default: return std::make_unique<CFlagImmortal>(m_hOwner, m_fImmortalTime);
    }
}

void CommanderTech::OnPlayerFire(CCharacter* player, DamageStruct& /*hit*/) {
    // Shots of his other weapons come here too. The count keeps a second shot before the next
    // Update from planting another flag.
    if (!m_bHoldingFlag || m_nFlagsToPlace <= 0 || !HoldsCardWeapon(player)) return;
    --m_nFlagsToPlace;
    PlantFlag(*player, GetFlagPlantPosition(*player));
}

void CommanderTech::PlantFlag(const CCharacter& owner, const LTVector& position) {
    // A flag outlives its card, and he may have changed cards since. He has one at most.
    const std::string name = "CommanderFlag" + std::to_string(m_hOwner.id);
    // The name holds the owner's id, so flags planted under an earlier card object are found as
    // well. The loop takes copies, since DestroyFlag empties the handle it is given.
    for (HOBJECT old : g_pServer->FindObjects(name)) DestroyFlag(old);
    CCommanderFlag* const flag = CreateFlag(position, name);
    if (!flag) return;
    flag->SetFunction(CreateFlagFunction());
    flag->Setup(owner, {.m_nCode = m_wCardWeapon, .m_nLife = TruncateToInt32(m_fFlagTime), .m_fRadius = m_fFlagRadius});
    m_hFlag = flag->m_hObject;
}

/// In kGameTypeSuperSoldierTM the flag follows him for as long as he lives.
class CommanderTech_TM : public CommanderTech {
public:
    using CommanderTech::CommanderTech;

    void Init() override {
        CommanderTech::Init();
        // The former flag goes before the new one is made, so repeated calls leave one at most,
        // and none if he is dead.
        DestroyFlag(m_hTeamFlag);
        const CPlayerObj* const owner = GetOwner();
        if (!owner || !owner->IsAlive()) return;  // `SendActiveBegin` brings it with his life
        LTVector position;
        g_pServer->GetPosition(m_hOwner, position);
        // It has no name, so the search in PlantFlag doesn't find it.
        CCommanderFlag* const flag = CreateFlag(position);
        if (!flag) return;
        m_hTeamFlag = flag->m_hObject;
        flag->m_vAnchor = position;
        SetUpFlag(*flag);
    }
    void Update(float seconds) override {
        // Writes his position straight into the flag's anchor, which is what makes it follow him.
        if (CCommanderFlag* const flag = FindFlag(m_hTeamFlag)) g_pServer->GetPosition(m_hOwner, flag->m_vAnchor);
        TechCard::Update(seconds);
    }
    void Release() override { DestroyFlag(m_hTeamFlag); }
    void OnGradeChanged() override {
        CommanderTech::OnGradeChanged();
        // After the base class, so that the flag gets the values that hold for the new grade.
        if (CCommanderFlag* const flag = FindFlag(m_hTeamFlag)) SetUpFlag(*flag);
    }
    void SendActiveBegin() override {
        CommanderTech::SendActiveBegin();
        const CPlayerObj* const owner = GetOwner();
        // Init is for a living owner whose flag is missing. An existing flag is kept as it is.
        if (FindFlag(m_hTeamFlag) || !owner || !owner->IsAlive()) return;
        Init();
    }
    // Pressing the key changes the kind at once and doesn't set the holding mark, so it leads to
    // no planting by a shot.
    void TryActivate() override { NextFlagFunction(); }
    void EndContinuous(std::uint8_t reason) override {
        // For other reasons the flag stays with him.
        if (reason == kEndCardGone) DestroyFlag(m_hTeamFlag);
        CommanderTech::EndContinuous(reason);
    }
    // Goes to TechCard directly and past CommanderTech, whose version would run the base class's
    // Activate. This flag isn't used up by planting.
    void OnOwnerDeath(CCharacter* character) override {
        if (!IsActiveUnlocked()) return;
        PutFlagsAway();
        if (!character) return;
        DestroyFlag(m_hTeamFlag);
        TechCard::OnOwnerDeath(character);
    }
    void OnOwnerRespawn() override {
        DestroyFlag(m_hTeamFlag);
        m_bActiveBeginSent = false;  // the next one brings a new flag
    }
    void SetFlagFunctionIndex(int index) override {
        SelectFunction(index);
        if (CCommanderFlag* const flag = FindFlag(m_hTeamFlag)) SetUpFlag(*flag);
    }

private:
    // The weapon's number tells the kind of the flag.
    void WriteCardChange(MessageWriter& message) const override { message.WriteBits(m_wCardWeapon, 16); }
    void NextFlagFunction() override {
        // Here the kind stays as it is, and the cool down is reset instead.
        if (m_bActiveBeginSent && FindSavedTechCard(m_hOwner)) {
            ResetCoolDown();
            return;
        }
        CommanderTech::NextFlagFunction();
        if (CCommanderFlag* const flag = FindFlag(m_hTeamFlag)) SetUpFlag(*flag);
    }
    // Replaces the effect and the settings of a flag that already stands, so a new kind or grade
    // needs no new object. It isn't timed and ends when DestroyFlag is called on it.
    void SetUpFlag(CCommanderFlag& flag) const {
        const CPlayerObj* const owner = GetOwner();
        if (!owner) return;
        flag.SetFunction(CreateFlagFunction());
        flag.Setup(*owner, {.m_nCode = m_wCardWeapon, .m_fRadius = m_fFlagRadius, .m_bTimed = false});
    }

    // Kept apart from m_hFlag, which belongs to planted flags.
    HOBJECT m_hTeamFlag;
};

REGISTER_TECH_CARD(kCardCommander, CommanderTech, CommanderTech_TM);

}  // namespace
