// A machine gun in the middle of a field, for matches that hold their players to other weapons.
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
        const HOBJECT gun = engine.objects.Named("Gun").front();
        player.StandAt({0, 0, 0});
        player.Say(MSG_CS_USE_MOUNTED_WEAPON_REQ,
                   GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ{.m_hUser = player.Object(), .m_hWeapon = gun});
        return CMountedObjectMgr::GetInstance().GetMount(0)->GetUser();
    }

    HeadlessEngine& engine;
};
