/*
 * Looks through the player slots on behalf of bots. One template walks them in order and stops at
 * the first living bot that meets a condition; finding a bot at a place, counting bots and
 * checking list indices build on it. The search for enemies and the spreading of noise go over the
 * living characters instead, and tell teams apart by slot.
 */
#include "bots/other_bots.h"

#include "bots/bot.h"
#include "bots/controller.h"
#include "character/find_character.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "shell/math.h"

#include <algorithm>
#include <cmath>

namespace {

/// The first living bot that fits, or null.
template <class Condition>
AIServerObject_Bot* FindLivingBot(Condition&& fits) {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        // The cast gives null for a character that is no bot, so people are passed over.
        auto* const bot = IsLiving(slot) ? dynamic_cast<AIServerObject_Bot*>(GetCharacterInSlot(slot)) : nullptr;
        if (bot && fits(*bot)) return bot;
    }
    return nullptr;
}

}  // namespace

AIServerObject_Bot* FindBotAt(const LTVector& place, const AIServerObject_Bot& bot) {
    return FindLivingBot([&](AIServerObject_Bot& other) {
        // Radii of 30 and 40 reach 70, so a squared distance of up to 4900 counts as touching.
        const float reach = bot.m_fBodyRadius + other.m_fBodyRadius;
        return &other != &bot && VectorDistanceSqr(other.GetPosition(), place) <= reach * reach;
    });
}

int CountBotsWithOwnLists(int team) {
    int count = 0;
    FindLivingBot([&](AIServerObject_Bot& bot) {
        if (bot.GetController() && bot.GetController()->IsUsingOwnStrategicLists(team)) ++count;
        // Refusing each bot keeps the walk going through all slots, so that the count is complete.
        // The null that comes back is ignored.
        return false;
    });
    return count;
}

bool IsListIndexTakenByOtherBot(int slot, int team, int listIndex) {
    return FindLivingBot([=](AIServerObject_Bot& bot) {
        // The asker's own slot is left out, or it would find its own index taken.
        return bot.tCharacterIndex != slot && GetTeamOfSlotIndex(bot.tCharacterIndex) == team && bot.GetController() &&
               bot.GetController()->GetStrategicListIndex() == listIndex;
    });
}

boost::container::static_vector<HOBJECT, kMaxPlayers> FindEnemiesAround(const AIServerObject_Bot& bot, float radius) {
    struct Enemy {
        float distance = 0;
        HOBJECT object;
    };
    boost::container::static_vector<Enemy, kMaxPlayers> enemies;
    LTVector centre;
    g_pServer->GetPosition(bot.m_hObject, centre);
    const std::uint8_t team = GetTeamOfSlotIndex(bot.tCharacterIndex);
    ForEachPlayer(IsLiving, [&](CCharacter& character) {
        if (&character == &bot || GetTeamOfSlotIndex(character.tCharacterIndex) == team) return;
        const LTVector place = character.GetPosition();
        LTVector dims;
        g_pPhysics->GetDims(character.m_hObject, dims);
        // What remains of the way on one axis outside the body: 100 with a size of 30 leaves 70,
        // and 20 leaves 0. The three gaps together give the distance from the centre to the body's
        // box.
        const auto gap = [](float way, float size) { return std::max(std::abs(way) - size, 0.0f); };
        const LTVector way = place - centre;
        if (!(VectorLengthSqr({gap(way.x, dims.x), gap(way.y, dims.y), gap(way.z, dims.z)}) <= radius * radius)) return;
        const float distance = HorizontalDistanceSqr(place, centre);
        // Inserting behind equal distances keeps the list sorted as it grows, with equally near
        // enemies in the order of the walk.
        enemies.insert(std::ranges::upper_bound(enemies, distance, {}, &Enemy::distance),
                       {distance, character.m_hObject});
    });
    boost::container::static_vector<HOBJECT, kMaxPlayers> found;
    for (const Enemy& enemy : enemies) found.push_back(enemy.object);
    return found;
}

void NotifyNoise(HOBJECT source, BotNoise kind) {
    const std::uint8_t team = GetTeamOfCharacterHandle(source);
    ForEachPlayer(IsLiving, [=](CCharacter& character) {
        auto* const bot = dynamic_cast<AIServerObject_Bot*>(&character);
        if (bot && bot->m_hObject != source && GetTeamOfSlotIndex(bot->tCharacterIndex) != team)
            bot->OnNoise(source, kind);
    });
}
