using KX.Utility;

namespace KX.Game;

/// <summary>Copies of one piece of an effect. They lie below it, rest between two plays, and die with it.</summary>
internal sealed class Copies(GameObject template, Transform owner)
{
    private readonly Stack<GameObject> resting = [];

    /// <summary>Gives one that is hidden, unturned, at the owner's place.</summary>
    public GameObject Take()
    {
        var copy = resting.Count > 0 ? resting.Pop() : Make();
        copy.Transform.ResetValue();
        return copy;
    }

    public void PutBack(GameObject copy)
    {
        copy.SetActive(false);
        resting.Push(copy);
    }

    /// <summary>Gives up those that rest.</summary>
    public void Clear()
    {
        foreach (var copy in resting) EngineObject.Destroy(copy);
        resting.Clear();
    }

    private GameObject Make() => GameObject.InstantiateAsleep(template, owner);
}
