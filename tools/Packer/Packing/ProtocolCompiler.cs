using System.Diagnostics;

namespace Packer.Packing;

/// <summary>Compiles a .proto file and its imports to the descriptor set that scripts load.</summary>
internal static class ProtocolCompiler
{
    public const string SourceExtension = ".proto";
    public const string PackedExtension = ".pb";

    private static readonly string program = Path.Combine(AppContext.BaseDirectory, "protoc");

    /// <summary>Returns the descriptors, and the compiler's message if the file has errors, else an empty one.</summary>
    public static (byte[] Descriptors, string Problem) Compile(string path)
    {
        string output = Path.GetTempFileName();
        var start = new ProcessStartInfo(program, ["--include_imports", $"--descriptor_set_out={output}", $"-I{Path.GetDirectoryName(path)}", path]) { RedirectStandardError = true };
        using var compiler = Process.Start(start)!;
        string problem = compiler.StandardError.ReadToEnd().Trim();
        compiler.WaitForExit();
        byte[] descriptors = File.ReadAllBytes(output);
        File.Delete(output);
        return (descriptors, compiler.ExitCode == 0 ? "" : problem);
    }
}
