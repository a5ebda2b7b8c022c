namespace Crafts.Shapes;

/// <summary>Computes vertex normals, with smooth shading up to a given angle and hard edges beyond it.</summary>
internal static class Creases
{
    /// <summary>
    /// Returns the normal of each triangle corner: the mean normal of the faces that meet there, weighted
    /// by area. Faces beyond a hard edge don't count.
    /// </summary>
    /// <param name="places">The positions, three for each triangle.</param>
    /// <param name="angles">Returns the maximum angle of a smooth edge for the index of a corner, in degrees.</param>
    public static Vector3[] FindNormals(Vector3[] places, Func<int, float> angles)
    {
        // Cross products of edges: their length is twice the area of the face, so that large faces count more.
        var faces = new Vector3[places.Length / 3];
        var directions = new Vector3[faces.Length];
        var meeting = new Dictionary<Vector3, List<int>>();
        for (int face = 0; face < faces.Length; face++)
        {
            var (a, b, c) = (places[face * 3], places[(face * 3) + 1], places[(face * 3) + 2]);
            faces[face] = Vector3.Cross(b - a, c - a) * 1e4f;
            directions[face] = Mathx.NormalizeOrZero(faces[face]);
            foreach (var corner in (ReadOnlySpan<Vector3>)[a, b, c])
            {
                if (!meeting.TryGetValue(Round(corner), out var there)) meeting.Add(Round(corner), there = []);
                there.Add(face);
            }
        }

        var normals = new Vector3[places.Length];
        for (int i = 0; i < normals.Length; i++)
        {
            float least = MathF.Cos(angles(i) * Mathx.DegreesToRadians) - 1e-4f;
            var sum = Vector3.Zero;
            foreach (int face in meeting[Round(places[i])])
                if (Vector3.Dot(directions[i / 3], directions[face]) >= least) sum += faces[face];
            normals[i] = Mathx.NormalizeOrZero(sum);
        }

        return normals;
    }

    /// <summary>Returns a position in whole tenths of a millimetre, so that nearly equal ones are merged.</summary>
    private static Vector3 Round(Vector3 place) => new(MathF.Round(place.X * 1e4f), MathF.Round(place.Y * 1e4f), MathF.Round(place.Z * 1e4f));
}
