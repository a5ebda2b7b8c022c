/*
 * Update derives the time vectors from the engine's clocks, keeps them in static fields and sends
 * them at once through Write. Write can send the same stored values again through a command
 * buffer, so Update must have run before it; until then the vectors are zero. The two colours are
 * not stored: only Update sets them.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Sets the shader globals for the time, and for the colours of environment reflections and subtractive shadows.</summary>
internal static class FrameConstants
{
    private static readonly PropertyId timeId = "_Time";
    private static readonly PropertyId sinTimeId = "_SinTime";
    private static readonly PropertyId cosTimeId = "_CosTime";
    private static readonly PropertyId deltaTimeId = "_DeltaTime";
    private static readonly PropertyId parametersId = "_TimeParameters";
    private static readonly PropertyId environmentId = "_GlossyEnvironmentColor";
    private static readonly PropertyId subtractiveId = "_SubtractiveShadowColor";

    private static Vector4 time, sinTime, cosTime, deltaTime, parameters;

    /// <summary>Sets all these shader globals for this frame.</summary>
    public static void Update()
    {
        // Kept as a double so that sines and cosines are rounded to float only after they are
        // calculated. A large time rounded first would make them jerky.
        double now = Time.GameTime;
        // The minimum keeps the reciprocals below finite when no time passes: a step of 0 counts
        // as 0.00001, with a reciprocal of 100000.
        float t = Time.ShaderTime, step = MathF.Max(Time.DeltaTime, 1e-5f), smooth = MathF.Max(Time.SmoothDeltaTime, 1e-5f);
        time = new Vector4(t * 0.05f, t, t * 2, t * 3);
        sinTime = new Vector4((float)Math.Sin(now / 8), (float)Math.Sin(now / 4), (float)Math.Sin(now / 2), (float)Math.Sin(now));
        cosTime = new Vector4((float)Math.Cos(now / 8), (float)Math.Cos(now / 4), (float)Math.Cos(now / 2), (float)Math.Cos(now));
        deltaTime = new Vector4(step, 1 / step, smooth, 1 / smooth);
        // Y and Z repeat the sine and cosine of the undivided time, so sinTime and cosTime must be
        // set first.
        parameters = new Vector4(t, sinTime.W, cosTime.W, 0);
        Write(null);

        var settings = RenderSettings.Current;
        ShaderGlobals.SetVector(environmentId, settings.AmbientEquator.ToLinear() * (settings.AmbientIntensity * settings.ReflectionIntensity));
        ShaderGlobals.SetVector(subtractiveId, settings.SubtractiveShadowColor.ToLinear());
    }

    /// <summary>Sets the time globals: when the command buffer is executed or, without one, at once.</summary>
    public static void Write(CommandBuffer? cmd)
    {
        Write(cmd, timeId, time);
        Write(cmd, sinTimeId, sinTime);
        Write(cmd, cosTimeId, cosTime);
        Write(cmd, deltaTimeId, deltaTime);
        Write(cmd, parametersId, parameters);
    }

    private static void Write(CommandBuffer? cmd, PropertyId id, Vector4 value)
    {
        if (cmd is null) ShaderGlobals.SetVector(id, value);
        else cmd.SetGlobalVector(id, value);
    }
}
