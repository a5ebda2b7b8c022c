namespace Engine.UI;

/// <summary>The base of all that works on a rectangle of the interface. An object that has none yet gets one with it.</summary>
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
