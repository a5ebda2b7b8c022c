using Engine.Platform;

namespace DynamicScene;

/// <summary>Streams scene objects: shows those around a position, and later hides those that are out of range.</summary>
/// <remarks>Derived classes define how an object is shown and hidden. They can override most other steps, too.</remarks>
public abstract class SceneLoadBase : DataAsset
{
    // ---- Limits ----------------------------------------------------------------------------------------------

    /// <summary>When this many objects are out of range, they are hidden until only <see cref="m_MinCreateCount"/> are left.</summary>
    public int m_MaxCreateCount = 20;

    /// <summary>How many objects out of range stay shown when the others are hidden. 0: each is hidden as soon as it is out of range.</summary>
    public int m_MinCreateCount;

    /// <summary>The time between two searches for scene objects while the hero moves, in seconds.</summary>
    public float m_MaxRefreshTime = 0.3f;

    /// <summary>The minimum time between two rounds in which objects out of range are hidden, in seconds.</summary>
    public float m_MaxDestroyTime = 1;

    /// <summary>Whether only one object is shown or hidden in each frame. After a teleport all are shown at once in any case.</summary>
    public bool m_Asyn = true;

    // ----------------------------------------------------------------------------------------------------------

    private readonly List<SceneObject> loaded = [];
    private readonly PriorityQueue<SceneObject, float> outOfRange = new();
    private readonly Queue<SceneObject> queue = new();
    private Action<SceneObject>? triggerHandle;
    private SceneBlockList? tree;

    /// <summary>The hero's position at the last search. Null forces another search, even if the hero doesn't move.</summary>
    private Vector3? lastSearchPosition;
    private float refreshTime;
    private float destroyTime;
    private bool hasTeleported;

    /// <summary>Raised when the queue of objects to show or hide is empty again. After a teleport, objects are shown without the queue.</summary>
    public event Action? RefreshComplete;

    /// <summary>Objects that are still shown, although they are out of range. Their game objects may be reused for others.</summary>
    protected IEnumerable<SceneObject> Leaving =>
        outOfRange.UnorderedItems.Select(static item => item.Element).Where(static thing => thing.Flag == CreateFlag.OutofBounds)
            .Concat(queue.Where(static thing => thing.ProcessFlag == CreatingProcessFlag.IsPrepareDestroy));

    public void Init(SceneBlockList grid)
    {
        if (tree is not null) return;
        tree = grid;
        triggerHandle = TriggerHandle;
        m_MinCreateCount = Math.Clamp(m_MinCreateCount, 0, m_MaxCreateCount);
        RefreshRight();
    }

    public void AddSceneBlockObject(DynamicObjectInfo info) => tree?.Add(new SceneObject(info));

    /// <summary>
    /// Prepares for a teleport: the next <see cref="RefreshDetector"/> searches without delay, and shows all found objects at once.
    /// </summary>
    public void RefreshRight() => (refreshTime, hasTeleported) = (m_MaxRefreshTime, true);

    /// <summary>Shows scene objects near the hero, and hides those out of range. Called once per frame with the hero's position.</summary>
    public void RefreshDetector(Vector3 place)
    {
        if (tree is null) return;
        ProcessQueue();
        if (place == lastSearchPosition) return;

        refreshTime += Time.DeltaTime;
        if (refreshTime >= m_MaxRefreshTime)
        {
            (lastSearchPosition, refreshTime) = (place, 0);
            if (hasTeleported)
            {
                // First marks the objects of the previous place as out of range: their game objects may be needed here.
                tree.Trigger(place, Keep);
                MarkOutofBoundsObjs();
            }

            tree.Trigger(place, triggerHandle!);
            MarkOutofBoundsObjs();
            hasTeleported = false;
        }

        if (outOfRange.Count < m_MaxCreateCount || outOfRange.Count <= m_MinCreateCount || (destroyTime += Time.DeltaTime) < m_MaxDestroyTime) return;
        destroyTime = 0;
        OutOfBoundsObjsDispose();
    }

    /// <summary>Returns the scene object with an id, or null if it is not near the hero.</summary>
    public SceneObject? FindSceneObjectById(int id) => loaded.Find(thing => thing.TargetInfo.objectId == id);

    /// <summary>Removes all scene objects from the lists. Their game objects are destroyed with the scene.</summary>
    public virtual void Dispose()
    {
        loaded.Clear();
        outOfRange.Clear();
        queue.Clear();
        (tree, lastSearchPosition, RefreshComplete) = (null, null, null);
    }

    // ---- Steps -----------------------------------------------------------------------------------------------

