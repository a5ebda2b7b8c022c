using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The graphics hardware, or what stands in for it. Everything that draws goes through here, on the main thread.</summary>
/// <remarks>Meshes, textures, shaders and materials can be made and filled without it; they reach it when first drawn.</remarks>
[Exposed]
public static class GraphicsDevice
{
    private static readonly ConcurrentQueue<GlHandle> abandoned = new();
    private static readonly HashSet<TextureFormat> unsupported = [];
    private static DebugProc? listener;

    /// <summary>Whether there is something to draw with.</summary>
    public static bool IsReady { get; internal set; }

    /// <summary>What the driver calls itself, for logs and device facts.</summary>
    public static string Name { get; private set; } = "";

    public static string Vendor { get; private set; } = "";

    [Exposed] public static string Version { get; private set; } = "";

    public static int MaxTextureSize { get; private set; } = 4096;

    public static int MaxSamples { get; private set; } = 1;

    /// <summary>The picture of the window, in pixels; 0 while it is minimised.</summary>
    public static int ScreenWidth { get; private set; }

    public static int ScreenHeight { get; private set; }

    /// <summary>Whether processor cores draw, for want of a graphics card.</summary>
    public static bool IsSoftware { get; private set; }

    internal static GL Gl { get; private set; } = null!;

    internal static int UniformAlignment { get; private set; } = 256;

    /// <summary>Takes up the drawing context that is current on this thread.</summary>
    public static void Start(Func<string, nint> getProcAddress, int width, int height)
    {
        Uploads.Use(null);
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
        Listen();
        SetScreenSize(width, height);
        RenderState.Reset();
        IsReady = true;
    }

    /// <summary>Takes up the drawing context of a window, and others beside it in which other threads make things ready.</summary>
    public static void Start(Window window)
    {
        Start(window.GetProcAddress, window.Width, window.Height);
        Uploads.Use(window);
    }

    /// <summary>Tells the size of the window's picture.</summary>
    public static void SetScreenSize(int width, int height)
    {
        ScreenWidth = width;
        ScreenHeight = height;
    }

    /// <summary>Whether textures and targets of a format can be made here.</summary>
    public static bool Supports(TextureFormat format) => !unsupported.Contains(format);

    /// <summary>Runs a list of commands now, outside any camera.</summary>
    public static void Run(CommandBuffer commands)
    {
        var (output, areAlone) = (Targets.Output, FirstDraws.AreAlone);
        (Targets.Output, FirstDraws.AreAlone) = (null, false);
        CommandRunner.Run(commands);
        (Targets.Output, FirstDraws.AreAlone) = (output, areAlone);
    }

    /// <summary>Draws a texture over the whole of a target, or of the window; without a material it is copied.</summary>
    public static void Blit(Texture? source, RenderTexture? target, Material? material = null, int pass = 0) => Blitter.Blit(source, target, material, pass);

    /// <summary>Waits until everything drawn so far is in its place.</summary>
    public static void Finish() => Gl.Finish();

    /// <summary>Frees what was dropped without being destroyed.</summary>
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

    /// <summary>Passes on what the driver calls an error: it names the call, which no later check could.</summary>
    private static void Listen()
    {
        listener = static (source, type, id, severity, length, message, _) =>
        {
            // What the shader compiler says is told with its place in the shader's files.
            if (type == GLEnum.DebugTypeError && source != GLEnum.DebugSourceShaderCompiler) Log.Error($"Graphics: {Marshal.PtrToStringUTF8(message, length)}");
        };
        Gl.Enable(EnableCap.DebugOutput);
        // It would end the thread that a software renderer has for itself, see DriverThread.
        if (!IsSoftware) Gl.Enable(EnableCap.DebugOutputSynchronous);
        unsafe
        {
            Gl.DebugMessageCallback(listener, null);
        }
    }
}
