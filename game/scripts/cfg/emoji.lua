-- Emoji by the name that players write between colons, such as :smile:. Each is an animation in gui/atlas/emoji; "moments" is its number of
-- frames.

return {
  moments = 8,
  "smile", "laugh", "wink", "love", "wonder", "sleep", "sad", "angry", "heart", "lantern", "flower", "star",
}
