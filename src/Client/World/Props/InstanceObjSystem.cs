using System.Collections;
using Engine.Graphics;
using Engine.Rendering;

namespace KX;

/// <summary>Renders the static props of a scene by instancing, without a game object for each.</summary>
/// <remarks>
/// Two child cameras of the main camera are used only for culling. "CullingCamera" determines which props are shown; without it, all are. Props that
/// only "CullingCamera2" sees just cast their shadow.
/// </remarks>
public sealed class InstanceObjSystem : Behaviour
{
    private const float ViewAngle = 25, ViewSize = 6;

    /// <summary>A factor on the bounding spheres, so that no prop is missing at the edge of a view.</summary>
    private const float BoundsMargin = 1.1f;

    private static readonly PropertyId lightMapId = "_Lightmap";
    private static readonly PropertyId lightMapDirectionId = "_LightmapInd";
    private static readonly PropertyId lightMapPlacementId = "_LightmapUV";
    private static readonly PropertyId windId = "_WindOffset";

    public InstanceObjInfo? info;

    /// <summary>Whether "CullingCamera" is made orthographic, rather than perspective.</summary>
    public bool mainCullingOrthographic;

    /// <summary>The offset of the camera "CullingCamera" along the main camera's view, in metres. Negative: behind the main camera.</summary>
    public float shadowCameraZOffset;

    /// <summary>The indexes of the groups in <see cref="info"/> that cast no shadows.</summary>
    public int[] noShadowGroupIndex = [];

    /// <summary>The render queue of the next opaque group. Each group has its own.</summary>
    public int opaque = 2100;

    /// <summary>The render queue of the next alpha-tested group. Each group has its own.</summary>
    public int cutout = 2400;

    /// <summary>The index of the opaque group that is drawn before all others; -1 for none.</summary>
    public int FirstRenderIndex = -1;

    public Texture? lightmapColor;
    public Texture? lightmapDir;

    /// <summary>Objects that this component makes unnecessary. They are destroyed, one in each frame.</summary>
    public GameObject?[] deleteOnPlayList = [];

    private readonly VisibilityGroup culling = new();
    private readonly VisibilityGroup shadowCulling = new();
    private readonly List<StaticInstances> groups = [];
    private readonly List<Material> materials = [];

    /// <summary>The main camera whose child cameras are used for culling.</summary>
    [BareReference] private Camera? eye;

    /// <summary>The prop that each bounding sphere belongs to: the index of its group, and its index in the group.</summary>
    private (int Group, int Place)[] insObjIDs = [];

    protected override void OnFirstFrame()
    {
        var spheres = new List<Vector4>();
        var ids = new List<(int, int)>();
        foreach (var data in info.OrNull()?.objDatas ?? [])
        {
            for (int i = 0; i < data.objWorldBounds.Length; i++)
            {
                ids.Add((groups.Count, i));
                spheres.Add(data.objWorldBounds[i] * new Vector4(1, 1, 1, BoundsMargin));
            }

            groups.Add(CreateGroup(groups.Count, data));
        }

        insObjIDs = [.. ids];
        foreach (var views in (ReadOnlySpan<VisibilityGroup>)[culling, shadowCulling])
        {
            views.SetSpheres(spheres.ToArray());
            views.Changed += (index, _) => Show(index);
        }

        if (deleteOnPlayList.Length > 0) StartRoutine(DeleteOneEachFrame());
    }

    protected override void OnEnable() => ShowAll();

    protected override void OnDisable() => ShowAll();

    protected override void OnFrame()
    {
        if (Camera.Main is not { } main || main == eye) return;
        eye = main;
        SetCulling(main.Transform);
    }

    protected override void Release()
    {
        base.Release();
        culling.Dispose();
        shadowCulling.Dispose();
        foreach (var group in groups) group.Dispose();
        foreach (var material in materials) DestroyNow(material);
    }

    private void SetCulling(Transform eye)
    {
        culling.Camera = eye.Find("CullingCamera").OrNull()?.GetComponent<Camera>();
        shadowCulling.Camera = eye.Find("CullingCamera2").OrNull()?.GetComponent<Camera>();
        if (culling.Camera.OrNull() is { } view)
        {
            view.Transform.LocalPosition = new Vector3(0, 0, shadowCameraZOffset);
            (view.IsOrthographic, view.OrthographicSize, view.FieldOfView) = (mainCullingOrthographic, ViewSize, ViewAngle);
        }

        ShowAll();
    }

    private void ShowAll()
    {
        for (int i = 0; i < insObjIDs.Length; i++) Show(i);
    }

    private void Show(int index)
    {
        var (group, place) = insObjIDs[index];
        bool isSeen = !culling.Camera || culling.IsVisible(index);
        groups[group].Show(place, !IsActiveAndEnabled ? Shown.Nowhere : isSeen ? Shown.Everywhere : shadowCulling.IsVisible(index) ? Shown.ShadowOnly : Shown.Nowhere);
    }

    private StaticInstances CreateGroup(int number, InstanceObjData data)
    {
        var material = new Material(data.objMaterial!) { Name = $"{data.objMaterial!.Name}_INSTANCE", IsInstanced = true };
        materials.Add(material);
        material.RenderQueue = material.IsKeywordEnabled("ALPHA_TEST_ON") ? cutout++ : number == FirstRenderIndex ? 1999 : opaque++;

        var own = new MaterialBlock();
        if (lightmapColor)
        {
            material.EnableKeyword("LIGHTMAP_ON");
            own.SetTexture(lightMapId, lightmapColor);
            own.SetTexture(lightMapDirectionId, lightmapDir);
            own.SetVectors(lightMapPlacementId, data.objLightmapUV);
        }

        if (data.objWind.Length > 0) own.SetFloats(windId, data.objWind);
        bool throwsShadows = Array.IndexOf(noShadowGroupIndex, number) < 0;
        return new StaticInstances(data.objMesh!, material, data.objMatrix, own, GameObject.Layer, throwsShadows ? ShadowCasting.On : ShadowCasting.Off);
    }

    private IEnumerator DeleteOneEachFrame()
    {
        for (int i = deleteOnPlayList.Length - 1; i >= 0; i--)
        {
            yield return null;
            if (deleteOnPlayList[i]) Destroy(deleteOnPlayList[i]);
        }

        deleteOnPlayList = [];
    }
}
