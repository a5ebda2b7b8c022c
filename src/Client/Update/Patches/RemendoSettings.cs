using Engine.Assets;

namespace KX.Manager;

/// <summary>
/// The settings of method patches: whether they are applied, and which assemblies the build prepares for them. The exclusions are only read
/// by the build.
/// </summary>
public class RemendoSettingsCore : DataAsset
{
    private static RemendoSettingsCore? current;

    public RemendoMode remendoMode;
    public List<string> injectAssemblys = ["Client"];
    public List<EditorAssembly> editorAssemblys = [];
    public List<string> dontInjectNamespaces = [];
    public List<string> dontInjectTypes = [];
    public List<string> dontInjectMethods = [];
    public List<string> dontInjectAttributes = [];

    public static RemendoSettingsCore instance => current ? current : current = LoadInstance();

    public static bool remendoEnabled => instance.remendoMode is RemendoMode.On or RemendoMode.EditorOn;

    /// <summary>Returns the assembly that replaces another one during development, or that one itself.</summary>
    public static string GetEditorAssembly(string name) =>
        instance.editorAssemblys.Find(one => one.assemblys?.Contains(name) == true)?.editorAssembly ?? name;

    private static RemendoSettingsCore LoadInstance() => AssetStore.LoadBuiltIn<RemendoSettings>("RemendoSettings") ?? new RemendoSettings();
}

/// <summary>The type under which these settings are stored as an asset.</summary>
public sealed class RemendoSettings : RemendoSettingsCore
{
}

public enum RemendoMode
{
    On,
    Off,

    /// <summary>On, also during development.</summary>
    EditorOn,
}

public sealed class EditorAssembly
{
    public string editorAssembly = "";
    public List<string>? assemblys;
}
