// The mission card in which everybody needs an item. The level has four places for them in each layout.

Kings_GetItem_MaxLevelCount <- 2;    // layouts, of which one is drawn
Kings_GetItem_ObjectRegenTime <- 5;  // seconds until the next one lies there
