// Objects that are made and dropped all the time, kept for the next one who needs one.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

/// Hands out the first object that is free, as the one before has left it. Objects are destroyed with the pool.
template <class T>
class MemoryPool {
public:
    virtual ~MemoryPool() { ReleaseAll(); }

    /// Makes `count` objects. Each later growth is `factor` times the one before.
    bool Init(std::uint32_t count, std::uint32_t factor) {
        m_nNextGrowSize = count;
        m_nGrowthFactor = factor;
        if (!Grow(count, "AIServerObject")) return false;
        if (m_nNextGrowSize == 0) m_nNextGrowSize = 1;
        m_nNextGrowSize *= m_nGrowthFactor;
        return true;
    }

    /// Null when there is none. The class name only counts for pools whose objects the engine makes.
    T* Allocate(std::string_view className = {}) {
        if (m_nFree == 0) {
            if (!Grow(m_nNextGrowSize, className)) return nullptr;
            m_nNextGrowSize *= m_nGrowthFactor;
        }
        for (Entry& entry : m_Entries) {
            if (entry.inUse) continue;
            entry.inUse = true;
            --m_nFree;
            ++m_nUsed;
            return entry.object;
        }
        return nullptr;
    }

    /// False for an object that isn't from here or isn't in use.
    bool Release(const T* object) {
        for (Entry& entry : m_Entries) {
            if (entry.object != object || !entry.inUse) continue;
            entry.inUse = false;
            ++m_nFree;
            --m_nUsed;
            return true;
        }
        return false;
    }

    void ReleaseAll() {
        m_Entries.clear();
        m_Owned.clear();
        m_nUsed = m_nFree = m_nNextGrowSize = m_nGrowthFactor = 0;
    }

    std::uint32_t GetTotal() const { return static_cast<std::uint32_t>(m_Entries.size()); }
    std::uint32_t GetFree() const { return m_nFree; }

protected:
    /// Pools of engine objects make theirs with the engine, and give each to Add.
    virtual bool Grow(std::uint32_t count, std::string_view /*className*/) {
        for (std::uint32_t i = 0; i < count; ++i) Add(m_Owned.emplace_back(std::make_unique<T>()).get());
        return true;
    }

    void Add(T* object) {
        m_Entries.push_back({object, false});
        ++m_nFree;
    }

    struct Entry {
        T* object;
        bool inUse;
    };
    std::vector<Entry> m_Entries;  ///< in order of creation

private:
    std::vector<std::unique_ptr<T>> m_Owned;
    std::uint32_t m_nUsed = 0;
    std::uint32_t m_nFree = 0;
    std::uint32_t m_nNextGrowSize = 4;
    std::uint32_t m_nGrowthFactor = 2;
};
