using KX.Utility;

namespace KX.Game;

/// <summary>Copies of one piece of an effect. They lie below it, rest between two plays, and die with it.</summary>
internal sealed class CopyPool(GameObject template, Transform owner)
{
    private readonly Stack<GameObject> free = [];

    /// <summary>Gives one that is hidden, unturned, at the owner's place.</summary>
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

    /// <summary>Gives up those that rest.</summary>
    public void Clear()
    {
        foreach (var copy in free) EngineObject.Destroy(copy);
        free.Clear();
    }

    private GameObject Make() => GameObject.InstantiateAsleep(template, owner);
}
