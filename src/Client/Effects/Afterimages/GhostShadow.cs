using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Whether afterimages are created at intervals of time or of distance.</summary>
public enum GhostShadowType
{
    Time = 0,
    Distance = 1,
}

/// <summary>Leaves afterimages of a moving character or weapon behind, while <see cref="isOpen"/> is set.</summary>
/// <remarks>An afterimage is a mesh with the materials of its source, never a copy of the whole object.</remarks>
[Exposed]
public class GhostShadow : Behaviour
{
    /// <summary>The parent with which the afterimages move; null if each stays where it was created.</summary>
    [Exposed] public Transform? parent;

    /// <summary>Whether afterimages are created at intervals of time or of distance: a value of <see cref="GhostShadowType"/>.</summary>
    [Exposed] public int shadowTypeInt;

    /// <summary>Whether each afterimage is a new object, instead of reusing a hidden one.</summary>
    [Exposed] public bool isEveryNewMesh;

    /// <summary>Seconds between two afterimages, for <see cref="GhostShadowType.Time"/>.</summary>
    [Exposed] public float nextCreateIntervalTime = 0.1f;

    /// <summary>How far the object moves between two afterimages, for <see cref="GhostShadowType.Distance"/>.</summary>
    [Exposed] public float intervalDis = 0.2f;

    /// <summary>Seconds for which each afterimage is visible.</summary>
    [Exposed] public float lifeTime = 0.3f;

    /// <summary>Seconds from the appearance of an afterimage until its hidden object is destroyed, unless another afterimage reuses it.</summary>
    [Exposed] public float destroyTime = 20;
    [Exposed] public float scaleFactor = 1;

    // ---- Fade ------------------------------------------------------------------------------------------------

    [Exposed] public bool isAddCharacterAlphaCtrl;
    [Exposed] public string mainColorName = "_Color";
    [Exposed] public string shaderName = "";
    [Exposed] public bool isNeedAlterAlpha = true;

    /// <summary>
    /// The alpha of the afterimages, up to 255; 0 for that of their materials. Only works with <see cref="isAddCharacterAlphaCtrl"/>. With
    /// <see cref="isNeedAlterAlpha"/>, the fade overwrites it.
    /// </summary>
    [Exposed] public float alpha;
    [Exposed] public float lightIntensity = -1;

    [Exposed, Runtime] public bool isOpen;

    private readonly List<Renderer> sources = [];
    private readonly List<ShadowData> shadowDatas = [];
    private bool isFirstCreate = true;
    private double lastCreateTime;
    private Vector3 lastPos;

    [Exposed]
    public void Open()
    {
        (isOpen, isFirstCreate) = (true, true);
        foreach (var ghost in shadowDatas) ghost.Recycle();
    }

    /// <summary>Creates no more afterimages. Visible ones stay until their lifetime is over.</summary>
    [Exposed] public void Close() => isOpen = false;

    /// <summary>Hides expired afterimages and creates new ones. Runs late in the frame, when characters have their pose.</summary>
    protected override void OnLateFrame()
    {
        for (int i = shadowDatas.Count - 1; i >= 0; i--)
        {
            var ghost = shadowDatas[i];
            if (ghost.IsUse && Time.GameTime >= ghost.HideTime) ghost.Recycle();
            if (ghost.Exists && (ghost.IsUse || Time.GameTime < ghost.OverDestoryTime)) continue;
            ghost.Dispose();
            shadowDatas.RemoveAt(i);
        }

        if (isOpen && IsDue()) CreateAfterimages();
    }

    protected override void OnDisable()
    {
        foreach (var ghost in shadowDatas) ghost.Dispose();
        shadowDatas.Clear();
    }

    private bool IsDue() => isFirstCreate || (shadowTypeInt == (int)GhostShadowType.Distance
        ? Vector3.Distance(lastPos, Transform.Position) >= intervalDis
        : Time.GameTime - lastCreateTime >= nextCreateIntervalTime);

