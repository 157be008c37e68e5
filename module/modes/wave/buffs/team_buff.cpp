// A captured creep makes the soldiers of its team stronger. A box marks the place.

#include "character/find_character.h"
#include "equipment/explosive.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/creeps/creep_mgr.h"
#include "modes/wave/team_stats.h"
#include "protocol/message_numbers.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <utility>

namespace {

/// The box has the class of a bomb, but the match's own bomb remains what it is.
HOBJECT PlaceBox(const LTVector& position) {
    // Saved before the new object is created and put back below in either case, also when creation
    // fails.
    CExplosive* const bomb = g_pExplosive;
    const BaseClass* const box =
        g_pServer->CreateObject(g_pServer->FindClass("CExplosive"), {.objectType = ObjectType::Model,
                                                                     .flags = 0x2826001,
                                                                     .flags2 = 0x280,
                                                                     .position = position,
                                                                     .modelFile = "Models/WAVE/Buff/P_Box.ltb",
                                                                     .skins = {"ModelTextures/weapons/P_box.dtx"}});
    g_pExplosive = bomb;
    return box ? box->m_hObject : HOBJECT{};
}

// Raises the rates of one team's soldiers between Start and End. WaveTeamStats holds the rates
// themselves; this buff keeps a copy of its parameters and the handle of the box, and tells the
// clients at both ends.
class CBuff_TeamStatus_AI : public CBuffBase {
public:
    using CBuffBase::CBuffBase;
    // The pointer must lead to a WaveTeamBuffParameters, as nothing checks it. The buff works on
    // its own copy, which Start changes.
    void SetParams(const void* parameters) override {
        m_Parameters = *static_cast<const WaveTeamBuffParameters*>(parameters);
    }
    bool Reset() override { return true; }

    bool Start() override {
        // The rates go in before the notice is made, since MakeTeamNotice reads the soldiers'
        // health from the same WaveTeamStats.
        WaveTeamStats::GetInstance().SetAIRates(
            m_Parameters.m_nTeam, {.m_fDamageRate = m_Parameters.m_fDamageRate, .m_fHPRate = m_Parameters.m_fHPRate});
        SendToClient(MakeTeamNotice(MSG_SC_BUFF_START), {});
        constexpr float kGroundBelow = 120;
        // A place with y = 500 gets its box at y = 380.
        m_Parameters.m_vPosition.y -= kGroundBelow;
        // A handle that is already set means that the box stands, so no second one is made.
        if (!m_hBox) m_hBox = PlaceBox(m_Parameters.m_vPosition);
        return true;
    }
    bool Run() override {
        m_fRunElapsed = 0;
        return true;
    }
    // Answers false for a slot without a character. One without a client gets no notice, and the
    // answer is still true.
    bool SendStateToPlayer(HCLIENT /*client*/, std::uint8_t player) override {
        const CCharacter* const character = GetCharacterInSlot(player);
        if (!character) return false;
        if (const HCLIENT client = GetClientOf(character)) SendToClient(MakeTeamNotice(MSG_SC_BUFF_START), client);
        return true;
    }
    bool End() override {
        // Reset before the notice, so that the clients get the health without this buff's rates.
        WaveTeamStats::GetInstance().ResetAIRates(m_Parameters.m_nTeam);
        SendToClient(MakeTeamNotice(MSG_SC_BUFF_END), {});
        Release();
        WaveCreepMgr::GetInstance().OnBuffEndScore(m_Parameters.m_pCreep);
        return true;
    }
    // The handle is emptied as the box goes, so a Release after End doesn't hand over the same box
    // again.
    void Release() override { g_pServer->RemoveObject(std::exchange(m_hBox, {})); }

private:
    /// With the health that the team's soldiers have now.
    MessageWriter MakeTeamNotice(std::uint32_t number) const {
        const WaveTeamStats& teams = WaveTeamStats::GetInstance();
        MessageWriter notice;
        notice.WriteBits(number, 16);
        notice.WriteBits(static_cast<std::uint32_t>(m_nKind), 16);
        notice.WriteBits(0, 16);  // neither target nor owner
        notice.WriteBits(m_nBuffId, 32);
        // Duration here and elapsed time at the end belong to the start notice alone, so a reader
        // has to tell the two notices apart by their number. With a duration of 30 and 12 elapsed,
        // somebody who gets the state late knows that 18 remain.
        if (number == MSG_SC_BUFF_START) notice.WriteFloat(m_fDuration);
        notice.WriteBits(m_bTargetIsAI, 1);
        notice.WriteBits(static_cast<std::uint32_t>(m_Parameters.m_nTeam), 32);
        for (const bool super : {false, true})
            notice.WriteBits(static_cast<std::uint32_t>(teams.GetAIHealth(m_Parameters.m_nTeam, super)), 32);
        if (number == MSG_SC_BUFF_START) notice.WriteFloat(m_fElapsed);
        return notice;
    }

    WaveTeamBuffParameters m_Parameters;
    // Empty while no box stands.
    HOBJECT m_hBox;
};
REGISTER_BUFF(kBuffTeamStatusAI, CBuff_TeamStatus_AI);

}  // namespace
