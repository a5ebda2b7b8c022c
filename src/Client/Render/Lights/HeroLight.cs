using Engine.Rendering;
using KX.Core;

namespace CustomPipeline;

/// <summary>Keeps the light that throws the hero's sharp shadow between him and the sun.</summary>
/// <remarks>Stands beside a <see cref="CharacterShadowCaster"/>, which rests while there is no hero.</remarks>
internal sealed class HeroLight : Behaviour
{
    /// <summary>Above his feet, the middle of what the light sees.</summary>
    private const float Middle = 1;

    protected override void OnLateFrame()
    {
        if (GetComponent<CharacterShadowCaster>() is not { } caster) return;
        var sun = Light.FindSun(new LayerMask(KeywordIds.exceptUILayer));
        caster.Enabled = sun && HeroTransforms.Agent;
        if (!caster.Enabled) return;
        float distance = (caster.near + caster.far) / 2;
        Transform.SetPositionAndRotation(HeroTransforms.Agent!.Position + new Vector3(0, Middle, 0) - (sun!.Transform.Forward * distance), sun.Transform.Rotation);
    }
}
