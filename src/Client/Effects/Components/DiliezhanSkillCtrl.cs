using Addons.Trails;

namespace KX.Game;

/// <summary>Enables the weapon trails of an effect only while the effect is active.</summary>
public class DiliezhanSkillCtrl : Behaviour
{
    private readonly List<WeaponTrail> weaponTrails = [];

    protected override void OnAdded() => GetComponentsInChildren(weaponTrails, includeInactive: true);

    protected override void OnEnable()
    {
        foreach (var trail in weaponTrails) trail.Activate();
    }

    protected override void OnDisable()
    {
        foreach (var trail in weaponTrails)
        {
            trail.Deactivate();
            trail.ResetTrail();
        }
    }
}
