using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Renders all cameras in each frame, with the render pipeline of the game or a basic one.</summary>
public static class RenderLoop
{
    private static readonly List<Camera> cameras = [];
    /// <summary>A pool of lists for calls that render a single camera. Such calls can be nested.</summary>
    private static readonly Stack<List<Camera>> spare = [];
    private static readonly RenderContext context = new();
    private static PipelineDescription? description;
    private static PipelineDescription? madeFrom;
    private static RenderPipeline? pipeline;
    private static bool started;

    /// <summary>The settings of the game's render pipeline; null for the engine's own.</summary>
    public static PipelineDescription? Description
    {
        get => description.OrNull();
        set => description = value;
    }

    /// <summary>The current render pipeline. Created on first use and after a change of <see cref="Description"/>.</summary>
    public static RenderPipeline Pipeline
    {
        get
        {
            if (pipeline is not null && madeFrom == Description) return pipeline;
            pipeline?.Dispose();
            pipeline = null;
            madeFrom = Description;
            return pipeline = madeFrom ? madeFrom.CreatePipeline() : new BasicPipeline();
        }
    }

    /// <summary>Starts rendering into a window with the next frame.</summary>
    public static void Start(Window window)
    {
        GraphicsDevice.Start(window);
        window.Resized += () => GraphicsDevice.SetScreenSize(window.Width, window.Height);
        Application.FramePicture = SavePicture;
        Application.DefersPresent = GraphicsDevice.IsSoftware;
        if (started) return;
        started = true;
        GameLoop.Add(FramePhase.Visibility, Visibility.Notify);
        GameLoop.Add(FramePhase.Visibility, VisibilityGroup.UpdateAll);
        GameLoop.Add(FramePhase.Render, Render);
        GameLoop.Add(FramePhase.Present, Drawing.EndFrame);
    }

    /// <summary>Renders all enabled cameras. While the window is minimised, does so only during a shader warm-up.</summary>
    internal static void Render()
    {
        cameras.Clear();
        for (int i = 0; i < Camera.All.Count; i++)
            if (Camera.All[i] is { HasLostTarget: false, PixelRect: { Width: >= 1, Height: >= 1 } } camera) cameras.Add(camera);
        SortByDepth(cameras);
        ShaderWarmUp.BeginFrame();
        try
        {
            if (Window.Main is not { IsMinimised: true } || cameras.Exists(static camera => camera.Warmth < 1)) Render(cameras);
        }
        finally
        {
            FrameDraws.Clear();
            ShaderWarmUp.IsRunning = false;
            for (int i = 0; i < cameras.Count; i++) cameras[i].FollowWarmUp();
        }
    }

    /// <summary>Renders a single camera immediately, outside the loop.</summary>
    internal static void Render(Camera camera)
    {
        var outer = context.Camera;
        var alone = spare.Count > 0 ? spare.Pop() : [];
        alone.Add(camera);
        try
        {
            Render(alone);
        }
        finally
        {
            alone.Clear();
            spare.Push(alone);
            if (outer) context.SetCamera(outer!);
        }
    }

    internal static void DropPipelineOf(PipelineDescription changed)
    {
        if (!ReferenceEquals(madeFrom, changed)) return;
        pipeline?.Dispose();
        pipeline = null;
    }

    private static void Render(List<Camera> wanted)
    {
        if (!GraphicsDevice.IsReady || wanted.Count == 0) return;
        int results = context.ResultsUsed;
        try
        {
            for (int i = 0; i < wanted.Count; i++) CameraHooks.BeforeCull(wanted[i]);
            for (int i = 0; i < wanted.Count; i++) CameraHooks.BeforeDraw(wanted[i]);
            RenderWorld.Refresh();
            Pipeline.Render(context, wanted);
        }
        finally
        {
            // The culling results of an outer call, if there is one, stay valid.
            context.ResultsUsed = results;
            Drawing.InvertCulling = false;
        }
    }

    /// <summary>Sorts cameras by their drawing order. Those of equal depth keep their order.</summary>
    private static void SortByDepth(List<Camera> list)
    {
        // An insertion sort: the cameras are few and nearly always in order.
        for (int i = 1; i < list.Count; i++)
        {
            var moved = list[i];
            int place = i;
            for (; place > 0 && list[place - 1].Depth > moved.Depth; place--) list[place] = list[place - 1];
            list[place] = moved;
        }
    }

    private static void SavePicture(string path)
    {
        var screenshot = new Texture2D(GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight, TextureFormat.Rgb8);
        screenshot.ReadFromScreen();
        File.WriteAllBytes(path, screenshot.EncodePng());
        EngineObject.DestroyNow(screenshot);
    }
}
