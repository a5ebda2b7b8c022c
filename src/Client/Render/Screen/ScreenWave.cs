using Engine.Graphics;

namespace KX.Game;

/// <summary>Sends one wave through the picture whenever it is switched on, and switches itself off after it.</summary>
public class ScreenWave : PictureEffect
{
    private static readonly PropertyId strengthId = "_WaveStr";
    private static readonly PropertyId waveId = "_WaveTex";
    private static readonly PropertyId timeId = "_WaveTime";
    private static readonly PropertyId blurId = "_BlurTex";

    public static ScreenWave? Instance { get; private set; }

    /// <summary>In seconds.</summary>
    public float timeDuration = 1;

    /// <summary>How strong the wave is at each second.</summary>
    public AnimationCurve waveStr = AnimationCurve.Linear(0, 1, 1, 0);

    /// <summary>The way that the wave bends the picture, from its middle to its end; without one it is a ring.</summary>
    public Texture? waveTexture;

    /// <summary>Where the picture gets blurred; without one, nowhere.</summary>
    public Texture? blurTexture;

    private GlobalImageEffectFrameWork? frameWork;
    private float time;

    /// <summary>Gets ready, and waits to be switched on.</summary>
    public void Init(CustomRenderTarget renderTarget, GlobalImageEffectFrameWork frameWork)
    {
        this.frameWork = frameWork;
        Enabled = false;
    }

    protected override void OnAdded() => Instance = this;

    protected override void OnEnable()
    {
        time = 0;
        KeepPicture(true);
    }

    protected override void OnFrame()
    {
        time += Time.DeltaTime;
        if (time >= timeDuration) Enabled = false;
    }

    protected override void OnDisable() => KeepPicture(false);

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

    private void KeepPicture(bool wanted)
    {
        if (frameWork) frameWork!.renderToTexute = wanted;
    }
}
