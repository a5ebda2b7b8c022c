using System.Diagnostics;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine.Physics;

/// <summary>A walk through a triangle tree along a sweep, or through all that touches a box. Near triangles come first.</summary>
/// <remarks>Whoever walks lends it a list from his stack, in a method that doesn't clear it: that would take longer than most walks.</remarks>
internal ref struct TriangleWalk
{
    /// <summary>How long the list has to be.</summary>
    public const int MostPending = 160;

    private readonly ReadOnlySpan<BoxFour> nodes;
    private readonly Vector128<float> lowerX, lowerY, lowerZ;
    private readonly Vector128<float> upperX, upperY, upperZ;
    private readonly Vector128<float> inverseX, inverseY, inverseZ;
    private readonly Span<Branch> pending;
    private int waiting;

    public TriangleWalk(ReadOnlySpan<BoxFour> nodes, in Sweep sweep, Span<Branch> pending) : this(nodes, sweep.Lower, sweep.Upper, sweep.Inverse, pending)
    {
    }

    /// <summary>What goes nowhere reaches just the boxes that it touches.</summary>
    public TriangleWalk(ReadOnlySpan<BoxFour> nodes, in Bounds bounds, Span<Branch> pending)
        : this(nodes, bounds.Min.AsVector128(), bounds.Max.AsVector128(), Vector128.Create(1e20f), pending)
    {
    }

    private TriangleWalk(ReadOnlySpan<BoxFour> nodes, Vector128<float> lower, Vector128<float> upper, Vector128<float> inverse, Span<Branch> pending)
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
        pending[0] = default;
        waiting = 1;
    }

    /// <summary>A box that was reached and not looked into yet.</summary>
    /// <param name="First">Its first triangle, or the node below it.</param>
    /// <param name="Count">Its triangles; 0 for a node.</param>
    /// <param name="Reach">How far it is away.</param>
    public readonly record struct Branch(int First, int Count, float Reach);

    /// <summary>Gives the next run of triangles that may be reached within a distance.</summary>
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

    private void Open(in BoxFour four, float within)
    {
        var firstX = (four.MinX - upperX) * inverseX;
        var firstY = (four.MinY - upperY) * inverseY;
        var firstZ = (four.MinZ - upperZ) * inverseZ;
        var lastX = (four.MaxX - lowerX) * inverseX;
        var lastY = (four.MaxY - lowerY) * inverseY;
        var lastZ = (four.MaxZ - lowerZ) * inverseZ;
        var enter = Vector128.MaxNative(
            Vector128.MaxNative(Vector128.MinNative(firstX, lastX), Vector128.MinNative(firstY, lastY)),
            Vector128.MaxNative(Vector128.MinNative(firstZ, lastZ), Vector128<float>.Zero));
        var leave = Vector128.MinNative(
            Vector128.MinNative(Vector128.MaxNative(firstX, lastX), Vector128.MaxNative(firstY, lastY)),
            Vector128.MinNative(Vector128.MaxNative(firstZ, lastZ), Vector128.Create(within)));

        uint reached = Vector128.LessThanOrEqual(enter, leave).ExtractMostSignificantBits() & ((1u << four.Used) - 1);
        int start = waiting;
        while (reached != 0)
        {
            int box = BitOperations.TrailingZeroCount(reached);
            reached &= reached - 1;
            float reach = Unsafe.Add(ref Unsafe.As<Vector128<float>, float>(ref enter), box);
            Debug.Assert(waiting < MostPending, "The tree is deeper than a walk can follow.");
            int place = waiting++;
            for (; place > start && pending[place - 1].Reach < reach; place--) pending[place] = pending[place - 1];
            pending[place] = new Branch(four.First[box], four.Count[box], reach);
        }
    }
}
