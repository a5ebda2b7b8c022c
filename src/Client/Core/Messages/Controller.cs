using Scripting;

namespace KX.Core;

/// <summary>The message bus. Delivers a message to the command registered for its name, or else to the subscribed views.</summary>
/// <remarks>Main thread only, for senders and receivers.</remarks>
public class Controller : IController
{
    private const int UsualRecipients = 30;

    private readonly Dictionary<string, Type> commandMap = [];
    private readonly Dictionary<string, Subscribers> viewCmdMap = [];

    /// <summary>A pool of recipient lists. Nested deliveries need one each, since a view may send a message while it handles one.</summary>
    private readonly Stack<List<IView>> spareLists = new();

    /// <summary>The number of subscriptions that were removed so far. While it is unchanged, a delivery needn't look for removed views.</summary>
    private int removals;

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
            if (!viewCmdMap.TryGetValue(name, out var subscribers)) viewCmdMap[name] = subscribers = new Subscribers();
            subscribers.Add(view, (view as IEntityView)?.entityId ?? 0);
        }
    }

    public virtual void RemoveViewCommand(IView view, string[] commandNames)
    {
        foreach (string name in commandNames)
            if (viewCmdMap.TryGetValue(name, out var subscribers) && subscribers.Remove(view, (view as IEntityView)?.entityId ?? 0)) removals++;
    }

    public virtual void ChangeId(IEntityView view, long lastId)
    {
        foreach (string name in view.messages)
        {
            if (!viewCmdMap.TryGetValue(name, out var subscribers) || !subscribers.Remove(view, lastId)) continue;
            removals++;
            subscribers.Add(view, view.entityId);
        }
    }

    public virtual bool ExecuteCommand(IMessage message)
    {
        if (commandMap.TryGetValue(message.name, out var commandType)) return Execute(commandType, message);
        if (!viewCmdMap.TryGetValue(message.name, out var subscribers)) return false;
        bool isReceived = Deliver(message, subscribers.WithoutEntity);
        if (message.handled || subscribers.ByEntity.Count == 0) return isReceived;
        long id = (message.body as LuaTable)?.Get("id", 0L) ?? 0;
        return (subscribers.ByEntity.TryGetValue(id, out var views) && Deliver(message, views)) || isReceived;
    }

    private static bool Execute(Type commandType, IMessage message)
    {
        if (Activator.CreateInstance(commandType) is not ICommand command) return false;
        command.Execute(message);
        return true;
    }

    private bool Deliver(IMessage message, List<IView> views)
    {
        if (views.Count == 0) return false;
        var recipients = spareLists.Count > 0 ? spareLists.Pop() : new List<IView>(UsualRecipients);
        recipients.AddRange(views);
        try
        {
            int removalsBefore = removals;
            foreach (var view in recipients)
            {
                if (removals != removalsBefore && !views.Contains(view)) continue;
                view.OnMessage(message);
                if (message.handled) break;
            }
        }
        finally
        {
            recipients.Clear();
            spareLists.Push(recipients);
        }

        return true;
    }

    /// <summary>The views that are subscribed to one message name.</summary>
    private sealed class Subscribers
    {
        public List<IView> WithoutEntity { get; } = [];

        /// <summary>The views of each entity by its id, so that the cost of a message does not grow with the number of entities.</summary>
        public Dictionary<long, List<IView>> ByEntity { get; } = [];

        public void Add(IView view, long id)
        {
            var views = WithoutEntity;
            if (view is IEntityView && !ByEntity.TryGetValue(id, out views!)) ByEntity[id] = views = new List<IView>(1);
            if (!views.Contains(view)) views.Add(view);
        }

        public bool Remove(IView view, long id)
        {
            if (view is not IEntityView) return WithoutEntity.Remove(view);
            if (!ByEntity.TryGetValue(id, out var views) || !views.Remove(view)) return false;
            if (views.Count == 0) ByEntity.Remove(id);
            return true;
        }
    }
}
