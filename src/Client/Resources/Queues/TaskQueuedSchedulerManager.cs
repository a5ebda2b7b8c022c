namespace KX.Game;

/// <summary>Updates all enabled schedulers once per frame, after the normal updates.</summary>
public class TaskQueuedSchedulerManager : Framework.MonoSingleton<TaskQueuedSchedulerManager>
{
    private readonly List<TaskQueuedScheduler> taskQueuedSchedulers = [];

    /// <summary>The schedulers to update in this frame, also those enabled meanwhile. A copy, since disabling reorders the original list.</summary>
    private readonly List<TaskQueuedScheduler> updating = [];

    public void Add(TaskQueuedScheduler item)
    {
        item.index = taskQueuedSchedulers.Count;
        taskQueuedSchedulers.Add(item);
        updating.Add(item);
    }

    /// <summary>Removes a scheduler in constant time: the last one takes its index.</summary>
    public void Remove(TaskQueuedScheduler item)
    {
        if (item.index < 0) return;
        var last = taskQueuedSchedulers[^1];
        taskQueuedSchedulers[item.index] = last;
        last.index = item.index;
        taskQueuedSchedulers.RemoveAt(taskQueuedSchedulers.Count - 1);
        item.index = -1;
    }

    protected override void OnLateFrame()
    {
        updating.Clear();
        updating.AddRange(taskQueuedSchedulers);
        for (int i = 0; i < updating.Count; i++)
            if (updating[i].index >= 0) updating[i].UpdateTaskes();
    }
}
