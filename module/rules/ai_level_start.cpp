// The start of a level in a match against monsters: rewards for the one before, lives, and at the boss's level a weapon
// for some players.

#include "ai/level/event_objects.h"
#include "character/character_mgr.h"
#include "data/host_tables.h"
#include "equipment/special_weapons.h"
#include "player/player_obj.h"
#include "protocol/ai_rounds.h"
#include "protocol/match_notices.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <numeric>
#include <vector>

namespace {

/// The weapon of the boss's level: by chance, or else for players whose turn was drawn.
class WeaponOffer {
public:
    explicit WeaponOffer(HostRow row)
        : m_nWeaponId(static_cast<std::uint16_t>(row.Int("special_weapon"))),
          m_nSeconds(row.Int("special_weapon_time")),
          m_fChance(row.Real("special_weapon_chance")),
          m_nNeededPlayers(row.Int("special_candidates")) {
        // Needs m_nNeededPlayers, so it runs in the body, after the members have been set.
        DrawTurns(row.Int("special_picks"));
    }

    void TryLuck(CCharacter& character) {
        // With |= the call is made even after somebody has won, so each player has his own chance
        // and several can get the weapon.
        m_bWon |= RoundEndEventAI::GetInstance().TryGiveLevelWeapon(&character, m_fChance, m_nWeaponId, m_nSeconds);
    }

    /// `turn` counts the players before him who are in the level.
    void AddCandidate(CCharacter& character, int turn) {
        if (std::ranges::count(m_Turns, turn)) m_Candidates.push_back(&character);
    }

    void GiveOut(CRoundMgr& rounds, int players) {
        // The drawn players are a fallback for when chance gave nobody the weapon. With too few
        // players for it, the return also leaves the round's timer untouched.
        if (!m_bWon) {
            if (players < m_nNeededPlayers) return;
            for (CCharacter* const character : m_Candidates)
                if (RoundEndEventAI::GetInstance().GiveLevelWeapon(character, m_nWeaponId, m_nSeconds))
                    ++rounds.m_AIStats.m_nLevelWeapons;
        }
        rounds.m_fSpecialRoundTimer = static_cast<float>(m_nSeconds);
    }

private:
    // Draws without repeating. With 4 needed players and 2 picks, it starts from 0 1 2 3; drawing
    // place 1 takes turn 1 and leaves 0 2 3, and drawing place 1 again takes turn 2. The clamp
    // turns a negative number from the table into an empty list, and the loop stops when the list
    // is empty, so there is no division by 0.
    void DrawTurns(int count) {
        std::vector<int> left(static_cast<std::size_t>(std::clamp(m_nNeededPlayers, 0, kMaxPlayers)));
        std::iota(left.begin(), left.end(), 0);
        for (; count > 0 && !left.empty(); --count) {
            const auto drawn = left.begin() + Rand() % static_cast<int>(left.size());
            // The value has to be copied before erase(), which makes the iterator invalid.
            m_Turns.push_back(*drawn);
            left.erase(drawn);
        }
    }

