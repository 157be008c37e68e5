// Twisters: ways of the racing mode on which players are spun and carried through the level. The clients move them.
#pragma once

#include "protocol/world_machines.h"
#include "shell/object_list.h"
#include "world/volume.h"

#include <optional>
#include <string>
#include <vector>

class CPlayerObj;
class TwistVolumeInfo;

/// Where players enter a twister.
class TwisterVolume : public WaveVolume {
public:
    void OnPrecreate(ObjectCreateInfo& info, float createdFrom) override;
    void OnAllObjectsCreated() override;
    bool CanEnter(HOBJECT object) override { return IsLivingUser(object); }
    bool KeepInside(HOBJECT object) override;

    int GetIndex() const { return m_nIndex; }
    void Carry(CPlayerObj& player) const;  ///< along its course

private:
    GAMEPROTO_SC_INIT_TWISTER BuildCourse(const TwistVolumeInfo& firstLeg,
                                          std::vector<const TwistVolumeInfo*>& legs) const;

    std::int32_t m_nIndex = -1;
    std::string m_sFirstLeg;
    std::string m_sSound;
    std::vector<LTVector> m_Way;
    float m_fTime = 0;                                       ///< seconds for all of it
    std::optional<LevelList<TwisterVolume>::Entry> m_Entry;  ///< once it leads somewhere
};

/// One leg of the way: it leads from node to node, and to the next leg.
class TwistVolumeInfo : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    /// Without nodes when the level doesn't lead from the first to the last one, which is reported.
    GAMEPROTO_SC_INIT_TWISTER::Leg Describe() const;
    std::vector<LTVector> GetWay() const;        ///< empty then
    float GetTime() const;                       ///< seconds
    const TwistVolumeInfo* FindNextLeg() const;  ///< null at the end

private:
    std::int32_t m_nMoveTime = 0;
    std::string m_sEventKey;
    std::string m_sStartNode;
    std::string m_sEndNode;
    std::string m_sNextLeg;
};
