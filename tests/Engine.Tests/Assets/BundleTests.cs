/*
 * Checks that assets written to bundle files come back intact, and that missing, damaged or
 * outdated data leads to a logged message and a usable result. TestBundles packs objects and
 * writes the files, AssetStore opens them, and the tests load by name and type. The messages
 * logged during a test are gathered in one list, so tests can assert both what was reported and
 * how often. The types at the end exist to be stored, and their fields matter to the tests above.
 */
using Engine.Assets;
using Engine.Rendering;

namespace Engine.Tests.Assets;

public sealed class BundleTests : IDisposable
{
    private readonly TestBundles bundles = new();
    private readonly List<string> errors = [];

    public BundleTests() => Log.Written += Remember;

    /// <summary>
    /// The log is shared by the whole process, so the handler has to go, or later tests would still
    /// write into this list.
    /// </summary>
    public void Dispose()
    {
        Log.Written -= Remember;
        bundles.Dispose();
        Scenes.DestroyAll();
    }

    /// <summary>
    /// Names ignore case, so the text "Hello" and the sheet "HELLO" differ only by type. Asking for
    /// the common base type EngineObject gives the first match in stored order, the text.
    /// </summary>
    [Fact]
    public void A_bundle_loads_each_asset_once_by_name_and_type()
    {
        string path = bundles.Write("texts.bundle", TestBundles.Text("Hello", "hello"), TestBundles.Data("HELLO", new Sheet { Size = 4 }), TestBundles.Text("Bye", "bye"));
        var bundle = AssetStore.OpenBundle(path)!;
        Assert.Equal(["Hello", "HELLO", "Bye"], bundle.AssetNames);

        var text = bundle.Load<TextAsset>("hELLO")!;
        Assert.Equal("hello", text.Text);
        Assert.Same(text, bundle.Load("Hello", typeof(EngineObject)));
        Assert.Equal(4, bundle.Load<Sheet>("hello")!.Size);
        Assert.Null(bundle.Load<GameObject>("hello"));
        Assert.Null(bundle.Load<TextAsset>("other"));
        var all = new List<TextAsset>();
        bundle.LoadAll(all);
        Assert.Equal(["hello", "bye"], all.Select(found => found.Text));
    }

    /// <summary>
    /// Opening the same path again returns the same bundle and counts as a second user, so the
    /// first unload leaves it and its assets alive even with withAssets set.
    /// </summary>
    [Fact]
    public void A_bundle_opened_twice_stays_loaded_until_its_second_unload()
    {
        string path = bundles.Write("texts.bundle", TestBundles.Text("Hello", "hello"));
        var bundle = AssetStore.OpenBundle(path)!;
        Assert.Same(bundle, AssetStore.OpenBundle(path));
        var text = bundle.Load<TextAsset>("Hello")!;
        bundle.Unload(withAssets: true);
        Assert.True(bundle && text);
        bundle.Unload(withAssets: true);
        Assert.False(bundle || text);
    }

    /// <summary>
    /// Covers one value of each kind that a data asset here can hold, including a null inside an
    /// array, rows of different lengths and a type that contains itself.
    /// </summary>
    [Fact]
    public void All_types_of_stored_values_are_unchanged_after_writing_and_reading_a_bundle()
    {
        var packed = new Values
        {
            Day = DayOfWeek.Friday,
            Maybe = 3,
            Place = new Vector3(1, 2, 3),
            Numbers = [1, 2, 3],
            Names = ["a", null!, "b"],
            Rows = [[1], [2, 3]],
            Curve = new AnimationCurve(new CurveKey(0, 1, 2, 3)) { PostWrap = WrapMode.Loop },
            Cells = [new Cell(4, true)],
            Parts = [new Part { Name = "leaf", Next = [new Part { Name = "bud" }] }],
            Size = new Extent { Width = 5, Depth = 7 },
        };
        packed.Colors.Colors.Add((0.5f, Color.Red));

        var read = AssetStore.OpenBundle(bundles.Write("values", TestBundles.Data("all", packed)))!.Load<Values>("all")!;
        Assert.Equal((packed.Day, packed.Maybe, null, packed.Place), (read.Day, read.Maybe, read.Nothing, read.Place));
        Assert.Equal(packed.Numbers, read.Numbers);
        Assert.Equal(packed.Names, read.Names);
        Assert.Equal(packed.Rows, read.Rows);
        Assert.Equal(packed.Curve.Keys, read.Curve.Keys);
        Assert.Equal(WrapMode.Loop, read.Curve.PostWrap);
        Assert.Equal(packed.Cells, read.Cells);
        Assert.Equal(packed.Colors.Colors, read.Colors.Colors);
        Assert.Equal(("leaf", "bud"), (read.Parts[0].Name, read.Parts[0].Next![0].Name));

        // The fields of a flattened record appear as members of its owner.
        Assert.Equal((5, 7), (read.Size.Width, read.Size.Depth));
        Assert.Equal(5f, TypeModel.Of(typeof(Values)).Find("Width")!.GetValue(read));
        Assert.Null(TypeModel.Of(typeof(Values)).Find("Size"));
    }

