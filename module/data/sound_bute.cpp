/*
 * Loads the list of sounds and finds a sound's number by its name. After loading, AfterLoading
 * builds an index from names to positions in the list, and the lookups go through it. The index
 * borrows its names from the records, so both have to be cleared together.
 */
#include "data/sound_bute.h"

#include "data/data_table.h"
#include "data/host_tables.h"

#include <unordered_map>

namespace {

class SoundTable : public DataTable<SoundBute> {
public:
    SoundTable()
        : DataTable({.name = "CSoundButeMgr",
                     .file = "rez\\butes\\bf007.ltc",
                     .key = "Sound",
                     .failure = "SOUNDINFO_BUTE_FILE Loading Failed",
                     .hostTable = kSoundTable,
                     .slots = kMaxSounds}) {}

    void Read(RecordReader& from, SoundBute& sound) override { from.Read(sound.Name, "SoundName", 0); }

    // A host table needs fewer rows than kMaxSounds; one with exactly that many is refused before
    // anything is taken from it.
    bool FillFromHost(const HostTable& table) override {
        return table.GetRowCount() < kMaxSounds && DataTable::FillFromHost(table);
    }

    /// Of sounds with the same name the last one counts.
    void AfterLoading(TableSource) override {
        for (std::uint16_t number = 0; const SoundBute& sound : Records()) {
            // Sounds without a name stay out of the index but still use up a number, so numbers
            // match places in the list.
            if (!sound.Name.empty()) m_Numbers[sound.Name] = number;
            ++number;
        }
    }

    void Clear() {
        // Goes first, because the keys point into the records that the base class clears next.
        m_Numbers.clear();
        DataTable::Clear();
    }

    const SoundBute* Find(std::string_view name, std::uint16_t& number) const {
        // The name is first cut to the size of the field, as the stored names were, so that an
        // overlong one still matches.
        const auto found = m_Numbers.find(decltype(SoundBute::Name)(name));
        number = found == m_Numbers.end() ? kNoSound : found->second;
        return Get(number);
    }

private:
    std::unordered_map<std::string_view, std::uint16_t> m_Numbers;  ///< the names are those of the records
} g_Sounds;

}  // namespace

bool LoadSoundButeTable() {
    // AfterLoading only adds to the index, so names of an earlier load would stay without this.
    g_Sounds.Clear();
    return g_Sounds.Load();
}
void ClearSoundButeTable() { g_Sounds.Clear(); }
int GetSoundButeCount() { return g_Sounds.GetCount(); }

const SoundBute* FindSoundButeIndex(std::string_view name, std::uint16_t* number) {
    // Returns before number is written, so the caller's variable keeps its value. A name that
    // isn't found sets it to kNoSound.
    if (name.empty()) return nullptr;
    std::uint16_t ignored = kNoSound;
    return g_Sounds.Find(name, number ? *number : ignored);
}

std::optional<std::int16_t> FindSound(std::string_view name) {
    std::uint16_t number = kNoSound;
    if (name.empty() || !FindSoundButeIndex(name, &number)) return {};
    if (number >= kMaxSounds || number >= GetSoundButeCount()) return {};
    return static_cast<std::int16_t>(number);
}
