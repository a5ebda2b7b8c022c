namespace Engine.Loop;

/// <summary>The steps of one frame, in their order. Systems of the engine layer join one with <see cref="GameLoop.Add"/>.</summary>
public enum FramePhase
{
    /// <summary>Window and input events, then what other threads posted.</summary>
    Events,

    /// <summary>Spheres and renderers are tested for visibility.</summary>
    Visibility,

    /// <summary>None to several times a frame, 0.02 s each: physics and its trigger events, before the fixed-step hooks.</summary>
    FixedStep,

    /// <summary>Navigation agents plan their next position.</summary>
    Navigation,

    /// <summary>Right after the frame hooks: agents that move their own object do so.</summary>
    AfterFrame,

    /// <summary>After the routines: poses are evaluated and written, root motion is told.</summary>
    Animation,

    /// <summary>After the late-frame hooks: interface layout.</summary>
    Layout,

    /// <summary>The last chance to change what this frame shows.</summary>
    BeforeRender,

    Render,

    /// <summary>The canvases that lie over the finished picture.</summary>
    Interface,

    /// <summary>The immediate-mode interface, over everything.</summary>
    Gui,

    /// <summary>The picture is complete and can be read.</summary>
    EndOfFrame,

    /// <summary>The picture goes to the window.</summary>
    Present,
}
