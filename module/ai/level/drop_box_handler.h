// The supply boxes of the AI maps. One object; only some maps have it. Modes put derived ones in its place.
#pragma once

#include "shell/numbers.h"
#include "world/level_object.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

class CCharacter;
class CPlayerObj;
struct GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX;
struct SpecialWeaponSource;

enum BoxKind : std::uint32_t {
    kBoxNone = 0,
    kBoxMainWeapon = 1,
    kBoxSubWeapon = 2,
    kBoxHpCapsule = 3,
    kBoxAmmo = 4,
    kBoxGrenade = 5,
    kBoxHeal = 6,
    kBoxRandom = 7,  ///< one of those before it, drawn at each touch
    kBoxSpecialWeapon = 8,
    kBoxAirStrike = 9,
    kBoxOfMode = 10,  ///< only modes have some, and say what is in them
};

/// Boxes that are still to come.
struct BoxGroup {
    struct Spot {
        HOBJECT object;  ///< a GameStartPoint
        std::string name;
    };

    int level = 0;
    int spawnTime = 0;  ///< seconds of the level; -1: only an event brings them
    int count = 0;
    std::vector<Spot> spots;  ///< that are left
    std::vector<BoxKind> kinds;
    std::vector<int> mainWeapons;
    std::vector<int> subWeapons;
    std::vector<int> grenades;
    std::vector<int> specials;  ///< special weapons, or the two values of an air strike
    float valueA = 1;
    float valueB = 0;
    std::uint32_t extra1 = 0, extra2 = 0;
    std::uint32_t eventKey = 0;
};

/// A box that stands in the level.
struct DropBoxRecord {
    std::uint32_t id = 0;
    HOBJECT spot;
    BoxKind kind = kBoxNone;
    std::uint16_t itemId = kNoWeapon;  ///< of a weapon
    float valueA = 1;
    float valueB = 0;
    std::uint8_t specialId = 0;
    int airStrikeA = 0, airStrikeB = 0;  ///< damage to a boss, score
    std::uint32_t spawnStamp = 0;        ///< milliseconds; only of special weapons and boxes of modes
};

class AIDropBoxHandler : public LevelObject {
public:
    AIDropBoxHandler();
    ~AIDropBoxHandler() override;

    /// The box's kind, 0 when the player can't have it. `removeOnly`: it has been destroyed, and gives nothing.
    virtual std::uint32_t OnBoxPickedUp(std::uint32_t boxId, std::uint8_t player, bool removeOnly);
    virtual void Update();  ///< once a second
    virtual void SpawnBoxGroup(BoxGroup& group);
    virtual void RegisterSpecialWeaponBox(std::uint32_t boxId, const std::string& place,
                                          const SpecialWeaponSource& weapon);
    virtual void ShiftGroupTimes(int level);
    virtual void RemoveSpecialBoxes();
    virtual void ApplySpecialBox(CPlayerObj* player, const GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX& touch);  ///< kBoxOfMode

    void LoadBoxGroups();  ///< at a round start, unless some of the last one are still to come
    void SpawnGroupsByKey(std::uint32_t key);
    void SendBoxesToClient(HCLIENT client, bool joinedLate) const;
    LTVector GetBoxSpotPosition(std::uint32_t boxId) const;  ///< the zero vector for an unknown box
    void RemoveAllBoxes();                                   ///< before this object goes

protected:
    virtual bool HasShareIn(std::uint32_t boxId, const CCharacter* player) const { return true; }
    void SendBoxRespawn(const DropBoxRecord& box, HCLIENT client, bool joinedLate) const;
    /// To everybody, or to that player alone.
    void SendDestroyBox(const DropBoxRecord& box, std::uint8_t player, bool toAll) const;
    void RemoveBox(std::uint32_t boxId, std::uint8_t player);  ///< and frees its spot

    std::vector<BoxGroup> m_Groups;
    std::map<std::uint32_t, DropBoxRecord> m_Boxes;  ///< by their ids

private:
    void OnInitialUpdate() override;
    void OnUpdate() override;
    template <class Test>
    void SpawnGroups(Test isDue);
    void PlaceBox(const BoxGroup& group, const BoxGroup::Spot& spot);
    HOBJECT TakeAway(std::uint32_t boxId, std::uint8_t player);  ///< answers its spot, which stays as it is

    std::vector<HOBJECT> m_LeftSpots;  ///< of special boxes that nobody has taken; free once this object goes
};

AIDropBoxHandler* GetDropBoxHandler();  ///< null where the map has none

void SendBoxTouchRefused(std::uint8_t player);  ///< for all kinds of supply boxes
