namespace Framework;

/// <summary>A path through space.</summary>
public interface ILinerPath
{
    /// <summary>Returns the point at a parameter from 0 (start) to 1 (end), which need not be proportional to the distance.</summary>
    Vector3 GetPoint(float t);

    /// <summary>Returns the precalculated points, or an empty list if the path calculates them on demand.</summary>
    List<Vector3> GetPoints();
}
