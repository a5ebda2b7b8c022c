namespace Engine.UI.Theming;

/// <summary>Writes the title of the game into the label on its object.</summary>
[Exposed]
public sealed class GameTitle : Behaviour
{
    protected internal override void OnEnable()
    {
        if (GetComponent<Label>() is { } label) label.Text = Application.Title;
    }
}
