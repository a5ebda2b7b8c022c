using System.Diagnostics;
using System.Text;

namespace Play.Tests;

/// <summary>One of the game's programs in a process of its own, with its recorded output.</summary>
internal sealed class RunningProgram : IDisposable
{
    private static readonly string bin = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../.."));

    private readonly Process process;
    private readonly StringBuilder said = new();

    /// <summary>Starts a program in a process of its own, and records its output.</summary>
    /// <param name="program">An assembly from the build output, or the path of an executable.</param>
    public RunningProgram(string program, IEnumerable<string> arguments, params ReadOnlySpan<(string Name, string Value)> environment)
    {
        bool isAssembly = program.EndsWith(".dll", StringComparison.Ordinal);
        var start = new ProcessStartInfo(isAssembly ? "dotnet" : program, isAssembly ? [$"{bin}/{program}", .. arguments] : arguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        foreach (var (name, value) in environment) start.Environment[name] = value;
        process = Process.Start(start)!;
        process.OutputDataReceived += (_, line) => Record(line.Data);
        process.ErrorDataReceived += (_, line) => Record(line.Data);
        process.BeginOutputReadLine();
        process.BeginErrorReadLine();
    }

    public string Output
    {
        get
        {
            lock (said) return said.ToString();
        }
    }

    public bool HasEnded => process.HasExited;

    /// <summary>Waits until the output contains a text, and returns the rest of that line. Fails if the program ends before.</summary>
    public string WaitFor(string words)
    {
        for (var end = DateTime.UtcNow + RunningClient.Timeout; DateTime.UtcNow < end; Thread.Sleep(10))
        {
            string text = Output;
            int at = text.IndexOf(words, StringComparison.Ordinal);
            if (at >= 0 && text.IndexOf('\n', at) is > 0 and var lineEnd) return text[(at + words.Length)..lineEnd].Trim();
            if (HasEnded) break;
        }

        throw new TimeoutException($"\"{words}\" was never said:\n{Output}");
    }

    /// <summary>Sends SIGTERM.</summary>
    public void Terminate() => Process.Start("kill", $"{process.Id}").Dispose();

    public void WaitForEnd()
    {
        if (!process.WaitForExit(RunningClient.Timeout)) throw new TimeoutException($"The program does not end:\n{Output}");
    }

    public void Kill()
    {
        if (!process.HasExited) process.Kill();
        process.WaitForExit();
    }

    public void Dispose()
    {
        Kill();
        process.Dispose();
    }

    private void Record(string? line)
    {
        lock (said) said.Append(line).Append('\n');
    }
}
