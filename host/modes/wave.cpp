// Two teams with soldiers fight for the towers, armoured cars and camps of the other side.
#include "protocol/wave.h"
#include "character/damage_types.h"
#include "host/headless_engine.h"
#include "host/modes/tech_cards.h"
#include "protocol/ai.h"
#include "protocol/fire.h"
#include "protocol/weapon.h"
#include "protocol/world_machines.h"

#include <algorithm>
#include <array>
#include <map>
#include <string>
#include <vector>

namespace host {

namespace {

// Farther away than this, a structure becomes an urgent errand.
constexpr float kShootingDistance = 800;
// Has to match the place of the mortar in the list of CreepOf.
constexpr int kMortarCreep = 0;

// Keeps its own list of structures, creeps and mortars, built from what everybody hears.
// Structures that can be hurt also stand among the monsters of the ground, so both lists have to
// change together: AddTarget puts them there and Destroy takes them out. Errands, the mortar and
// air strikes all choose their goals from this state.
class Wave : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        switch (number) {
            case MSG_SC_WAVEOBJECT_CREATE: return Add(message);
            case MSG_SC_WAVEOBJECT_MESSAGE: return OpenCamp(message);
            case MSG_SC_WAVEOBJECT_DESTROY: return Destroy(message);
            case MSG_SC_TANGO_CREATED: {
                const auto creep = Read<GAMEPROTO_SC_CREATE_TANGO>(message);
                // One creep per volume: a new one replaces what was noted there.
                m_Creeps[creep.m_nVolume] = creep.m_vPosition;
                return m_Ground.tell("A creep has come: " + CreepOf(creep.m_nKind) + ".");
            }
            case MSG_SC_TANGO_DOMINATED: {
                const auto creep = Read<GAMEPROTO_SC_DOMINATED_TANGO>(message);
                // Noted even if the creep itself was unknown, because MayServe depends on it.
                if (creep.m_nKind == kMortarCreep) m_nMortarTeam = creep.m_nTeam;
                // Told only if the creep was still noted, so hearing this twice gives one line.
                if (m_Creeps.erase(creep.m_nVolume) > 0)
                    m_Ground.tell("Team " + std::to_string(creep.m_nTeam) + " wins " + CreepOf(creep.m_nKind) + ".");
                return;
            }
            case MSG_SC_MOUNTED_MORTAR_WEAPON_SITE: {
                const auto site = Read<GAMEPROTO_SC_MOUNTED_WEAPON_SITE>(message);
                // The gunner's place is the middle of the trigger box: between 100 and 300 it is
                // 200. The whole entry is replaced, so the mortar has no gunner and isn't ready
                // until it is enabled.
                m_Mortars[site.m_nIndex] = {site.m_hMount, (site.m_vTriggerMin + site.m_vTriggerMax) * 0.5f};
                return;
            }
            case MSG_SC_ENABLE_MOUNTED_WEAPON: {
                const auto state = Read<GAMEPROTO_SC_ENABLE_MOUNTED_WEAPON>(message);
                const auto mortar = m_Mortars.find(state.m_nIndex);
                if (mortar != m_Mortars.end()) mortar->second.isReady = state.m_bEnabled;
                return;
            }
            case MSG_SC_MORTAR_FIRE_ACK: {
                const auto shot = Read<GAMEPROTO_SC_MORTAR_FIRE>(message);
                return m_Ground.tell(m_Ground.NameOf(shot.m_nPlayer) + " fires the mortar.");
            }
            case MSG_SC_WAVE_AI_DIE: return m_Ground.ForgetMonster(Read<GAMEPROTO_SC_WAVE_AI_DIE>(message).m_nAIIndex);
        }
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        if (number == MSC_SC_FIGHTERBOMBER_TARGET_SELECT_ACK) return CallAirStrike(player);
        if (number == MSC_SC_FIGHTERBOMBER_TARGET_SELECT_FINISH)
            return m_Ground.tell(player.Who().name + " has called an air strike.");
        if (number == MSG_SC_RESPAWN) {  // which has taken him from his mortar
            // Cleared here without a release request. Should he come back to the mortar, Serve
            // sees him as a new gunner and asks for it again.
            for (auto& [index, mortar] : m_Mortars)
                if (mortar.gunner == player.Slot()) mortar.gunner = kNoPlayer;
        }
        if (number != MSG_SC_WAVE_AI_ADD) return;
        const auto soldier = Read<GAMEPROTO_SC_WAVE_AI_ADD>(message);
        // Kept with both object and index, since MSG_SC_WAVE_AI_DIE names the soldier by his index
        // only.
        m_Ground.AddMonster({.object = soldier.m_hObject,
                             .team = soldier.m_nTeam,
                             .aiIndex = soldier.m_nAIIndex,
                             .name = "a soldier of team " + std::to_string(soldier.m_nTeam)});
    }

