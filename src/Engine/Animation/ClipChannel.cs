namespace Engine.Animation;

/// <summary>What a channel of an animation clip animates. The numbers are stored.</summary>
public enum ChannelKind : byte
{
    Position = 0,
    Rotation = 1,
    Scale = 2,

    /// <summary>The channel animates a serialized member of a component.</summary>
    Value = 3,
}

/// <summary>An animated property of a clip: the position, rotation or scale of a part, or a value of a component.</summary>
/// <param name="Path">The path to the part, found at any depth: "Head", "Camera/Lens". Empty for the object itself.</param>
/// <param name="Member">The component and its member: "Light.Intensity", "Light.Color.R". Empty for position, rotation and scale.</param>
public readonly record struct ClipChannel(string Path, ChannelKind Kind, string Member = "");
