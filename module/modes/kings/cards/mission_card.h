// Missions of the Kings mode. The commander picks a card, and the followers have to do what it says.
//
// Each match has one object for each kind of cards. It stands for one row of the table of cards at a time: that of the
// current mission, or one whose weapons and places are being prepared.
//
// A new kind of cards has its number in protocol/kings_numbers.h, its name in mission_card.cpp, its class in a file of
// this folder, rows in the table of cards (sample/tables/100_mission_cards.txt), and a script for its settings, which
// server/script_lists.cpp names. If it puts new things into the world, their class lies in ../objects/, and stands in
// shell/class_list.h and in the table of objects (101). What made-up players do in such a mission:
// host/modes/kings_mission.h.
#pragma once

#include "engine/object.h"
#include "modes/kings/kings.h"
#include "protocol/kings_numbers.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class KingsServerObjectManager;
struct DamageStruct;

const char* GetMissionCardName(int kind);  ///< as it stands in names of script values; empty for no kind

/// How many there are of something, from the scripts. Too many are named in the log, and count as the most.
void GetScriptCount(const std::string& name, int& count, int most);

/// What a card gives its players.
struct CardLoadout {
    static constexpr std::uint16_t kKeep = 0xFFFE;
    static constexpr std::uint16_t kEmpty = kNoWeapon;
    static constexpr int kNoSlot = 8;

    std::array<std::uint16_t, 8> m_nItems{kKeep, kKeep, kKeep, kKeep, kKeep, kKeep, kKeep, kKeep};  ///< by weapon slot
    int m_nWeaponSlot = kNoSlot;  ///< to be taken in hand; kNoSlot: he keeps his, and his client hears nothing
    bool m_bKnife = false;        ///< may throw knives
    bool m_bNoRandomKnife = false;
};

/// What the table's row says.
struct MissionCardRow {
    int m_nCardId = -1;  ///< index of the row
    int m_nKind = kCardDefault;
    int m_nLevel = 0;
    float m_fMissionTime = 20;  ///< seconds
    float m_fStunTime = 0;      ///< seconds
    float m_fRate = 1;          ///< only for the clients
    int m_nSuccessPoints = 0;
    int m_nFailPoints = 0;
    bool m_bPenalty = false;            ///< those who have failed are hunted
    bool m_bCommanderHit = false;       ///< the commander's restricted hits still show
    bool m_bStun = false;               ///< they stun
    std::array<bool, 2> m_bSwitches{};  ///< mounted weapons; second parts of weapons

    bool GetSwitch(int index) const {
        return (index == 0 || index == 1) && m_bSwitches[static_cast<std::size_t>(index)];
    }
};

class CMissionCard : public MissionCardRow {
public:
    CMissionCard() = default;
    CMissionCard(const CMissionCard&) = delete;
    CMissionCard& operator=(const CMissionCard&) = delete;
    virtual ~CMissionCard();

    // The course of a card. Most kinds begin with the step of their base.

    virtual void OnRoundStart() {}  ///< for every card, whatever is current
    virtual void ReadScriptData();  ///< after each change of its row
    virtual void ApplyCardWeapons(int player);
    virtual void PlaceCardPlayers();
    virtual void OnActivated() {}  ///< it is the current card from now on
    virtual void StartMission();
    virtual void Update(float seconds) {}  ///< every frame as long as it is current
    virtual bool IsMissionOver();          ///< asked every frame of a mission
    virtual void JudgeResults() {}         ///< says who of the followers has succeeded
    virtual void AwardPoints();
    virtual void EndMission();
    virtual void ClearObjects();  ///< it is no longer current, or the match is over

    // Hits. A restricted one does nothing, or only shows if it is converted.

    virtual bool IsRestrictedHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit);
    virtual void AdjustHit(CCharacter* victim, DamageStruct& hit) {}  ///< one that isn't restricted
    virtual bool IsConvertedHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit);
    virtual bool IsStunHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit);
    virtual void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) {}
    virtual void OnTargetHit(HOBJECT shooter, const DamageStruct& hit) {}  ///< from a target

    // Clients.

    virtual void OnClientLogIn(HCLIENT client);
    virtual void OnClientLogOut(HCLIENT client, std::uint8_t player);
    virtual void OnClientMessage(HCLIENT client, MessageReader message);
    virtual void SetStage(int stage);  ///< of the card; tells the clients
    virtual bool KeepsUnlimitedAmmo() const { return true; }

    KingsServerObjectManager* m_pObjects = nullptr;  ///< the rule's, null until the world has one

protected:
    void SendScoreInfo(int player, int score) const;
    static void JudgeByLife();  ///< for JudgeResults of many kinds: the followers who are alive have succeeded

    int m_nStage = 0;
    int m_nProgress = 0;         ///< whatever the kind counts
    int m_nGoal = 0;             ///< of the progress
    float m_fStageTimeLeft = 0;  ///< seconds
    CardLoadout m_Commander;
    CardLoadout m_Follower;

    // From the scripts.
    bool m_bPlacesPlayers = false;
    int m_nCommanderPoint = -1;
    std::vector<int> m_FollowerPoints;
    bool m_bHasSubLevel = false;
};

/// Each kind registers its class in its own file: `REGISTER_MISSION_CARD(kCardGrenade, CMissionCard_Grenade);`
/// A kind without a class of its own is a CMissionCard.
struct MissionCardClass {
    using Maker = std::unique_ptr<CMissionCard> (*)();
    MissionCardClass(MissionCardKind kind, Maker make);
};
#define REGISTER_MISSION_CARD(kind, Class)              \
    extern const MissionCardClass g_MissionCard##Class; \
    const MissionCardClass g_MissionCard##Class(        \
        kind, []() -> std::unique_ptr<CMissionCard> { return std::make_unique<Class>(); })

std::unique_ptr<CMissionCard> CreateMissionCard(int kind);  ///< null for no kind
