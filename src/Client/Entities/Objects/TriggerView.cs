using Engine.Physics;
using KX.Core;
using KX.Entites;

namespace KX.Game;

/// <summary>Says whose the space around an object is, so that others notice when they come into it.</summary>
[Exposed]
public class TriggerView : View
{
    private long ownId;

    /// <summary>That of its entity, which may have got another one since.</summary>
    public long entityId => entity is null ? ownId : entity.id;

    /// <summary>What the space means; the scripts know.</summary>
    public int triggerType { get; private set; }

    public Collider? trigger { get; private set; }

    [BareReference] public Entity? entity { get; private set; }

    public void Initialize(Entity ent, int triggerType)
    {
        SetTrigger(ent.id, triggerType);
        entity = ent;
    }

    public void SetTrigger(long entId, int triggerType) => (entity, ownId, this.triggerType, trigger) = (null, entId, triggerType, GetComponent<Collider>());

    // ---- Its shape -------------------------------------------------------------------------------------------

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

    // ---- Listening to others ---------------------------------------------------------------------------------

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

    /// <summary>Nothing yet: for those who build on it.</summary>
    protected virtual void OnActionTriggerEnter(long entId, int triggerType)
    {
    }

    protected virtual void OnActionTriggerExit(long entId, int triggerType)
    {
    }
}
