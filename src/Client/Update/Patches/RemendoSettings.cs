using Engine.Assets;

namespace KX.Manager;

/// <summary>Whether patches mend the game's code, and which of it. What is not to be woven, only the build reads.</summary>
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

    /// <summary>The assembly that stands for another one while somebody works on the game.</summary>
    public static string GetEditorAssembly(string name) =>
        instance.editorAssemblys.Find(one => one.assemblys?.Contains(name) == true)?.editorAssembly ?? name;

    private static RemendoSettingsCore LoadInstance() => AssetStore.LoadBuiltIn<RemendoSettings>("RemendoSettings") ?? new RemendoSettings();
}

/// <summary>The class of the asset itself.</summary>
public sealed class RemendoSettings : RemendoSettingsCore
{
}

public enum RemendoMode
{
    On,
    Off,

    /// <summary>Also while somebody works on the game.</summary>
    EditorOn,
}

public sealed class EditorAssembly
{
    public string editorAssembly = "";
    public List<string>? assemblys;
}
