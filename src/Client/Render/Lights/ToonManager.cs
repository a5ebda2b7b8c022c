using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Shader globals for toon shading: colours of characters and scenes, and the player's last positions, which bend plants.</summary>
public class ToonManager : Behaviour
{
    private const int TrailLength = 5;

    /// <summary>Movements of the player up to this distance, in metres, are ignored.</summary>
    private const float MinStep = 0.01f;

    private static readonly PropertyId playerEffectId = "_PlayerEffect";
    private static readonly PropertyId playerTrailId = "_PlayerTrail";

    private static readonly SceneShaderGlobals<ToonManager> scenes = new(new ToonManager { AmbientIntensity = 0 }, static scene => scene.Publish());

    public static ToonManager? Instance => scenes.Last;

    public Color AmbientColor = Color.White;
    public float AmbientIntensity = 0.3f;
    public Color CharacterLightSideAmbientColor = Color.White;
    public Color CharacterDarkSideAmbientColor = Color.White;
    public Color SceneLightSideAmbientColor = Color.White;
    public Color SceneDarkSideAmbientColor = Color.White;
    public Color CharacterHeightFogColor = Color.White;
    public float CharacterHeightFogThreshold;
    public float CharacterHeightFogFearther = 0.1f;
    public float CharacterHeightFogIntensity;
    public Color SceneHightFogColor = Color.White;
    public float SceneHeightFogThreshold;
    public float SceneHeightFogFearther = 0.1f;
    public float SceneHeightFogIntensity;

    /// <summary>The rotation of the light that replaces the sun on characters, in degrees.</summary>
    public Vector3 CharacterLightDir;

    /// <summary>
    /// The player's transform, whose last positions bend plants. If it was never set, shaders use the global _MainPlayerPosition instead.
    /// </summary>
    public Transform? playerPos;

    /// <summary>Seconds between two stored positions of the player, which bend plants.</summary>
    public float updateInterval = 0.05f;

    private readonly Vector4[] trail = new Vector4[TrailLength];
    private Vector4 playerEffect;
    private Vector3 lastPosition;
    private float countdown = 1;

    protected override void OnEnable()
    {
        scenes.Add(this);
        if (Camera.Main.OrNull() is { } camera) camera.DepthPictures |= DepthPictures.Depth;
    }

    protected override void OnFrame()
    {
        if (playerPos.OrNull() is not { } player) return;
        if (Vector3.Distance(player.Position, lastPosition) > MinStep) lastPosition = player.Position;
        trail[0] = playerEffect = new Vector4(lastPosition, (float)Time.TimeSinceLevelLoad);
        countdown -= Time.DeltaTime;
        if (countdown <= 0)
        {
            countdown = updateInterval;
            Array.Copy(trail, 0, trail, 1, TrailLength - 1);
        }

        if (Instance == this) PublishPlayer();
    }

    protected override void OnDisable() => scenes.Remove(this);

    private void Publish()
    {
        PublishColors();
        PublishPlayer();
    }

    private void PublishPlayer()
    {
        ShaderGlobals.SetVector(playerEffectId, playerEffect);
        ShaderGlobals.SetVectors(playerTrailId, trail);
    }

    private void PublishColors()
    {
        ShaderGlobals.SetColor("_AmbientColor", AmbientColor);
        ShaderGlobals.SetFloat("_AmbientIntensity", AmbientIntensity);
        ShaderGlobals.SetColor("_CharacterLightSideAmbientColor", CharacterLightSideAmbientColor);
        ShaderGlobals.SetColor("_CharacterDarkSideAmbientColor", CharacterDarkSideAmbientColor);
        ShaderGlobals.SetColor("_SceneLightSideAmbientColor", SceneLightSideAmbientColor);
        ShaderGlobals.SetColor("_SceneDarkSideAmbientColor", SceneDarkSideAmbientColor);
        ShaderGlobals.SetColor("_CharacterHeightFogColor", CharacterHeightFogColor);
        ShaderGlobals.SetFloat("_CharacterHeightFogThreshold", CharacterHeightFogThreshold);
        ShaderGlobals.SetFloat("_CharacterHeightFogFearther", CharacterHeightFogFearther);
        ShaderGlobals.SetFloat("_CharacterHeightFogIntensity", CharacterHeightFogIntensity);
        ShaderGlobals.SetColor("_SceneHightFogColor", SceneHightFogColor);
        ShaderGlobals.SetFloat("_SceneHeightFogThreshold", SceneHeightFogThreshold);
        ShaderGlobals.SetFloat("_SceneHeightFogFearther", SceneHeightFogFearther);
        ShaderGlobals.SetFloat("_SceneHeightFogIntensity", SceneHeightFogIntensity);
        // Without an instance, characters are lit by the sun.
        ShaderGlobals.SetVector("_CharacterLightDir", !Instance ? default : new Vector4(Vector3.Transform(-Vector3.UnitZ, Mathx.Euler(CharacterLightDir)), 0));
    }
}
