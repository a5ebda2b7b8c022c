using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;
using System.Text.Json;
using System.Text.RegularExpressions;
using Scripting;
using Scripting.Checking;

namespace Packer.Packing;

/// <summary>Checks the scripts for errors, with the bindings of the built game.</summary>
internal sealed partial class ScriptCheck(GameFolder folder, string codeFolder, ContentErrors errors)
{
    /// <summary>The folder of scripts that are configuration tables.</summary>
    private const string Tables = "scripts/cfg/";

    private bool hasBrokenTable;

    public void Run(IEnumerable<string> files)
    {
        files = [.. files];
        var scripts = files.Select(Read).OfType<(string, byte[])>().ToArray();
        if (scripts.Length == 0) return;

        using var lua = new LuaState();
        bool knowsGame = Register(lua);
        var checker = new ScriptChecker(lua);
        foreach (var (file, text) in scripts) checker.Add(file, text);
        foreach (var problem in knowsGame ? checker.FindProblems() : checker.FindSyntaxErrors())
            errors.Add($"{problem.File}:{problem.Line}", "", problem.Message);
        // With a syntax error in a script or table it is unknown which fields that one reads.
        if (knowsGame && !hasBrokenTable && !checker.FindSyntaxErrors().Any()) CheckTables(checker, files.Where(static file => file.StartsWith(Tables, StringComparison.Ordinal)));
    }

    /// <summary>
    /// Reports table fields that neither scripts nor code read. A misspelt field would
    /// otherwise go unnoticed, since a missing one reads as nil.
    /// </summary>
    private void CheckTables(ScriptChecker checker, IEnumerable<string> tables)
    {
        var inCode = WordsInCode();
        var fields = checker.FindFields().ToLookup(static field => field.File);
        foreach (string file in tables)
        {
            HashSet<string> asked = [.. inCode, .. checker.FindNamesFor(file)];
            // The code composes the names of constants from parts.
            var known = fields[file].ToLookup(field => asked.Contains(field.Name) || field.Name == field.Name.ToUpperInvariant());
            foreach (var field in known[false])
            {
                string hint = NearestName.Hint(field.Name, known[true].Select(static one => one.Name));
                errors.Add($"{file}:{field.Line}", field.Owner, $"no script or code reads {field.Name}{(hint == "." ? NearestName.Hint(field.Name, asked) : hint)}");
            }
        }
    }

    /// <summary>Returns all words in the string constants of the game's code: any of them may be the name of a table field that it reads.</summary>
    private HashSet<string> WordsInCode()
    {
        var words = new HashSet<string>();
        foreach (string file in CodeTypes.FilesIn(codeFolder))
        {
            using var assembly = new PEReader(File.OpenRead(file));
            var names = assembly.GetMetadataReader();
            for (var text = names.GetNextHandle(default(UserStringHandle)); !text.IsNil; text = names.GetNextHandle(text))
                foreach (Match word in Word().Matches(names.GetUserString(text))) words.Add(word.Value);
        }

        return words;
    }

    [GeneratedRegex(@"\w+")]
    private static partial Regex Word();

    /// <summary>
    /// Returns the text of a script, or of a JSON table as a script; null for other files. A syntax
    /// error in a table is reported, and its script returns an unknown value.
    /// </summary>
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
            hasBrokenTable = true;
            errors.Add(file, "", ContentErrors.Explain(exception));
            // The module exists all the same, so that scripts which require it have no error.
            return (Path.ChangeExtension(file, TableScript.PackedExtension), "return ..."u8.ToArray());
        }
    }

    /// <summary>Registers the game's script bindings. False when the game isn't built: then its names are unknown.</summary>
    private bool Register(LuaState lua)
    {
        string client = Path.Combine(codeFolder, "Client.dll");
        if (!File.Exists(client)) return false;
        Assembly.LoadFrom(client).GetType("Client.ScriptBindings")!.GetMethod("Register")!.CreateDelegate<Action<LuaState>>()(lua);
        return true;
    }
}