    /// <summary>
    /// Each template points at the other through a link of bundle name, asset name and kind,
    /// matched without regard to case. Both bundles are open before the first load. Loading must
    /// hand out the object already begun instead of starting again, or the cycle would never end.
    /// </summary>
    [Fact]
    public void Assets_can_refer_to_each_other_across_bundles_even_in_a_cycle()
    {
        var near = new GameObject("Near", new Transform());
        var far = new GameObject("Far", new Transform());
        near.AddComponent<Door>().Other = far;
        far.AddComponent<Door>().Other = near;
        AssetStore.OpenBundle(bundles.Write("near", TestBundles.Template(near, new AssetLink("FAR", "far", "template"))));
        AssetStore.OpenBundle(bundles.Write("far", TestBundles.Template(far, new AssetLink("near", "Near", "template"))));

        var loaded = AssetStore.FindBundle("near")!.Load<GameObject>("near")!.GetComponent<Door>()!;
        Assert.Same(loaded.GameObject, loaded.Other!.GetComponent<Door>()!.Other);
    }

    /// <summary>
    /// The broken reference costs only the one field: the template still loads, and the message
    /// names the bundle, the asset and the missing target.
    /// </summary>
    [Fact]
    public void A_reference_into_a_bundle_that_is_not_open_is_null_and_logged_as_an_error()
    {
        var near = new GameObject("Near", new Transform());
        near.AddComponent<Door>().Sheet = new Sheet();
        var bundle = AssetStore.OpenBundle(bundles.Write("near", TestBundles.Template(near, new AssetLink("none", "sheet", "data"))))!;
        Assert.Null(bundle.Load<GameObject>("near")!.GetComponent<Door>()!.Sheet);
        Assert.Equal("near: Near refers to the data sheet of none, which is not open.", Assert.Single(errors));
    }

    [Fact]
    public void Asynchronous_loads_complete_in_a_later_frame_or_when_finished_explicitly()
    {
        string path = bundles.Write("a", TestBundles.Text("one", "1"), TestBundles.Text("two", "2"));
        var opening = AssetStore.OpenBundleAsync(path);
        Assert.False(opening.IsDone);
        opening.Finish();

        var one = opening.Result!.LoadAsync("one", typeof(TextAsset));
        var two = opening.Result.LoadAsync("two", typeof(TextAsset));
        // A direct load of an asset that is still loading in the background has to deliver it at
        // once and leave the pending request able to complete.
        Assert.Equal("1", opening.Result.Load<TextAsset>("one")!.Text);
        // Frames are run while waiting because requests complete as part of a frame; the limit of
        // 30 s keeps a hang from blocking the test run.
        SpinWait.SpinUntil(() =>
        {
            GameLoop.RunFrame(0.001);
            return one.IsDone && two.IsDone;
        }, 30_000);
        Assert.Equal(("1", "2", 1f), (((TextAsset)one.Result!).Text, ((TextAsset)two.Result!).Text, two.Progress));
        Assert.NotNull(opening.Result.LoadAsync("three", typeof(TextAsset)).Error);
    }

