using Engine.Graphics;
using Engine.Rendering;
using Framework;
using Scripting;

namespace KX.Utility;

/// <summary>Creates skill range indicators: marks on the ground that warn of a skill.</summary>
[Exposed]
public static class SkillUtility
{
    /// <summary>The height of an indicator above the ground or above its parent.</summary>
    private const float Height = 0.2f;

    private const float DegreesOfSegment = 10;

    private static readonly PropertyId tint = "_TintColor";
    private static readonly List<MeshRenderer> parts = [];

    /// <summary>The cached meshes of circle sectors, by their angle in degrees.</summary>
    private static readonly Dictionary<float, Mesh> sectors = [];

    // ---- Creation --------------------------------------------------------------------------------------------

    /// <summary>Creates a skill range indicator. Returns null if its prefab is missing.</summary>
    /// <param name="type">An <see cref="AreaType"/>.</param>
    /// <param name="arg1">The radius of a circle or a sector; the length of an AREA_CUBE, the width of an AREA_RECTANGLE.</param>
    /// <param name="arg2">The angle of a sector in degrees; the width of an AREA_CUBE, the length of an AREA_RECTANGLE.</param>
    /// <param name="parent">Where to attach a circle by its centre, a sector by its tip or a box by its near edge; null for none.</param>
    /// <param name="position">The position on the ground; used only without a parent.</param>
    /// <param name="color">The colour; a transparent one for the colour of the prefab.</param>
    [Exposed]
    public static GameObject? GetAreaGameObject(int type, float arg1, float arg2, Transform? parent, Vector3 position, Color color = default)
    {
        var mark = LoadAreaGameObject(type);
        if (!mark) return null;
        if (parent)
        {
            mark.Transform.SetParent(parent);
            mark.Transform.ChangeLayersRecursively(parent.GameObject.Layer);
        }
        else
        {
            mark.Transform.Position = position + new Vector3(0, Height, 0);
        }

        if (mark.GetComponentInChildren<MeshRenderer>() is { } shown)
        {
            // A pooled object may still have the colour of its last use.
            if (color.A != 0) shown.BlockInPlace.SetColor(tint, color);
            else shown.BlockInPlace.Remove(tint);
        }

        SetAreaPositionRotateScale(type, mark, arg1, arg2);
        return mark;
    }

    /// <summary>Creates a skill range indicator from a table with "type", "arg1", "arg2", "parent", "position" and "color".</summary>
    [Exposed]
    public static GameObject? GetAreaGameObject(LuaTable table) => GetAreaGameObject(
        table.Get("type", 0), table.Get("arg1", 0f), table.Get("arg2", 0f), table.Get<Transform>("parent"),
        table.Get<Vector3>("position"), table.Get<Color>("color"));

    [Exposed]
    public static GameObject? LoadAreaGameObject(int type) => ResourceManager.Instantiate((AreaType)type switch
    {
        AreaType.AREA_CUBE or AreaType.AREA_RECTANGLE => "effect/prefabs/npc/ef_yujing_01.prefab",
        AreaType.AREA_SECTOR => "effect/prefabs/npc/ef_yujing_03.prefab",
        _ => "effect/prefabs/npc/ef_yujing_02.prefab",
    });

    // ---- Shape -----------------------------------------------------------------------------------------------

    /// <summary>Sets the size of a skill range indicator in world units, and aligns it with its parent again.</summary>
    /// <param name="type">An <see cref="AreaType"/>.</param>
    /// <param name="arg1">The radius of a circle or a sector; the length of an AREA_CUBE, the width of an AREA_RECTANGLE.</param>
    /// <param name="arg2">The angle of a sector in degrees; the width of an AREA_CUBE, the length of an AREA_RECTANGLE.</param>
    [Exposed]
    public static void SetAreaPositionRotateScale(int type, GameObject area, float arg1, float arg2)
    {
        var mark = area.Transform;
        var parent = mark.Parent;
        mark.SetParent(null);
        switch ((AreaType)type)
        {
            case AreaType.AREA_CYLINDER:
                mark.LocalScale = new Vector3(2 * arg1, 1, 2 * arg1);
                AlignToParent(mark, parent, forward: 0, yaw: 0);
                break;
            case AreaType.AREA_SECTOR:
                ShapeSectors(area, arg2);
                mark.LocalScale = new Vector3(arg1, 1, arg1);
                AlignToParent(mark, parent, forward: 0, yaw: -0.5f * arg2);
                break;
            case AreaType.AREA_CUBE:
                ShapeBox(mark, parent, length: arg1, width: arg2);
                break;
            case AreaType.AREA_RECTANGLE:
                ShapeBox(mark, parent, length: arg2, width: arg1);
                break;
        }
    }

