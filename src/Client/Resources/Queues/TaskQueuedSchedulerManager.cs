namespace KX.Game;

/// <summary>Updates all enabled schedulers once per frame, after the normal updates.</summary>
public class TaskQueuedSchedulerManager : Framework.MonoSingleton<TaskQueuedSchedulerManager>
{
    private readonly List<TaskQueuedScheduler> taskQueuedSchedulers = [];

    public void Add(TaskQueuedScheduler item)
    {
        item.index = taskQueuedSchedulers.Count;
        taskQueuedSchedulers.Add(item);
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
        for (int i = 0; i < taskQueuedSchedulers.Count; i++) taskQueuedSchedulers[i].UpdateTaskes();
    }
}
