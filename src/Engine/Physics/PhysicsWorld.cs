using System.Runtime.CompilerServices;

namespace Engine.Physics;

/// <summary>Physics queries over all colliders of all scenes: raycasts, sweeps and overlap tests.</summary>
/// <remarks>
/// Queries use the current transforms, even of objects that have just moved. They ignore triggers by default. Raycasts and sweeps
/// ignore shapes, and triangles of a mesh, that they overlap at their start. Queries normally don't allocate.
/// </remarks>
public static class PhysicsWorld
{
    private static readonly List<Collider> moved = [];
    private static readonly List<Collider> near = [];

    static PhysicsWorld() => GameLoop.Add(FramePhase.FixedStep, Step);

    public static Vector3 Gravity { get; set; } = new(0, -9.81f, 0);

    /// <summary>The layer collision matrix. It doesn't affect queries, which take a layer mask instead.</summary>
    public static LayerTable Layers { get; } = new();

    internal static ColliderTree Colliders { get; } = new();

    // ---- First hit -------------------------------------------------------------------------------------------

    /// <summary>Finds the first collider that a ray hits. Returns false if there is none.</summary>
    /// <param name="direction">Of any length but 0.</param>
    /// <param name="distance">May be infinite.</param>
    public static bool Raycast(Vector3 origin, Vector3 direction, float distance, LayerMask layers, out CastHit hit, bool withTriggers = false) =>
        Cast(origin, Vector3.Zero, 0, direction, distance, layers, withTriggers, out hit);

    public static bool Raycast(in Ray ray, float distance, LayerMask layers, out CastHit hit, bool withTriggers = false) =>
        Cast(ray.Origin, Vector3.Zero, 0, ray.Direction, distance, layers, withTriggers, out hit);

    public static bool SphereCast(Vector3 origin, float radius, Vector3 direction, float distance, LayerMask layers, out CastHit hit, bool withTriggers = false) =>
        Cast(origin, Vector3.Zero, radius, direction, distance, layers, withTriggers, out hit);

    /// <summary>Finds the first collider that a moving capsule hits. Returns false if there is none.</summary>
    /// <param name="from">The centre of one round end.</param>
    /// <param name="to">The centre of the other round end.</param>
    public static bool CapsuleCast(Vector3 from, Vector3 to, float radius, Vector3 direction, float distance, LayerMask layers, out CastHit hit, bool withTriggers = false) =>
        Cast(from, to - from, radius, direction, distance, layers, withTriggers, out hit);

    // ---- All hits --------------------------------------------------------------------------------------------

    public static int RaycastAll(in Ray ray, float distance, LayerMask layers, Span<CastHit> hits, bool withTriggers = false) =>
        RaycastAll(ray.Origin, ray.Direction, distance, layers, hits, withTriggers);

    /// <summary>Fills a buffer with the hits of a ray, and returns their number. There is one hit per collider, nearest first. If the buffer is
    /// too small, the farthest are left out.</summary>
    [SkipLocalsInit]
    public static int RaycastAll(Vector3 origin, Vector3 direction, float distance, LayerMask layers, Span<CastHit> hits, bool withTriggers = false)
    {
        if (hits.IsEmpty || !LeadsAnywhere(direction, distance)) return 0;

        var sweep = new Sweep(origin, Vector3.Zero, 0, Vector3.Normalize(direction), Beyond(distance));
        UpdateMovedColliders();
        int count = 0;
        float within = sweep.Length;
        var walk = Colliders.Along(sweep, stackalloc BvhTraversal.Branch[BvhTraversal.MaxPending]);
        while (walk.Next(within, out int leaf, out _))
        {
            var collider = Colliders[leaf];
            if (!IsWanted(collider, layers, withTriggers)) continue;
            var impact = new Impact(within, default, default);
            collider.Meet(sweep, ref impact);
            if (impact.Distance >= within) continue;
            count = Insert(hits, count, new CastHit(collider, impact));
            if (count == hits.Length) within = hits[^1].Distance;
        }

        return count;
    }

    // ---- Overlaps --------------------------------------------------------------------------------------------

