using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Engine.Assets;
using Engine.Graphics;
using Engine.Gui;
using Engine.UI.Events;

namespace Engine;

/// <summary>What folders of the layer call in those above them, which they don't know. Joined before anything else here runs.</summary>
internal static class UpwardCalls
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
