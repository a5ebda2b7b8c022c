namespace Engine.Rendering;

/// <summary>Fits the projection of a shadow cascade to the camera's view, without shimmering edges when the camera moves.</summary>
internal static class CascadeFitting
{
    /// <summary>Returns a bounding sphere of a cascade's part of the view, in world space: centre and radius.</summary>
    /// <param name="ratios">Where the cascades end, as fractions of the shadow distance. The last one always ends at 1.</param>
    public static Vector4 Enclose(in CullingParameters seen, int index, int count, Vector3 ratios)
    {
        float from = index == 0 ? 0 : RatioAt(ratios, index - 1), to = index == count - 1 ? 1 : RatioAt(ratios, index);
        return Enclose(seen, from * seen.ShadowDistance, to * seen.ShadowDistance);
    }

    /// <summary>Computes the light's view and projection so that a sphere fills the shadow map.</summary>
    /// <param name="sun">The world matrix of the light.</param>
    /// <param name="resolution">The map's size in pixels.</param>
    /// <param name="nearOffset">How far the map reaches beyond the sphere towards the light, in metres.</param>
    /// <param name="behind">How far the map reaches from the sphere's centre away from the light, in metres; at least the radius.</param>
    public static ShadowSplit Fit(Vector4 sphere, in Matrix4x4 sun, int resolution, float nearOffset, float behind, out Matrix4x4 view, out Matrix4x4 projection)
    {
        // A sphere has the same size from all sides, so turning the camera doesn't resize the pixels. When the sphere moves, the map follows by whole pixels.
        var turn = Quaternion.CreateFromRotationMatrix(Unscaled(sun));
        var local = Vector3.Transform(sphere.AsVector3(), Quaternion.Conjugate(turn));
        float radius = sphere.W, pixel = radius * 2 / resolution;
        local = new Vector3(MathF.Floor(local.X / pixel) * pixel, MathF.Floor(local.Y / pixel) * pixel, local.Z);
        var center = Vector3.Transform(local, turn);

        float back = radius + nearOffset;
        view = Projection.View(center - (Vector3.Transform(Vector3.UnitZ, turn) * back), turn);
        projection = Projection.Orthographic(-radius, radius, -radius, radius, 0, back + MathF.Max(radius, behind));
        return new ShadowSplit(new Vector4(center, radius)) { ViewProjection = view * projection };
    }

    private static float RatioAt(Vector3 ratios, int index) => index switch { 0 => ratios.X, 1 => ratios.Y, _ => ratios.Z };

    /// <summary>Returns a bounding sphere of the view between two distances. Its radius is rounded, so that the map's pixels keep their size.</summary>
    private static Vector4 Enclose(in CullingParameters seen, float near, float far)
    {
        Matrix4x4.Invert(seen.View, out var world);
        Matrix4x4.Invert(seen.Projection, out var back);
        var eye = world.Translation;
        var forward = -Vector3.Normalize(new Vector3(world.M31, world.M32, world.M33));

        // The distance of the frustum's corners from its axis, at distance 1 (or at any, without perspective).
        var corner = Vector4.Transform(new Vector4(1, 1, 1, 1), back);
        var far1 = corner.AsVector3() / corner.W;
        float spread = new Vector2(far1.X, far1.Y).Length() / (seen.IsOrthographic ? 1 : MathF.Max(1e-6f, -far1.Z));
        float nearSpread = seen.IsOrthographic ? spread : spread * near, farSpread = seen.IsOrthographic ? spread : spread * far;

        // The centre with equal distances to the near and the far corners, but not beyond the far plane.
        float length = far - near;
        float middle = length <= 0 ? near : near + Math.Clamp((length / 2) + (((farSpread * farSpread) - (nearSpread * nearSpread)) / (2 * length)), 0, length);
        float radius = MathF.Max(new Vector2(middle - near, nearSpread).Length(), new Vector2(far - middle, farSpread).Length());
        return new Vector4(eye + (forward * middle), MathF.Ceiling(MathF.Max(radius, 0.1f) * 16) / 16);
    }

    private static Matrix4x4 Unscaled(in Matrix4x4 matrix)
    {
        var z = Vector3.Normalize(new Vector3(matrix.M31, matrix.M32, matrix.M33));
        var x = Vector3.Normalize(Vector3.Cross(new Vector3(matrix.M21, matrix.M22, matrix.M23), z));
        var y = Vector3.Cross(z, x);
        return new Matrix4x4(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1);
    }
}
