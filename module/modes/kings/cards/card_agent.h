// The cards of a Kings match: which ones the commander is offered, and which one is played.
#pragma once

#include "modes/kings/cards/mission_card.h"

#include <array>
#include <memory>
#include <vector>

class CMissionCardAgent {
public:
    // Once for each world. A match begins with BeginMatch.

    void InitCards();
    void SetObjectManager(KingsServerObjectManager* objects);
    void ReleaseCards();
    void BeginMatch();  ///< new cards, none of them current; the first choice comes next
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
    void SendCardStateToClient(HCLIENT client, int ruleStage);  ///< he has come late

    // The current card. Whoever wants one of its answers asks it.

    CMissionCard* SetupCard(int cardId);  ///< gives the card of its kind this row; null for an unknown one
    bool ActivateCard(int cardId);        ///< 0 is the card between the missions
    void ActivateOffered(int index);
    CMissionCard* GetCurrentCard() const { return m_pCurrent; }  ///< null for none

private:
    static constexpr int kLevels = 3;

    /// What the table has of a kind.
    struct MissionKindRecord {
        bool m_bInRotation = false;
        std::array<int, kLevels> m_nCards{};  ///< id by level, 0 for none
    };

    enum class LastOffer : bool { Excluded, Allowed };

    void BuildKindRecords();
    void ReadChances();
    void RememberOffer();
    void BuildOffer();
    bool IsKindEligible(int kind, int followers, LastOffer last) const;
    std::vector<int> GetEligibleKinds(LastOffer last) const;
    int ChooseCardIdForKind(int kind) const;
    void SendMissionChoice(HCLIENT client) const;  ///< null: to all, like the next one
    void SendMissionCardChange(int cardId, HCLIENT client) const;

    CMissionCard* m_pCurrent = nullptr;
    std::vector<std::unique_ptr<CMissionCard>> m_Cards;  ///< by kind
    std::array<MissionKindRecord, kMissionCardKinds> m_Kinds;
    KingsServerObjectManager* m_pObjects = nullptr;
    std::array<int, kKingsOffers> m_nOffers{};
    std::array<int, kKingsOffers> m_nPreviousKinds{};
    int m_nOfferCounter = -1;
    HOBJECT m_hCommander;

    // Percent; the scripts say them.
    int m_nRandomCardChance = 0;
    int m_nVeryHardChance = 0;
    int m_nNormalChance = 0;
};
