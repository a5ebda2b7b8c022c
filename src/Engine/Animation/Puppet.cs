namespace Engine.Animation;

/// <summary>The parts of one figure that a set of clips can move, each on its string, and the pose that is worked out for them.</summary>
internal sealed class Puppet
{
    private readonly Transform root;
    private readonly ChannelSet channels;
    private readonly ChannelKind[] kinds;
    private readonly Transform?[] parts;
    private readonly ValueString?[] values;

    /// <summary>The channels of parts that are nothing but places, and all others. A bone comes before the one it hangs on, which then finds all below it marked as moved.</summary>
    private readonly int[] bones, others;
    private readonly Vector4[] rest;
    private readonly Vector4[] pose;

    /// <summary>What the pose says something about now, and what it did so about when it was last written.</summary>
    private readonly bool[] isHeld;
    private readonly bool[] wasHeld;

    public Puppet(Transform root, ChannelSet channels)
    {
        this.root = root;
        this.channels = channels;
        kinds = new ChannelKind[channels.Count];
        parts = new Transform?[channels.Count];
        values = new ValueString?[channels.Count];
        rest = new Vector4[channels.Count];
        pose = new Vector4[channels.Count];
        isHeld = new bool[channels.Count];
        wasHeld = new bool[channels.Count];
        for (int i = 0; i < parts.Length; i++) Tie(i);
        var tied = Enumerable.Range(0, parts.Length).Where(channel => parts[channel]).ToLookup(channel => values[channel] is null && parts[channel]!.GetType() == typeof(Transform));
        (bones, others) = ([.. tied[true].OrderByDescending(channel => DepthOf(parts[channel]!))], [.. tied[false]]);
    }

    public int ChannelCount => pose.Length;

    /// <summary>For each channel whether it belongs to one of some parts or to something below them.</summary>
    public bool[] ChannelsBelow(List<string> names)
    {
        var tops = names.ConvertAll(name => PartFinder.Find(root, name));
        return Array.ConvertAll(parts, part => part && tops.Exists(top => top && part!.IsChildOf(top!)));
    }

    /// <summary>Starts a new pose, which is the one at rest so far.</summary>
    public void Begin()
    {
        rest.CopyTo(pose.AsSpan());
        Array.Clear(isHeld);
    }

    public PoseMixture BeginMixture() => PoseMixture.Begin(pose.Length);

    /// <summary>Lays a mixture over the pose, as thick as its weight.</summary>
    /// <param name="mask">The channels that it may touch; null for all.</param>
    public void Lay(PoseMixture mixture, float weight, bool[]? mask)
    {
        for (int i = 0; i < pose.Length; i++)
        {
            if (mask is not null && !mask[i]) continue;
            bool isRotation = kinds[i] == ChannelKind.Rotation;
            float share = MathF.Min(mixture.Get(i, isRotation, out var value), 1) * weight;
            if (share <= 0) continue;
            isHeld[i] = true;
            if (isRotation && Vector4.Dot(pose[i], value) < 0) value = -value;
            pose[i] += (value - pose[i]) * share;
            if (isRotation) pose[i] = Vector4.Normalize(pose[i]);
        }
    }

    /// <summary>Adds to the pose how far a mixture is from the pose at rest.</summary>
    public void Add(PoseMixture mixture, float weight, bool[]? mask)
    {
        for (int i = 0; i < pose.Length; i++)
        {
            if (mask is not null && !mask[i]) continue;
            bool isRotation = kinds[i] == ChannelKind.Rotation;
            float share = MathF.Min(mixture.Get(i, isRotation, out var value), 1) * weight;
            if (share <= 0) continue;
            isHeld[i] = true;
            if (!isRotation)
            {
                pose[i] += (value - rest[i]) * share;
                continue;
            }

            var turn = Quaternion.Conjugate(rest[i].AsQuaternion()) * value.AsQuaternion();
            pose[i] = (pose[i].AsQuaternion() * Quaternion.Lerp(Quaternion.Identity, turn, share)).AsVector4();
        }
    }

    /// <summary>Puts everything back to where it is at rest.</summary>
    public void Relax()
    {
        Begin();
        Array.Fill(wasHeld, true);
        MoveBones();
        MoveOthers();
    }

    /// <summary>Pulls the strings. What the pose no longer speaks of goes back to rest once, and is then left alone.</summary>
    public void MoveBones() => Move(bones);

    /// <summary>The same for values of components, and for parts that do more than to move.</summary>
    public void MoveOthers() => Move(others);

    private void Move(int[] channelsToMove)
    {
        foreach (int i in channelsToMove)
        {
            if (!isHeld[i] && !wasHeld[i]) continue;
            wasHeld[i] = isHeld[i];
            if (parts[i] is not { IsDestroyed: false } part) continue;
            var value = pose[i];
            switch (kinds[i])
            {
                case ChannelKind.Position:
                    part.LocalPosition = value.AsVector3();
                    break;
                case ChannelKind.Rotation:
                    part.LocalRotation = value.AsQuaternion();
                    break;
                case ChannelKind.Scale:
                    part.LocalScale = value.AsVector3();
                    break;
                default:
                    values[i]?.Set(value);
                    break;
            }
        }
    }

    private static int DepthOf(Transform part)
    {
        int depth = 0;
        for (var at = part.Parent; at is not null; at = at.Parent) depth++;
        return depth;
    }

    private void Tie(int index)
    {
        var channel = channels[index];
        kinds[index] = channel.Kind;
        if (PartFinder.Find(root, channel.Path) is not { } part) return;
        parts[index] = part;
        if (channel.Kind == ChannelKind.Value) values[index] = ValueString.Tie(part, channel.Member);
        rest[index] = channel.Kind switch
        {
            ChannelKind.Position => part.LocalPosition.AsVector4(),
            ChannelKind.Rotation => part.LocalRotation.AsVector4(),
            ChannelKind.Scale => part.LocalScale.AsVector4(),
            _ => values[index]?.Get() ?? default,
        };
    }
}
