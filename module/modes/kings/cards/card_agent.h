// The cards of a Kings match: which ones the commander is offered, and which one is played.
#pragma once

#include "modes/kings/cards/mission_card.h"

#include <array>
#include <memory>
#include <vector>

class CMissionCardAgent {
public:
    ~CMissionCardAgent();

    // Once for each world. A match begins with BeginMatch.

    void InitCards();
    void SetObjectManager(KingsServerObjectManager* objects);
    void ReleaseCards();
    void BeginMatch();  ///< no current card, no offer, the first choice comes next
    void NotifyRoundStart();
    void SetCommander(const CCharacter* character);  ///< null changes nothing

    // The choice: three offers, numbered 0 to 2.

    void PrepareOffer();
    int GetOfferedCardId(int index) const;  ///< -1 for any other index
    int PickRandomOfferIndex() const;
    int ReplaceRandomCard(int index);  ///< what the random card becomes; -1 when there is none
    void ApplyOfferWeapons(int index);
    void PlaceOfferPlayers(int index);
    bool GetCardSwitchOf(int cardId, int index);
    void SendCardStateToClient(HCLIENT client, std::uint8_t player, int ruleStage);  ///< he has come late

    // The current card. Whoever wants one of its answers asks it.

    CMissionCard* SetupCard(int cardId);  ///< gives the card of its kind this row; null for an unknown one
    bool ActivateCard(int cardId);        ///< 0 is the card between the missions
    void ActivateOffered(int index);
    CMissionCard* GetCurrentCard() const { return m_pCurrent; }  ///< null for none

private:
    static constexpr int kOffers = 3;
    static constexpr int kLevels = 3;

    /// What the table has of a kind.
    struct MissionKindRecord {
        bool m_bInRotation = false;
        int m_nKind = 0;
        std::array<int, kLevels> m_nCards{};  ///< id by level, 0 for none
    };

    void BuildKindRecords();
    void ReadChances();
    void RememberOffer();
    void BuildOffer();
    bool IsKindEligible(const MissionKindRecord& record, int followers) const;
    std::vector<int> GetEligibleKinds() const;
    int ChooseCardIdForKind(int kind) const;
    void SendMissionChoice(HCLIENT client) const;  ///< null: to all, like the next one
    void SendMissionCardChange(int cardId, HCLIENT client) const;

    CMissionCard* m_pCurrent = nullptr;
    std::vector<std::unique_ptr<CMissionCard>> m_Cards;  ///< by kind
    std::vector<MissionKindRecord> m_Kinds;
    std::array<int, kOffers> m_nOffers{};
    std::array<int, kOffers> m_nPreviousKinds{};
    int m_nOfferCounter = -1;
    HOBJECT m_hCommander;

    // Percent; the scripts say them.
    int m_nRandomCardChance = 0;
    int m_nVeryHardChance = 0;
    int m_nNormalChance = 0;
};
