namespace Engine.Physics;

/// <summary>Detects overlaps with triggers in each fixed step and calls the trigger listeners.</summary>
/// <remarks>Listeners aren't notified of the exit of a collider that was disabled or destroyed.</remarks>
internal static class TriggerSensors
{
    private static readonly List<Sensor> sensors = [];
    private static readonly List<Collider> own = [];
    private static readonly List<Collider> near = [];

    public static void Add(TriggerListener listener) => sensors.Add(new Sensor(listener));

    public static void Remove(TriggerListener listener)
    {
        // The entry is removed after the current pass, since this call may come from a listener.
        int index = sensors.FindIndex(sensor => ReferenceEquals(sensor.Owner, listener));
        if (index >= 0) sensors[index].Owner = null;
    }

    public static void Run()
    {
        for (int i = 0; i < sensors.Count; i++) sensors[i].Update();
        sensors.RemoveAll(static sensor => sensor.Owner is null);
    }

    private sealed class Sensor(TriggerListener owner)
    {
        private List<Collider> inside = [];
        private List<Collider> before = [];

        [BareReference] public TriggerListener? Owner = owner;

        public void Update()
        {
            if (Owner is not { FirstFrameDone: true, IsSuspended: false }) return;
            (inside, before) = (before, inside);
            inside.Clear();
            FindTouched(Owner, inside);

            for (int i = 0; i < inside.Count; i++)
            {
                if (before.Contains(inside[i])) Notify(inside[i], static (listener, other) => listener.OnTriggerStay(other));
                else Notify(inside[i], static (listener, other) => listener.OnTriggerEnter(other));
            }

            for (int i = 0; i < before.Count; i++)
                if (!inside.Contains(before[i])) Notify(before[i], static (listener, other) => listener.OnTriggerExit(other));
        }

        private void Notify(Collider other, Action<TriggerListener, Collider> hook)
        {
            if (Owner is null || !other.IsActiveAndEnabled) return;
            try
            {
                hook(Owner, other);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, Owner);
            }
        }
    }

    private static void FindTouched(TriggerListener listener, List<Collider> into)
    {
        FindOwn(listener);
        foreach (var collider in own)
        {
            if (!collider.IsActiveAndEnabled) continue;
            near.Clear();
            PhysicsWorld.Colliders.Find(collider.Bounds, near);
            foreach (var other in near)
                if (CanTrigger(collider, other) && !into.Contains(other) && Overlap(collider, other)) into.Add(other);
        }
    }

    /// <summary>Finds the listener's colliders: those of its object or, if that has an enabled rigid body, all that belong to the body.</summary>
    private static void FindOwn(TriggerListener listener)
    {
        own.Clear();
        var body = listener.GetComponent<RigidBody>();
        if (body is not { IsActiveAndEnabled: true })
        {
            listener.GameObject.GetComponents(own);
            return;
        }

        listener.GetComponentsInChildren(own);
        for (int i = own.Count - 1; i >= 0; i--)
            if (!ReferenceEquals(own[i].Body, body)) own.RemoveAt(i);
    }

    private static bool CanTrigger(Collider one, Collider other) =>
        (one.IsTrigger || other.IsTrigger)
        && !ReferenceEquals(one.GameObject, other.GameObject)
        && (!one.Body || !ReferenceEquals(one.Body, other.Body))
        && PhysicsWorld.Layers[one.GameObject.Layer, other.GameObject.Layer];

    /// <summary>Whether two colliders overlap. Two meshes never do, since neither has an inside.</summary>
    private static bool Overlap(Collider one, Collider other) =>
        other is MeshCollider ? one is not MeshCollider && other.Overlaps(one.Solid) : one.Overlaps(other.Solid);
}
