// How a character becomes a mutant, a hero or the human boss, and what makes a mutant grow.

#include "character/find_character.h"
#include "character/nano_steps.h"
#include "cheat/checks.h"
#include "data/nano_character_bute.h"
#include "player/player_obj.h"
#include "protocol/nano.h"
#include "protocol/roles.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "world/rappel_area.h"

#include <algorithm>
#include <array>

namespace {

constexpr int kLeastNanoHealth = 2000;  // kGameTypeNano, and without a table
constexpr int kUsualDrain = 500;
constexpr float kFatalDamage = 10000;
constexpr int kDamageForKill = 1000;
constexpr float kRestRadius = 100;  // cm, in which health comes back

bool IsHealthFromTable() {
    return IsZeda4GameType(GetGameType()) || (GetGameType() == kGameTypeNano3 && GetRoomInfo()->pNano3HPTable);
}

/// A boss comes back as it was.
void RestoreBoss(CCharacter& boss) {
    boss.m_nNanoParamA = std::max(boss.m_nSavedNanoParamA, 0);
    boss.m_nHealth = boss.m_nHealthCeiling = boss.m_nSavedHealthCeiling;
}

void TellAboutGrowth(CCharacter& nano) {
    if (GetGameType() == kGameTypeNano3)
        nano.SendNano3NanoStep();
    else
        nano.SendNanoPoint();
}

void TellAboutSkill(CCharacter& nano, std::uint8_t infector) {
    const NanoCharacterBute* const form = GetNanoCharacterBute(nano.m_nNanoCharacterId);
    // In kGameTypeNano3 the form's skill decides; elsewhere only a mutant that nobody infected is
    // told.
    const bool isTold =
        GetGameType() == kGameTypeNano3 ? form && form->NanoSkill != kSilentSkill : infector == kNoPlayer;
    if (isTold) nano.SendNanoAbilityAndSkill(nano.m_nNanoCharacterId);
}

/// The points that count in a game type, and where they make the mutant rise.
struct Growth {
    // A pointer to the member lets OnAbsorbDeadNano read and raise whichever points count, with
    // the same code for each game type.
    int CCharacter::*m_pPoints;
    std::array<int, 2> m_Steps;
};

std::optional<Growth> GetGrowth() {
    switch (GetGameType()) {
        case kGameTypeNano:
        case kGameTypeZeda4Expansion:
        // The steps match the points that SetNanoKind gives: the second form starts at 2 and the
        // third at 5, or at 5 and 10 for the B points.
        case kGameTypeZeda4: return Growth{&CCharacter::m_nNanoParamA, {2, 5}};
        case kGameTypeNano3: return Growth{&CCharacter::m_nNanoParamB, {5, 10}};
        default: return {};
    }
}

int GetGain(const CCharacter& nano, bool absorbed, bool byDamage) {
    const NanoSettings& room = GetRoomInfo()->tNano;
    // Damage comes first: a step of damage is worth one point, whatever the room's settings say.
    if (byDamage) return 1;
    if (absorbed) return room.nAbsorbGain;
    return nano.HasSpecialWeaponLevel() ? room.nLifeGain : room.nGain;
}

}  // namespace

// Form and health ceiling are read from the character, so both must be set before this call.
void AnnounceNano(CCharacter& nano, std::uint8_t infector, int gameType) {
    GAMEPROTO_SC_NANOGHOST_INDEX notice{.m_nPlayer = nano.tCharacterIndex,
                                        .m_nInfector = infector,
                                        .m_nNanoId = static_cast<std::uint8_t>(nano.m_nNanoCharacterId),
                                        .m_nMaxHealth = static_cast<std::uint16_t>(nano.m_nHealthCeiling),
                                        .m_nGameType = gameType};
    g_pServer->SendToAllClients(Pack(MSG_SC_NANOGHOST_INDEX, notice), Delivery::Guaranteed);
    if (GetGameType() == kGameTypeNano3) nano.SendNanoMaxHp();
    nano.FillExtraArmor();
}

