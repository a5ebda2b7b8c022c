using Engine.Graphics;
using Engine.Rendering;
using KX.Const;
using KX.Utility;

namespace CustomPipeline;

/// <summary>Finds out for still water what it mirrors of the picture that is already there.</summary>
internal sealed class PlaneSSRPass : ScriptablePass
{
    private const int GroupSize = 8;

    private static readonly PropertyId reflectionId = "pssrReflectTex";
    private static readonly PropertyId surfaceId = "_PlaneSSRHeight";
    private static readonly PropertyId directionId = "_CameraDirection";
    private static readonly PropertyId opaqueId = KeywordStrings.CameraOpaqueTexture;
    private static readonly PropertyId depthId = KeywordStrings.CameraDepthTexture;

    // What the program calls its values.
    private static readonly PropertyId backgroundId = "bgColorOfPSSR";
    private static readonly PropertyId nearestId = "ReDepthBufferRT";
    private static readonly PropertyId foundId = "ResultBlur";
    private static readonly PropertyId inputId = "inputTexture";
    private static readonly PropertyId colorId = "colorTexture";
    private static readonly PropertyId widthId = "ResultWSize";
    private static readonly PropertyId heightId = "ResultHSize";
    private static readonly PropertyId waterId = "WaterHeight";
    private static readonly PropertyId eyeId = "cmrPos";
    private static readonly PropertyId viewProjectionId = "ViewProjection";
    private static readonly PropertyId stepId = "fixZFight";
    private static readonly PropertyId blurredId = "BlurTexture";
    private static readonly PropertyId resultId = "Result";

    /// <summary>False once a profile turned out to lack the program.</summary>
    private static bool supported = true;

    private RenderTargetHandle found = new("pssrReflectTexBlur");
    private RenderTargetHandle reflection = new("pssrReflectTex");
    private GraphicsBuffer? nearest;
    private ComputeProgram? program;
    private int clear, main, blur;

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        if (reflection.isActive) Forget();
        if (!supported || status.effectSetting is not { planeSSREnable: true } profile || !Quality.Current.HasMirrors) return;
        if (!status.copyColorRt || !status.copyDepth || !IsInView(status, profile.planeHeightOfPSSR)) return;
        if (!Prepare(profile)) return;

        float scale = RVRenderPipeline.asset!.OpaqueTextureDawnSample;
        var whole = renderer.PictureDescription;
        int width = Math.Max(1, (int)(whole.Width * scale)), height = Math.Max(1, (int)(whole.Height * scale));
        Take(width, height);
        SetValues(program!, profile, width, height);
        int across = (width + GroupSize - 1) / GroupSize, down = (height + GroupSize - 1) / GroupSize;
        cmd.Dispatch(program!, clear, across, down, 1);
        // The nearest hits first, then their colours: otherwise places behind each other would take turns.
        cmd.SetComputeFloat(program!, stepId, profile.fixZFight ? 0 : 100);
        cmd.Dispatch(program!, main, across, down, 1);
        if (profile.fixZFight)
        {
            cmd.SetComputeFloat(program!, stepId, 1);
            cmd.Dispatch(program!, main, across, down, 1);
        }

        cmd.SetComputeTexture(program!, blurredId, found.Identifier);
        cmd.SetComputeTexture(program!, resultId, reflection.Identifier);
        cmd.Dispatch(program!, blur, across, down, 1);
        cmd.SetGlobalTexture(reflectionId, reflection.Identifier);
        cmd.SetGlobalFloat(surfaceId, profile.planeHeightOfPSSR);
        found.ReleaseTemporaryRT(cmd);
    }

    public override void FrameCleanup()
    {
        if (reflection.isActive) Forget();
        found.ReleaseTemporaryRT(cmd);
    }

    public override void Dispose() => EngineObject.DestroyNow(nearest);

    /// <summary>What another camera's water mirrored would be wrong here.</summary>
    private void Forget()
    {
        reflection.ReleaseTemporaryRT(cmd);
        cmd.SetGlobalTexture(reflectionId, RenderTarget.None);
    }

    private bool IsInView(in ContextStatus status, float height) =>
        renderer.camera.Transform.Position.Y > height && status.cullingResults.ShowsLevel(LayerMask.Of(LayerDefine.LAYER_WATER), height);

    private bool Prepare(RVPipelineEffectProfile profile)
    {
        if (program == profile.pssrComputeShader && program) return true;
        program = profile.pssrComputeShader;
        if (!program)
        {
            supported = false;
            GameLog.LogError("丢失水面SSR的computeShader!,请选中资源reimport一下！材质名称pssrComputeShader");
            return false;
        }

        (clear, main, blur) = (program!.FindKernel("CSClear"), program.FindKernel("CSMain"), program.FindKernel("CSBlur"));
        return true;
    }

    private void Take(int width, int height)
    {
        // Half floats: eight bits would lose what is dark.
        var description = new RenderTextureDescription(width, height, TextureFormat.Rgba16F) { RandomWrite = true };
        found.GetTemporaryRT(cmd, description, TextureFilter.Bilinear);
        reflection.GetTemporaryRT(cmd, description, TextureFilter.Bilinear);
        if (nearest && nearest!.Count == width * height) return;
        EngineObject.DestroyNow(nearest);
        nearest = new GraphicsBuffer(width * height, sizeof(uint));
    }

    private void SetValues(ComputeProgram program, RVPipelineEffectProfile profile, int width, int height)
    {
        var camera = renderer.camera;
        cmd.SetComputeVector(program, backgroundId, (Vector4)profile.bgColorOfPSSR.ToLinear());
        cmd.SetComputeBuffer(program, nearestId, nearest!);
        cmd.SetComputeTexture(program, foundId, found.Identifier);
        cmd.SetComputeTexture(program, inputId, depthId);
        cmd.SetComputeTexture(program, colorId, opaqueId);
        cmd.SetComputeFloat(program, widthId, width);
        cmd.SetComputeFloat(program, heightId, height);
        cmd.SetComputeFloat(program, waterId, profile.planeHeightOfPSSR);
        cmd.SetComputeVector(program, eyeId, new Vector4(camera.Transform.Position, 1));
        cmd.SetComputeVector(program, directionId, new Vector4(camera.Transform.Forward, 0));
        cmd.SetComputeMatrix(program, viewProjectionId, camera.ViewMatrix * camera.ProjectionMatrix);
    }
}
