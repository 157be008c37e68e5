// Grenades and knives: a special round on maps of its own. Again and again a box with grenades appears, a few seconds
// after it was announced; whoever gets there first takes them for all of his team.
#pragma once

#include "rules/game_rule.h"

#include <boost/container/static_vector.hpp>

#include <cstdint>
#include <vector>

class GrenadeKnifeDropBox;

/// Seconds.
struct BoxTimes {
    float m_fFirst = 40;
    float m_fInterval = 40;
    float m_fLifetime = 30;
    float m_fNotifyOffset = -7;  ///< when a box is announced, from the moment at which it opens
};

struct GrenadeKnifeMatch {
    BoxTimes m_TestTimes;             ///< what test rooms can set
    BoxTimes m_Times{10, 10, 5, 10};  ///< until the first round

    // The period at whose end a box opens. 0: none runs.
    float m_fPeriod = 0;
    float m_fElapsed = 0;
    std::uint32_t m_nLastTick = 0;  ///< clock
    bool m_bAnnounced = false;      ///< the box of this period

    bool m_bFirstBox = true;  ///< of the round
    std::int32_t m_nNextBoxId = 0;
};

class CGameRuleGrenadeKnife : public RuleOfMatch<GameRule, GrenadeKnifeMatch> {
public:
    const char* GetPlayerClass() override { return "GamePlayer_GrenadeKnife"; }
    void OnWorldStarting() override { m_Boxes.clear(); }
    void OnPostStartWorld() override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void OnRoundEnd(RoundResult& result) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void OnChatCommand(HCLIENT client, const GAMEPROTO_CS_CHEAT_CODE& command) override;

    void OnBoxTaken(GrenadeKnifeDropBox& box, const CCharacter& taker);

private:
    void ResetBoxes();
    void StartPeriod();
    void AnnounceNextBox();
    void OpenBoxes();
    bool MayBringBoxes() const;

    static constexpr std::size_t kBoxes = 5;
    using Boxes = boost::container::static_vector<GrenadeKnifeDropBox*, kBoxes>;
    Boxes GetBoxes() const;

    std::vector<HOBJECT> m_Boxes;  ///< of the level, the first of a round before the others
};

CGameRuleGrenadeKnife* GetGrenadeKnifeRule();  ///< null in all other modes