    /// <summary>Marks a scene object as in range, and shows it if it is hidden.</summary>
    protected virtual void TriggerHandle(SceneObject thing)
    {
        if (thing.Flag == CreateFlag.None)
        {
            DoCreateInternal(thing);
        }
        else if (thing.Flag == CreateFlag.OutofBounds)
        {
            thing.Flag = CreateFlag.New;
            loaded.Add(thing);
        }
        else if (thing.Flag == CreateFlag.Old)
        {
            thing.Weight++;
            thing.Flag = CreateFlag.New;
        }
    }

    /// <summary>Marks a scene object as in range, but only if it is already shown.</summary>
    private void Keep(SceneObject thing)
    {
        if (thing.Flag != CreateFlag.None) TriggerHandle(thing);
    }

    protected virtual void DoCreateInternal(SceneObject thing)
    {
        loaded.Add(thing);
        CreateObject(thing, m_Asyn && !hasTeleported);
    }

    /// <summary>Marks objects as out of range if the last search did not find them. Hides them if <see cref="m_MinCreateCount"/> is 0.</summary>
    protected virtual void MarkOutofBoundsObjs()
    {
        for (int i = loaded.Count - 1; i >= 0; i--)
        {
            var thing = loaded[i];
            if (thing.Flag == CreateFlag.New)
            {
                thing.Flag = CreateFlag.Old;
                continue;
            }

            loaded[i] = loaded[^1];
            loaded.RemoveAt(loaded.Count - 1);
            thing.Flag = CreateFlag.OutofBounds;
            if (m_MinCreateCount == 0) DestroyObject(thing, m_Asyn && !hasTeleported);
            else outOfRange.Enqueue(thing, -thing.Weight);
        }
    }

    /// <summary>
    /// Hides objects that are out of range, until <see cref="m_MinCreateCount"/> remain. Begins with the highest <see cref="SceneObject.Weight"/>.
    /// </summary>
    protected virtual void OutOfBoundsObjsDispose()
    {
        while (outOfRange.Count > m_MinCreateCount)
            if (outOfRange.Dequeue() is { Flag: CreateFlag.OutofBounds } thing) DestroyObject(thing, m_Asyn);
    }

    protected virtual void CreateObject(SceneObject thing, bool asyn)
    {
        thing.Flag = CreateFlag.New;
        if (asyn) ProcessObjectAsyn(thing, CreatingProcessFlag.IsPrepareCreate);
        else Process(thing, CreatingProcessFlag.IsPrepareCreate);
    }

    protected virtual void DestroyObject(SceneObject thing, bool asyn)
    {
        thing.Flag = CreateFlag.None;
        if (asyn) ProcessObjectAsyn(thing, CreatingProcessFlag.IsPrepareDestroy);
        else Process(thing, CreatingProcessFlag.IsPrepareDestroy);
    }

    /// <summary>Queues an object to be shown or hidden. If it was queued for the opposite, only cancels that.</summary>
    protected virtual void ProcessObjectAsyn(SceneObject thing, CreatingProcessFlag wanted)
    {
        if (thing.ProcessFlag == wanted) return;
        bool isOpposite = thing.ProcessFlag != CreatingProcessFlag.None;
        thing.ProcessFlag = isOpposite ? CreatingProcessFlag.None : wanted;
        if (!isOpposite) queue.Enqueue(thing);
    }

    /// <summary>Shows a scene object. Returns false to try again later.</summary>
    protected abstract bool OnShow(SceneObject thing);

    protected abstract void OnHide(SceneObject thing);

    /// <summary>Shows or hides an object at once. If it was queued for the opposite, only cancels that.</summary>
    private void Process(SceneObject thing, CreatingProcessFlag wanted)
    {
        bool isOpposite = thing.ProcessFlag != CreatingProcessFlag.None && thing.ProcessFlag != wanted;
        thing.ProcessFlag = CreatingProcessFlag.None;
        if (isOpposite) return;
        if (wanted == CreatingProcessFlag.IsPrepareDestroy)
        {
            OnHide(thing);
        }
        else if (!OnShow(thing))
        {
            thing.Flag = CreateFlag.None;
            loaded.Remove(thing);
            lastSearchPosition = null;
        }
    }

    private void ProcessQueue()
    {
        if (queue.Count == 0) return;
        while (queue.TryDequeue(out var thing))
        {
            if (thing.ProcessFlag == CreatingProcessFlag.None) continue;
            Process(thing, thing.ProcessFlag);
            break;
        }

        if (queue.Count == 0) RefreshComplete?.Invoke();
    }
}
