// The canyon: the players cross it stage by stage, use the jump stands that open, take care packages, and break up what
// the gunman has planted.
#include "ai/kinds.h"
#include "host/headless_engine.h"
#include "host/modes/care_packages.h"
#include "host/modes/tower.h"
#include "protocol/ai_rounds.h"
#include "protocol/game_objects.h"
#include "protocol/longbill.h"
#include "protocol/world_machines.h"
#include "shell/map_kinds.h"

#include <array>
#include <string>

namespace host {

namespace {

constexpr int kRunning = 1, kFailed = 2;  // states of missions

/// What the two bosses do, by their kinds and the numbers of their states.
struct Deed {
    // Both must match a notice for the news to be told; states that aren't in the table pass in
    // silence.
    int boss, state;
    const char* news;
};
constexpr Deed kDeeds[] = {
    {kLongbillKind, 1, "The gunman is dazed."},
    {kUranusKind, 3, "Uranus sweeps with his laser: that hurt him."},
    {kUranusKind, 9, "Uranus sweeps with his laser."},
    {kUranusKind, 10, "Uranus lets missiles fall."},
    {kUranusKind, 11, "Uranus charges a ray that kills all who don't hide."},
    {kUranusKind, 12, "Uranus lets the earth quake."},
    {kUranusKind, 13, "Uranus burns the ground below the players."},
    {kUranusKind, 14, "Uranus breathes fire on his way."},
    {kUranusKind, 15, "Uranus breathes fire."},
    {kUranusKind, 16, "Uranus roars."},
};

// Adds stands, packages and explosives to Tower. Messages set m_nStand, m_C4 and m_nStage; Act and
// ChooseErrand read them on each player's turn.
class Canyon : public Tower {
public:
    explicit Canyon(Playground& ground) : Tower(ground) {
        ground.monsterNames[kLongbillKind] = "gunman";
        ground.monsterNames[kUranusKind] = "Uranus";
    }

    void HearEverybody(std::uint32_t number, MessageReader message) override;
    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override;
    bool Act(MadeUpPlayer& player) override;
    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override;

private:
    struct Jumper {
        double next = 0;    ///< when he tries a stand again
        double landed = 0;  ///< 0: he doesn't fly
    };
    /// The gunman's. One player goes there.
    struct Explosive {
        // Looked up among the engine's objects whenever its place is needed, so an object that is
        // gone simply yields no place.
        HOBJECT object;
        int owner = -1;                          ///< AI index
        std::array<double, kMaxPlayers> done{};  ///< when he has worked on it long enough; 0: he doesn't
    };
    // Slots 4, 9, 14 and so on. ChooseErrand gives remainder 0 to the stands and 1 to the
    // packages, so the three duties fall to different players; keep the remainders apart.
    static bool CaresForC4(const MadeUpPlayer& player) { return player.Slot() % 5 == 4; }
    std::optional<LTVector> FindC4() const;
    bool WorkOnC4(MadeUpPlayer& player);
    void ForgetC4(const std::string& news);

    // The name is built from m_nStand, which is -1 while no stand is to be used; this relies on no
    // object being called "Stand-1".
    const GameObject* FindStand() const { return FindObject("Stand" + std::to_string(m_nStand)); }

    // m_Ground belongs to a base class and is therefore set before this initializer runs.
    CarePackages m_CarePackages{m_Ground};
    std::array<Jumper, kMaxPlayers> m_Jumpers;
    Explosive m_C4;
    int m_nStand = -1;  ///< the one that opened last
    HOBJECT m_hUsed;    ///< somebody flies from it
    int m_nStage = 1;
};

const ModeFor<Canyon> kCanyon({}, {kMapKindCanyon});

}  // namespace

void Canyon::HearEverybody(std::uint32_t number, MessageReader message) {
    // Stands before the switch because many of its cases return without passing the message on.
    m_CarePackages.HearEverybody(number);
    switch (number) {
        case MSG_SC_UPDATE_AI_MISSION_STATE: {
            // The fields must be read in the order in which they are sent: state, mission, then
            // the time. Only a notice with time 0 is news; the others would repeat it while the
            // clock runs.
            const std::uint32_t state = message.ReadBits(8), mission = message.ReadBits(8);
            if (message.ReadBits(32) != 0) return;  // its time runs
            // Any state but the two named ones counts as cleared.
            const char* const news = state == kRunning  ? " begins."
                                     : state == kFailed ? " has failed."
                                                        : " is cleared.";
            return m_Ground.tell("Mission " + std::to_string(mission) + news);
        }
        case MSG_SC_UPDATE_AI_MISSION_CLEAR_RANKDATA:
            return m_Ground.tell("The players get ranks and boxes for mission " + std::to_string(message.ReadBits(8)) +
                                 ".");
        case MSG_SC_AI3JUMPSTAND_ENABLE: {
            const auto stand = Read<GAMEPROTO_SC_AI3JUMPSTAND_ENABLE>(message);
            if (stand.m_bEnabled) m_nStand = stand.m_nIndex;
            return m_Ground.tell("Jump stand " + std::to_string(stand.m_nIndex) +
                                 (stand.m_bEnabled ? " opens." : " closes."));
        }
        case MSG_SC_GAMEOBJECT_CREATE: {
            if (message.ReadBits(16) != kObjectLongbillC4) return;
            // Assigning the whole struct also sets every player's done back to 0, so work on an
            // earlier explosive doesn't carry over.
            m_C4 = {.object = message.ReadObject()};
            // The value isn't used, but it lies before the owner; without this read the owner
            // would be taken from the wrong bits.
            message.ReadFloat();
            m_C4.owner = static_cast<int>(message.ReadBits(32));
            return m_Ground.tell("The gunman plants an explosive.");
        }
        case MSG_SC_AIMODE_FSM_STATE: {
            const auto notice = Read<GAMEPROTO_SC_AIMODE_FSM_STATE>(message);
            for (const Deed& deed : kDeeds)
                if (deed.boss == notice.m_nAIKind && deed.state == notice.m_nState) m_Ground.tell(deed.news);
            return;
        }
        case MSG_SC_AIMODE_WESLEYLONGBILL_SETTINGC4_BOOM: return ForgetC4("It goes off.");
        case MSG_SC_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_ACK: return ForgetC4("It is broken up.");
        case MSG_SC_LEVELEND: {
            GAMEPROTO_SC_LEVELEND stage;
            // Reads from a copy, so that Tower gets the message below with its reading position
            // still at the start.
            MessageReader body = message;
            stage.Read(body);
            m_nStage = stage.m_nLevel;
            return Tower::HearEverybody(number, message);
        }
        default: return Tower::HearEverybody(number, message);
    }
}

void Canyon::Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) {
    constexpr double kFlight = 2;  // seconds
    constexpr const char* kWay[] = {"Up", "Over", "Down"};
    m_CarePackages.Hear(player, number, message);
    if (number == MSG_SC_JUMPSTAND_USE) {
        // Act reports the landing when this time has come.
        m_Jumpers[player.Slot()].landed = player.Time() + kFlight;
        const GameObject* const stand = FindStand();
        // Kept because m_nStand is forgotten below, while the landing message still has to name
        // the stand.
        m_hUsed = stand ? stand->handle : HOBJECT{};
        std::vector<LTVector> way;
        // For stand 3 these are Stand3Up, Stand3Over and Stand3Down, in the order of the flight. A
        // node that isn't found is left out of the way.
        for (const char* const part : kWay)
            if (const auto node = FindPlace("Stand" + std::to_string(m_nStand) + part)) way.push_back(*node);
        player.Ride(std::move(way), kFlight);
        // Must follow the lookups above, which need the number. From here on nobody tries this
        // stand until one opens again.
        m_nStand = -1;
        m_Ground.tell(player.Who().name + " uses a jump stand.");
    }
    Tower::Hear(player, number, message);
}

