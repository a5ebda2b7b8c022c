-- What skills and blows look like. "cast" and "hit" are tables as PlayEffect takes them: what is played where, after and for how many
-- seconds. Whom it flies to, and where, they get as they are played. When a skill strikes says cfg/fights.json.

--- Where an effect hangs, as its "mountType". One in the world is played where the skill is aimed at.
local ground, bone, world = 0, 1, 4

--- Before the hands of somebody who faces his foe.
local hands = { 0.2, 1.25, 0.5 }

return {
  --- Every blow that lands, by who has struck.
  blow = {
    friend = { effect = "friend", path = "hits/friend", mountType = bone, bone = "HP_body_hit", duration = 0.8 },
    foe = { effect = "foe", path = "hits/foe", mountType = bone, bone = "HP_body_hit", duration = 0.8 },
  },

  skills = {
    moths = {
      sentence = "Moths of light rise around you, hang for a breath, and dart at one foe.",
      cast = { effect = "moths", path = "skills/moths", mountType = ground, position = { 0, 0.6, 0 }, duration = 2 },
    },
    thrown_lantern = {
      sentence = "A lantern tumbles through the air, breaks, and leaves a round of fire.",
      cast = { effect = "thrown_lantern", path = "skills/thrown_lantern", mountType = ground, position = { 0.3, 1.5, 0.4 }, delay = 0.2, duration = 2.2 },
    },
    live_wire = {
      sentence = "A jagged thread of lightning joins your hand and a foe.",
      cast = { effect = "live_wire", path = "skills/live_wire", mountType = ground, delay = 0.05, duration = 0.4 },
    },
    mill_race = {
      sentence = "Water runs ahead of you, crest by crest, and pikes snap out of it.",
      cast = { effect = "mill_race", path = "skills/mill_race", mountType = ground, delay = 0.1, duration = 1.2 },
    },
    wisps = {
      sentence = "Three wisps curl away and meet at a foe; the fourth flies straight and circles him.",
      cast = { effect = "wisps", path = "skills/wisps", mountType = ground, position = hands, delay = 0.15, duration = 1.5 },
    },
    falling_stars = {
      sentence = "Stars fall into a ring around a foe.",
      cast = { effect = "falling_stars", path = "skills/falling_stars", mountType = world, delay = 0.3, duration = 1.7 },
    },
    reed_arrows = {
      sentence = "Six arrows cut from reeds fan out, each time another way.",
      cast = { effect = "reed_arrows", path = "skills/reed_arrows", mountType = ground, position = hands, delay = 0.1, duration = 1 },
    },
    skipping_stone = {
      sentence = "A flat stone leaps ahead over the grass and strikes all in its way.",
      cast = { effect = "skipping_stone", path = "skills/skipping_stone", mountType = ground, position = { 0.2, 0, 0.5 }, delay = 0.1, duration = 1.1 },
    },
  },
}
