/*
 * Runs the packer once from the command line and reports through the exit code: 0 for success, 1
 * for errors or an interruption, 2 for a missing source folder. Errors go to the error stream, the
 * summary to standard output.
 */
using System.Diagnostics;

var started = Stopwatch.GetTimestamp();
// The defaults for code and recipes start from the tool's own folder, those for sources and output
// from the current directory.
string beside = AppContext.BaseDirectory;
string sources = args.ElementAtOrDefault(0) ?? "game";
string output = args.ElementAtOrDefault(1) ?? "artifacts/game";
string code = args.ElementAtOrDefault(2) ?? Path.Combine(beside, "../../Client/release");
string recipes = args.ElementAtOrDefault(3) ?? Path.Combine(beside, "../../Recipes/release/Recipes.dll");
if (!Directory.Exists(sources))
{
    Console.Error.WriteLine($"There is no folder {Path.GetFullPath(sources)}. Arguments: the folders of the sources, the packed files and the built assemblies, and the assembly with the recipes.");
    return 2;
}

try
{
    using var packer = new ContentPacker(sources, output, code, recipes);
    // Errors and Written are read only after the run has filled them.
    bool sound = packer.Run();
    foreach (string error in packer.Errors.Sorted()) Console.Error.WriteLine(error);
    Console.WriteLine(sound
        ? $"{packer.Written} files packed in {Stopwatch.GetElapsedTime(started).TotalMilliseconds:0} ms."
        : $"{packer.Errors.Count} errors.");
    return sound ? 0 : 1;
}
catch (Exception exception) when (exception.GetBaseException() is IOException or UnauthorizedAccessException)
{
    // The disk is full, for example, or a source was deleted meanwhile. The next run continues.
    Console.Error.WriteLine($"Packing was interrupted: {exception.GetBaseException().Message}");
    return 1;
}
