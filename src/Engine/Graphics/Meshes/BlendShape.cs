namespace Engine.Graphics;

/// <summary>A blend shape (morph target): vertex offsets that change the form of a mesh, like a smile or a closed eye.</summary>
/// <param name="Normals">The changes of the normals; may be empty.</param>
public sealed record BlendShape(string Name, Vector3[] Offsets, Vector3[] Normals);
