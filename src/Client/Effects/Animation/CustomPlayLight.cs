/*
 * Adds curve values to the initial range and intensity of a light, and multiplies its initial
 * colour by a gradient, each time the base timeline calls SetValue.
 */
using Engine.Rendering;

namespace Framework;

/// <summary>Animates the range, intensity and colour of a light.</summary>
public class CustomPlayLight : CustomPlayValues
{
    public Light? m_light;

    public bool isOpenRange;
    public float initRange;
    public AnimationCurve valuesRange = new();

    public bool isOpenIntensity;
    public float initIntensity;
    public AnimationCurve valuesIntensity = new();

    public bool isOpenColor;
    public Color initColor = Color.White;
    public Gradient valuesColor = new();

    protected override void SetValue(float t, bool isOnDisable)
    {
        // Without a light the timeline still runs, but changes nothing. Properties whose switch is
        // off keep the light's own value.
        if (!m_light) return;
        if (isOpenRange) m_light.Range = initRange + valuesRange.Evaluate(t);
        if (isOpenIntensity) m_light.Intensity = initIntensity + valuesIntensity.Evaluate(t);
        if (isOpenColor) m_light.Color = initColor * valuesColor.Evaluate(t);
    }
}
