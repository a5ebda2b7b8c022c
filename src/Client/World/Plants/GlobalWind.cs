using CustomPipeline;
using Engine.Graphics;

namespace KX;

/// <summary>Sets the shader globals for the direction and strength of the wind, which moves the plants of the scene.</summary>
public sealed class GlobalWind : Behaviour
{
    private static readonly PropertyId windId = "_WindDirection";
    private static readonly SceneShaderGlobals<GlobalWind> winds = new(new GlobalWind { windPower = 0 }, static wind => wind.Publish());

    /// <summary>The wind direction and strength that were last passed to the shaders; null before that.</summary>
    private static (float Direction, float Power)? published;

    /// <summary>The direction in which the wind blows, in degrees from east towards north.</summary>
    public float windDirection;
    public float windPower = 1;

    protected override void OnEnable() => winds.Add(this);

    protected override void OnFrame()
    {
        if (winds.Last == this) Publish();
    }

    protected override void OnDisable() => winds.Remove(this);

    private void Publish()
    {
        if (published == (windDirection, windPower)) return;
        published = (windDirection, windPower);
        var (sin, cos) = MathF.SinCos(windDirection * Mathx.DegreesToRadians);
        ShaderGlobals.SetVector(windId, new Vector4(windPower * cos, 0, windPower * sin, 0));
    }
}
