namespace Crafts.Shapes;

/// <summary>Gradient noise in three dimensions: smooth bumps about one unit wide, with values from about -1 to 1. The same for equal seeds.</summary>
public sealed class Noise(int seed)
{
    public float At(Vector3 place)
    {
        var cell = new Vector3(MathF.Floor(place.X), MathF.Floor(place.Y), MathF.Floor(place.Z));
        var inside = place - cell;
        var blend = inside * inside * inside * ((inside * ((inside * 6) - new Vector3(15))) + new Vector3(10));
        var (x, y, z) = ((int)cell.X, (int)cell.Y, (int)cell.Z);

        float Along(int dy, int dz) => Mix(Slope(x, y + dy, z + dz, inside - new Vector3(0, dy, dz)), Slope(x + 1, y + dy, z + dz, inside - new Vector3(1, dy, dz)), blend.X);
        return 1.6f * Mix(Mix(Along(0, 0), Along(1, 0), blend.Y), Mix(Along(0, 1), Along(1, 1), blend.Y), blend.Z);
    }

    /// <summary>Returns fractal noise, from about -0.6 to 0.6: each octave is half as wide and half as high as the one before.</summary>
    public float Fractal(Vector3 place, int octaves = 4)
    {
        float sum = 0, height = 0.5f;
        for (int i = 0; i < octaves; i++, height /= 2, place *= 2.03f) sum += At(place) * height;
        return sum;
    }

    private static float Mix(float from, float to, float t) => from + ((to - from) * t);

    /// <summary>Returns the contribution of a grid point to the noise, at an offset from the point.</summary>
    private float Slope(int x, int y, int z, Vector3 offset)
    {
        uint hash = (uint)((x * 73856093) ^ (y * 19349663) ^ (z * 83492791) ^ (seed * 374761393));
        hash = (hash ^ (hash >> 15)) * 2246822519;
        hash = (hash ^ (hash >> 13)) * 3266489917;
        hash ^= hash >> 16;
        return Vector3.Dot(offset, new Vector3((hash & 1023) - 511.5f, ((hash >> 10) & 1023) - 511.5f, ((hash >> 20) & 1023) - 511.5f) / 600);
    }
}
