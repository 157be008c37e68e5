// Fighters, and a weapon table of a test's own. Its weapons are named by their place in the text: the first has number
// 0.
//
//     struct Reloading : Armoury {
//         Reloading() : Armoury("(AmmoPerMagazine 30)", "(AmmoPerMagazine 5)") {}
//     };
#pragma once

#include "equipment/weapon.h"
#include "tests/support/fighters.h"
#include "tests/support/packed_tables.h"

#include <unistd.h>
#include <filesystem>
#include <fstream>
#include <initializer_list>

class Armoury : public FightFixture {
protected:
    explicit Armoury(std::initializer_list<std::string_view> weapons) {
        std::string text;
        for (int number = 0; const std::string_view fields : weapons)
            text += "(Weapon (WeaponIndex " + std::to_string(number++) + ") (ModelFileName gun.ltb) " +
                    std::string(fields) + ")\n";
        std::filesystem::create_directories(m_Folder / "rez/butes");
        std::ofstream(m_Folder / "rez/butes/bf005.ltc", std::ios::binary) << PackLikeSample(text);
        engine.SetDataFolders({m_Folder, PackedTables(), "sample"});
    }
    ~Armoury() override { std::filesystem::remove_all(m_Folder); }

    /// Into the slot that it is made for.
    static CWeapon& Give(CCharacter& character, std::uint16_t weaponId, int slot) {
        CWeapon& weapon = *GetWeapon(CreateWeapon(weaponId, character.tCharacterIndex));
        character.SetWeaponSlotItem(slot, weapon.m_nHandle);
        weapon.SetClipAmmo(weapon.GetMaxClip());
        weapon.SetReserveAmmo(weapon.GetMaxReserveAmmo());
        return weapon;
    }

private:
    std::filesystem::path m_Folder = std::filesystem::temp_directory_path() / ("armoury-" + std::to_string(getpid()));
};
