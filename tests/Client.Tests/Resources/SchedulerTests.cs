/*
 * Tests TaskQueuedScheduler, a component that works through queued tasks, actions and coroutines
 * as frames are run. The queued work writes to a shared log; LogOfFrame empties it, runs one frame
 * and returns what was written, so each expected list describes exactly one frame. The later tests
 * put several schedulers side by side and check that stopping or disabling one does not disturb
 * the rest.
 */
using System.Collections;
using KX.Game;

namespace Client.Tests.Resources;

public sealed class SchedulerTests : IDisposable
{
    private readonly List<string> log = [];
    private readonly TaskQueuedScheduler queue = new GameObject("owner").AddComponent<TaskQueuedScheduler>();

    /// <summary>
    /// Schedulers hold indices in a common order, so those left over from one test would shift the
    /// indices in the next.
    /// </summary>
    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void Tasks_run_in_order_and_at_most_one_starts_per_frame()
    {
        queue.PushAction(() => log.Add("first"));
        queue.PushTask(new Work(log, frames: 2), null, _ => log.Add($"after {queue.IsAllTaskFinished()}"));
        // The condition refuses this task, so it is passed over and its callback isn't called
        // either.
        queue.PushTask(new Work(log), _ => false, _ => log.Add("never"));
        queue.PushAsyncAction(Steps());
        queue.PushAction(() => log.Add("last"));
        Assert.Empty(log);
        // The action ends at once, so the task behind it still starts in the same frame. Its two
        // updates follow in later frames, and "after False" shows that the queue is not finished
        // while the callback runs.
        Assert.Equal(["first", "run"], LogOfFrame());
        Assert.Equal(["update"], LogOfFrame());
        // An inactive object pauses the queue without losing the running task, which has one
        // update left.
        queue.GameObject.SetActive(false);
        Assert.Empty(LogOfFrame());
        queue.GameObject.SetActive(true);
        Assert.Equal(["update", "after False"], LogOfFrame());
        Assert.Equal(["step 1"], LogOfFrame());
        Assert.Equal(["step 2"], LogOfFrame());
        Assert.Equal(["last"], LogOfFrame());
        Assert.True(queue.IsAllTaskFinished());

        IEnumerator Steps()
        {
            log.Add("step 1");
            // The scheduler does not wait for the yielded time: the next step is expected one
            // frame later.
            yield return new WaitSeconds(100);
            log.Add("step 2");
            yield return null;
        }
    }

    [Fact]
    public void A_failed_task_does_not_block_the_next_ones()
    {
        queue.PushTask(new Work(log, fails: true), null, _ => log.Add("after"));
        queue.PushAction(() => throw new InvalidOperationException("on purpose"));
        queue.PushAction(() => log.Add("next"));
        LogOfFrame();
        // The first frame only holds the failed run. In the second, the failed task still gets its
        // callback, and the throwing action is skipped on the way to the next.
        Assert.Equal(["after", "next"], LogOfFrame());
    }

    [Fact]
    public void Stopping_a_scheduler_destroys_the_running_task_and_drops_queued_actions()
    {
        queue.PushTask(new Work(log, frames: 9));
        queue.PushAction(() => log.Add("never"));
        LogOfFrame();
        log.Clear();
        queue.StopAllTask();
        Assert.Equal(["destroy"], log);
        Assert.Equal(0, queue.GetTaskCount());
        log.Clear();
        Assert.Empty(LogOfFrame());
    }

    [Fact]
    public void When_a_scheduler_is_disabled_the_last_one_takes_its_index_and_the_others_still_run()
    {
        var others = Enumerable.Range(0, 2).Select(_ => new GameObject("other").AddComponent<TaskQueuedScheduler>()).ToArray();
        queue.Enabled = false;
        // The schedulers had the indices 0, 1 and 2. Disabling the first moves the last to 0 and
        // leaves the middle one at 1.
        Assert.Equal((0, 1), (others[1].index, others[0].index));
        others[0].PushAction(() => log.Add("done"));
        Assert.Equal(["done"], LogOfFrame());
    }

    [Fact]
    public void A_scheduler_that_stops_or_disables_itself_does_not_delay_the_others()
    {
        var last = Enumerable.Range(0, 2).Select(_ => new GameObject("other").AddComponent<TaskQueuedScheduler>()).Last();
        foreach (var stop in (Action[])[queue.StopAllTask, () => queue.Enabled = false])
        {
            queue.PushAsyncAction(RunOnce(stop));
            LogOfFrame();
            last.PushAction(() => log.Add("done"));
            Assert.Equal(["done"], LogOfFrame());
        }

        // Runs the action from inside the scheduler's own step, while the schedulers are being
        // updated.
        static IEnumerator RunOnce(Action action)
        {
            action();
            yield break;
        }
    }

    private string[] LogOfFrame()
    {
        log.Clear();
        GameLoop.RunFrame(0.02);
        return [.. log];
    }

    private sealed class Work(List<string> log, int frames = 1, bool fails = false) : ITaskBody
    {
        private int left = frames;

        public void Run()
        {
            log.Add("run");
            if (fails) throw new InvalidOperationException("on purpose");
        }

        public bool Update()
        {
            log.Add("update");
            // Returns true when the work is done: with frames: 2, the second update is the last.
            return --left == 0;
        }

        public void Destroy() => log.Add("destroy");
    }
}
