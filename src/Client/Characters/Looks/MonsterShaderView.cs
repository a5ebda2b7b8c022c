/*
 * Runs a timed dissolve on the listed materials: PlayDissolve enables the shader keyword and sets
 * the start, OnFrame moves it on through Advance, and the end value stays until ResetDissolve
 * disables the keyword.
 */
using Engine.Graphics;

namespace KX.Game;

/// <summary>A <see cref="ShaderView"/> with a second dissolve effect, which changes the shared <see cref="materials"/> instead of copies.</summary>
public class MonsterShaderView : ShaderView
{
    private const string _DISSOLVE_ON = "_DISSOLVEEFFECT_ON";
    private const float DISSOLVE_POWER_BASE = -0.2f, DISSOLVE_POWER_FACTOR = 0.7f;

    private static readonly PropertyId dissolvePowerKey = "_DissolvePower";

    private bool isDissolvePlaying;
    private float dissolveAmount, dissolveSpeed;

    [Stored] public List<Material> materials { get; set; } = [];

    public override void InitShaderView(long entityId)
    {
        base.InitShaderView(entityId);
        // The base call reaches only the base's own ResetDissolve, which isn't virtual, so this
        // effect is reset separately.
        ResetDissolve();
    }

    public void PlayDissolve(float duration)
    {
        (dissolveAmount, dissolveSpeed, isDissolvePlaying) = (duration > 0 ? 0 : 1, duration > 0 ? 1 / duration : 0, true);
        foreach (var material in materials) material.OrNull()?.EnableKeyword(_DISSOLVE_ON);
        // Writes the start value at once; a duration of 0 or less starts at 1 and so finishes
        // here.
        Advance(0);
    }

    public new void ResetDissolve()
    {
        isDissolvePlaying = false;
        foreach (var material in materials) material.OrNull()?.DisableKeyword(_DISSOLVE_ON);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (isDissolvePlaying) Advance(Time.DeltaTime);
    }

    private void Advance(float seconds)
    {
        dissolveAmount = MathF.Min(dissolveAmount + (seconds * dissolveSpeed), 1);
        // Maps progress from 0 to 1 onto -0.2 to 0.5; halfway gives 0.15.
        foreach (var material in materials) material.OrNull()?.SetFloat(dissolvePowerKey, (dissolveAmount * DISSOLVE_POWER_FACTOR) + DISSOLVE_POWER_BASE);
        isDissolvePlaying = dissolveAmount < 1;
    }
}
