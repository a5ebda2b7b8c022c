namespace KX.Utility;

/// <summary>A text in the world with several lines, each of which is a label of its own.</summary>
/// <remarks>Changes of alignment and spacing take effect with the next new <see cref="text"/>.</remarks>
[Exposed]
public class CSMultiLabel : Behaviour
{
    /// <summary>The labels that show the lines. Stored, so that a copy keeps them.</summary>
    [Stored] private List<CSLabel> labelList = [];

    /// <summary>The template of the labels that show the lines.</summary>
    [Exposed] public CSLabel? template;

    /// <summary>The horizontal alignment of each line: 0 centred, 1 left-aligned, 2 right-aligned.</summary>
    [Exposed] public int anchorX;

    [Exposed] public float SpaceX;

    /// <summary>
    /// The vertical alignment: 0 centres the lines at the object's position. Otherwise, the first line is there, and the others are below (1) or
    /// above it (2). With 0, a single line is half a line too high.
    /// </summary>
    [Exposed] public int anchorY;

    /// <summary>The distance from one line to the next, in local units.</summary>
    [Exposed] public int SpaceY = 20;

    [Stored] private string mText = "";

    [Exposed]
    public string text
    {
        get => mText;
        set
        {
            if (mText == value) return;
            mText = value;
            Write();
        }
    }

    protected override void OnAdded()
    {
        if (!template) return;
        template!.GameObject.SetActive(false);
        Write();
    }

    private void Write()
    {
        string[] lines = mText.Length == 0 ? [] : mText.Split('\n');
        labelList.RemoveAll(static label => !label);
        while (labelList.Count < lines.Length && template) labelList.Add(AddLabel());
        for (int i = 0; i < labelList.Count; i++)
        {
            var label = labelList[i];
            (label.anchor, label.SpaceX, label.text) = (anchorX, SpaceX, i < lines.Length ? lines[i] : "");
            label.Transform.LocalPosition = new Vector3(0, HeightOf(i, lines.Length), 0);
        }
    }

    private float HeightOf(int line, int count) => anchorY switch
    {
        0 => (SpaceY * Math.Max(count - 1, 1) * 0.5f) - (line * SpaceY),
        1 => -line * SpaceY,
        _ => line * SpaceY,
    };

    private CSLabel AddLabel()
    {
        var copy = GameObject.Instantiate(template!.GameObject, Transform);
        copy.SetActive(true);
        var label = copy.GetComponent<CSLabel>()!;
        label.ClearShareMesh();
        return label;
    }
}
