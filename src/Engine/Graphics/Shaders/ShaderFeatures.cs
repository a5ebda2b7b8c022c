namespace Engine.Graphics;

/// <summary>Optional parts of a shader, compiled in by keywords. Objects that don't need them are drawn with a shorter program.</summary>
[Flags]
internal enum ShaderFeatures : byte
{
    None = 0,

    /// <summary>Lighting by additional lights: all but the sun ("_ADDITIONAL_LIGHTS").</summary>
    AdditionalLights = 1,

    /// <summary>The hole in objects between the camera and its target, so that the target stays visible ("OPENS_VIEW").</summary>
    Opening = 2,
}
