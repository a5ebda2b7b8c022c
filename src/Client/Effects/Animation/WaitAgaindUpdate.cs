namespace Framework;

/// <summary>The phases of a repeating timeline: not started, initial delay, run, pause before the next run.</summary>
public enum FuncEnum
{
    NULL = 0,
    UpdateWait = 1,
    UpdateRun = 2,
    UpdateAgain = 3,
}

/// <summary>Base class of effects with a timeline: a delay, then a single run, or repeated runs with pauses between them.</summary>
public abstract class WaitAgaindUpdate : Behaviour
{
    /// <summary>Seconds before the first run of the timeline.</summary>
    public float m_Delay;

    /// <summary>Seconds between two runs of the timeline.</summary>
    public float m_Interval;

    /// <summary>The duration of one run of the timeline, in seconds.</summary>
    public float m_LifeTime = 1;
    public bool m_Looping = true;
    public int loopIndex;

    /// <summary>Seconds since the start of the timeline's current phase: delay, run or pause.</summary>
    [Runtime] public float nowTime;

    /// <summary>Seconds spent in all runs of the timeline so far, without the pauses between them.</summary>
    [Runtime] public float allTime;
    [Runtime] public bool isRun = true;
    [Runtime] public FuncEnum funcEnum;

    /// <summary>Seconds since the start of the timeline's current phase. Setting it to exactly 0 also resets <see cref="allTime"/>.</summary>
    public float NowTime
    {
        get => nowTime;
        set
        {
            nowTime = value;
            if (value == 0) allTime = 0;
        }
    }

    public bool IsRun
    {
        get => isRun;
        set
        {
            isRun = value;
            if (value && funcEnum == FuncEnum.NULL) OnStart();
        }
    }

    /// <summary>The progress of the timeline's current run, from 0 to 1.</summary>
    protected float ShareOfRun => ShareOf(nowTime);

    /// <summary>The progress of all runs of the timeline: 1 at the end of the first run, 2 at the end of the second.</summary>
    protected float ShareOfAll => ShareOf(allTime);

    public virtual void OnUpdate(float deltaTime)
    {
        if (!isRun) return;
        if (funcEnum == FuncEnum.NULL) OnStart();
        else func(deltaTime);
    }

    public virtual void OnStart() => AgainPlay();

    /// <summary>Restarts the timeline, including its delay.</summary>
    public virtual void AgainPlay()
    {
        (isRun, funcEnum) = (true, FuncEnum.UpdateWait);
        SetTimeZero();
    }

    public virtual void Stop()
    {
        (isRun, funcEnum) = (false, FuncEnum.UpdateWait);
        SetTimeZero();
    }

    /// <summary>Called in each update during the initial delay, for subclasses to override.</summary>
    public virtual void Wait()
    {
    }

    public virtual void EndWait() => UpdateRun(0);

    /// <summary>Called to apply the values of the timeline's current time.</summary>
    public virtual void Run()
    {
    }

    public virtual void End()
    {
        SetTimeZero();
        Run();
        isRun = false;
    }

    public virtual void func(float deltaTime)
    {
        switch (funcEnum)
        {
            case FuncEnum.UpdateWait:
                UpdateWait(deltaTime);
                break;
            case FuncEnum.UpdateRun:
                UpdateRun(deltaTime);
                break;
            case FuncEnum.UpdateAgain:
                UpdateAgain(deltaTime);
                break;
        }
    }

    public void SetTimeZero() => (nowTime, allTime) = (0, 0);

    public void UpdateWait(float dt)
    {
        NowTime += dt;
        if (NowTime < m_Delay)
        {
            Wait();
            return;
        }

        NowTime -= m_Delay;
        (allTime, funcEnum) = (NowTime, FuncEnum.UpdateRun);
        EndWait();
    }

    public void UpdateRun(float dt)
    {
        NowTime += dt;
        allTime += dt;
        if (NowTime < m_LifeTime)
        {
            Run();
            return;
        }

        NowTime -= m_LifeTime;
        if (m_Looping) funcEnum = FuncEnum.UpdateAgain;
        else End();
    }

    public void UpdateAgain(float dt)
    {
        NowTime += dt;
        if (NowTime < m_Interval) return;
        NowTime -= m_Interval;
        funcEnum = FuncEnum.UpdateRun;
    }

    private float ShareOf(float time) => m_LifeTime > 0 ? time / m_LifeTime : 1;
}
