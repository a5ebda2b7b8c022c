using Engine.Physics;
using KX.Const;
using KX.Core;

namespace KX.Game;

/// <summary>Fades out each roof between the camera and the hero, and fades it in again afterwards.</summary>
internal sealed class OccluderFade
{
    private static readonly LayerMask occluders = LayerMask.Of(LayerDefine.LAYER_OCCLUDER);

    private readonly CastHit[] hits = new CastHit[30];
    private readonly Dictionary<NeedHideObjList, FadingRoof> known = [];
    private readonly List<NeedHideObjList> open = [];
    private bool lastRoofIsHide;

    /// <summary>
    /// Finds the roofs that hide the hero, and continues all fades. Sends "MAINPLAYER_ISIN_OCCLUDER" when the hero becomes hidden or visible.
    /// </summary>
    /// <param name="lookAt">The position on the hero that the camera looks at.</param>
    public void Update(Vector3 camera, Vector3 lookAt, float seconds)
    {
        foreach (var list in open) known[list].BlocksView = false;
        bool roofIsHide = false;
        var way = camera - lookAt;
        int count = way == default ? 0 : PhysicsWorld.RaycastAll(lookAt, way, way.Length(), occluders, hits);
        foreach (var hit in hits.AsSpan(0, count))
        {
            if (hit.GameObject.Tag is not ("HideObj" or "NewHideObj") || hit.GameObject.GetComponent<NeedHideObjList>().OrNull() is not { } list) continue;
            roofIsHide = true;
            Find(list).BlocksView = true;
        }

        for (int i = open.Count - 1; i >= 0; i--)
        {
            if (known[open[i]].Fade(seconds)) continue;
            known.Remove(open[i]);
            open.RemoveAt(i);
        }

        if (roofIsHide == lastRoofIsHide) return;
        lastRoofIsHide = roofIsHide;
        Facade.instance?.SendMessageCommand("MAINPLAYER_ISIN_OCCLUDER", roofIsHide);
    }

    /// <summary>Makes all roofs opaque. Those that block the view fade out again.</summary>
    public void Reset()
    {
        foreach (var list in open) known[list].MakeOpaque();
    }

    private FadingRoof Find(NeedHideObjList list)
    {
        if (known.TryGetValue(list, out var roof)) return roof;
        open.Add(list);
        return known[list] = new FadingRoof(list);
    }
}
