using System.Reflection;
using System.Text.Json;
using Scripting;
using Scripting.Checking;

namespace Packer.Packing;

/// <summary>Looks through the scripts for mistakes, with the names that the built game gives them.</summary>
internal sealed class ScriptCheck(GameFolder folder, string codeFolder, Mistakes mistakes)
{
    public void Run(IEnumerable<string> files)
    {
        var scripts = files.Select(Read).OfType<(string, byte[])>().ToArray();
        if (scripts.Length == 0) return;

        using var lua = new LuaState();
        bool knowsGame = Register(lua);
        var checker = new ScriptChecker(lua);
        foreach (var (file, text) in scripts) checker.Add(file, text);
        foreach (var problem in knowsGame ? checker.FindProblems() : checker.FindSyntaxErrors())
            mistakes.Add($"{problem.File}:{problem.Line}", "", problem.Message);
    }

    /// <summary>The text of a script, or of a table as one; nothing for other files.</summary>
    private (string File, byte[] Text)? Read(string file)
    {
        if (file.EndsWith(TableScript.PackedExtension, StringComparison.Ordinal)) return (file, folder.Read(file));
        if (!file.EndsWith(TableScript.SourceExtension, StringComparison.Ordinal)) return null;
        try
        {
            return (Path.ChangeExtension(file, TableScript.PackedExtension), TableScript.Write(folder.Read(file)));
        }
        catch (JsonException exception)
        {
            mistakes.Add(file, "", Mistakes.Explain(exception));
            // It is there all the same, for those who ask for it.
            return (Path.ChangeExtension(file, TableScript.PackedExtension), []);
        }
    }

    /// <summary>False when the game is not built: then nobody can tell which names it has.</summary>
    private bool Register(LuaState lua)
    {
        string client = Path.Combine(codeFolder, "Client.dll");
        if (!File.Exists(client)) return false;
        Assembly.LoadFrom(client).GetType("Client.ScriptBindings")!.GetMethod("Register")!.CreateDelegate<Action<LuaState>>()(lua);
        return true;
    }
}
