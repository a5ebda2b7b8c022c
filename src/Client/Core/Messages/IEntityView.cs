namespace KX.Core;

/// <summary>A subscriber for one entity. It only receives messages whose table has the entity's "id"; a missing id counts as 0.</summary>
public interface IEntityView : IView
{
    /// <summary>The entity's id on the server. After a change, <see cref="IController.ChangeId"/> must be called.</summary>
    long entityId { get; }
}
