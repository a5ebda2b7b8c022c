using Engine.Graphics;

namespace Framework;

/// <summary>A material property that a <see cref="CustomPlayEffects"/> animates.</summary>
public abstract class CustomPlayEffectsMateriaItem
{
    /// <summary>The name of the shader property.</summary>
    public string name = "";
    public bool appointInitValue;

    /// <summary>Whether this shader property is animated.</summary>
    public bool isOpen;

    protected PropertyId Key { get; private set; }

    /// <summary>The text that is appended to <see cref="name"/> to get the shader property.</summary>
    protected virtual string Suffix => "";

    /// <summary>Called at each start of the timeline, but not at its repetitions.</summary>
    public virtual void Start() => Key = name + Suffix;

    /// <summary>Writes the value for the current time into a material block.</summary>
    /// <param name="time">The progress of the current run, from 0 to 1.</param>
    /// <param name="allTime">The progress of all runs: 1 at the end of the first run, 2 at the end of the second.</param>
    public abstract void SetValue(MaterialBlock block, float time, float allTime);
}

[Record]
public sealed class CustomPlayEffectsMaterialFloat : CustomPlayEffectsMateriaItem
{
    public float init;
    public AnimationCurve values = new();

    public override void SetValue(MaterialBlock block, float time, float allTime) => block.SetFloat(Key, init + values.Evaluate(allTime));
}

[Record]
public sealed class CustomPlayEffectsMaterialRange : CustomPlayEffectsMateriaItem
{
    public float init;
    public AnimationCurve values = new();

    /// <summary>The minimum (x) and the maximum (y) to which the animated value is clamped.</summary>
    public Vector2 limit;

    public override void SetValue(MaterialBlock block, float time, float allTime) =>
        block.SetFloat(Key, MathF.Max(limit.X, MathF.Min(limit.Y, init + values.Evaluate(allTime))));
}

[Record]
public sealed class CustomPlayEffectsMaterialVector : CustomPlayEffectsMateriaItem
{
    public Vector4 init;
    public AnimationCurve valuesX = new();
    public AnimationCurve valuesY = new();
    public AnimationCurve valuesZ = new();
    public AnimationCurve valuesW = new();

    public override void SetValue(MaterialBlock block, float time, float allTime) =>
        block.SetVector(Key, init + new Vector4(valuesX.Evaluate(allTime), valuesY.Evaluate(allTime), valuesZ.Evaluate(allTime), valuesW.Evaluate(allTime)));
}

[Record]
public sealed class CustomPlayEffectsMaterialColor : CustomPlayEffectsMateriaItem
{
    public Color init = Color.White;
    public Gradient values = new();

    public override void SetValue(MaterialBlock block, float time, float allTime) => block.SetColor(Key, init * values.Evaluate(time));
}

/// <summary>Animates the tiling and the offset of a texture.</summary>
[Record]
public sealed class CustomPlayEffectsMaterialTexture : CustomPlayEffectsMateriaItem
{
    public Vector2 offsetInit;
    public AnimationCurve offsetValuesX = new();
    public AnimationCurve offsetValuesY = new();
    public Vector2 tilingInit = Vector2.One;
    public AnimationCurve tilingValuesX = AnimationCurve.Constant(1);
    public AnimationCurve tilingValuesY = AnimationCurve.Constant(1);

    /// <summary>The minimum (x) and maximum (y) of a random offset, chosen for each axis when the timeline starts.</summary>
    public Vector2 randomOffsetInit;

    private Vector2 start;

    protected override string Suffix => "_ST";

    public override void Start()
    {
        base.Start();
        start = new Vector2(SharedRandom.Range(randomOffsetInit.X, randomOffsetInit.Y), SharedRandom.Range(randomOffsetInit.X, randomOffsetInit.Y));
    }

    public override void SetValue(MaterialBlock block, float time, float allTime)
    {
        var tiling = tilingInit * new Vector2(tilingValuesX.Evaluate(allTime), tilingValuesY.Evaluate(allTime));
        var offset = start + offsetInit + new Vector2(offsetValuesX.Evaluate(allTime), offsetValuesY.Evaluate(allTime));
        block.SetVector(Key, new Vector4(tiling, offset.X, offset.Y));
    }
}

/// <summary>The type of a shader property. "Assignment" stands for a fixed value, which is not animated.</summary>
public enum PropType
{
    Color = 0,
    Vector = 1,
    Float = 2,
    Range = 3,
    Texture = 4,
    ColorAssignment = 10,
    VectorAssignment = 11,
    FloatAssignment = 12,
    RangeAssignment = 13,
}

[Record]
public sealed class CustomPlayEffectsConfigItem
{
    public string name = "";
    public string displayName = "";
    public PropType propType;
    public Vector2 rangeLimit = Vector2.UnitY;
}

/// <summary>Lists the properties of a shader that content tools offer for animation. The client doesn't read it.</summary>
public sealed class CustomPlayEffectsConfigScriptableObject : DataAsset
{
    public Shader? shader;
    public CustomPlayEffectsConfigItem[] items = [];
}
