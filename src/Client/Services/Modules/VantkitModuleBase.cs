using System.Text.Json.Nodes;
using KX.Core;

namespace VantkitVelmora;

/// <summary>Base class of the modules that convert answers of a kit to messages of the game.</summary>
/// <remarks>Modules exist until the program ends. They have no game object, so the engine never calls their event methods.</remarks>
public abstract class VantkitModuleBase : View
{
    protected const string JSON_FORMAT_FTName = "FTName", JSON_FORMAT_ModuleName = "ModuleName", JSON_FORMAT_FuncName = "FuncName", JSON_FORMAT_Timestamp = "Time";

    protected string mFTName = "", mModuleName = "";

    protected VantkitModuleBase() => RegisterLoginObserver();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        UnregisterLoginObserver();
    }

    /// <summary>Creates a record of a call to this module, for the test log in <see cref="VantkitManagerBase"/>.</summary>
    public JsonObject CreateJSONNode(string funcName) => new()
    {
        [JSON_FORMAT_FTName] = mFTName,
        [JSON_FORMAT_ModuleName] = mModuleName,
        [JSON_FORMAT_FuncName] = funcName,
        [JSON_FORMAT_Timestamp] = $"{DateTime.Now}",
    };

    /// <summary>Subscribes to the events of the kit that the module uses. Called by the constructor.</summary>
    protected virtual void RegisterLoginObserver()
    {
    }

    protected virtual void UnregisterLoginObserver()
    {
    }
}
