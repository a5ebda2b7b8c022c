using System.Security.Cryptography;
using Engine.Assets;
using Engine.Graphics;
using Engine.Platform;
using Engine.Rendering;
using KX.Utility;
using Startup;

NativeHeap.ShareArenas();

LaunchOptions options;
try
{
    Application.Options = options = LaunchOptions.Parse(args);
}
catch (ArgumentException exception)
{
    Console.Error.WriteLine(exception.Message);
    return 2;
}

CrashLoopGuard.Restart = ProcessRestart.Run;
AppDomain.CurrentDomain.UnhandledException += static (_, failure) => CrashLoopGuard.Fail(((Exception)failure.ExceptionObject).Message);

try
{
    FolderLock.Take(Folders.Lasting);
    Log.OpenFile(Path.Combine(Folders.Lasting, "log.txt"));
    // A run that crashes in a native library, such as the graphics driver, can't log that itself.
    if (FolderLock.WasAbandoned) Log.Warning("The last run crashed or was killed. Its log is log.txt.last.");
    RequireOpenSsl();
    var update = CodeUpdate.Begin();
    Application.Start(options);
    RenderLoop.Start(Window.Main!);
    if (AssetStore.LoadBuiltIn<Texture2D>("icon") is { } icon) Window.Main!.SetIcon(icon.Width, icon.Height, icon.Data);
    HotFix.Start(update);
    Application.Run();
}
catch (PlatformException exception)
{
    CrashLoopGuard.Fail(exception.Message);
    Application.ShowFailure(exception.Message);
    FolderLock.MarkEnd();
    return 1;
}

FolderLock.MarkEnd();

if (ProcessRestart.IsWanted) ProcessRestart.Run();

// A software renderer compiles shaders on threads of its own. One that is still at it would crash when the process unloads the compiler.
GraphicsDevice.Finish();

// Ends the process even if a foreground thread is still running.
Environment.Exit(0);
return 0;

// Throws an exception if OpenSSL is missing, which logins and updates need for their cryptography.
static void RequireOpenSsl()
{
    try
    {
        RSA.Create().Dispose();
    }
    catch (PlatformNotSupportedException)
    {
        throw new PlatformException("OpenSSL is missing, which keeps logins and updates safe. Debian has it in the package libssl3.");
    }
}
