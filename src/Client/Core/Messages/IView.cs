namespace KX.Core;

/// <summary>A subscriber to messages.</summary>
public interface IView
{
    Facade facade { get; }

    /// <summary>The names of the messages to subscribe to. They are read when the view is added and when it is destroyed.</summary>
    string[] messages { get; }

    void OnMessage(IMessage message);
}
