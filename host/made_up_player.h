// A client without a person: it plays as somebody would, and says so to the server in real messages.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "host/client_tables.h"
#include "host/slow_line.h"
#include "host/walking_map.h"
#include "protocol/message_class.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <string_view>
#include <vector>

class HeadlessEngine;
struct ClientHit;
struct GAMEPROTO_CS_CLIENTFIRE;

namespace host {

class MadeUpPlayer;
class ModePlay;

/// What a client hears. The fields alone: the check byte of some messages needs the match's secret.
template <class Message>
Message Read(MessageReader& message) {
    Message read;
    FieldReader fields(message);
    read.Fields(fields);
    return read;
}

/// Whether it has the client's running count of its messages.
template <class Self, Check kCheck>
constexpr bool IsCounted(const MessageClass<Self, true, kCheck>*) {
    return true;
}
constexpr bool IsCounted(const void*) { return false; }

/// Whom players fight beside each other, if their mode puts him here.
struct Monster {
    HOBJECT object;
    int team = -1;     ///< whose players leave him alone
    int aiIndex = -1;  ///< what the server calls him, if it is no structure
    std::string name = "a monster";
};

/// What all of them see of the match.
struct Playground {
    HeadlessEngine& engine;
    std::map<int, ClientWeapon> weapons;
    std::map<int, std::string> monsterNames;  ///< by kind
    int gameType = 0;
    int mapKind = 0;
    bool countsKills = false;         ///< not rounds, for the score of the teams
    std::unique_ptr<WalkingMap> map;  ///< once the first one has been put somewhere
    std::vector<std::unique_ptr<MadeUpPlayer>> players;
    std::vector<Monster> monsters;
    bool isRoundRunning = false;
    std::mt19937 random{1};
    SlowLine line;                               ///< on which all of them talk to the server
    std::function<void(std::string_view)> tell;  ///< a line for each thing that happens
    std::unique_ptr<ModePlay> mode;              ///< the last, since it takes its monsters along when it goes

    bool IsEverybodyForHimself() const {
        return HasTrait(gameType, kIsArcadeFreeForAll) || IsOneOf(gameType, kGameTypeDeathMatch, kGameTypeKings);
    }
    /// True so many times in a hundred.
    bool Chance(int percent) { return static_cast<int>(random() % 100) < percent; }
    const ClientWeapon& Weapon(int id) const;
    // Null for nobody, whose name is "nobody".
    const MadeUpPlayer* InSlot(int slot) const;
    const MadeUpPlayer* WithObject(HOBJECT object) const;
    std::string NameOf(int slot) const;
    std::string NameOf(HOBJECT object) const;
    std::string NameOfKind(int kind) const;                  ///< of a monster, with its article unless it has a capital
    std::optional<LTVector> MiddleOf(HOBJECT target) const;  ///< none for the dead

    void AddMonster(const Monster& monster);  ///< who comes late hears of it alone: for the others nothing changes
    void ForgetMonster(int aiIndex);
    void ForgetMonster(HOBJECT object);
};

std::string WithArticle(const std::string& name);  ///< "a" or "an"

/// What an explosion does in its middle, and how far it reaches.
struct Blast {
    std::uint16_t weapon = 0;
    float damage = 0;
    float radius = 0;       ///< cm
    std::uint8_t type = 4;  ///< of damage: an explosion
};

struct Person {
    std::string name;
    std::string introduction;  ///< what his client says to the engine
    std::uint8_t slot = kNoPlayer;
    int team = 0;
    bool lacksWeapons = false;  ///< the match file has no word about them
};

class MadeUpPlayer {
public:
    static constexpr std::uint8_t kUpperBody = 1, kLegs = 2;  ///< what an animation moves

    MadeUpPlayer(Playground& ground, Person person) : m_Ground(ground), m_Person(std::move(person)) {}

    bool Enter();
    bool Connect();  ///< and no more, as if he still loaded the level
    void Leave();
    bool WasThrownOut() const;

    void Hear(std::uint32_t number, MessageReader message);  ///< what the server has sent to him or to all
    void Play(float seconds);                                ///< since the last time
    void SufferExplosion(const LTVector& centre, std::uint16_t weapon, std::uint8_t thrower);
    void SufferBlast(const LTVector& centre, const Blast& blast, std::uint8_t thrower);
    void ReportBlast(const Monster& victim, const LTVector& centre, const Blast& blast);  ///< of his own

    const Person& Who() const { return m_Person; }
    std::uint8_t Slot() const { return m_Person.slot; }
    HCLIENT Client() const { return m_hClient; }
    bool IsInside() const { return m_bInside; }
    bool IsAlive() const { return m_bInside && m_bAlive; }
    double Time() const { return m_fTime; }           ///< seconds that he has played
    const LTVector& Feet() const { return m_vFeet; }  ///< on the ground, also below somebody who jumps
    LTVector Middle() const { return m_vFeet + LTVector{0, 90 + m_fHeight, 0}; }
    LTVector Eyes() const { return m_vFeet + LTVector{0, 150 + m_fHeight, 0}; }
    HOBJECT Object() const;

