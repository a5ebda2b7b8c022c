namespace Scripting;

/// <summary>
/// Calls the actions that scripts have added to the events <c>OnFixedStep</c>, <c>OnFrame</c> and <c>OnLateFrame</c>. Also releases Lua
/// values to which C# no longer refers.
/// </summary>
public sealed class LuaLooper : Behaviour
{
    private LuaState? state;
    private LuaTable? fixedStep;
    private LuaTable? frame;
    private LuaTable? lateFrame;

    /// <summary>The Lua state whose events are run.</summary>
    public LuaState? State
    {
        get => state;
        set
        {
            state = value;
            fixedStep = value?.GetTable("OnFixedStep");
            frame = value?.GetTable("OnFrame");
            lateFrame = value?.GetTable("OnLateFrame");
        }
    }

    protected override void OnFixedStep() => fixedStep?.Call("Run", Time.FixedStep);

    protected override void OnFrame() => frame?.Call("Run", Time.DeltaTime);

    protected override void OnLateFrame()
    {
        lateFrame?.Call("Run", Time.DeltaTime);
        state?.References.ReleaseAbandoned();
    }
}
