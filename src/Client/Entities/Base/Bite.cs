using Framework;
using KX.Const;
using KX.Utility;

namespace KX.Entites;

/// <summary>
/// Attaches a copy of the bitten entity's model to a bone of the attacker and hides the original, until the entity is released or the
/// attacker is removed.
/// </summary>
internal sealed class Bite(DisplayEntity bitten)
{
    /// <summary>The listener on the visible copy, which releases the entity when the copy is removed with the attacker.</summary>
    private PoolReturnListener? copyListener;
    private Vector3 lastPosition;

    public void Start(DisplayEntity other, string boneName)
    {
        if (other.GetBone(boneName) is not { } jaws || bitten.modelView.OrNull() is not { } model) return;
        if (copyListener) Release();
        var copy = ModelRoots.Copy(model.Transform, jaws, LayerDefine.LAYER_NPC);
        // The copy starts in its initial pose, whatever the entity was doing.
        if (copy.FindDescendant(boneName) is { } held) copy.Position += jaws.Position - held.Position;
        copyListener = copy.GameObject.AddComponent<PoolReturnListener>();
        copyListener.Released = Release;
        bitten.OnBitten(copy);
    }

    /// <summary>Ends the bite. Returns the last world position of the bitten model's copy, or (0, 0, 0) without a bite since the last call.</summary>
    public Vector3 Stop()
    {
        Release();
        var place = lastPosition;
        lastPosition = default;
        return place;
    }

    private void Release()
    {
        if (copyListener)
        {
            lastPosition = copyListener.Transform.Position;
            copyListener.Released = null;
            EngineObject.Destroy(copyListener.GameObject);
            copyListener = null;
        }

        bitten.OnBitten(null);
    }
}
