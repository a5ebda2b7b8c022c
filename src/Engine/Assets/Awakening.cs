namespace Engine.Assets;

/// <summary>Lets the objects of a new scene awake one after the other, over as many frames as that takes.</summary>
/// <remarks>
/// The first hook already finds all of them, and each awakes whole. Frames, routines and delayed calls of those that are awake
/// begin once the last one is.
/// </remarks>
internal sealed class Awakening
{
    private readonly Scene scene;
    private readonly List<GameObject> sleepers = [];
    private int awake;

    public Awakening(IReadOnlyList<GameObject> trees, Scene scene)
    {
        this.scene = scene;
        scene.IsAtRest = true;
        GameObject.PutInto(scene, trees, sleepers);
    }

    /// <summary>Wakes the next ones until the time is up. True when nobody is left to awake.</summary>
    public bool Advance(LoadBudget budget)
    {
        while (awake < sleepers.Count && scene.IsLoaded)
        {
            if (budget.IsSpent) return false;
            sleepers[awake++].TellComponents();
        }

        scene.IsAtRest = false;
        return true;
    }
}
