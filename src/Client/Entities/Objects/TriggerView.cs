using Engine.Physics;
using KX.Core;
using KX.Entites;

namespace KX.Game;

/// <summary>The trigger of an entity, with the entity id and type that a <see cref="TriggerListener"/> reports.</summary>
[Exposed]
public class TriggerView : View
{
    private long ownId;

    /// <summary>The current id of the trigger's entity, which can change.</summary>
    public long entityId => entity is null ? ownId : entity.id;

    /// <summary>The meaning of the trigger, which scripts define.</summary>
    public int triggerType { get; private set; }

    public Collider? trigger { get; private set; }

    [BareReference] public Entity? entity { get; private set; }

    public void Initialize(Entity ent, int triggerType)
    {
        SetTrigger(ent.id, triggerType);
        entity = ent;
    }

    public void SetTrigger(long entId, int triggerType) => (entity, ownId, this.triggerType, trigger) = (null, entId, triggerType, GetComponent<Collider>());

    // ---- Shapes ----------------------------------------------------------------------------------------------

    [Exposed] public void CreateSphereTrigger(float radius, float y) => CreateSphereTrigger(radius, new Vector3(0, y, 0));

    [Exposed]
    public void CreateSphereTrigger(float radius, Vector3 center)
    {
        var sphere = Add<SphereCollider>();
        (sphere.Radius, sphere.Center) = (radius, center);
    }

    [Exposed] public void CreateCapsuleTrigger(float radius, float height, float y) => CreateCapsuleTrigger(radius, height, new Vector3(0, y, 0));

    [Exposed]
    public void CreateCapsuleTrigger(float radius, float height, Vector3 center)
    {
        var capsule = Add<CapsuleCollider>();
        (capsule.Radius, capsule.Height, capsule.Center) = (radius, height, center);
    }

    public void CreateBoxTrigger(Vector3 size, Vector3 center)
    {
        var box = Add<BoxCollider>();
        (box.Size, box.Center) = (size, center);
    }

    private T Add<T>() where T : Collider
    {
        var shape = GameObject.AddComponent<T>();
        shape.IsTrigger = true;
        trigger = shape;
        return shape;
    }

    // ---- Triggers of others ----------------------------------------------------------------------------------

    [Exposed]
    public void RegisterListener()
    {
        var listener = GameObject.GetOrAddComponent<TriggerListener>();
        listener.actionTriggerEnter += OnActionTriggerEnter;
        listener.actionTriggerExit += OnActionTriggerExit;
    }

    [Exposed]
    public void UnregisterListener()
    {
        var listener = GameObject.GetOrAddComponent<TriggerListener>();
        listener.actionTriggerEnter -= OnActionTriggerEnter;
        listener.actionTriggerExit -= OnActionTriggerExit;
    }

    /// <summary>Called when this trigger enters another entity's trigger, after <see cref="RegisterListener"/>.</summary>
    /// <param name="entId">The id of the other entity.</param>
    /// <param name="triggerType">The type of the other trigger.</param>
    protected virtual void OnActionTriggerEnter(long entId, int triggerType)
    {
    }

    protected virtual void OnActionTriggerExit(long entId, int triggerType)
    {
    }
}
