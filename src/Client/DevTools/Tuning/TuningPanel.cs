using System.Globalization;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Theming;

namespace KX.DevTools;

/// <summary>A number of the running game that one can turn.</summary>
public sealed record Knob(string Label, Func<float> Get, Action<float> Set);

/// <summary>A panel at the side of the game with a field for each knob. "OK" turns them all; they last as long as what they belong to.</summary>
public abstract class TuningPanel : Behaviour
{
    private const float FieldWidth = 88;

    private readonly List<(Knob Knob, InputField Field)> rows = [];
    private Transform list = null!;

    /// <summary>What can be turned; null while it isn't there.</summary>
    protected abstract IReadOnlyList<Knob>? Find();

    protected abstract string Title { get; }

    protected override void OnFirstFrame()
    {
        Widgets.Text(Title, Transform, TextRole.Heading);
        list = Widgets.Sized(Widgets.List(Transform), flexibleHeight: 1).Content!;
        Widgets.Button("OK", Transform, SetValues, SkinRole.Primary);
    }

    /// <summary>What is tuned may come later than the panel.</summary>
    protected override void OnFrame()
    {
        if (rows.Count > 0 || Find() is not { } knobs) return;
        foreach (var knob in knobs)
        {
            var row = Widgets.Row(knob.Label, list);
            Widgets.Sized(Widgets.Text(knob.Label, row), flexibleWidth: 1);
            rows.Add((knob, Widgets.Sized(Widgets.Input(row, "", ""), width: FieldWidth)));
        }

        GetValues();
    }

    protected override void OnEnable() => GetValues();

    public void GetValues()
    {
        if (Find() is null) return;
        foreach (var (knob, field) in rows) field.Text = InvariantNumbers.Text(knob.Get());
    }

    /// <summary>Turns the knobs from above. A field with no number in it ends that with an error.</summary>
    public void SetValues()
    {
        if (Find() is null) return;
        foreach (var (knob, field) in rows) knob.Set(float.Parse(field.Text, CultureInfo.InvariantCulture));
    }
}
