using Addons.Trails;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Rendering.Particles;

namespace KX.Game;

/// <summary>Which renderers a <see cref="MatAlphaOut"/> fades.</summary>
public enum MatAlphaOutType
{
    ParticleSystem = 0,
    WeaponTrail = 1,
    ParticleSystem_And_WeaponTrail = 2,
    MeshRenderer = 3,
    MeshRenderer_ParticleSystem_And_WeaponTrail = 4,
}

/// <summary>The shader property of the colour that fades.</summary>
public enum MatColorNameType
{
    _Color = 0,
    _TintColor = 1,
}

/// <summary>One stage of a fade: a delay, and then a change from one alpha to another.</summary>
[Record]
public sealed class MatAlphaOutData
{
    /// <summary>The delay before this stage of the fade, in seconds; negative for a stage that never starts.</summary>
    public float fadeStartTime = 0.8f;
    public float fadeOutTime = 0.4f;
    public float startAlpha;
    public float endAlpha;

    /// <summary>
    /// Whether the stage has the same start alpha as the previous one, instead of <see cref="startAlpha"/>. The first stage starts at the material's
    /// alpha. In an <see cref="Framework.EffectXiFengCi"/>, each stage starts at the current alpha instead.
    /// </summary>
    public bool isUseCurAlphaAsStartAlpha;

    /// <summary>Whether the alphas of this stage range from 0 to 255, instead of from 0 to 1.</summary>
    public bool isAlpha255;

    internal float From(float current) => isUseCurAlphaAsStartAlpha ? current : Share(startAlpha);

    internal float To => Share(endAlpha);

    private float Share(float alpha) => isAlpha255 ? alpha / 255 : alpha;
}

/// <summary>Fades an effect each time it is enabled: to 0, or in stages. Fades its object's renderer, the weapon trails below, or both.</summary>
public class MatAlphaOut : Behaviour
{
    public float fadeStartTime = 0.8f;

    /// <summary>The duration of a fade without stages, in seconds; 0 for no fade.</summary>
    public float fadeOutTime = 0.4f;
    public MatAlphaOutType MatAlphaOutType;
    public MatColorNameType matColorNameType;

    /// <summary>The name of the shader property that fades; empty for that of <see cref="matColorNameType"/>.</summary>
    public string matColorName = "";
    public List<MatAlphaOutData> matAlphaOutDatas = [];

    private readonly List<MatData> matDatas = [];

    /// <summary>The fade from the material's alpha to 0, used if <see cref="matAlphaOutDatas"/> is empty.</summary>
    private readonly MatAlphaOutData single = new() { isUseCurAlphaAsStartAlpha = true };
    private FadeClock clock;
    private int curMatAlphaOutIndex;
    private bool isOver;

    protected override void OnAdded()
    {
        if (matColorName.Length == 0) matColorName = matColorNameType.ToString();
        var own = MatAlphaOutType is MatAlphaOutType.MeshRenderer or MatAlphaOutType.MeshRenderer_ParticleSystem_And_WeaponTrail ? GetComponent<MeshRenderer>() : null as Renderer;
        if (!own && MatAlphaOutType is not (MatAlphaOutType.WeaponTrail or MatAlphaOutType.MeshRenderer)) own = GetComponent<ParticleSystem>();
        Add(own, null);
        if (MatAlphaOutType is MatAlphaOutType.ParticleSystem or MatAlphaOutType.MeshRenderer) return;
        var trails = new List<WeaponTrail>();
        GetComponentsInChildren(trails, includeInactive: true);
        foreach (var trail in trails) Add(trail, trail);
    }

    protected override void OnEnable()
    {
        (single.fadeStartTime, single.fadeOutTime) = (fadeStartTime, fadeOutTime);
        foreach (var data in matDatas)
        {
            data.ResetColor();
            data.Trail.OrNull()?.Activate();
        }

        curMatAlphaOutIndex = 0;
        isOver = matAlphaOutDatas.Count == 0 && fadeOutTime <= 0;
        BeginStage();
    }

    protected override void OnFrame()
    {
        if (isOver || Stage.fadeStartTime < 0) return;
        float progress = clock.Advance(Stage.fadeStartTime, Stage.fadeOutTime, Time.DeltaTime);
        if (progress < 0) return;
        foreach (var data in matDatas) data.UpdateAlpha(progress);
        if (progress < 1) return;
        isOver = ++curMatAlphaOutIndex >= matAlphaOutDatas.Count;
        if (!isOver) BeginStage();
    }

    protected override void OnDisable()
    {
        foreach (var data in matDatas)
        {
            data.ResetColor();
            if (!data.Trail) continue;
            data.Trail.Deactivate();
            data.Trail.ResetTrail();
        }
    }

    private MatAlphaOutData Stage => matAlphaOutDatas.Count > 0 ? matAlphaOutDatas[curMatAlphaOutIndex] : single;

    private void BeginStage()
    {
        clock.Begin();
        foreach (var data in matDatas) data.Begin(Stage);
    }

    private void Add(Renderer? renderer, WeaponTrail? trail)
    {
        if (renderer.OrNull()?.Material is { } material && material.HasProperty(matColorName)) matDatas.Add(new MatData(material, matColorName, trail));
    }

    /// <summary>One material that fades.</summary>
    private sealed class MatData(Material material, PropertyId mainColor, WeaponTrail? trail)
    {
        private readonly Color originalColor = material.GetColor(mainColor);
        private float curAlpha;
        private float endAlpha;

        /// <summary>The weapon trail to which the material belongs; null for other renderers.</summary>
        public WeaponTrail? Trail { get; } = trail;

        public void ResetColor()
        {
            curAlpha = originalColor.A;
            material.SetColor(mainColor, originalColor);
        }

        public void Begin(MatAlphaOutData stage) => (curAlpha, endAlpha) = (stage.From(curAlpha), stage.To);

        public void UpdateAlpha(float progress) => material.SetColor(mainColor, originalColor.WithAlpha(Mathx.Lerp(curAlpha, endAlpha, progress)));
    }
}