// Sets health and ceiling for a mutant. One that changes for the first time gets the health passed
// in; one that comes back in a mode with table health gets m_nReentryHealth, and a returning boss
// in the Zeda4 modes gets its saved values instead.
void SetNanoHealth(CCharacter& character, int health, int nanoId) {
    const int type = GetGameType();
    const NanoSettings& room = GetRoomInfo()->tNano;
    const bool fromTable = IsHealthFromTable();
    const bool comesBack = fromTable && character.m_bNanoHealthSet;
    if (comesBack && IsZeda4GameType(type) && IsBossNano(nanoId)) return RestoreBoss(character);

    // The old ceiling is kept because the lines below overwrite it, and it is the first fallback
    // if no positive health results.
    const int ceiling = character.m_nHealthCeiling;
    // This has to be read together with the next line: in kGameTypeNano a health of -1 becomes
    // 2000 here, so the saved ceiling is used only in other modes.
    if (type == kGameTypeNano) health = std::max(health, kLeastNanoHealth);
    if (health == -1) health = character.m_nSavedHealthCeiling;
    character.m_nHealth = character.m_nHealthCeiling = comesBack ? character.m_nReentryHealth : health;
    if (fromTable) ApplyNanoHealth(character, nanoId, comesBack);
    if (character.m_nHealth <= 0) character.m_nHealth = ceiling > 0 ? ceiling : kLeastNanoHealth;
    // Whoever comes back starts with full health, at whatever value the steps above arrived at.
    if (comesBack || character.m_nHealthCeiling <= 0) character.m_nHealthCeiling = character.m_nHealth;

    const bool grows = comesBack ? type == kGameTypeNano3 && room.bGrowth : fromTable || type == kGameTypeNano;
    // The health for the next return is worked out in advance. With a factor of 0.5 and a ceiling
    // of 4000, m_nReentryHealth becomes 2000.
    if (grows) character.m_nReentryHealth = TruncateToInt32(double{room.fReentryFactor} * character.m_nHealthCeiling);
    if (!comesBack && IsZeda4GameType(type)) character.SaveHealthCeiling();
}

void ResetMoveChecks(CCharacter& character) {
    auto* const player = dynamic_cast<CPlayerObj*>(&character);
    if (!player || !player->IsPlayingPerson()) return;
    HackMoveSpeed::Reset(player);
    HackAnim::Reset(player);
}

// Turns the character into a mutant. Health and form are set before AnnounceNano, which sends
// them, and the growth points before TellAboutGrowth.
void CCharacter::BecomeNano(int health, int nanoId, std::uint8_t infector, bool notify, int gameType) {
    const int type = GetGameType();
    const bool returnsAsBoss = IsZeda4GameType(type) && m_bNanoHealthSet && IsBossNano(nanoId);
    ReturnSpecialWeapon();
    SetNanoHealth(*this, health, nanoId);
    if (IsZeda4GameType(type) && IsBossNano(nanoId) && g_pRoundMgr) g_pRoundMgr->m_bSpecialNano = true;

    m_bNano = true;
    m_bHero = false;
    m_bEveOfDeath = false;
    m_tNanoTimer = {};
    m_nNanoCharacterId = nanoId;
    if (notify) AnnounceNano(*this, infector, gameType);
    // SetNanoHealth has already restored the points of a returning boss, and SetNanoKind would
    // overwrite them with those of its form.
    if (returnsAsBoss)
        m_bNanoParamSet = true;
    else
        SetNanoKind(nanoId);
    TellAboutGrowth(*this);
    TellAboutSkill(*this, infector);

    // Set only now, because SetNanoHealth and returnsAsBoss need the old value to tell a first
    // change from a return.
    if (type == kGameTypeNano3 || IsZeda4GameType(type)) m_bNanoHealthSet = true;
    ResetMoveChecks(*this);
    m_bAltWeapon = false;
    if (type == kGameTypeZeda4Expansion) LetRopeGo(*this);
}

void CCharacter::OnAbsorbDeadNano(bool absorbed, bool byDamage) {
    const std::optional<Growth> growth = GetGrowth();
    if (!growth || !m_bNanoParamSet || !g_pRoundMgr || g_pRoundMgr->IsBetweenRounds()) return;
    const auto [points, steps] = *growth;
    const int before = this->*points;
    // At the last step growth is over, and further gains are ignored.
    if (before >= steps.back()) return;

    const int gain = GetGain(*this, absorbed, byDamage);
    m_nNanoParamA = CappedSum(m_nNanoParamA, gain);
    m_nNanoParamB = CappedSum(m_nNanoParamB, gain);
    // Only the points that count are held at the last step. In kGameTypeNano, one point and a gain
    // of 5 make 6, cut to 5; that passes both 2 and 5, so the stage advances twice. The loop
    // compares local copies, because AdvanceNanoStage may change the members.
    const int after = this->*points = std::min(this->*points, steps.back());
    for (const int step : steps)
        if (before < step && after >= step) AdvanceNanoStage();
    TellAboutGrowth(*this);
}

void CCharacter::DrainNanoHealth(int /*skill*/) {
    if (!m_bNano) return;
    const HostRow row = IsZeda4GameType(GetGameType()) ? GetNanoRow(*this) : HostRow{};
    DrainHealth(*this, row ? row.Int("drain") : kUsualDrain);
}

