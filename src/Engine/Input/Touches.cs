/*
 * Turns touch events that arrive between frames into one consistent list per frame. Begin, Move
 * and End only record their data in the pending fingers; BeginFrame then computes position, delta
 * and phase and refills the list that readers see. A finger is matched by its source until it
 * ends, and is dropped in the frame after its end was reported.
 */
namespace Engine.Input;

/// <summary>The touches in this frame, in the order in which they began.</summary>
public static class Touches
{
    private sealed class Finger
    {
        public long Source;
        public Touch Shown;
        public Vector2 Position;
        public float Pressure;
        public bool IsNew;
        /// <summary>
        /// Null while the touch lasts. BeginFrame reports it only after the beginning was reported.
        /// </summary>
        public TouchPhase? End;
    }

    private static readonly List<Finger> fingers = [];
    private static readonly List<Touch> touches = [];

    /// <summary>Whether the held left mouse button counts as a touch.</summary>
    public static bool IncludeMouse { get; set; }

    public static int Count => touches.Count;

    /// <summary>
    /// The span views the list itself, so don't keep it past the next BeginFrame, which refills the
    /// list.
    /// </summary>
    public static ReadOnlySpan<Touch> All => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(touches);

    public static Touch Get(int index) => touches[index];

    public static bool TryGetFinger(int fingerId, out Touch touch)
    {
        foreach (var candidate in All)
        {
            if (candidate.FingerId != fingerId) continue;
            touch = candidate;
            return true;
        }

        touch = default;
        return false;
    }

    internal static void Begin(long source, Vector2 position, float pressure) => fingers.Add(new Finger
    {
        Source = source,
        Shown = new Touch(FreeId(), position, position, default, TouchPhase.Began, pressure),
        Position = position,
        Pressure = pressure,
        IsNew = true,
    });

    internal static void Move(long source, Vector2 position, float pressure)
    {
        if (Find(source) is not { } finger) return;
        finger.Position = position;
        finger.Pressure = pressure;
    }

    internal static void End(long source, TouchPhase phase)
    {
        if (Find(source) is { } finger) finger.End = phase;
    }

    /// <summary>
    /// Updates the touches. Each is reported as begun in one frame, at its start position, and as ended in a later one, however short it was.
    /// </summary>
    internal static void BeginFrame()
    {
        touches.Clear();
        fingers.RemoveAll(static finger => finger.Shown.Phase is TouchPhase.Ended or TouchPhase.Cancelled);
        foreach (var finger in fingers)
        {
            // A finger that starts at x = 10 and reaches 14 before its first frame is reported as
            // begun at 10, then as moved by 4.
            var position = finger.IsNew ? finger.Shown.StartPosition : finger.Position;
            var delta = position - finger.Shown.Position;
            var phase = finger.IsNew ? TouchPhase.Began
                : finger.End ?? (delta == default ? TouchPhase.Stationary : TouchPhase.Moved);
            finger.IsNew = false;
            finger.Shown = finger.Shown with { Position = position, Delta = delta, Phase = phase, Pressure = finger.Pressure };
            touches.Add(finger.Shown);
        }
    }

    internal static void Reset()
    {
        fingers.Clear();
        touches.Clear();
        IncludeMouse = false;
    }

    private static Finger? Find(long source)
    {
        // Ended fingers are skipped, so a source can begin a new touch while its last end is still
        // unreported.
        foreach (var finger in fingers)
            if (finger.Source == source && finger.End is null) return finger;
        return null;
    }

    private static int FreeId()
    {
        // With ids 0 and 2 in use, this returns 1. An ended finger keeps its id until it is
        // removed.
        int id = 0;
        while (fingers.Exists(finger => finger.Shown.FingerId == id)) id++;
        return id;
    }
}
