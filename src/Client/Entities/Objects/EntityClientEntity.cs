/*
 * Gives scripts a client entity whose collider and navigation obstacle they can set through its
 * MotorView. OnCreateEntity gets or adds that component on the position agent's object, then
 * places and scales the agent and creates the views. The setters only pass their values on to the
 * component, so they do nothing when called before OnCreateEntity or when there was no agent.
 */
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Entites;

/// <summary>An entity that exists only on this client. Scripts can give it a collider that blocks other entities.</summary>
[Exposed]
public class EntityClientEntity : Entity
{
    [Exposed] public MotorView? motorView { get; private set; }

    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        motorView = positionAgent.OrNull()?.GameObject.GetOrAddComponent<MotorView>();
        // Leaves the entity without position, scale, model, effects and audio, since the steps
        // below need the agent that the motor comes from.
        if (!motorView)
        {
            GameLog.LogError(nameof(EntityClientEntity), "EntityClientEntity's motorView is nil");
            return;
        }

        StandWhereTold();
        // One number scales all three axes: 0.5 gives (0.5, 0.5, 0.5), and a missing field gives
        // 1.
        positionAgent!.LocalScale = new Vector3(GetField("modelScale", 1f));
        CreateModelView();
        ChangeModel(proxy);
        CreateEffectView();
        CreateAudioView();
    }

    [Exposed] public void SetCapsuleRadius(float radius) => motorView.OrNull()?.SetCapsuleRadius(radius);

    [Exposed] public void SetCapsuleHeight(float height) => motorView.OrNull()?.SetCapsuleHeight(height);

    [Exposed] public void SetBoxSize(float x, float y, float z) => motorView.OrNull()?.SetBoxSize(new Vector3(x, y, z));

    [Exposed] public void SetLayer(int layer) => motorView.OrNull()?.SetLayer(layer);

    /// <summary>Enables or disables one of the entity's colliders.</summary>
    /// <param name="colliderType">1 the capsule, 2 the box.</param>
    [Exposed]
    public void EnableCollider(bool enable, int colliderType)
    {
        // Any other type is ignored without an error.
        if (colliderType == 1) motorView.OrNull()?.EnableCapsule(enable);
        else if (colliderType == 2) motorView.OrNull()?.EnableBox(enable);
    }

    [Exposed] public void SetNavMeshObstacleSize(float x, float y, float z) => motorView.OrNull()?.SetNavMeshObstacleSize(new Vector3(x, y, z));

    [Exposed] public void SetNavMeshObstacleCenter(float x, float y, float z) => motorView.OrNull()?.SetNavMeshObstacleCenter(new Vector3(x, y, z));

    [Exposed] public void SetNavMeshObstacleEnable(bool enable) => motorView.OrNull()?.SetNavMeshObstacleEnable(enable);
}
