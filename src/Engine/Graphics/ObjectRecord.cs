using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>What shaders know of an object. Laid out as the record of the same name in Core.glsl.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct ObjectRecord
{
    public const int Size = 80;

    /// <summary>The columns of the world matrix: each gives one coordinate of a point.</summary>
    public Vector4 X, Y, Z;
    public Vector4 LightMapPlacement;

    /// <summary>The number of the light map counted from 1; 0 for none.</summary>
    public uint LightMap;
    public uint ReceivesShadows;
    public uint Spare0, Spare1;

    public ObjectRecord(in Matrix4x4 matrix)
    {
        X = new Vector4(matrix.M11, matrix.M21, matrix.M31, matrix.M41);
        Y = new Vector4(matrix.M12, matrix.M22, matrix.M32, matrix.M42);
        Z = new Vector4(matrix.M13, matrix.M23, matrix.M33, matrix.M43);
        LightMapPlacement = new Vector4(1, 1, 0, 0);
        ReceivesShadows = 1;
    }

    /// <summary>Whether the matrix turns surfaces inside out.</summary>
    public readonly bool IsMirrored => Vector3.Dot(X.AsVector3(), Vector3.Cross(Y.AsVector3(), Z.AsVector3())) < 0;
}

/// <summary>Names what an instance is drawn with: its record, and its first value among those of all instances.</summary>
internal readonly record struct InstanceNumber(uint Record, uint FirstValue);
