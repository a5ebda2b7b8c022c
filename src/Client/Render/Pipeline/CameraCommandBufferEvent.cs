using Engine.Graphics;
using Engine.Rendering;
using KX.Utility;

namespace CustomPipeline;

/// <summary>The points in the rendering of a camera at which registered command buffers run.</summary>
public enum CommandBufferEventType
{
    MainShadow = 0,
    AfterOpaque = 1,
    BeforeUI = 2,
}

/// <summary>Runs command buffers from other parts of the game, at fixed points in the passes of cameras that draw more than the interface.</summary>
public static class CameraCommandBufferEvent
{
    /// <summary>The shader global with the image of opaque objects and sky, for command buffers that run before transparent objects.</summary>
    public const string PictureSoFar = "_PictureSoFar";

    private static readonly List<CommandBuffer>[] events = [new(10), new(10), new(10)];
    private static readonly Dictionary<Camera, CommandBuffer> beforeOpaque = [];
    private static readonly Dictionary<Camera, CommandBuffer> afterOpaque = [];
    private static readonly Dictionary<Camera, CommandBuffer> beforeTransparent = [];
    private static readonly CommandBuffer publishImage = new(PictureSoFar);

    /// <summary>Returns the command buffers of an event, as a list to add to and remove from. Logs an unknown event, and returns null.</summary>
    internal static List<CommandBuffer>? GetCommandBuffers(CommandBufferEventType type)
    {
        if ((uint)type < events.Length) return events[(int)type];
        GameLog.LogError("No such CommandBufferEvent!");
        return null;
    }

    /// <summary>Runs the command buffers of an event. Returns false when there are none.</summary>
    public static bool ExecuteCommandBuffers(ScriptableRender renderer, CommandBufferEventType type)
    {
        if (GetCommandBuffers(type) is not { } lists) return false;
        for (int i = 0; i < lists.Count; i++) renderer.context.Execute(lists[i]);
        return lists.Count > 0;
    }

    /// <summary>Sets the command buffer that draws instances for a camera before its opaque objects; null removes it.</summary>
    internal static void SetInstancingBeforeOpaqueCMD(Camera camera, CommandBuffer? cmd) => Set(beforeOpaque, camera, cmd);

    /// <summary>Sets the command buffer that draws instances for a camera after its opaque objects; null removes it.</summary>
    public static void SetInstancingAfterOpaqueCMD(Camera camera, CommandBuffer? cmd) => Set(afterOpaque, camera, cmd);

    /// <summary>Sets the command buffer that runs for a camera before its transparent objects; null removes it.</summary>
    internal static void SetBeforeTransparentCMD(Camera camera, CommandBuffer? cmd) => Set(beforeTransparent, camera, cmd);

    public static void ExecuteInstancingBeforeOpaqueCMD(ScriptableRender renderer) => Execute(beforeOpaque, renderer);

    public static void ExecuteInstancingAfterOpaqueCMD(ScriptableRender renderer) => Execute(afterOpaque, renderer);

    internal static void ExecuteBeforeTransparentCMD(ScriptableRender renderer)
    {
        if (!beforeTransparent.ContainsKey(renderer.camera)) return;
        publishImage.SetGlobalTexture(PictureSoFar, renderer.colorTarget.Identifier);
        renderer.CommitCommandBuffer(publishImage, isClear: true);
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
