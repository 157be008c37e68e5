// Ropes on which players slide down, and walls that they slide along.
#pragma once

#include "engine/object.h"
#include "shell/numbers.h"

#include <cstdint>
#include <string>
#include <vector>

class CCharacter;
struct CarryWay;
struct GAMEPROTO_CS_RAPPEL_VELANDROT;

/// One rope. It is made when the first player needs it, and then stays for others.
class CRappel : public BaseClass {
public:
    CRappel();
    ~CRappel() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    std::uint8_t m_nUser = kNoPlayer;  ///< nobody: it is free
};

/// A box in which a player can take a rope.
class CRappelArea : public BaseClass {
public:
    CRappelArea();
    ~CRappelArea() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    bool IsPlayerInside(HOBJECT player) const;
    bool TakeRope(std::uint8_t player);
    void ReleaseRope(std::uint8_t player);  ///< every one that he holds
    void RelayVelAndRot(const GAMEPROTO_CS_RAPPEL_VELANDROT& movement);
    void SendSlidingWallNodes(HCLIENT client) const;
    CarryWay GetWay() const;  ///< on which somebody slides here

    bool m_bSlidingWall = false;  ///< no ropes: players slide along the wall
    float m_fRopeValue = 0;       ///< for the client that starts to slide

private:
    void OnAllObjectsCreated();
    HOBJECT FindNode(const std::string& name) const;
    std::vector<LTVector> GetWallPoints() const;

    int m_nIndex = -1;
    LTVector m_vDims;
    std::string m_sStart, m_sEnd;
    HOBJECT m_hStart, m_hEnd;
    std::vector<HOBJECT> m_Ropes;
};

CRappelArea* FindRappelArea(int index);  ///< null for none
void ClearRappelAreas();                 ///< before a world starts
void LetRopeGo(CCharacter& player);      ///< if he has one

/// Tells a joining client of the sliding walls.
void SendAllSlidingWallNodes(HCLIENT client);
