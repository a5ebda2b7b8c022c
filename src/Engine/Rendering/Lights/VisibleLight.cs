namespace Engine.Rendering;

/// <summary>A light that affects a camera's view.</summary>
/// <param name="FinalColor">Linear colour times intensity.</param>
/// <param name="Matrix">The light's world matrix; it shines along z.</param>
/// <param name="SpotAngle">The full angle of a spot light in degrees.</param>
public readonly record struct VisibleLight(Light Light, LightKind Kind, Color FinalColor, Matrix4x4 Matrix, float Range, float SpotAngle)
{
    public Vector3 Position => Matrix.Translation;

    public Vector3 Forward => Vector3.Normalize(new Vector3(Matrix.M31, Matrix.M32, Matrix.M33));
}
