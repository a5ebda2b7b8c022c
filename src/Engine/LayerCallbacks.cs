using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Engine.Assets;
using Engine.Graphics;
using Engine.Gui;
using Engine.UI.Events;

namespace Engine;

/// <summary>
/// Callbacks through which lower layers of the engine call higher ones, which they must not know. Registered before any other
/// engine code runs.
/// </summary>
internal static class LayerCallbacks
{
    [ModuleInitializer]
    [SuppressMessage("Usage", "CA2255", Justification = "Nothing outside the layer could join its own parts.")]
    internal static void Join()
    {
        Shader.Loader = AssetStore.LoadShader;
        EventSystem.IsCovered = GuiPass.Covers;
        GameLoop.Add(FramePhase.Gui, GuiPass.Run);
    }
}
