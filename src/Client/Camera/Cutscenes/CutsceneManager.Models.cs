using KX.Entites;
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Manager;

// Adds, moves and animates the actors of a cutscene, by their ids in it. Arguments for positions and angles are arrays of three numbers.
public partial class CutsceneManager
{
    // ---- Creation --------------------------------------------------------------------------------------------

    /// <summary>Adds a copy of the hero, or returns the actor that already has the id. Null without a hero or a cutscene.</summary>
    /// <param name="proxy">
    /// { cutsceneName, isPreLoad, id, pos, rot, scale }, with angles in degrees. With isPreLoad, the actor is prepared for the cutscene
    /// cutsceneName, which uses it when it adds an actor with the same id.
    /// </param>
    [Exposed]
    public Transform? CloneMainPlayer(LuaTable proxy)
    {
        if (FindCutscene(proxy, out int id, out var known) is not { } cutscene) return known;
        if (ActorFactory.CopyHero(id, cutscene.Root.Transform) is not { } model) return null;
        var place = model.obj.Transform;
        place.SetPositionAndRotation(proxy.Get<Vector3>("pos"), Mathx.Euler(proxy.Get<Vector3>("rot")));
        place.LocalScale = proxy.Get("scale", Vector3.One);
        cutscene.Add(id, model);
        return place;
    }

    [Exposed]
    public Transform? LoadModel(int id, EngineObject? template, float[] pos, float[] rot, float[] scale)
    {
        if (actors is null || template is not GameObject thing) return null;
        var model = ActorFactory.FromTemplate(thing, id, actors.Root.Transform);
        model.obj.Transform.SetPositionAndRotation(VectorOf(pos), Mathx.Euler(VectorOf(rot)));
        model.obj.Transform.LocalScale = VectorOf(scale);
        actors.Add(id, model);
        return model.obj.Transform;
    }

    /// <summary>
    /// Adds an actor, or returns the one that already has the id. Null without a cutscene. Other methods only find a new actor when its skeleton
    /// is loaded.
    /// </summary>
    /// <param name="proxy">
    /// Describes the model like an entity's table. "cutsceneName" and "isPreLoad" work as in <see cref="CloneMainPlayer"/>.
    /// </param>
    [Exposed]
    public Transform? LoadAvatar(LuaTable proxy)
    {
        if (FindCutscene(proxy, out int id, out var known) is not { } cutscene) return known;
        var place = ActorFactory.Load(proxy, id, cutscene.Root.Transform, model => cutscene.Add(id, model)).Transform;
        (place.LocalPosition, place.LocalEulerAngles, place.LocalScale) = (proxy.Get<Vector3>("pos"), proxy.Get<Vector3>("rot"), proxy.Get("scale", Vector3.One));
        return place;
    }

    /// <summary>
    /// Adds an actor like <see cref="LoadAvatar"/>, and returns an operation to wait for until all parts of its model are loaded. The operation's
    /// <see cref="CustomWaitUntil.target"/> is the actor's transform.
    /// </summary>
    [Exposed]
    public CustomWaitUntil LoadAvatarAsync(LuaTable proxy)
    {
        var avatar = LoadAvatar(proxy);
        var model = avatar.OrNull()?.GetComponent<ModelView>();
        return new CustomWaitUntil(() => model.OrNull()?.IsAllTaskFinished() != false, avatar);
    }

    /// <summary>
    /// Adds a copy of an entity at its position; null without a cutscene or a model. While the entity's model is loading, the copy is still empty.
    /// </summary>
    [Exposed]
    public Transform? CopyNpcModel(int id, Entity? npc)
    {
        if (actors is null || !npc || !npc.modelView) return null;
        var model = ActorFactory.Copy(npc, id, actors.Root.Transform);
        actors.Add(id, model);
        return model.obj.Transform;
    }

    /// <summary>Returns the cutscene to which a new actor must be added; null if there is none, or if the actor exists already.</summary>
    /// <param name="known">The existing actor; otherwise null.</param>
    private CutsceneActors? FindCutscene(LuaTable proxy, out int id, out Transform? known)
    {
        id = proxy.Get("id", 0);
        known = null;
        var prepared = clipCache.GetValueOrDefault(proxy.Get("cutsceneName", ""));
        if (proxy.Get("isPreLoad", false)) return prepared;
        known = actors?.Adopt(id, prepared, proxy.TryGet("pos", out Vector3 place) ? place : null);
        return known ? null : actors;
    }

    // ---- Actions ---------------------------------------------------------------------------------------------

    /// <summary>
    /// Turns an actor towards a position, and starts its running animation. Returns its current position; three zeros for an unknown actor.
    /// Scripts then move it by <see cref="MoveModelLoop"/>.
    /// </summary>
    [Exposed]
    public float[] MoveModelStart(int id, float[] targetPos)
    {
        if (actors?.Find(id) is not { } model) return new float[3];
        var place = model.obj.Transform.Position;
        var ahead = VectorOf(targetPos) with { Y = place.Y } - place;
        if (ahead != default) model.obj.Transform.Rotation = Mathx.LookRotation(ahead);
        model.anim.OrNull()?.SetBool(AnimatorView.ANIM_MOVE, true);
        return [place.X, place.Y, place.Z];
    }

    [Exposed]
    public void MoveModelLoop(int id, float[] pos)
    {
        if (actors?.Find(id) is { } model) model.obj.Transform.Position = VectorOf(pos);
    }

    [Exposed] public float[] GetCurrentPos(int id) => NumbersOf(actors?.Find(id)?.obj.Transform.Position ?? default);

    [Exposed] public float[] GetCurrentRot(int id) => NumbersOf(actors?.Find(id)?.obj.Transform.EulerAngles ?? default);

    [Exposed]
    public void RotateModel(int id, float[] rot)
    {
        if (actors?.Find(id) is { } model) model.obj.Transform.EulerAngles = VectorOf(rot);
    }

    [Exposed] public void SetModelVisible(int id, bool visible) => actors?.Find(id)?.obj.SetActive(visible);

    /// <summary>Plays an animation state of an actor. If the state is for idling or running, the actor stays in it.</summary>
    [Exposed]
    public void ModelPlayAnim(int id, string anim)
    {
        if (actors?.Find(id)?.anim.OrNull() is not { } animator) return;
        if (anim is "run_p" or "run_b" or "idle_p" or "idle_b")
        {
            animator.SetBool(AnimatorView.ANIM_MOVE, anim is "run_p" or "run_b");
            animator.SetBool(AnimatorView.ANIM_IN_COMBAT, anim is "run_b" or "idle_b");
        }

        animator.Play(anim);
    }

    private static Vector3 VectorOf(float[] numbers) => new(numbers[0], numbers[1], numbers[2]);

    private static float[] NumbersOf(Vector3 vector) => [vector.X, vector.Y, vector.Z];
}
