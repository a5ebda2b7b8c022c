namespace KX.Core;

/// <summary>A view of one entity among many. It hears only the messages whose table has its "id"; none counts as 0.</summary>
public interface IEntityView : IView
{
    /// <summary>The entity's number with the server. Who changes it tells <see cref="IController.ChangeId"/>.</summary>
    long entityId { get; }
}
