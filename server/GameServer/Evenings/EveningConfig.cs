/*
 * Holds the schedule of the day, the door, the entrances and the lanterns, as read from
 * evening.json. Load hands Check to ConfigFile.Load, and Check adds what it finds to the errors
 * instead of stopping at the first. DayClock steps through Phases by index, and Lanterns works
 * with the distances and the lantern ids.
 */
using System.Text.Json.Serialization;
using GameServer.Messages;

namespace GameServer.Evenings;

/// <summary>
/// The configuration of the day and the lanterns, shared with the scripts. The fields are explained in game/scripts/cfg/evening.json.
/// </summary>
internal sealed record EveningConfig(float StartHour, DayPhase[] Phases, float CreatureDistance, float ProtectedRadius, int LanternsToOpen, float[] Door, Entrances Entrances, Lantern[] Lanterns)
{
    [JsonIgnore] public Vector2 DoorSpot => new(Door[0], Door[1]);

    /// <inheritdoc cref="ConfigFile.Load"/>
    public static EveningConfig Load(string? folder = null) => ConfigFile.Load<EveningConfig>(folder, "evening.json", static (config, errors) => config.Check(errors));

    private void Check(ConfigErrors errors)
    {
        // DayClock takes the first phase of 0 seconds as the night. Without one, its index would
        // be -1 and even the first phase would count as day.
        if (!Phases.Any(static phase => phase.Seconds == 0)) errors.Add("phases", "one needs 0 seconds, for the night.");
        // Only configured lanterns can burn, so a higher number could never be reached and the
        // vaults would stay shut.
        if (LanternsToOpen > Lanterns.Length) errors.Add("lanternsToOpen", $"{LanternsToOpen} is more than the number of lanterns, {Lanterns.Length}.");
        errors.CheckSpot("door", Door);
        errors.CheckSpot("entrances.green.at", Entrances.Green.At);
        errors.CheckSpot("entrances.road.at", Entrances.Road.At);
        errors.CheckSpot("entrances.watchtower.at", Entrances.Watchtower.At);
        errors.CheckIds(Lanterns.Select(static lantern => ($"lanterns.{lantern.Name}", lantern.Id)));
        foreach (var lantern in Lanterns) errors.CheckSpot($"lanterns.{lantern.Name}.at", lantern.At);
    }
}

/// <summary>
/// EndHour continues past 24 after midnight. A phase from hour 22 to 26 that takes 600 seconds
/// gives a DayLength of 600 * 24 / 4 = 3600.
/// </summary>
internal sealed record DayPhase(float EndHour, float Seconds);

internal sealed record Entrances(Entrance Green, Entrance Road, Entrance Watchtower);

internal sealed record Entrance(float[] At, float Height, float Yaw)
{
    [JsonIgnore] public Place Place => new() { X = At[0], Y = Height, Z = At[1], Yaw = Yaw };
}

internal sealed record Lantern(uint Id, string Name, float[] At, float Yaw)
{
    [JsonIgnore] public Vector2 Spot => new(At[0], At[1]);
}