    std::uint16_t m_nWeaponId;
    int m_nSeconds;
    float m_fChance;  ///< per cent
    int m_nNeededPlayers;
    std::vector<int> m_Turns;
    std::vector<CCharacter*> m_Candidates;
    bool m_bWon = false;
};

/// Dead, and nothing brings him back.
bool IsOutOfLevel(const CRoundMgr& rounds, const CCharacter& character) {
    return !character.IsAlive() && character.m_nBaseLife <= 0 &&
           rounds.GetTimeToRespawn(character.tCharacterIndex) == kNoRespawn;
}

/// Players who are in the level have no lives but their own ones and those that the level gives.
void RewardPlayers(CRoundMgr& rounds, HostRow previous, HostRow boss) {
    // Stays empty without a boss row, because building the offer already reads the row and draws
    // the turns.
    std::optional<WeaponOffer> offer;
    if (boss) offer.emplace(boss);
    GAMEPROTO_SC_SET_BASE_LIFFE lives;
    // Serves as the turn of the next player during the loop and as the number of players in the
    // level after it.
    int players = 0;
    for (std::size_t slot = 0; slot < kMaxPlayers; ++slot) {
        CCharacter* const character = g_pCharacterMgr->GetCharacter(static_cast<int>(slot));
        if (!character || !IsInWorld(*character)) continue;
        character->AddAIRoundEndPoint(ToAIPoints(previous.Int("clear_reward")));
        if (offer) {
            offer->TryLuck(*character);
            offer->AddCandidate(*character, players);
        }
        // The reward above is for all who are in the world; lives are just for those who can still
        // play.
        if (IsOutOfLevel(rounds, *character)) continue;
        // Assigned and not added, so extra lives left from an earlier level do not pile up.
        character->m_nSecondLife = ToLives(boss.Int("life_bonus"));
        // Clients get one sum: 1 own life and 2 extra ones are sent as 3. It has to fit into 8
        // bits.
        lives.m_nLives[slot] = static_cast<std::uint8_t>(character->m_nBaseLife + character->m_nSecondLife);
        ++players;
    }
    if (!offer) return;
    SendToClient(Pack(MSG_SC_SET_BASE_LIFFE, lives), {});
    // Waits for the end of the loop, because it needs all candidates and the final number of
    // players.
    offer->GiveOut(rounds, players);
}

/// Sliding and round kick begin anew, at their usual cost.
void ResetSlidingLevel() {
    g_pSpecialWeaponMgr->EraseReleased();
    RemoveSpecialBoxes();
    const auto forEachPlayer = [](auto step) {
        // The cast gives null for an empty slot and for a character of another class, so both are
        // passed over.
        for (CCharacter* const character : g_pCharacterMgr->GetSlots())
            if (auto* const player = dynamic_cast<CPlayerObj*>(character)) step(*player);
    };
    // The flag is cleared before the players are told their cost, and the round kick below follows
    // the same order.
    g_bUnlimitedTackle = false;
    forEachPlayer([](CPlayerObj& player) { player.SendInitTackle(player.m_Tackle.m_nCost); });
    g_bUnlimitedRoundKick = false;
    forEachPlayer(
        [](CPlayerObj& player) { player.SendRoundKickResult(TruncateToInt32(player.m_fRoundKickCost), true); });
}

}  // namespace

void SendScoreBoardToAll() {
    ForEachPerson(IsInWorld, [](CCharacter& player) { player.SendScoreBoardOnce(); });
}

// False means that no MSG_SC_LEVELEND went out, either for want of an owner or because the map has
// no row in the table.
bool RoundEndEventAI::StartLevel() {
    if (!m_pOwner) return false;
    const RoomInfo& room = *GetRoomInfo();
    const int level = room.nAILevel, kills = m_pOwner->m_TeamTable.GetRoundDeaths(kPlayerTeam);
    PrintLog(PrintLevel::Information, "AI Round Level Start : %d", level);
    if (HasAILevels()) {
        // The reward comes from the row of the level before. At level 0 the lookup stays at 0
        // instead of going to -1. The second row is filled just at the boss's level, and
        // RewardPlayers() makes its weapon offer depend on that.
        if (const HostRow previous = FindAILevel(std::max(level - 1, 0)))
            RewardPlayers(*m_pOwner, previous, level == kBossLevel ? FindAILevel(level) : HostRow{});
        const HostRow map = FindAIMap();
        if (!map) {
            PrintLog(PrintLevel::Error,
                     "Host table %d has no row for map %d, difficulty %d: nobody is told of level %d", int{kAIMapTable},
                     GetCurrentMapIndex(), GetDifficultyInGroupOf3(), level);
            return false;
        }
        if (map.Int("stage_kind") == kStageArena) ResetSlidingLevel();
    }
    SendScoreBoardToAll();
    // The goal sent is what remains: with a goal of 50 and 12 kills, clients get 38. The kills
    // must not exceed the goal, since -1 would become 65535 in 16 bits.
    GAMEPROTO_SC_LEVELEND notice{.m_nLevel = static_cast<std::uint8_t>(level),
                                 .m_nGoal = static_cast<std::uint16_t>(room.nGoal - kills),
                                 .m_nKills = static_cast<std::uint16_t>(kills)};
    SendToClient(Pack(MSG_SC_LEVELEND, notice), {});
    return true;
}
