using Scripting;

namespace KX.Core;

/// <summary>The one router of messages. A command takes all messages of its name; without one, the views that listen get them.</summary>
/// <remarks>It belongs to the main thread, like everybody who sends and receives.</remarks>
public class Controller : IController
{
    private const int UsualRecipients = 30;
    private const long NoId = long.MinValue;

    private readonly Dictionary<string, Type> commandMap = [];
    private readonly Dictionary<string, List<IView>> viewCmdMap = [];

    /// <summary>Lists of recipients that no delivery uses right now. A view may send while it is being told something.</summary>
    private readonly Stack<List<IView>> spareLists = new();

    /// <summary>Grows with every view that stops listening, so that a delivery notices when to look again.</summary>
    private int departures;

    public static IController instance { get; } = new Controller();

    public virtual void RegisterCommand(string messageName, Type commandType) => commandMap[messageName] = commandType;

    public virtual void RemoveCommand(string messageName) => commandMap.Remove(messageName);

    public virtual void RemoveCommands(Type commandType)
    {
        foreach (var (name, type) in commandMap)
            if (type == commandType) commandMap.Remove(name);
    }

    public virtual bool HasCommand(string messageName) => commandMap.ContainsKey(messageName);

    public virtual Type? GetCommand(string messageName) => commandMap.GetValueOrDefault(messageName);

    public virtual void RegisterViewCommand(IView view, string[] commandNames)
    {
        foreach (string name in commandNames)
        {
            if (!viewCmdMap.TryGetValue(name, out var views)) viewCmdMap[name] = views = [];
            if (!views.Contains(view)) views.Add(view);
        }
    }

    public virtual void RemoveViewCommand(IView view, string[] commandNames)
    {
        foreach (string name in commandNames)
            if (viewCmdMap.TryGetValue(name, out var views) && views.Remove(view)) departures++;
    }

    public virtual bool ExecuteCommand(IMessage message)
    {
        if (commandMap.TryGetValue(message.name, out var commandType)) return Execute(commandType, message);
        if (!viewCmdMap.TryGetValue(message.name, out var views) || views.Count == 0) return false;

        var recipients = spareLists.Count > 0 ? spareLists.Pop() : new List<IView>(UsualRecipients);
        recipients.AddRange(views);
        try
        {
            Deliver(message, recipients, views);
        }
        finally
        {
            recipients.Clear();
            spareLists.Push(recipients);
        }

        return true;
    }

    private static bool Execute(Type commandType, IMessage message)
    {
        if (Activator.CreateInstance(commandType) is not ICommand command) return false;
        command.Execute(message);
        return true;
    }

    /// <summary>The entity that a message is for.</summary>
    private static long IdOf(IMessage message) => message.body is LuaTable table ? table.Get("id", NoId) : NoId;

    private void Deliver(IMessage message, List<IView> recipients, List<IView> stillListening)
    {
        int departuresBefore = departures;
        long? id = null;
        foreach (var view in recipients)
        {
            if (view is IEntityView entity && (id ??= IdOf(message)) != NoId && id != entity.entityId) continue;
            if (departures != departuresBefore && !stillListening.Contains(view)) continue;
            view.OnMessage(message);
            if (message.handled) return;
        }
    }
}
