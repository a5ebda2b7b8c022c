using Engine.Graphics;

namespace CustomPipeline;

/// <summary>A pool of reusable objects. It creates one when none is free.</summary>
/// <param name="actionOnGet">Called with each object before it is rented.</param>
/// <param name="actionOnRelease">Called with each object that is returned.</param>
/// <param name="collectionCheck">Whether to throw when an object is returned twice.</param>
public sealed class ObjectPool<T>(Action<T>? actionOnGet, Action<T>? actionOnRelease, bool collectionCheck = true)
    where T : new()
{
    private readonly Stack<T> stack = new();

    /// <summary>The number of objects that the pool has created.</summary>
    public int countAll { get; set; }

    public T Get()
    {
        if (!stack.TryPop(out var element))
        {
            element = new T();
            countAll++;
        }

        actionOnGet?.Invoke(element);
        return element;
    }

    public void Release(T element)
    {
        if (collectionCheck && stack.Contains(element)) throw new InvalidOperationException($"{element} was already returned to the pool.");
        actionOnRelease?.Invoke(element);
        stack.Push(element);
    }
}

/// <summary>A pool of command buffers.</summary>
public static class CommandBufferPool
{
    private static readonly ObjectPool<CommandBuffer> pool = new(null, static list => list.Clear());

    public static CommandBuffer Get(string name)
    {
        var list = pool.Get();
        list.Name = name;
        return list;
    }

    public static void Release(CommandBuffer list) => pool.Release(list);
}
