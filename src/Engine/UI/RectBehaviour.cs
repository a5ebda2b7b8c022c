namespace Engine.UI;

/// <summary>Base class of interface components. Adds a <see cref="RectTransform"/> to objects without one.</summary>
[Exposed]
public abstract class RectBehaviour : Behaviour
{
    [Exposed] public RectTransform RectTransform => (RectTransform)Transform;

    internal override void Attach(GameObject owner)
    {
        if (owner.Transform is not UI.RectTransform) owner.AddComponent<RectTransform>();
        base.Attach(owner);
    }
}