    /// <summary>Fills a buffer with the colliders that a sphere overlaps, in no particular order, and returns their number. Those that don't
    /// fit are left out.</summary>
    public static int OverlapSphere(Vector3 center, float radius, LayerMask layers, Span<Collider> found, bool withTriggers = false) =>
        Overlap(Solid.Sphere(center, radius), layers, withTriggers, found);

    public static int OverlapCapsule(Vector3 from, Vector3 to, float radius, LayerMask layers, Span<Collider> found, bool withTriggers = false) =>
        Overlap(Solid.Capsule((from + to) / 2, (to - from) / 2, radius), layers, withTriggers, found);

    // ---- Internal --------------------------------------------------------------------------------------------

    internal static void Moved(Collider collider) => moved.Add(collider);

    /// <summary>Updates the colliders that have moved or changed their shape since the last query or physics step.</summary>
    internal static void UpdateMovedColliders()
    {
        for (int i = 0; i < moved.Count; i++) moved[i].UpdateInTree();
        moved.Clear();
    }

    /// <summary>Wakes the bodies that may have rested on a collider that moved, was removed or becomes a trigger. Triggers and colliders
    /// of rigid bodies are ignored.</summary>
    /// <param name="before">The collider's bounding box before the change.</param>
    internal static void GroundChanged(Collider collider, in Bounds before)
    {
        if (Dynamics.Bodies.Count > 0 && !collider.Body && !collider.IsTrigger) GroundContacts.WakeAround(before, Layers.Of(collider.GameObject.Layer));
    }

    [SkipLocalsInit]
    internal static bool Cast(Vector3 origin, Vector3 axis, float radius, Vector3 direction, float distance, LayerMask layers, bool withTriggers, out CastHit hit, Collider? except = null)
    {
        hit = default;
        if (!LeadsAnywhere(direction, distance)) return false;

        var sweep = new Sweep(origin, axis, MathF.Max(0, radius), Vector3.Normalize(direction), Beyond(distance));
        UpdateMovedColliders();
        var nearest = new Impact(sweep.Length, default, default);
        Collider? found = null;
        var walk = Colliders.Along(sweep, stackalloc BvhTraversal.Branch[BvhTraversal.MaxPending]);
        while (walk.Next(nearest.Distance, out int leaf, out _))
        {
            var collider = Colliders[leaf];
            if (!IsWanted(collider, layers, withTriggers) || ReferenceEquals(collider, except)) continue;
            float before = nearest.Distance;
            collider.Meet(sweep, ref nearest);
            if (nearest.Distance < before) found = collider;
        }

        if (found is null) return false;
        hit = new CastHit(found, nearest);
        return true;
    }

    private static int Insert(Span<CastHit> hits, int count, in CastHit hit)
    {
        int index = count == hits.Length ? count - 1 : count;
        while (index > 0 && hits[index - 1].Distance > hit.Distance)
        {
            hits[index] = hits[index - 1];
            index--;
        }

        hits[index] = hit;
        return Math.Min(count + 1, hits.Length);
    }

    private static int Overlap(in Solid solid, LayerMask layers, bool withTriggers, Span<Collider> found)
    {
        UpdateMovedColliders();
        near.Clear();
        Colliders.Find(solid.Bounds, near);
        int count = 0;
        foreach (var collider in near)
        {
            if (count == found.Length) break;
            if (IsWanted(collider, layers, withTriggers) && collider.Overlaps(solid)) found[count++] = collider;
        }

        return count;
    }

    private static bool LeadsAnywhere(Vector3 direction, float distance) => direction.LengthSquared() > 1e-24f && distance >= 0;

    /// <summary>Returns the next larger number, so that a raycast or sweep also finds a hit exactly at its end.</summary>
    private static float Beyond(float distance) => MathF.BitIncrement(distance);

    private static bool IsWanted(Collider collider, LayerMask layers, bool withTriggers) =>
        layers.Contains(collider.GameObject.Layer) && (withTriggers || !collider.IsTrigger);

    private static void Step()
    {
        UpdateMovedColliders();
        Dynamics.Step(Time.FixedStep);
        TriggerSensors.Run();
    }
}
