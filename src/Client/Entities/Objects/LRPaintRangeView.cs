using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Entites;

namespace KX.Game;

/// <summary>Draws a coloured disc on the ground, such as the range of a skill.</summary>
[Exposed]
public class LRPaintRangeView : View
{
    private const int Corners = 100;
    private const float AboveGround = 0.1f;

    private DisplayEntity? entity;
    private MeshRenderer? mr;

    public virtual void Initialize(DisplayEntity entity) => this.entity = entity;

    /// <summary>Draws a disc around a world position, in place of the last disc. It doesn't follow the entity's movement.</summary>
    /// <param name="t">The first vertex of the disc lies in the forward direction of this transform.</param>
    public virtual void DrawCircleSolid(Transform t, Vector3 center, float radius, Color color)
    {
        if (!mr) mr = CreateRound();
        mr.Transform.SetPositionAndRotation(new Vector3(0, AboveGround, 0), Quaternion.Identity);
        var rim = t.Forward * radius;
        Span<Vector3> corners = stackalloc Vector3[Corners];
        for (int i = 0; i < Corners; i++) corners[i] = center + Vector3.Transform(rim, Mathx.AngleAxis(i * 360f / Corners, Vector3.UnitY));
        mr.Mesh!.Vertices = corners;
        mr.SharedMaterial!.Color = color;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (!mr) return;
        EngineObject.Destroy(mr.Mesh);
        EngineObject.Destroy(mr.SharedMaterial);
        EngineObject.Destroy(mr.GameObject);
    }

    private MeshRenderer CreateRound()
    {
        var mesh = new Mesh { Name = "mesh", Vertices = new Vector3[Corners] };
        mesh.SetTriangles([.. Enumerable.Range(1, Corners - 2).SelectMany(static i => new[] { 0, i, i + 1 })]);
        var go = new GameObject("mesh");
        go.Transform.SetParent(entity.OrNull()?.Transform);
        var renderer = go.AddComponent<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial, renderer.ShadowCasting) = (mesh, new Material(Shader.Find("Engine/Sprite")), ShadowCasting.Off);
        return renderer;
    }
}
