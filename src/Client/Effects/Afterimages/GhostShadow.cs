using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>When the next ghosts are left behind.</summary>
public enum GhostShadowType
{
    Time = 0,
    Distance = 1,
}

/// <summary>Leaves ghosts of a figure or a weapon behind it, each in the pose of its moment.</summary>
/// <remarks>A ghost is a mesh with the look of its source, never a copy of whoever wears that.</remarks>
[Exposed]
public class GhostShadow : Behaviour
{
    /// <summary>What carries the ghosts; by itself each stays where it is.</summary>
    [Exposed] public Transform? parent;

    /// <summary>A number of <see cref="GhostShadowType"/>.</summary>
    [Exposed] public int shadowTypeInt;

    /// <summary>Uses no ghost twice.</summary>
    [Exposed] public bool isEveryNewMesh;

    /// <summary>Seconds from one to the next.</summary>
    [Exposed] public float nextCreateIntervalTime = 0.1f;

    /// <summary>Units from one to the next.</summary>
    [Exposed] public float intervalDis = 0.2f;

    /// <summary>Seconds that each is seen.</summary>
    [Exposed] public float lifeTime = 0.3f;

    /// <summary>Seconds after which one that nobody needs any more is given up.</summary>
    [Exposed] public float destroyTime = 20;
    [Exposed] public float scaleFactor = 1;

    // ---- How they fade ---------------------------------------------------------------------------------------

    [Exposed] public bool isAddCharacterAlphaCtrl;
    [Exposed] public string mainColorName = "_Color";
    [Exposed] public string shaderName = "";
    [Exposed] public bool isNeedAlterAlpha = true;

    /// <summary>How much is seen of each at first, up to 255; 0 leaves it to the materials.</summary>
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

    /// <summary>Leaves no more behind. Those that are seen fade as usual.</summary>
    [Exposed] public void Close() => isOpen = false;

    /// <summary>Figures have their pose by now.</summary>
    protected override void OnLateFrame()
    {
        for (int i = shadowDatas.Count - 1; i >= 0; i--)
        {
            var ghost = shadowDatas[i];
            if (ghost.IsUse && Time.GameTime >= ghost.HideTime) ghost.Recycle();
            if (ghost.IsThere && (ghost.IsUse || Time.GameTime < ghost.OverDestoryTime)) continue;
            ghost.Dispose();
            shadowDatas.RemoveAt(i);
        }

        if (isOpen && IsDue()) LeaveBehind();
    }

    protected override void OnDisable()
    {
        foreach (var ghost in shadowDatas) ghost.Dispose();
        shadowDatas.Clear();
    }

    private bool IsDue() => isFirstCreate || (shadowTypeInt == (int)GhostShadowType.Distance
        ? Vector3.Distance(lastPos, Transform.Position) >= intervalDis
        : Time.GameTime - lastCreateTime >= nextCreateIntervalTime);

    private void LeaveBehind()
    {
        // Whoever has changed his clothes meanwhile has other meshes.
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

    /// <summary>One ghost, seen or waiting for its next use.</summary>
    private sealed class ShadowData
    {
        private readonly GameObject go;

        /// <summary>Its own one, in which the pose of a skin is kept.</summary>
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

        /// <summary>Ghosts go with the scene in which they were left behind.</summary>
        public bool IsThere => go;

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

/// <summary>Ends its object at a moment of game time.</summary>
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
