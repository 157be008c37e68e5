// The host player leaves, and another client goes on with the match. There, rules/resume.h takes it up.
#pragma once

/// Sends the host player's client what he has done and the match as it stands, for whoever takes over. From now on the
/// match reports nothing more.
void HandOverMatch();
