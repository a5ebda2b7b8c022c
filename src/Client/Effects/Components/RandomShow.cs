namespace KX.Game;

/// <summary>A group of objects, of which a random selection is shown.</summary>
[Record]
public sealed class showGroup
{
    public List<GameObject> objs = [];
}

/// <summary>Shows random objects of each group each time it is enabled. An object can be chosen more than once, so that fewer are shown.</summary>
public class RandomShow : Behaviour
{
    public List<showGroup> showList = [];

    /// <summary>The minimum number of random choices in each group; groups with fewer objects show none.</summary>
    /// <remarks>If it is greater than <see cref="maxShowNumPerBranch"/>, the two are swapped.</remarks>
    public int minShowNumPerBranch = 1;
    public int maxShowNumPerBranch = 1;

    protected override void OnEnable()
    {
        HideAll();
        int least = Math.Min(minShowNumPerBranch, maxShowNumPerBranch), most = Math.Max(minShowNumPerBranch, maxShowNumPerBranch);
        foreach (var group in showList)
        {
            if (group.objs.Count < least) continue;
            int count = SharedRandom.Range(least, Math.Min(most, group.objs.Count) + 1);
            for (int i = 0; i < count; i++) group.objs[SharedRandom.Range(0, group.objs.Count)].SetActive(true);
        }
    }

    protected override void OnDisable() => HideAll();

    private void HideAll()
    {
        foreach (var group in showList)
            foreach (var piece in group.objs) piece.SetActive(false);
    }
}
