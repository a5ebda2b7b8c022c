using Engine.Graphics;
using Engine.Rendering;
using KX.Const;
using KX.Utility;

namespace CustomPipeline;

/// <summary>Computes screen-space reflections (SSR) on still water at the profile's height, from the frame rendered so far.</summary>
internal sealed class PlaneSSRPass : ScriptablePass
{
    private const int GroupSize = 8;

    /// <summary>The maximum distance by which ripples shift the reflection, as fractions of the image size.</summary>
    private static readonly Vector2 maxDistortion = new(0.02f, 0.05f);

    private static readonly PropertyId reflectionId = "pssrReflectTex";
    private static readonly PropertyId surfaceId = "_PlaneSSRHeight";
    private static readonly PropertyId directionId = "_CameraDirection";
    private static readonly PropertyId depthId = KeywordStrings.CameraDepthTexture;

    // The names of the values and textures in the compute program that finds the reflections.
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
    private static readonly PropertyId firstId = "FirstPixel";
    private static readonly PropertyId blurredId = "BlurTexture";
    private static readonly PropertyId resultId = "Result";

    private RenderTargetHandle rawReflection = new("pssrReflectTexBlur");
    private RenderTargetHandle reflection = new("pssrReflectTex");

    /// <summary>The empty reflection, for cameras without SSR.</summary>
    /// <remarks>It has the format of a real one, or drivers would recompile the water's shader in the middle of the game.</remarks>
    private Texture2D? emptyReflection;
    private GraphicsBuffer? nearestHits;
    private ComputeProgram? program;
    private bool isMissingLogged;
    private int clear, main, blur;

    public override void Excute(RenderContext context, ref ContextStatus status)
    {
        if (reflection.isActive) ClearReflection();
        if (status.effectSetting is not { planeSSREnable: true } profile || !Quality.Current.HasReflections) return;
        if (!status.copyDepth || renderer.camera.Transform.Position.Y <= profile.planeHeightOfPSSR) return;
        var water = status.cullingResults.FindLevel(LayerMask.Of(LayerDefine.LAYER_WATER), profile.planeHeightOfPSSR);
        if (water.Width <= 0 || !LoadProgram(profile)) return;

        float scale = RVRenderPipeline.asset!.OpaqueTextureDawnSample;
        var whole = renderer.ImageDescription;
        int width = Math.Max(1, (int)(whole.Width * scale)), height = Math.Max(1, (int)(whole.Height * scale));
        Allocate(width, height);
        SetValues(program!, profile, width, height);
        water = Rect.FromMinMax(Vector2.Max(water.Min - maxDistortion, Vector2.Zero), Vector2.Min(water.Max + maxDistortion, Vector2.One));
        var reflectedPart = ReflectedPart(water);
        Dispatch(clear, water);
        // The nearest hits first, then their colours: otherwise points behind each other would flicker.
        cmd.SetComputeFloat(program!, stepId, profile.fixZFight ? 0 : 100);
        Dispatch(main, reflectedPart);
        if (profile.fixZFight)
        {
            cmd.SetComputeFloat(program!, stepId, 1);
            Dispatch(main, reflectedPart);
        }

        cmd.SetComputeTexture(program!, blurredId, rawReflection.Identifier);
        cmd.SetComputeTexture(program!, resultId, reflection.Identifier);
        Dispatch(blur, water);
        cmd.SetGlobalTexture(reflectionId, reflection.Identifier);
        cmd.SetGlobalFloat(surfaceId, profile.planeHeightOfPSSR);
        rawReflection.ReleaseTemporaryRT(cmd);

        void Dispatch(int kernel, Rect part)
        {
            var (first, end) = (part.Min * new Vector2(width, height), part.Max * new Vector2(width, height));
            cmd.SetComputeVector(program!, firstId, new Vector4((int)first.X, (int)first.Y, 0, 0));
            cmd.Dispatch(program!, kernel, GroupsFor(end.X - (int)first.X), GroupsFor(end.Y - (int)first.Y), 1);
        }
    }

