using Engine.Graphics;
using Engine.Rendering;

namespace Addons.Ocean;

/// <summary>The surface mesh of the sea. It follows the camera, with a fine grid near it and a coarse one towards the horizon.</summary>
[Exposed]
public sealed class OceanGrid : Behaviour
{
    private const int Cells = 160;

    /// <summary>The surface follows the camera in steps of this length, in metres, so that its vertices don't move in every frame.</summary>
    private const float Step = 2;

    private static readonly PropertyId time = "_OceanTime";
    private static readonly PropertyId waveHeight = "_WaveHeight";
    private static readonly PropertyId deep = "_DeepColor";
    private static readonly PropertyId shallow = "_ShallowColor";
    private static readonly PropertyId blend = "_Blend";
    private static readonly PropertyId surroundings = "_Surroundings";
    private static readonly PropertyId mirror = "_Mirror";
    private static Mesh? surface;

    private OceanRenderer? ocean;
    private OceanMirror? reflection;
    private Material? material;

    [Exposed, Stored] public WaveMode WaveMode { get; set; } = WaveMode.High;

    [Exposed, Stored] public ReflectionQuality Reflection { get; set; }

    /// <summary>Distance from the centre of the surface to each side, in metres.</summary>
    [Exposed, Stored] public float Reach { get; set; } = 1500;

    /// <summary>Moves the object to the water layer. On another one the surface would hide the scene from the reflection camera.</summary>
    protected override void OnAdded() => GameObject.Layer = OceanMirror.WaterLayer;

    protected override void OnEnable()
    {
        var renderer = GameObject.GetOrAddComponent<MeshRenderer>();
        renderer.Enabled = true;
        renderer.ShadowCasting = ShadowCasting.Off;
        renderer.Mesh = surface ? surface : surface = CreateSurface();
        renderer.SharedMaterial = material = material.OrNull() ?? new Material(OceanShader.Get());
    }

    protected override void OnDisable()
    {
        if (GetComponent<MeshRenderer>() is { } renderer) renderer.Enabled = false;
        reflection?.Dispose();
        reflection = null;
    }

    protected override void OnLateFrame()
    {
        // A script may attach the surface to its sea later, or to another one.
        ocean = GetComponentInParent<OceanRenderer>();
        if (!ocean || Camera.Main is not { } eye) return;
        Follow(eye.Transform.Position);
        Dress(material!);
        if (Reflection == ReflectionQuality.Scene)
        {
            reflection ??= new OceanMirror();
            material!.SetTexture(mirror, reflection.Draw(eye, Transform.Position.Y, ocean.TargetResolution));
        }
    }

    protected override void Release()
    {
        base.Release();
        DestroyNow(material);
    }

    private void Follow(Vector3 eye)
    {
        Transform.Position = new Vector3(MathF.Round(eye.X / Step) * Step, ocean!.Transform.Position.Y, MathF.Round(eye.Z / Step) * Step);
        Transform.LocalScale = new Vector3(Reach, 1, Reach);
    }

    private void Dress(Material water)
    {
        water.SetFloat(time, (float)(Time.GameTime % 3600));
        water.SetFloat(waveHeight, ocean!.WaveHeight);
        water.SetColor(deep, ocean.DeepColor);
        water.SetColor(shallow, ocean.ShallowColor);
        water.SetFloat(blend, (float)ocean.BlendMode);
        water.SetTexture(surroundings, ocean.Surroundings);
        water.SetKeyword("WAVES_HIGH", WaveMode == WaveMode.High);
        water.SetKeyword("REFLECTS_SCENE", Reflection == ReflectionQuality.Scene);
        water.SetKeyword("REFLECTS_CUBE", Reflection == ReflectionQuality.CubeMap && ocean.Surroundings);
    }

    /// <summary>Creates a square grid from -1 to 1 whose lines are denser towards the centre.</summary>
    private static Mesh CreateSurface()
    {
        var vertices = new Vector3[(Cells + 1) * (Cells + 1)];
        int[] corners = new int[Cells * Cells * 6];
        for (int z = 0, at = 0; z <= Cells; z++)
            for (int x = 0; x <= Cells; x++) vertices[at++] = new Vector3(Place(x), 0, Place(z));

        for (int z = 0, at = 0; z < Cells; z++)
        {
            for (int x = 0; x < Cells; x++, at += 6)
            {
                int corner = (z * (Cells + 1)) + x, above = corner + Cells + 1;
                ReadOnlySpan<int> cell = [corner, above, corner + 1, corner + 1, above, above + 1];
                cell.CopyTo(corners.AsSpan(at));
            }
        }

        var mesh = new Mesh { Name = "Ocean", Vertices = vertices };
        mesh.SetTriangles(corners);
        return mesh;

        static float Place(int line)
        {
            float part = ((float)line / Cells * 2) - 1;
            return part * part * part;
        }
    }
}
