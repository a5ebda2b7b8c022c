namespace Framework;

/// <summary>The key of a loaded asset: its path and requested type.</summary>
public readonly struct TaskKey(string path, Type type) : IEquatable<TaskKey>
{
    public readonly string path = path;
    public readonly Type type = type;

    public bool Equals(TaskKey other) => type == other.type && path == other.path;

    public override bool Equals(object? obj) => obj is TaskKey other && Equals(other);

    public override int GetHashCode() => path.GetHashCode();
}
