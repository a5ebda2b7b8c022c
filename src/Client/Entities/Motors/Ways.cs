namespace KX.Entites;

/// <summary>Finds ways over the navigation mesh, and free places.</summary>
internal static class Ways
{
    /// <summary>The corners of a way; null when there is none.</summary>
    public static Vector3[]? Find(Vector3 start, Vector3 target) => null;

    /// <summary>How long a way is. -0.1: there is none; -0.2: it is a point; else below 0: so far it ends before the target, or it is longer than <paramref name="most"/>.</summary>
    public static float Measure(Vector3 start, Vector3 target, float most) => -0.1f;

    /// <summary>Whether somebody can go straight from place to place.</summary>
    public static bool IsFree(MovableEntity entity, Vector3 start, Vector3 target, int? layer) => false;

    /// <summary>Looks around from an angle on until there is room ahead; its own place when there is none.</summary>
    public static Vector3 FindRoom(MovableEntity entity, float angle, float most, float least, float step) => entity.GetClientPos();
}
