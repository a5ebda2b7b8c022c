using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>One sprite of a lens flare.</summary>
[Record]
public sealed class FlareSettings
{
    /// <summary>Position on the line from the light (0) through the centre of the screen (1) to the opposite side (2).</summary>
    public float RayPosition;
    public Color Color = Color.White;
    public bool MultiplyByLightColor = true;

    /// <summary>Width and height as fractions of the screen height.</summary>
    public Vector2 Size = new(0.3f, 0.3f);

    /// <summary>In degrees; -30 counts as 30.</summary>
    public float Rotation;

    /// <summary>
    /// Whether the sprite is rotated to the direction from the centre of the screen to the light, in place of <see cref="Rotation"/>.
    /// </summary>
    public bool AutoRotate;

    /// <summary>Index of the sprite in the texture atlas, row by row from the lower left.</summary>
    public int uvIndex;
}

/// <summary>A lens flare: sprites that the main camera shows when it looks towards a light.</summary>
/// <remarks>
/// Belongs on the light's object, which it moves along with the camera. The shader positions the sprites, and tests with the copied depth
/// whether the light is occluded.
/// </remarks>
public class LensFlare : Behaviour
{
    /// <summary>Distance of the object from the main camera, towards the light, in metres.</summary>
    private const float Distance = 10;

    private static readonly PropertyId positionId = "_WorldPosRadius";
    private static readonly PropertyId fadeId = "_FadeData";

    public MeshRenderer? m_MeshRenderer;
    public Light? m_Light;
    public Material? m_Mat;
    public float OcclusionRadius = 1;
    public float NearFadeStartDistance = 1;
    public float NearFadeEndDistance = 3;
    public float FarFadeStartDistance = 10;
    public float FarFadeEndDistance = 50;

    /// <summary>Number of cells along each side of the texture atlas.</summary>
    public int SliceCount = 2;
    public List<FlareSettings> Flares = [];

    private Mesh? mesh;
    private Color32[] colors = [];
    private Color? appliedLight;

    /// <summary>Rebuilds the mesh, with a quad for each sprite.</summary>
    internal void UpdateGeometry()
    {
        if (!mesh) mesh = new Mesh();
        int count = Flares.Count;
        var (vertices, cells, sizes) = (new Vector3[4 * count], new Vector2[4 * count], new Vector2[4 * count]);
        var rayPositions = new Vector2[4 * count];
        int[] indices = new int[6 * count];
        float cellSize = 1f / Math.Max(1, SliceCount);
        for (int i = 0; i < count; i++)
        {
            var flare = Flares[i];
            var cell = new Vector2(flare.uvIndex % Math.Max(1, SliceCount), flare.uvIndex / Math.Max(1, SliceCount)) * cellSize;
            for (int k = 0; k < 4; k++)
            {
                float x = k is 1 or 2 ? 1 : -1, y = k >= 2 ? 1 : -1;
                vertices[(4 * i) + k] = new Vector3(x, y, 0);
                cells[(4 * i) + k] = cell + new Vector2(x > 0 ? cellSize : 0, y > 0 ? 0 : cellSize);
                rayPositions[(4 * i) + k] = new Vector2(flare.RayPosition, flare.AutoRotate ? -1 : MathF.Abs(flare.Rotation));
                sizes[(4 * i) + k] = flare.Size;
            }

            ReadOnlySpan<int> square = [4 * i, (4 * i) + 1, (4 * i) + 2, (4 * i) + 2, (4 * i) + 3, 4 * i];
            square.CopyTo(indices.AsSpan(6 * i));
        }

        mesh!.Name = $"LensFlare ({GameObject.Name})";
        mesh.Vertices = vertices;
        mesh.Uvs = cells;
        mesh.SetUvs(1, rayPositions);
        mesh.SetUvs(2, sizes);
        mesh.SetTriangles(indices);
        mesh.Bounds = new Bounds(-new Vector3(OcclusionRadius), new Vector3(OcclusionRadius));
        appliedLight = null;
        UpdateColors();
    }

    protected override void OnAdded()
    {
        m_Light = m_Light.OrNull() ?? GetComponent<Light>();
        m_MeshRenderer = m_MeshRenderer.OrNull() ?? GameObject.GetOrAddComponent<MeshRenderer>();
        m_MeshRenderer!.ShadowCasting = ShadowCasting.Off;
    }

    protected override void OnEnable()
    {
        UpdateGeometry();
        m_MeshRenderer!.Mesh = mesh;
        if (m_Mat) m_MeshRenderer.SharedMaterial = m_Mat;
    }

    protected override void OnLateFrame()
    {
        // Low quality levels have no copy of the depth.
        m_MeshRenderer!.Enabled = Quality.Current.HasReflections;
        if (!m_Light || Camera.Main.OrNull() is not { } eye) return;
        Transform.Position = eye.Transform.Position - (m_Light!.Transform.Forward * Distance);
        UpdateColors();
        if (!m_Mat) return;
        m_Mat!.SetVector(positionId, new Vector4(Transform.Position, OcclusionRadius));
        m_Mat.SetVector(fadeId, new Vector4(NearFadeStartDistance, NearFadeEndDistance, FarFadeStartDistance, FarFadeEndDistance));
    }

    protected override void Release()
    {
        base.Release();
        DestroyNow(mesh);
    }

    /// <summary>Updates the vertex colours when the light's colour has changed.</summary>
    private void UpdateColors()
    {
        var light = m_Light ? m_Light!.Color * m_Light.Intensity : Color.White;
        if (light == appliedLight) return;
        appliedLight = light;
        if (colors.Length != 4 * Flares.Count) colors = new Color32[4 * Flares.Count];
        for (int i = 0; i < colors.Length; i++) colors[i] = (Color32)(Flares[i / 4].MultiplyByLightColor ? Flares[i / 4].Color * light : Flares[i / 4].Color);
        mesh!.Colors = colors;
    }
}
