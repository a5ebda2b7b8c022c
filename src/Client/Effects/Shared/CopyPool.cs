using KX.Utility;

namespace KX.Game;

/// <summary>A pool of copies of one part of an effect. They are children of the effect, and are destroyed with it.</summary>
internal sealed class CopyPool(GameObject template, Transform owner)
{
    private readonly Stack<GameObject> free = [];

    /// <summary>Returns an inactive copy with a reset local transform. A reused copy still has the parent of its last use.</summary>
    public GameObject Rent()
    {
        var copy = free.Count > 0 ? free.Pop() : Make();
        copy.Transform.ResetValue();
        return copy;
    }

    public void Return(GameObject copy)
    {
        copy.SetActive(false);
        free.Push(copy);
    }

    /// <summary>Destroys the copies that are not in use.</summary>
    public void Clear()
    {
        foreach (var copy in free) EngineObject.Destroy(copy);
        free.Clear();
    }

    private GameObject Make() => GameObject.InstantiateAsleep(template, owner);
}
