using System.Globalization;
using Engine.Maths;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Theming;

namespace KX.DevTools;

/// <summary>A number in the running game that can be adjusted.</summary>
public sealed record Knob(string Label, Func<float> Get, Action<float> Set);

/// <summary>A panel with an input field for each adjustable number. "OK" applies all fields to the adjusted object; nothing is saved.</summary>
public abstract class TuningPanel : Behaviour
{
    private const float FieldWidth = 88;

    private readonly List<(Knob Knob, InputField Field)> rows = [];
    private Transform list = null!;

    /// <summary>Returns the adjustable numbers; null while the adjusted object doesn't exist.</summary>
    protected abstract IReadOnlyList<Knob>? Find();

    protected abstract string Title { get; }

    protected override void OnFirstFrame()
    {
        Widgets.Text(Title, Transform, TextRole.Heading);
        list = Widgets.Sized(Widgets.List(Transform), flexibleHeight: 1).Content!;
        Widgets.Button("OK", Transform, SetValues, SkinRole.Primary);
    }

    /// <summary>Creates the input fields as soon as the adjusted object exists, which may be later than the panel.</summary>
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

    /// <summary>Applies the fields from top to bottom. The first one without a valid number throws, and those below it stay unapplied.</summary>
    public void SetValues()
    {
        if (Find() is null) return;
        foreach (var (knob, field) in rows) knob.Set(float.Parse(field.Text, CultureInfo.InvariantCulture));
    }
}
