// The round-end event of the AI modes: it leads from level to level, with the bonus missions and the weapons that some
// levels give.
#pragma once

#include "engine/host_table.h"
#include "rules/round_end_event.h"

#include <cstdint>

class CCharacter;
class CPlayerObj;
struct BonusLevel;
struct RoomInfo;

class RoundEndEventAI : public IRoundEndEvent {
public:
    RoundEndEventAI();
    ~RoundEndEventAI() override;
    static RoundEndEventAI& GetInstance();

    // round_end_ai.cpp

    void OnRoundStart() override;
    bool CheckRoundEnd() override;
    std::uint32_t OnObjectMessage(HOBJECT sender, MessageReader message) override;

    int GetCurrentLevel() const;  ///< 0 before the first round
    /// Goes on to a level, or to the next one. True: there is none, the round is over.
    bool EndLevel(int level = 0);
    bool AdvanceLevel(int level);  ///< the same on every kind of map
    void NotifyLevelObjects(int level);

    // ai_level_start.cpp

    bool StartLevel();  ///< announces the current level, and pays for the one before

    // ai_bonus_missions.cpp

    void PrepareBonusRecord(BonusLevel& bonus, int level);
    void SendBonusStageStart(const BonusLevel& bonus);
    void EndBonusMission(int result, int level, bool flag);  ///< 1 started, 2 won, 3 lost
    bool IsBonusTimeLeft() const;
    bool CheckBonusTargetCleared();
    bool CheckBonusTargetHeld();
    void EndMissionWithLevel();
    void SendBonusTimeNotice();
    void UpdateBonusMission();

    // ai_level_weapons.cpp. Each answers whether the character got a weapon. Chances are in per cent.

    bool TryGiveLevelWeapon(CCharacter* character, float chance, std::uint16_t weaponId, int seconds);
    bool GiveLevelWeapon(CCharacter* character, std::uint16_t weaponId, int seconds);
    void GiveKeptLevelWeapon(CPlayerObj& player);  ///< to who was dead when he got it
    bool GiveSpecialWeaponByChance(CCharacter* character, float chance, int key);
    bool GiveSpecialWeapon(CCharacter* character, int key);
    void SendSpecialWeapon(std::uint8_t slot, std::uint16_t weaponId);
    static void SendWinFalCustom(HCLIENT client, std::uint8_t slot);
    void StampSectionTimers(int level);

    RoomInfo* m_pRoom = nullptr;  ///< the shell's room, from the first round start on
    bool m_bLevelEndRequested = false;
    bool m_bNoLevelLeft = false;  ///< the next check ends the round
    float m_fLastTime = 0;        ///< engine time of the last look at the mission
    float m_fBonusClock = 0;      ///< seconds since the clients last heard its time

private:
    BonusLevel* GetBonusLevel() const;  ///< of the current level, null without a mission
    bool IsEndedByDrops() const;
    void StartBonusMission();
    void BeginLevel(HostRow row);
    void CountBonusTime(BonusLevel& bonus, float seconds);
    void DecideBonusMission(BonusLevel& bonus);
};

/// Body: ai_level_start.cpp
void SendScoreBoardToAll();
