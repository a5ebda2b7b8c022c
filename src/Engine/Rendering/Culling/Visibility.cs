using Engine.Loop;

namespace Engine.Rendering;

/// <summary>Tracks which renderers are in the view of any camera, and calls OnVisible and OnInvisible of the components on their objects.</summary>
internal static class Visibility
{
    /// <summary>For each slot the number of the last frame in which a camera had it in view.</summary>
    private static int[] seen = [];

    /// <summary>For each slot whether its renderer is currently reported as visible.</summary>
    private static bool[] inView = [];
    private static int[] found = [];
    private static int drawing = 1;
    private static bool drawn;

    public static bool IsInView(int slot) => slot >= 0 && slot < inView.Length && inView[slot];

    /// <summary>Resets a slot whose renderer was removed, without calling OnInvisible.</summary>
    public static void Forget(int slot)
    {
        if (slot < inView.Length) (seen[slot], inView[slot]) = (0, false);
    }

    /// <summary>Marks the renderers in a camera's view as seen in this frame, even disabled ones.</summary>
    public static void RecordView(in Frustum view, LayerMask layers)
    {
        if (found.Length < RenderWorld.Capacity)
        {
            Array.Resize(ref seen, RenderWorld.Capacity);
            Array.Resize(ref inView, RenderWorld.Capacity);
            found = new int[RenderWorld.Capacity];
        }

        int count = RenderWorld.Cull(view, layers.Bits, RenderWorld.PresentLayers, found);
        for (int i = 0; i < count; i++) seen[found[i]] = drawing;
        drawn = true;
    }

    /// <summary>
    /// Calls OnVisible or OnInvisible for each renderer that came into view or left it in the last drawn frame. Called at the start of a frame.
    /// </summary>
    public static void Notify()
    {
        if (!drawn) return;
        for (int slot = 0; slot < Math.Min(inView.Length, RenderWorld.FirstFrameDraw); slot++)
        {
            bool isSeen = seen[slot] == drawing;
            if (inView[slot] == isSeen) continue;
            inView[slot] = isSeen;
            if (RenderWorld.RendererAt(slot) is { } renderer) Notify(renderer, isSeen);
        }

        drawing++;
        drawn = false;
    }

    private static void Notify(Renderer renderer, bool visible)
    {
        var components = renderer.GameObject.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is not Behaviour { IsActiveAndEnabled: true } behaviour || !HookTable.Of(behaviour.GetType()).Has(HookKinds.Visibility)) continue;
            if (visible) ErrorIsolation.Run(behaviour, static self => self.OnVisible());
            else ErrorIsolation.Run(behaviour, static self => self.OnInvisible());
        }
    }
}
