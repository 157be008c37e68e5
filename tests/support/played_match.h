// Real clients in a real match: the server application orders it, they enter, and say by messages what they do.
//
//     #include "player/player_obj.h"
//     #include "protocol/combat.h"
//     #include "protocol/player_motion.h"
//     #include "tests/support/played_match.h"
//
//     struct Sprint : PlayedMatch {};
//     TEST_F(Sprint, IsToldToTheOthers) {
//         Begin();  // a bomb match of two against two, who all live
//         MatchClient& anna = At(0), &ben = At(8);
//         anna.Say(MSG_CS_REQ_SPRINT, GAMEPROTO_CS_REQ_SPRINT{});
//         EXPECT_EQ(ben.Heard<GAMEPROTO_SC_RES_SPRINT>(MSG_SC_RES_SPRINT).size(), 1u);
//         Run(4), anna.Shoot(ben, 40);  // at first nothing hurts
//         EXPECT_EQ(ben.Character().m_nHealth, 60);
//     }
#pragma once

#include "host/made_up_player.h"
#include "host/server_app.h"
#include "protocol/game_end.h"
#include "protocol/presence.h"
#include "tests/support/match_fixture.h"

#include <functional>
#include <set>
#include <source_location>

class CPlayerObj;

/// Answers what a client has to answer, and does else what the test says: MadeUpPlayer has more that he can do.
class MatchClient : public host::MadeUpPlayer {
public:
    using MadeUpPlayer::MadeUpPlayer;

    /// Since ForgetMessages.
    template <class Message>
    std::vector<Message> Heard(std::uint32_t number) const {
        std::vector<Message> messages;
        for (MessageReader reader : FindHeard(m_Ground.engine, Client(), number))
            messages.push_back(host::Read<Message>(reader));
        return messages;
    }
    std::size_t CountHeard(std::uint32_t number) const;

    void FinishLoading() { Say(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}); }
    /// With the weapon in hand. `node` is a part of the body: 2 is the head, 4 the chest.
    void Shoot(const MatchClient& target, int damage, std::uint32_t node = 4);
    void ShootObject(HOBJECT target, int damage, std::uint32_t node = 0);

    void AskForRope(bool start);                ///< false lets it go
    void AskForAmmunition(bool isDone = true);  ///< at a supply site; false says that he begins
    void Command(std::string_view line);        ///< as in "/ct minigame 1", which test rooms obey

    CPlayerObj& Character() const;  ///< his object in the module
};

class PlayedMatch : public MatchFixture {
protected:
    PlayedMatch();
    ~PlayedMatch() override;

    /// Answers when the round runs and everybody lives, on an open field with the objects that are written as
    /// host/level_file.h says. A room without users gets those of the slots 0, 1, 8 and 9. `map` is one of the
    /// sample's, 0 the one of the game type.
    void Begin(host::Room room = {}, std::string_view objects = {}, int map = 0);
    /// The round goes on on another server, which one of them reaches a second before the others. Answers when
    /// everybody lives there; what they have heard isn't forgotten.
    void Move();
    /// They have a rifle, a pistol, a knife and a grenade of the sample.
    static std::map<int, host::RoomUser> Users(std::initializer_list<int> slots);
    void Run(float seconds);
    /// `seconds` are the most that it may take. A failure names the caller's line.
    void RunUntil(const std::function<bool()>& isDone, float seconds = 60,
                  std::source_location where = std::source_location::current());
    void Kill(MatchClient& killer, MatchClient& victim);  ///< with the weapon in hand
    void ForgetMessages();
    GameEndImage RunToReport();  ///< to the server application; there must be exactly one

    MatchClient& At(int slot) const;

    host::Room room;
    int subType = 0;              ///< of the rule: 7 for the hard form of a defence map
    std::set<int> loading, away;  ///< slots of those who aren't ready when the match begins, or not even connected

private:
    void OrderMatch();
    void EnterRound();
    void Listen();

    host::Playground m_Ground{.engine = engine};
    std::int16_t m_nMap = 0;
    std::size_t m_nHeard = 0;
};
