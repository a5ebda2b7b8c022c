using Engine.Animation;
using KX.Game;

namespace KX.Manager;

/// <summary>A model that acts in a scene.</summary>
/// <param name="obj">What is moved.</param>
internal sealed record ModelInfo(GameObject obj, AudioView? audio)
{
    /// <summary>May come later, and also while he is hidden.</summary>
    public Animator? anim => obj.GetComponentInChildren<Animator>(includeInactive: true);
}

/// <summary>The models of one scene, by the numbers that it gives them. They go with their root.</summary>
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

    /// <summary>Null for a number that none has, or none any more.</summary>
    public ModelInfo? Find(int id) => models.GetValueOrDefault(id) is { } model && model.obj ? model : null;

    /// <summary>Takes over one that was made for this scene ahead of it, and puts him where he is wanted now if that is said.</summary>
    public Transform? Adopt(int id, CutsceneActors? ahead, Vector3? place)
    {
        if ((ahead ?? this).Find(id) is not { } model) return null;
        var actor = model.obj.Transform;
        if (actor.Parent == Root.Transform) return actor;
        Add(id, model);
        actor.SetParent(Root.Transform);
        if (place is { } wanted) actor.Position = wanted;
        return actor;
    }

    public void Dismiss() => EngineObject.Destroy(Root);
}
