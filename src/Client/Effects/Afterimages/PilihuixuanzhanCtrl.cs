using Engine.Rendering.Particles;
using KX.Utility;

namespace KX.Game;

/// <summary>Shows copies of a weapon at the marker objects of an effect, one after the other, and fades each out.</summary>
public class PilihuixuanzhanCtrl : Behaviour, ITargetedEffect
{
    /// <summary>The text by which the marker objects are found: children whose name contains it.</summary>
    private const string MarkerName = "point";

    /// <summary>Seconds from the appearance of one weapon copy to the next.</summary>
    public float showIntervalTime = 0.02f;

    /// <summary>Seconds from the appearance of a weapon copy until it has faded.</summary>
    public float fadeOutTime = 0.2f;

    // Settings for the CharacterAlphaCtrl that fades out each weapon copy: see its fields of the same names.
    public Color realSkillColor = Color.White;
    public bool isRealSkill;
    public string mainColorName = "_Color";
    public string shaderName = "";

    [Runtime] public int modelId;

    /// <summary>The weapon that is copied, a hidden child of the effect; null for none.</summary>
    [Runtime] public GameObject? weaponGo;
    [Runtime] public bool isOpen;
    [Runtime] public bool isOff;

    private readonly List<PointData> pointDatas = [];
    private CopyPool? copies;
    private IntervalTimer timer;
    private int showIndex;

    public void EnableResetInfo()
    {
        timer.Begin();
        showIndex = 0;
        foreach (var point in pointDatas) Recycle(point);
    }

    /// <summary>
    /// Takes ownership of a weapon, and shows copies of it at the markers that had none yet. With id 0 or no weapon, destroys the current one.
    /// </summary>
    public void Open(int newModelId, GameObject? newWeaponGo)
    {
        isOpen = newModelId != 0 && newWeaponGo;
        if (!isOpen || newModelId != modelId) ForgetWeapon();
        if (isOpen && !weaponGo) TakeWeapon(newModelId, newWeaponGo!);
        // Two requests at the same time load the weapon twice. The second copy isn't needed.
        else if (isOpen && newWeaponGo != weaponGo) EngineObject.Destroy(newWeaponGo);
        HideAll();
    }

    /// <summary>Shows copies of the current weapon at the markers that had none yet; after <see cref="EnableResetInfo"/>, at all of them.</summary>
    public void Open2()
    {
        isOpen = true;
        HideAll();
    }

    public void Close() => isOpen = false;

    protected override void OnAdded()
    {
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).Name.Contains(MarkerName)) pointDatas.Add(new PointData(Transform.GetChild(i).GameObject));
    }

    protected override void OnFrame()
    {
        if (!weaponGo) return;
        foreach (var point in pointDatas)
            if (point.Weapon && Time.GameTime >= point.CloseTime) Recycle(point);
        if (!isOpen) return;
        for (int due = timer.Advance(showIntervalTime); due > 0 && isOpen; due--)
        {
            isOpen = showIndex < pointDatas.Count;
            if (isOpen) Show(pointDatas[showIndex++]);
        }
    }

    protected override void OnDisable()
    {
        foreach (var point in pointDatas) Recycle(point);
    }

    private void TakeWeapon(int id, GameObject weapon)
    {
        (modelId, weaponGo, copies) = (id, weapon, new CopyPool(weapon, Transform));
        weapon.Transform.SetParent(Transform);
        weapon.Transform.ResetValue();
        var particles = new List<ParticleSystem>();
        weapon.GetComponentsInChildren(particles, includeInactive: true);
        foreach (var particle in particles) particle.GameObject.SetActive(false);
    }

    private void ForgetWeapon()
    {
        foreach (var point in pointDatas) Recycle(point);
        copies?.Clear();
        EngineObject.Destroy(weaponGo);
        (modelId, weaponGo, copies) = (0, null, null);
    }

    private void HideAll()
    {
        for (int i = 0; i < Transform.ChildCount; i++) Transform.GetChild(i).GameObject.SetActive(false);
    }

    private void Show(PointData point)
    {
        var weapon = copies!.Rent();
        weapon.Transform.SetParent(point.Marker.Transform, keepWorldPlacement: false);
        if (weapon.GetComponent<CharacterAlphaCtrl>() is not { } alpha)
        {
            alpha = weapon.AddComponent<CharacterAlphaCtrl>();
            (alpha.fadeOutTime, alpha.mainColorName, alpha.shaderName) = (fadeOutTime, mainColorName, shaderName);
            (alpha.realSkillColor, alpha.isRealSkill, alpha.isOff) = (realSkillColor, isRealSkill, isOff);
        }

        (point.Weapon, point.CloseTime) = (weapon, Time.GameTime + fadeOutTime);
        point.Marker.SetActive(true);
        weapon.SetActive(true);
        alpha.Open();
    }

    private void Recycle(PointData point)
    {
        point.Marker.SetActive(false);
        if (!point.Weapon) return;
        copies!.Return(point.Weapon);
        point.Weapon = null;
    }

    /// <summary>A marker object of the effect, with the copy of the weapon that is visible there.</summary>
    private sealed class PointData(GameObject marker)
    {
        public GameObject Marker { get; } = marker;

        public GameObject? Weapon { get; set; }

        public double CloseTime { get; set; }
    }
}
