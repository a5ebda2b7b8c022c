using Engine.Platform;
using Engine.Rendering;
using KX.Utility;
using Startup;

const string title = "Velmora";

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

try
{
    FolderLock.Take(Folders.Lasting);
    Log.OpenFile(Path.Combine(Folders.Lasting, "log.txt"));
    var update = CodeUpdate.Begin();
    Application.Start(title, options);
    RenderLoop.Start(Window.Main!);
    HotFix.Start(update);
    Application.Run();
}
catch (PlatformException exception)
{
    Application.ShowFailure(title, exception.Message);
    return 1;
}

if (ProcessRestart.IsWanted) ProcessRestart.Run();

// A thread that somebody forgot must not keep the program alive.
Environment.Exit(0);
return 0;
