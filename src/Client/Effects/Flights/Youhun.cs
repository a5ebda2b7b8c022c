namespace KX.Game;

/// <summary>A soul that curls away on one of four ways.</summary>
public class Youhun : PathPiece
{
    public float time = 0.8f;

    /// <summary>Flies high.</summary>
    public bool isOpenUpdateHeight;

    /// <summary>Flies the other way round.</summary>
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
