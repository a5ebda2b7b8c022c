namespace KX.Core;

/// <summary>A message bus: it registers commands and views for message names, and delivers messages to them.</summary>
public interface IController
{
    /// <summary>Registers an <see cref="ICommand"/> class that receives all messages of a name. Replaces the earlier command of that name.</summary>
    void RegisterCommand(string messageName, Type commandType);

    void RemoveCommand(string messageName);

    /// <summary>Removes a command from all its message names. Messages without a command go to the subscribed views.</summary>
    void RemoveCommands(Type commandType);

    void RegisterViewCommand(IView view, string[] commandNames);

    void RemoveViewCommand(IView view, string[] commandNames);

    /// <summary>Moves the subscriptions of a view to its new entity id.</summary>
    /// <param name="lastId">The previous entity id.</param>
    void ChangeId(IEntityView view, long lastId);

    /// <summary>Delivers a message synchronously. Returns whether a command or view is registered for it.</summary>
    bool ExecuteCommand(IMessage message);

    bool HasCommand(string messageName);

    /// <summary>Returns the command for a message name, or null.</summary>
    Type? GetCommand(string messageName);
}