    [Fact]
    public void A_missing_or_damaged_bundle_is_logged_and_a_damaged_asset_only_once()
    {
        Assert.Null(AssetStore.OpenBundle(bundles.PathOf("missing")));
        File.WriteAllText(bundles.PathOf("text"), "This is no bundle at all, but it is long enough to hold a header.");
        Assert.Null(AssetStore.OpenBundle(bundles.PathOf("text")));

        // The numbers 0 to 29,999 joined make a text of 138,890 characters, so the content fills
        // much of the file. Cutting the file in half then hits the content, and the bundle itself
        // can still be opened.
        string path = bundles.Write("half", TestBundles.Text("long", string.Concat(Enumerable.Range(0, 30_000))));
        using (var file = File.OpenWrite(path)) file.SetLength(file.Length / 2);
        var half = AssetStore.OpenBundle(path)!;
        Assert.Null(half.Load<TextAsset>("long"));
        // The second attempt fails without another message, which is why three errors are expected
        // in total and not four.
        Assert.Null(half.Load<TextAsset>("long"));

        Assert.Equal(3, errors.Count);
        Assert.Equal($"There is no bundle {bundles.PathOf("missing")}.", errors[0]);
        Assert.Contains("It is not a bundle", errors[1]);
        Assert.Contains("half: long can't be loaded", errors[2]);
    }

    [Fact]
    public void A_damaged_prefab_is_replaced_by_a_visible_placeholder()
    {
        var packed = TestBundles.Template(new GameObject("Thing", new Transform())) with { Packed = new byte[] { 255, 255, 255, 255, 1 }, Length = 5 };
        var block = AssetStore.OpenBundle(bundles.Write("damaged", packed))!.Load<GameObject>("Thing")!.GetComponent<MeshRenderer>()!.Mesh!;
        Assert.Contains("damaged: Thing can't be loaded", Assert.Single(errors));
        for (int i = 0; i < block.Indices.Length; i += 3)
        {
            // The cross product of two edges gives the triangle's normal. Its dot product with the
            // direction from the block's centre to the triangle's centre is positive if it faces
            // outwards; swapping two indices would flip the sign.
            var (a, b, c) = (block.Vertices[block.Indices[i]], block.Vertices[block.Indices[i + 1]], block.Vertices[block.Indices[i + 2]]);
            Assert.True(Vector3.Dot(Vector3.Cross(b - a, c - a), ((a + b + c) / 3) - block.Bounds.Center) > 0, $"Triangle {i / 3} faces inwards.");
        }
    }

    /// <summary>
    /// Renaming within the packed data imitates a template saved by older code: a member that is
    /// unknown, a component type that is gone and a member of another type.
    /// </summary>
    [Fact]
    public void A_template_is_loaded_except_for_members_and_types_that_have_changed()
    {
        var thing = new GameObject("Thing", new Transform());
        thing.AddComponent<Door>().Width = 3;
        thing.GetComponent<Door>()!.Label = "in";
        thing.GetComponent<Door>()!.Height = 5;
        thing.AddComponent<Lock>();
        var packed = TestBundles.Template(thing).Rename("Label", "Lebel").Rename("+Lock", "+Luck").Rename("Int64", "Int32");

        var loaded = AssetStore.OpenBundle(bundles.Write("old", packed))!.Load<GameObject>("Thing")!;
        // Width and Label keep their defaults, and Height must still be 5, which shows that the
        // reader steps over the skipped values correctly.
        Assert.Equal((0, "", 5), (loaded.GetComponent<Door>()!.Width, loaded.GetComponent<Door>()!.Label, loaded.GetComponent<Door>()!.Height));
        // The transform and the door remain; the component of unknown type is left out.
        Assert.Equal(2, loaded.Components.Count);
        Assert.Equal(3, errors.Count);
        Assert.Contains("old: Thing: Door has no serialized member Lebel", errors[1]);
    }

    [Fact]
    public void Unloading_unused_assets_keeps_those_that_are_still_referenced()
    {
        var bundle = AssetStore.OpenBundle(bundles.Write("a", TestBundles.Text("used", "1"), TestBundles.Text("unused", "2")))!;
        var used = bundle.Load<TextAsset>("used");
        // Loaded in a method of its own so that no local variable here keeps the asset alive; the
        // weak reference then shows whether it was freed.
        var unused = LoadAndForget(bundle);

        AssetStore.UnloadUnused().Finish();
        Assert.False(unused.TryGetTarget(out _));
        Assert.Same(used, bundle.Load<TextAsset>("used"));
        // An asset that was freed can be loaded again from its bundle, which is still open.
        Assert.Equal("2", bundle.Load<TextAsset>("unused")!.Text);
    }

