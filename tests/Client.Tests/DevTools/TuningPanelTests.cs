/*
 * Drives a tuning panel through a small subclass whose three knobs read and write an array, so
 * that the test can see which numbers were applied. Until IsReady is set, Find returns null, and
 * the input fields are expected only after a later frame.
 */
using Engine.UI;
using Engine.UI.Controls;
using KX.DevTools;

namespace Client.Tests.DevTools;

public sealed class TuningPanelTests : IDisposable
{
    private readonly TestWindow window = new();

    public void Dispose() => window.Dispose();

    [Fact]
    public void Tuning_panel_applies_only_the_fields_before_an_invalid_number_which_throws_an_exception()
    {
        var panel = new GameObject("panel").AddComponent<RectTransform>().GameObject.AddComponent<Panel>();
        GameLoop.RunFrame(0.02);
        // The adjusted object exists only now.
        panel.IsReady = true;
        GameLoop.RunFrame(0.02);
        var fields = new List<InputField>();
        panel.GetComponentsInChildren(fields);
        Assert.Equal(["1.5", "2", "3"], fields.Select(static field => field.Text));

        (fields[0].Text, fields[1].Text, fields[2].Text) = ("-4.25", "fast", "5");
        // Fields are applied in order: -4.25 is stored, "fast" throws, and the 5 behind it never
        // reaches the array.
        Assert.Throws<FormatException>(panel.SetValues);
        Assert.Equal([-4.25f, 2, 3], panel.Values);
        // Reading the values back overwrites the invalid text with the number that still holds.
        panel.GetValues();
        Assert.Equal("2", fields[1].Text);
    }

    private sealed class Panel : TuningPanel
    {
        public float[] Values { get; } = [1.5f, 2, 3];

        public bool IsReady { get; set; }

        protected override string Title => "Tune";

        protected override IReadOnlyList<Knob>? Find() => !IsReady ? null : [.. Values.Select((_, i) => new Knob($"{i}", () => Values[i], value => Values[i] = value))];
    }
}
