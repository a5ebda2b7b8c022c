using System.Text.Json.Nodes;
using KX.Utility;

namespace VantkitVelmora;

/// <summary>A buffer for records of calls to the service modules. Tests have to add them. Despite its name, it is no base class.</summary>
public class VantkitManagerBase : Behaviour
{
    private const int MaxMessages = 300;

    private readonly Queue<JsonNode> messages = [];
    private readonly List<VantkitManagerBase> observers = [];

    public void RegisterTestObserver(VantkitManagerBase observer) => observers.Add(observer);

    public void RemoveTestObserver(VantkitManagerBase observer) => observers.Remove(observer);

    public void SendMessage2Observers(JsonNode node)
    {
        foreach (var observer in observers) observer.UpdateFuncCall(node);
    }

    /// <summary>Stores the record of a call, created by <see cref="VantkitModuleBase.CreateJSONNode"/>. A full buffer is emptied first.</summary>
    public void UpdateFuncCall(JsonNode node)
    {
        if (messages.Count == MaxMessages) messages.Clear();
        messages.Enqueue(node);
        GameLog.Log($"######### Add message: {node["FTName"]},{node["ModuleName"]},{node["FuncName"]},{node["Time"]}");
    }

    /// <summary>Removes and returns the oldest record of a service call; null when the buffer is empty.</summary>
    public JsonNode? PopMessageFromBuff() => messages.TryDequeue(out var node) ? node : null;

    public bool IsMessageBuffNull() => messages.Count == 0;

    public void ClearMessageBuff() => messages.Clear();
}
