// The flag of a Commander card. Whoever of his team is near it has what it gives: a buff, for as long as he stays.
#pragma once

#include "modes/wave/buffs/flag_buffs.h"
#include "shell/object_list.h"
#include "shell/timers.h"
#include "world/level_object.h"

#include <cstdint>
#include <memory>
#include <vector>

class CBuffBase;
class CCharacter;

/// What a flag gives.
class CFlagFunction {
public:
    /// `othersShare`: how much of it others than the card's player have, as a part.
    CFlagFunction(HOBJECT owner, int buffKind, float othersShare)
        : m_hOwner(owner), m_nBuffKind(buffKind), m_fOthersShare(othersShare) {}
    virtual ~CFlagFunction() = default;

    void Apply(HOBJECT flag, CCharacter& character) const;
    void Remove(HOBJECT flag, CCharacter& character) const;

protected:
    virtual CBuffBase* AddBuff(HOBJECT target, float share) const = 0;
    CBuffBase* AddBuffWith(HOBJECT target, const void* parameters) const;

private:
    HOBJECT m_hOwner;
    int m_nBuffKind;
    float m_fOthersShare;
};

class CFlagAdvance : public CFlagFunction {
public:
    CFlagAdvance(HOBJECT owner, float othersShare, const FlagAdvanceParameters& gunpowder);

private:
    CBuffBase* AddBuff(HOBJECT target, float share) const override;

    FlagAdvanceParameters m_Gunpowder;
};

class CFlagHeal : public CFlagFunction {
public:
    CFlagHeal(HOBJECT owner, float othersShare, const FlagHealParameters& heal);

private:
    CBuffBase* AddBuff(HOBJECT target, float share) const override;

    FlagHealParameters m_Heal;
};

class CFlagImmortal : public CFlagFunction {
public:
    CFlagImmortal(HOBJECT owner, float seconds);

private:
    CBuffBase* AddBuff(HOBJECT target, float share) const override;

    float m_fSeconds;
};

/// `LevelList<CCommanderFlag>` keeps all that there are.
class CCommanderFlag : public LevelObject {
public:
    struct Plan {
        std::uint16_t m_nCode = 0;  ///< weapon id that stands for its function
        int m_nLife = 0;            ///< ms
        float m_fRadius = 0;        ///< cm
        bool m_bTimed = true;
    };

    void Setup(const CCharacter& owner, const Plan& plan);
    void SetFunction(std::unique_ptr<CFlagFunction> function);  ///< who has the old one's buff loses it
    void Destroy();
    void SendCreate(HCLIENT client) const;

    LTVector m_vAnchor;  ///< in kGameTypeSuperSoldierTM: where the owner stands, the middle of its area

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;
    void OnUpdate() override;

    void UpdateArea();
    void OnEnter(HOBJECT object);
    void OnLeave(HOBJECT object);
    void RemoveAll();

    std::vector<HOBJECT> m_Inside;  ///< who has the buff
    HOBJECT m_hOwner;
    std::uint8_t m_nTeam = kNoTeam;
    Plan m_Plan;
    TimeController m_Life;
    std::unique_ptr<CFlagFunction> m_pFunction;
    LevelList<CCommanderFlag>::Entry m_Entry{*this};
};
