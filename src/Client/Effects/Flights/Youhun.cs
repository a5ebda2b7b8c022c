namespace KX.Game;

/// <summary>A soul that flies along one of four curved paths.</summary>
public class Youhun : PathPiece
{
    public float time = 0.8f;

    /// <summary>Whether the soul's path leads upwards.</summary>
    public bool isOpenUpdateHeight;

    /// <summary>Whether the soul flies in the opposite direction, along <see cref="backData"/> or <see cref="backHaveHeightData"/>.</summary>
    public bool isBackFly;

    public HeiLongBoPathData data = new();
    public HeiLongBoPathData backData = new();
    public HeiLongBoPathData haveHeightData = new();
    public HeiLongBoPathData backHaveHeightData = new();

    protected override float Seconds => time;

    protected override HeiLongBoPathData Choose() => (isOpenUpdateHeight, isBackFly) switch
    {
        (true, true) => backHaveHeightData,
        (true, false) => haveHeightData,
        (false, true) => backData,
        _ => data,
    };
}
