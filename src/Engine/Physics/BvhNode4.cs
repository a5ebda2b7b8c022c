using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Engine.Physics;

/// <summary>A node of a bounding volume hierarchy (BVH) with up to four child boxes, stored for a single SIMD test.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct BvhNode4
{
    public Vector128<float> MinX, MinY, MinZ;
    public Vector128<float> MaxX, MaxY, MaxZ;

    /// <summary>For each box the index of its child node, or of the first item in a leaf.</summary>
    public Fours First;

    /// <summary>For each box the number of items in the leaf; 0 when it has a child node.</summary>
    public Fours Count;

    /// <summary>The number of child boxes in use, up to 4.</summary>
    public int Used;

    [InlineArray(4)]
    public struct Fours
    {
        private int element;
    }

    public void Add(in Bounds box, int first, int count)
    {
        Debug.Assert(Used < 4 && box.Min.X <= box.Max.X, "There are at most four boxes, and none is inverted.");
        int index = Used++;
        Set(ref MinX, index, box.Min.X);
        Set(ref MinY, index, box.Min.Y);
        Set(ref MinZ, index, box.Min.Z);
        Set(ref MaxX, index, box.Max.X);
        Set(ref MaxY, index, box.Max.Y);
        Set(ref MaxZ, index, box.Max.Z);
        First[index] = first;
        Count[index] = count;
    }

    private static void Set(ref Vector128<float> row, int index, float value) =>
        Unsafe.Add(ref Unsafe.As<Vector128<float>, float>(ref row), index) = value;
}