    /// To the nearest structure that he can hurt. Some go to creeps first, and stay until they have won them.
    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        if (LooksForCreeps(player)) {
            // A mortar that he may serve goes before any creep. Among creeps, the one with the
            // lowest volume number is taken, not the nearest.
            for (const auto& [index, mortar] : m_Mortars)
                if (MayServe(player, mortar)) return Errand{mortar.place};
            if (!m_Creeps.empty()) return Errand{m_Creeps.begin()->second};
        }
        std::optional<Errand> nearest;
        float least = 0;
        for (const Structure& structure : m_Structures) {
            const std::optional<LTVector> place = m_Ground.MiddleOf(structure.object);
            if (!place || !structure.isOpen || structure.team == player.Who().team) continue;
            const float distance = vectors::Length(*place - player.Middle());
            // The first fitting structure is taken whatever its distance, as least means nothing
            // until then.
            if (nearest && distance >= least) continue;
            // At 900 units the errand is urgent, at 600 it isn't.
            nearest = Errand{*place, distance > kShootingDistance};
            least = distance;
        }
        return nearest;
    }

    bool Act(MadeUpPlayer& player) override {
        for (auto& [index, mortar] : m_Mortars) {
            // While Serve returns true he counts as busy, and WithTechCards doesn't let him use
            // his card.
            if (MayServe(player, mortar) && IsNear(player, mortar.place)) return Serve(player, mortar);
            // He holds this mortar but may no longer serve it or has gone away from it, so he
            // gives it back.
            if (mortar.gunner != player.Slot()) continue;
            mortar.gunner = kNoPlayer;
            player.Say(MSG_CS_RELEASE_MOUNTED_WEAPON_REQ);
        }
        return false;
    }

    /// Every other one leaves people to his comrades.
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        return player.Slot() % 2 == 0 && ModePlay::AreEnemies(player, other);
    }

