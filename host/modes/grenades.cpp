// Everybody goes for the supply boxes, as soon as he hears of one, and throws what he gets.
#include "host/mode_play.h"
#include "protocol/arcade.h"
#include "shell/map_kinds.h"

#include <map>

namespace host {

namespace {

constexpr float kWaitingDistance = 500;  // cm: who stands nearer when it opens can't take it

class Grenades : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        // Boxes of the last round would otherwise still draw players.
        if (number == MSG_SC_ROUNDSTART) m_Boxes.clear();
        if (number != MSG_SC_NOTIFY_GRENADEKNIFE_DROP_BOX && number != MSG_SC_CREATE_GRENADEKNIFE_DROP_BOX) return;
        const auto box = Read<GAMEPROTO_SC_CREATE_GRENADE_KNIFE_DROPBOX>(message);
        const bool isOpen = number == MSG_SC_CREATE_GRENADEKNIFE_DROP_BOX;
        // Both messages have the same layout. The announcement enters the box as closed, and the
        // opening overwrites that entry under the same number.
        m_Boxes[box.m_nBoxId] = {box.m_vPosition, isOpen};
        if (isOpen) m_Ground.tell("A box with grenades opens.");
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        if (number != MSG_SC_DESTROY_GRENADEKNIFE_DROP_BOX) return;
        const auto box = Read<GAMEPROTO_SC_DESTROY_GRENADE_KNIFE_DROPBOX>(message);
        // Erasing by number does no harm if several players hear of the same box and it is already
        // gone.
        m_Boxes.erase(box.m_nBoxId);
        if (box.m_nPlayer == player.Slot()) m_Ground.tell(player.Who().name + " takes the grenades.");
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        if (m_Boxes.empty() || player.HasWeapon(kTargetSlotThrowable1)) return {};
        // The box with the lowest number, not the nearest, so all run for the same one.
        const Box& box = m_Boxes.begin()->second;
        // Before it opens he comes no closer than the waiting distance; without an errand he isn't
        // sent nearer.
        if (!box.isOpen && IsNear(player, box.place, kWaitingDistance)) return {};
        // He approaches a closed box without haste, and hurries once it is open.
        return Errand{.place = box.place, .isUrgent = box.isOpen};
    }

    int GetEagerness(const MadeUpPlayer& /*player*/) override { return 100; }

private:
    struct Box {
        LTVector place;
        bool isOpen = false;
    };
    std::map<int, Box> m_Boxes;  ///< by their numbers
};

const ModeFor<Grenades> kGrenades({}, {kMapKindGrenadeAndKnife});

}  // namespace

}  // namespace host
