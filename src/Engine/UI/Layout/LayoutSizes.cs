namespace Engine.UI.Layout;

/// <summary>What something asks for along one axis. A negative number says nothing about it.</summary>
/// <param name="Min">It gets no less, whatever room there is.</param>
/// <param name="Preferred">It gets this much when there is room.</param>
/// <param name="Flexible">Its share of the room that is left over.</param>
public readonly record struct LayoutSizes(float Min, float Preferred, float Flexible)
{
    public static readonly LayoutSizes None = new(-1, -1, -1);
}
