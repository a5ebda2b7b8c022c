namespace KX.Core;

/// <summary>Knows who wants which message, and delivers it.</summary>
public interface IController
{
    /// <summary>Gives a name to a command, which then gets all its messages; a later one takes the place of an earlier.</summary>
    void RegisterCommand(string messageName, Type commandType);

    void RemoveCommand(string messageName);

    /// <summary>Takes all names from the commands of a type. The views get them back.</summary>
    void RemoveCommands(Type commandType);

    void RegisterViewCommand(IView view, string[] commandNames);

    void RemoveViewCommand(IView view, string[] commandNames);

    /// <summary>From now on a view gets the messages for another entity.</summary>
    /// <param name="lastId">The one before.</param>
    void ChangeId(IEntityView view, long lastId);

    /// <summary>Delivers a message inside the call. False when nobody wanted it.</summary>
    bool ExecuteCommand(IMessage message);

    bool HasCommand(string messageName);

    /// <summary>The command that takes the messages of a name, or null.</summary>
    Type? GetCommand(string messageName);
}
