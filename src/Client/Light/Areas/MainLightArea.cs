using Engine.Rendering;

namespace KX;

/// <summary>An area with its own settings for the main light: that of the object tagged "MainLight" or, without one, the scene's sun.</summary>
public sealed class MainLightArea : AreaComponent
{
    public const string TAG_MAINLIGHT = "MainLight";

    private static readonly VolumeStack<MainLightArea> triggerList = new(static volume => WorldLook.Override(volume.Look, seconds: 0));

    /// <summary>The direction of the light, as angles in degrees.</summary>
    public Vector3 rotation;
    public Color color = Color.White;
    public float intensity;

    private LookChange Look => new()
    {
        SunLight = FindLight(),
        Sun = new SunLook { sceneLightColor = color, sceneLightIntensity = intensity },
        SunDirection = new SunDirection(Mathx.Euler(rotation)),
    };

    /// <summary>Copies the current settings of the main light to the area.</summary>
    public void CopyValue()
    {
        if (FindLight() is { } light) (rotation, color, intensity) = (light.Transform.EulerAngles, light.Color, light.Intensity);
    }

    protected override void OnEnterArea() => triggerList.Add(this);

    protected override void OnLeaveArea() => triggerList.Remove(this);

    private static Light? FindLight() => GameObject.FindWithTag(TAG_MAINLIGHT).OrNull()?.GetComponentInChildren<Light>();
}
