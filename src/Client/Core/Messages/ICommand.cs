namespace KX.Core;

/// <summary>A handler for the messages whose names it is registered for. Each instance handles only one message.</summary>
public interface ICommand
{
    void Execute(IMessage message);
}
