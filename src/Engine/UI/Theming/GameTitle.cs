namespace Engine.UI.Theming;

/// <summary>Shows the title of the game on one line, in the label on its object. Scales the label down if the title is too wide.</summary>
[Exposed]
public sealed class GameTitle : Behaviour
{
    protected internal override void OnEnable()
    {
        if (GetComponent<Label>() is not { } label) return;
        (label.Text, label.Wrap) = (Application.Title, false);
        Transform.LocalScale = Vector3.One * Math.Min(1, label.RectTransform.Rect.Width / label.PreferredWidth);
    }
}
