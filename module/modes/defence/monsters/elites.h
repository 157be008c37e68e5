// The elites of the hard station: monsters that are known from elsewhere, with weapons of their own. The rule rewards
// all players when one is killed.
#pragma once

#include "modes/defence/monsters/big_crawler.h"
#include "modes/defence/monsters/crawler.h"
#include "modes/defence/monsters/demolisher.h"
#include "modes/defence/monsters/disaster.h"
#include "modes/defence/monsters/energy_speater.h"
#include "modes/defence/monsters/spark_mole.h"
#include "modes/defence/monsters/stagger.h"
#include "modes/defence/station_hard/rule.h"

template <class Kind>
class Elite : public Kind {
public:
    Elite(const char* name, const char* weapon) : m_szWeapon(weapon) { this->m_strTypeName = name; }
    const char* GetWeaponClass() const override { return m_szWeapon; }
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override {
        CGameRuleAI2Mode_BrokenStationHard::SendEliteKilledNotice(*this, killer);
        Kind::OnDeath(killer, blow);
    }

private:
    const char* m_szWeapon;
};

struct EliteStagger : Elite<Stagger> {
    EliteStagger() : Elite("EliteStagger", "EliteStaggerWeapon") {}
};

struct EliteSparkMole : Elite<SparkMole> {
    EliteSparkMole() : Elite("EliteSparkMole", "EliteSparkMoleWeapon") {}
};

struct EliteEnergySpeater : Elite<EnergySpeater> {
    EliteEnergySpeater() : Elite("EliteEnergySpeater", "EliteEnergySpeaterGun") {}
};

class EliteBigCrawler : public Elite<BigCrawler> {
public:
    EliteBigCrawler() : Elite("EliteBigCrawler", "EliteBigCrawlerWeapon") {}

protected:
    const char* GetChildClass() const override { return "EliteCrawler"; }
};

/// It comes out of the big one, and nobody is rewarded for it.
class EliteCrawler : public Crawler {
public:
    EliteCrawler() { m_strTypeName = "EliteCrawler"; }
    const char* GetWeaponClass() const override { return "EliteCrawlerWeapon"; }
};

class EliteDemolisher : public Elite<Demolisher> {
public:
    EliteDemolisher() : Elite("EliteDemolisher", "EliteDemolisherWeapon") {}
    void LoadKindRecord() override;
};

/// Once it rages, it does so until it dies.
class EliteDisaster : public Elite<Disaster> {
public:
    EliteDisaster() : Elite("EliteDisaster", "EliteDisasterWeapon") {}
    void LoadKindRecord() override;

protected:
    void EndBerserk() override {}
};
