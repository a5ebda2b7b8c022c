using Engine.Graphics;

namespace KX.Game;

/// <summary>Distorts the image by a ring-shaped wave. Starts when the component is enabled, and disables it at the end.</summary>
public class ScreenWave : PictureEffect
{
    private static readonly PropertyId strengthId = "_WaveStr";
    private static readonly PropertyId waveId = "_WaveTex";
    private static readonly PropertyId timeId = "_WaveTime";
    private static readonly PropertyId blurId = "_BlurTex";

    public static ScreenWave? Instance { get; private set; }

    /// <summary>Duration of the wave, in seconds.</summary>
    public float timeDuration = 1;

    /// <summary>The strength of the wave over time, in seconds.</summary>
    public AnimationCurve waveStr = AnimationCurve.Linear(0, 1, 1, 0);

    /// <summary>
    /// A factor on the strength of the wave across its ring: from the edges (left in the texture) to the middle (right). Null for the same factor
    /// everywhere.
    /// </summary>
    public Texture? waveTexture;

    /// <summary>A mask of the areas that the ring also blurs while it passes them; null for none.</summary>
    public Texture? blurTexture;

    private GlobalImageEffectFrameWork? frameWork;
    private float time;

    /// <summary>Disables the effect until it is needed.</summary>
    /// <param name="renderTarget">Not used.</param>
    /// <param name="frameWork">Where the effect requests a copy of the image while it runs.</param>
    public void Init(CustomRenderTarget renderTarget, GlobalImageEffectFrameWork frameWork)
    {
        this.frameWork = frameWork;
        Enabled = false;
    }

    protected override void OnAdded() => Instance = this;

    protected override void OnEnable()
    {
        time = 0;
        frameWork.OrNull()?.RequestCopy(this, isWanted: true);
    }

    protected override void OnFrame()
    {
        time += Time.DeltaTime;
        if (time >= timeDuration) Enabled = false;
    }

    protected override void OnDisable() => frameWork.OrNull()?.RequestCopy(this, isWanted: false);

    protected override void OnDestroy()
    {
        if (Instance == this) Instance = null;
    }

    protected override Shader? FindShader() => Shader.Find("Hidden/ScreenWave");

    protected override void Draw(CommandBuffer commands, RenderTexture source, RenderTexture target, Material own)
    {
        own.SetFloat(strengthId, waveStr.Evaluate(time));
        own.SetFloat(timeId, time / timeDuration);
        own.SetTexture(waveId, waveTexture);
        own.SetTexture(blurId, blurTexture);
        commands.Blit(source, target, own);
    }
}
