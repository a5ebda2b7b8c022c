using System.Collections;
using KX.Core;

namespace KX.Manager;

/// <summary>Positions all name plates, and raises those that would cover nearer ones.</summary>
[Exposed]
public class TopLogoDepthSort : View, IWorldAnchored
{
    private static TopLogoDepthSort? current;

    private readonly PlateOverlapSolver overlapSolver = new();

    /// <summary>The only instance, created on first use. Destroyed together with the canvas of the name plates.</summary>
    [Exposed] public static TopLogoDepthSort instance => current ? current! : current = Facade.GetManager<UIManager>().ui3DRoot.GameObject.GetOrAddComponent<TopLogoDepthSort>();

    /// <summary>
    /// The scale that name plates of NPCs get when they come into view, until their next update. With 0, the default, they keep theirs.
    /// </summary>
    [Exposed][Runtime] public Vector3 mainPlayerLocal;

    /// <summary>The name plates in the order in which they were added.</summary>
    [Runtime] public readonly List<TopLogo> topLogoList = [];

    /// <summary>Adds a name plate to those that are updated each frame, and activates it.</summary>
    public static void RegisterTopLogo(TopLogo plate) => instance.AddTopLogo(plate);

    public static void UnregisterTopLogo(TopLogo plate)
    {
        if (current) current!.RemoveTopLogo(plate);
    }

    public void AddTopLogo(TopLogo plate)
    {
        plate.GameObject.SetActive(true);
        if (!topLogoList.Contains(plate)) topLogoList.Add(plate);
    }

    public void RemoveTopLogo(TopLogo plate) => topLogoList.Remove(plate);

    /// <summary>Has no effect: the positions of name plates are updated each frame.</summary>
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
        if (TopLogo.worldCamera.OrNull()?.Transform is { } eye) overlapSolver.Resolve(topLogoList, eye, Time.DeltaTime);
    }

    protected override void OnEnable() => WorldAnchors.Add(this);

    protected override void OnDisable() => WorldAnchors.Remove(this);
}
