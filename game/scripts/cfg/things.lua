-- The items, by their names in cfg/fights.json, which says what they are worth and where they come from.
-- "use" is the verb on the button, by default "Eat". "picture" is a sprite of gui/atlas/icons, by default the one with the item's name.

return {
  honey_bread = { title = "Honey Bread", sentence = "The inn bakes it before dawn. It is warm still, whatever the hour." },
  dew = { title = "Dew", sentence = "Gathered before the sun could. It still tastes of the night.", use = "Drink" },
  amber = { title = "Amber", sentence = "A summer that nobody remembers, hard and warm in the hand." },
  river_pearl = { title = "River Pearl", sentence = "The brook gives one away every few years, and never says why." },
  moon_glass = { title = "Moon Glass", sentence = "Where lightning met wet sand under a full moon. It hums when it is dark." },
  lantern_heart = { title = "Lantern Heart", sentence = "The flame of an old lantern that went on burning without it." },
}
