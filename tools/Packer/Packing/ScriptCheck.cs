using System.Reflection;
using Scripting;
using Scripting.Checking;

namespace Packer.Packing;

/// <summary>Looks through the scripts for mistakes, with the names that the built game gives them.</summary>
internal sealed class ScriptCheck(GameFolder folder, string codeFolder, Mistakes mistakes)
{
    public void Run(IEnumerable<string> files)
    {
        string[] scripts = [.. files.Where(static file => file.EndsWith(".lua", StringComparison.Ordinal))];
        if (scripts.Length == 0) return;

        using var lua = new LuaState();
        bool knowsGame = Register(lua);
        var checker = new ScriptChecker(lua);
        foreach (string script in scripts) checker.Add(script, folder.Read(script));
        foreach (var problem in knowsGame ? checker.FindProblems() : checker.FindSyntaxErrors())
            mistakes.Add($"{problem.File}:{problem.Line}", "", problem.Message);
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
