namespace Engine.Animation;

/// <summary>The parts of a figure that a set of clips animates, and the pose computed for them.</summary>
internal sealed class AnimatedRig
{
    private readonly Transform root;
    private readonly ChannelSet channels;
    private readonly ChannelKind[] kinds;
    private readonly Transform?[] parts;
    private readonly AnimatedValue?[] values;

    /// <summary>
    /// The indices of the channels that move plain transforms (bones), and of those that set component values or interface transforms (others).
    /// </summary>
    private readonly int[] bones, others;
    private readonly Vector4[] rest;
    private readonly Vector4[] pose;

    /// <summary>For each channel whether the current pose sets it.</summary>
    private readonly bool[] isSet;
    /// <summary>For each channel, whether the last applied pose set it.</summary>
    private readonly bool[] wasSet;

    public AnimatedRig(Transform root, ChannelSet channels)
    {
        this.root = root;
        this.channels = channels;
        kinds = new ChannelKind[channels.Count];
        parts = new Transform?[channels.Count];
        values = new AnimatedValue?[channels.Count];
        rest = new Vector4[channels.Count];
        pose = new Vector4[channels.Count];
        isSet = new bool[channels.Count];
        wasSet = new bool[channels.Count];
        for (int i = 0; i < parts.Length; i++) Bind(i);
        var bound = Enumerable.Range(0, parts.Length).Where(channel => parts[channel]).ToLookup(channel => values[channel] is null && parts[channel]!.GetType() == typeof(Transform));
        // Children come before their parents: marking a parent as moved then stops at its children.
        (bones, others) = ([.. bound[true].OrderByDescending(channel => DepthOf(parts[channel]!))], [.. bound[false]]);
    }

    public int ChannelCount => pose.Length;

    /// <summary>Returns a mask: for each channel whether it belongs to one of the named parts or their descendants.</summary>
    public bool[] ChannelsBelow(List<string> names)
    {
        var tops = names.ConvertAll(FindPart);
        return Array.ConvertAll(parts, part => part && tops.Exists(top => top && part!.IsChildOf(top!)));
    }

    /// <summary>Starts a new pose from the rest pose.</summary>
    public void Begin()
    {
        rest.CopyTo(pose.AsSpan());
        Array.Clear(isSet);
    }

    public PoseBlend BeginBlend() => PoseBlend.Begin(pose.Length);

    /// <summary>Blends the pose towards another one by weight.</summary>
    /// <param name="mask">The channels to change; null for all.</param>
    public void BlendTowards(PoseBlend blend, float weight, bool[]? mask)
    {
        for (int i = 0; i < pose.Length; i++)
        {
            if (mask is not null && !mask[i]) continue;
            bool isRotation = kinds[i] == ChannelKind.Rotation;
            float amount = MathF.Min(blend.Get(i, isRotation, out var value), 1) * weight;
            if (amount <= 0) continue;
            isSet[i] = true;
            if (isRotation && Vector4.Dot(pose[i], value) < 0) value = -value;
            pose[i] += (value - pose[i]) * amount;
            if (isRotation) pose[i] = Vector4.Normalize(pose[i]);
        }
    }

    /// <summary>Adds the difference between another pose and the rest pose, multiplied by weight (additive layers).</summary>
    public void Add(PoseBlend blend, float weight, bool[]? mask)
    {
        for (int i = 0; i < pose.Length; i++)
        {
            if (mask is not null && !mask[i]) continue;
            bool isRotation = kinds[i] == ChannelKind.Rotation;
            float amount = MathF.Min(blend.Get(i, isRotation, out var value), 1) * weight;
            if (amount <= 0) continue;
            isSet[i] = true;
            if (!isRotation)
            {
                pose[i] += (value - rest[i]) * amount;
                continue;
            }

            var difference = Quaternion.Conjugate(rest[i].AsQuaternion()) * value.AsQuaternion();
            pose[i] = (pose[i].AsQuaternion() * Quaternion.Lerp(Quaternion.Identity, difference, amount)).AsVector4();
        }
    }

    /// <summary>Immediately returns all parts to the rest pose, in which they were when the rig was created.</summary>
    public void ResetToRest()
    {
        Begin();
        Array.Fill(wasSet, true);
        MoveBones();
        MoveOthers();
    }

    /// <summary>Applies the pose to the bones. Channels that it no longer sets are returned to the rest pose once, and then left alone.</summary>
    public void MoveBones() => Move(bones);

    /// <summary>Applies the pose to component values and to interface transforms, whose setters are not thread-safe.</summary>
    public void MoveOthers() => Move(others);

    private void Move(int[] channelsToMove)
    {
        foreach (int i in channelsToMove)
        {
            if (!isSet[i] && !wasSet[i]) continue;
            wasSet[i] = isSet[i];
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

    private Transform? FindPart(string path)
    {
        var part = PartFinder.Find(root, path);
        if (part is null) MissingNames.Report("child object", path, root.Name);
        return part;
    }

    private void Bind(int index)
    {
        var channel = channels[index];
        kinds[index] = channel.Kind;
        if (FindPart(channel.Path) is not { } part) return;
        parts[index] = part;
        if (channel.Kind == ChannelKind.Value) values[index] = AnimatedValue.Bind(part, channel.Member);
        rest[index] = channel.Kind switch
        {
            ChannelKind.Position => part.LocalPosition.AsVector4(),
            ChannelKind.Rotation => part.LocalRotation.AsVector4(),
            ChannelKind.Scale => part.LocalScale.AsVector4(),
            _ => values[index]?.Get() ?? default,
        };
    }
}
