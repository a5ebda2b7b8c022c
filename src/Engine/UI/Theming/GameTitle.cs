namespace Engine.UI.Theming;

/// <summary>Writes the title of the game into the label on its object, and scales a title that is too wide down to one line.</summary>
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
