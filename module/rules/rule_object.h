// The one object of a mode's rule. Whoever chooses among the rules needs modes/mode_rules.h.
#pragma once

class GameRule;

/// A mode defines this beside its rule:
/// `template <> GameRule& RuleObject<WaveGameInfo>() { return WaveGameInfo::GetInstance(); }`
template <class Rule>
GameRule& RuleObject();
