-- Effects and animations of skills and hits. "cast" and "hit" are parameters of PlayEffect: the effect, its attachment, delay and duration
-- in seconds. Its target is added when it is played. The moment of a skill's hit is in cfg/fights.json.
-- "spreads" tilts an effect by the slope of the ground within this radius, in metres; "runs" by the slope up to this distance ahead of the
-- caster.
-- "wields" attaches a copy of the caster's weapon to the effect; "ghosts" adds afterimages until the end of the cast.

--- Values of "mountType": the effect stays where it began, follows a bone, follows the entity's position and rotation, or plays at a given
--- position, such as the one that a skill is aimed at.
local ground, bone, agent, world = 0, 1, 3, 4

--- A position in front of the caster's hands, relative to the caster, in metres.
local hands = { 0.2, 1.25, 0.5 }

return {
  --- Marks on the ground that warn of a creature's area skill: a circle around a position, or a sector in front of the creature.
  marks = {
    around = { effect = "mark", path = "npc/ef_yujing_02", mountType = world },
    before = { effect = "mark", path = "npc/ef_yujing_03", mountType = agent },
  },

  --- The effect of lighting a lantern.
  lantern = { effect = "lantern", path = "things/lantern", mountType = world, duration = 2 },

  --- The effects on the target of every hit: by a player ("friend") or by a creature ("foe").
  blow = {
    friend = { effect = "friend", path = "hits/friend", mountType = bone, bone = "HP_body_hit", duration = 0.8 },
    foe = { effect = "foe", path = "hits/foe", mountType = bone, bone = "HP_body_hit", duration = 0.8 },
  },

  --- The effect of a boss entering its next phase.
  rouse = { effect = "rouse", path = "foes/shock", mountType = ground, scale = { 2.4, 2.4, 2.4 }, delay = 0.4, duration = 1.6 },

  --- The default animation of players' skills. "strikes" is the time of the blow in it, in seconds from its start: the animation is played
  --- faster or slower, so that the blow coincides with the skill's hit. Some skills have a "move" of their own. Creatures have an animation
  --- named after each skill.
  move = { name = "cast", strikes = 0.75 },

  skills = {
    moths = {
      sentence = "Moths of light rise around you, hang for a breath, and dart at one foe.",
      cast = { effect = "moths", path = "skills/moths", mountType = ground, position = { 0, 0.6, 0 }, duration = 2 },
    },
    mill_wheel = {
      sentence = "Your own weapon stands around you like the spokes of a mill wheel, and strikes all near you.",
      move = { name = "sweep", strikes = 0.34 },
      cast = { effect = "mill_wheel", path = "skills/mill_wheel", mountType = ground, duration = 0.9, wields = true, spreads = 2.5 },
    },
    thrown_lantern = {
      sentence = "A lantern tumbles through the air, breaks, and leaves a round of fire.",
      cast = { effect = "thrown_lantern", path = "skills/thrown_lantern", mountType = ground, position = { 0.3, 1.5, 0.4 }, delay = 0.2, duration = 2.2 },
    },
    live_wire = {
      sentence = "A jagged thread of lightning joins your hand and a foe.",
      move = { name = "strike", strikes = 0.4 },
      cast = { effect = "live_wire", path = "skills/live_wire", mountType = ground, delay = 0.05, duration = 0.4 },
      hit = { effect = "live_wire_hit", path = "skills/live_wire_hit", mountType = bone, bone = "HP_body_hit", duration = 0.7 },
    },
    shared_light = {
      sentence = "A ribbon of light swings over to a friend and heals him; it also helps him up.",
      cast = { effect = "shared_light", path = "skills/shared_light", mountType = agent, delay = 1.1, duration = 1.1, flySpeed = 14, flyDelay = 0.15, flyOffsetPos = { 0, 1.1, 0 } },
      hit = { effect = "shared_light_hit", path = "skills/shared_light_hit", mountType = agent, duration = 1.3 },
    },
    mill_race = {
      sentence = "Water runs ahead of you, crest by crest, and pikes snap out of it.",
      cast = { effect = "mill_race", path = "skills/mill_race", mountType = ground, delay = 0.1, duration = 1.2, runs = 9 },
    },
    wisps = {
      sentence = "Three wisps curl away and meet at a foe; the fourth flies straight and circles him.",
      cast = { effect = "wisps", path = "skills/wisps", mountType = ground, position = hands, delay = 0.15, duration = 1.5 },
    },
    falling_stars = {
      sentence = "Stars fall into a ring around a foe.",
      cast = { effect = "falling_stars", path = "skills/falling_stars", mountType = world, delay = 0.3, duration = 1.7, spreads = 4 },
    },
    reed_arrows = {
      sentence = "Six arrows cut from reeds fan out, each time another way.",
      cast = { effect = "reed_arrows", path = "skills/reed_arrows", mountType = ground, position = hands, delay = 0.1, duration = 1, runs = 9 },
    },
    swallows = {
      sentence = "Two hundred swallows gather out of the air into one place, and all who stand there feel it.",
      cast = { effect = "swallows", path = "skills/swallows", mountType = world, duration = 1.5, spreads = 2.5 },
    },
    skipping_stone = {
      sentence = "A flat stone leaps ahead over the grass and strikes all in its way.",
      move = { name = "strike", strikes = 0.4 },
      cast = { effect = "skipping_stone", path = "skills/skipping_stone", mountType = ground, position = { 0.2, 0, 0.5 }, delay = 0.1, duration = 1.1, runs = 9 },
    },
    heron = {
      sentence = "You dash ahead, and a heron of light climbs above you and drops on your foe.",
      move = { name = "chop", strikes = 0.58 },
      cast = { effect = "heron", path = "skills/heron", mountType = agent, duration = 1.2, ghosts = true },
    },

    -- The effects of creatures' skills. They are delayed until about the hit; those that fly to the target start earlier.
    claw = { cast = { effect = "slash", path = "foes/slash", mountType = ground, position = { 0, 0.8, 0.9 }, delay = 0.36, duration = 0.6 } },
    pounce = { cast = { effect = "shock", path = "foes/shock", mountType = world, delay = 0.5, duration = 1.4, spreads = 1.5 } },
    clod = { cast = { effect = "clod", path = "foes/clod", mountType = ground, position = { 0.3, 1.8, 0.4 }, delay = 0.35, duration = 2 } },
    stomp = { cast = { effect = "shock", path = "foes/shock", mountType = ground, position = { 0, 0, 1.8 }, scale = { 2, 2, 2 }, delay = 1.1, duration = 1.4, spreads = 1.5 } },
    sweep = { cast = { effect = "slash", path = "foes/slash", mountType = ground, position = { 0, 1.2, 1 }, scale = { 3.2, 3.2, 3.2 }, delay = 0.84, duration = 0.6 } },
    slab = { cast = { effect = "clod", path = "foes/clod", mountType = ground, position = { 0.6, 3, 0.8 }, scale = { 2.6, 2.6, 2.6 }, delay = 0.65, duration = 2 } },
    crash = { cast = { effect = "shock", path = "foes/shock", mountType = world, scale = { 3, 3, 3 }, delay = 1, duration = 1.6 } },
    dark_moths = { cast = { effect = "dark_moths", path = "foes/moths", mountType = ground, position = { 0, 1.6, 0 }, delay = 0.5, duration = 2 } },
    dark_stars = { cast = { effect = "dark_stars", path = "foes/falling_stars", mountType = world, delay = 1.2, duration = 1.7, spreads = 4 } },
    dark_swallows = { cast = { effect = "dark_swallows", path = "foes/swallows", mountType = world, delay = 0.3, duration = 1.5, spreads = 2.5 } },
    knell = { cast = { effect = "toll", path = "foes/toll", mountType = ground, delay = 1.8, duration = 1.6 } },
  },
}
