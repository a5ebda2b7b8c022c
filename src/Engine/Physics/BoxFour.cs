using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Engine.Physics;

/// <summary>Four boxes of a triangle tree, side by side, so that one test answers for all.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct BoxFour
{
    public Vector128<float> MinX, MinY, MinZ;
    public Vector128<float> MaxX, MaxY, MaxZ;

    /// <summary>Of each box the node below it, or its first triangle.</summary>
    public Fours First;

    /// <summary>Of each box the number of its triangles; 0 when there is a node below it.</summary>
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
        MinX = MinX.WithElement(index, box.Min.X);
        MinY = MinY.WithElement(index, box.Min.Y);
        MinZ = MinZ.WithElement(index, box.Min.Z);
        MaxX = MaxX.WithElement(index, box.Max.X);
        MaxY = MaxY.WithElement(index, box.Max.Y);
        MaxZ = MaxZ.WithElement(index, box.Max.Z);
        First[index] = first;
        Count[index] = count;
    }
}
