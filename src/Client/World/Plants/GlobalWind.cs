using CustomPipeline;
using Engine.Graphics;

namespace KX;

/// <summary>Tells everything that grows where the wind of the scene blows, and how strongly.</summary>
public sealed class GlobalWind : Behaviour
{
    private static readonly PropertyId windId = "_WindDirection";
    private static readonly SceneShaderGlobals<GlobalWind> winds = new(new GlobalWind { windPower = 0 }, static wind => wind.Tell());

    /// <summary>What plants were told last.</summary>
    private static (float Direction, float Power)? told;

    /// <summary>Degrees from the east towards the north.</summary>
    public float windDirection;
    public float windPower = 1;

    protected override void OnEnable() => winds.Add(this);

    protected override void OnFrame()
    {
        if (winds.Last == this) Tell();
    }

    protected override void OnDisable() => winds.Remove(this);

    private void Tell()
    {
        if (told == (windDirection, windPower)) return;
        told = (windDirection, windPower);
        var (sin, cos) = MathF.SinCos(windDirection * Mathx.DegreesToRadians);
        ShaderGlobals.SetVector(windId, new Vector4(windPower * cos, 0, windPower * sin, 0));
    }
}
