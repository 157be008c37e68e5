/*
 * Flies a run straight across the level above the target, from one team's end object to the
 * other's, leaving the movement to the base class. Without both objects StartRun gives up before
 * StartWaiting. Once the base class is finished, Update ends the rule's bomb scene.
 */
#include "modes/arcade/tagging/bomber.h"

#include "modes/arcade/tagging/rule.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/utils.h"

namespace {

constexpr float kHeight = 3000;
constexpr const char* kEnds[] = {"WorldEndPoint0", "WorldEndPoint1"};  // of the level; where each team's come from

}  // namespace

void FighterBomberTM2::StartRun(std::uint8_t team, const LTVector& target) {
    m_eKind = BomberKind::Tagging;
    m_nTeam = team == 1 ? 1 : 0;
    m_vTarget = target;
    LTVector ends[2];
    for (int i = 0; i < 2; ++i) {
        if (!g_pServer->GetPosition(FindFirstObject(kEnds[i]), ends[i]))
            return PrintLog(PrintLevel::Information, "Bombers need an object \"%s\"", kEnds[i]);
        // Only z comes from the level: target.x 500 and an end at z -8000 give (500, 3000, -8000).
        ends[i].x = target.x;
        ends[i].y = kHeight;
    }
    m_vStart = ends[m_nTeam];
    m_vEnd = ends[1 - m_nTeam];
    ReadScript();
    m_fRadius = 1000;
    m_nEffectTime = 4000;
    m_nFlightTime = GetFlightTime(m_vStart, m_vEnd);
    StartWaiting();
}

void FighterBomberTM2::Update() {
    FighterBomber::Update();
    if (m_bFinished) GameRule_TM2::GetInstance().EndBombScene();
}

/// Also called once when all is over.
void FighterBomberTM2::ApplyOwnDamage() {
    if (m_eState != State::Ending) SendBoom();
}
