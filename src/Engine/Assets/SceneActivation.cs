namespace Engine.Assets;

/// <summary>Activates the objects of a new scene one after the other, over several frames.</summary>
/// <remarks>
/// All objects exist before the first hook runs, and each is activated completely before the next one. Frame hooks, routines and
/// delayed calls begin when all objects are active.
/// </remarks>
internal sealed class SceneActivation
{
    private readonly Scene scene;
    private readonly List<GameObject> toActivate = [];
    private int activated;

    public SceneActivation(IReadOnlyList<GameObject> trees, Scene scene)
    {
        this.scene = scene;
        scene.IsSuspended = true;
        GameObject.PutInto(scene, trees, toActivate);
    }

    /// <summary>Activates further objects until the budget is spent. Returns true when all are active, or the scene was unloaded meanwhile.</summary>
    public bool Advance(LoadBudget budget)
    {
        while (activated < toActivate.Count && scene.IsLoaded)
        {
            if (budget.IsSpent) return false;
            toActivate[activated++].NotifyComponents();
        }

        scene.IsSuspended = false;
        return true;
    }
}
