// The shark merman claws, and when it is hit it may leap and strike down beside somebody. Times in seconds, ranges in
// metres.

SharkMerMan_HP <- 300;
SharkMerMan_MoveSpeed <- 350.0; // cm a second
SharkMerMan_SearchCharacter <- 0.15; // in hundreds
SharkMerMan_Fuel <- 12;
SharkMerMan_CoreDamage <- 2;

SharkMerMan_SkillActiveLength <- 10.0;
SharkMerMan_SkillActiveRate <- 20.0; // percent, at each hit
SharkMerMan_SkillRange <- 4.0;
SharkMerMan_SkillDamage <- 15;
SharkMerMan_Skill_Ready_AnimRate <- 1.0;
SharkMerMan_Skill_Jump_AnimRate <- 1.0;
SharkMerMan_Skill_Attack_AnimRate <- 1.0;
SharkMerMan_Skill_Stand_AnimRate <- 1.0;

SharkMerMan_Weapon_DamageRange <- 4.0;
SharkMerMan_Attack1_Interval <- 1.75;
SharkMerMan_Weapon_Damage1 <- 8;
SharkMerMan_Weapon_FireRange1 <- 3.0;
SharkMerMan_Strike_Delay1 <- 0.5;
SharkMerMan_Attack2_Interval <- 2.0;
SharkMerMan_Weapon_Damage2 <- 10;
SharkMerMan_Weapon_FireRange2 <- 3.0;
