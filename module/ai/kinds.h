// Kinds of monsters (GetAIKind) that are treated in ways of their own.
#pragma once

inline constexpr int kFireproofKind = 89;  ///< only the strongest hit can hurt it
inline constexpr int kPenguinKind = 234;   ///< of the tower's bonus stage: a peaceful one
