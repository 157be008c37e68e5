// What comes out of cocoons: kinds that there are without them, too.

#include "modes/defence/monsters/big_crawler.h"
#include "modes/defence/monsters/boom_crawler.h"
#include "modes/defence/monsters/crawler.h"
#include "modes/defence/monsters/energy_speater.h"
#include "modes/defence/monsters/speedilo_host.h"
#include "shell/class_registration.h"

namespace {

/// Who appears in the middle of the way goes on from there.
template <class Controller>
struct FromNearestPoint : Controller {
    using Controller::Controller;
    // A node that is already set stays, so this doesn't throw a monster back on its way. The
    // search must come before the inherited call, which then finds a node to go on from.
    AI2MapWayPoint* GetPathNode() override {
        if (!this->m_pOwnerEx->m_pCurrentNode) this->m_pOwnerEx->FindNearestNode();
        return Controller::GetPathNode();
    }
};

// Monster gives the body and its values; what is replaced here is the controller, wrapped in
// FromNearestPoint. Controller must have a constructor that takes this monster, because the
// wrapper merely inherits its constructors.
template <class Monster, class Controller>
struct Hatched : Monster {
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<FromNearestPoint<Controller>>(this);
    }
};

}  // namespace

// The base constructor runs first, so the name set here replaces the one the base has set.
struct CocoonSpeedilo : Hatched<SpeediloHost, SpeediloHostController> {
    CocoonSpeedilo() { m_strTypeName = "CocoonSpeedilo"; }
};
struct CocoonEnergySpeater : Hatched<EnergySpeater, EnergySpeaterController> {
    CocoonEnergySpeater() { m_strTypeName = "CocoonEnergySpeater"; }
};
struct CocoonBigCrawler : Hatched<BigCrawler, BigCrawlerController> {
    CocoonBigCrawler() { m_strTypeName = "CocoonBigCrawler"; }
};
struct CocoonSuicideBoomCrawler : Hatched<SuicideBoomCrawler, SuicideBoomCrawlerController> {
    CocoonSuicideBoomCrawler() { m_strTypeName = "CocoonSuicideBoomCrawler"; }
};
struct BossChildSuicideBoomCrawler : Hatched<SuicideBoomCrawler, SuicideBoomCrawlerController> {
    BossChildSuicideBoomCrawler() { m_strTypeName = "BossChildSuicideBoomCrawler"; }
};
// Derives from Crawler directly and so keeps Crawler's own controller, without the step that looks
// for the nearest node.
struct CocoonCrawler : Crawler {
    CocoonCrawler() { m_strTypeName = "CocoonCrawler"; }
};
REGISTER_CLASS(CocoonSpeedilo);
REGISTER_CLASS(CocoonEnergySpeater);
REGISTER_CLASS(CocoonBigCrawler);
REGISTER_CLASS(CocoonSuicideBoomCrawler);
REGISTER_CLASS(BossChildSuicideBoomCrawler);
REGISTER_CLASS(CocoonCrawler);
