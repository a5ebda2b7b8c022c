using Engine.UI;
using KX.Utility;

namespace KX.Game;

/// <summary>An element of the interface, with its normal colour and its grey one.</summary>
[Record]
public sealed class GameObjectColor
{
    public GameObject? go;
    public Color color = Color.White;
    public Color grayColor = Color.Grey;

    [Runtime] public Graphic? graphic;

    /// <summary>Whether both colours are set. If not, <see cref="color"/> is read from the element, and <see cref="grayColor"/> is grey.</summary>
    public bool mStart;
}

/// <summary>Greys out the elements of the interface in its list, and restores their colours.</summary>
[Exposed]
public class GameObjectGrayState : Behaviour
{
    public List<GameObjectColor> goColorList = [];

    [Exposed] public bool isGray;

    [Exposed]
    public void SetGray(bool gray)
    {
        if (gray == isGray) return;
        isGray = gray;
        foreach (var entry in goColorList) Paint(entry);
    }

    /// <summary>
    /// Must be called after entries of <see cref="goColorList"/> were added or changed. Empties duplicates and entries without a graphic, with a
    /// warning.
    /// </summary>
    [Exposed]
    public void ProcessChange()
    {
        for (int i = 0; i < goColorList.Count; i++)
        {
            var entry = goColorList[i];
            if (!entry.go) continue;
            if (goColorList.FindIndex(other => other.go == entry.go) < i)
            {
                GameLog.LogWarning($"gameObject {entry.go.Name} is already exist");
                goColorList[i] = new GameObjectColor();
            }
            else if (entry.go.GetComponent<Graphic>() is { } graphic)
            {
                entry.graphic = graphic;
                if (!entry.mStart) (entry.color, entry.grayColor, entry.mStart) = (graphic.Color, Color.Grey, true);
                Paint(entry);
            }
            else
            {
                GameLog.LogWarning($"{entry.go.Name} need a graphic");
                entry.go = null;
            }
        }
    }

    protected override void OnAdded() => ProcessChange();

    private void Paint(GameObjectColor entry)
    {
        if (entry.graphic) entry.graphic.Color = isGray ? entry.grayColor : entry.color;
    }
}
