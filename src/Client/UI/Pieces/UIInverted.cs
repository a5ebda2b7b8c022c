using Engine.Graphics;
using Engine.Rendering;
using Engine.Rendering.Particles;
using KX.Core;

namespace KX.Game;

/// <summary>Shows a model on a mirroring floor before a picture, as a panel does. Its up looks out of the floor, whose shader reads "_UIReflectTexture".</summary>
/// <remarks>All such panels share one reflection and one picture behind them. When the upper of two closes, the lower one's picture is back.</remarks>
[Exposed]
public sealed class UIInverted : Behaviour
{
    private static readonly PropertyId reflectionId = "_UIReflectTexture", mainId = "_MainTex", secondId = "_SecTex", thirdId = "_ThrTex";

    private static RenderTexture? reflectTexture;
    private static Material? skyMaterial;
    private static Material? skyMaterial2;

    /// <summary>Those that are there, the foremost last.</summary>
    private static readonly List<UIInverted> open = [];

    private Texture? texture, secondTexture, thirdTexture;
    private bool inited;
    private int seenVersion = -1;

    // Held for scripts and templates.
    [Exposed] public LayerMask reflectionMask;
    [Exposed] public ParticleSystem? effect;

    /// <summary>How far above <see cref="waterPoint"/> the floor mirrors.</summary>
    [Exposed] public float clipPlaneOffset = 0.05f;

    /// <summary>Lies on the floor.</summary>
    [Exposed] public Transform? waterPoint;

    [Exposed] public Camera? mainCamera;

    /// <summary>Sees what the floor mirrors, and not the floor.</summary>
    [Exposed] public Camera? reflectCamera;

    static UIInverted() => Facade.Over += static () =>
    {
        DestroyNow(reflectTexture);
        (reflectTexture, skyMaterial, skyMaterial2) = (null, null, null);
        SecondPanel.IsShown = false;
    };

    /// <summary>The picture of the panel behind the second one.</summary>
    [Exposed]
    public static Texture? bg
    {
        get => SecondPanel.Background;
        set => SecondPanel.Background = value;
    }

    /// <summary>The last panel that got its picture is smaller than the screen.</summary>
    [Exposed]
    public static bool isSecondPanel
    {
        get => SecondPanel.IsShown;
        set => SecondPanel.IsShown = value;
    }

    /// <summary>The matrix that takes each place to the one opposite it.</summary>
    [Exposed] public static Matrix4x4 CalculateReflectionMatrix(Matrix4x4 reflectionMat, Vector4 plane) => new Mirror(new Plane(plane)).Matrix;

    /// <summary>Makes a plane, as the camera sees it, the near side of a projection.</summary>
    [Exposed] public static Matrix4x4 CalculateObliqueMatrix(Matrix4x4 projection, Vector4 clipPlane) => Mirror.CutAt(clipPlane, projection);

    /// <summary>Puts pictures behind the panel, and gives it its share of the screen, in the middle.</summary>
    /// <param name="sec">The second and third layer; without one, that stays as it was.</param>
    [Exposed]
    public void SetBackGround(float witdth, float height, Texture? tex, Texture? sec, Texture? thr)
    {
        CreateSkyMaterial();
        (texture, secondTexture, thirdTexture) = (tex, sec.OrNull() ?? skyMaterial.OrNull()?.GetTexture(secondId), thr.OrNull() ?? skyMaterial.OrNull()?.GetTexture(thirdId));
        ShowBehind();
        if (mainCamera) mainCamera!.Viewport = new Rect(0.5f - (witdth / 2), 0.5f - (height / 2), witdth, height);
        seenVersion = -1;
        isSecondPanel = witdth < 1 || height < 1;
    }

    protected override void OnLateFrame()
    {
        if (!mainCamera || !reflectCamera || !waterPoint) return;
        if (!inited) Init();
        var size = new RenderTextureDescription(Screen.Width, Screen.Height, TextureFormat.Rgba16F, 16);
        if (reflectTexture!.Description != size) reflectTexture.Description = size;
        if (seenVersion != mainCamera!.Transform.Version) Look();
        ShaderGlobals.SetTexture(reflectionId, reflectTexture);
    }

    protected override void OnEnable() => open.Add(this);

    protected override void OnDisable()
    {
        open.Remove(this);
        if (reflectCamera) reflectCamera!.TargetTexture = null;
        inited = false;
        if (open.Count > 0) open[^1].ShowBehind();
    }

    private void Init()
    {
        reflectTexture = reflectTexture.OrNull() ?? new RenderTexture(new RenderTextureDescription(Screen.Width, Screen.Height, TextureFormat.Rgba16F, 16)) { Name = "UI Reflect Texture", Filter = TextureFilter.Bilinear };
        reflectCamera!.TargetTexture = reflectTexture;
        CreateSkyMaterial();
        if (open[^1] == this) ShowBehind();
        inited = true;
    }

    /// <summary>Both cameras get a copy of their sky, so that pictures can be put on it.</summary>
    private void CreateSkyMaterial()
    {
        if (!mainCamera || !reflectCamera) return;
        if (!skyMaterial && mainCamera!.Sky) skyMaterial = new Material(mainCamera.Sky!);
        if (!skyMaterial2 && reflectCamera!.Sky) skyMaterial2 = new Material(reflectCamera.Sky!);
        if (skyMaterial) mainCamera!.Sky = skyMaterial;
        if (skyMaterial2) reflectCamera!.Sky = skyMaterial2;
    }

    private void ShowBehind()
    {
        if (!texture) return;
        foreach (var sky in (ReadOnlySpan<Material?>)[skyMaterial, skyMaterial2])
        {
            if (!sky) continue;
            sky!.SetTexture(mainId, texture);
            sky.SetTexture(secondId, secondTexture);
            sky.SetTexture(thirdId, thirdTexture);
        }
    }

    /// <summary>Puts the second camera where the first one is seen in the floor.</summary>
    private void Look()
    {
        var (eye, mirrored) = (mainCamera!.Transform, reflectCamera!.Transform);
        seenVersion = eye.Version;
        skyMaterial.OrNull()?.SetTextureScale(mainId, new Vector2(0.9f, ((mainCamera.Aspect - 1) / 2) + 1));
        var up = Transform.Up;
        mirrored.Position = new Mirror(waterPoint!.Position + (up * clipPlaneOffset), up).Opposite(eye.Position);
        mirrored.EulerAngles = eye.EulerAngles with { X = -eye.EulerAngles.X };
        reflectCamera.Enabled = true;
    }
}