    /// <summary>
    /// The sheet is loaded and dropped first, so it may be freed while the template that refers to
    /// it is loading. The finished template must have a working sheet all the same.
    /// </summary>
    [Fact]
    public void A_running_load_completes_when_unused_assets_are_unloaded_but_fails_when_its_bundle_is_unloaded()
    {
        var sheet = new Sheet { Size = 7 };
        var thing = new GameObject("Thing", new Transform());
        thing.AddComponent<Door>().Sheet = sheet;
        var bundle = AssetStore.OpenBundle(bundles.Write("a", TestBundles.Data("sheet", sheet), TestBundles.Template(thing, new AssetLink("", "sheet", "data"))))!;
        LoadSheetAndForget(bundle);
        var loading = bundle.LoadAsync("Thing", typeof(GameObject));
        AssetStore.UnloadUnused().Finish();
        loading.Finish();
        Assert.Equal(7, ((GameObject)loading.Result!).GetComponent<Door>()!.Sheet!.Size);

        var late = AssetStore.OpenBundle(bundles.Write("b", TestBundles.Text("text", "")))!;
        var lost = late.LoadAsync("text", typeof(TextAsset));
        late.Unload(withAssets: true);
        lost.Finish();
        // Unloading the bundle ends the request with an error text of its own, and nothing is
        // written to the log.
        Assert.Contains("closed meanwhile", lost.Error);
        Assert.Empty(errors);
    }

    [Fact]
    public void All_existing_assets_and_components_of_a_type_can_be_listed()
    {
        var bundle = AssetStore.OpenBundle(bundles.Write("a", TestBundles.Text("one", "1"), TestBundles.Template(new GameObject("Thing", new Transform()))))!;
        var text = bundle.Load<TextAsset>("one")!;
        var template = bundle.Load<GameObject>("Thing")!;
        var placed = new GameObject("placed").AddComponent<Door>();

        Assert.Contains(text, Living<TextAsset>());
        Assert.Contains(placed, Living<Behaviour>());
        // Loaded templates are listed along with objects in scenes. The object that was packed is
        // also called "Thing" but must not appear.
        Assert.Equal([template, placed.GameObject], Living<GameObject>().Where(found => found.Name is "Thing" or "placed"));
        EngineObject.DestroyNow(text);
        Assert.DoesNotContain(text, Living<EngineObject>());
    }

    private static List<T> Living<T>() where T : EngineObject
    {
        var found = new List<T>();
        LiveObjects.Collect(found);
        return found;
    }

    /// <summary>
    /// Kept apart from its caller for the same reason as LoadAndForget: the caller must not hold
    /// the result.
    /// </summary>
    private static void LoadSheetAndForget(Bundle bundle) => bundle.Load<Sheet>("sheet");

    private static WeakReference<TextAsset> LoadAndForget(Bundle bundle) => new(bundle.Load<TextAsset>("unused")!);

    /// <summary>
    /// Takes entries of whatever kind, so a test that expects one message also fails on an
    /// unexpected warning.
    /// </summary>
    private void Remember(LogEntry entry) => errors.Add(entry.Message);

    public sealed class Sheet : DataAsset
    {
        public int Size;
    }

    public sealed class Door : Behaviour
    {
        public GameObject? Other;
        public Sheet? Sheet;
        public long Width;
        public string Label = "";
        public float Height;
    }

    /// <summary>
    /// Has no members, as it only serves as the component whose type name is changed to an unknown
    /// one. The plus sign in that renaming is how reflection writes a nested type.
    /// </summary>
    public sealed class Lock : Behaviour;

    public sealed class Values : DataAsset
    {
        public DayOfWeek Day;
        public int? Maybe;
        public float? Nothing;
        public Vector3 Place;
        public List<int> Numbers = [];
        public string[] Names = [];
        public int[][] Rows = [];
        public AnimationCurve Curve = new();
        public Gradient Colors = new();
        public List<Cell> Cells = [];
        public Part[] Parts = [];
        /// <summary>
        /// Spread merges Width and Depth into the members of Values, so they are found by their own
        /// names and "Size" isn't.
        /// </summary>
        [Spread] public Extent Size;
    }

    [Record]
    public struct Extent
    {
        public float Width;
        public float Depth;
    }

    [Record]
    public record struct Cell(int Id, bool IsOpen);

    [Record]
    public sealed class Part
    {
        public string Name = "";
        /// <summary>
        /// Null ends the nesting, so a part without children needs no empty list.
        /// </summary>
        public List<Part>? Next;
    }
}
