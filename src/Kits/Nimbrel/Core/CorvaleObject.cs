namespace Nimbrel;

/// <summary>An object that the cloud kit identifies by an id and can call back.</summary>
public abstract class CorvaleObject
{
    private static ulong lastId;

    public ulong ObjectId { get; } = Interlocked.Increment(ref lastId);

    /// <summary>Whether <see cref="OnUpdate"/> is called every frame.</summary>
    public bool AcceptUpdate { get; init; }

    /// <summary>Whether the cloud kit may call the object's methods by name.</summary>
    public bool Reflectible { get; init; }

    /// <summary>Seconds until a single call of <see cref="OnTimeOut"/>; -1 for never. Counted only with <see cref="AcceptUpdate"/>.</summary>
    public float UpdateTimeLeft { get; set; } = -1;

    /// <summary>Whether the object is removed after its next update. Has an effect only with <see cref="AcceptUpdate"/>.</summary>
    public bool Removable { get; set; }

    public virtual void OnUpdate()
    {
    }

    public virtual void OnTimeOut()
    {
    }

    public virtual void OnApplicationPause(bool paused)
    {
    }

    /// <summary>Registers the object with the cloud kit.</summary>
    protected void init() => CorvaleObjectManager.Instance.Add(this);

    /// <summary>
    /// Raises an event with an answer of the kit. If the record can't be read, the result is the kit's error code, or
    /// <see cref="Result.InnerError"/> if there is none.
    /// </summary>
    private protected static void Raise<T>(Action<Result, T>? handlers, int error, byte[] record) where T : CorvaleBufferBase, new()
    {
        var answer = new T();
        bool isSound = answer.Decode(record);
        handlers?.Invoke(isSound || error != 0 ? new Result((ErrorCode)error) : Result.InnerError, answer);
    }

    internal void Update(float seconds)
    {
        OnUpdate();
        if (UpdateTimeLeft < 0) return;
        UpdateTimeLeft = Math.Max(UpdateTimeLeft - seconds, 0);
        if (UpdateTimeLeft > 0) return;
        UpdateTimeLeft = -1;
        OnTimeOut();
    }
}
