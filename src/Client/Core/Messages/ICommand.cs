namespace KX.Core;

/// <summary>A handler for the messages whose names it is registered for. A new instance is created for every message.</summary>
public interface ICommand
{
    void Execute(IMessage message);
}
