using System.Text.Json.Nodes;
using KX.Core;

namespace VantkitVelmora;

/// <summary>Turns answers of a kit into messages of the game.</summary>
/// <remarks>Modules stand on no object and live as long as the program, so none of a component's hooks runs by itself.</remarks>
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

    /// <summary>Describes a call of this module, for <see cref="VantkitManagerBase"/>.</summary>
    public JsonObject CreateJSONNode(string funcName) => new()
    {
        [JSON_FORMAT_FTName] = mFTName,
        [JSON_FORMAT_ModuleName] = mModuleName,
        [JSON_FORMAT_FuncName] = funcName,
        [JSON_FORMAT_Timestamp] = $"{DateTime.Now}",
    };

    /// <summary>Begins to listen to the kit.</summary>
    protected virtual void RegisterLoginObserver()
    {
    }

    protected virtual void UnregisterLoginObserver()
    {
    }
}
