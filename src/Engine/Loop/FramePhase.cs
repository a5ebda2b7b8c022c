namespace Engine.Loop;

/// <summary>The phases of one frame, in their order. Systems register for one with <see cref="GameLoop.Add"/>.</summary>
public enum FramePhase
{
    /// <summary>After the window and input events, before the actions that other threads posted: assets are loaded.</summary>
    Events,

    /// <summary>Renderers and visibility groups report what entered or left the view of the cameras in the last frame.</summary>
    Visibility,

    /// <summary>Physics and its trigger events, before the fixed-step hooks. Runs once for each fixed step: zero to several times a frame.</summary>
    FixedStep,

    /// <summary>Navigation agents plan their next position.</summary>
    Navigation,

    /// <summary>After the frame hooks: navigation agents and tweens move their objects.</summary>
    AfterFrame,

    /// <summary>After the routines: poses are evaluated and applied, root motion is reported.</summary>
    Animation,

    /// <summary>After the late-frame hooks: interface layout.</summary>
    Layout,

    /// <summary>Final changes to what this frame renders.</summary>
    BeforeRender,

    Render,

    /// <summary>Canvases drawn over the rendered frame.</summary>
    Interface,

    /// <summary>The immediate-mode interface, drawn over everything else.</summary>
    Gui,

    /// <summary>The rendered frame is complete and can be read.</summary>
    EndOfFrame,

    /// <summary>Presents the frame in the window (buffer swap). A software renderer defers that to the next <see cref="BeforeRender"/>.</summary>
    Present,
}
