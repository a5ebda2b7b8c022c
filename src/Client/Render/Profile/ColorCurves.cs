using Engine.Graphics;

namespace CustomPipeline;

/// <summary>The eight curves for colour grading.</summary>
[Record]
public sealed class ColorCurves
{
    /// <summary>
    /// The curves in use, one bit for each in the order of declaration: <see cref="master"/> is bit 0, <see cref="lumVsSat"/> bit 7. The others count
    /// as neutral.
    /// </summary>
    public int activeFlag;

    public TextureCurve master = Straight();
    public TextureCurve red = Straight();
    public TextureCurve green = Straight();
    public TextureCurve blue = Straight();
    public TextureCurve hueVsHue = Level(loop: true);
    public TextureCurve hueVsSat = Level(loop: true);
    public TextureCurve satVsSat = Level(loop: false);
    public TextureCurve lumVsSat = Level(loop: false);

    private static readonly TextureCurve straight = Straight();
    private static readonly TextureCurve level = Level(loop: false);

    internal static readonly PropertyId[] Names =
        ["_CurveMaster", "_CurveRed", "_CurveGreen", "_CurveBlue", "_CurveHueVsHue", "_CurveHueVsSat", "_CurveSatVsSat", "_CurveLumVsSat"];

    /// <summary>A number that changes with <see cref="activeFlag"/>, and with every curve that is marked as changed.</summary>
    internal int Version
    {
        get
        {
            int sum = activeFlag;
            for (int i = 0; i < Names.Length; i++) sum = (sum * 31) + At(i).Version;
            return sum;
        }
    }

    /// <summary>Returns the curve for a bit of <see cref="activeFlag"/>, from 0 to 7; a neutral one if that curve is not in use.</summary>
    internal TextureCurve Active(int index) => (activeFlag & (1 << index)) != 0 ? At(index) : index < 4 ? straight : level;

    private TextureCurve At(int index) => index switch
    {
        0 => master,
        1 => red,
        2 => green,
        3 => blue,
        4 => hueVsHue,
        5 => hueVsSat,
        6 => satVsSat,
        _ => lumVsSat,
    };

    private static TextureCurve Straight() => new(new AnimationCurve(new CurveKey(0, 0, 1, 1), new CurveKey(1, 1, 1, 1)), 0, false);

    private static TextureCurve Level(bool loop) => new(new AnimationCurve(), 0.5f, loop);
}
