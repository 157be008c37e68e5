// How players use the tech cards of the Wave modes: as soon as a card is ready and an enemy is before them.
//
//     const ModeFor<WithTechCards<Bomb>> kSuperSoldierBomb({kGameTypeSuperSoldierTM});
#pragma once

#include "host/mode_play.h"

#include <array>
#include <cstdint>
#include <functional>
#include <vector>

namespace host {

class TechCards {
public:
    explicit TechCards(Playground& ground) : m_Ground(ground) {}

    void HearEverybody(std::uint32_t number, MessageReader message);
    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message);
    bool Act(MadeUpPlayer& player);  ///< true: he is busy with his card

private:
    struct Card {
        int type = 0;
        bool isReady = false;
        int step = 0;     ///< of its use, 0 for none
        double next = 0;  ///< when he goes on with it
        double end = 0;   ///< when he gives up
    };
    /// What a client reports some time after its player has fired or thrown.
    struct Report {
        std::uint8_t slot;
        double time;
        std::function<void(MadeUpPlayer&)> say;
    };

    bool Begin(MadeUpPlayer& player, Card& card);
    bool GoOn(MadeUpPlayer& player, Card& card);
    void Throw(MadeUpPlayer& player, const Card& card);
    void FireWarhead(MadeUpPlayer& player, const Card& card);
    void SeeWarhead(MessageReader message);
    void ReportBlast(MadeUpPlayer& shooter, const LTVector& centre, const Blast& blast);
    void Later(const MadeUpPlayer& player, double seconds, std::function<void(MadeUpPlayer&)> say) {
        m_Reports.push_back({player.Slot(), player.Time() + seconds, std::move(say)});
    }
    void SayReports(double now);

    Playground& m_Ground;
    std::array<Card, kMaxPlayers> m_Cards;
    std::vector<Report> m_Reports;
};

template <class Mode>
class WithTechCards : public Mode {
public:
    explicit WithTechCards(Playground& ground) : Mode(ground), m_Cards(ground) {}

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        m_Cards.HearEverybody(number, message);
        Mode::HearEverybody(number, message);
    }
    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        m_Cards.Hear(player, number, message);
        Mode::Hear(player, number, message);
    }
    bool Act(MadeUpPlayer& player) override { return Mode::Act(player) || m_Cards.Act(player); }

private:
    TechCards m_Cards;
};

}  // namespace host
