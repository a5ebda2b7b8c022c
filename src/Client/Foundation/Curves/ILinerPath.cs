namespace Framework;

/// <summary>A path through space.</summary>
public interface ILinerPath
{
    /// <summary>The point at a part of the way, 0 to 1.</summary>
    Vector3 GetPoint(float t);

    /// <summary>The points that the path worked out ahead, if it does so.</summary>
    List<Vector3> GetPoints();
}
