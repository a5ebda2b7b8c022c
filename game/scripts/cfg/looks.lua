-- What skills and blows look like. "cast" and "hit" are tables as PlayEffect takes them: what is played where, after and for how many
-- seconds. Whom it flies to, and where, they get as they are played. When a skill strikes says cfg/fights.json.

--- Where an effect hangs, as its "mountType".
local ground, bone = 0, 1

return {
  --- Every blow that lands, by who has struck.
  blow = {
    friend = { effect = "friend", path = "hits/friend", mountType = bone, bone = "HP_body_hit", duration = 0.8 },
    foe = { effect = "foe", path = "hits/foe", mountType = bone, bone = "HP_body_hit", duration = 0.8 },
  },

  skills = {
    thrown_lantern = {
      sentence = "A lantern tumbles through the air, breaks, and leaves a round of fire.",
      cast = { effect = "thrown_lantern", path = "skills/thrown_lantern", mountType = ground, position = { 0.3, 1.5, 0.4 }, delay = 0.2, duration = 2.2 },
    },
  },
}
