using System.Collections;
using Engine.Graphics;
using Engine.Rendering;

namespace KX;

/// <summary>The wind over a field of flowers: steady waves, and now and then a gust that crosses it from end to end.</summary>
public sealed class FlowerSeaHelper : Behaviour
{
    private static readonly PropertyId waveId = "_WaveParams";
    private static readonly PropertyId windId = "_WindParams";
    private static readonly PropertyId gustId = "_SpecalWindParams";

    /// <summary>The direction that the wind comes from, as a fraction of a full turn: 0 is north, 0.25 east.</summary>
    public float windDirection;
    public float windForce = 0.12f;
    public float windSpeed = 3;

    /// <summary>The number of waves per metre, in the direction of the wind.</summary>
    public float waveXScale = 0.08f;

    /// <summary>The components y, z and w of the shader global "_WaveParams"; x is <see cref="waveXScale"/>.</summary>
    public Vector4 waveParams;

    public float specalWindForce = 1.2f;

    /// <summary>The length of a gust in metres.</summary>
    public float specalWindLength = 20;

    /// <summary>The speed of a gust in m/s.</summary>
    public float specalWindSpeed = 1;

    /// <summary>The minimum time between two gusts, in seconds.</summary>
    public float specalWindDurationMin = 3;

    /// <summary>The maximum time between two gusts, in seconds.</summary>
    public float specalWindDurationMax = 5;

    /// <summary>The bounds of the flower field in the world.</summary>
    private Bounds bound = Bounds.Empty;
    private float specalWindEnd;
    private float? specalWindPosition;
    private bool isSpecalWindWaiting;

    /// <summary>The direction that the wind comes from, as a unit vector of x and z.</summary>
    private Vector2 WindOrigin
    {
        get
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * windDirection);
            return new Vector2(sin, cos);
        }
    }

    protected override void OnFirstFrame()
    {
        var renderers = new List<MeshRenderer>();
        GetComponentsInChildren(renderers);
        foreach (var renderer in renderers) bound = bound.Include(renderer.Bounds);
    }

    protected override void OnFrame()
    {
        ShaderGlobals.SetVector(waveId, waveParams with { X = waveXScale });
        ShaderGlobals.SetVector(windId, new Vector4(WindOrigin, windForce, windSpeed));
        if (!isSpecalWindWaiting && specalWindPosition is null) StartRoutine(WaitForGust());
        if (specalWindPosition is not { } position) return;

        position -= specalWindSpeed * Time.DeltaTime;
        ShaderGlobals.SetVector(gustId, new Vector4(position - specalWindLength, position, specalWindForce, 0));
        specalWindPosition = position < specalWindEnd ? null : position;
    }

    protected override void OnDisable()
    {
        StopRoutines();
        (isSpecalWindWaiting, specalWindPosition) = (false, null);
        foreach (var id in (ReadOnlySpan<PropertyId>)[waveId, windId, gustId]) ShaderGlobals.SetVector(id, default);
    }

    private IEnumerator WaitForGust()
    {
        isSpecalWindWaiting = true;
        yield return new WaitSeconds(SharedRandom.Range(specalWindDurationMin, specalWindDurationMax));
        isSpecalWindWaiting = false;
        if (bound.IsEmpty) yield break;

        // The gust starts outside the field, on the side that the wind comes from.
        var (from, middle, extents) = (WindOrigin, bound.Center, bound.Extents);
        float place = (middle.X * from.X) + (middle.Z * from.Y), reach = (extents.X * MathF.Abs(from.X)) + (extents.Z * MathF.Abs(from.Y));
        (specalWindEnd, specalWindPosition) = (place - reach, place + reach + specalWindLength);
    }
}
