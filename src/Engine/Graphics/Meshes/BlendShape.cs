namespace Engine.Graphics;

/// <summary>Another form of a mesh, as offsets from its own: a smile, a closed eye.</summary>
/// <param name="Normals">Changes of the normals, or none.</param>
public sealed record BlendShape(string Name, Vector3[] Offsets, Vector3[] Normals);
