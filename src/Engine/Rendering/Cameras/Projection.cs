namespace Engine.Rendering;

/// <summary>Creates projection and view matrices. Clip space ranges from -1 to 1 on all axes, with the near plane at -1.</summary>
[Exposed]
public static class Projection
{
    /// <summary>Returns the projection matrix of a perspective camera.</summary>
    /// <param name="fieldOfView">The vertical field of view in degrees.</param>
    public static Matrix4x4 Perspective(float fieldOfView, float aspect, float near, float far)
    {
        float scale = 1 / MathF.Tan(fieldOfView * Mathx.DegreesToRadians / 2);
        return new Matrix4x4(
            scale / aspect, 0, 0, 0,
            0, scale, 0, 0,
            0, 0, (far + near) / (near - far), -1,
            0, 0, 2 * far * near / (near - far), 0);
    }

    public static Matrix4x4 Orthographic(float left, float right, float bottom, float top, float near, float far) => new(
        2 / (right - left), 0, 0, 0,
        0, 2 / (top - bottom), 0, 0,
        0, 0, 2 / (near - far), 0,
        (left + right) / (left - right), (top + bottom) / (bottom - top), (far + near) / (near - far), 1);

    /// <summary>Returns the matrix from world to camera space, where the forward direction is -z.</summary>
    public static Matrix4x4 View(Vector3 position, Quaternion rotation)
    {
        var view = Matrix4x4.CreateTranslation(-position) * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(rotation));
        return view * Matrix4x4.CreateScale(1, 1, -1);
    }
}
