using Engine.Graphics;

namespace KX;

/// <summary>Tells everything that grows where the wind of the scene blows, and how strongly.</summary>
public sealed class GlobalWind : Behaviour
{
    private static readonly PropertyId windId = "_WindDirection";

    /// <summary>Degrees from the east towards the north.</summary>
    public float windDirection;
    public float windPower = 1;

    private (float Direction, float Power)? told;

    protected override void OnEnable() => Tell();

    protected override void OnFrame() => Tell();

    private void Tell()
    {
        if (told == (windDirection, windPower)) return;
        told = (windDirection, windPower);
        var (sin, cos) = MathF.SinCos(windDirection * Mathx.DegreesToRadians);
        ShaderGlobals.SetVector(windId, new Vector4(windPower * cos, 0, windPower * sin, 0));
    }
}
