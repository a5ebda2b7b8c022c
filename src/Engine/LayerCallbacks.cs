using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Engine.Assets;
using Engine.Graphics;
using Engine.Gui;
using Engine.UI.Events;

namespace Engine;

/// <summary>Connects lower layers of the engine with higher ones by callbacks, since they must not depend on them.</summary>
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
