/*
 * Loads the tricks of a race course and their check boxes from the level, describes them to the
 * clients, and judges from a player's position whether a trick may count for him or carry him
 * along its path. The level's values fill a description for the clients, and a few of them are
 * condensed into the area that the server's own tests use. Check boxes are objects of their own,
 * tied to a trick only by a range of indices and searched for at each test, so the two may be
 * created in either order.
 */
#include "modes/arcade/racing/tricks.h"

#include "modes/arcade/racing.h"
#include "player/player_obj.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "world/object_property.h"
#include "world/path_node.h"

#include <cstdlib>
#include <utility>

namespace {

constexpr float kReach = 700;   ///< cm from the trick to whoever passes it, boxes or not
constexpr float kMargin = 200;  ///< around a trick with a real box

// The ReadValue calls below use these names as plain strings, so a name changed here must change
// there, too. ReadCourse reads the names that this table shares with the ski jumps.
constexpr PropertyDef kBalanceTrickProperties[] = {
    LongInt("TrickIndex", -1),
    Bool("HighTrickType"),
    Bool("FailType"),  // only the high form pays
    Vector("Dims", {}, kPropertyBox),
    LongInt("NodeMovingTime"),  // milliseconds
    LongInt("CheckKeyInterval"),
    LongInt("PathStartNode", -1),
    LongInt("PathEndNode", -1),
    LongInt("PlayJumpStartNode", -1),
    LongInt("PlayJumpLandingNode", -1),
    LongInt("SubDimsStartIndex", -1),  // the first of its check boxes
    LongInt("SubDimsEndIndex", -1),
    LongInt("MountEffectType", -1),
    LongInt("MountEffectPlayNode", -1),
    LongInt("LandingEffectType", -1),
    LongInt("LandingEffectPlayNode", -1),
    Text("SoundPath", "", kPropertyFile),
    LongInt("SoundStartNode", -1),
    LongInt("SoundEndNode", -1),
};
constexpr PropertyDef kSkiJumpProperties[] = {
    LongInt("SchanzeIndex", -1),          Bool("HighTrickType"),
    Vector("Dims", {}, kPropertyBox),     LongInt("NodeMovingTime"),
    LongInt("CheckKeyInterval"),          LongInt("PathStartNode", -1),
    LongInt("PathEndNode", -1),           LongInt("PlayJumpStartNode", -1),
    LongInt("PlayJumpLandingNode", -1),   LongInt("SubDimsStartIndex", -1),
    LongInt("SubDimsEndIndex", -1),       LongInt("LandingEffectType", -1),
    LongInt("LandingEffectPlayNode", -1),
};
constexpr PropertyDef kCheckBoxProperties[] = {
    LongInt("CheckBoxIndex"),
    Vector("Dims", {}, kPropertyBox),
};
/// What both kinds of tricks have.
template <class Description>
TrickArea ReadCourse(const ObjectCreateInfo& info, Description& trick) {
    ReadValue(info, "HighTrickType", trick.m_bHighTrickType);
    ReadValue(info, "Dims", trick.m_vDims);
    ReadValue(info, "NodeMovingTime", trick.m_nNodeMovingTime);
    ReadValue(info, "CheckKeyInterval", trick.m_nCheckKeyInterval);
    ReadValue(info, "PathStartNode", trick.m_nPathStartNode);
    ReadValue(info, "PathEndNode", trick.m_nPathEndNode);
    ReadValue(info, "PlayJumpStartNode", trick.m_nPlayJumpStartNode);
    ReadValue(info, "PlayJumpLandingNode", trick.m_nPlayJumpLandingNode);
    ReadValue(info, "SubDimsStartIndex", trick.m_nSubDimsStartIndex);
    ReadValue(info, "SubDimsEndIndex", trick.m_nSubDimsEndIndex);
    ReadValue(info, "LandingEffectType", trick.m_nLandingEffectType);
    ReadValue(info, "LandingEffectPlayNode", trick.m_nLandingEffectPlayNode);
    // The area keeps node numbers in 16 bits, so they are narrowed once here and the ride time is
    // reckoned from the same numbers.
    const auto first = static_cast<std::int16_t>(trick.m_nPathStartNode);
    const auto last = static_cast<std::int16_t>(trick.m_nPathEndNode);
    // The ride time counts both end nodes: from node 10 to 14 at 200 ms each, five nodes give 1000
    // ms, which is 1 second. With the default nodes and no moving time it is 0.
    return {.m_vDims = trick.m_vDims,
            .m_nFirstBox = static_cast<std::int16_t>(trick.m_nSubDimsStartIndex),
            .m_nLastBox = static_cast<std::int16_t>(trick.m_nSubDimsEndIndex),
            .m_nFirstNode = first,
            .m_nLastNode = last,
            .m_fRideTime =
                static_cast<float>(std::abs(last - first + 1)) * static_cast<float>(trick.m_nNodeMovingTime) / 1000};
}

/// Widens the area in which a trick counts.
class RacingTrickCheckBox : public LevelObject {
public:
    GAMEPROTO_SC_TRICKCHECKBOX_ALLOCATE m_Description;
    using LevelObject::GetPosition;

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        // Set before the early return, so that boxes created outside the level have the flag as
        // well. Those keep the default index and measures.
        info.flags |= kFlagForClients;
        if (!isFromLevel) return;
        ReadValue(info, "CheckBoxIndex", m_Description.m_nIndex);
        ReadValue(info, "Dims", m_Description.m_vDims);
    }
    void OnAllObjectsCreated() override { SetCreationMessage(Pack(MSG_SC_TRICKCHECKBOX_ALLOCATE, m_Description)); }