std::optional<LTVector> Canyon::FindC4() const {
    const GameObject* const object = m_Ground.engine.objects.Find(m_C4.object);
    return object ? std::optional(object->position) : std::nullopt;
}

void Canyon::ForgetC4(const std::string& news) {
    m_C4 = {};
    m_Ground.tell(news);
}

// Takes two messages. At 10 he sends the start and done becomes 14.5; until then he only waits. On
// the first turn after that he sends the break-up and done returns to 0, so he begins again if the
// explosive is still there. True means that he is busy.
bool Canyon::WorkOnC4(MadeUpPlayer& player) {
    constexpr float kReach = 200;
    constexpr double kWorkTime = 4.5;  // seconds
    const std::optional<LTVector> place = FindC4();
    if (!place || !CaresForC4(player) || !IsNear(player, *place, kReach)) return false;
    double& done = m_C4.done[player.Slot()];
    if (done != 0 && player.Time() < done) return true;
    player.Say(done == 0 ? MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_START
                         : MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4,
               MonsterNotice{.m_nAIIndex = m_C4.owner});
    done = done == 0 ? player.Time() + kWorkTime : 0;
    return true;
}

bool Canyon::Act(MadeUpPlayer& player) {
    // Work on the explosive comes first and shuts out everything below, even the report of a
    // landing, until it is over.
    if (WorkOnC4(player)) return true;
    m_CarePackages.Touch(player);
    Jumper& jumper = m_Jumpers[player.Slot()];
    if (jumper.landed != 0 && player.Time() >= jumper.landed) {
        // 0 means that he doesn't fly, so the landing is reported once.
        jumper.landed = 0;
        player.Say(MSG_CS_JUMPSTAND_END, GAMEPROTO_CS_JUMPSTAND_END{.m_hStand = m_hUsed});
    }
    const GameObject* const stand = FindStand();
    if (stand && IsNear(player, stand->position) && player.Time() >= jumper.next) {
        // He asks at most once a second. The flight itself begins only when the server's answer
        // reaches Hear.
        jumper.next = player.Time() + 1;
        player.Say(MSG_CS_JUMPSTAND_TRY_USE, GAMEPROTO_CS_JUMPSTAND_TRY_USE{.m_hStand = stand->handle});
    }
    return Tower::Act(player);
}

/// One of them looks after stands, another one after packages. Without monsters they wait for the next ones.
std::optional<Errand> Canyon::ChooseErrand(MadeUpPlayer& player) {
    // Duties come before monsters: a player with one goes to Tower's errand only when there is
    // nothing to look after.
    if (const GameObject* const stand = FindStand(); stand && player.Slot() % 5 == 0) return Errand{stand->position};
    if (const auto box = m_CarePackages.Find(player); box && player.Slot() % 5 == 1) return Errand{*box};
    if (const auto explosive = FindC4(); explosive && CaresForC4(player)) return Errand{*explosive};
    if (const auto monster = Tower::ChooseErrand(player)) return monster;
    const auto line = FindPlace("Line" + std::to_string(m_nStage));
    // Players wait side by side, 200 units apart: slot 0 at -2000 from the line's centre, slot 10
    // at 0, slot 15 at 1000. Without a line for the stage there is no errand.
    return line ? std::optional(Errand{*line + LTVector{player.Slot() * 200.0f - 2000, 0, 0}}) : std::nullopt;
}

}  // namespace host
