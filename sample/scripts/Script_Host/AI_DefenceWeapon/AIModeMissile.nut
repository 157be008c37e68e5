// How missiles fly. TimeLengthControl is the seconds for each centimetre of the straight way; mid points lie on that
// way, moved by centimetres to the right and up as the missile is turned at its start.

AIModeMIssileType_0 <- {
    Scale = 1.0,
    HeightScale = 1.0,
    TimeLengthControl = 0.0005,
    MinFlyTime = 0.3,
    MaxFlyTime = 1.0,
    MidPointCount = 1,
    MidPoint_Ratio_1 = 0.5,
    MidPoint_RightValue_1 = 0.0,
    MidPoint_UpValue_1 = 400.0,
    MidPoint_ForwardValue_1 = 0.0
};
