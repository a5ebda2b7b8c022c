-- The lighting of the valley by hour; values are interpolated between two entries.
-- "figures" is additional light on entities, so that they stand out.
-- "far" and "near" name the cloud layers that game/day_lighting.lua lists.
-- "sunWay" is the direction of the light: its angle to the ground, and its heading clockwise from north, in degrees. While sun and moon
-- change places, neither shines.

-- The intensity of a sun or moon that doesn't shine. Exactly 0 would turn shadows off, and the lit shaders would be compiled again during
-- play.
local dark = 0.001

local moonSets, moonRises = { 14, 230, 0 }, { 13, 150, 0 }

return {
  {
    hour = 0,
    sunColor = "#A9BFEA", sunIntensity = 0.8, sunWay = { 40, 185, 0 },
    skyColor = "#18284C", ambientSky = "#4A5F8A", ambientEquator = "#435272", ambientGround = "#333B50", figures = "#3A4866",
    fogColor = "#4A6288", fogEnd = 1300, fogPower = 0.4,
    far = "tatters", near = "none",
  },
  {
    hour = 4.6,
    sunColor = "#A9BFEA", sunIntensity = dark, sunWay = moonSets,
    skyColor = "#2E4272", ambientSky = "#5A6A9A", ambientEquator = "#5C5C80", ambientGround = "#454860", figures = "#303A50",
    fogColor = "#8583AE", fogEnd = 2100, fogPower = 0.42,
  },
  { hour = 4.7, sunColor = "#FF9A6A", sunIntensity = dark, sunWay = { 3, 290, 0 } },
  {
    hour = 5.2,
    sunColor = "#FF9460", sunIntensity = 1.7, sunWay = { 7, 300, 0 },
    skyColor = "#4C62A0", ambientSky = "#8C92C4", ambientEquator = "#A288A8", ambientGround = "#6C6074", figures = "#10141C",
    fogColor = "#DFA29E", fogEnd = 2000, fogPower = 0.42,
    far = "bands", near = "plumes",
  },
  {
    hour = 6,
    sunColor = "#FFB27A", sunIntensity = 2.3, sunWay = { 15, 312, 0 },
    skyColor = "#5F7FB5", ambientSky = "#BCC2EC", ambientEquator = "#CCB4C8", ambientGround = "#8E7E88", figures = "#000000",
    fogColor = "#E8B7A4", fogEnd = 2000, fogPower = 0.44,
    far = "bands", near = "plumes",
  },
  {
    hour = 8.5,
    sunColor = "#FFE2BC", sunIntensity = 2.2, sunWay = { 34, 320, 0 },
    skyColor = "#4E8DC6", ambientSky = "#93ADCC", ambientEquator = "#9592A0", ambientGround = "#7A7058",
    fogColor = "#CFDBE2", fogEnd = 2400, fogPower = 0.43,
    far = "plumes", near = "none",
  },
  {
    hour = 12,
    sunColor = "#FFEBD0", sunIntensity = 1.5, sunWay = { 60, 5, 0 },
    skyColor = "#3F86CC", ambientSky = "#94A8D4", ambientEquator = "#8C8FA4", ambientGround = "#70687A",
    fogColor = "#CFE2EE", fogEnd = 3400, fogPower = 0.5,
    far = "veils", near = "flock",
  },
  {
    hour = 17,
    sunColor = "#FFE0B2", sunIntensity = 2.5, sunWay = { 30, 57, 0 },
    skyColor = "#4E8DC6", ambientSky = "#93ADCC", ambientEquator = "#9592A0", ambientGround = "#7A7058", figures = "#000000",
    fogColor = "#C6D6DE", fogEnd = 2900, fogPower = 0.45,
    far = "plumes", near = "tatters",
  },
  {
    hour = 19.2,
    sunColor = "#FF9E62", sunIntensity = 2.5, sunWay = { 9, 72, 0 },
    skyColor = "#5A6FA8", ambientSky = "#A3A4C8", ambientEquator = "#B4989C", ambientGround = "#7A6660", figures = "#34343C",
    fogColor = "#E9B08C", fogEnd = 1700, fogPower = 0.38,
    far = "bands", near = "plumes",
  },
  {
    hour = 20.2,
    sunColor = "#FF7A4A", sunIntensity = dark, sunWay = { 2, 78, 0 },
    skyColor = "#34467A", ambientSky = "#8790C0", ambientEquator = "#877C98", ambientGround = "#50505E", figures = "#3C4458",
    fogColor = "#8C7C98", fogEnd = 1400, fogPower = 0.38,
  },
  { hour = 20.3, sunColor = "#A9BFEA", sunIntensity = dark, sunWay = moonRises },
  {
    hour = 21.5,
    sunColor = "#A9BFEA", sunIntensity = 0.95, sunWay = { 21, 157, 0 },
    skyColor = "#18284C", ambientSky = "#4A5F8A", ambientEquator = "#435272", ambientGround = "#333B50", figures = "#3A4866",
    fogColor = "#4A6288", fogEnd = 1300, fogPower = 0.4,
    far = "tatters", near = "none",
  },
}
