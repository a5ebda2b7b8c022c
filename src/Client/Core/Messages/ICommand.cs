namespace KX.Core;

/// <summary>What one message name sets off. A fresh one is made for every message.</summary>
public interface ICommand
{
    void Execute(IMessage message);
}
