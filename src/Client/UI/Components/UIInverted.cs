using Engine.Graphics;
using Engine.Rendering;
using Engine.Rendering.Particles;
using KX.Core;

namespace KX.Game;

/// <summary>
/// Shows a background image behind a model in a panel, and the model's reflection on the floor. The up direction of this component is the normal of
/// the floor.
/// </summary>
/// <remarks>
/// The floor's shader reads the reflection from "_UIReflectTexture". All instances share this texture and one background. When the foremost one
/// closes, the background of the next is restored.
/// </remarks>
[Exposed]
public sealed class UIInverted : Behaviour
{
    private static readonly PropertyId reflectionId = "_UIReflectTexture", mainId = "_MainTex", secondId = "_SecTex", thirdId = "_ThrTex";

    private static RenderTexture? reflectTexture;
    private static Material? skyMaterial;
    private static Material? skyMaterial2;

    /// <summary>The enabled instances. The foremost one is last.</summary>
    private static readonly List<UIInverted> open = [];

    private Texture? texture, secondTexture, thirdTexture;
    private bool inited, isSmall;
    private int mirroredCameraVersion = -1;

    // Unused; kept for scripts and prefabs.
    [Exposed] public LayerMask reflectionMask;
    [Exposed] public ParticleSystem? effect;

    /// <summary>The height of the reflection plane above <see cref="waterPoint"/>.</summary>
    [Exposed] public float clipPlaneOffset = 0.05f;

    /// <summary>A point on the floor that reflects the model.</summary>
    [Exposed] public Transform? waterPoint;

    [Exposed] public Camera? mainCamera;

    /// <summary>Renders the reflection. Must not see the floor itself.</summary>
    [Exposed] public Camera? reflectCamera;

    static UIInverted() => Facade.Over += static () =>
    {
        DestroyNow(reflectTexture);
        (reflectTexture, skyMaterial, skyMaterial2) = (null, null, null);
        SecondPanel.IsShown = false;
    };

    /// <summary>The rendered image of a panel, as the background for a smaller panel in front of it.</summary>
    [Exposed]
    public static Texture? bg
    {
        get => SecondPanel.Background;
        set => SecondPanel.Background = value;
    }

    /// <summary>Whether the panel whose background was set last is smaller than the screen.</summary>
    [Exposed]
    public static bool isSecondPanel
    {
        get => SecondPanel.IsShown;
        set => SecondPanel.IsShown = value;
    }

    /// <summary>Returns the matrix that reflects points at a plane, which is given as its normal and its offset.</summary>
    /// <param name="reflectionMat">Not used.</param>
    [Exposed] public static Matrix4x4 CalculateReflectionMatrix(Matrix4x4 reflectionMat, Vector4 plane) => new Mirror(new Plane(plane)).Matrix;

    /// <summary>Returns an oblique projection, whose near plane is a given plane in camera space.</summary>
    [Exposed] public static Matrix4x4 CalculateObliqueMatrix(Matrix4x4 projection, Vector4 clipPlane) => Mirror.CutAt(clipPlane, projection);

    /// <summary>Sets the background images, and the size of the panel as fractions of the screen. The panel is centred.</summary>
    /// <param name="tex">The first layer of the background; null keeps the whole current background.</param>
    /// <param name="sec">The second layer of the background; null keeps the current one.</param>
    /// <param name="thr">The third layer of the background; null keeps the current one.</param>
    [Exposed]
    public void SetBackGround(float witdth, float height, Texture? tex, Texture? sec, Texture? thr)
    {
        CreateSkyMaterial();
        if (tex)
        {
            (texture, secondTexture, thirdTexture) = (tex, sec.OrNull() ?? skyMaterial.OrNull()?.GetTexture(secondId), thr.OrNull() ?? skyMaterial.OrNull()?.GetTexture(thirdId));
            ApplyBackground();
        }

        if (mainCamera) mainCamera!.Viewport = new Rect(0.5f - (witdth / 2), 0.5f - (height / 2), witdth, height);
        mirroredCameraVersion = -1;
        isSecondPanel = isSmall = witdth < 1 || height < 1;
    }

    protected override void OnLateFrame()
    {
        if (!mainCamera || !reflectCamera || !waterPoint) return;
        if (!inited) Init();
        var size = new RenderTextureDescription(Screen.Width, Screen.Height, TextureFormat.Rgba16F, 16);
        if (reflectTexture!.Description != size) reflectTexture.Description = size;
        if (mirroredCameraVersion != mainCamera!.Transform.Version) UpdateReflectionCamera();
        ShaderGlobals.SetTexture(reflectionId, reflectTexture);
    }

    protected override void OnEnable() => open.Add(this);

    protected override void OnDisable()
    {
        open.Remove(this);
        if (reflectCamera) reflectCamera!.TargetTexture = null;
        inited = false;
        isSecondPanel = open.Count > 0 && open[^1].isSmall;
        if (open.Count > 0) open[^1].ApplyBackground();
    }

    private void Init()
    {
        reflectTexture = reflectTexture.OrNull() ?? new RenderTexture(new RenderTextureDescription(Screen.Width, Screen.Height, TextureFormat.Rgba16F, 16)) { Name = "UI Reflect Texture", Filter = TextureFilter.Bilinear };
        reflectCamera!.TargetTexture = reflectTexture;
        CreateSkyMaterial();
        if (open[^1] == this) ApplyBackground();
        inited = true;
    }

    /// <summary>
    /// Gives <see cref="mainCamera"/> and <see cref="reflectCamera"/> sky materials that all instances share, so that background images can be set on
    /// them.
    /// </summary>
    private void CreateSkyMaterial()
    {
        if (!mainCamera || !reflectCamera) return;
        if (!skyMaterial && mainCamera!.Sky) skyMaterial = new Material(mainCamera.Sky!);
        if (!skyMaterial2 && reflectCamera!.Sky) skyMaterial2 = new Material(reflectCamera.Sky!);
        if (skyMaterial) mainCamera!.Sky = skyMaterial;
        if (skyMaterial2) reflectCamera!.Sky = skyMaterial2;
    }

    private void ApplyBackground()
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

    /// <summary>
    /// Moves and turns the reflection camera to mirror <see cref="mainCamera"/> at the floor, and enables it. Also fits the background to the
    /// aspect ratio.
    /// </summary>
    private void UpdateReflectionCamera()
    {
        var (eye, mirrored) = (mainCamera!.Transform, reflectCamera!.Transform);
        mirroredCameraVersion = eye.Version;
        skyMaterial.OrNull()?.SetTextureScale(mainId, new Vector2(0.9f, ((mainCamera.Aspect - 1) / 2) + 1));
        var up = Transform.Up;
        mirrored.Position = new Mirror(waterPoint!.Position + (up * clipPlaneOffset), up).Opposite(eye.Position);
        mirrored.EulerAngles = eye.EulerAngles with { X = -eye.EulerAngles.X };
        reflectCamera.Enabled = true;
    }
}
