// The rule of the BattleShip map, as far as its monsters need it.
#include "modes/ai2/battleship/rule.h"

#include "ai/skills/parked_monsters.h"
#include "modes/ai2/server_object.h"
#include "modes/mode_rules.h"
#include "script/script_host.h"
#include "shell/math.h"

// An explicit specialization, so a request for the rule object of this type ends up here. The
// static is built on the first call and shared by later ones.
template <>
[[gnu::weak]] GameRule& RuleObject<CGameRule_AI2BattleShip>() {
    static CGameRule_AI2BattleShip rule;
    return rule;
}

[[gnu::weak]] AI2ServerObject* CGameRule_AI2BattleShip::CreateAI2Object(const std::string& kind,
                                                                        const LTVector& direction) {
    AI2ServerObject* const monster = PrepareMonster(kind, false);
    if (!monster) return nullptr;
    // Spawned at -20000 on each axis with team 0, then queued and parked, so the caller gets a
    // monster that is still to be placed.
    monster->OnSpawn({-20000, -20000, -20000}, MakeRotationFromForwardUp(direction), 0);
    QueueMonster(*monster);
    Park(*monster);
    return monster;
}

[[gnu::weak]] void CGameRule_AI2BattleShip::SpawnAtStartPoints(const std::string& kind, HOBJECT leader, int count) {
    int team = 0;
    // The key is the kind followed by the team index suffix, so each kind can have its own team.
    ReadScriptValues({{kind + GetKeys().teamIndex, &team, 0}});
    for (int i = 0; i < count; ++i) {
        MonsterPlace place;
        // The place is picked first, so no monster is prepared without one. Either failure ends
        // the loop: if the fourth pick of five fails, three monsters stay spawned.
        AI2ServerObject* const monster =
            m_StartPoints.PickStartPoint(team, place) ? PrepareMonster(kind, true) : nullptr;
        if (!monster) return;
        monster->OnSpawn(place.position, place.rotation, team);
        monster->m_hLeader = leader;
        QueueMonster(*monster);
    }
}

[[gnu::weak]] void CGameRule_AI2BattleShip::StartBulletTime() {}
