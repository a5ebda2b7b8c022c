using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The graphics device (OpenGL). All rendering goes through it, on the main thread.</summary>
/// <remarks>Meshes, textures, shaders and materials can be created without it. They are uploaded by their first draw at the latest.</remarks>
[Exposed]
public static class GraphicsDevice
{
    private static readonly ConcurrentQueue<GlHandle> abandoned = new();
    private static readonly HashSet<TextureFormat> unsupported = [];
    private static DebugProc? listener;

    /// <summary>Whether the device is initialized. False in programs that don't render.</summary>
    public static bool IsReady { get; internal set; }

    /// <summary>The renderer's name as the driver reports it.</summary>
    public static string Name { get; private set; } = "";

    public static string Vendor { get; private set; } = "";

    [Exposed] public static string Version { get; private set; } = "";

    public static int MaxTextureSize { get; private set; } = 4096;

    public static int MaxSamples { get; private set; } = 1;

    /// <summary>The width of the window's content in pixels. May be 0 while it is minimised.</summary>
    public static int ScreenWidth { get; private set; }

    public static int ScreenHeight { get; private set; }

    /// <summary>Whether a software renderer is used instead of a graphics card.</summary>
    public static bool IsSoftware { get; private set; }

    internal static GL Gl { get; private set; } = null!;

    internal static int UniformAlignment { get; private set; } = 256;

    /// <summary>
    /// Initializes the device with the OpenGL context that is current on this thread. Throws a <see cref="PlatformException"/> if its
    /// version is below 4.5.
    /// </summary>
    public static void Start(Func<string, nint> getProcAddress, int width, int height)
    {
        GpuUploads.CreateContexts(null);
        Gl = GL.GetApi(getProcAddress);
        Name = Gl.GetStringS(StringName.Renderer);
        Vendor = Gl.GetStringS(StringName.Vendor);
        Version = Gl.GetStringS(StringName.Version);
        if (Gl.GetInteger(GetPName.MajorVersion) * 10 + Gl.GetInteger(GetPName.MinorVersion) < 45)
            throw new PlatformException($"OpenGL 4.5 is needed to draw, and {Name} offers {Version}.");

        MaxTextureSize = Gl.GetInteger(GetPName.MaxTextureSize);
        MaxSamples = Gl.GetInteger(GLEnum.MaxSamples);
        UniformAlignment = Math.Max(Gl.GetInteger(GetPName.UniformBufferOffsetAlignment), Gl.GetInteger(GLEnum.ShaderStorageBufferOffsetAlignment));
        IsSoftware = Name.StartsWith("llvmpipe", StringComparison.Ordinal);
        if (IsSoftware) NativeHeap.KeepForDriver();
        Workers.AreCoresBusy = IsSoftware;
        FindUnsupportedFormats();
        RegisterErrorCallback();
        SetScreenSize(width, height);
        RenderState.Reset();
        IsReady = true;
    }

    /// <summary>Initializes the device with a window's context, and creates shared contexts for uploads on other threads.</summary>
    public static void Start(Window window)
    {
        Start(window.GetProcAddress, window.Width, window.Height);
        GpuUploads.CreateContexts(window);
    }

    /// <summary>Updates the size of the window's content, in pixels, after the window has changed.</summary>
    public static void SetScreenSize(int width, int height)
    {
        ScreenWidth = width;
        ScreenHeight = height;
    }

    /// <summary>Whether the device supports textures of a format. Doesn't check whether it can be rendered into.</summary>
    public static bool Supports(TextureFormat format) => !unsupported.Contains(format);

    /// <summary>Executes a command buffer immediately. <see cref="RenderTarget.Camera"/> stands for the window.</summary>
    public static void Run(CommandBuffer commands)
    {
        var (output, wasRunning) = (Targets.Output, ShaderWarmUp.IsRunning);
        (Targets.Output, ShaderWarmUp.IsRunning) = (null, false);
        CommandRunner.Run(commands);
        (Targets.Output, ShaderWarmUp.IsRunning) = (output, wasRunning);
    }

    /// <summary>Draws a texture over a whole target with a material.</summary>
    /// <param name="source">If it is null, the material reads its own textures.</param>
    /// <param name="target">The target, or null for the window.</param>
    /// <param name="material">If it is null, the texture is copied.</param>
    public static void Blit(Texture? source, RenderTexture? target, Material? material = null, int pass = 0) => Blitter.Blit(source, target, material, pass);

    /// <summary>Blocks until the GPU has finished all commands.</summary>
    public static void Finish() => Gl.Finish();

    /// <summary>Deletes OpenGL objects whose handles were garbage-collected.</summary>
    internal static void FreeAbandoned()
    {
        while (abandoned.TryDequeue(out var handle)) handle.Free();
    }

    internal static void Abandon(GlHandle handle) => abandoned.Enqueue(handle);

    private static void FindUnsupportedFormats()
    {
        unsupported.Clear();
        foreach (var format in Enum.GetValues<TextureFormat>())
        {
            Gl.GetInternalformat(TextureTarget.Texture2D, FormatTable.Of(format).Internal(false), InternalFormatPName.InternalformatSupported, 1, out int answer);
            if (answer == 0) unsupported.Add(format);
        }
    }

    /// <summary>Registers a callback that logs errors of the driver.</summary>
    private static void RegisterErrorCallback()
    {
        listener = static (source, type, id, severity, length, message, _) =>
        {
            // Compiler errors are logged by ShaderCode, with their position in the shader's files.
            if (type == GLEnum.DebugTypeError && source != GLEnum.DebugSourceShaderCompiler) Log.Error($"Graphics: {Marshal.PtrToStringUTF8(message, length)}");
        };
        Gl.Enable(EnableCap.DebugOutput);
        // Synchronous output would disable the driver thread of a software renderer, see DriverThreading.
        if (!IsSoftware) Gl.Enable(EnableCap.DebugOutputSynchronous);
        unsafe
        {
            Gl.DebugMessageCallback(listener, null);
        }
    }
}
