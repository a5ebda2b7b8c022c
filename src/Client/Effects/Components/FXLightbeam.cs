/*
 * Builds the mesh of a light beam from a settings asset and assigns it to the renderer on the same
 * object. When the component is added, it generates a mesh only if the renderer has none, and
 * applies the default material only if none is set. Later changes to the settings show after the
 * next call of GenerateBeam, which refills the same mesh.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace Holven;

/// <summary>The shape of a light beam.</summary>
public sealed class FXLightbeamSettings : DataAsset
{
    public float RadiusTop = 1;
    public float RadiusBottom = 5;
    public float Length = 10;

    /// <summary>The number of faces around the beam.</summary>
    public int Subdivisions = 25;

    /// <summary>The number of faces along the beam.</summary>
    public int SubdivisionsHeight = 6;
}

/// <summary>A light beam that points down from its object: an open cone, visible from outside and from within.</summary>
public sealed class FXLightbeam : Behaviour
{
    /// <summary>Only stored: the client doesn't read it.</summary>
    public bool IsModifyingMesh;
    public Material? DefaultMaterial;
    public FXLightbeamSettings? Settings;

    private Mesh? mesh;

    /// <summary>
    /// This and the properties below need assigned settings. Setting one writes to the asset
    /// itself, so it affects each beam that uses the same asset.
    /// </summary>
    public float RadiusTop { get => Settings!.RadiusTop; set => Settings!.RadiusTop = value; }

    public float RadiusBottom { get => Settings!.RadiusBottom; set => Settings!.RadiusBottom = value; }

    public float Length { get => Settings!.Length; set => Settings!.Length = value; }

    public int Subdivisions { get => Settings!.Subdivisions; set => Settings!.Subdivisions = value; }

    public int SubdivisionsHeight { get => Settings!.SubdivisionsHeight; set => Settings!.SubdivisionsHeight = value; }

    /// <summary>Rebuilds the mesh from the settings.</summary>
    public void GenerateBeam()
    {
        if (!Settings) return;
        // The column at the seam exists twice, with U at 0 and at 1, hence the extra one. The
        // default 25 by 6 faces need 26 * 7 = 182 vertices per side.
        int around = Math.Max(3, Subdivisions), down = Math.Max(1, SubdivisionsHeight), side = (around + 1) * (down + 1);
        var (places, normals, uvs) = (new Vector3[2 * side], new Vector3[2 * side], new Vector2[2 * side]);
        // Each face has two triangles on both sides, so 12 corners.
        var corners = new List<int>(12 * around * down);
        for (int i = 0; i <= around; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * i / around);
            var aside = new Vector3(cos, 0, sin);
            // Perpendicular to the slanted wall: with radii 1 and 5 and length 10, it points 10
            // outwards for every 4 upwards.
            var normal = Vector3.Normalize((aside * Length) + (Vector3.UnitY * (RadiusBottom - RadiusTop)));
            for (int k = 0; k <= down; k++)
            {
                // Vertices are stored column by column, with the inner side after the whole outer
                // side.
                int outer = (i * (down + 1)) + k, inner = side + outer;
                float way = (float)k / down;
                // Halfway down the default beam, the radius is 3 and the height is -5.
                places[outer] = places[inner] = (aside * Mathx.Lerp(RadiusTop, RadiusBottom, way)) - (Vector3.UnitY * (way * Length));
                (normals[outer], normals[inner]) = (normal, -normal);
                uvs[outer] = uvs[inner] = new Vector2((float)i / around, 1 - way);
                // The last column and row only close the faces of their predecessors and start
                // none.
                if (i == around || k == down) continue;
                int next = outer + down + 1, innerNext = next + side;
                corners.AddRange([outer + 1, outer, next, outer + 1, next, next + 1]);
                // The same triangles in reverse winding, so that they face inwards.
                corners.AddRange([inner, inner + 1, innerNext, inner + 1, innerNext + 1, innerNext]);
            }
        }

        if (!mesh) mesh = new Mesh { Name = "Light beam" };
        mesh!.Clear();
        mesh.Vertices = places;
        mesh.Normals = normals;
        mesh.Uvs = uvs;
        mesh.SetTriangles([.. corners]);
        // Tangents depend on the normals and UVs, so they come last.
        mesh.RecalculateTangents();
        GameObject.GetOrAddComponent<MeshRenderer>().Mesh = mesh;
    }

    protected override void OnAdded()
    {
        var renderer = GameObject.GetOrAddComponent<MeshRenderer>();
        if (!renderer.Mesh) GenerateBeam();
        if (!renderer.SharedMaterial && DefaultMaterial) renderer.SharedMaterial = DefaultMaterial;
    }

    /// <summary>
    /// Destroys only the mesh generated here; one that was already on the renderer is never stored
    /// in the field.
    /// </summary>
    protected override void Release()
    {
        base.Release();
        DestroyNow(mesh);
    }
}
