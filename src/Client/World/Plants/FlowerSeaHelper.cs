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

    /// <summary>Where the wind comes from, as a part of a full turn: 0 is the north.</summary>
    public float windDirection;
    public float windForce = 0.12f;
    public float windSpeed = 3;

    /// <summary>Waves on a metre.</summary>
    public float waveXScale = 0.08f;

    /// <summary>Goes to the shader behind them; its first number is not used.</summary>
    public Vector4 waveParams;

    public float specalWindForce = 1.2f;

    /// <summary>How deep the gust is, and how many metres it goes in a second.</summary>
    public float specalWindLength = 20;
    public float specalWindSpeed = 1;

    /// <summary>The seconds from one gust to the next, at least and at most.</summary>
    public float specalWindDurationMin = 3;
    public float specalWindDurationMax = 5;

    /// <summary>The field.</summary>
    private Bounds bound = Bounds.Empty;
    private float specalWindEnd;
    private float? specalWindPosition;
    private bool isSpecalWindWaiting;

    /// <summary>From where the wind comes, in x and z.</summary>
    private Vector2 From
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
        ShaderGlobals.SetVector(windId, new Vector4(From, windForce, windSpeed));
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

        // It begins beyond the end that the wind reaches first.
        var (from, middle, extents) = (From, bound.Center, bound.Extents);
        float place = (middle.X * from.X) + (middle.Z * from.Y), reach = (extents.X * MathF.Abs(from.X)) + (extents.Z * MathF.Abs(from.Y));
        (specalWindEnd, specalWindPosition) = (place - reach, place + reach + specalWindLength);
    }
}
