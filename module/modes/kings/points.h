// The points of a Kings match: what they are given for, and how many.
#pragma once

#include <array>

class CCharacter;

enum KingsPointKind : int {
    kKingsPointNone,
    kKingsPointSelectionCommander,
    kKingsPointUserKill,
    kKingsPointMissionSuccess,
    kKingsPointMissionFail,
    kKingsPointBlockSuccess,
    kKingsPointFreeKill,
    kKingsPointBlockKingCandidate,
    kKingsPointKingUserKill,
    kKingsPointFollowerAttacked,
};
inline constexpr int kKingsPointKinds = 10;

/// Points wait at their character until a stage ends that counts them.
class CKingsPointMgr {
public:
    static CKingsPointMgr& GetInstance();

    void ReadPointValues();  ///< from the scripts
    /// `count` times what the kind is worth; a limited award is cut to what the scripts allow at most.
    void AddPoints(CCharacter* character, int kind, int count, bool limited = false);
    void SetPointValue(int kind, int value);  ///< of the current mission: only for its success and its failure
    void CommitPendingPoints();               ///< and tells the clients
    void ClearPendingPoints();

    bool m_bRandomMission = false;  ///< the current mission was drawn, and is worth more or less

private:
    void SendPointChange() const;

    std::array<int, kKingsPointKinds> m_nValues{};
    int m_nLimit = 0;
    float m_fRandomMissionRatio = 1;
};
