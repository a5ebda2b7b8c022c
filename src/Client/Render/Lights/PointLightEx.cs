using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>
/// The lantern at the hero's belt: a point light that has its own shader globals, besides those that the pipeline sets for all lights.
/// </summary>
public class PointLightEx : Behaviour
{
    private const string Keyword = "POINT_LIGHT_ON";

    private static readonly PropertyId positionId = "_PointLightPos";
    private static readonly PropertyId colorId = "_PointLightColor";
    private static readonly PropertyId attenuationId = "_PointLightAtten";

    private static readonly List<PointLightEx> enabledLights = [];

    /// <summary>The light that the shaders use: the most recently enabled one; null if none is enabled.</summary>
    public static PointLightEx? pointLight => enabledLights.Count > 0 ? enabledLights[^1] : null;

    private Light? point;

    /// <summary>Sets the values of the <see cref="Light"/> on the same object. Without one, it does nothing.</summary>
    /// <param name="height">The height above the parent object, in metres.</param>
    public void Init(float range, float intensity, Color color, float height)
    {
        point = GetComponent<Light>();
        if (!point) return;
        (point!.Range, point.Intensity, point.Color) = (range, intensity, color);
        Transform.LocalPosition = Transform.LocalPosition with { Y = height };
        Publish();
    }

    protected override void OnAdded() => point = GetComponent<Light>();

    protected override void OnEnable()
    {
        enabledLights.Add(this);
        ShaderGlobals.SetKeyword(Keyword, true);
    }

    protected override void OnLateFrame() => Publish();

    protected override void OnDisable()
    {
        enabledLights.Remove(this);
        ShaderGlobals.SetKeyword(Keyword, enabledLights.Count > 0);
    }

    private void Publish()
    {
        if (!point || pointLight != this) return;
        ShaderGlobals.SetVector(positionId, new Vector4(Transform.Position, 0));
        ShaderGlobals.SetVector(colorId, (Vector4)(point!.Color.ToLinear() * point.Intensity));
        ShaderGlobals.SetFloat(attenuationId, 1 / MathF.Max(point.Range, 0.01f));
    }
}
