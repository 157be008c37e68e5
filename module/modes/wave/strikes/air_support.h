// Air strikes that a team earns by its kills, and the shots of mounted mortars.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "protocol/fire.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <optional>
#include <set>

class WaveAirSupport {
public:
    static WaveAirSupport& GetInstance();

    // The course of a match.

    void Reset();
    void StartMatch();
    void Update();
    void ClearBombers();
    void SendAirplaneInfo(HCLIENT client) const;         ///< where aircraft come from; null for all clients
    void LoadActivationScore();                          ///< also after a change of difficulty
    int GetActivationScore() const { return m_nScore; }  ///< kills for each strike

    void OfferAirStrike(int team);  ///< to each of its players
    void CheckMarks();              ///< offers the strikes that have been earned

    void OnClientMessage(HCLIENT client, MessageReader message);  ///< about mortars and bombers; others it ignores
    void SendMortarFireEnd(std::uint8_t player, int mortar);
    bool HasFiredMortar(std::uint8_t player) const;  ///< so lately that his shell may still hit somebody

private:
    int GetReachedMark(int team) const;  ///< the last multiple of the score
    void OnTargetSelect(HCLIENT client, MessageReader message);
    void OnMortarTargeting(HCLIENT client, MessageReader message);
    void OnMortarFireRequest(HCLIENT client);

    static constexpr int kDefaultScore = 40;

    std::int32_t m_nScore = kDefaultScore;
    std::array<std::int32_t, 2> m_nMarks{};                             ///< a team's kills at its last offer
    std::array<std::set<HOBJECT>, 2> m_Offers;                          ///< who may still call a strike
    GAMEPROTO_SC_MORTAR_FIRE m_Aim;                                     ///< the last one, whoever has aimed
    std::array<std::optional<std::uint32_t>, kMaxPlayers> m_LastShots;  ///< clocks of their last mortar shots
};

float GetMostMortarDamage();  ///< of a shell; a script says it
