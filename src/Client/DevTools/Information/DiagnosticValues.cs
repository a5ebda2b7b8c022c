/*
 * Holds two fixed tables of labelled values, each paired with a delegate that reads the current
 * state of the engine, the device, the settings or the runtime. The tables are built once, when
 * the class is initialised, but the delegates don't run then: DiagnosticValue.Text calls them
 * whenever a row is displayed. DebugInfomationPanel picks its rows from All by their Group, while
 * OfDebuggerWin is a separate list with labels of its own. Many rows with a fixed answer share the
 * three delegates at the top, and the helpers at the end format values that need more than plain
 * conversion to text.
 */
using System.Globalization;
using System.Reflection;
using Engine.Assets;
using Engine.Graphics;
using Engine.Input;
using KX.Const;
using KX.Core;
using KX.Utility;

namespace KX.DevTools;

/// <summary>The diagnostic values of the device and the running game, in the order in which they are listed.</summary>
internal static class DiagnosticValues
{
    /// <summary>
    /// These three delegates must stay above All and OfDebuggerWin. Static initialisers run in
    /// textual order, and the tables copy the references while they are built; a field declared
    /// below them would still be null at that point, and the failure would show only later, when
    /// DiagnosticValue.Text calls the null delegate. This one keeps a row in its list with the word
    /// "unsupported" in place of a reading, so the set of rows stays the same whether or not a
    /// value can be read. The string passes through DiagnosticValue.Text unchanged.
    /// </summary>
    private static readonly Func<object?> unsupported = static () => "unsupported";
    /// <summary>
    /// Returns a boxed bool, which DiagnosticValue.Text turns into "True" by string interpolation,
    /// the same spelling as in rows that evaluate a condition, such as "Splash Screen Is
    /// Finished:". Nothing is queried, so a row with this delegate states a fixed property of the
    /// program and reads "True" on every device. If such a property comes to depend on the hardware
    /// or on a setting, its row needs a delegate of its own; changing this one would alter rows in
    /// several groups at once.
    /// </summary>
    private static readonly Func<object?> always = static () => true;
    /// <summary>
    /// Shown as "False", which differs in meaning from the text of unsupported: here the answer is
    /// known and negative, there no reading is offered. "Is Mobile Platform:" is an example of the
    /// first, "Max Queued Frames:" of the second. A new row should choose between the two on that
    /// ground, since a reader of the panel can't tell a wrongly chosen "False" from a real answer.
    /// </summary>
    private static readonly Func<object?> never = static () => false;

    /// <summary>Returns the hero's position (x, z) and heading as in scene files, like "[12.5, 3], 90°"; "nowhere" without a hero.</summary>
    public static string HeroPosition() =>
        HeroTransforms.Agent.OrNull() is not { } hero ? "nowhere" : string.Create(CultureInfo.InvariantCulture, $"[{hero.Position.X:0.#}, {hero.Position.Z:0.#}], {hero.EulerAngles.Y:0}°");

