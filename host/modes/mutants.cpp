/*
 * Keeps each slot's mutant kind up to date from what everybody hears: a round start makes all
 * human again, and later notices go through Transform, which checks the slot and tells the news.
 */
#include "host/modes/mutants.h"

#include "protocol/nano.h"
#include "protocol/roles.h"
#include "protocol/round.h"

#include <string>
#include <utility>

namespace host {

namespace {

const ModeFor<Mutants> kMutants{{kGameTypeNano, kGameTypeNano3, kGameTypeZeda4, kGameTypeNanoSpecial}};

}  // namespace

void Mutants::HearEverybody(std::uint32_t number, MessageReader message) {
    if (number == MSG_SC_ROUNDSTART) m_Kind = {};
    if (number != MSG_SC_NANOGHOST_INDEX) return;
    const auto news = Read<GAMEPROTO_SC_NANOGHOST_INDEX>(message);
    Transform(news.m_nPlayer, news.m_nNanoId);
}

void Mutants::Transform(std::uint8_t slot, int kind) {
    if (slot >= kMaxPlayers) return;
    const bool isTerminator = m_Ground.gameType == kGameTypeZeda4 && kind == kNanoOtherHero;
    // Only a change from human is told; going from one mutant kind to another just stores the new
    // kind.
    if (std::exchange(m_Kind[slot], kind) == 0)
        m_Ground.tell(m_Ground.NameOf(slot) + (isTerminator ? " becomes the terminator." : " becomes a mutant."));
}

}  // namespace host
