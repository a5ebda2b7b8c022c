using System.Collections;
using KX.Core;

namespace KX.Game;

/// <summary>A queue of load tasks for one object. It keeps their order, and spreads them over several frames.</summary>
public class TaskQueuedScheduler : View
{
    /// <summary>The maximum number of tasks that run at once. At most one is started per frame.</summary>
    public int maxTaskCount = 1;

    private readonly Queue<Task> taskQueue = [];
    private readonly List<Task> runningTaskes = [];

    /// <summary>The index in the list of the <see cref="TaskQueuedSchedulerManager"/>; -1 while disabled.</summary>
    public int index { get; set; } = -1;

    /// <summary>Returns the number of tasks and actions that have not started.</summary>
    public int GetTaskCount() => taskQueue.Count;

    public bool IsAllTaskFinished() => taskQueue.Count == 0 && runningTaskes.Count == 0;

    /// <summary>Queues a task.</summary>
    /// <param name="beforeLoadAction">Called before the task starts. Returns false to drop the task.</param>
    /// <param name="afterLoadAction">Called when the task has finished.</param>
    public void PushTask(ITaskBody info, Func<ITaskBody, bool>? beforeLoadAction = null, Action<ITaskBody>? afterLoadAction = null) =>
        taskQueue.Enqueue(new Task(info, beforeLoadAction, afterLoadAction, null));

    /// <summary>Queues an action. It runs when all tasks before it have started or, if <see cref="maxTaskCount"/> is 1, finished.</summary>
    public void PushAction(Action? action) => taskQueue.Enqueue(new Task(null, null, null, action));

    /// <summary>Queues a routine, which runs one step per frame and whose waits are ignored.</summary>
    public void PushAsyncAction(IEnumerator? action) => PushTask(new EnumrableTaskBody(action));

    /// <summary>Destroys all running and queued tasks. Queued actions don't run.</summary>
    public void StopAllTask() => TakeAllTasks()();

    /// <summary>Removes all running and queued tasks. The returned action destroys them. It may run callbacks, so call it last.</summary>
    internal Action TakeAllTasks()
    {
        Task[] stopped = [.. runningTaskes, .. taskQueue];
        runningTaskes.Clear();
        taskQueue.Clear();
        return () =>
        {
            foreach (var entry in stopped) RunStep(entry, static entry => entry.Destroy());
        };
    }

    /// <summary>Updates the running tasks, and starts the next one if there is room.</summary>
    public void UpdateTaskes()
    {
        for (int i = 0; i < runningTaskes.Count;)
        {
            var entry = runningTaskes[i];
            if (!RunStep(entry, static entry => entry.Update()))
            {
                i++;
                continue;
            }

            // A step that calls StopAllTask has also destroyed its own task.
            if (runningTaskes.Remove(entry)) RunStep(entry, static entry => entry.Finish());
        }

        while (runningTaskes.Count < maxTaskCount && taskQueue.TryDequeue(out var next))
        {
            if (RunStep(next, static entry => entry.IsDropped())) continue;
            runningTaskes.Add(next);
            next.HasFailed = RunStep(next, static entry => entry.Run());
            return;
        }
    }

    protected override void OnEnable() => TaskQueuedSchedulerManager.instance.Add(this);

    protected override void OnDisable()
    {
        if (TaskQueuedSchedulerManager.hasInstance) TaskQueuedSchedulerManager.instance.Remove(this);
    }

    /// <summary>Runs a step of a task and returns its result. If the step throws, logs that and returns true, which ends the task.</summary>
    private bool RunStep(Task entry, Func<Task, bool> step)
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

    /// <summary>A queue entry: a task or an action.</summary>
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