    std::uint16_t WeaponIn(int slot) const { return m_Weapons[slot]; }
    HOBJECT Target() const { return m_hTarget; }  ///< null for none
    const LTVector& TargetPlace() const { return m_vTarget; }
    void ShootTarget();  ///< once, with what he has in hand

    bool HasWeapon(int slot) const { return m_Weapons[slot] != kNoWeapon; }
    /// One that the server has told him of.
    bool HasAnyWeapon(std::initializer_list<int> slots) const;
    void TakeWeapon(int slot);  ///< of the belt, if there is one
    void Animate(const char* animation, std::uint8_t tracker);

    template <class Message>
    void Say(std::uint32_t number, Message message) {
        if constexpr (IsCounted(static_cast<const Message*>(nullptr))) message.m_nSequence = ++m_nSequence;
        Send(Pack(static_cast<MessageNumber>(number), message));
    }

    void Say(MessageNumber number) { Send(Pack(number)); }  ///< one that has nothing more to say
    void Say(const MessageWriter& message) { Send(message); }

    void StandAt(const LTVector& feet);  ///< and tells the server
    // Times as fast as usual, as the server has told him: until something else is said, and for a while.
    void SetPace(float pace) { m_fPace = pace; }
    void SetBoost(float boost) { m_fBoost = boost; }
    /// The level carries him along these points, and meanwhile he does nothing else.
    void Ride(std::vector<LTVector> way, double seconds);
    bool IsRiding() const { return m_fTime < m_fRideEnd; }

protected:
    GAMEPROTO_CS_CLIENTFIRE Aim(int bullets) const;  ///< a shot that hits nothing

    Playground& m_Ground;

private:
    static constexpr int kSlots = 8;
    static constexpr int kEmptyGun = -1;

    void Send(const MessageWriter& message);
    void Report();
    double ReportInterval() const;
    void MoveInAir(float seconds);
    bool HasRoomToJump() const;
    bool IsDucking() const { return m_fTime < m_fDuckEnd; }
    LTVector PlaceOnRide() const;
    float Pitch() const;
    float Yaw() const;  ///< goes on from where it was, without a jump at half a turn
    void Walk(const LTVector& goal, float seconds);
    LTVector ChooseGoal();
    LTVector Wander();
    HOBJECT FindTarget() const;
    bool Sees(HOBJECT target, const LTVector& middle) const;
    bool IsReloading();
    const ClientWeapon& InHand() const { return m_Ground.Weapon(m_Weapons[m_nSlot]); }
    bool HasGun(int slot) const { return HasWeapon(slot) && m_Reserves[slot] != kEmptyGun; }
    void FillGun(int slot);
    void Fight();
    ClientHit HitAnywhere() const;
    void Shoot(float distance);
    void Strike(float distance);
    void Throw();

    const Person m_Person;
    HCLIENT m_hClient;
    bool m_bInside = false;
    bool m_bAlive = false;
    std::uint8_t m_nSequence = 0;

    LTVector m_vFeet;
    LTVector m_vVelocity;
    LTVector m_vLook{0, 0, 1};
    float m_fToldPitch = 0, m_fToldYaw = 0;  ///< where he looked when he last told the server
    LTVector m_vGoal, m_vStep;
    const char* m_pGait = "";
    float m_fPace = 1, m_fBoost = 1;
    float m_fHeight = 0, m_fRise = 0;  ///< of his jump: above the ground, and upwards in a second
    double m_fNextJump = 0, m_fDuckBegin = 0, m_fDuckEnd = 0;
    std::vector<LTVector> m_Ride;
    double m_fRideBegin = 0, m_fRideEnd = 0;
    double m_fTime = 0;
    double m_fReported = 0;  ///< when he has last told where he is

    std::array<std::uint16_t, kSlots> m_Weapons{};
    int m_nSlot = 0;
    int m_nClip = 0, m_nReserve = 0;
    std::array<int, kSlots> m_Reserves{};  ///< rounds for each gun besides those in it, or kEmptyGun
    HOBJECT m_hTarget;
    LTVector m_vTarget;  ///< his middle
    // The times at which he can do something again, or will have finished it.
    double m_fNextLook = 0, m_fNextShot = 0, m_fReloaded = 0, m_fNextGoal = 0, m_fNextStep = 0;
    double m_fHandsBusy = 0;  ///< since when he has reloaded or changed his weapon
    bool m_bReloading = false;
    std::array<double, kSlots> m_LastShots{};  ///< of each weapon
};

}  // namespace host
