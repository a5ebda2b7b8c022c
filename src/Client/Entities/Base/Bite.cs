using Framework;
using KX.Const;
using KX.Utility;

namespace KX.Entites;

/// <summary>Shows somebody in another's jaws in place of where he is, until he is free or the other goes.</summary>
internal sealed class Bite(DisplayEntity bitten)
{
    /// <summary>Is part of what is seen of him meanwhile.</summary>
    private PoolReturnListener? seen;
    private Vector3 lastPlace;

    public void Start(DisplayEntity other, string boneName)
    {
        if (other.GetBone(boneName) is not { } jaws || bitten.modelView.OrNull() is not { } model) return;
        if (seen) Free();
        var copy = ModelRoots.Copy(model.Transform, jaws, LayerDefine.LAYER_NPC);
        // It stands as figures begin to, whatever he was doing.
        if (copy.FindNearest(boneName) is { } held) copy.Position += jaws.Position - held.Position;
        seen = copy.GameObject.AddComponent<PoolReturnListener>();
        seen.Released = Free;
        bitten.OnBitten(copy);
    }

    /// <summary>Gives the place where he was seen last; the origin when nobody had him.</summary>
    public Vector3 Stop()
    {
        Free();
        var place = lastPlace;
        lastPlace = default;
        return place;
    }

    private void Free()
    {
        if (seen)
        {
            lastPlace = seen.Transform.Position;
            seen.Released = null;
            EngineObject.Destroy(seen.GameObject);
            seen = null;
        }

        bitten.OnBitten(null);
    }
}
