namespace KX.Game;

/// <summary>Gives every scheduler its turn, once a frame after everything else has moved.</summary>
public class TaskQueuedSchedulerManager : Framework.MonoSingleton<TaskQueuedSchedulerManager>
{
    private readonly List<TaskQueuedScheduler> m_TaskQueuedSchedulers = [];

    public void Add(TaskQueuedScheduler item)
    {
        item.index = m_TaskQueuedSchedulers.Count;
        m_TaskQueuedSchedulers.Add(item);
    }

    /// <summary>Closes the gap with the last one.</summary>
    public void Remove(TaskQueuedScheduler item)
    {
        if (item.index < 0) return;
        var last = m_TaskQueuedSchedulers[^1];
        m_TaskQueuedSchedulers[item.index] = last;
        last.index = item.index;
        m_TaskQueuedSchedulers.RemoveAt(m_TaskQueuedSchedulers.Count - 1);
        item.index = -1;
    }

    protected override void OnLateFrame()
    {
        for (int i = 0; i < m_TaskQueuedSchedulers.Count; i++) m_TaskQueuedSchedulers[i].UpdateTaskes();
    }
}