private:
    struct Structure {
        HOBJECT object;
        // The numbers are ordered: towers are below kWaveArmouredCar, cars below kWaveBaseCamp,
        // and the rest counts as the camp. Add, PointsFor and NameOf all compare in this way.
        int kind;
        int team;
        bool isOpen;  ///< can be hurt
    };

    struct Mortar {
        HOBJECT mount;
        LTVector place;  ///< of who serves it
        bool isReady = false;
        std::uint8_t gunner = kNoPlayer;
        // Zero until he has aimed for the first time.
        double shot = 0;  ///< when he fires
    };

    static bool LooksForCreeps(const MadeUpPlayer& player) { return player.Slot() % 4 == 1; }

    bool MayServe(const MadeUpPlayer& player, const Mortar& mortar) const {
        // Before a mortar has been won m_nMortarTeam is -1, which fits neither team 0 nor team 1.
        return mortar.isReady && player.Who().team == m_nMortarTeam && LooksForCreeps(player);
    }

    const Structure* ChooseTarget(const MadeUpPlayer& gunner) const {
        // Takes the first open one in the order in which they were announced, at any distance. The
        // pointer is good only until m_Structures changes.
        for (const Structure& structure : m_Structures)
            if (structure.isOpen && structure.team != gunner.Who().team) return &structure;
        return nullptr;
    }

    /// He aims, waits, fires, and reports what the shell has hit.
    bool Serve(MadeUpPlayer& player, Mortar& mortar) {
        // Each round of aiming sets the time of the next shot. If he takes the mortar at 20 s he
        // aims at once, fires at 26.5 s and aims in the same call for a shot at 33 s.
        constexpr double kCountdown = 6.5;
        constexpr Blast kShell{.damage = 400, .radius = 600, .type = kDamageMortar};
        if (mortar.gunner != player.Slot()) {
            const MadeUpPlayer* const other = m_Ground.InSlot(mortar.gunner);
            // Whoever serves it keeps it only while he is alive and near. Otherwise it is taken
            // over without waiting for his release.
            if (other && other->IsAlive() && IsNear(*other, mortar.place)) return false;
            mortar.gunner = player.Slot();
            // A new gunner has to aim first and can't fire on the countdown of the one before him.
            mortar.shot = 0;
            player.Say(
                Pack(MSG_CS_USE_MOUNTED_WEAPON_REQ,  // which clients don't count
                     GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ{.m_hUser = player.Object(), .m_hWeapon = mortar.mount}));
        }
        const Structure* const target = ChooseTarget(player);
        // Also true without a target: he stays at the mortar and waits for one.
        if (!target || player.Time() < mortar.shot) return true;
        const LTVector place = m_Ground.MiddleOf(target->object).value_or(player.Middle());
        if (mortar.shot > 0) {
            player.Say(MSG_CS_MORTAR_FIRE_REQ);
            player.ReportBlast({.object = target->object}, place, kShell);
        }
        mortar.shot = player.Time() + kCountdown;
        player.Say(MSG_CS_MORTAR_TARGETTING,
                   GAMEPROTO_SC_MORTAR_FIRE{
                       .m_nPlayer = player.Slot(), .m_vPositionA = player.Middle(), .m_vPositionB = place});
        return true;
    }

    /// On the enemies who are nearest to him.
    void CallAirStrike(MadeUpPlayer& player) {
        // The goal is wherever his own errand would lead him. Without an errand nothing is sent.
        if (const std::optional<Errand> errand = ChooseErrand(player))
            player.Say(MSC_CS_FIGHTERBOMBER_TARGET_SELECT,
                       GAMEPROTO_CS_FIGHTERBOMBER_TARGET_SELECT{.m_vTarget = errand->place});
    }

    static std::string CreepOf(int kind) {
        static constexpr std::array kCreeps{"a mortar", "strength for soldiers", "armour", "an air strike", "health"};
        // Kinds outside the list are named too, instead of reading past its end.
        return kind >= 0 && kind < static_cast<int>(kCreeps.size()) ? kCreeps[kind] : "something";
    }

    // The pointer goes into a vector, so it must not be used after something has been added or
    // erased.
    Structure* Find(HOBJECT object) {
        const auto found = std::ranges::find(m_Structures, object, &Structure::object);
        return found == m_Structures.end() ? nullptr : &*found;
    }

    /// Clients hear it again after each hit.
    void Add(MessageReader message) {
        const int kind = static_cast<int>(message.ReadBits(8));
        const HOBJECT object = message.ReadObject();
        // Both values are read only to get to the team behind them.
        message.ReadBits(32);  // highest health
        message.ReadBits(32);  // health
        const int team = static_cast<int>(message.ReadBits(8));
        // A structure that is already known keeps its entry. Adding it again would make a second
        // target and lose that a camp is open.
        if (kind == kWaveNoStructure || Find(object)) return;
        // Towers and cars can be hurt from the start, a camp only after OpenCamp.
        m_Structures.push_back({object, kind, team, kind < kWaveBaseCamp});
        if (kind < kWaveBaseCamp) AddTarget(m_Structures.back());
    }

    void AddTarget(const Structure& structure) {
        std::string name = NameOf(structure);
        // NameOf begins with a capital for the start of a line, while this name stands within one:
        // "A tower of team 1" becomes "a tower of team 1".
        name.front() = static_cast<char>(std::tolower(name.front()));
        m_Ground.monsters.push_back({.object = structure.object, .team = structure.team, .name = std::move(name)});
    }

    void OpenCamp(MessageReader message) {
        constexpr std::uint32_t kIsOpen = 4;
        Structure* const camp = Find(message.ReadObject());
        // The state is read first, whatever is known of the camp. A camp that is already open is
        // left alone, or it would become a target twice.
        if (message.ReadBits(16) != kIsOpen || !camp || camp->isOpen) return;
        camp->isOpen = true;
        AddTarget(*camp);
        m_Ground.tell(NameOf(*camp) + " is open.");
    }

    void Destroy(MessageReader message) {
        const Structure* const found = Find(message.ReadObject());
        if (!found) return;
        // A copy, because erasing below makes the pointer invalid while the kind, team and name
        // are still needed.
        const Structure structure = *found;
        message.ReadBits(8);  // its team
        const MadeUpPlayer* const player = m_Ground.InSlot(static_cast<int>(message.ReadBits(8)));
        std::erase_if(m_Structures, [&](const Structure& one) { return one.object == structure.object; });
        m_Ground.ForgetMonster(structure.object);
        m_Ground.map.reset();  // its wreck blocks other ways than it did

        std::string line = NameOf(structure) + " falls" + (player ? " to " + player->Who().name : "") + ".";
        if (const int points = PointsFor(structure.kind); points > 0 && structure.team <= 1) {
            // The points go to the other side: when a one-way car of team 0 falls at 0 : 0, team 1
            // gets 2 and it stands 0 : 2. The check above keeps the index at 0 or 1.
            m_nPoints[1 - structure.team] += points;
            line += " It stands " + std::to_string(m_nPoints[0]) + " : " + std::to_string(m_nPoints[1]) + ".";
        }
        m_Ground.tell(line);
    }

    // A tower gives nothing, a one-way car 2, and any other car or the camp 1.
    static int PointsFor(int kind) { return kind < kWaveArmouredCar ? 0 : kind == kWaveOneWayArmouredCar ? 2 : 1; }

    static std::string NameOf(const Structure& structure) {
        const char* const what = structure.kind < kWaveArmouredCar ? "A tower"
                                 : structure.kind < kWaveBaseCamp  ? "An armoured car"
                                                                   : "The camp";
        // The brackets build a std::string first, as two character pointers can't be added.
        return what + (" of team " + std::to_string(structure.team));
    }

    std::vector<Structure> m_Structures;
    std::map<std::uint32_t, LTVector> m_Creeps;  ///< that nobody has won yet, by volume
    std::map<int, Mortar> m_Mortars;
    int m_nMortarTeam = -1;  ///< that has won the last one
    std::array<int, 2> m_nPoints{};
};

// Each message goes to the cards first and then to Wave. In Act it is the other way round, and the
// cards get their turn only when Wave returns false.
const ModeFor<WithTechCards<Wave>> kWave({kGameTypeWave});

}  // namespace

}  // namespace host
