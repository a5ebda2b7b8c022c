using Engine.Graphics;
using Engine.Rendering;
using KX.Utility;

namespace CustomPipeline;

/// <summary>When lists from outside are run.</summary>
public enum CommandBufferEventType
{
    MainShadow = 0,
    AfterOpaque = 1,
    BeforeUI = 2,
}

/// <summary>Takes command lists from other parts of the game, and runs them at fixed points of each camera's passes.</summary>
public static class CameraCommandBufferEvent
{
    /// <summary>What the lists before see-through things call the picture that their camera has drawn so far.</summary>
    public const string PictureSoFar = "_PictureSoFar";

    private static readonly List<CommandBuffer>[] events = [new(10), new(10), new(10)];
    private static readonly Dictionary<Camera, CommandBuffer> beforeOpaque = [];
    private static readonly Dictionary<Camera, CommandBuffer> afterOpaque = [];
    private static readonly Dictionary<Camera, CommandBuffer> beforeTransparent = [];
    private static readonly CommandBuffer naming = new(PictureSoFar);

    /// <summary>The lists of an event: add to them, and remove what is no longer wanted.</summary>
    internal static List<CommandBuffer>? GetCommandBuffers(CommandBufferEventType type)
    {
        if ((uint)type < events.Length) return events[(int)type];
        GameLog.LogError("No such CommandBufferEvent!");
        return null;
    }

    /// <summary>Runs the lists of an event. False when there are none.</summary>
    public static bool ExecuteCommandBuffers(ScriptableRender renderer, CommandBufferEventType type)
    {
        if (GetCommandBuffers(type) is not { } lists) return false;
        for (int i = 0; i < lists.Count; i++) renderer.context.Execute(lists[i]);
        return lists.Count > 0;
    }

    /// <summary>Draws instances for one camera before its solid things; null ends that.</summary>
    internal static void SetInstancingBeforeOpaqueCMD(Camera camera, CommandBuffer? cmd) => Set(beforeOpaque, camera, cmd);

    /// <summary>The same after them.</summary>
    public static void SetInstancingAfterOpaqueCMD(Camera camera, CommandBuffer? cmd) => Set(afterOpaque, camera, cmd);

    /// <summary>Runs a list for one camera when all but the see-through things is drawn; null ends that.</summary>
    internal static void SetBeforeTransparentCMD(Camera camera, CommandBuffer? cmd) => Set(beforeTransparent, camera, cmd);

    public static void ExecuteInstancingBeforeOpaqueCMD(ScriptableRender renderer) => Execute(beforeOpaque, renderer);

    public static void ExecuteInstancingAfterOpaqueCMD(ScriptableRender renderer) => Execute(afterOpaque, renderer);

    internal static void ExecuteBeforeTransparentCMD(ScriptableRender renderer)
    {
        if (!beforeTransparent.ContainsKey(renderer.camera)) return;
        naming.SetGlobalTexture(PictureSoFar, renderer.colorTarget.Identifier);
        renderer.CommitCommandBuffer(naming, isClear: true);
        Execute(beforeTransparent, renderer);
    }

    private static void Set(Dictionary<Camera, CommandBuffer> lists, Camera camera, CommandBuffer? cmd)
    {
        if (cmd is null) lists.Remove(camera);
        else lists[camera] = cmd;
    }

    private static void Execute(Dictionary<Camera, CommandBuffer> lists, ScriptableRender renderer)
    {
        if (lists.TryGetValue(renderer.camera, out var cmd)) renderer.context.Execute(cmd);
    }
}
