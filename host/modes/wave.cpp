// Two teams with soldiers fight for the towers, armoured cars and camps of the other side.
#include "host/headless_engine.h"
#include "host/mode_play.h"
#include "protocol/ai.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

namespace host {

namespace {

constexpr float kShootingDistance = 800;
enum StructureKind { kCar = 3, kOneWayCar = 4, kCamp = 6, kOneWayCamp = 7 };  // whatever is below is a tower

class Wave : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        switch (number) {
            case MSG_SC_WAVEOBJECT_CREATE: return Add(message);
            case MSG_SC_WAVEOBJECT_MESSAGE: return OpenCamp(message);
            case MSG_SC_WAVEOBJECT_DESTROY: return Destroy(message);
            case MSG_SC_WAVE_AI_DIE: return m_Ground.ForgetMonster(Read<GAMEPROTO_SC_WAVE_AI_DIE>(message).m_nAIIndex);
        }
    }

    void Hear(MadeUpPlayer& /*player*/, std::uint32_t number, MessageReader message) override {
        if (number != MSG_SC_WAVE_AI_ADD) return;
        const auto soldier = Read<GAMEPROTO_SC_WAVE_AI_ADD>(message);
        m_Ground.AddMonster({.object = soldier.m_hObject, .team = soldier.m_nTeam, .aiIndex = soldier.m_nAIIndex});
    }

    /// To the nearest structure that he can hurt.
    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        std::optional<Errand> nearest;
        float least = 0;
        for (const Structure& structure : m_Structures) {
            const std::optional<LTVector> place = m_Ground.MiddleOf(structure.object);
            if (!place || !structure.isOpen || structure.team == player.Who().team) continue;
            const float distance = vectors::Length(*place - player.Middle());
            if (nearest && distance >= least) continue;
            nearest = Errand{*place, distance > kShootingDistance};
            least = distance;
        }
        return nearest;
    }

    /// Every other one leaves people to his comrades.
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        return player.Slot() % 2 == 0 && ModePlay::AreEnemies(player, other);
    }

private:
    struct Structure {
        HOBJECT object;
        int kind;
        int team;
        bool isOpen;  ///< can be hurt
    };

    Structure* Find(HOBJECT object) {
        const auto found = std::ranges::find(m_Structures, object, &Structure::object);
        return found == m_Structures.end() ? nullptr : &*found;
    }

    /// Clients hear it again after each hit.
    void Add(MessageReader message) {
        const int kind = static_cast<int>(message.ReadBits(8));
        const HOBJECT object = message.ReadObject();
        message.ReadBits64();  // health
        const int team = static_cast<int>(message.ReadBits(8));
        if (kind == 0 || Find(object)) return;
        m_Structures.push_back({object, kind, team, kind < kCamp});
        if (kind < kCamp) m_Ground.monsters.push_back({.object = object, .team = team});
    }

    void OpenCamp(MessageReader message) {
        constexpr std::uint32_t kIsOpen = 4;
        Structure* const camp = Find(message.ReadObject());
        if (message.ReadBits(16) != kIsOpen || !camp || camp->isOpen) return;
        camp->isOpen = true;
        m_Ground.monsters.push_back({.object = camp->object, .team = camp->team});
        m_Ground.tell(NameOf(*camp) + " is open.");
    }

    void Destroy(MessageReader message) {
        const Structure* const found = Find(message.ReadObject());
        if (!found) return;
        const Structure structure = *found;
        message.ReadBits(8);  // its team
        const MadeUpPlayer* const player = m_Ground.InSlot(static_cast<int>(message.ReadBits(8)));
        std::erase_if(m_Structures, [&](const Structure& one) { return one.object == structure.object; });
        std::erase_if(m_Ground.monsters, [&](const Monster& one) { return one.object == structure.object; });

        std::string line = NameOf(structure) + " falls" + (player ? " to " + player->Who().name : "") + ".";
        if (const int points = PointsFor(structure.kind); points > 0 && structure.team <= 1) {
            m_nPoints[1 - structure.team] += points;
            line += " It stands " + std::to_string(m_nPoints[0]) + " : " + std::to_string(m_nPoints[1]) + ".";
        }
        m_Ground.tell(line);
    }

    static int PointsFor(int kind) { return kind < kCar ? 0 : kind == kOneWayCar ? 2 : 1; }

    static std::string NameOf(const Structure& structure) {
        const char* const what = structure.kind < kCar    ? "A tower"
                                 : structure.kind < kCamp ? "An armoured car"
                                                          : "The camp";
        return what + (" of team " + std::to_string(structure.team));
    }

    std::vector<Structure> m_Structures;
    std::array<int, 2> m_nPoints{};
};

const ModeFor<Wave> kWave({kGameTypeWave});

}  // namespace

}  // namespace host
