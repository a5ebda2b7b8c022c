/*
 * Compares the real dependencies of the code with the lists below. AssertOrder takes the
 * dependencies between classes from a compiled assembly, through CompiledSources, and turns the
 * source file of each class into the index of its layer. Project references are read from the
 * project files instead. A new folder or project has to be entered in these lists, or the tests
 * fail. Root also serves other tests that read files of the repository.
 */
using System.Runtime.CompilerServices;
using System.Xml.Linq;

namespace Client.Tests.Architecture;

/// <summary>Checks the layers and project references: code depends on lower layers only.</summary>
public sealed class ArchitectureTests
{
    /// <summary>The folders of the client, from the lowest layer to the highest.</summary>
    private static readonly string[] clientLayers =
    [
        "Foundation", "Core", "Network", "Resources", "Render", "Light", "World", "Movement", "Effects", "Characters", "Entities", "Camera",
        "Hero", "UI", "Services", "Update", "DevTools", "Application",
    ];

    /// <summary>The folders of the engine, from the lowest layer to the highest. Those in one entry may use each other.</summary>
    private static readonly string[] engineLayers =
    [
        "Maths", "Objects Loop Platform Input", "Graphics", "Rendering", "Animation", "Assets", "Physics", "Navigation", "Audio", "Media",
        "UI", "Gui", "Assets/Kinds", "LayerCallbacks.cs",
    ];

    /// <summary>The projects that each project may reference directly.</summary>
    private static readonly Dictionary<string, string[]> allowedReferences = new()
    {
        ["Engine"] = [],
        ["Addons"] = ["Engine"],
        ["Kits"] = ["Engine"],
        ["Remendo"] = [],
        ["Scripting"] = ["Engine"],
        ["Startup"] = ["Engine"],
        ["Client"] = ["Engine", "Addons", "Kits", "Remendo", "Scripting", "Startup"],
        ["Launcher"] = ["Startup"],
        ["Scripting.Generator"] = [],
        ["Crafts"] = ["Engine"],
        ["Packer"] = ["Engine", "Scripting", "Crafts"],
        ["Patcher"] = ["Remendo"],
        ["Recipes"] = ["Crafts"],
        ["GameServer"] = [],
        ["UpdateServer"] = ["Remendo", "Startup"],
    };

    [Fact]
    public void Client_modules_depend_only_on_lower_layers() => AssertOrder("Client", clientLayers);

    [Fact]
    public void Engine_folders_depend_only_on_lower_layers() => AssertOrder("Engine", engineLayers);

    [Fact]
    public void Projects_reference_only_allowed_projects()
    {
        foreach (string folder in (string[])["src", "tools", "game", "server"])
        {
            foreach (string file in Directory.GetFiles(Path.Combine(Root(), folder), "*.csproj", SearchOption.AllDirectories))
            {
                string project = Path.GetFileNameWithoutExtension(file);
                // References with a ReferenceOutputAssembly attribute are left out, whatever its
                // value, and do not count as dependencies here.
                var known = XDocument.Load(file).Descendants("ProjectReference").Where(static reference => reference.Attribute("ReferenceOutputAssembly") is null)
                    .Select(static reference => Path.GetFileNameWithoutExtension(reference.Attribute("Include")!.Value));
                Assert.True(allowedReferences.TryGetValue(project, out string[]? allowed), $"{project} is missing in {nameof(allowedReferences)}.");
                // Checks one direction only: a reference that is allowed but not used is no error.
                Assert.Empty(known.Except(allowed));
            }
        }
    }

    /// <summary>
    /// Reads the release build of the assembly and its symbols from the obj folder, so what is
    /// checked is the last build, not the present text of the sources.
    /// </summary>
    private static void AssertOrder(string assembly, string[] layers)
    {
        using var sources = new CompiledSources(Path.Combine(AppContext.BaseDirectory, $"../../../obj/{assembly}/release/{assembly}.dll"));
        string[] violations =
        [
            .. from pair in sources.FindDependencies()
               where LayerOf(pair.File) < LayerOf(pair.OtherFile)
               select $"{pair.Class} > {pair.Other}",
        ];
        Assert.True(violations.Length == 0, $"These depend on a higher layer: {string.Join(", ", violations)}.");

        int LayerOf(string file)
        {
            // Keeps the part below the project's folder, such as "UI/Panel.cs", which starts with
            // the name of a layer.
            string path = file.Split($"/src/{assembly}/")[1];
            // The longest entry wins: a file in Assets/Kinds also matches Assets, but must get the
            // higher layer of its own (12 instead of 5). The comparison for equality covers
            // entries that are single files.
            string? folder = layers.SelectMany(static layer => layer.Split(' ')).Where(entry => path == entry || path.StartsWith($"{entry}/")).MaxBy(static entry => entry.Length);
            Assert.True(folder is not null, $"{path} belongs to no layer.");
            // An entry with several folders is split again, so that Loop and Input both get index
            // 1 and may use each other.
            return Array.FindIndex(layers, layer => layer.Split(' ').Contains(folder));
        }
    }

    /// <summary>
    /// The compiler fills in the path of the calling file. The first step up removes the file name
    /// and the other three the folders Architecture, Client.Tests and tests, so callers must lie at
    /// that depth.
    /// </summary>
    internal static string Root([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(here, "../../../.."));
}
