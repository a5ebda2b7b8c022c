namespace KX.Core;

/// <summary>A component that only receives the messages for its entity.</summary>
[Exposed]
public abstract class EntityView : View, IEntityView
{
    [Exposed]
    public long entityId
    {
        get;
        protected set
        {
            long last = field;
            if (value == last) return;
            field = value;
            Controller.instance.ChangeId(this, last);
        }
    }
}
