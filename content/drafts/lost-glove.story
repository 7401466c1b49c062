// A scene that nobody has finished yet. The developers' menu plays it; docs/stories.md tells how to write one.
# SetChar(SS_oma, 0)
# SetChar(SS_yeti, 3)
SS_oma: "Who has left a glove in my fridge?"
SS_yeti: "That is my hand warmer."
# PlayAnim(SS_oma, Cheer)
SS_oma: "Then bring the other one, dear. The butter is cold as well."
-> END
