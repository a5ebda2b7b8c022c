-- What players can put between colons, such as :smile:. Each is a picture of gui/atlas/emoji with so many moments.

return {
  moments = 8,
  "smile", "laugh", "wink", "love", "wonder", "sleep", "sad", "angry", "heart", "lantern", "flower", "star",
}
