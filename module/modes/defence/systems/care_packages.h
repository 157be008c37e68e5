// Care packages fall on the level's item boxes: when a round has lasted some time, or when the core has lost some of
// its life. What makes them fall, where, and what may be in them are three lists in each map's scripts.
#pragma once

#include "modes/defence/systems/sub_system.h"

#include <map>
#include <set>
#include <string>
#include <vector>

/// A row of a map's list of events. It comes true once in a match.
struct CAI2CarePackageDropEvent {
    enum Trigger : int { kRoundTime = 1, kCoreHP = 2 };

    int m_nTrigger = 0;
    int m_nLevel = 0;        ///< of kRoundTime
    float m_fTime = 0;       ///< the same: seconds of that round
    float m_fCoreShare = 0;  ///< of kCoreHP: what is left of the core's life, 0 to 1
    int m_nState = 0;        ///< of the match; 0 for any
    int m_nMarkerList = 0, m_nItemList = 0;
    int m_nMinimum = 0, m_nMaximum = 0;  ///< packages

    bool Parse(const std::string& row);  ///< false when it isn't whole, or of another kind
};

struct CarePackageMatch {
    struct Landing {
        int marker, item;
        float wait;  ///< seconds
    };

    int m_nState = 1;  ///< 2 after a change of the stage
    int m_nLevel = 0;
    float m_fCoreLoss = 0;     ///< 0 to 1
    std::set<int> m_setFired;  ///< numbers of events
    std::vector<Landing> m_Landings;
};

/// Of the canyon; the defence maps have managers of their own.
class CAI2CarePackageManager : public AI2SubSystem {
public:
    void OnCreated() override;
    void BeginMatch() override { m_Match = {}; }

protected:
    void OnNotice(std::uint32_t code, MessageReader notice) override;
    void Update(float seconds) override;
    virtual bool ReadCount(const std::string& name, int& out) const;
    virtual bool ReadText(const std::string& name, std::string& out) const;
    virtual bool HasStates() const { return false; }

private:
    template <class Read>
    void ReadRows(const std::string& name, Read&& read) const;
    std::map<int, std::vector<int>> ReadLists(const std::string& name) const;
    bool IsDue(const CAI2CarePackageDropEvent& event) const;
    void ScheduleDrop(const CAI2CarePackageDropEvent& event);

    // Rows by their numbers, from 1 on.

    std::map<int, CAI2CarePackageDropEvent> m_Events;
    std::map<int, std::vector<int>> m_MarkerLists, m_ItemLists;
    CarePackageMatch m_Match;
};
