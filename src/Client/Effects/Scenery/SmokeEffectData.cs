namespace Framework;

/// <summary>The positions of smoke on a map that is divided into cells. The client doesn't read them.</summary>
public sealed class SmokeEffectData : DataAsset
{
    public Vector2 mapSize;
    public Vector2 blockSize;
    public Vector2 stepSize;
    public SmokeStruct[] smokeList = [];
}

/// <summary>The positions of smoke in one cell of a map.</summary>
[Record]
public sealed class SmokeStruct
{
    public int cellIndex;
    public List<Vector3> smokeList = [];
}
