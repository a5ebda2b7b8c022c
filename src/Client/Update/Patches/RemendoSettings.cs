using Engine.Assets;

namespace KX.Manager;

/// <summary>The settings of method patches: whether they are applied, which assemblies the build prepares for them, and what it excludes.</summary>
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

    /// <summary>Returns the name of an assembly's replacement during development, or the given name if there is none.</summary>
    public static string GetEditorAssembly(string name) =>
        instance.editorAssemblys.Find(one => one.assemblys?.Contains(name) == true)?.editorAssembly ?? name;

    private static RemendoSettingsCore LoadInstance() => AssetStore.LoadBuiltIn<RemendoSettings>("RemendoSettings") ?? new RemendoSettings();
}

/// <summary>The settings of method patches. They are stored as an asset under this class name.</summary>
public sealed class RemendoSettings : RemendoSettingsCore
{
}

public enum RemendoMode
{
    On,
    Off,

    /// <summary>Has the same effect as <see cref="On"/>.</summary>
    EditorOn,
}

public sealed class EditorAssembly
{
    public string editorAssembly = "";
    public List<string>? assemblys;
}
