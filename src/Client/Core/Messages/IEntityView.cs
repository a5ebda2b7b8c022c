namespace KX.Core;

/// <summary>A view of one entity among many. Of the messages whose table has an "id", it hears those with its own.</summary>
public interface IEntityView : IView
{
    /// <summary>The entity's number with the server.</summary>
    long entityId { get; }
}
