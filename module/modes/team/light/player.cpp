/*
 * Measures by the server's clock how long a player has been defusing, and holds back a success
 * that the client reports too early. An accepted request notes the start, and a cancelled defusal
 * or a respawn forgets it. The base class hears of the success only once the time has passed.
 */
#include "modes/team/light/player.h"

#include "character/achievements.h"
#include "character/lookups.h"
#include "data/basic_player_info.h"
#include "data/character_type.h"
#include "data/item_bute.h"
#include "equipment/explosive.h"
#include "modes/team/light_team_match.h"
#include "shell/class_registration.h"

#include <algorithm>

REGISTER_CLASS(GamePlayer_LightTeamMatch);

namespace {

// Seconds that the client may be ahead of the server.
constexpr float kTolerance = 2;
constexpr float kToleranceWithKit = 1;

}  // namespace

void GamePlayer_LightTeamMatch::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    CPlayerObj::Respawn(nano, option, respawnCode);
    m_DefuseStart.reset();
}

// The base class decides first, so a refused request leaves the noted start as it was.
bool GamePlayer_LightTeamMatch::OnReqCanDefuseC4() {
    if (!CPlayerObj::OnReqCanDefuseC4()) return false;
    m_DefuseStart = g_pServer->Milliseconds();
    return true;
}

void GamePlayer_LightTeamMatch::OnCancelDefuseC4() {
    m_DefuseStart.reset();
    CPlayerObj::OnCancelDefuseC4();
}

// The check uses up the start when it passes, so it must run once for each report, and before the
// base class acts.
bool GamePlayer_LightTeamMatch::OnDefuseC4Success() { return IsDefuseTimeElapsed() && CPlayerObj::OnDefuseC4Success(); }

bool GamePlayer_LightTeamMatch::IsDefusing() const {
    return g_pExplosive && g_pExplosive->m_fTimer > 0 && g_pExplosive->IsDefusingUser(tCharacterIndex);
}

bool GamePlayer_LightTeamMatch::IsDefuseTimeElapsed() {
    const CharacterTypeBute* const type = GetCharacterTypeOfUser(GetPresentUser(tCharacterIndex));
    const BasicPlayerInfoBute* const body =
        type ? GetBasicPlayerInfoBute(type->ClientBasicPlayerInfoButeType) : nullptr;
    if (!body || !m_DefuseStart || !IsDefusing()) return false;

    // The shortest time counts. With a defuse time of 10 and a kit worth 5, no kit gives 10 - 2 =
    // 8 and the kit 10 - 5 - 1 = 4, so 4 seconds are required before the achievement bonus is
    // applied.
    float required = body->C4DefuseTime - kTolerance;
    for (const ItemUse kind : {kUseBombKit, kUseDefuseKit})
        if (const ItemBute* const kit = GetInventoryItemBute(kind))
            required =
                std::min(required, body->C4DefuseTime - static_cast<float>(kit->GetEffectValue()) - kToleranceWithKit);
    required = ApplyStatBonusByType(*m_pAchieve, kAchieveBombTime, required);
    if (required > (g_pServer->Milliseconds() - *m_DefuseStart) / 1000.0) return false;
    m_DefuseStart.reset();
    return true;
}

bool IsLastOneManThreeKill(const CCharacter* character) {
    const auto* const player = dynamic_cast<const GamePlayer_LightTeamMatch*>(character);
    return player && player->IsLastOneManThreeKill();
}
