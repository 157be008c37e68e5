// Some people run up to their enemies and break their necks.
#include "host/mode_play.h"
#include "host/vectors.h"
#include "shell/map_kinds.h"

namespace host {

namespace {

constexpr double kPause = 3;  // seconds between two attempts

class NeckAttack : public ModePlay {
public:
    using ModePlay::ModePlay;

    bool Act(MadeUpPlayer& player) override {
        const MadeUpPlayer* const enemy = FindNearestEnemy(player);
        double& next = m_Next[player.Slot()];
        // The enemy is tested first because the last test uses him. The pause is not touched when
        // any of these fail, so a player out of reach can strike as soon as he gets near.
        if (!enemy || !m_Ground.isRoundRunning || player.Time() < next || !IsNear(player, enemy->Feet(), 150))
            return false;
        // After an attempt at 20 seconds the next comes at 23 at the earliest, whether or not this
        // one worked.
        next = player.Time() + kPause;
        MessageWriter attack = Pack(MSG_CS_TWISTNECK_ACT);
        attack.WriteObject(enemy->Object());
        player.Say(attack);
        return false;
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        // Only slots 0, 4, 8 and so on run after enemies. The others still attack in Act when
        // somebody comes within 150.
        const MadeUpPlayer* const enemy = player.Slot() % 4 == 0 ? FindNearestEnemy(player) : nullptr;
        return enemy ? std::optional(Errand{enemy->Feet()}) : std::nullopt;
    }

private:
    const MadeUpPlayer* FindNearestEnemy(const MadeUpPlayer& player) {
        const MadeUpPlayer* nearest = nullptr;
        float least = 0;
        for (const auto& other : m_Ground.players) {
            if (other.get() == &player || !other->IsAlive() || !AreEnemies(player, *other)) continue;
            const float distance = vectors::Length(other->Feet() - player.Feet());
            // The first enemy is taken at any distance; after that only a strictly nearer one
            // replaces him.
            if (nearest && distance >= least) continue;
            nearest = other.get();
            least = distance;
        }
        return nearest;
    }

    std::array<double, kMaxPlayers> m_Next{};
};

const ModeFor<NeckAttack> kNeckAttack({}, {kMapKindNeckAttack});

}  // namespace

}  // namespace host
