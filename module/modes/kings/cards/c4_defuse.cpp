// Charges lie about, and the commander throws more of them. Followers defuse them, or run.

#include "character/damage.h"
#include "cheat/checks.h"
#include "equipment/weapon.h"
#include "modes/kings/cards/card_steps.h"
#include "modes/kings/map_point.h"
#include "modes/kings/objects/defuse_c4.h"
#include "modes/kings/objects/object_manager.h"
#include "modes/kings/player.h"
#include "protocol/kings_missions.h"
#include "protocol/read_request.h"
#include "script/script_host.h"
#include "shell/log.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

constexpr int kPoints = 51;                 // of the level, from 0 on, where charges may lie
// 51 points with ten charges each make 510, the bound for the count in the scripts.
constexpr int kMostCharges = 10 * kPoints;  // several can lie on a point

/// Seconds, of which one moment is drawn.
struct Span {
    float m_fMin = 0;
    float m_fMax = 0;

    std::uint32_t DrawMilliseconds() const {
        // The highest draw divided by itself is 1, so m_fMax itself can come up. With 20 and 40 s
        // a draw of 16384 gives about 30 s.
        constexpr double kHighestDraw = 32767;
        return ToMilliseconds(m_fMin + (static_cast<double>(m_fMax) - m_fMin) * (Rand() / kHighestDraw));
    }
};

bool IsThrowableC4(const CWeapon* weapon) {
    // Both id and slot have to match: the record may put the same weapon into another slot.
    return weapon && weapon->m_nWeaponId == kMissionCharge && weapon->m_pRecord &&
           weapon->m_pRecord->TargetSlot == kTargetSlotThrowableC4;
}

// OnActivated lays the first charges. After that Update hands the commander a charge whenever his
// wait is over, and OnThrowRequest turns it into an object on the level and starts the wait again;
// OnStickRequest then fixes it where it landed. m_bThrowBlocked and m_fThrowWaitLeft together
// decide when a throw is accepted.
class CMissionCard_C4Defuse : public CMissionCard {
public:
    CMissionCard_C4Defuse() { m_Commander = m_Follower = kOnlyBlade; }

    void ReadScriptData() override;
    void OnActivated() override;
    void Update(float seconds) override;
    void JudgeResults() override { JudgeByLife(); }
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    bool IsRestrictedHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit) override {
        // What gets through is a hit without an attacker whose weapon type is that of the charges.
        // Players therefore can't hurt each other here, while explosions do.
        return CMissionCard::IsRestrictedHit(victim, attacker, hit) || attacker ||
               hit.m_tWeaponType != m_Blast.m_tWeaponType;
    }

private:
    void GiveThrowableC4(GamePlayer_KingsMode& player) const;
    void OnThrowRequest(HCLIENT client, MessageReader message);
    void OnStickRequest(HCLIENT client, MessageReader message) const;

    float m_fThrowWaitLeft = 0;  ///< seconds
    // Set by a throw and cleared in Update, once the wait is over and the commander has the charge
    // in his hand.
    bool m_bThrowBlocked = true;

    // From the scripts.
    int m_nPlantCount = 0;
    C4Blast m_Blast;
    float m_fThrowTerm = 0;  ///< seconds between the commander's throws
    Span m_PlantTime, m_ThrowTime;
};
REGISTER_MISSION_CARD(kCardC4Defuse, CMissionCard_C4Defuse);

void CMissionCard_C4Defuse::ReadScriptData() {
    CMissionCard::ReadScriptData();
    GetScriptCount("Kings_C4Defuse_C4PlantRespawnCount", m_nPlantCount, kMostCharges);
    // m_Blast goes to laid and thrown charges alike, and IsRestrictedHit compares with its weapon
    // type.
    ReadScriptValues({{"Kings_C4Defuse_C4PlantDistance", &m_Blast.m_fRadius},
                      {"Kings_C4Defuse_C4PlantPower", &m_Blast.m_fPower},
                      {"Kings_C4Defuse_C4ThrowTerm", &m_fThrowTerm},
                      {"Kings_C4Defuse_C4PlantTime_Min", &m_PlantTime.m_fMin},
                      {"Kings_C4Defuse_C4PlantTime_Max", &m_PlantTime.m_fMax},
                      {"Kings_C4Defuse_C4ThrowTime_Min", &m_ThrowTime.m_fMin},
                      {"Kings_C4Defuse_C4ThrowTime_Max", &m_ThrowTime.m_fMax},
                      {"Kings_C4Defuse_C4PlantWeaponType", &m_Blast.m_tWeaponType}});
}

void CMissionCard_C4Defuse::OnActivated() {
    if (!m_pObjects) return;
    if (!HasMissionCharge())
        PrintLog(PrintLevel::Error, "There is no weapon %d for slot %d: the commander has no charges to throw",
                 kMissionCharge, kTargetSlotThrowableC4);
    // Without the lower bound a negative count would turn into a huge size.
    std::vector<int> points(static_cast<std::size_t>(std::max(m_nPlantCount, 0)));
    // Drawn independently, so a point can come up more than once and then gets several charges.
    std::ranges::generate(points, [] { return Rand() % kPoints; });
    for (const int point : points) {
        const KingsMapPointRecord* const place = FindKingsPoint(point);
        // A point without a record is skipped, so fewer charges than m_nPlantCount may lie about.
        if (auto* const charge = place ? m_pObjects->Create<CKingsServerObjectC4DefuseC4>(kKingsObjectC4) : nullptr)
            charge->Arm(place->m_vPosition, {}, m_PlantTime.DrawMilliseconds(), m_Blast);
    }
    // The commander has to wait a full term before his first throw as well.
    m_fThrowWaitLeft = m_fThrowTerm;
    m_bThrowBlocked = true;
}

