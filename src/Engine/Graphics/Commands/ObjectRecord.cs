using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>What shaders know of an object. Every instance that is drawn brings its own as inputs of its vertices, see Core.glsl.</summary>
/// <remarks>Not from a buffer that vertices look their object up in: a software renderer spends more time on that than on all the rest.</remarks>
[StructLayout(LayoutKind.Sequential)]
internal struct ObjectRecord
{
    public const int Size = 80;
    public const uint NoLamps = uint.MaxValue;

    /// <summary>The columns of the world matrix: each gives one coordinate of a point.</summary>
    public Vector4 X, Y, Z;
    public Vector4 LightMapPlacement;

    /// <summary>The numbers of the lamps that light it most, a byte each; <see cref="NoLamps"/> for none.</summary>
    public uint Lamps;

    /// <summary>Its first value among those that instances have of their own.</summary>
    public uint FirstValue;

    /// <summary>The number of the light map counted from 1; 0 for none.</summary>
    public uint LightMap;
    public uint ReceivesShadows;

    public ObjectRecord(in Matrix4x4 matrix)
    {
        X = new Vector4(matrix.M11, matrix.M21, matrix.M31, matrix.M41);
        Y = new Vector4(matrix.M12, matrix.M22, matrix.M32, matrix.M42);
        Z = new Vector4(matrix.M13, matrix.M23, matrix.M33, matrix.M43);
        LightMapPlacement = new Vector4(1, 1, 0, 0);
        ReceivesShadows = 1;
        Lamps = NoLamps;
    }

    /// <summary>Whether something would look the same with another record, but for the lamps near it.</summary>
    public readonly bool LooksLike(in ObjectRecord other) =>
        X == other.X && Y == other.Y && Z == other.Z && LightMapPlacement == other.LightMapPlacement && LightMap == other.LightMap && ReceivesShadows == other.ReceivesShadows;

    /// <summary>Whether everything has shrunk to nothing.</summary>
    public readonly bool IsPoint => X.AsVector3() == Vector3.Zero && Y.AsVector3() == Vector3.Zero && Z.AsVector3() == Vector3.Zero;

    /// <summary>Whether the matrix turns surfaces inside out.</summary>
    public readonly bool IsMirrored => Vector3.Dot(X.AsVector3(), Vector3.Cross(Y.AsVector3(), Z.AsVector3())) < 0;
}
