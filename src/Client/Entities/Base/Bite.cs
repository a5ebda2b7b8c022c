using KX.Const;

namespace KX.Entites;

/// <summary>Shows somebody in another's jaws in place of where he is.</summary>
internal sealed class Bite(DisplayEntity bitten)
{
    private Transform? copy;

    public void Start(DisplayEntity other, string boneName)
    {
        if (other.GetBone(boneName) is not { } jaws || bitten.modelView.OrNull() is not { } model) return;
        EngineObject.Destroy(copy.OrNull()?.GameObject);
        copy = ModelRoots.Copy(model.Transform, jaws, LayerDefine.LAYER_NPC);
        if (bitten.GetBone(boneName).OrNull() is { } held) copy.LocalPosition = bitten.GetClientPos() - held.Position;
        bitten.OnBitten(copy);
    }

    /// <summary>Gives the place where he was seen last; the origin when nobody had him.</summary>
    public Vector3 Stop()
    {
        var place = copy.OrNull()?.Position ?? default;
        EngineObject.Destroy(copy.OrNull()?.GameObject);
        copy = null;
        bitten.OnBitten(null);
        return place;
    }
}
