// Monsters that are made in advance and come later. Until then they wait far outside the level, where they neither
// think nor age.
//
// Whoever makes a monster himself parks it with `Park`. A new spawn wakes it by itself (`AIServerObjectEx::OnSpawn`);
// who only moves it into the level calls `Wake`.
#pragma once

#include "ai/records.h"
#include "engine/types.h"

#include <span>
#include <vector>

class AIServerObject;

void Park(AIServerObject& monster);  ///< any one that has been spawned; whatever movement it had is over
void Wake(AIServerObject& monster);  ///< it thinks and ages from now on, wherever it stands

/// By a control row. Null when there is none to have, and for a skill of one that is made to be parked itself.
AIServerObject* ParkMonster(const AICreateRecordPtr& row);
bool IsParked(const AIServerObject& monster);
/// False when no jump leads there: it stays where it is.
bool ThrowParkedMonster(AIServerObject& monster, const LTVector& from, const LTVector& to, const LTRotation& rotation,
                        float timeRate, float degrees);
/// Straight there, and it walks on from where it lands.
void FlyParkedMonster(AIServerObject& monster, const LTVector& from, const LTVector& to, float speed);
bool IsStillFlying(const AIServerObject& monster);
void KillForSkill(AIServerObject& monster);  ///< it counts for the level's goal

/// Monsters of a skill. They may die, or become others, at any time.
class SkillMonsters {
public:
    void Add(const AIServerObject& monster);
    void Clear() { m_Entries.clear(); }

    // Null for none. The dead leave the list by themselves.

    AIServerObject* TakeFirst(bool (*fits)(const AIServerObject&) = nullptr);
    AIServerObject* Take(int aiIndex);

    int GetCount();
    int CopyIndices(std::span<int> indices);  ///< answers how many there were place for

private:
    struct Entry {
        AIServerObject* Find() const;

        int index;
        HOBJECT object;
    };
    void DropDead();

    std::vector<Entry> m_Entries;
};

class ParkedMonsters : public SkillMonsters {
public:
    /// At the set-up of the skill. Who is made to be parked parks nobody, his whole life long.
    void Open(const AIServerObject* owner);
    /// By its row for the level that is played.
    bool Park(int objectTypeId);
    bool Park(const AICreateRecordPtr& row);
    void TakeBack();  ///< alive: none counts for the level's goal

private:
    bool m_bOpen = false;
};

/// What a row asks for, within reason.
int LimitParkedCount(int count);
