-- The colours of what something is worth, from 1 to 5: in the bag, in links and in the glow of loot.

return { "#F6ECDB", "#9CC9A0", "#8FB8DE", "#E59BB0", "#ECA854" }
