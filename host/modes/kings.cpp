// Everybody fights everybody, until one commands. He then picks missions, and in the end the best fight to become king.
#include "protocol/kings.h"
#include "host/modes/kings_mission.h"
#include "protocol/kings_choice.h"
#include "protocol/kings_numbers.h"

#include <algorithm>
#include <optional>
#include <string>

namespace host {

namespace {

// The same wait comes before the commander's first choice and between later ones.
constexpr float kThinkingTime = 4;  // seconds

// Follows the stages and roles of a match and hands what belongs to a single mission to
// m_pMission. That pointer is set from construction on, and MakeKingsMission answers any kind, so
// calls through it need no null check.
class Kings : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        switch (number) {
            case MSG_SC_KINGS_STAGE_CHANGE: {
                const auto stage = Read<GAMEPROTO_SC_KINGS_STAGE_CHANGE>(message);
                m_nStage = stage.m_nStage;
                // Each stage starts without a running wait, so a time left from an earlier choice
                // can't make the commander answer at once.
                m_ChoiceTime = {};
                if (m_nStage == kKingsMission) m_Ground.tell("Mission " + std::to_string(stage.m_nCard) + " begins.");
                if (m_nStage == kKingsResult) TellResult();
                return;
            }
            case MSG_SC_KINGS_MISSIONCARD_CHANGE:
                // The old mission has to be gone before the next is built. A plain assignment
                // would build first and destroy afterwards, and a destructor such as that of Boxes
                // would then clear the shared monsters under the new mission.
                m_pMission.reset();
                m_pMission =
                    MakeKingsMission(Read<GAMEPROTO_SC_KINGS_MISSIONCARD_CHANGE>(message).m_nKind, m_Ground, m_nRoles);
                return;
            case MSG_SC_KINGS_SYNC_DATA: {
                const auto match = Read<GAMEPROTO_SC_KINGS_SYNC_DATA>(message);
                // The message carries the roles of all slots, changed or not. TakeRole drops those
                // that are the same, so a repeated sync tells nothing twice.
                for (int slot = 0; slot < kMaxPlayers; ++slot) TakeRole(slot, match.m_Players[slot].m_nRole);
                return;
            }
            // What the match itself doesn't use goes to the mission in every stage, so it can
            // learn of its objects before the mission stage begins.
            default: return m_pMission->HearEverybody(number, message);
        }
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        if (number != MSG_SC_KINGS_POSANDROTATION) return m_pMission->Hear(player, number, message);
        const auto place = Read<GAMEPROTO_SC_KINGS_POSANDROTATION>(message);
        // Only his own place moves him. The position is lowered by 90 before he stands there: a
        // height of 190 in the message becomes 100.
        if (place.m_nPlayer == player.Slot()) player.StandAt(place.m_vPosition - LTVector{0, 90, 0});
    }

    /// Before a fight and after a mission everybody stands where he is, and the candidates watch that of the others.
    bool Act(MadeUpPlayer& player) override {
        // True keeps him where he is, false leaves him free to move.
        if (IsOneOf(m_nStage, kKingsOpening, kKingsCommanderPreparation, kKingsResult, kKingsCandidatePreparation))
            return true;
        if (m_nStage == kKingsBlockerFight && m_nRoles[player.Slot()] == kKingsCandidate) return true;
        if (m_nStage == kKingsMission) return m_pMission->Act(player);
        if (m_nStage != kKingsChoice || m_nRoles[player.Slot()] != kKingsCommander) return false;
        // The first call in the stage only sets the time. Seen first at 10, he chooses at 14 and,
        // if the stage still lasts, again at 18.
        if (!m_ChoiceTime) m_ChoiceTime = player.Time() + kThinkingTime;
        if (player.Time() < *m_ChoiceTime) return false;
        m_ChoiceTime = player.Time() + kThinkingTime;
        const auto offer = static_cast<std::int32_t>(m_Ground.random() % kKingsOffers);
        // A choice that isn't final leaves the stage open, so he draws a new offer after the next
        // wait. Offers run from 0 to kKingsOffers - 1.
        player.Say(MSG_CS_KINGS_REQ_MISSION_CHOICE_CHANGE,
                   GAMEPROTO_CS_KINGS_REQ_MISSION_CHOICE_CHANGE{.m_nOffer = offer, .m_bFinal = m_Ground.Chance(70)});
        return false;
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        return m_nStage == kKingsMission ? m_pMission->ChooseErrand(player) : std::nullopt;
    }

    int GetEagerness(const MadeUpPlayer&) override { return 100; }

    // The answer has a direction: it says whether player goes for other. In the penalty stage the
    // commander and those who succeeded hunt the failed, while the failed have no enemies
    // themselves.
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        const int role = m_nRoles[player.Slot()], otherRole = m_nRoles[other.Slot()];
        switch (m_nStage) {
            case kKingsCommanderFight:
            case kKingsKingFight: return true;
            case kKingsMission: return m_pMission->AreEnemies(player, other);
            case kKingsPenalty:
                return otherRole == kKingsFailed && (role == kKingsCommander || role == kKingsSucceeded);
            // Candidates only watch this fight: they neither attack nor are attacked.
            case kKingsBlockerFight: return role != kKingsCandidate && otherRole != kKingsCandidate;
            default: return false;
        }
    }

private:
    // Counts the roles as they were last synced.
    void TellResult() const {
        m_Ground.tell(std::to_string(std::ranges::count(m_nRoles, kKingsSucceeded)) + " have done it, " +
                      std::to_string(std::ranges::count(m_nRoles, kKingsFailed)) + " have failed.");
    }
    void TakeRole(int slot, int role) {
        // Without this, each sync would announce the commander and the king again.
        if (role == m_nRoles[slot]) return;
        m_nRoles[slot] = role;
        if (role == kKingsCommander) m_Ground.tell(m_Ground.NameOf(slot) + " commands.");
        if (role == kKingsKing) m_Ground.tell(m_Ground.NameOf(slot) + " becomes king.");
    }

    int m_nStage = kKingsNoStage;
    // Has to stay above m_pMission. Missions keep a reference to this array, so it must be there
    // before they are built and outlive them; they also see each change of role without being
    // told.
    KingsRoles m_nRoles{};
    std::unique_ptr<ModePlay> m_pMission = MakeKingsMission(kCardDefault, m_Ground, m_nRoles);
    std::optional<double> m_ChoiceTime;  ///< when the commander has made up his mind
};

const ModeFor<Kings> kKings({kGameTypeKings});

}  // namespace

}  // namespace host
