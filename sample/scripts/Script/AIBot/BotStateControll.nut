// What a bot does next. The server asks with an event, the state that the bot is in, and the class of its weapon, and
// reads NextState. Before that it proposes a state, which for an enemy in sight is a way to attack.

// 28 stands, 29 walks its route
// 30 stands and fires, 31 runs at its target, 32 runs to and fro, 33 backs away, 34 comes nearer and 35 backs away past
// one side of the target
// 36 stands on guard, 37 paces there, 38 goes where somebody was, 40 follows its target over jumps with a knife

NextState <- 28;
BotProposal <- 28;

function SetCurState(state) {
    ::BotProposal = state;
}

function DecideNextState(event, state, weapon) {
    local sniper = 4, knife = 7;
    switch (event) {
        case 0:  // a new life
            ::NextState = 28;
            break;
        case 1:  // that is over
            ::NextState = state == 38 ? 37 : state == 40 ? 31 : 29;
            break;
        case 2:  // an enemy, or time for another way to attack
            ::NextState = ::BotProposal;
            if (weapon == knife && ::BotProposal == 34 && RAND(2) == 0) ::NextState = 40;
            if (::BotProposal == 33 && RAND(2) == 0) ::NextState = 35;
            break;
        case 4:  // somebody is near, but out of sight
            ::NextState = weapon == sniper && state != 36 ? 36 : 38;
            break;
    }
}
