using Engine.Animation;
using KX.Const;
using KX.Core;
using KX.Entites;
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>Makes models that act: copies of who is there, and new ones.</summary>
internal static class ActorFactory
{
    /// <summary>Copies somebody as he is now. Of whom not all is there yet, that would be a part, so he is loaded once more.</summary>
    public static ModelInfo Copy(Entity somebody, int id, Transform parent)
    {
        var model = somebody.modelView!;
        bool isWhole = !model.IsChanging;
        var holder = isWhole ? CreateHolder(id, parent) : LoadCopy(somebody, id, parent).GameObject;
        if (model.Transform.Parent is { } stand)
        {
            holder.Transform.SetPositionAndRotation(stand.Position, stand.Rotation);
            holder.Transform.LocalScale = stand.LocalScale;
        }

        if (isWhole) ModelRoots.Copy(model.Transform, holder.Transform, LayerDefine.LAYER_CUTSCENE);
        return Prepare(holder, holder.GetOrAddComponent<AudioView>());
    }

    /// <summary>The same for the hero, in the clothes that he wears. Null while there is none.</summary>
    public static ModelInfo? CopyHero(int id, Transform parent)
    {
        if (HeroTransforms.Agent.OrNull()?.FindRecursive("ModelRoot") is not { } model) return null;
        var copy = model.GetComponent<ModelView>() is { IsChanging: true, entity: Entity hero }
            ? LoadCopy(hero, id, parent).Transform
            : ModelRoots.Copy(model, parent, LayerDefine.LAYER_DEFAULT);
        return Prepare(copy.GameObject, audio: null);
    }

    public static ModelInfo FromTemplate(GameObject template, int id, Transform parent)
    {
        var holder = CreateHolder(id, parent);
        return Prepare(GameObject.Instantiate(template, holder.Transform), holder.AddComponent<AudioView>());
    }

    /// <summary>Begins to load whom a table describes.</summary>
    /// <param name="ready">Gets him when he has his bones.</param>
    /// <param name="isArmed">Whether he has his weapons and wings with him.</param>
    public static ModelView Load(LuaTable proxy, int id, Transform parent, Action<ModelInfo>? ready = null, bool isArmed = false)
    {
        var holder = CreateHolder(id, parent);
        var model = holder.AddComponent<ModelView>();
        model.Initialize(id, holder.Transform, null);
        if (isArmed) model.AddEquips();
        model.eventSkeletonLoaded += () =>
        {
            var actor = Prepare(holder, holder.GetOrAddComponent<AudioView>());
            ready?.Invoke(actor);
        };
        model.ChangeModel(proxy);
        return model;
    }

    /// <summary>Begins to load an entity once more, with its equipment and its face, which its table doesn't describe.</summary>
    private static ModelView LoadCopy(Entity original, int id, Transform parent)
    {
        var copy = Load(original.proxy!, id, parent, isArmed: true);
        if (original.modelView.OrNull()?.facialView.OrNull() is { } face) copy.CreateFacialView().CopyFrom(face);
        return copy;
    }

    private static GameObject CreateHolder(int id, Transform parent)
    {
        var holder = new GameObject($"{id}") { Layer = LayerDefine.LAYER_CUTSCENE };
        holder.Transform.SetParent(parent, keepWorldPlacement: false);
        return holder;
    }

    /// <summary>Lets its clips call, and effects find its bones.</summary>
    private static ModelInfo Prepare(GameObject obj, AudioView? audio)
    {
        var actor = new ModelInfo(obj, audio);
        if (actor.anim is not { } anim) return actor;
        anim.GameObject.GetOrAddComponent<SkeletonView>().Init(anim.Transform);
        anim.GameObject.GetOrAddComponent<AnimatorEventView>();
        anim.GameObject.GetOrAddComponent<EffectView>();
        return actor;
    }
}
