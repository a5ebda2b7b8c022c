-- Colours of the rarities 1 to 5: in the inventory, in item links and in the glow of loot.

return { "#F6ECDB", "#9CC9A0", "#8FB8DE", "#E59BB0", "#ECA854" }
