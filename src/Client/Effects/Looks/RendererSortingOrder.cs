/*
 * Rescans the active renderers in each frame, records the order of new ones, and writes that order
 * plus the offset; disabling writes the recorded orders back.
 */
using Engine.Rendering;

namespace Framework;

/// <summary>Adds an offset to the sorting order of all renderers on its object and below. Includes renderers that are added later.</summary>
public class RendererSortingOrder : Behaviour
{
    public int m_ChangeSortingOrder;

    /// <summary>
    /// Orders without the offset. Entries survive disabling, so a renderer's first recorded order
    /// remains its base.
    /// </summary>
    private readonly Dictionary<Renderer, int> orderOriginallyItem = [];
    private readonly List<Renderer> found = [];

    protected override void OnFrame()
    {
        found.Clear();
        GetComponentsInChildren(found);
        foreach (var renderer in found)
        {
            // Starting from the recorded order keeps the offset from accumulating: 5 with an
            // offset of 10 stays 15 in each frame.
            if (!orderOriginallyItem.TryGetValue(renderer, out int order))
                orderOriginallyItem[renderer] = order = renderer.GetComponent<CustomPlayEffects>().OrNull()?.m_SortingOrder ?? renderer.SortingOrder;
            Set(renderer, order + m_ChangeSortingOrder);
        }
    }

    protected override void OnDisable()
    {
        // Renderers destroyed since they were recorded are skipped.
        foreach (var (renderer, order) in orderOriginallyItem)
            if (renderer) Set(renderer, order);
    }

    private static void Set(Renderer renderer, int order)
    {
        renderer.SortingOrder = order;
        if (renderer.GetComponent<CustomPlayEffects>() is { } player) player.m_SortingOrder = order;
    }
}
