// The shop of the defence maps: its codes go from 0 to 24; 25 is none. Nothing here keeps state.
#pragma once

/// `mode` and `unlocked` are settings of the buyer, `grade` that of the weapon; `owned`: he has one of the kind.
int SelectDefenceCode(int mode, bool unlocked, int kind, int grade, bool owned);
int GetDefenceCodeKind(int code);  ///< 14 for no code
/// Price in percent, 0 for no code. Modes 11 and 12 are those of the maps of kind 18 and 19.
/// `placed`: how many of the kind he has in the level.
int GetDefenceCodeRate(int code, int placed, int mode);
int GetDefenceMultiplier(int mode, int kind);                ///< how many of a kind a player may have
int GetDefenceTypeValue(int mode, bool unlocked, int kind);  ///< highest grade
int MapDropBoxKind(int kind);                                ///< -1 for none
