/*
 * Fills the parts of a weapon record whose keys carry a number and several values.
 * ReadWeaponEntries runs the readers one after the other; they build numbered keys counting from 1
 * and hand them to ReadValues, which leaves the fields as they are when a key is missing.
 * Reactions, directions and decals go straight into the record, while motions are first collected
 * in a local array and then spread over the shots they last for.
 */
#include "data/weapon_reader.h"

namespace {

/// Fills the fields with the values of a key, one by one. False when there is no such key.
template <class... Values>
bool ReadValues(RecordReader& from, const std::string& key, Values&... fields) {
    const CLTAElement* const list = from.Find(key);
    if (!list) return false;
    // The fold over the comma operator runs from left to right, so the first field gets position
    // 1, the second position 2. The order of arguments in a call must therefore be the order of
    // values in the table.
    int number = 0;
    (from.ReadValue(fields, *list, ++number), ...);
    return true;
}

void ReadReact(RecordReader& from, const std::string& key, WeaponReact& react) {
    ReadValues(from, key, react.m_nValue, react.m_fMinimum, react.m_fMaximum);
}

void ReadReacts(RecordReader& from, const std::string& key, WeaponBute::Reacts<13>& reacts) {
    for (std::size_t i = 0; i < reacts.size(); ++i) ReadReact(from, key + std::to_string(i + 1), reacts[i]);
}

// Keys have two numbers: "ShotReactYaw2_5" fills reacts[1][4].
void ReadShotReacts(RecordReader& from, const std::string& key, WeaponBute::Reacts3x13& reacts) {
    for (std::size_t i = 0; i < reacts.size(); ++i) ReadReacts(from, key + std::to_string(i + 1) + "_", reacts[i]);
}

// Continuous fire: the table says until which shot a motion holds, the record has an entry for every shot.

constexpr std::size_t kMotionKeys = 15;
constexpr std::size_t kPrefireLength = 7;  // of "prefire", which such a motion's name begins with

WeaponMotion ReadMotion(RecordReader& from, std::size_t number, std::size_t& found) {
    WeaponMotion motion;
    found +=
        ReadValues(from, "ContinuousFireMotionData" + std::to_string(number), motion.m_nShots, motion.m_Name,
                   motion.m_fRate, motion.m_bFlag, motion.m_SecondName, motion.m_fSecondRate, motion.m_bSecondFlag);
    // Rates that aren't positive become 1, also in a motion whose key is missing.
    if (motion.m_fRate <= 0) motion.m_fRate = 1;
    if (motion.m_fSecondRate <= 0) motion.m_fSecondRate = 1;
    return motion;
}

/// "prefire1" becomes "prefire_L1".
FixedText<80> NameLooped(std::string_view name) {
    std::string looped(name);
    // The place is counted, not searched for. The min keeps insert from throwing on a name shorter
    // than seven characters: "abc" becomes "abc_L".
    return std::string_view(looped.insert(std::min(kPrefireLength, name.size()), "_L"));
}

/// What is more than the record can hold is left out.
void ReadMotions(RecordReader& from, WeaponBute& weapon) {
    std::array<WeaponMotion, kMotionKeys> motions;
    std::size_t found = 0;
    for (std::size_t i = 0; i < kMotionKeys; ++i) motions[i] = ReadMotion(from, i + 1, found);

    WeaponBute::Motions& entries = weapon.ContinuousFireMotionData;
    std::size_t count = 0;
    std::int32_t shots = 0;
    bool isLooping = false;
    // The number of keys found serves as a length here, so the keys must run from 1 without a gap.
    for (const WeaponMotion& motion : std::span(motions).first(found)) {
        // m_nShots is a limit counted from the first shot, not a length. Motions with 1 and 3 fill
        // one entry for shot 0 and two for shots 1 and 2.
        for (; shots < motion.m_nShots && count < entries.size(); ++shots) {
            WeaponMotion& entry = entries[count++] = motion;
            if (isLooping) entry.m_Name = NameLooped(motion.m_Name);
            // Set only after the entry is named, so the first shot of a flagged motion keeps its
            // name: "prefire1", then "prefire_L1". It stays set for the motions that follow.
            isLooping = isLooping || motion.m_bFlag;
        }
        // The second name takes an entry of its own behind the motion's shots. It moves count but
        // not shots, so entries can outnumber shots.
        if (!motion.m_SecondName.empty() && count < entries.size()) {
            WeaponMotion& entry = entries[count++];
            entry.m_bSecondOnly = true;
            entry.m_SecondName = motion.m_SecondName;
            entry.m_fSecondRate = motion.m_fSecondRate;
        }
        shots = motion.m_nShots;
    }
    weapon.ContinuousFireMotionCount = static_cast<std::int32_t>(count);
}

/// One with an unknown direction leaves its entry to the next.
void ReadDirections(RecordReader& from, WeaponBute::Directions& directions) {
    constexpr std::uint8_t kCodes[] = {1, 2, 5, 3, 4};
    auto entry = directions.begin();
    for (std::size_t i = 1; i <= directions.size(); ++i) {
        // Starts out of range, so a direction that isn't filled in counts as unknown.
        std::uint32_t direction = std::size(kCodes);
        if (!ReadValues(from, "AttackDirection" + std::to_string(i), entry->m_Text1, entry->m_Text2, direction)) {
            continue;
        }
        // Moves on only after a known direction, which packs the entries without gaps. The table's
        // 2 is stored as 5.
        if (direction < std::size(kCodes)) (entry++)->m_nCode = kCodes[direction];
    }
}

void ReadDecals(RecordReader& from, WeaponBute& weapon) {
    for (std::size_t i = 0; i < weapon.KnifeDecalEffect.size(); ++i) {
        WeaponDecal& decal = weapon.KnifeDecalEffect[i];
        // Adds 1 for a key that exists. The count has to be 0 before, as it is never reset here.
        weapon.KnifeDecalEffectCount +=
            ReadValues(from, "KnifeDecalEffect" + std::to_string(i + 1), decal.m_Texts[0], decal.m_Texts[1],
                       decal.m_Texts[2], decal.m_nValue, decal.m_fValue, decal.m_bFlag);
    }
}

}  // namespace

void ReadWeaponEntries(RecordReader& from, WeaponBute& weapon) {
    ReadReacts(from, "CameraYawAndPitch", weapon.CameraYawAndPitch);
    ReadShotReacts(from, "ShotReactYaw", weapon.ShotReactYaw);
    ReadShotReacts(from, "ShotReactPitch", weapon.ShotReactPitch);
    ReadMotions(from, weapon);
    ReadDirections(from, weapon.AttackDirection);
    ReadDecals(from, weapon);
}
