/*
 * Binds a creature to an object that already stands in the scene, with that object's transform as
 * both position root and agent, so creating and inheriting are the same step and load no model.
 * Overrides for movement, death and idling do nothing or return the target, so calls made for
 * other creatures leave this one's pose to the scene.
 */
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Entites;

/// <summary>A creature whose model and bones are part of the scene. It can be hit and shows effects, but only the scene moves it.</summary>
[Exposed]
public class EntityGrassMonster : EntityMonster
{
    [Exposed] public override void OnCreateEntity(LuaTable proxy) => OnInheritEntity(proxy);

    [Exposed]
    public override void OnInheritEntity(LuaTable proxy)
    {
        this.proxy = proxy;
        id = GetField("id", 0L);
        positionRoot = positionAgent = Transform;
        CreateAudioView();
        CreateEffectView();
        InitBones(Transform);
    }

    [Exposed]
    public void InitBones(Transform skeletonRoot)
    {
        skeletonView = GameObject.GetOrAddComponent<SkeletonView>();
        // The view may remain from an earlier call, so its old bones are cleared first.
        skeletonView.Clear();
        skeletonView.Init(skeletonRoot);
    }

    /// <summary>Removes the creature from its object, which stays in the scene.</summary>
    [Exposed]
    public override void OnDestroyEntity()
    {
        proxy?.Dispose();
        proxy = null;
        DestroyEffectView();
        Destroy(this);
    }

    /// <summary>
    /// Reads give null until InitBones has made the skeleton view; writes need it to exist.
    /// </summary>
    [Exposed] public Transform? cameraTarget { get => skeletonView.OrNull()?.cameraTarget; set => skeletonView!.cameraTarget = value; }

    [Exposed] public Transform? rebornNode { get => skeletonView.OrNull()?.rebornNode; set => skeletonView!.rebornNode = value; }

    [Exposed] public Transform? skeletonRoot { get => skeletonView.OrNull()?.skeletonRoot; set => skeletonView!.skeletonRoot = value; }

    [Exposed]
    public override bool IsFaceTo(float[] pos)
    {
        var way = new Vector3(pos[0] - Transform.Position.X, 0, pos[2] - Transform.Position.Z);
        // Height is ignored, and a position straight above or below counts as faced because it
        // gives no direction. For an upright creature, 0.8 m aside at 10 m ahead is 4.6 degrees
        // and passes; 1 m is 5.7 and fails.
        return way == default || Mathx.Angle(Transform.Rotation, Mathx.LookRotation(way)) <= 5;
    }

    [Exposed] public override void SetLayer(int layer) => GameObject.Layer = layer;

    // ---- Without effect, since only the scene moves it -------------------------------------------------------

    public override bool ChangeState(ENTITY_STATE state) => true;

    /// <summary>
    /// Returns the caller's own array, without a search for walls.
    /// </summary>
    [Exposed] public override float[] GetMoveSkillPos(float[] startPos, float[] tgtPos) => tgtPos;

    [Exposed] public override float[] GetInstantMoveSkillPos(float[] startPos, float[] tgtPos, float rayCastHeight) => tgtPos;

    public override TriggerView? CreateTriggerObj(Transform? parent, int triggerType) => null;

    public override void SetAgentPosition(float x, float y, float z, float w)
    {
    }

    [Exposed]
    public override void SetAgentLookAt(float x, float y, float z, float w)
    {
    }

    [Exposed]
    public override void SkillSyncPosition2(float x, float y, float z, float w)
    {
    }

    [Exposed]
    public override void ChangeFlyState(bool fly)
    {
    }

    [Exposed]
    public override void ChangeBoostState(bool boost)
    {
    }

    /// <summary>
    /// Skips the inherited change to the DEAD state and the timed dissolve.
    /// </summary>
    [Exposed]
    public override void UpdateEntityDeadState(bool dead)
    {
    }

    [Exposed]
    public override void OnEnterIdleAnim()
    {
    }
}
