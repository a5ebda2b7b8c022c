namespace KX.Game;

/// <summary>Copies of one piece of an effect. They lie below it, rest between two plays, and die with it.</summary>
public sealed class Copies(GameObject template, Transform owner)
{
    private readonly Stack<GameObject> resting = [];

    /// <summary>Gives one that is hidden, unturned, at the owner's place.</summary>
    public GameObject Take()
    {
        var copy = resting.Count > 0 ? resting.Pop() : Make();
        Reset(copy.Transform);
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

    /// <summary>Puts something where its parent is, unturned and in its own size.</summary>
    public static void Reset(Transform part) => (part.LocalPosition, part.LocalRotation, part.LocalScale) = (default, Quaternion.Identity, Vector3.One);

    private GameObject Make()
    {
        var copy = GameObject.Instantiate(template, owner);
        copy.SetActive(false);
        return copy;
    }
}
