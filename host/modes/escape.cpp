// One team after the other tries to get away, and the other one stops it.
#include "host/mode_play.h"
#include "protocol/round.h"
#include "protocol/world.h"

namespace host {

namespace {

class Escape : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        switch (number) {
            case MSG_SC_MAP_REGION: m_Exit = Read<GAMEPROTO_SC_MAP_REGION>(message).m_vPosition; break;
            case MSG_SC_TEAM_CHANGE:
                m_nEscaping = 1;
                m_Ground.tell("The sides change.");
                break;
            case MSG_SC_ESCAPE_SUCCESS:
                m_Ground.tell(m_Ground.NameOf(Read<GAMEPROTO_SC_ESCAPE_SUCCESS>(message).m_nPlayer) + " gets away.");
                break;
        }
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        if (!m_Exit || player.Who().team != m_nEscaping) return {};
        return Errand{*m_Exit, player.Slot() % 2 == 0};  // the others cover them
    }

private:
    std::optional<LTVector> m_Exit;
    int m_nEscaping = 0;
};

const ModeFor<Escape> kEscape({kGameTypeEscape});

}  // namespace

}  // namespace host