    public override void FrameCleanup()
    {
        if (reflection.isActive) ClearReflection();
        rawReflection.ReleaseTemporaryRT(cmd);
    }

    public override void Dispose()
    {
        EngineObject.DestroyNow(nearestHits);
        EngineObject.DestroyNow(emptyReflection);
    }

    /// <summary>Releases the reflection texture, and sets an empty one for shaders.</summary>
    private void ClearReflection()
    {
        reflection.ReleaseTemporaryRT(cmd);
        cmd.SetGlobalTexture(reflectionId, emptyReflection = emptyReflection.OrNull() ?? new Texture2D(3, 3, TextureFormat.Rgba16F) { Wrap = TextureWrap.Clamp });
    }

    private static int GroupsFor(float pixels) => (int)MathF.Ceiling(pixels / GroupSize);

    /// <summary>Returns the part of the image (0 to 1) that the water can reflect: at most everything above its lower edge.</summary>
    /// <param name="water">The part of the image that shows water.</param>
    private Rect ReflectedPart(Rect water)
    {
        bool looksDown = renderer.camera.Transform.Forward.Y <= 0;
        // Seen from above, water in the right half of the image reflects nothing to its left, and vice versa.
        return Rect.FromMinMax(new Vector2(looksDown && water.X > 0.5f ? water.X : 0, water.Y), new Vector2(looksDown && water.XMax < 0.5f ? water.XMax : 1, 1));
    }

    private bool LoadProgram(RVPipelineEffectProfile profile)
    {
        if (program == profile.pssrComputeShader && program) return true;
        program = profile.pssrComputeShader;
        if (!program)
        {
            if (!isMissingLogged) GameLog.LogError("丢失水面SSR的computeShader!,请选中资源reimport一下！材质名称pssrComputeShader");
            isMissingLogged = true;
            return false;
        }

        (clear, main, blur) = (program!.FindKernel("CSClear"), program.FindKernel("CSMain"), program.FindKernel("CSBlur"));
        return true;
    }

    private void Allocate(int width, int height)
    {
        // Half floats: 8 bits would lose dark colours.
        var description = new RenderTextureDescription(width, height, TextureFormat.Rgba16F) { RandomWrite = true };
        rawReflection.GetTemporaryRT(cmd, description, TextureFilter.Bilinear);
        reflection.GetTemporaryRT(cmd, description, TextureFilter.Bilinear);
        if (nearestHits && nearestHits!.Count == width * height) return;
        EngineObject.DestroyNow(nearestHits);
        nearestHits = new GraphicsBuffer(width * height, sizeof(uint));
    }

    private void SetValues(ComputeProgram program, RVPipelineEffectProfile profile, int width, int height)
    {
        var camera = renderer.camera;
        cmd.SetComputeVector(program, backgroundId, (Vector4)profile.bgColorOfPSSR.ToLinear());
        cmd.SetComputeBuffer(program, nearestId, nearestHits!);
        cmd.SetComputeTexture(program, foundId, rawReflection.Identifier);
        cmd.SetComputeTexture(program, inputId, depthId);
        // The full-size image: half way between its pixels, one bilinear sample reads four.
        cmd.SetComputeTexture(program, colorId, renderer.colorTarget.Identifier);
        cmd.SetComputeFloat(program, widthId, width);
        cmd.SetComputeFloat(program, heightId, height);
        cmd.SetComputeFloat(program, waterId, profile.planeHeightOfPSSR);
        cmd.SetComputeVector(program, eyeId, new Vector4(camera.Transform.Position, 1));
        cmd.SetComputeVector(program, directionId, new Vector4(camera.Transform.Forward, 0));
        cmd.SetComputeMatrix(program, viewProjectionId, camera.ViewMatrix * camera.ProjectionMatrix);
    }
}
