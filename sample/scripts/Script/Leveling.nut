// The levels of the Wave modes, and what they bring.

HighestLevel <- 20;

// Experience until the next level
function GetNextLevel_Exp(level) {
    return 50 + 25 * level;
}

function GetHP(level) {
    ::CurHP <- 100 + 10 * (level - 1);
}

// After every gain of experience
function ProcLevel(player) {
    while (player.m_Level < HighestLevel && player.m_Exp >= GetNextLevel_Exp(player.m_Level)) {
        player.m_Exp = player.m_Exp - GetNextLevel_Exp(player.m_Level);
        player.m_Level = player.m_Level + 1;
    }
}

// He keeps the wounds that he has
function SetHP_LevelUP(player) {
    GetHP(player.m_Level);
    player.m_Health = player.m_Health + ::CurHP - player.m_MaxHealth;
    player.m_MaxHealth = ::CurHP;
}

// Difficulty 0 is easy. Seconds.
function GetRespawnTime(level, difficulty) {
    ::CurRespawnTime <- (difficulty == 0 ? 3.0 : 5.0) + 0.5 * level;
}

// What a player's shots do: a part more with each level, and never more than the highest damage with the same part
DefaultMaxDamage <- 150.0;

function GetDamageRate(level) {
    ::CurDamageRate <- 0.02 * (level - 1);
}

// The soldiers of a team grow with the average level of its players

SuperAI_HPRate <- 1.0; // more, for super soldiers
SuperAI_DamageRate <- 0.5;

function SetAIGrowData(level) {
    ::AIGrowHP <- 100 + 15 * level;
    ::AIGrowAttackDamage <- 20.0 + 2 * level;
}
