using Engine.Platform;
using Engine.Rendering;
using KX.Utility;

const string title = "Velmora";
const int badOptions = 2;

try
{
    var options = LaunchOptions.Parse(args);
    FolderLock.Take(Folders.Lasting);
    Log.OpenFile(Path.Combine(Folders.Lasting, "log.txt"));
    Application.Start(title, options);
    RenderLoop.Start(Window.Main!);
    HotFix.Start();
    Application.Run();
}
catch (ArgumentException exception)
{
    Console.Error.WriteLine(exception.Message);
    return badOptions;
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
