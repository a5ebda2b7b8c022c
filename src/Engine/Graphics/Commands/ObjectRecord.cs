using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>The per-object data for shaders: world matrix, lights, light map. Passed as per-instance vertex attributes, see Core.glsl.</summary>
/// <remarks>Passed in this way because a software renderer would be slow to read the data from a buffer.</remarks>
[StructLayout(LayoutKind.Sequential)]
internal struct ObjectRecord
{
    public const int Size = 80;
    public const uint NoAdditionalLights = uint.MaxValue;

    /// <summary>The first three columns of the world matrix: each gives one coordinate of a vertex in the world.</summary>
    public Vector4 X, Y, Z;
    public Vector4 LightMapPlacement;

    /// <summary>The indices of up to four lights that reach the object, without the sun: one byte each, 255 for none.</summary>
    public uint AdditionalLights;

    /// <summary>The offset of the object's values in the buffer of per-instance values, in units of 16 bytes.</summary>
    public uint FirstValue;

    /// <summary>The index of the light map plus 1; 0 for none.</summary>
    public uint LightMap;
    public uint ReceivesShadows;

    public ObjectRecord(in Matrix4x4 matrix)
    {
        X = new Vector4(matrix.M11, matrix.M21, matrix.M31, matrix.M41);
        Y = new Vector4(matrix.M12, matrix.M22, matrix.M32, matrix.M42);
        Z = new Vector4(matrix.M13, matrix.M23, matrix.M33, matrix.M43);
        LightMapPlacement = new Vector4(1, 1, 0, 0);
        ReceivesShadows = 1;
        AdditionalLights = NoAdditionalLights;
    }

    /// <summary>Whether two objects have the same matrix, light map and shadow setting, as merging their dynamic quads requires.</summary>
    public readonly bool LooksLike(in ObjectRecord other) =>
        X == other.X && Y == other.Y && Z == other.Z && LightMapPlacement == other.LightMapPlacement && LightMap == other.LightMap && ReceivesShadows == other.ReceivesShadows;

    /// <summary>Whether the object's scale is zero, so that it needn't be drawn.</summary>
    public readonly bool IsPoint => X.AsVector3() == Vector3.Zero && Y.AsVector3() == Vector3.Zero && Z.AsVector3() == Vector3.Zero;

    /// <summary>Whether the matrix mirrors the object, which swaps front and back faces.</summary>
    public readonly bool IsMirrored => Vector3.Dot(X.AsVector3(), Vector3.Cross(Y.AsVector3(), Z.AsVector3())) < 0;
}
