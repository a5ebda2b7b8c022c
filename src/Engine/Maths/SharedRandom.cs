namespace Engine.Maths;

/// <summary>The random generator of engine and client, so that a seed reproduces a sequence of events. Lua's math.random is separate.</summary>
[Exposed]
public static class SharedRandom
{
    private static Random generator = new();

    /// <summary>Returns a random number from 0 up to, but not including, 1.</summary>
    [Exposed] public static float Value => generator.NextSingle();

    public static Vector3 InsideUnitSphere
    {
        get
        {
            Vector3 point;
            do point = new Vector3(Range(-1f, 1f), Range(-1f, 1f), Range(-1f, 1f));
            while (point.LengthSquared() > 1);
            return point;
        }
    }

    public static Vector2 InsideUnitCircle
    {
        get
        {
            Vector2 point;
            do point = new Vector2(Range(-1f, 1f), Range(-1f, 1f));
            while (point.LengthSquared() > 1);
            return point;
        }
    }

    /// <summary>A random rotation. All are equally likely, since the quaternion is evenly distributed on the unit sphere of four dimensions.</summary>
    public static Quaternion Rotation
    {
        get
        {
            Quaternion rotation;
            do rotation = new Quaternion(Range(-1f, 1f), Range(-1f, 1f), Range(-1f, 1f), Range(-1f, 1f));
            while (rotation.LengthSquared() > 1);
            return Quaternion.Normalize(rotation);
        }
    }

    [Exposed]
    public static void Seed(int seed) => generator = new Random(seed);

    /// <summary>Returns a random integer from the lower bound up to, but not including, the upper one.</summary>
    [Exposed]
    public static int Range(int from, int below) => below <= from ? from : generator.Next(from, below);

    /// <summary>Returns a random number between the two bounds.</summary>
    [Exposed]
    public static float Range(float from, float to) => from + ((to - from) * generator.NextSingle());
}
