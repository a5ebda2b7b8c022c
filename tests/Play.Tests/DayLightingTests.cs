using System.Globalization;
using Engine.Graphics;

namespace Play.Tests;

/// <summary>
/// Renders the valley at different hours, and checks the brightness. To judge a change of the lighting, compare the images with those of an
/// earlier run.
/// </summary>
public class DayLightingTests(SampleGame game) : IClassFixture<SampleGame>
{
    private static readonly (string Name, float Hour)[] hours = [("dawn", 6), ("noon", 12), ("dusk", 19.2f), ("night", 22)];

    /// <summary>The views of the valley: name, position and angles of the camera.</summary>
    private static readonly (string Name, string Place, string Angle)[] views =
    [
        ("lookout", "157, 8.4, 76", "1.4, 346, 0"), ("green", "147, 4.2, 114", "8, 20, 0"), ("jetty", "133, 3.5, 128", "8, 260, 0"),
        ("shore", "66, 3, 108", "2, 18, 0"), ("ridge", "176, 34, 60", "12, 340, 0"), ("ruin", "113, 33, 187", "1, 318, 0"),
    ];

    /// <summary>
    /// The simulated name of the graphics card. Any name selects the render path for graphics cards, null the software renderer.
    /// </summary>
    protected virtual string? Card => null;

    [Fact]
    public void The_valley_gets_darker_towards_night_but_not_black_and_only_areas_near_lights_are_brighter()
    {
        using var ada = new RunningClient(game, "ada", card: Card);
        GameFlowTests.ReachTitle(ada);
        GameFlowTests.Enter(ada, "Ada");
        ada.Ask("KX.AppFacade.uiManager:HideAllUI(); KX.AppFacade.uiManager:HideTopLogo()");
        ada.Ask("require('game.hero').teleport { x = 149.5, y = 2.2, z = 120, yaw = 20 }");
        ada.Ask("require('core.messages').send 'CAMERA_FREEZE'");
        // Sets the hour in each frame, since the server sends its own now and then.
        ada.Ask("shown = 12; OnFrame:Add(function() local day_lighting = require('game.day_lighting') day_lighting.setTime { hour = shown, day_length = 0 } day_lighting.show(0) end)");
        var brightness = new Dictionary<string, float>();
        foreach (var (time, hour) in hours)
        {
            ada.Ask(string.Create(CultureInfo.InvariantCulture, $"shown = {hour}"));
            foreach (var (name, place, angle) in views)
            {
                ada.Ask($"require('core.messages').send('CAMERA_SET_FREEZE', {{ pos = Vector3({place}), angle = Vector3({angle}) }})");
                ada.WaitFrames(3);
                var picture = Texture2D.Decode(File.ReadAllBytes(ada.SaveScreenshot($"{name} at {time}{Card}")))!;
                brightness[$"{name} at {time}"] = Brightness(picture, 0, 0, picture.Width, picture.Height);
                if ((name, time) == ("green", "night")) AssertLantern(picture);
                if ((name, time) == ("jetty", "night")) AssertPosts(picture);
                if ((name, time) == ("shore", "night")) AssertBeacon(ada, brightness["shore at night"]);
            }
        }

        foreach (var (name, _, _) in views)
        {
            float night = brightness[$"{name} at night"], dusk = brightness[$"{name} at dusk"], noon = brightness[$"{name} at noon"];
            Assert.True(night > 0.08f && night < 0.8f * dusk && dusk < noon && noon < 0.75f, $"{name}: {night} at night, {dusk} at dusk, {noon} at noon");
        }

        AssertMeadow(ada);
        ada.Quit();
    }

    /// <summary>Asserts that the meadow isn't brighter in the area of the hero's high-resolution shadow than beside it.</summary>
    private void AssertMeadow(RunningClient player)
    {
        player.Ask("shown = 19.2");
        // Drifting mist and gulls near the camera also change the brightness.
        player.Ask("for _, name in ipairs { 'Mist of the lake', 'gull' } do while GameObject.Find(name) do GameObject.Find(name):SetActive(false) end end");
        player.Ask("require('core.messages').send('CAMERA_SET_FREEZE', { pos = Vector3(143, 24, 118), angle = Vector3(90, 0, 0) })");
        player.WaitFrames(3);
        var picture = TakePicture(0);
        // Waits until no edge of a cloud's shadow, which drifts over the meadow, lies within the area.
        player.Ask("Time.TimeScale = 20");
        for (int i = 1; i < 60 && Brightness(picture, 216, 75, 26, 50) > 1.05f * Brightness(picture, 164, 75, 26, 50); i++) picture = TakePicture(i);
        Assert.InRange(Brightness(picture, 164, 75, 26, 50), 0, 1.07f * Brightness(picture, 118, 75, 26, 50));

        Texture2D TakePicture(int number) => Texture2D.Decode(File.ReadAllBytes(player.SaveScreenshot($"meadow at dusk{Card} {number}")))!;
    }

    /// <summary>Asserts that the hero's lantern lights the middle of the image.</summary>
    private static void AssertLantern(Texture2D picture) =>
        Assert.True(Brightness(picture, picture.Width / 3, picture.Height / 5, picture.Width / 3, picture.Height / 3) > 1.2f * Brightness(picture, 0, 0, picture.Width, picture.Height));

    /// <summary>Asserts that the dark posts of the jetty don't glow.</summary>
    private static void AssertPosts(Texture2D picture) => Assert.True(Brightness(picture, 329, 70, 6, 20) < 0.8f * Brightness(picture, 390, 45, 30, 25));

    /// <summary>Lights the distant beacon on the watchtower, and asserts that it doesn't brighten the whole image.</summary>
    /// <param name="before">The mean brightness of the image without the fire, from 0 to 1.</param>
    private static void AssertBeacon(RunningClient player, float before)
    {
        const string flame = "GameObject.Find('Beacon').Transform:Find('Flame').GameObject";
        player.Ask($"{flame}:SetActive(true)");
        player.WaitFrames(3);
        var picture = Texture2D.Decode(File.ReadAllBytes(player.SaveScreenshot("beacon")))!;
        Assert.InRange(Brightness(picture, 0, 0, picture.Width, picture.Height), 0, 1.15f * before);
        player.Ask($"{flame}:SetActive(false)");
    }

    private static float Brightness(Texture2D picture, int left, int below, int width, int height)
    {
        float sum = 0;
        int count = 0;
        for (int y = below; y < below + height; y++)
        {
            for (int x = left; x < left + width; x++, count++)
            {
                var color = picture.GetPixel(x, y);
                sum += (color.R + color.G + color.B) / 3;
            }
        }

        return sum / count;
    }
}

/// <summary>The tests of <see cref="DayLightingTests"/> with the render path for graphics cards.</summary>
public sealed class GraphicsCardLightingTests(SampleGame game) : DayLightingTests(game)
{
    protected override string Card => " with a card";
}
