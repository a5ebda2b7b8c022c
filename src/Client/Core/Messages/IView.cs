namespace KX.Core;

/// <summary>A subscriber to messages.</summary>
public interface IView
{
    Facade facade { get; }

    /// <summary>
    /// The names of the messages to subscribe to. Read when the view is added and again when it is destroyed, so they must not change.
    /// </summary>
    string[] messages { get; }

    void OnMessage(IMessage message);
}
