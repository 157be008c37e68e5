// The canyon.

class AI3DezivIdovur {
    MaxRound = 4;  // stages

    // Loads the scripts of its monsters.
    function LoadAIScripts() {
        local loader = ScriptLoader();
        foreach (monster in ["HauntedTrooper", "HollowSkel", "Humpty", "SkullTrooper", "WesleyLongbill",
                             "Uranus"])
            loader.LoadScript("Script_Host/AI3_DezivIdovur/" + monster + ".nut");
    }

    // Who comes in each stage.
    function SetRespawnData(rows) { AI3DezivIdovur_AddMonsters(rows); }

    // The time decides some missions: 3 clears them, 4 fails them, and 5 begins them. 2 fails a mission that its stage
    // leaves open, any other value clears it. Stages count from 0 where a mission begins, and from 1 where it ends.
    function GetAiMissionData(missions) {
        local add = function(id, type, time, start, end, sub, reward) {
            local mission = AiMissionInfo();
            mission.m_iType = id;
            mission.m_iTimeEndType = type;
            mission.m_fMissionTime = time;
            mission.m_iStartIndex = start;
            mission.m_iEndIndex = end;
            mission.m_iSubType = sub;
            mission.m_iRewardIndex = reward;
            missions.push_back(mission);
        };
        add(1, 3, 40.0, 0, 1, 2, 0);   // a core has to stand to the end
        add(2, 0, 0.0, 0, 1, 0, -1);   // the cores keep four fifths of their health
        add(3, 0, 0.0, 2, 3, 4, 1);    // both cores have to stand
        add(4, 0, 0.0, 2, 3, 0, -1);   // and no explosive goes off
        add(5, 0, 0.0, 3, 4, 6, 2);    // the last boss
        add(6, 2, 0.0, 3, 4, 0, -1);   // begun by him: a fifth of his health has to go by hits in his head
        add(7, 5, 5.0, 1, -1, 0, -1);  // ride towers are made whole
    }
}

// What each player gets for a cleared stage.
AI3_RoundClearPoint <- 0;
function GetDezivIdovurRoundClearPoint(level) { ::AI3_RoundClearPoint = 10 * level; }

// What the monsters of the first and third stage go for. The radius is how far from its middle they can reach it, in cm.
class AI3WallCore1 {
    Health = 3000.0;
    Radius = 200.0;
}

class AI3WallCore2 {
    Health = 4000.0;
    Radius = 200.0;
}

// Care packages. An event is "1,stage,seconds,0,list of places,list of items,least,most". The numbers
// of the items stand in AI2_Shipyard/AI2_DropBox.nut. Fuel, 5, is of no use here.
class AI3DezivIdovurDropBox {
    DropPositionListCount = 4;
    DropPositionList1 = "1";
    DropPositionList2 = "2";
    DropPositionList3 = "3";
    DropPositionList4 = "4";
    DropItemListCount = 1;
    DropItemList1 = "1,2,3";
    DropEventCount = 4;
    DropEvent1 = "1,1,15,0,1,1,1,1";
    DropEvent2 = "1,2,15,0,2,1,1,1";
    DropEvent3 = "1,3,15,0,3,1,1,1";
    DropEvent4 = "1,4,15,0,4,1,1,1";
}
