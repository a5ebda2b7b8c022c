namespace Engine.Assets;

/// <summary>Activates the objects of a new scene one after the other, over several frames.</summary>
/// <remarks>
/// All objects exist before the first hook runs, and each is activated completely. Frame hooks, routines and delayed calls
/// begin when all objects are active.
/// </remarks>
internal sealed class SceneActivation
{
    private readonly Scene scene;
    private readonly List<GameObject> sleepers = [];
    private int awake;

    public SceneActivation(IReadOnlyList<GameObject> trees, Scene scene)
    {
        this.scene = scene;
        scene.IsAtRest = true;
        GameObject.PutInto(scene, trees, sleepers);
    }

    /// <summary>Activates further objects until the budget is spent. Returns true when all are active.</summary>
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
