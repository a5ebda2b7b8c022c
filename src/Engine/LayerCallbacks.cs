using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Engine.Assets;
using Engine.Graphics;
using Engine.Gui;
using Engine.UI.Events;

namespace Engine;

/// <summary>Registers the callbacks by which lower layers of the engine call higher ones, on which they must not depend.</summary>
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
