using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Engine.Physics;

/// <summary>Four boxes of a tree, side by side, so that one test answers for all.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct BoxFour
{
    public Vector128<float> MinX, MinY, MinZ;
    public Vector128<float> MaxX, MaxY, MaxZ;

    /// <summary>Of each box the node below it, or the first thing in it.</summary>
    public Fours First;

    /// <summary>Of each box how many things are in it; 0 when there is a node below it.</summary>
    public Fours Count;

    /// <summary>How many of the boxes are there.</summary>
    public int Used;

    [InlineArray(4)]
    public struct Fours
    {
        private int element;
    }

    public void Add(in Bounds box, int first, int count)
    {
        Debug.Assert(Used < 4 && box.Min.X <= box.Max.X, "Four boxes at most, and none turned inside out.");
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
