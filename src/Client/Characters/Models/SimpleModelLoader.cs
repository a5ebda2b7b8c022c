namespace KX.Game;

/// <summary>Shows a model that is one piece with its own skeleton: creatures, folk, things.</summary>
public class SimpleModelLoader(Figure figure)
{
    internal Figure Figure { get; } = figure;

    /// <summary>The model that is shown.</summary>
    public GameObject? GetSimpleObj() => null;

    public int GetSimpleObjModelId() => 0;

    /// <summary>Queues the model, its controller, and the news that its skeleton is there.</summary>
    public void OnModelChanged(ModelDescription model)
    {
    }

    /// <summary>What changes stays hidden until the change is over.</summary>
    public void SetLoadingState(bool loading)
    {
    }

    public void SetModelVisible(bool visible)
    {
    }

    public void DestroyAllModel()
    {
    }

    // ---- Looks -----------------------------------------------------------------------------------------------

    public void AddOtherMat(string matResPath)
    {
    }

    public void RemoveOtherMat(string matResPath)
    {
    }

    public void RegisterXiFengCiLeiMesh(Xifengci_Lei lei)
    {
    }

    /// <summary>Burns a dead creature away.</summary>
    public void ShowMonsterDeadEffect()
    {
    }

    /// <summary>Goes on burning; the view calls it every frame.</summary>
    public void Update()
    {
    }
}
