using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>On enabling, passes the sun's light to the ocean material of its object, and calculates the direction of the waves.</summary>
public class VIzariSimple : Behaviour
{
    private static readonly PropertyId directionId = "_FoSunDir";
    private static readonly PropertyId colorId = "_FoSunColor";
    private static readonly PropertyId intensityId = "_FoSunInt";

    public Light? sunLight;

    /// <summary>The direction of the waves in degrees, from north towards west.</summary>
    public float waveAngle;

    /// <summary>The direction of the waves as a unit vector of x and z, calculated from <see cref="waveAngle"/>.</summary>
    public Vector2 waveDir;
    public Material? oceanMaterial;

    protected override void OnAdded() => oceanMaterial = GetComponent<MeshRenderer>().OrNull()?.SharedMaterial;

    protected override void OnEnable()
    {
        var (sin, cos) = MathF.SinCos(waveAngle * Mathx.DegreesToRadians);
        waveDir = new Vector2(-sin, cos);
        if (!sunLight || !oceanMaterial) return;
        oceanMaterial!.SetVector(directionId, new Vector4(sunLight!.Transform.Forward, 0));
        oceanMaterial.SetColor(colorId, sunLight.Color);
        oceanMaterial.SetFloat(intensityId, sunLight.Intensity);
    }
}
