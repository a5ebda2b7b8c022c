namespace Framework;

/// <summary>A path through space.</summary>
public interface ILinerPath
{
    /// <summary>Returns the point at a fraction of the path, from 0 (start) to 1 (end).</summary>
    Vector3 GetPoint(float t);

    /// <summary>Returns the precalculated points, or an empty list if the path calculates them on demand.</summary>
    List<Vector3> GetPoints();
}
