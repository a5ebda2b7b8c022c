using System.Collections;
using KX.Core;

namespace KX.Manager;

/// <summary>Knows all plates with names, and moves them.</summary>
[Exposed]
public class TopLogoDepthSort : View, IWorldAnchored
{
    private static TopLogoDepthSort? made;

    private readonly PlateOverlapSolver lifts = new();

    /// <summary>Goes with the canvas that the plates lie on.</summary>
    [Exposed] public static TopLogoDepthSort instance => made ? made! : made = Facade.GetManager<UIManager>().ui3DRoot.GameObject.GetOrAddComponent<TopLogoDepthSort>();

    /// <summary>The size of the hero's own plate.</summary>
    [Exposed][Runtime] public Vector3 mainPlayerLocal;

    /// <summary>The plates in the order in which they came.</summary>
    [Runtime] public readonly List<TopLogo> topLogoList = [];

    /// <summary>Shows a plate from now on.</summary>
    public static void RegisterTopLogo(TopLogo plate) => instance.AddTopLogo(plate);

    public static void UnregisterTopLogo(TopLogo plate)
    {
        if (made) made!.RemoveTopLogo(plate);
    }

    public void AddTopLogo(TopLogo plate)
    {
        plate.GameObject.SetActive(true);
        if (!topLogoList.Contains(plate)) topLogoList.Add(plate);
    }

    public void RemoveTopLogo(TopLogo plate) => topLogoList.Remove(plate);

    /// <summary>Plates find their places by themselves.</summary>
    [Exposed]
    public void ReSetTopLogo()
    {
    }

    [Exposed]
    public IEnumerator DelayReSetTopLogo(float delay)
    {
        yield break;
    }

    void IWorldAnchored.Place(in Matrix4x4 toInterface)
    {
        if (!HeroTransforms.Agent) return;
        for (int i = 0; i < topLogoList.Count; i++)
            if (topLogoList[i]) topLogoList[i].UpdateToplogoPosition();
        if (TopLogo.worldCamera.OrNull()?.Transform is { } eye) lifts.Spread(topLogoList, eye, Time.DeltaTime);
    }

    protected override void OnEnable() => WorldAnchors.Add(this);

    protected override void OnDisable() => WorldAnchors.Remove(this);
}
