using Engine.Graphics;
using Engine.Rendering;
using KX.Const;
using KX.Utility;

namespace KX.Game;

/// <summary>Fades the materials of a copied weapon or character to alpha 0 after <see cref="Open"/>. Disabling it restores their colours.</summary>
[Exposed]
public class CharacterAlphaCtrl : Behaviour
{
    private static readonly PropertyId cull = "_Cull", sourceBlend = "_SrcBlend", targetBlend = "_DstBlend", light = "_LightIntensity",
        comparison = "_StencilComp", reference = "_Stencil", writeMask = "_StencilWriteMask", readMask = "_StencilReadMask";

    private const int Transparent = 3000;

    /// <summary>Seconds in which the copied weapon or character fades out; 0 to disappear at once.</summary>
    [Exposed] public float fadeOutTime = 0.2f;

    /// <summary>The shader property of the colour whose alpha fades.</summary>
    [Exposed] public string mainColorName = "_Color";

    /// <summary>The colour that replaces each material's own if <see cref="isRealSkill"/> is set. The fade only changes its alpha.</summary>
    [Exposed] public Color realSkillColor = Color.White;
    [Exposed] public bool isRealSkill;

    /// <summary>The name of a shader that permanently replaces that of the materials; empty to keep theirs.</summary>
    [Exposed] public string shaderName = "";

    /// <summary>Whether to render the materials in the transparent queue, and to turn on alpha blending for character shaders.</summary>
    [Exposed] public bool isNeedAlterAlpha = true;
    [Exposed] public float lightIntensity = -1;

    /// <summary>Whether both sides of faces are drawn. Applies only to character shaders, and only with <see cref="isNeedAlterAlpha"/>.</summary>
    [Exposed] public bool isOff;

    [Exposed, Runtime] public bool isOpen;

    private readonly List<MatData> matDatas = [];

    [Exposed] public void Open() => isOpen = true;

    /// <summary>Pauses the fade at its current alpha. <see cref="Open"/> continues it.</summary>
    [Exposed] public void Close() => isOpen = false;

    /// <summary>Applies the component's fields to the materials. Disabling it later restores the colours of this moment, even half faded.</summary>
    /// <param name="isNeedRefreshSetUse">Whether to also restart the fade from the start colour.</param>
    [Exposed]
    public void UpdateParams(bool isNeedRefreshSetUse)
    {
        foreach (var data in matDatas)
        {
            data.SetParams(this);
            if (isNeedRefreshSetUse) data.SetUse();
        }
    }

    /// <summary>Sets the alpha, from 0 to 255. A running fade overwrites it in the next frame.</summary>
    [Exposed]
    public void SetAlpha(float alpha)
    {
        foreach (var data in matDatas) data.Show(alpha / 255);
    }

    protected override void OnAdded()
    {
        Collect<SkinnedMeshRenderer>();
        Collect<MeshRenderer>();
        UpdateParams(true);
    }

    protected override void OnEnable()
    {
        foreach (var data in matDatas) data.SetUse();
    }

    protected override void OnFrame()
    {
        if (!isOpen) return;
        foreach (var data in matDatas) data.UpdateAlpha(Time.DeltaTime);
    }

    protected override void OnDisable()
    {
        foreach (var data in matDatas) data.Recycle();
    }

    private void Collect<T>() where T : Renderer
    {
        var found = new List<T>();
        GetComponentsInChildren(found, includeInactive: true);
        foreach (var renderer in found)
            foreach (var material in renderer.Materials)
                if (material) matDatas.Add(new MatData(material!));
    }

    /// <summary>One material, with its own colour and the progress of its fade.</summary>
    private sealed class MatData(Material material)
    {
        private PropertyId colorId;
        private bool isValid;
        private Color originalColor;
        private Color startColor;
        private float fadeOutTime;
        private float curTime;

        public void SetParams(CharacterAlphaCtrl settings)
        {
            (fadeOutTime, colorId) = (settings.fadeOutTime, settings.mainColorName);
            if (settings.shaderName.Length > 0) SetShader(settings.shaderName);
            if (settings.isNeedAlterAlpha && material.Shader.Name.Contains(GameConst.charactorShader))
            {
                SetFloat(cull, settings.isOff ? (float)CullMode.Off : (float)CullMode.Back);
                SetFloat(sourceBlend, (float)BlendFactor.SourceAlpha);
                SetFloat(targetBlend, (float)BlendFactor.OneMinusSourceAlpha);
            }

            SetFloat(comparison, (float)Comparison.Always);
            SetFloat(reference, 0);
            SetFloat(writeMask, 255);
            SetFloat(readMask, 255);
            if (settings.lightIntensity > 0) SetFloat(light, settings.lightIntensity);
            if (settings.isNeedAlterAlpha) material.RenderQueue = Transparent;
            isValid = material.HasProperty(colorId);
            if (isValid) originalColor = material.GetColor(colorId);
            startColor = settings.isRealSkill ? settings.realSkillColor : originalColor;
        }

        public void SetUse() => Begin(startColor);

        public void Recycle() => Begin(originalColor);

        public void Show(float alpha)
        {
            if (isValid) material.SetColor(colorId, startColor.WithAlpha(alpha));
        }

        public void UpdateAlpha(float seconds)
        {
            if (curTime >= fadeOutTime && curTime > 0) return;
            curTime += seconds;
            Show(fadeOutTime > 0 ? startColor.A * (1 - MathF.Min(curTime / fadeOutTime, 1)) : 0);
        }

        private void Begin(Color color)
        {
            curTime = 0;
            if (isValid) material.SetColor(colorId, color);
        }

        private void SetShader(string name)
        {
            if (ShaderEx.Find(name) is { } shader) material.Shader = shader;
            else GameLog.LogError("shader没找到:" + name);
        }

        private void SetFloat(PropertyId id, float value)
        {
            if (material.HasProperty(id)) material.SetFloat(id, value);
        }
    }
}