    /// <summary>
    /// Sets the size of a skill range indicator, and aligns it with its parent again. The table contains "area" (the indicator), "type", "arg1" and
    /// "arg2". Cuts off the fractions of both arguments.
    /// </summary>
    [Exposed]
    public static void SetAreaPositionRotateScale(LuaTable table)
    {
        if (table.Get<GameObject>("area") is { } area)
            SetAreaPositionRotateScale(table.Get("type", 0), area, (int)table.Get("arg1", 0f), (int)table.Get("arg2", 0f));
    }

    /// <summary>Gives a renderer the mesh of a flat sector with radius 1, which extends from the forward direction to the right.</summary>
    /// <param name="angle">The angle of the sector, in degrees.</param>
    public static void ConstructSector(MeshRenderer meshFilter, float angle)
    {
        if (!sectors.TryGetValue(angle, out var mesh) || !mesh) sectors[angle] = mesh = CreateSector(angle);
        meshFilter.Mesh = mesh;
    }

    private static Mesh CreateSector(float angle)
    {
        int segments = Math.Max(0, (int)MathF.Ceiling(angle / DegreesOfSegment));
        var vertices = new Vector3[segments + 2];
        var uvs = new Vector2[segments + 2];
        int[] corners = new int[segments * 3];
        for (int i = 0; i <= segments; i++)
        {
            var (sin, cos) = MathF.SinCos(segments == 0 ? 0 : angle / segments * i * Mathx.DegreesToRadians);
            vertices[i + 1] = new Vector3(sin, 0.1f, cos);
            uvs[i + 1] = new Vector2(MathF.Abs(sin), MathF.Abs(cos));
            if (i < segments) (corners[i * 3], corners[(i * 3) + 1], corners[(i * 3) + 2]) = (0, i + 1, i + 2);
        }

        var normals = new Vector3[vertices.Length];
        Array.Fill(normals, Vector3.UnitY);
        var mesh = new Mesh { Name = "Sector", Vertices = vertices, Normals = normals, Uvs = uvs };
        mesh.SetTriangles(corners);
        return mesh;
    }

    /// <summary>Returns the curve that the <see cref="AnimationData"/> of an object stores; null without one.</summary>
    [Exposed] public static AnimationCurve? GetCurve(GameObject? obj) => obj.OrNull()?.GetComponent<AnimationData>().OrNull()?.curve;

    private static void ShapeBox(Transform mark, Transform? parent, float length, float width)
    {
        mark.LocalScale = new Vector3(width, 1, length);
        AlignToParent(mark, parent, forward: 0.5f, yaw: 0);
    }

    private static void ShapeSectors(GameObject area, float angle)
    {
        parts.Clear();
        area.GetComponentsInChildren(parts);
        foreach (var part in parts) ConstructSector(part, angle);
    }

    /// <summary>Attaches a skill range indicator to its parent again, and sets its yaw in degrees.</summary>
    /// <param name="forward">The offset forward from the parent, as a fraction of the indicator's length.</param>
    private static void AlignToParent(Transform mark, Transform? parent, float forward, float yaw)
    {
        if (parent)
        {
            mark.SetParent(parent);
            mark.LocalPosition = new Vector3(0, Height, forward * mark.LocalScale.Z);
        }

        mark.LocalEulerAngles = new Vector3(0, yaw, 0);
    }
}