    /// <summary>
    /// A row appears only in a panel that was created with exactly the same Group text; the
    /// comparison is case-sensitive, so a misspelt group is left out without any message. Rows keep
    /// their order within a group, but the order of the groups comes from the panel's arguments,
    /// such as "Rendering", "Shadows", "Other". The delegates run while the panel is drawn, and
    /// neither DiagnosticValue.Text nor DrawContent catches exceptions, so they must be quick and
    /// cope with missing state; a null result is displayed as empty text. Labels may repeat across
    /// groups, as "Device Name:" does.
    /// </summary>
    public static DiagnosticValue[] All { get; } =
    [
        new("System", "Device Unique ID:", static () => Device.UniqueId),
        new("System", "Device Name:", static () => Device.Name),
        new("System", "Device Type:", static () => "Desktop"),
        new("System", "Device Model:", static () => Device.Model),
        new("System", "Processor Type:", static () => Device.Processor),
        new("System", "Processor Count:", static () => Device.ProcessorCount),
        new("System", "Processor Frequency:", static () => $"{Device.ProcessorFrequency} MHz"),
        new("System", "Memory Size:", static () => $"{Device.Memory} MB"),
        new("System", "Operating System Family:", static () => Environment.OSVersion.Platform),
        new("System", "Operating System:", static () => Device.OperatingSystem),
        new("System", "Battery Status:", static () => Device.BatteryLevel < 0 ? "None" : "Present"),
        new("System", "Battery Level:", static () => BatteryText(Device.BatteryLevel)),
        new("System", "Supports Audio:", always),
        new("System", "Supports Location Service:", static () => DeviceInfo.IsGpsEnabled()),
        new("System", "Supports Accelerometer:", static () => Sensors.HasAccelerometer),
        new("System", "Supports Gyroscope:", static () => Sensors.HasGyroscope),
        new("System", "Supports Vibration:", static () => Sensors.CanVibrate),

        new("Environment", "Product Name:", static () => Named<AssemblyProductAttribute>()?.Product),
        new("Environment", "Company Name:", static () => Named<AssemblyCompanyAttribute>()?.Company),
        new("Environment", "Game Identifier:", static () => Assembly.GetEntryAssembly()?.GetName().Name),
        new("Environment", "Application Version:", static () => Application.Version),
        new("Environment", "Engine Version:", static () => typeof(EngineObject).Assembly.GetName().Version),
        new("Environment", "Platform:", static () => System.Runtime.InteropServices.RuntimeInformation.RuntimeIdentifier),
        new("Environment", "System Language:", static () => Environment.GetEnvironmentVariable("LANG")),
        new("Environment", "Cloud Project Id:", static () => ClientSettings.Current.CloudGameId),
        new("Environment", "Build Guid:", static () => typeof(DiagnosticValue).Module.ModuleVersionId),
        new("Environment", "Target Frame Rate:", static () => Time.FrameCap),
        new("Environment", "Internet Reachability:", static () => Engine.Platform.Network.Reachability),
        new("Environment", "Background Loading Priority:", static () => $"{AssetStore.LoadTimePerFrame} ms a frame"),
        new("Environment", "Is Playing:", always),
        new("Environment", "Splash Screen Is Finished:", static () => Scenes.Get("Init") is null),
        new("Environment", "Run In Background:", always),
        new("Environment", "Install Name:", unsupported),
        new("Environment", "Install Mode:", unsupported),
        new("Environment", "Sandbox Type:", unsupported),
        new("Environment", "Is Mobile Platform:", never),
        new("Environment", "Is Console Platform:", never),
        new("Environment", "Is Editor:", never),
        new("Environment", "Is Focused:", static () => Application.IsFocused),

        new("Screen", "Current Resolution", static () => Text(Screen.Resolution)),
        new("Screen", "Screen Width", static () => $"{Screen.Width} px"),
        new("Screen", "Screen Height", static () => $"{Screen.Height} px"),
        new("Screen", "Screen DPI", static () => $"{Screen.DotsPerInch:0.00}"),
        new("Screen", "Screen Orientation", static () => Screen.Orientation),
        new("Screen", "Is Full Screen", static () => Screen.IsFullScreen),
        new("Screen", "Sleep Timeout", static () => Screen.NeverSleeps ? "Never Sleep" : "System Setting"),
        new("Screen", "Cursor Visible", always),
        new("Screen", "Cursor Lock State", unsupported),
        new("Screen", "Auto Landscape Left", unsupported),
        new("Screen", "Auto Landscape Right", unsupported),
        new("Screen", "Auto Portrait", unsupported),
        new("Screen", "Auto Portrait Upside Down", unsupported),
        new("Screen", "Support Resolutions", static () => string.Join("; ", Screen.Resolutions.Select(Text))),

        new("Graphics", "Device ID:", unsupported),
        new("Graphics", "Device Name:", static () => GraphicsDevice.Name),
        new("Graphics", "Device Vendor ID:", unsupported),
        new("Graphics", "Device Vendor:", static () => GraphicsDevice.Vendor),
        new("Graphics", "Device Type:", static () => GraphicsDevice.IsSoftware ? "OpenGL, rendered by the CPU" : "OpenGL"),
        new("Graphics", "Device Version:", static () => GraphicsDevice.Version),
        new("Graphics", "Memory Size:", unsupported),
        // The game requires OpenGL 4.5, which includes nearly all of these.
        new("Graphics", "Multi Threaded:", never),
        new("Graphics", "Shader Level:", static () => "Shader Model 4.5"),
        new("Graphics", "NPOT Support:", always),
        new("Graphics", "Max Texture Size:", static () => GraphicsDevice.MaxTextureSize),
        new("Graphics", "Max Cubemap Size:", static () => GraphicsDevice.MaxTextureSize),
        new("Graphics", "Copy Texture Support:", always),
        new("Graphics", "Supported Render Target Count:", static () => 4),
        new("Graphics", "Supports Sparse Textures:", never),
        new("Graphics", "Supports 3D Textures:", always),
        new("Graphics", "Supports 3D Render Textures:", always),
        new("Graphics", "Supports 2D Array Textures:", always),
        new("Graphics", "Supports Shadows:", always),
        new("Graphics", "Supports Raw Shadow Depth Sampling:", always),
        new("Graphics", "Supports Render To Cubemap:", always),
        new("Graphics", "Supports Compute Shader:", always),
        new("Graphics", "Supports Instancing:", always),
        new("Graphics", "Supports Image Effects:", always),
        new("Graphics", "Supports Cubemap Array Textures:", always),
        new("Graphics", "Supports Motion Vectors:", never),
        new("Graphics", "Graphics UV Starts At Top:", never),
        new("Graphics", "Uses Reversed ZBuffer:", never),

        new("Rendering", "Active Color Space:", static () => "Linear"),
        new("Rendering", "Desired Color Space:", static () => "Linear"),
        new("Rendering", "Max Queued Frames:", unsupported),
        new("Rendering", "Pixel Light Count:", static () => Quality.Current.PixelLights),
        new("Rendering", "Master Texture Limit:", static () => Quality.Current.TextureLimit),
        new("Rendering", "Anisotropic Filtering:", static () => Quality.Current.Anisotropy),
        new("Rendering", "Anti Aliasing:", static () => Quality.Current.AntiAliasing),
        new("Rendering", "Realtime Reflection Probes:", never),
        new("Rendering", "Billboards Face Camera Position:", never),

        new("Shadows", "Shadow Projection:", unsupported),
        new("Shadows", "Shadow Distance:", static () => Quality.Current.ShadowDistance),
        new("Shadows", "Shadow Near Plane Offset:", static () => Quality.Current.ShadowNearOffset),
        new("Shadows", "Shadow Cascades:", static () => Quality.Current.ShadowCascades),
        new("Shadows", "Shadow Cascade 2 Split:", static () => Quality.Current.ShadowSplit),
        new("Shadows", "Shadow Cascade 4 Split:", static () => Quality.Current.ShadowSplits),

        new("Other", "VSync Count:", static () => Quality.Current.VerticalSync ? 1 : 0),
        new("Other", "LOD Bias:", static () => Quality.Current.DetailBias),
        new("Other", "Maximum LOD Level:", static () => Quality.Current.FinestDetail),
        new("Other", "Particle Raycast Budget:", unsupported),
        new("Other", "Async Upload Time Slice:", static () => $"{AssetStore.LoadTimePerFrame} ms"),
        new("Other", "Async Upload Buffer Size:", unsupported),
        new("Other", "Soft Vegetation:", unsupported),

        new("Input Summary", "Back Button Leaves App:", never),
        new("Input Summary", "Device Orientation:", static () => Screen.Orientation),
        new("Input Summary", "Mouse Present:", always),
        new("Input Summary", "Mouse Position:", static () => Mouse.Position),
        new("Input Summary", "Mouse Scroll Delta:", static () => Mouse.Wheel),
        new("Input Summary", "Any Key:", static () => Keyboard.AnyHeld),
        new("Input Summary", "Any Key Down:", static () => Keyboard.AnyPressed),
        new("Input Summary", "Input String:", static () => string.Concat(Keyboard.Strokes.ToArray().Where(static stroke => stroke.IsText).Select(static stroke => $"{stroke.Character}"))),
        new("Input Summary", "IME Is Selected:", static () => TextEntry.IsOn),
        new("Input Summary", "IME Composition Mode:", unsupported),
        new("Input Summary", "Compensate Sensors:", unsupported),
        new("Input Summary", "Composition Cursor Position:", static () => TextEntry.CompositionCaret),
        new("Input Summary", "Composition String:", static () => TextEntry.Composition),

        new("Input Touch", "Touch Supported:", always),
        new("Input Touch", "Touch Pressure Supported:", always),
        new("Input Touch", "Stylus Touch Supported:", never),
        new("Input Touch", "Simulate Mouse With Touches:", always),
        new("Input Touch", "Multi Touch Enabled:", always),
        new("Input Touch", "Touch Count:", static () => Touches.Count),
        new("Input Touch", "Touches:", static () => string.Join("; ", Touches.All.ToArray().Select(Text))),

        new("Input Location", "Is Enabled By User:", static () => DeviceInfo.IsLocatePermissionAccess()),
        new("Input Location", "Status:", unsupported),
        new("Input Location", "Horizontal Accuracy:", unsupported),
        new("Input Location", "Vertical Accuracy:", unsupported),
        new("Input Location", "Longitude:", unsupported),
        new("Input Location", "Latitude:", unsupported),
        new("Input Location", "Altitude:", unsupported),
        new("Input Location", "Timestamp:", unsupported),

        new("Input Acceleration", "Acceleration:", static () => Sensors.Acceleration),
        new("Input Acceleration", "Acceleration Event Count:", unsupported),
        new("Input Acceleration", "Acceleration Events:", unsupported),

        new("Input Gyroscope", "Enabled:", static () => Sensors.GyroscopeEnabled),
        new("Input Gyroscope", "Update Interval:", unsupported),
        new("Input Gyroscope", "Attitude:", static () => Mathx.ToEuler(Sensors.Attitude)),
        new("Input Gyroscope", "Gravity:", static () => Sensors.Gravity),
        new("Input Gyroscope", "Rotation Rate:", unsupported),
        new("Input Gyroscope", "Rotation Rate Unbiased:", unsupported),
        new("Input Gyroscope", "User Acceleration:", unsupported),

        new("Input Compass", "Enabled:", unsupported),
        new("Input Compass", "Heading Accuracy:", unsupported),
        new("Input Compass", "Magnetic Heading:", unsupported),
        new("Input Compass", "Raw Vector:", unsupported),
        new("Input Compass", "Timestamp:", unsupported),
        new("Input Compass", "True Heading:", unsupported),

        new("Scene", "Hero Is At:", HeroPosition),
        new("Scene", "Scene Count:", static () => Scenes.Loaded.Count),
        new("Scene", "Scene Count In Build Settings:", unsupported),
        new("Scene", "Active Scene Name:", static () => Scenes.Active.Name),
        new("Scene", "Active Scene Path:", static () => Scenes.Active.Path),
        new("Scene", "Active Scene Build Index:", unsupported),
        new("Scene", "Active Scene Is Dirty:", never),
        new("Scene", "Active Scene Is Loaded:", static () => Scenes.Active.IsLoaded),
        new("Scene", "Active Scene Is Valid:", always),
        new("Scene", "Active Scene Root Count:", static () => Scenes.Active.Roots.Count),

        new("Path", "Data Path:", static () => Folders.Program),
        new("Path", "Persistent Data Path:", static () => Folders.Lasting),
        new("Path", "Streaming Assets Path:", static () => Folders.Packaged),
        new("Path", "Temporary Cache Path:", static () => Folders.Cache),

        new("Time", "Realtime Since Startup", static () => Time.RealTime),
        new("Time", "Time Since Level Load", static () => Time.TimeSinceLevelLoad),
        new("Time", "Time", static () => Time.GameTime),
        new("Time", "Fixed Time", static () => Time.FixedTime),
        new("Time", "Unscaled Time", static () => Time.UnscaledTime),
        new("Time", "Fixed Unscaled Time", unsupported),
        new("Time", "Delta Time", static () => Time.DeltaTime),
        new("Time", "Fixed Delta Time", static () => Time.FixedStep),
        new("Time", "Unscaled Delta Time", static () => Time.UnscaledDeltaTime),
        new("Time", "Fixed Unscaled Delta Time", static () => Time.FixedStep),
        new("Time", "Smooth Delta Time", static () => Time.SmoothDeltaTime),
        new("Time", "Maximum Delta Time", unsupported),
        new("Time", "Maximum Particle Delta Time", unsupported),
        new("Time", "Frame Count", static () => Time.FrameCount),
        new("Time", "Rendered Frame Count", static () => Time.FrameCount),
        new("Time", "Capture Framerate", static () => 0),
        new("Time", "In Fixed Time Step", never),
    ];