    // Puts the box on the list that FindCheckBox and CanBeDoneBy search.
    LevelList<RacingTrickCheckBox>::Entry m_Entry{*this};
};

/// Of several with the same index, the first one counts.
const RacingTrickCheckBox* FindCheckBox(int index) {
    return LevelList<RacingTrickCheckBox>::Find(
        [=](const RacingTrickCheckBox& box) { return box.m_Description.m_nIndex == index; });
}

/// Flat ones are as wide as their first measure says.
bool HasRealBox(const LTVector& dims) { return dims.x > 1 && dims.y > 1 && dims.z > 1; }

}  // namespace

REGISTER_CLASS(RacingTrickCheckBox, kCheckBoxProperties);
REGISTER_CLASS(RacingBalanceTrick, kBalanceTrickProperties);
REGISTER_CLASS(RacingSchanze, kSkiJumpProperties);

// A first test within kReach holds for every trick, however large its boxes are. After that,
// either the trick's own area or one of its check boxes has to take the player in.
bool RacingTrick::CanBeDoneBy(HOBJECT player) const {
    LTVector place;
    if (!g_pServer->GetPosition(player, place)) return false;
    const LTVector own = GetPosition();
    // Squares are compared, which saves the root. Written as a negated <=, the test also turns
    // away a position that is not a number.
    if (!(VectorDistanceSqr(place, own) <= kReach * kReach)) return false;

    // The trick's own measures decide which test is used, for its check boxes as well.
    const bool hasRealBox = HasRealBox(m_Area.m_vDims);
    const auto isInside = [&](const LTVector& centre, const LTVector& dims) {
        // A flat area is a sphere with a radius of the first measure times the root of two: a
        // measure of 100 reaches about 141 cm.
        if (!hasRealBox) return VectorDistanceSqr(place, centre) < 2 * dims.x * dims.x;
        // The reach is the length of the box's diagonal vector plus the margin, taken from the
        // trick's position. Measures of 100, 200 and 200 have a length of 300 and so reach 500 cm.
        const float reach = VectorLength(dims) + kMargin;
        return VectorDistanceSqr(place, own) < reach * reach;
    };
    // Comparing with FindCheckBox drops later boxes that repeat an index, so that they can't widen
    // the area. The default range, -1 to -1, holds no box with an index from 0 up.
    const auto isInBox = [&](const RacingTrickCheckBox& box) {
        const int index = box.m_Description.m_nIndex;
        return index >= m_Area.m_nFirstBox && index <= m_Area.m_nLastBox && FindCheckBox(index) == &box &&
               isInside(box.GetPosition(), box.m_Description.m_vDims);
    };
    return isInside(own, m_Area.m_vDims) || LevelList<RacingTrickCheckBox>::Find(isInBox);
}

bool RacingTrick::Ride(CPlayerObj& player) const {
    const LTVector own = GetPosition(), place = player.GetPosition();
    CarryWay way{.m_Points = FindPath(m_Area.m_nFirstNode, m_Area.m_nLastNode, own), .m_fAside = kReach};
    const auto isNear = [&](const LTVector& point) { return VectorDistanceSqr(place, point) <= kReach * kReach; };
    // The player may stand at the trick or at the first node of its path. This has to be tested
    // before the trick's own position becomes the front of the way.
    if (!isNear(own) && (way.m_Points.empty() || !isNear(way.m_Points.front()))) return false;
    // The carry starts at the trick itself. If there is no path, this is the only point of the
    // way.
    way.m_Points.insert(way.m_Points.begin(), own);
    BeginCarry(player, std::move(way), m_Area.m_fRideTime);
    return true;
}

void RideTrick(CPlayerObj& player) {
    // The search ends at the first trick whose Ride returns true, so one call starts at most one
    // carry, even where tricks overlap.
    LevelList<RacingTrick>::Find([&](const RacingTrick& trick) { return trick.Ride(player); });
}

void RacingBalanceTrick::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.flags |= kFlagForClients;
    if (!isFromLevel) return;
    // Only tricks from the level get an area. Others keep the defaults of TrickArea, with no
    // nodes, no boxes and no ride time.
    m_Area = ReadCourse(info, m_Description);
    ReadValue(info, "TrickIndex", m_Description.m_nIndex);
    ReadValue(info, "FailType", m_Description.m_bFailType);
    ReadValue(info, "MountEffectType", m_Description.m_nMountEffectType);
    ReadValue(info, "MountEffectPlayNode", m_Description.m_nMountEffectPlayNode);
    ReadValue(info, "SoundPath", m_Description.m_SoundPath);
    ReadValue(info, "SoundStartNode", m_Description.m_nSoundStartNode);
    ReadValue(info, "SoundEndNode", m_Description.m_nSoundEndNode);
}

void RacingBalanceTrick::OnAllObjectsCreated() {
    // The message is packed from the description as it stands now, so everything that clients need
    // must have been read in OnPrecreate.
    SetCreationMessage(Pack(MSG_SC_RACINGMODE_BALANCETRICK_ALLOCATE, m_Description));
}

void RacingSchanze::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.flags |= kFlagForClients;
    if (!isFromLevel) return;
    // Shares the reading with the balance tricks; the index is the one value that a ski jump adds.
    m_Area = ReadCourse(info, m_Description);
    ReadValue(info, "SchanzeIndex", m_Description.m_nIndex);
}

void RacingSchanze::OnAllObjectsCreated() {
    SetCreationMessage(Pack(MSG_SC_RACINGMODE_SCHANZE_ALLOCATE, m_Description));
}
