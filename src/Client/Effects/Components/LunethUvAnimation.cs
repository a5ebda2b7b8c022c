using Engine.Rendering;
using KX.Utility;

namespace KX.Game;

/// <summary>Scrolls the main textures of all materials of its object.</summary>
[Exposed]
public class LunethUvAnimation : Behaviour
{
    /// <summary>Converts scroll speeds to units per second. With a <see cref="fDurationTime"/>, they are stored per thirtieth of a second.</summary>
    private const float Steps = 30;

    public float fTilingX = 1;
    public float fTilingY = 1;
    public float fStartOffsetX;
    public float fStartOffsetY;

    /// <summary>The scroll speed in texture widths per second. With a <see cref="fDurationTime"/>, it is per thirtieth of a second.</summary>
    public float fScrollSpeedX;
    public float fScrollSpeedY;

    /// <summary>The duration in seconds of <see cref="scrollCurve"/>, whose value multiplies the speed; 0 for a constant speed.</summary>
    public float fDurationTime;
    public AnimationCurve scrollCurve = AnimationCurve.Linear(0, 0, 1, 1);

    private Renderer? shown;
    private float offsetX, offsetY, time;
    private bool isRunning = true;
    private bool saidWrong;

    [Exposed]
    [Stored]
    public bool isEnable
    {
        get => isRunning;
        set
        {
            isRunning = value;
            if (value) Enabled = true;
        }
    }

    [Exposed]
    public void UpdateFrame()
    {
        if (fDurationTime < 0)
        {
            if (!saidWrong) GameLog.LogError("'fDurationTime' is wrong!");
            saidWrong = true;
            return;
        }

        time += Time.DeltaTime;
        float step = Time.DeltaTime * (fDurationTime > 0 ? Steps * scrollCurve.Evaluate(time / fDurationTime) : 1);
        (offsetX, offsetY) = (offsetX + (fScrollSpeedX * step), offsetY + (fScrollSpeedY * step));
        if (!shown) return;
        foreach (var material in shown!.MaterialsInPlace)
            if (material) material!.MainTextureOffset = new Vector2(fStartOffsetX + offsetX, fStartOffsetY + offsetY);
    }

    protected override void OnAdded()
    {
        shown = GetComponent<Renderer>();
        if (!shown) return;
        foreach (var material in shown!.MaterialsInPlace)
            if (material) material!.MainTextureScale = new Vector2(fTilingX, fTilingY);
    }

    protected override void OnEnable() => (offsetX, offsetY, time) = (0, 0, 0);

    protected override void OnFrame()
    {
        if (isRunning) UpdateFrame();
        else Enabled = false;
    }
}
