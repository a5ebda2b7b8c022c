using Engine.Audio;
using Engine.Input;
using Engine.Rendering;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Theming;
using Framework;
using KX.Core;
using KX.Manager;

namespace KX.DevTools;

/// <summary>The asset viewer for developers: lists of assets on the left, and the selected one on a turntable, next to a person for scale.</summary>
/// <remarks>The lists, and how their entries are shown, are defined by the script "makers/room.lua".</remarks>
[Exposed]
public sealed class MakersRoom : Behaviour
{
    private const float PanelWidth = 360;
    private const float DegreesPerPixel = 0.4f, DegreesPerSecond = 14, StartPitch = 12;

    private readonly List<(string Title, string[] Names, Action<string> Show)> categories = [];
    private readonly List<UIButton> rows = [];
    private Dropdown kinds = null!;
    private InputField search = null!;
    private ScrollView list = null!;
    private GameObject? panelObject;
    private GameObject? shown;
    private Bounds size;
    private float yaw, pitch = StartPitch, zoom = 1;
    private bool isDragging;

    /// <summary>The open asset viewer, or null.</summary>
    [Exposed] public static MakersRoom? Current { get => field.OrNull(); private set; }

    [Stored] public Transform? Table { get; set; }

    /// <summary>The person next to the asset, for scale.</summary>
    [Stored] public Transform? Person { get; set; }

    [Stored] public Camera? Camera { get; set; }

    /// <summary>The lights for the times of day. Their buttons activate one and deactivate the others.</summary>
    [Stored] public GameObject[] Hours { get; set; } = [];

    /// <summary>Returns the sorted paths of all assets that match a pattern with wildcards, such as "item/*.prefab".</summary>
    [Exposed]
    public static string[] Find(string pattern)
    {
        const string end = ".bundle";
        return
        [
            .. from bundle in BundleManager.manifest.OrNull()?.BundleNames ?? []
               let path = bundle.EndsWith(end, StringComparison.Ordinal) ? bundle[..^end.Length] : bundle
               where System.IO.Enumeration.FileSystemName.MatchesSimpleExpression(pattern, path)
               orderby path
               select path,
        ];
    }

    /// <summary>Returns the sorted paths of all sound events.</summary>
    [Exposed] public static string[] FindSounds() => [.. Sounds.Paths.Order(StringComparer.Ordinal)];

    /// <summary>Adds a category with a list of asset names.</summary>
    /// <param name="show">Called with the selected name. Opening a category selects its first name; the first category opens at once.</param>
    [Exposed]
    public void Stand(string title, string[] names, Action<string> show)
    {
        categories.Add((title, names, show));
        kinds.Options = [.. categories.Select(static stand => stand.Title)];
        if (categories.Count == 1) Choose(0);
    }

    /// <summary>Puts an object on the turntable and destroys the previous one. Null only clears the turntable.</summary>
    [Exposed]
    public void Show(GameObject? thing)
    {
        DestroyNow(shown);
        shown = thing;
        if (!thing) return;
        thing.Transform.SetParent(Table, keepWorldPlacement: false);
        (thing.Transform.LocalPosition, thing.Transform.LocalRotation) = (default, Quaternion.Identity);
        thing.SetActive(true);
        size = Measure(thing);
        (pitch, zoom) = (StartPitch, 1);
        if (Person) Person.Position = new Vector3(-(Math.Max(size.Size.X, size.Size.Z) / 2) - 0.8f, 0, 0);
    }

    // ---- The panel -------------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        Current = this;
        var panel = Widgets.Box("Makers", Facade.GetManager<UIManager>().GetParentPrefab("World")!, SkinRole.Panel);
        (panel.AnchorMin, panel.AnchorMax, panel.Pivot) = (new Vector2(0, 0), new Vector2(0, 1), new Vector2(0, 0.5f));
        (panel.AnchoredPosition, panel.SizeDelta) = (new Vector2(16, -40), new Vector2(PanelWidth, -112));
        Widgets.Arrange<Engine.UI.Layout.VerticalLayoutGroup>(panel, 1, 2).ExpandWidth = true;
        kinds = Widgets.Dropdown(panel, [], 0, Choose);
        search = Widgets.Input(panel, "", "Search");
        search.ValueChanged += _ => FilterRows();
        list = Widgets.Sized(Widgets.List(panel), flexibleHeight: 1);
        var hours = Widgets.Row("Hours", panel);
        foreach (var hour in Hours) Widgets.Sized(Widgets.Button(hour.Name, hours, () => SelectLight(hour)), flexibleWidth: 1);
        panelObject = panel.GameObject;
    }

    protected override void OnDestroy() => Destroy(panelObject);

    private void Choose(int stand)
    {
        foreach (var row in rows) Destroy(row.GameObject);
        rows.Clear();
        var (_, names, show) = categories[stand];
        foreach (string name in names)
        {
            var row = Widgets.ListRow(list.Content!, () => show(name));
            Widgets.Text(Path.GetFileNameWithoutExtension(name), row.Transform);
            row.GameObject.Name = name;
            rows.Add(row);
        }

        FilterRows();
        if (names.Length > 0) show(names[0]);
    }

    private void FilterRows()
    {
        foreach (var row in rows) row.GameObject.SetActive(row.Name.Contains(search.Text, StringComparison.OrdinalIgnoreCase));
    }

    private void SelectLight(GameObject chosen)
    {
        foreach (var hour in Hours) hour.SetActive(hour == chosen);
    }

    // ---- The view --------------------------------------------------------------------------------------------

    protected override void OnFrame()
    {
        if (!Camera || !Table) return;
        bool isOnPanel = ((RectTransform)panelObject!.Transform).ContainsScreenPoint(Mouse.Position);
        if (Mouse.WasPressed(MouseButton.Left)) isDragging = !isOnPanel;
        if (isDragging && Mouse.IsHeld(MouseButton.Left))
        {
            yaw -= Mouse.Delta.X * DegreesPerPixel;
            pitch = Math.Clamp(pitch - (Mouse.Delta.Y * DegreesPerPixel), 2, 85);
        }
        else
        {
            yaw += DegreesPerSecond * Time.DeltaTime;
        }

        if (!isOnPanel) zoom = Math.Clamp(zoom * MathF.Pow(0.9f, Mouse.Wheel.Y), 0.2f, 4);
        Table.LocalRotation = Mathx.Euler(0, yaw, 0);
        UpdateCamera();
    }

    /// <summary>Moves the camera so that the object on the turntable appears beside the asset lists.</summary>
    private void UpdateCamera()
    {
        float reach = Math.Max(1.2f, size.Size.Length()) * zoom;
        float distance = reach / MathF.Tan(Camera!.FieldOfView / 2 * Mathx.DegreesToRadians) * 0.5f;
        var rotation = Mathx.Euler(pitch, 0, 0);
        var middle = new Vector3(0, size.Center.Y, 0);
        var aside = new Vector3(-distance * 0.16f, 0, 0);
        Camera.Transform.SetPositionAndRotation(middle + aside - Vector3.Transform(new Vector3(0, 0, distance), rotation), rotation);
    }

    private static Bounds Measure(GameObject thing)
    {
        var renderers = new List<Renderer>();
        thing.GetComponentsInChildren(renderers);
        var seen = renderers.Where(static renderer => renderer is MeshRenderer or SkinnedMeshRenderer).Select(static renderer => renderer.Bounds).ToList();
        return seen.Count == 0 ? Bounds.FromCenter(Vector3.UnitY, Vector3.One) : seen.Aggregate(static (all, next) => all.Include(next));
    }
}
