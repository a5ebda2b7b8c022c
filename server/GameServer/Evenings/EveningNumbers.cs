using System.Text.Json;
using System.Text.Json.Serialization;

namespace GameServer.Evenings;

/// <summary>How the hours go by, and which lanterns there are. game/scripts/cfg/evening.json says what each number means; the scripts know it, too.</summary>
internal sealed record EveningNumbers(float First, Stretch[] Stretches, float Calm, float Keeps, int Opens, Lantern[] Lanterns)
{
    /// <summary>Those that lie beside the server.</summary>
    /// <exception cref="JsonException">A number is missing, or nobody knows it.</exception>
    public static EveningNumbers Load(string? folder = null) => NumberFile.Load<EveningNumbers>(folder, "evening.json");
}

internal sealed record Stretch(float To, float Seconds);

internal sealed record Lantern(uint Id, string Name, float[] At, float Yaw)
{
    [JsonIgnore] public Vector2 Spot => new(At[0], At[1]);
}
