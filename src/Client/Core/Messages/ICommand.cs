namespace KX.Core;

/// <summary>A handler for all messages of one name. A new instance is created for every message.</summary>
public interface ICommand
{
    void Execute(IMessage message);
}
