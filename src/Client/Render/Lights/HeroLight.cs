using Engine.Rendering;
using KX.Core;

namespace CustomPipeline;

/// <summary>Keeps the light source of the hero's high-resolution shadow between the hero and the sun.</summary>
/// <remarks>Belongs beside a <see cref="CharacterShadowCaster"/>, which it disables while there is no hero or no sun.</remarks>
internal sealed class HeroLight : Behaviour
{
    /// <summary>Height of the shadow box's centre above the hero's feet, in metres.</summary>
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
