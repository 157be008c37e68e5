// How players of both sides climb the four levels of a Vazu6 match. A mutant of the last level wears armour; a soldier
// of the last one is the human boss.
#pragma once

#include "shell/numbers.h"

#include <cstdint>

namespace Nano {

class GamePlayerController_Vazu6;

inline constexpr int kTopLevel = 4;

void ReportMissingLevels();  ///< of the match's table

class PrefermentAgent_Vazu6 {
public:
    explicit PrefermentAgent_Vazu6(GamePlayerController_Vazu6& controller) : m_Controller(controller) {}
    virtual ~PrefermentAgent_Vazu6() = default;
    PrefermentAgent_Vazu6(const PrefermentAgent_Vazu6&) = delete;
    PrefermentAgent_Vazu6& operator=(const PrefermentAgent_Vazu6&) = delete;

    virtual void Update(float /*seconds*/) {}
    virtual void OnDeath() {}
    virtual void OnDamageDealt(const PrefermentAgent_Vazu6& /*victim*/, int /*damageType*/) {}
    virtual void AddExperience(float /*amount*/) {}
    virtual int GetExperience() const { return 0; }
    virtual float ModifyDamage(float amount, std::uint16_t weaponId, int damageType, int attackKind) const = 0;
    bool IsTopLevel() const { return m_nLevel == kTopLevel; }

protected:
    void SendLevel(int experience, int required) const;

    GamePlayerController_Vazu6& m_Controller;
    int m_nLevel = 0;
};

/// A mutant: blows, deaths and boxes bring him on.
class NanoPrefermentAgent_Vazu6 : public PrefermentAgent_Vazu6 {
public:
    NanoPrefermentAgent_Vazu6(GamePlayerController_Vazu6& controller, int experience);
    ~NanoPrefermentAgent_Vazu6() override;

    /// Makes a mutant of the character, at the level that his experience is worth.
    void Start(bool dead, int players, std::uint8_t infector);

    void OnDeath() override;
    void OnDamageDealt(const PrefermentAgent_Vazu6& victim, int damageType) override;
    int GetExperience() const override { return m_nExperience; }
    float ModifyDamage(float amount, std::uint16_t weaponId, int damageType, int attackKind) const override;

private:
    void AddAward(const char* column);
    void Evaluate(bool dead);
    void SetLevel(int level, bool dead, std::uint8_t infector);
    int GetRequired(int level) const;  ///< experience, to leave the level

    int m_nExperience = 0;
    int m_nPlayers = 0;  ///< in the match when he was infected
    std::uint8_t m_nInfector = kNoPlayer;
};

/// A soldier: time brings him on.
class SoldierPrefermentAgent_Vazu6 : public PrefermentAgent_Vazu6 {
public:
    explicit SoldierPrefermentAgent_Vazu6(GamePlayerController_Vazu6& controller);

    void SetExperience(float seconds);

    void Update(float seconds) override;
    void AddExperience(float amount) override;
    float ModifyDamage(float amount, std::uint16_t weaponId, int damageType, int attackKind) const override;

private:
    void Evaluate();
    void SetLevel(int level);
    void SendOwnLevel() const;

    float m_fExperience = 0;  ///< mostly seconds
    float m_fRequired = 0;    ///< to leave the level
};

}  // namespace Nano