    /// <summary>The diagnostic values of <see cref="DebuggerWin"/>, with its own labels.</summary>
    public static DiagnosticValue[] OfDebuggerWin { get; } =
    [
        new("Memory", "总内存：", static () => $"{DebugToolUtil.ToMB(MemoryUse.ProcessReserved):0}MB"),
        new("Memory", "已占用内存：", static () => $"{DebugToolUtil.ToMB(MemoryUse.Process):0}MB"),
        new("Memory", "Lua已占用内存：", static () => $"{DebugToolUtil.GetLuaMemoryMB():0.00}MB"),
        new("Memory", "空闲中内存：", static () => $"{DebugToolUtil.ToMB(MemoryUse.ProcessReserved - MemoryUse.Process):0}MB"),
        new("Memory", "总Mono堆内存：", static () => $"{DebugToolUtil.ToMB(MemoryUse.ManagedReserved):0}MB"),
        new("Memory", "已占用Mono堆内存：", static () => $"{DebugToolUtil.ToMB(MemoryUse.Managed):0}MB"),

        new("System", "操作系统：", static () => Device.OperatingSystem),
        new("System", "系统内存：", static () => $"{Device.Memory}MB"),
        new("System", "处理器：", static () => Device.Processor),
        new("System", "处理器数量：", static () => Device.ProcessorCount),
        new("System", "显卡：", static () => GraphicsDevice.Name),
        new("System", "显卡类型：", static () => "OpenGL"),
        new("System", "显存：", unsupported),
        new("System", "显卡标识：", unsupported),
        new("System", "显卡供应商：", static () => GraphicsDevice.Vendor),
        new("System", "显卡供应商标识码：", unsupported),
        new("System", "设备模式：", static () => Device.Model),
        new("System", "设备名称：", static () => Device.Name),
        new("System", "设备类型：", static () => "Desktop"),
        new("System", "设备标识：", static () => Device.UniqueId),

        new("Screen", "DPI：", static () => Screen.DotsPerInch),
        new("Screen", "分辨率：", static () => Text(Screen.Resolution)),

        new("Quality", "图形质量：", static () => Quality.Current.Name + (Quality.Level == 0 ? " [最低]" : Quality.Level == Quality.Levels.Count - 1 ? " [最高]" : "")),

        new("Environment", "项目名称：", static () => Named<AssemblyProductAttribute>()?.Product),
        new("Environment", "项目版本：", static () => Application.Version),
        new("Environment", "Engine版本：", static () => typeof(EngineObject).Assembly.GetName().Version),
        new("Environment", "公司名称：", static () => Named<AssemblyCompanyAttribute>()?.Company),
    ];

