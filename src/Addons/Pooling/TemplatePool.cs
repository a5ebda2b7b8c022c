using System.Collections;

namespace Addons.Pooling;

/// <summary>The pool of unused instances of one template.</summary>
public sealed class TemplatePool : IDisposable
{
    private readonly Transform home;
    private readonly Stack<GameObject> waiting = [];
    private readonly List<GameObject> copies = [];
    private IDisposable? load;
    private bool isOver;

    internal TemplatePool(GameObject template, IDisposable? load, Transform home) => (Template, this.load, this.home) = (template, load, home);

    /// <summary>Maximum number of unused instances. Further ones are destroyed when they are returned.</summary>
    public int MaxWaiting { get; set; } = int.MaxValue;

    /// <summary>Whether no preload of instances is running.</summary>
    public bool IsReady { get; private set; } = true;

    public int Count => waiting.Count;

    internal GameObject Template { get; }

    /// <summary>Adds a number of new instances to the pool, one per frame. The caller runs this as a routine.</summary>
    public IEnumerator Preload(int amount)
    {
        IsReady = false;
        for (int i = 0; i < amount && !isOver && Template; i++)
        {
            Return(GameObject.InstantiateAsleep(Template, home));
            yield return null;
        }

        IsReady = true;
    }

    public void Dispose()
    {
        isOver = true;
        DestroyWaiting();
        load?.Dispose();
    }

    internal void Hold(IDisposable? next)
    {
        if (next is null || next == load) return;
        load?.Dispose();
        load = next;
    }

    internal void DestroyWaiting()
    {
        foreach (var copy in waiting) EngineObject.Destroy(copy);
        waiting.Clear();
    }

    /// <summary>The number of instances from <see cref="Copy"/> that haven't been destroyed yet.</summary>
    internal int LiveCopies => copies.Count(static copy => copy);

    internal GameObject Copy()
    {
        copies.RemoveAll(static copy => !copy);
        copies.Add(GameObject.Instantiate(Template, home));
        return copies[^1];
    }

    /// <summary>Returns an inactive instance, from the pool or a new one.</summary>
    internal GameObject Rent()
    {
        while (waiting.TryPop(out var copy))
            if (copy) return copy;
        return GameObject.InstantiateAsleep(Template, home);
    }

    internal void Return(GameObject copy)
    {
        if (isOver || waiting.Count >= MaxWaiting)
        {
            EngineObject.Destroy(copy);
            return;
        }

        copy.SetActive(false);
        copy.Transform.SetParent(home, keepWorldPlacement: false);
        IPooledComponent.NotifyReturned(copy);
        waiting.Push(copy);
    }
}
