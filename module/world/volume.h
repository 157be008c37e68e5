// The base of all volumes: boxes of a level that know who is inside.
#pragma once

#include "engine/object.h"

#include <cstdint>
#include <vector>

class WaveVolume : public BaseClass {
public:
    WaveVolume();
    ~WaveVolume() override;

    /// Calls the next four, each for its message. A volume replaces them and calls its parent's.
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    virtual void OnPrecreate(ObjectCreateInfo& info, float createdFrom);
    virtual void OnUpdate();  ///< looks who is still inside, five times a second
    virtual void OnTouch(HOBJECT object, float force);
    virtual void OnAllObjectsCreated();

    virtual void ReadProp(ObjectCreateInfo& info);  ///< for an object of the level only
    virtual int GetVolumeIndex() const { return m_nVolumeIndex; }
    virtual bool CanEnter(HOBJECT object) { return true; }
    virtual bool KeepInside(HOBJECT object) { return true; }  ///< false drops it without OnLeave
    virtual void OnEnter(HOBJECT object, float force) {}      ///< it is in the list already
    virtual void OnLeave(HOBJECT object) {}                   ///< it is still in the list
    virtual void RemoveObject(HOBJECT object);                ///< without OnLeave
    virtual void OnClear(HOBJECT object) {}

    bool IsTouching(HOBJECT object) const;
    HOBJECT FindObject(HOBJECT object) const;  ///< the object when it is inside, else null
    void ClearObjects();                       ///< OnClear for each, then nobody is inside

    LTVector m_vFirstCorner, m_vSecondCorner;
    LTVector m_vReference;  ///< the centre of its floor
    int m_nVolumeIndex = -1;
    std::vector<HOBJECT> m_Inside;  ///< in the order of entry
};

/// A living character whom a person plays: some volumes let nobody else in.
bool IsLivingUser(HOBJECT object);
