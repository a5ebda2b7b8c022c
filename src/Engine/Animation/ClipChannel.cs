namespace Engine.Animation;

/// <summary>What a clip changes of a part. The numbers are stored.</summary>
public enum ChannelKind : byte
{
    Position = 0,
    Rotation = 1,
    Scale = 2,

    /// <summary>A stored value of a component.</summary>
    Value = 3,
}

/// <summary>One thing that a clip changes over time.</summary>
/// <param name="Path">The names that lead to the part, as far as they tell it from others: "Head", "Camera/Lens". Empty for the object itself.</param>
/// <param name="Member">The component and its value: "SceneEffectData.light.color". Empty for placement.</param>
public readonly record struct ClipChannel(string Path, ChannelKind Kind, string Member = "");
