/*
 * Copies objects with GameObject.Instantiate and checks which values are copied, which references
 * are redirected and where the copy ends up. An object constructed with a Transform of its own
 * serves as an inactive template: the hooks of its components don't run, but those of a copy
 * placed outside a template do. Lamp has members of many kinds, and its OnAdded writes into
 * FirstSight what it finds at that moment, so a null there means that the hook has not run.
 */
namespace Engine.Tests.Objects;

public sealed class InstantiateTests : IDisposable
{
    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void Instantiate_makes_a_deep_copy_of_stored_values_before_the_first_lifecycle_hook()
    {
        var template = new GameObject("Lamp", new Transform()) { Tag = "light", Layer = 7 };
        var bulb = new GameObject("Bulb", new Transform());
        bulb.Transform.AttachInactive(template.Transform);
        bulb.Transform.LocalPosition = new Vector3(0, 2, 0);
        var other = new Sheet();
        var lamp = (Lamp)template.AddComponent(typeof(Lamp));
        lamp.Bulb = bulb;
        // The sheet is not part of the copied tree, so original and copy are expected to share it,
        // while references to the bulb must lead to the copied bulb.
        lamp.Sheet = other;
        lamp.Strength = 3;
        lamp.Fade = AnimationCurve.Linear(0, 0, 1, 5);
        lamp.Points = [1, 2];
        lamp.Parts = [new Part { Target = bulb.Transform, Weights = [4] }, new Part { Target = null }];
        lamp.Spots = [new Spot(bulb.Transform, "left")];
        lamp.Glow.Reach = 6;
        lamp.Seen = 9;
        lamp.Clicked = () => lamp.Seen++;
        lamp.Enabled = false;
        Assert.Null(lamp.FirstSight);

        var copy = GameObject.Instantiate(template, new Vector3(1, 0, 0), Mathx.Euler(0, 90, 0));
        var copied = copy.GetComponent<Lamp>()!;

        Assert.Equal(("Lamp", "light", 7), (copy.Name, copy.Tag, copy.Layer));
        // The bulb sits at (0, 2, 0) below the lamp. The turn about Y leaves that offset as it is
        // and the copy stands at (1, 0, 0), which gives (1, 2, 0). Children, placement and stored
        // values must all be there before the hook runs.
        Assert.Equal("Bulb at <1, 2, 0> with 3", copied.FirstSight);
        Assert.Same(copy.Transform.GetChild(0).GameObject, copied.Bulb);
        Assert.Same(other, copied.Sheet);
        Assert.Same(copied.Bulb!.Transform, copied.Parts[0].Target);
        Assert.Same(copied.Bulb.Transform, copied.Spots[0].Target);
        // The Runtime field is back at 0 although the original holds 9, and the delegate is not
        // taken over.
        Assert.Equal((6, 0, false, null), (copied.Glow.Reach, copied.Seen, copied.Enabled, copied.Clicked));

        // Later changes of the copy don't affect the original.
        copied.Points.Add(3);
        copied.Parts[0].Weights[0] = 0;
        copied.Fade.AddKey(2, 2);
        Assert.Equal((2, 4, 2), (lamp.Points.Count, lamp.Parts[0].Weights[0], lamp.Fade.Length));
    }

    [Fact]
    public void A_copy_keeps_world_or_local_placement_as_requested()
    {
        var shelf = new GameObject("shelf");
        shelf.Transform.Position = new Vector3(10, 0, 0);
        shelf.Transform.LocalScale = new Vector3(2);
        var cup = new GameObject("cup");
        cup.Transform.SetParent(shelf.Transform, keepWorldPlacement: false);
        cup.Transform.LocalPosition = new Vector3(1, 0, 0);
        var table = new GameObject("table");
        table.Transform.Position = new Vector3(0, 5, 0);

        // The cup's local 1 is doubled by the shelf's scale: 10 + 2 * 1 = 12. A copy without a
        // parent keeps this world position.
        Assert.Equal(new Vector3(12, 0, 0), GameObject.Instantiate(cup).Transform.Position);
        // With only a parent given, the local position counts: (1, 0, 0) below a table at (0, 5,
        // 0).
        Assert.Equal(new Vector3(1, 5, 0), GameObject.Instantiate(cup, table.Transform).Transform.Position);
        var kept = GameObject.Instantiate(cup.Transform, table.Transform, keepWorldPlacement: true);
        // The copy has to keep the doubled size as well, although the table itself is not scaled.
        Assert.Equal((new Vector3(12, 0, 0), new Vector3(2)), (kept.Position, kept.WorldScale));
        Assert.Equal(2, table.Transform.ChildCount);
    }

    [Fact]
    public void A_copy_under_a_template_stays_inactive()
    {
        var template = new GameObject("outer", new Transform());
        // The parent is an inactive template, so the copy must not wake up here, as it would
        // without a parent.
        var lamp = GameObject.Instantiate(TemplateWith<Lamp>(), template.Transform).GetComponent<Lamp>()!;
        Assert.Null(lamp.FirstSight);
        // Copying the outer template without a parent wakes the whole tree, including the nested
        // lamp.
        Assert.NotNull(GameObject.Instantiate(template).GetComponentInChildren<Lamp>()!.FirstSight);
    }

    private static GameObject TemplateWith<T>() where T : Component
    {
        var template = new GameObject(typeof(T).Name, new Transform());
        template.AddComponent<T>();
        return template;
    }

    private sealed class Sheet : DataAsset;

    private sealed class Lamp : Behaviour
    {
        public GameObject? Bulb;
        public Sheet? Sheet;
        public AnimationCurve Fade = new();
        public List<int> Points = [];
        public Part[] Parts = [];
        public List<Spot> Spots = [];
        public Action? Clicked;
        [Spread] public Glow Glow;
        [Runtime] public int Seen;

        [Stored] public float Strength { get; set; } = 1;

        public string? FirstSight { get; private set; }

        /// <summary>
        /// Strength and the bulb's world position go into the text, so a value copied too late
        /// would show up as its default.
        /// </summary>
        protected internal override void OnAdded() =>
            FirstSight = Bulb ? $"{Bulb!.Name} at {Bulb.Transform.Position} with {Strength}" : "dark";
    }

    [Record]
    private sealed class Part
    {
        public Transform? Target;
        public int[] Weights = [];
    }

    [Record]
    private struct Glow
    {
        public float Reach;
    }

    [Record]
    private record struct Spot(Transform Target, string Side);
}
