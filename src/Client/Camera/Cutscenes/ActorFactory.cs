using Engine.Animation;
using KX.Const;
using KX.Core;
using KX.Entites;
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>Creates the models of cutscene actors: copies of entities, and new ones.</summary>
internal static class ActorFactory
{
    /// <summary>Copies an entity at its position, with its current appearance. If its model is still loading, the copy loads it again.</summary>
    public static ModelInfo Copy(Entity original, int id, Transform parent)
    {
        var model = original.modelView!;
        bool isComplete = !model.IsChanging;
        var holder = isComplete ? CreateHolder(id, parent) : LoadCopy(original, id, parent).GameObject;
        if (model.Transform.Parent is { } stand)
        {
            holder.Transform.SetPositionAndRotation(stand.Position, stand.Rotation);
            holder.Transform.LocalScale = stand.LocalScale;
        }

        if (isComplete) ModelRoots.Copy(model.Transform, holder.Transform, LayerDefine.LAYER_CUTSCENE);
        return CreateActor(holder, holder.GetOrAddComponent<AudioView>());
    }

    /// <summary>Copies the hero with the current clothes. Null while there is no hero.</summary>
    /// <param name="id">The id of the new actor.</param>
    public static ModelInfo? CopyHero(int id, Transform parent)
    {
        if (HeroTransforms.Agent.OrNull()?.FindRecursive("ModelRoot") is not { } model) return null;
        var copy = model.GetComponent<ModelView>() is { IsChanging: true, entity: Entity hero }
            ? LoadCopy(hero, id, parent).Transform
            : ModelRoots.Copy(model, parent, LayerDefine.LAYER_DEFAULT);
        return CreateActor(copy.GameObject, audio: null);
    }

    public static ModelInfo FromTemplate(GameObject template, int id, Transform parent)
    {
        var holder = CreateHolder(id, parent);
        return CreateActor(GameObject.Instantiate(template, holder.Transform), holder.AddComponent<AudioView>());
    }

    /// <summary>Starts to load an actor's model on a new object.</summary>
    /// <param name="proxy">Describes the model like an entity's table.</param>
    /// <param name="ready">Called with the actor when its skeleton is loaded.</param>
    /// <param name="isArmed">Whether its equipment is loaded, too.</param>
    public static ModelView Load(LuaTable proxy, int id, Transform parent, Action<ModelInfo>? ready = null, bool isArmed = false)
    {
        var holder = CreateHolder(id, parent);
        var model = holder.AddComponent<ModelView>();
        model.Initialize(id, holder.Transform, null);
        if (isArmed) model.AddEquips();
        model.eventSkeletonLoaded += () =>
        {
            var actor = CreateActor(holder, holder.GetOrAddComponent<AudioView>());
            ready?.Invoke(actor);
        };
        model.ChangeModel(proxy);
        return model;
    }

    /// <summary>Starts to load an actor that looks like an entity, with its equipment and face.</summary>
    /// <param name="id">The id of the new actor.</param>
    private static ModelView LoadCopy(Entity original, int id, Transform parent)
    {
        var copy = Load(original.proxy!, id, parent, isArmed: true);
        // The entity's table doesn't contain the face.
        if (original.modelView.OrNull()?.facialView.OrNull() is { } face) copy.CreateFacialView().CopyFrom(face);
        return copy;
    }

    private static GameObject CreateHolder(int id, Transform parent)
    {
        var holder = new GameObject($"{id}") { Layer = LayerDefine.LAYER_CUTSCENE };
        holder.Transform.SetParent(parent, keepWorldPlacement: false);
        return holder;
    }

    /// <summary>Creates an actor from a model. If its animator is loaded, adds the components for its bones, animation events and effects.</summary>
    private static ModelInfo CreateActor(GameObject obj, AudioView? audio)
    {
        var actor = new ModelInfo(obj, audio);
        if (actor.anim is not { } anim) return actor;
        anim.GameObject.GetOrAddComponent<SkeletonView>().Init(anim.Transform);
        anim.GameObject.GetOrAddComponent<AnimatorEventView>();
        anim.GameObject.GetOrAddComponent<EffectView>();
        return actor;
    }
}
