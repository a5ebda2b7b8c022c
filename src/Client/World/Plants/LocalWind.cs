using Engine.Graphics;

namespace KX;

/// <summary>
/// Stores the recent path of the hero in a texture of the surrounding ground, so that plants bend under the hero's feet and rise again.
/// </summary>
/// <remarks>The texture covers a square of the terrain and repeats, so that it never has to move.</remarks>
public sealed class LocalWind : Behaviour
{
    /// <summary>The side of the square of ground that the texture of bent plants covers, in metres.</summary>
    public const int BLOCK_SIZE = 30;

    private const int Pixels = 256;

    /// <summary>The speed above which the hero bends plants, in m/s.</summary>
    private const float MinSpeed = 0.3f;

    /// <summary>The bending strength (initially 1) lost per second after the hero stops, and the time that bent plants take to rise.</summary>
    private const float DecayPerSecond = 1.2f, RecoverySeconds = 6;

    private static readonly PropertyId playerId = "_MainPlayerPosition";
    private static readonly PropertyId directionId = "_LocalWindDirection";
    private static readonly PropertyId centerId = "_LocalWindCenter";
    private static readonly PropertyId textureId = "_WindTexture";
    private static readonly PropertyId risingId = "_Rising";

    /// <summary>Updates the texture of bent plants: the first pass lets plants rise, the second one bends them under the hero.</summary>
    public Material? windUpdateMaterial;

    private UpdatingTexture? windTexture;
    private Vector3 lastPlayerPos;
    private Vector4 lastWindDirection;
    private float recoveryTime;

    /// <summary>The rise of bent plants that is not in the texture yet, in steps of 1/255. The texture stores only whole steps.</summary>
    private float pendingRise;

    public static LocalWind? Instance { get; private set; }

    protected override void OnEnable()
    {
        Instance = this;
        if (!windUpdateMaterial || !GraphicsDevice.IsReady) return;
        if (!windTexture)
        {
            windTexture = new UpdatingTexture(new RenderTextureDescription(Pixels, Pixels, TextureFormat.Rgba8), windUpdateMaterial!) { Name = "Local Wind Texture" };
            windTexture.Initialize(Color.Clear);
        }

        ShaderGlobals.SetTexture(textureId, windTexture.Texture);
    }

    protected override void OnDisable()
    {
        if (ReferenceEquals(Instance, this)) Instance = null;
        ShaderGlobals.SetTexture(textureId, null);
    }

    protected override void OnLateFrame()
    {
        if (!windTexture) return;
        var place = ShaderGlobals.GetVector(playerId).AsVector3();
        var origin = new Vector3(MathF.Floor(place.X / BLOCK_SIZE), 0, MathF.Floor(place.Z / BLOCK_SIZE)) * BLOCK_SIZE;
        ShaderGlobals.SetVector(centerId, new Vector4(origin, 0));

        var movement = place - lastPlayerPos;
        lastPlayerPos = place;
        if (movement.Length() > MinSpeed * Time.DeltaTime) (lastWindDirection, recoveryTime) = (new Vector4(Vector3.Normalize(movement), 1), RecoverySeconds + 0.1f);
        else lastWindDirection.W = MathF.Max(0, lastWindDirection.W - (DecayPerSecond * Time.DeltaTime));

        // Once all plants have risen, nothing changes until the hero moves again.
        if ((recoveryTime -= Time.DeltaTime) <= 0) return;
        windTexture!.Material.SetVector(directionId, new Vector4((lastWindDirection.AsVector3() * 0.5f) + new Vector3(0.5f), lastWindDirection.W));
        pendingRise += Time.DeltaTime * byte.MaxValue / RecoverySeconds;
        windTexture.Material.SetFloat(risingId, MathF.Floor(pendingRise) / byte.MaxValue);
        pendingRise -= MathF.Floor(pendingRise);
        var at = (place - origin) / BLOCK_SIZE;
        windTexture.Zones.Clear();
        windTexture.Zones.Add(new UpdateZone(new Vector2(0.5f), Vector2.One));
        windTexture.Zones.Add(new UpdateZone(new Vector2(at.X, 1 - at.Z), new Vector2(1f / BLOCK_SIZE), Pass: 1));
        windTexture.Update();
        ShaderGlobals.SetTexture(textureId, windTexture.Texture);
    }

    protected override void Release()
    {
        base.Release();
        DestroyNow(windTexture);
    }
}
