using System.Diagnostics;

namespace Packer.Packing;

/// <summary>Turns a .proto file into the set of descriptors that scripts load, with all that it imports.</summary>
internal static class ProtocolCompiler
{
    public const string SourceExtension = ".proto";
    public const string PackedExtension = ".pb";

    private static readonly string program = Path.Combine(AppContext.BaseDirectory, "protoc");

    /// <summary>Gives what is wrong with the file in place of the descriptors when it has mistakes.</summary>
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
