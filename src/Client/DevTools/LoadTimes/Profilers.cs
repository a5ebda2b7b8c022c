using System.Collections;
using System.Text.RegularExpressions;
using Engine.Animation;
using Engine.Graphics;
using Engine.Rendering.Particles;
using Framework;
using KX.Game;
using Scripting;

namespace KX.Profiler;

/// <summary>Measures how long static models take to load.</summary>
public sealed class ModelProfiler : BaseProfiler;

/// <summary>
/// Measures the load times of effects, their numbers of particle systems and animation components, and the memory of all particle systems,
/// textures and animation clips that exist in the program.
/// </summary>
public sealed class EffectProfiler : BaseProfiler
{
    protected override IEnumerable<object> Figures() =>
    [
        Count<ParticleSystem>(), Count<Animator>() + Count<ClipPlayer>(), Memory<ParticleSystem>(), Memory<Texture>(), Memory<AnimationClip>(),
    ];

    private int Count<T>() where T : Component
    {
        var found = new List<T>();
        gameObject.OrNull()?.GetComponentsInChildren(found);
        return found.Count;
    }

    private static string Memory<T>() where T : EngineObject
    {
        var found = new List<T>();
        LiveObjects.Collect(found);
        return Megabytes(found.Sum(static one => one.MemoryEstimate));
    }
}

/// <summary>Measures how long creatures take to load, with the loader that the game uses for them.</summary>
public sealed partial class SimpleModelProfiler : BaseProfiler
{
    private readonly LuaState lua = new();
    private SimpleModelLoader? loader;
    private int number;

    /// <summary>Only reads the model's number from the path, and returns null: <see cref="SetUp"/> loads the model.</summary>
    protected override BaseRequest? Load(string path)
    {
        number = int.TryParse(Number().Match(path).ValueSpan, out int found) ? found : 0;
        return null;
    }

    protected override IEnumerator SetUp()
    {
        gameObject = new GameObject("Simple");
        gameObject.Transform.Position = Stage;
        var figure = new ModelContext(gameObject);
        loader = new SimpleModelLoader(figure);
        if (lua.DoString($"return {{ modelId = {number} }}") is [LuaTable table]) loader.OnModelChanged(ModelDescription.Read(table));
        while (!figure.Queue.IsAllTaskFinished()) yield return null;
    }

    protected override void TakeDown()
    {
        loader?.OnDestroy();
        loader = null;
    }

    [GeneratedRegex(@"\d+")]
    private static partial Regex Number();
}

/// <summary>Measures how long scenes take to load, and the memory that the program uses while they are loaded.</summary>
public sealed class LevelProfiler : BaseProfiler
{
    private const string OwnScene = "profiler";

    protected override BaseRequest? Load(string path)
    {
        string name = Path.GetFileNameWithoutExtension(path);
        return name == OwnScene ? null : CustomProfilerManager.resManager!.LoadLevel(name);
    }

    protected override IEnumerator? SetUp() => null;

    protected override IEnumerable<object> Figures() =>
    [
        Megabytes(MemoryUse.ProcessReserved), Megabytes(MemoryUse.Process), Megabytes(MemoryUse.ProcessReserved - MemoryUse.Process), Megabytes(MemoryUse.Managed),
    ];
}
