using System.Collections;
using KX.Core;

namespace KX.Game;

/// <summary>Does what an object has to load one after the other, so that the order holds and no frame has too much to do.</summary>
public class TaskQueuedScheduler : View
{
    /// <summary>How many tasks may run at once. Not more than one begins in a frame.</summary>
    public int maxTaskCount = 1;

    private readonly Queue<Task> taskQueue = [];
    private readonly List<Task> runningTaskes = [];

    /// <summary>The place in the list of the <see cref="TaskQueuedSchedulerManager"/>.</summary>
    public int index { get; set; } = -1;

    /// <summary>How many entries have not begun.</summary>
    public int GetTaskCount() => taskQueue.Count;

    public bool IsAllTaskFinished() => taskQueue.Count == 0 && runningTaskes.Count == 0;

    /// <param name="beforeLoadAction">Asked when it is the task's turn: false drops the task.</param>
    /// <param name="afterLoadAction">Called when the task has finished.</param>
    public void PushTask(ITaskBody info, Func<ITaskBody, bool>? beforeLoadAction = null, Action<ITaskBody>? afterLoadAction = null) =>
        taskQueue.Enqueue(new Task(info, beforeLoadAction, afterLoadAction, null));

    /// <summary>Calls an action when all before it have finished.</summary>
    public void PushAction(Action? action) => taskQueue.Enqueue(new Task(null, null, null, action));

    /// <summary>Takes one step of a routine in each frame, when all before it have finished.</summary>
    public void PushAsyncAction(IEnumerator? action) => PushTask(new EnumrableTaskBody(action));

    /// <summary>Ends what runs, and drops the rest.</summary>
    public void StopAllTask() => TakeAllTasks()();

    /// <summary>Empties the queue, and returns the action that destroys its tasks. Those raise callbacks, so the caller first completes its own state.</summary>
    internal Action TakeAllTasks()
    {
        Task[] stopped = [.. runningTaskes, .. taskQueue];
        runningTaskes.Clear();
        taskQueue.Clear();
        return () =>
        {
            foreach (var entry in stopped) Try(entry, static entry => entry.Destroy());
        };
    }

    /// <summary>Carries on what runs, and begins with one more.</summary>
    public void UpdateTaskes()
    {
        for (int i = 0; i < runningTaskes.Count;)
        {
            var entry = runningTaskes[i];
            if (!Try(entry, static entry => entry.Update()))
            {
                i++;
                continue;
            }

            runningTaskes.RemoveAt(i);
            Try(entry, static entry => entry.Finish());
        }

        while (runningTaskes.Count < maxTaskCount && taskQueue.TryDequeue(out var next))
        {
            if (Try(next, static entry => entry.IsDropped())) continue;
            runningTaskes.Add(next);
            next.HasFailed = Try(next, static entry => entry.Run());
            return;
        }
    }

    protected override void OnEnable() => TaskQueuedSchedulerManager.instance.Add(this);

    protected override void OnDisable()
    {
        if (TaskQueuedSchedulerManager.hasInstance) TaskQueuedSchedulerManager.instance.Remove(this);
    }

    /// <summary>Takes a step of an entry. One that fails counts as over, so that those behind it go on.</summary>
    private bool Try(Task entry, Func<Task, bool> step)
    {
        try
        {
            return step(entry);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
            return true;
        }
    }

    /// <summary>A task, or in its place a plain action.</summary>
    private sealed class Task(ITaskBody? task, Func<ITaskBody, bool>? beforeTaskAction, Action<ITaskBody>? afterTaskAction, Action? action)
    {
        public bool HasFailed { get; set; }

        public bool IsDropped()
        {
            action?.Invoke();
            return task is null || beforeTaskAction?.Invoke(task) == false;
        }

        public bool Run()
        {
            task!.Run();
            return false;
        }

        public bool Update() => HasFailed || task!.Update();

        public bool Finish()
        {
            afterTaskAction?.Invoke(task!);
            return true;
        }

        public bool Destroy()
        {
            task?.Destroy();
            return true;
        }
    }
}
