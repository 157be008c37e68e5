// A machine gun in the middle of a field.
#pragma once

#include "protocol/weapon.h"
#include "tests/support/played_match.h"
#include "world/mounted_object.h"

struct GunField {
    static constexpr std::string_view kObjects = R"(
WorldModel
    Name             Place
    Pos              0 90 0
    Dims             50 90 50
WorldModel
    Name             Room
    Pos              900 90 0
    Dims             10 10 10
CMountedObject
    Name             Gun
    MountedType      1
    LocationTrigger  Place
    LocationWeapon   Room
)";

    /// Answers who has it now.
    int Use(MatchClient& player) const {
        player.StandAt({0, 0, 0});
        SitDown(player);
        return CMountedObjectMgr::GetInstance().GetMount(0)->GetUser();
    }
    /// Where he stands, at the "Gun" of any level.
    void SitDown(MatchClient& player) const {
        const HOBJECT gun = engine.objects.Named("Gun").front();
        player.Say(MSG_CS_USE_MOUNTED_WEAPON_REQ,
                   GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ{.m_hUser = player.Object(), .m_hWeapon = gun});
    }

    HeadlessEngine& engine;
};