    private void CreateAfterimages()
    {
        // After a change of clothes, the meshes are others.
        if (isFirstCreate || sources.Exists(static source => !source)) Collect();
        (isFirstCreate, lastCreateTime, lastPos) = (false, Time.GameTime, Transform.Position);
        foreach (var source in sources)
        {
            if (!source || !source.IsActiveAndEnabled) continue;
            var ghost = isEveryNewMesh ? null : shadowDatas.Find(ghost => !ghost.IsUse && ghost.Source == source);
            if (ghost is null) shadowDatas.Add(ghost = new ShadowData(source, this));
            ghost.Show(this);
        }
    }

    private void Collect()
    {
        sources.Clear();
        var (skins, meshes) = (new List<SkinnedMeshRenderer>(), new List<MeshRenderer>());
        GetComponentsInChildren(skins);
        GetComponentsInChildren(meshes);
        sources.AddRange(skins);
        sources.AddRange(meshes);
    }

    /// <summary>One afterimage, visible or pooled.</summary>
    private sealed class ShadowData
    {
        private readonly GameObject go;

        /// <summary>The mesh with the baked pose of a skinned source; null for other sources, whose mesh is shared.</summary>
        private readonly Mesh? pose;
        private readonly CharacterAlphaCtrl? characterAlphaCtrl;

        public ShadowData(Renderer source, GhostShadow trail)
        {
            Source = source;
            go = new GameObject("Ghost");
            go.SetActive(false);
            if (trail.parent) go.Transform.SetParent(trail.parent);
            var renderer = go.AddComponent<MeshRenderer>();
            (renderer.SharedMaterials, renderer.ShadowCasting) = (source.SharedMaterials, ShadowCasting.Off);
            renderer.Mesh = pose = source is SkinnedMeshRenderer ? new Mesh { Name = "Ghost" } : null;
            if (source is MeshRenderer still) renderer.Mesh = still.Mesh;
            if (!trail.isAddCharacterAlphaCtrl) return;
            characterAlphaCtrl = go.AddComponent<CharacterAlphaCtrl>();
            (characterAlphaCtrl.fadeOutTime, characterAlphaCtrl.mainColorName, characterAlphaCtrl.shaderName) = (trail.lifeTime, trail.mainColorName, trail.shaderName);
            (characterAlphaCtrl.isNeedAlterAlpha, characterAlphaCtrl.lightIntensity) = (trail.isNeedAlterAlpha, trail.lightIntensity);
        }

        public Renderer Source { get; }

        /// <summary>Whether the afterimage's object still exists: it may be destroyed with its scene or its parent.</summary>
        public bool Exists => go;

        public bool IsUse { get; private set; }

        public double HideTime { get; private set; }

        public double OverDestoryTime { get; private set; }

        public void Show(GhostShadow trail)
        {
            if (Source is SkinnedMeshRenderer skin) skin.BakeMesh(pose!);
            go.Layer = trail.GameObject.Layer;
            go.Transform.LocalScale = Source.Transform.WorldScale * trail.scaleFactor;
            go.Transform.SetPositionAndRotation(Source.Transform.Position, Source.Transform.Rotation);
            (IsUse, HideTime, OverDestoryTime) = (true, Time.GameTime + trail.lifeTime, Time.GameTime + trail.destroyTime);
            go.SetActive(true);
            if (!characterAlphaCtrl) return;
            characterAlphaCtrl.isOpen = characterAlphaCtrl.isNeedAlterAlpha;
            if (trail.alpha > 0) characterAlphaCtrl.SetAlpha(trail.alpha);
        }

        public void Recycle()
        {
            IsUse = false;
            if (go) go.SetActive(false);
        }

        public void Dispose()
        {
            EngineObject.Destroy(go);
            EngineObject.Destroy(pose);
        }
    }
}

/// <summary>
/// Destroys its object at the game time <see cref="overTime"/> if <see cref="ghostShadow"/> no longer exists. A <see cref="GhostShadow"/> doesn't
/// need it: it destroys its afterimages itself.
/// </summary>
public class GhostShadowItem : Behaviour
{
    public bool isStart;
    public double overTime;
    [Runtime] public GhostShadow? ghostShadow;

    protected override void OnFrame()
    {
        if (!isStart || Time.GameTime < overTime) return;
        isStart = false;
        if (!ghostShadow) EngineObject.Destroy(GameObject);
    }
}
