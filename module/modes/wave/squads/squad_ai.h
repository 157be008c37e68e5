// A squad of soldiers: an object that nobody sees. It leads them along their path and tells them whom to attack.
// Bodies: squad_ai.cpp the squad and its members, squad_search.cpp its targets, squad_walk.cpp and squad_attack.cpp its
// states.
#pragma once

#include "engine/object.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/squads/squad_command.h"
#include "modes/wave/squads/squad_states.h"
#include "modes/wave/target_rules.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/utils.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class WaveAIPath;

/// Its m_nViewMode is the lane that it walks on, a place in kLineTypes: in the middle one it looks ahead only.
class WaveSquadAI : public BaseClass, public WaveSquadCommand, public WaveSquadSight {
public:
    struct Plan {
        int team = 0;
        HOBJECT pathPoint;
        int size = 0;  ///< soldiers who are to come
    };
    static WaveSquadAI* Create(const LTVector& position, const LTRotation& rotation, const Plan& plan);

    WaveSquadAI();
    ~WaveSquadAI() override;

    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    void OnCommand(int command, MessageReader message) override;

    // Its members. The first one leads.

    void AddMember(AIServerObject_Wave& soldier);
    void SendJoinOrder(AIServerObject_Wave& soldier, int place) const;  ///< he takes his place in the formation
    AIServerObject_Wave* GetLeader() const override;
    int GetMemberCount() const { return static_cast<int>(m_vecMembers.size()); }
    template <class Act>
    void ForEachMember(Act act) const {  ///< with the place of each in the squad
        for (std::size_t i = 0; i < m_vecMembers.size(); ++i)
            if (auto* const soldier = FindObject<AIServerObject_Wave>(m_vecMembers[i]))
                act(*soldier, static_cast<int>(i));
    }
    void OrderAll(int order) const;  ///< one without fields
    void NumberMembers() const;
    void MoveToNearestMember(const LTVector& place, const std::vector<HOBJECT>& without = {});
    void Absorb(WaveSquadAI& other);
    void SplitOff(int count, HOBJECT pathPoint);  ///< the first ones leave as a squad of their own
    bool RemoveIfEmpty();                         ///< whether it is gone

    // Its way and its formation.

    bool ChangeState(std::string_view name);  ///< false for an unknown one
    const std::string& GetStateName() const { return m_strState; }
    WaveAIPath* GetPathPoint() const;                      ///< null without a path
    std::optional<LTVector> GetPathPointPosition() const;  ///< the same
    LTVector GetPosition() const;
    LTVector GetDirection() const;  ///< to its path point
    /// Of the soldier with that number: an offset from the squad, or where he stands in an attack. Zero for none.
    LTVector GetFormationSlot(int member) const;
    void BuildFormation(int baseStep);
    void SetLineType(int type) { m_nViewMode = type; }

    // Its target.

    bool SearchToTarget();  ///< every third call looks out; true when there is one now
    bool MayAttack(HOBJECT target, int kind) const;
    void SetTarget(HOBJECT target);  ///< null for none

    int m_nSquadNumber = 0;
    HOBJECT m_hTarget;
    int m_nTargetType = kTargetOther;  ///< a TargetKind; kTargetOther for none
    HOBJECT m_hPathPoint;
    int m_nFormationSize = 0;
    std::vector<LTVector> m_vecFormationSlots;
    std::vector<int> m_vecPlannedStates;  ///< of each member in the next attack
    std::uint32_t m_nCreationTime = 0;    ///< clock, ms
    float m_fSearchRange = 2100;

private:
    void OnInitialUpdate();
    void OnMemberDead(HOBJECT soldier);

    std::vector<HOBJECT> m_vecMembers;
    std::map<std::string, std::unique_ptr<SquadState>, std::less<>> m_States;
    SquadState* m_pState = nullptr;
    std::string m_strState;
    EveryThird m_SearchStep;
};

/// The order in which a formation of a squad is filled: behind the one in front stand two side by side, then one again.
class WedgePattern {
public:
    enum Place : int { kCentre = 0, kLeft = 1, kRight = 2 };

    explicit WedgePattern(int baseStep) : m_nBaseStep(baseStep) {}
    int Next();  ///< the place of the next one
    int GetRow() const { return m_nRow; }

private:
    int m_nBaseStep;
    int m_nBase = 0;
    int m_nRow = 0;
    int m_nCount = 0;
};
