// What a user's character looks like.
#pragma once

struct ItemBute;
struct UserInfo;

/// The character with the clothes that belong to it.
void SetCharacterItem(UserInfo& user, const ItemBute& character);

/// In matches with transformations or monsters some characters have a replacement.
void ApplyModeCharacterToSlot(int slot);
