// The level's places for sheep and for coins.
#pragma once

#include "engine/types.h"

#include <optional>
#include <vector>

struct SheepPoint {
    int m_nNumber = 0;
    int m_nKind = 0;  ///< of what is laid there
    LTVector m_vPosition;
    LTRotation m_rRotation;
    bool m_bOccupied = false;
    int m_nLevelKind = 0;  ///< as the level has it
};

inline constexpr int kAnySheepKind = -1;

/// A rule of such a mode has one. The level's SheepRespawnPoints announce themselves to the rule before the first
/// match.
class CSheepRespawnPoint {
public:
    void AddPoint(HOBJECT object, int kind);  ///< nothing for anything else than a SheepRespawnPoint
    void Clear();                             ///< the level is gone
    void BeginMatch();                        ///< all are free again, and of the level's kind

    std::vector<SheepPoint> CollectPoints(int kind, bool withOccupied) const;  ///< mixed
    /// A free one, or the current one, which is -1 for none.
    std::optional<SheepPoint> PickPoint(int kind, int currentNumber) const;
    /// The level may have several with the same number: the first one.
    std::optional<SheepPoint> FindPoint(int number, int kind = kAnySheepKind) const;
    void ChangePointKind(int number, int oldKind, int kind);  ///< it is free then
    void SetPointOccupied(int number, bool occupied);

    void SendPoints(int kind, HCLIENT client) const;  ///< nothing without one; a null client: to everybody

private:
    SheepPoint* Find(int number, int kind = kAnySheepKind);

    std::vector<SheepPoint> m_Points;
};
