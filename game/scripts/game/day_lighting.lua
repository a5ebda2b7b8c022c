-- The lighting of the valley: sun, fog, clouds and ambient light by the server's time of day and the hero's area.

local actor = require "game.actor"
local hour_lighting = require "cfg.hour_lighting"
local area_lighting = require "cfg.area_lighting"
local scenes = require "scene.scenes"
local server = require "net.server"
local session = require "game.session"

local SkyboxHelper = KX.Game.SkyboxHelper

-- Seconds between two updates of the lighting. The client interpolates between them.
local interval = 1

-- Seconds of the transition when the hero enters or leaves an area with its own lighting.
local areaFadeSeconds = 3

-- The id of the client's area layer that is created below for the areas with their own lighting.
local areaLayer = 1

-- Seconds of the transition from the clouds of one hour to those of another.
local cloudFadeSeconds = 40

--- The index of each cloud layer's strip in the cloud texture, from the bottom. The lowest strip is empty.
local cloudStrips = { none = 0, veils = 1, plumes = 2, flock = 3, bands = 4, stars = 5, tatters = 6, haze = 7 }

local day_lighting = {}

-- The time at which the server last sent the hour, or nil; that hour; and the length of a day in seconds, or 0 if time stands still.
local receivedAt, hour, dayLength
local nextUpdate = 0
local shade

-- The hour whose lighting is shown, and the factors by which the hero's area changes it; nil without such an area.
local shownHour, shownShade

-- The skybox that shows the clouds, and their entry in cfg/hour_lighting.lua.
local skybox, clouds

-- The load operation of the cloud texture. This reference keeps the texture loaded.
local cloudTexture

--- The names of the lighting values with three components, such as colours. They are interpolated between the hours.
local colors = { "sunColor", "skyColor", "ambientSky", "ambientEquator", "ambientGround", "figures", "fogColor", "sunWay" }

--- The names of the lighting values that are single numbers. They are interpolated between the hours.
local numbers = { "sunIntensity", "fogEnd", "fogPower" }

--- The current lighting. The table is reused for each update.
local lighting = {}
for _, name in ipairs(colors) do lighting[name] = { 0, 0, 0 } end

local daylight = { sunColor = { 1, 1, 1 }, sunIntensity = 1, ambientSky = { 1, 1, 1 } }

local function read(color)
  if type(color) ~= "string" then return color end
  local bits = tonumber(color:sub(2), 16)
  return { (bits >> 16 & 255) / 255, (bits >> 8 & 255) / 255, (bits & 255) / 255 }
end

--- Gives each entry the values that it lacks from the entry before it.
for i, now in ipairs(hour_lighting) do
  now.far, now.near = now.far or hour_lighting[i - 1].far, now.near or hour_lighting[i - 1].near
  for _, name in ipairs(colors) do now[name] = read(now[name]) or hour_lighting[i - 1][name] end
  for _, name in ipairs(numbers) do now[name] = now[name] or hour_lighting[i - 1][name] end
end

--- Returns the hour of the valley, from 0 to 24; 17 before the server has sent it.
function day_lighting.hour()
  if not receivedAt then return 17 end
  return dayLength > 0 and (hour + (Time.RealTime - receivedAt) / dayLength * 24) % 24 or hour
end

--- Returns the entries of cfg/hour_lighting.lua before and after an hour, and the progress between them, from 0 to 1.
local function findHours(time)
  for i = #hour_lighting, 1, -1 do
    if hour_lighting[i].hour <= time then
      local after = hour_lighting[i + 1] or hour_lighting[1]
      return hour_lighting[i], after, (time - hour_lighting[i].hour) / ((after.hour - hour_lighting[i].hour) % 24)
    end
  end
end

local function mix(a, b, progress)
  return a + (b - a) * progress
end

local function strip(name)
  return SkyboxHelper.SkyInfo(name ~= "none" and cloudTexture.asset or nil, Vector4(1 / 8, cloudStrips[name] / 8, 0.5, 0.5))
end

--- Blends to the clouds in the given entry of cfg/hour_lighting.lua. A new skybox gets them at once.
local function showClouds(now)
  local present = SkyboxHelper.instance
  if not present or present == skybox and clouds.far == now.far and clouds.near == now.near then return end
  cloudTexture = cloudTexture or KX.AppFacade.resManager:LoadAsset "levels/valley_sky.texture"
  local band, far, near = strip "stars", strip(now.far), strip(now.near)
  if present == skybox then present:BlendToSkybox(band, far, near, cloudFadeSeconds) else present:SetSkybox(band, far, near) end
  skybox, clouds = present, now
end

--- Blends to the lighting of the present hour and of the hero's area within some seconds. Only the clouds take longer.
function day_lighting.show(seconds)
  local before, after, progress = findHours(day_lighting.hour())
  for _, name in ipairs(numbers) do
    lighting[name] = mix(before[name], after[name], progress) * (shade and shade[name] or 1)
  end
  for _, name in ipairs(colors) do
    local color, tint = lighting[name], shade and shade[name]
    for i = 1, 3 do color[i] = mix(before[name][i], after[name][i], progress) * (tint and tint[i] or 1) end
  end
  local place = shade or daylight
  lighting.placeSun, lighting.placeIntensity, lighting.placeSky = place.sunColor or daylight.sunColor, place.sunIntensity, place.ambientSky
  -- Interpolates the heading over the smaller angle.
  lighting.sunWay[2] = before.sunWay[2] + ((after.sunWay[2] - before.sunWay[2] + 540) % 360 - 180) * progress
  KX.WorldLook.SetScene(lighting, seconds)
  showClouds(before)
  nextUpdate = Time.RealTime + seconds
end

--- Updates the lighting of the valley every second if the time, the area or the skybox has changed.
local function update()
  if scenes.surroundings[scenes.name] ~= "valley" or not scenes.isReady or Time.RealTime < nextUpdate then return end
  local time = day_lighting.hour()
  if time == shownHour and shade == shownShade and SkyboxHelper.instance == skybox then return end
  shownHour, shownShade = time, shade
  day_lighting.show(interval)
end

--- Sets the time of day, as the server sends it: the "hour", and "day_length" in seconds, or 0 if time stands still.
function day_lighting.setTime(time)
  receivedAt, hour, dayLength = Time.RealTime, time.hour, time.day_length
end

function day_lighting.start()
  session.entered:Add(function(world)
    day_lighting.setTime(world.time)
    if scenes.name == "world" then day_lighting.show(0) end
  end)
  server.on("TimeOfDay", day_lighting.setTime)
  OnFrame:Add(update)

  local areas = KX.FrameworkFacade.areaManager
  for i, place in ipairs(area_lighting) do place.shape, place.content = 1, tostring(i) end
  areas:CreateAreaLayer(areaLayer, { name = "Shades", areas = area_lighting })
  actor.spawned:Add(function(body)
    if not body.isMainPlayer or scenes.name ~= "world" then return end
    areas:RegisterListener(areaLayer, body.entity.positionAgent, nil, nil, function(area)
      shade = area and area_lighting[area.areaId].light
      day_lighting.show(areaFadeSeconds)
    end, nil)
  end)
  actor.despawning:Add(function(body)
    if not body.isMainPlayer then return end
    areas:UnregisterListener(areaLayer, body.entity.positionAgent)
    shade = nil
  end)
end

return day_lighting
