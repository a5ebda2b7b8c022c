using Engine.Graphics;
using Engine.Gui;
using Engine.Input;

namespace KX.DevTools;

/// <summary>Runs a script's <see cref="test"/> when S or a button on the screen is pressed, and shows the frame time. Exports nothing.</summary>
[Exposed]
public sealed class ExportInfoToPerfab : Behaviour
{
    private const string NothingToRun = "测试方法未注册,选中ExportDataRoot对象自动注册或者可以点击ExportDataRoot右边属性界面按钮测试";

    private float frameTime;
    private double started;

    /// <summary>An object whose grandchildren are deactivated at the start, so that the test can activate them.</summary>
    [Stored] public GameObject? control { get; set; }

    /// <summary>The test to run, which scripts set.</summary>
    [Exposed] public Action? test { get; set; }

    [Exposed]
    public void StartTest()
    {
        started = Time.RealTime;
        if (test is null) Log.Info(NothingToRun);
        else test();
    }

    protected override void OnAdded()
    {
        if (!control) return;
        foreach (var child in Children(control.Transform))
            foreach (var hidden in Children(child)) hidden.GameObject.SetActive(false);

        static Transform[] Children(Transform parent) => [.. Enumerable.Range(0, parent.ChildCount).Select(parent.GetChild)];
    }

    protected override void OnFrame()
    {
        frameTime += (Time.UnscaledDeltaTime - frameTime) * 0.1f;
        if (Keyboard.WasPressed(Key.S)) StartTest();
    }

    protected override void OnGui()
    {
        var large = new GuiStyle(GuiStyles.Label) { FontSize = GraphicsDevice.ScreenHeight / 50 };
        Immediate.Label(new Rect(0, 0, GraphicsDevice.ScreenWidth, large.FontSize * 2), $"{frameTime * 1000:0.0} ms ({1 / frameTime:0.} fps)", large);
        if (Immediate.Button(new Rect(20, 40, 80, 20), "开始测试")) StartTest();
        Immediate.Label(new Rect(200, 40, 400, 20), "按S也可以运行开始测试");
        Immediate.Label(new Rect(200, 60, 400, 20), $"当前时间:{Time.RealTime:0.00}");
        Immediate.Label(new Rect(200, 80, 400, 20), $"开始测试时间:{started:0.00}");
    }
}
