// Tricks along a race course: the client rides them and reports it, and the server checks that he was there.
#pragma once

#include "protocol/arcade.h"
#include "shell/object_list.h"
#include "world/level_object.h"
#include "world/pass_list.h"

#include <cstdint>

class CPlayerObj;

/// Where a trick counts.
struct TrickArea {
    LTVector m_vDims;
    std::int16_t m_nFirstBox = -1, m_nLastBox = -1;    ///< check boxes that belong to it
    std::int16_t m_nFirstNode = -1, m_nLastNode = -1;  ///< of the way over it
    float m_fRideTime = 0;                             ///< seconds
};

class RacingTrick : public LevelObject {
public:
    bool CanBeDoneBy(HOBJECT player) const;  ///< from where he is
    bool Ride(CPlayerObj& player) const;     ///< carries him along its way. False: he isn't there

    PassList m_Passers;                  ///< whom it has been counted for
    PassList m_Riders{PassList::kLife};  ///< who has done it in this life

protected:
    TrickArea m_Area;

private:
    LevelList<RacingTrick>::Entry m_Entry{*this};
};

class RacingBalanceTrick : public RacingTrick {
public:
    std::int16_t GetIndex() const { return static_cast<std::int16_t>(m_Description.m_nIndex); }
    bool PaysHighOnly() const { return m_Description.m_bFailType; }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    GAMEPROTO_SC_RACINGBALANCETRICK_CREATE m_Description;
};

/// A ski jump.
class RacingSchanze : public RacingTrick {
public:
    std::int16_t GetIndex() const { return static_cast<std::int16_t>(m_Description.m_nIndex); }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    GAMEPROTO_SC_RACINGSCHANZE_CREATE m_Description;
};
