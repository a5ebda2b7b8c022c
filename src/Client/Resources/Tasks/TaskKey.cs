namespace Framework;

/// <summary>An asset by its path and the type it was asked for as.</summary>
public readonly struct TaskKey(string path, Type type) : IEquatable<TaskKey>
{
    public readonly string path = path;
    public readonly Type type = type;

    public bool Equals(TaskKey other) => type == other.type && path == other.path;

    public override bool Equals(object? obj) => obj is TaskKey other && Equals(other);

    public override int GetHashCode() => path.GetHashCode();
}