    /// <summary>
    /// Takes the charge as a fraction: P0 multiplies by 100 and rounds to whole percent, so 0.5 is
    /// shown as 50 and 1 as 100, with the percent sign placed as the current culture demands. A
    /// negative level means that there is no battery, the same test by which the row "Battery
    /// Status:" chooses between "None" and "Present"; the two must agree. The test is needed
    /// because -1 would otherwise appear as a charge of minus 100 percent. Zero isn't negative, so
    /// it is shown as an empty battery. The method reads no device state itself; the caller passes
    /// the level.
    /// </summary>
    public static string BatteryText(float level) => level < 0 ? "Unavailable" : $"{level:P0}";

    /// <summary>
    /// The compiler selects this or the overload for touches by the type of the argument.
    /// DiagnosticValue.Text then receives the finished string and leaves it as it is. A size of
    /// 1920 by 1080 at a rate of 60 gives "1920 x 1080 @ 60Hz". The current resolution in both
    /// tables and each element of "Support Resolutions" go through this method, so a change of the
    /// format reaches all three rows. That list joins its elements with "; ", which the format
    /// itself must not contain if the entries are to stay distinguishable.
    /// </summary>
    private static string Text(Resolution resolution) => $"{resolution.Width} x {resolution.Height} @ {resolution.RefreshRate}Hz";

    /// <summary>
    /// Describes one touch as values without names, separated by commas and ending with the
    /// pressure and the phase. The row "Touches:" copies the current touches to an array, formats
    /// each one here and joins the results with "; ", so semicolons mark where the next touch
    /// begins. Without touches the join yields an empty string and the row shows only its label.
    /// The numbers follow the current culture, unlike those of HeroPosition, which asks for the
    /// invariant one, so a decimal comma can appear among the separating commas.
    /// </summary>
    private static string Text(Touch touch) => $"{touch.Position}, {touch.Delta}, {touch.Position}, {touch.Pressure}, {touch.Phase}";

    /// <summary>
    /// Looks the attribute up on the entry assembly, with which the process was started, and not on
    /// the one that contains this class, so the product and company names are those of the program
    /// itself. Both steps can yield null: GetEntryAssembly when native code hosts the runtime, and
    /// GetCustomAttribute when the assembly doesn't carry the attribute. The callers therefore
    /// continue with "?.", and their row is then empty instead of failing. The result isn't kept,
    /// so the lookup by reflection is repeated each time a row is displayed.
    /// </summary>
    private static T? Named<T>() where T : Attribute => Assembly.GetEntryAssembly()?.GetCustomAttribute<T>();
}