void DrainHealth(CCharacter& character, int amount) {
    // Health equal to the amount is already too little: 500 left and a drain of 500 lead to the
    // fatal hit. Death thus comes by a damage message and not by a health of 0.
    if (character.m_nHealth > amount)
        character.m_nHealth = CappedSum(character.m_nHealth, -std::int64_t{amount});
    else
        DamageStruct{.m_fDamageAmount = kFatalDamage}.Send({}, character.m_hObject);
}

void CCharacter::BecomeHumanBoss(int /*health*/) {
    if (m_bHumanBoss) return;
    m_bNano = false;
    m_bNanoHealthSet = false;
    // Without a row the character still stops being a mutant, but keeps its health and weapons and
    // doesn't become the boss.
    if (const HostRow row = GetHumanBossRow()) {
        m_nHealth = row.Int("health");
        m_bHumanBoss = true;
        m_nHumanBossKind = GetHumanBossKind();
        SendHumanBossIndex({});
        // As with the hero, the special weapon goes back before the new one is given.
        ReturnSpecialWeapon();
        ArmMeleeOnly(static_cast<std::uint16_t>(row.Int(UsesSecondHumanBoss() ? "weapon_2" : "weapon")));
    }
    SendThirdPlayerHpToAll();
    ResetMoveChecks(*this);
}

void CCharacter::BecomeHero(int health, std::uint8_t hero, std::uint16_t weaponId) {
    ReturnSpecialWeapon();  // it would take the hero's weapon with it
    m_nHealth = health;
    m_bNano = false;
    m_bNanoHealthSet = false;
    m_bHero = true;
    GAMEPROTO_SC_HERO_INDEX notice{.m_nPlayer = tCharacterIndex,
                                   .m_nHero = hero,
                                   .m_nHealth = static_cast<std::int16_t>(health),
                                   .m_bAltWeapon = IsAltWeaponInHand()};
    g_pServer->SendToAllClients(Pack(MSG_SC_HERO_INDEX, notice), Delivery::Guaranteed);
    GivePrimaryWeapon(weaponId);
    if (GetGameType() == kGameTypeNano3) {
        // The first time gives a shield of 1; with any shield left it becomes 2 and goes no higher
        // here.
        m_nAntiNanoShield = m_nAntiNanoShield == 0 ? 1 : 2;
        SendAntiNanoShieldCount();
    }
    if (!IsPlayingPerson()) return;
    ResetMoveChecks(*this);
    SendAIScore();
    if (auto* const player = dynamic_cast<CPlayerObj*>(this)) player->SetupWeaponSlots(false);
}

void CCharacter::UpdateNanoRegain() {
    if (!m_tNanoTimer.m_bRunning || !m_bAlive) return;
    const bool hasLeft = VectorDistance(GetPosition(), m_tNanoTimer.m_vStart) > kRestRadius;
    // Regaining ends at full health or once he is more than kRestRadius from where the timer was
    // started. That point doesn't move along with him.
    if (m_nHealth >= m_nHealthCeiling || hasLeft) return EndNanoRegainHp();
    const std::uint32_t now = g_pServer->Milliseconds();
    // Adds the time since the last update and moves the start to now in one step, so no interval
    // counts twice.
    m_tNanoTimer.m_nCount += now - std::exchange(m_tNanoTimer.m_nStart, now);
    if (m_tNanoTimer.m_nCount < m_nRegainDelayMs) return;
    NanoRegainHp();
    // The surplus is dropped. With a delay of 1000 ms and updates every 400 ms, health comes at
    // 1200 and the count begins again at 0.
    m_tNanoTimer.m_nCount = 0;
}

void CCharacter::AddDamageToNano(int damage) {
    const int user = GetUserNumberOfCharacter(this);
    const std::int32_t kills = m_tScore[kScoreKills];
    constexpr int kMostOfHit = 100 * kDamageForKill;  // more than any mutant can take
    // Damage adds up over several hits, and the rest waits for the next one: 700 held and a hit of
    // 1500 make 2200, which is two kills and 200 left. A single hit is cut to 100000, which bounds
    // the loop.
    for (m_nNanoDamageAccum += std::min(damage, kMostOfHit); m_nNanoDamageAccum >= kDamageForKill;
         m_nNanoDamageAccum -= kDamageForKill) {
        Send1000DamageToNanoGhost();
        ++m_nKillsSinceFire;
        ++m_nLifeKills;
        ++m_nKillsSinceDown;
        ++m_tScore[kScoreKills];
        m_nHeadshotStreak = 0;
        // The character's own counters have risen already; only the awards need a user and a round
        // manager.
        if (!g_pRoundMgr || user == -1) continue;
        g_pRoundMgr->m_EPMgr.CalcEventEP(user, kEPKillEnemy);
        GetGPAward(user, kGPKillEnemy, GetTeamRecordOfCharacter(this));
    }
    // One message after the loop covers however many kills the hit brought.
    if (m_tScore[kScoreKills] != kills) SendAIScore();
}
