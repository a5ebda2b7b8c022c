using System.Runtime.CompilerServices;
using System.Xml.Linq;

namespace Client.Tests.Architecture;

/// <summary>Checks the layers and project references: code depends on lower layers only.</summary>
public sealed class ArchitectureTests
{
    /// <summary>From the lowest layer.</summary>
    private static readonly string[] clientRooms =
    [
        "Foundation", "Core", "Network", "Resources", "Render", "Light", "World", "Movement", "Effects", "Characters", "Entities", "Camera",
        "Hero", "UI", "Services", "Update", "DevTools", "Application",
    ];

    /// <summary>From the lowest layer. Folders in one entry may depend on each other.</summary>
    private static readonly string[] engineFolders =
    [
        "Maths", "Objects Loop Platform Input", "Graphics", "Rendering", "Animation", "Assets", "Physics", "Navigation", "Audio", "Media",
        "UI", "Gui", "Assets/Kinds", "LayerCallbacks.cs",
    ];

    /// <summary>The project references that each project may have. Indirect dependencies are allowed, too.</summary>
    private static readonly Dictionary<string, string[]> arrows = new()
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
    public void A_room_of_the_client_knows_only_those_below_it() => AssertOrder("Client", clientRooms);

    [Fact]
    public void A_folder_of_the_engine_knows_only_those_below_it() => AssertOrder("Engine", engineFolders);

    [Fact]
    public void Projects_refer_to_each_other_one_way()
    {
        foreach (string folder in (string[])["src", "tools", "game", "server"])
        {
            foreach (string file in Directory.GetFiles(Path.Combine(Root(), folder), "*.csproj", SearchOption.AllDirectories))
            {
                string project = Path.GetFileNameWithoutExtension(file);
                var known = XDocument.Load(file).Descendants("ProjectReference").Where(static reference => reference.Attribute("ReferenceOutputAssembly") is null)
                    .Select(static reference => Path.GetFileNameWithoutExtension(reference.Attribute("Include")!.Value));
                Assert.True(arrows.TryGetValue(project, out string[]? allowed), $"Nobody says what {project} may know.");
                Assert.Empty(known.Except(allowed));
            }
        }
    }

    private static void AssertOrder(string assembly, string[] floors)
    {
        using var sources = new CompiledSources(Path.Combine(AppContext.BaseDirectory, $"../../../obj/{assembly}/release/{assembly}.dll"));
        string[] uphill =
        [
            .. from pair in sources.Needs()
               where FloorOf(pair.File) < FloorOf(pair.OtherFile)
               select $"{pair.Class} > {pair.Other}",
        ];
        Assert.True(uphill.Length == 0, $"These know somebody above them: {string.Join(", ", uphill)}.");

        int FloorOf(string file)
        {
            string path = file.Split($"/src/{assembly}/")[1];
            string? home = floors.SelectMany(static floor => floor.Split(' ')).Where(room => path == room || path.StartsWith($"{room}/")).MaxBy(static room => room.Length);
            Assert.True(home is not null, $"Nobody says which rooms {path} may know.");
            return Array.FindIndex(floors, floor => floor.Split(' ').Contains(home));
        }
    }

    internal static string Root([CallerFilePath] string here = "") => Path.GetFullPath(Path.Combine(here, "../../../.."));
}
