using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine.Physics;

/// <summary>Finds the leaves of a bounding volume hierarchy (BVH) whose boxes a sweep or a given box touches. Along a sweep, the order is
/// roughly from near to far.</summary>
/// <remarks>
/// The caller allocates the stack of pending branches with <c>stackalloc</c>. Its method needs [SkipLocalsInit], since clearing the
/// stack would take longer than most traversals. The traversal is inlined there, to keep the values for the box tests in registers.
/// </remarks>
internal ref struct BvhTraversal
{
    /// <summary>The length of the stack of pending branches that callers provide. For a deeper tree, the traversal allocates a longer one.</summary>
    public const int MaxPending = 160;

    private readonly ReadOnlySpan<BvhNode4> nodes;
    private readonly Vector128<float> lowerX, lowerY, lowerZ;
    private readonly Vector128<float> upperX, upperY, upperZ;
    private readonly Vector128<float> inverseX, inverseY, inverseZ;
    private Span<Branch> pending;
    private int waiting;

    /// <summary>Traverses the boxes along a sweep, roughly from near to far.</summary>
    /// <param name="root">The index of the root node. The tree is empty if there is no such node.</param>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public BvhTraversal(ReadOnlySpan<BvhNode4> nodes, in Sweep sweep, Span<Branch> pending, int root = 0)
        : this(nodes, sweep.Lower, sweep.Upper, sweep.Inverse, pending, root)
    {
    }

    /// <summary>Traverses all boxes that touch the given box: call <see cref="Next"/> with a distance of 0.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public BvhTraversal(ReadOnlySpan<BvhNode4> nodes, in Bounds bounds, Span<Branch> pending, int root = 0)
        : this(nodes, bounds.Min.AsVector128(), bounds.Max.AsVector128(), Vector128.Create(1e20f), pending, root)
    {
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private BvhTraversal(ReadOnlySpan<BvhNode4> nodes, Vector128<float> lower, Vector128<float> upper, Vector128<float> inverse, Span<Branch> pending, int root)
    {
        this.nodes = nodes;
        this.pending = pending;
        lowerX = Vector128.Create(lower[0]);
        lowerY = Vector128.Create(lower[1]);
        lowerZ = Vector128.Create(lower[2]);
        upperX = Vector128.Create(upper[0]);
        upperY = Vector128.Create(upper[1]);
        upperZ = Vector128.Create(upper[2]);
        inverseX = Vector128.Create(inverse[0]);
        inverseY = Vector128.Create(inverse[1]);
        inverseZ = Vector128.Create(inverse[2]);
        pending[0] = new Branch(root, 0, 0);
        waiting = (uint)root < (uint)nodes.Length ? 1 : 0;
    }

    /// <summary>A box that was reached but not opened yet.</summary>
    /// <param name="First">The index of a leaf's first item, or of an inner node.</param>
    /// <param name="Count">The number of items; 0 for an inner node.</param>
    /// <param name="Reach">The distance to the box along the sweep.</param>
    public readonly record struct Branch(int First, int Count, float Reach);

    /// <summary>Returns the next leaf within a distance, as a range of items. False at the end.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Next(float within, out int first, out int count)
    {
        while (waiting > 0)
        {
            (first, count, float reach) = pending[--waiting];
            if (reach > within) continue;
            if (count > 0) return true;
            Open(in nodes[first], within);
        }

        first = count = 0;
        return false;
    }

    /// <summary>Tests four boxes at once. Returns a bit for each one that is reached within a distance.</summary>
    /// <param name="enter">The distance to each box.</param>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public readonly uint Reach(in BvhNode4 four, float within, out Vector128<float> enter)
    {
        var firstX = (four.MinX - upperX) * inverseX;
        var firstY = (four.MinY - upperY) * inverseY;
        var firstZ = (four.MinZ - upperZ) * inverseZ;
        var lastX = (four.MaxX - lowerX) * inverseX;
        var lastY = (four.MaxY - lowerY) * inverseY;
        var lastZ = (four.MaxZ - lowerZ) * inverseZ;
        enter = Vector128.MaxNative(
            Vector128.MaxNative(Vector128.MinNative(firstX, lastX), Vector128.MinNative(firstY, lastY)),
            Vector128.MaxNative(Vector128.MinNative(firstZ, lastZ), Vector128<float>.Zero));
        var leave = Vector128.MinNative(
            Vector128.MinNative(Vector128.MaxNative(firstX, lastX), Vector128.MaxNative(firstY, lastY)),
            Vector128.MinNative(Vector128.MaxNative(firstZ, lastZ), Vector128.Create(within)));
        return Vector128.LessThanOrEqual(enter, leave).ExtractMostSignificantBits() & ((1u << four.Used) - 1);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private void Open(in BvhNode4 four, float within)
    {
        uint reached = Reach(four, within, out var enter);
        if (waiting > pending.Length - 4) pending = Lengthen(pending);
        int start = waiting;
        for (; reached != 0; reached &= reached - 1)
        {
            int box = BitOperations.TrailingZeroCount(reached);
            float reach = Unsafe.Add(ref Unsafe.As<Vector128<float>, float>(ref enter), box);
            int place = waiting++;
            for (; place > start && pending[place - 1].Reach < reach; place--) pending[place] = pending[place - 1];
            pending[place] = new Branch(four.First[box], four.Count[box], reach);
        }
    }

    /// <summary>Moves the pending branches to the heap when the caller's stack is full. Many nested colliders can make a tree that deep.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static Span<Branch> Lengthen(ReadOnlySpan<Branch> full)
    {
        var longer = new Branch[full.Length * 2];
        full.CopyTo(longer);
        return longer;
    }
}
