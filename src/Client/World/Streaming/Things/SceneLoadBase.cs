using Engine.Platform;

namespace DynamicScene;

/// <summary>Lets the things around a place come, and those that were left behind go.</summary>
/// <remarks>Who derives from it says what coming and going is. All other steps may be overridden, too.</remarks>
public abstract class SceneLoadBase : DataAsset
{
    // ---- What it may take ------------------------------------------------------------------------------------

    /// <summary>So many things that were left behind may wait before any of them goes, and so many stay even then. 0 lets them go at once.</summary>
    public int m_MaxCreateCount = 20;
    public int m_MinCreateCount;

    /// <summary>The seconds between two looks around, and between two farewells.</summary>
    public float m_MaxRefreshTime = 0.3f;
    public float m_MaxDestroyTime = 1;

    /// <summary>Whether only one thing comes or goes in a frame. After a jump all are there at once, in any case.</summary>
    public bool m_Asyn = true;

    // ----------------------------------------------------------------------------------------------------------

    private readonly List<SceneObject> loaded = [];
    private readonly PriorityQueue<SceneObject, float> leftBehind = new();
    private readonly Queue<SceneObject> waiting = new();
    private Action<SceneObject>? triggerHandle;
    private SceneBlockList? tree;

    /// <summary>Where the last look around was. Null when there is reason for another, wherever the hero is.</summary>
    private Vector3? refreshedAt;
    private float refreshTime;
    private float destroyTime;
    private bool hasJumped;

    /// <summary>All that was to come and go has done so.</summary>
    public event Action? RefreshComplete;

    /// <summary>Things that were left behind and are still there, or on their way out: in need, others may have what stands for them.</summary>
    protected IEnumerable<SceneObject> Leaving =>
        leftBehind.UnorderedItems.Select(static item => item.Element).Where(static thing => thing.Flag == CreateFlag.OutofBounds)
            .Concat(waiting.Where(static thing => thing.ProcessFlag == CreatingProcessFlag.IsPrepareDestroy));

    public void Init(SceneBlockList grid)
    {
        if (tree is not null) return;
        tree = grid;
        triggerHandle = TriggerHandle;
        m_MinCreateCount = Math.Clamp(m_MinCreateCount, 0, m_MaxCreateCount);
        RefreshRight();
    }

    public void AddSceneBlockObject(DynamicObjectInfo info) => tree?.Add(new SceneObject(info));

    /// <summary>Looks around with the next step, and shows all at once.</summary>
    public void RefreshRight() => (refreshTime, hasJumped) = (m_MaxRefreshTime, true);

    /// <summary>Tells where the hero is now, once a frame.</summary>
    public void RefreshDetector(Vector3 place)
    {
        if (tree is null) return;
        TakeTurn();
        if (place == refreshedAt) return;

        refreshTime += Time.DeltaTime;
        if (refreshTime >= m_MaxRefreshTime)
        {
            (refreshedAt, refreshTime) = (place, 0);
            if (hasJumped)
            {
                // What stood for things elsewhere may be wanted here.
                tree.Trigger(place, Keep);
                MarkOutofBoundsObjs();
            }

            tree.Trigger(place, triggerHandle!);
            MarkOutofBoundsObjs();
            hasJumped = false;
        }

        if (leftBehind.Count < m_MaxCreateCount || leftBehind.Count <= m_MinCreateCount || (destroyTime += Time.DeltaTime) < m_MaxDestroyTime) return;
        destroyTime = 0;
        OutOfBoundsObjsDispose();
    }

    /// <summary>The thing of a number, if it is there.</summary>
    public SceneObject? FindSceneObjectById(int id) => loaded.Find(thing => thing.TargetInfo.objectId == id);

    /// <summary>Forgets everything. What stands in the scene goes with that.</summary>
    public virtual void Dispose()
    {
        loaded.Clear();
        leftBehind.Clear();
        waiting.Clear();
        (tree, refreshedAt, RefreshComplete) = (null, null, null);
    }

    // ---- The steps -------------------------------------------------------------------------------------------

    /// <summary>A look around has found a thing.</summary>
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

    /// <summary>The same for what is there already.</summary>
    private void Keep(SceneObject thing)
    {
        if (thing.Flag != CreateFlag.None) TriggerHandle(thing);
    }

    protected virtual void DoCreateInternal(SceneObject thing)
    {
        loaded.Add(thing);
        CreateObject(thing, m_Asyn && !hasJumped);
    }

    /// <summary>Whatever the look around has not found is left behind.</summary>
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
            if (m_MinCreateCount == 0) DestroyObject(thing, m_Asyn && !hasJumped);
            else leftBehind.Enqueue(thing, -thing.Weight);
        }
    }

    /// <summary>Lets those go that were there longest. Who was seen again meanwhile stays.</summary>
    protected virtual void OutOfBoundsObjsDispose()
    {
        while (leftBehind.Count > m_MinCreateCount)
            if (leftBehind.Dequeue() is { Flag: CreateFlag.OutofBounds } thing) DestroyObject(thing, m_Asyn);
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

    /// <summary>Lets a thing wait for its turn. If it waits for the opposite, it stays as it is.</summary>
    protected virtual void ProcessObjectAsyn(SceneObject thing, CreatingProcessFlag wanted)
    {
        if (thing.ProcessFlag == wanted) return;
        bool isOpposite = thing.ProcessFlag != CreatingProcessFlag.None;
        thing.ProcessFlag = isOpposite ? CreatingProcessFlag.None : wanted;
        if (!isOpposite) waiting.Enqueue(thing);
    }

    /// <summary>Shows a thing. False when that can't be done now: it is tried again with the next look around.</summary>
    protected abstract bool OnShow(SceneObject thing);

    protected abstract void OnHide(SceneObject thing);

    /// <summary>Does at once what is wanted. Who waits for the opposite needs nothing else but to wait no more.</summary>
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
            refreshedAt = null;
        }
    }

    private void TakeTurn()
    {
        if (waiting.Count == 0) return;
        while (waiting.TryDequeue(out var thing))
        {
            if (thing.ProcessFlag == CreatingProcessFlag.None) continue;
            Process(thing, thing.ProcessFlag);
            break;
        }

        if (waiting.Count == 0) RefreshComplete?.Invoke();
    }
}
