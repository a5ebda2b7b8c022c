using Engine.Rendering;

namespace KX.Game;

/// <summary>A part of a wave. It becomes visible at its first waypoint, where it breaks out of the ground.</summary>
public class HeiLongBo : PathPiece
{
    public HeiLongBoPathData[] datas = [];
    public float time = 1.2f;

    /// <summary>Whether this part of the wave takes a random path of <see cref="datas"/>, instead of the one at <see cref="index"/>.</summary>
    public bool isRandom = true;
    public int index;

    [Runtime] public MeshRenderer? meshRenderer;

    protected override float Seconds => time;

    protected override HeiLongBoPathData? Choose()
    {
        int chosen = isRandom ? SharedRandom.Range(0, datas.Length) : index;
        return chosen < datas.Length ? datas[chosen] : null;
    }

    protected override void OnAdded() => meshRenderer = GetComponentInChildren<MeshRenderer>(includeInactive: true);

    protected override void OnEnable()
    {
        if (meshRenderer) meshRenderer.Enabled = false;
        base.OnEnable();
    }

    protected override void OnReached()
    {
        if (meshRenderer) meshRenderer.Enabled = true;
        base.OnReached();
    }
}