// ---- What the commander throws

void CMissionCard_C4Defuse::Update(float seconds) {
    // The update in which the wait runs out still ends here; the charge is dealt with from the
    // next one on.
    if (m_fThrowWaitLeft > 0) {
        m_fThrowWaitLeft -= seconds;
        return;
    }
    for (CCharacter* const commander : GetKingsCharacters(kKingsCommander)) {
        GamePlayer_KingsMode* const player = FindKingsPlayer(commander);
        if (!player) continue;
        // Goes step by step over several updates: first the charge is put into the slot, and in a
        // later update, when he holds it, the throw is released.
        if (!IsThrowableC4(GetWeapon(player->GetWeaponSlotItem(kTargetSlotThrowableC4)))) {
            GiveThrowableC4(*player);
        } else if (!player->m_pWeapon) {
            // With nothing in his hand yet, the rest waits for the next update.
            return;
        } else if (m_bThrowBlocked && player->m_pWeapon->m_pRecord->TargetSlot == kTargetSlotThrowableC4) {
            // The block keeps this from being sent again in every update until the next throw.
            player->SendShotInfo();
            m_bThrowBlocked = false;
        }
    }
}

void CMissionCard_C4Defuse::GiveThrowableC4(GamePlayer_KingsMode& player) const {
    if (!HasMissionCharge()) return;
    player.GiveSlotWeapon(kTargetSlotThrowableC4, kMissionCharge, m_Commander.m_bKnife);
    // If he can't take it in hand, clients are told nothing here.
    if (!player.TakeSlotInHand(kTargetSlotThrowableC4)) return;
    player.TellWeapons();
    HackAnim::SetFireBanTime(&player, 0, 0);
}

void CMissionCard_C4Defuse::OnClientMessage(HCLIENT client, MessageReader message) {
    // The message is passed by value, so the base reads from its own copy and the number is still
    // unread below. The handlers in turn get a copy that stands just behind the number.
    CMissionCard::OnClientMessage(client, message);
    switch (message.ReadBits(16)) {
        case MSG_CS_KINGS_REQ_CREATE_THROWABLE_C4: return OnThrowRequest(client, message);
        case MSG_CS_KINGS_REQ_ADHERE_THROWABLE_C4: return OnStickRequest(client, message);
        default: return;
    }
}

void CMissionCard_C4Defuse::OnThrowRequest(HCLIENT client, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_KINGS_REQ_CREATE_THROWABLE_C4>(message);
    // This is where the server enforces the wait: a request during the block is dropped, whatever
    // the client believes.
    if (m_bThrowBlocked || !request) return;
    const CPlayerObj* const thrower = FindC4User(client, request->m_nPlayer);
    if (!thrower) return;
    // Starts the wait before the weapon is tested, so a commander's request counts even when no
    // charge comes of it. Throws by others leave his wait alone.
    if (GetKingsRole(thrower) == kKingsCommander) {
        m_bThrowBlocked = true;
        m_fThrowWaitLeft = m_fThrowTerm;
    }
    if (!m_pObjects || !IsThrowableC4(thrower->m_pWeapon)) return;
    auto* const charge = m_pObjects->Create<CKingsServerObjectC4DefuseC4Throwable>(kKingsObjectThrownC4);
    if (!charge) return;
    MessageWriter notice = Pack(MSG_SC_KINGS_REQ_CREATE_THROWABLE_C4);
    notice.WriteBits(request->m_nPlayer, 8);
    SendToClient(notice, {});
    // Laid and thrown charges share the blast but draw their time from different spans.
    charge->Arm(request->m_vPosition, request->m_rRotation, m_ThrowTime.DrawMilliseconds(), m_Blast);
    charge->SetThrowerInfo(true, request->m_rRotation, request->m_nPlayer);
}

/// A charge sticks once. Everybody hears where it does, also when it has gone off meanwhile.
void CMissionCard_C4Defuse::OnStickRequest(HCLIENT client, MessageReader message) const {
    const auto request = ReadRequest<GAMEPROTO_CS_KINGS_REQ_ADHERE_THROWABLE_C4>(message);
    if (!m_pObjects || !request) return;
    if (GetKingsRole(FindC4User(client, request->m_nPlayer)) != kKingsCommander) return;
    auto* const charge =
        dynamic_cast<CKingsServerObjectC4DefuseC4Throwable*>(m_pObjects->FindObjectByHandle(request->m_hCharge));
    // Stick answers false for a charge that sticks already, and then nobody is told again. A
    // charge that isn't found passes on to the notice.
    if (charge && !charge->Stick(request->m_vPosition, request->m_rRotation)) return;
    SendToClient(Pack(MSG_SC_KINGS_ACK_ADHERE_THROWABLE_C4,
                      GAMEPROTO_SC_KINGS_ACK_ADHERE_THROWABLE_C4{.m_hCharge = request->m_hCharge,
                                                                 .m_vPosition = request->m_vPosition,
                                                                 .m_rRotation = request->m_rRotation}),
                 {});
}

}  // namespace
