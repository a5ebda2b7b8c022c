namespace KX.Core;

/// <summary>A handler for the messages whose names it is registered for. A new instance is created for each message.</summary>
public interface ICommand
{
    void Execute(IMessage message);
}
