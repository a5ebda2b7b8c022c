using Engine.Animation;
using KX.Game;

namespace KX.Manager;

/// <summary>The model of an actor in a cutscene.</summary>
/// <param name="obj">The object that is moved, hidden and destroyed with the actor.</param>
internal sealed record ModelInfo(GameObject obj, AudioView? audio)
{
    /// <summary>The animator of the model, also while that is hidden; null until it is loaded.</summary>
    public Animator? anim => obj.GetComponentInChildren<Animator>(includeInactive: true);
}

/// <summary>The actors of one cutscene, by their ids in it. They are destroyed together with their root.</summary>
internal sealed class CutsceneActors
{
    private readonly Dictionary<int, ModelInfo> models = [];

    public CutsceneActors(string name, Vector3 place)
    {
        Root = new GameObject(name);
        Root.Transform.Position = place;
        GameObject.KeepAcrossScenes(Root);
    }

    public GameObject Root { get; }

    public void Add(int id, ModelInfo model) => models[id] = model;

    /// <summary>Returns an actor by its id; null for an unknown id, and when the model has been destroyed.</summary>
    public ModelInfo? Find(int id) => models.GetValueOrDefault(id) is { } model && model.obj ? model : null;

    /// <summary>Returns an actor by its id, or null. A preloaded actor is first moved into this cutscene.</summary>
    /// <param name="preloaded">The preloaded actors; null if nothing was preloaded.</param>
    /// <param name="place">The new position of a preloaded actor; null to keep its position.</param>
    public Transform? Adopt(int id, CutsceneActors? preloaded, Vector3? place)
    {
        if ((preloaded?.Find(id) ?? Find(id)) is not { } model) return null;
        var actor = model.obj.Transform;
        if (actor.Parent == Root.Transform) return actor;
        Add(id, model);
        actor.SetParent(Root.Transform);
        if (place is { } wanted) actor.Position = wanted;
        return actor;
    }

    public void Dismiss() => EngineObject.Destroy(Root);
}
