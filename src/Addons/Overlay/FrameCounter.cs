using System.Text;
using Engine.Platform;
using Engine.UI;

namespace Addons.Overlay;

/// <summary>Statistics for developers in a corner of the screen: frame rate, memory use, hardware.</summary>
public sealed class FrameCounter : Behaviour
{
    private const float SecondsBetweenLooks = 0.5f;
    private const int Topmost = short.MaxValue;
    private const float Megabyte = 1 << 20;

    private readonly StringBuilder text = new();
    private Label label = null!;
    private double lookedAt;
    private int framesBefore;

    /// <summary>The frame rate below which the counter shows it in yellow.</summary>
    public int WarningLevel { get; set; } = 50;

    /// <summary>The frame rate below which the counter shows it in red.</summary>
    public int CriticalLevel { get; set; } = 20;

    public bool ShowsMemory { get; set; } = true;

    public bool ShowsDevice { get; set; }

    /// <summary>Returns the memory use of the scripts in bytes; null without scripts.</summary>
    public Func<long>? ScriptMemory { get; set; }

    /// <summary>Creates a counter above everything else on the screen. It persists when scenes change.</summary>
    public static FrameCounter AddToScreen()
    {
        var canvas = new GameObject("FrameCounter", typeof(RectTransform), typeof(Canvas), typeof(CanvasScaler));
        canvas.GetComponent<Canvas>()!.SortingOrder = Topmost;
        GameObject.KeepAcrossScenes(canvas);
        return canvas.AddComponent<FrameCounter>();
    }

    protected override void OnAdded()
    {
        var line = new GameObject("Figures", typeof(RectTransform));
        line.Transform.SetParent(Transform, keepWorldPlacement: false);
        // The upper left corner is where games show the player's health, so this is below it.
        ((RectTransform)line.Transform).Stretch(left: 12, bottom: 12, right: 12, top: 112);
        label = line.AddComponent<Label>();
        label.FontSize = 18;
        label.OutlineWidth = 1;
        label.Alignment = Alignment.UpperLeft;
        label.RaycastTarget = false;
    }

    protected override void OnEnable()
    {
        lookedAt = Time.RealTime;
        framesBefore = Time.FrameCount;
        label.GameObject.SetActive(true);
    }

    protected override void OnDisable() => label.GameObject.SetActive(false);

    protected override void OnFrame()
    {
        double passed = Time.RealTime - lookedAt;
        if (passed < SecondsBetweenLooks) return;
        Write((Time.FrameCount - framesBefore) / passed);
        lookedAt = Time.RealTime;
        framesBefore = Time.FrameCount;
    }

    private void Write(double rate)
    {
        string color = rate < CriticalLevel ? "red" : rate < WarningLevel ? "yellow" : "white";
        text.Clear().Append($"<color={color}>FPS: {rate:0}</color>");
        if (ShowsMemory)
        {
            text.Append($"\nMEM: {MemoryUse.Process / Megabyte:0.0} MB\nmanaged {MemoryUse.Managed / Megabyte:0.0} MB");
            if (ScriptMemory is not null) text.Append($"\nscripts {ScriptMemory() / Megabyte:0.0} MB");
        }

        if (ShowsDevice) text.Append($"\n{Device.OperatingSystem}\n{Device.Processor}\n{Device.Memory} MB, {Screen.Width} x {Screen.Height}");
        label.Text = text.ToString();
    }
}
