namespace KX.Core;

/// <summary>Somebody who listens to messages.</summary>
public interface IView
{
    Facade facade { get; }

    /// <summary>The names this view listens to; they are read once, when it comes to life.</summary>
    string[] messages { get; }

    void OnMessage(IMessage message);
}
