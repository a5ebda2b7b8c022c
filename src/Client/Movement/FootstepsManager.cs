using Engine.Graphics;
using Engine.Rendering.Particles;
using KX.Core;
using Scripting;

namespace KX.Manager;

/// <summary>Finds the material of the ground, with its footstep sounds and effects.</summary>
[Exposed]
public class FootstepsManager : View
{
    public const string OCEAN_MAT = "ocean";

    /// <summary>The material of the ground outside of the map set by <see cref="InitSceneInfo"/>, and where the map has an unknown colour.</summary>
    private const string NoMaterial = "null";

    private const string videoEventFormat = "event:/Fx/Character/CharacterFootSteps/{0}";

    private static readonly Dictionary<string, Color> colorDic = new()
    {
        ["grass"] = new(0, 1, 0),
        ["stone"] = new(1, 0, 0),
        ["sand"] = new(1, 0.92f, 0.016f),
        ["snow"] = new(0, 1, 1),
        [OCEAN_MAT] = new(0, 0, 1),
        ["wood"] = new(1, 0, 1),
        ["slate"] = new(1, 1, 1),
        [NoMaterial] = new(0, 0, 0),
    };

    private static readonly Dictionary<int, string> color2MaterialDic = colorDic.ToDictionary(static pair => Quantize(pair.Value), static pair => pair.Key);

    private readonly Dictionary<string, Footsteps> footstepsDic = [];

    /// <summary>The effects by the paths of their prefabs. All entities share the particle system of an effect.</summary>
    private readonly Dictionary<string, ParticleSystem?> effects = [];

    private Texture2D? tex;
    private Vector2 minCoor, maxCoor;
    private string? curFootstepSound;

    [Exposed] public bool bInitFootsteps { get; set; }

    /// <summary>Adds or replaces the footstep sounds and effects of ground materials.</summary>
    /// <param name="table">
    /// A table for each material, with "surfaceMaterial", "footLeftEffect", "footRightEffect" and "soundEffect", the value of the sound's
    /// parameter "Surface".
    /// </param>
    /// <param name="videoName">The kind of footsteps, such as boots or hooves.</param>
    [Exposed]
    public void InitFootstepsInfo(LuaTable table, string videoName)
    {
        foreach (var (_, value) in table.Pairs())
        {
            if (value is not LuaTable entry) continue;
            string material = entry.Get("surfaceMaterial", "");
            footstepsDic[material] = new Footsteps
            {
                material = material,
                leftFx = entry.Get("footLeftEffect", ""),
                rightFx = entry.Get("footRightEffect", ""),
                surface = entry.Get("soundEffect", 0f),
                sound = string.Format(videoEventFormat, videoName),
            };
        }

        bInitFootsteps = true;
    }

    /// <summary>Sets the ground materials of a scene. A null table removes them.</summary>
    /// <param name="table">The corners "min" and "max" of the texture's area in the world, each as x, y, z.</param>
    /// <param name="texture">A map of the scene from above, in which each material has its colour.</param>
    [Exposed]
    public void InitSceneInfo(LuaTable? table, Texture2D? texture)
    {
        tex = table is null ? null : texture;
        if (table is not null) (minCoor, maxCoor) = (Corner(table, "min"), Corner(table, "max"));
    }

    [Exposed] public void SetCurFootstepSound(string sound) => curFootstepSound = string.Format(videoEventFormat, sound);

    /// <summary>Returns the sound and effects of footsteps at a world position; null when its material has none.</summary>
    public virtual Footsteps? getFootstepInfo(float x, float z)
    {
        if (!footstepsDic.TryGetValue(GetMaterial(x, z) ?? NoMaterial, out var found)) return null;
        if (curFootstepSound is not null) found.sound = curFootstepSound;
        return found;
    }

    /// <summary>Shows the effect of a footstep at a world position: emits the bursts of its particle system.</summary>
    /// <param name="path">The path of the effect's prefab; empty for none.</param>
    internal void ShowEffect(string path, Vector3 place)
    {
        if (path.Length == 0) return;
        if (!effects.TryGetValue(path, out var effect) || effect is { IsDestroyed: true })
            effect = effects[path] = Facade.GetManager<ResourcesManager>().SpawnGameObject("footstep effect", path).OrNull()?.GetComponent<ParticleSystem>();
        if (!effect) return;
        PlayedContent.Add("", path);
        effect!.Transform.Position = place;
        foreach (var burst in effect.Bursts) effect.Emit(burst.Count);
    }

    public string? GetMaterial(float x, float z)
    {
        if (!tex || x < minCoor.X || x >= maxCoor.X || z < minCoor.Y || z >= maxCoor.Y) return null;
        var pixel = (new Vector2(x, z) - minCoor) / (maxCoor - minCoor) * new Vector2(tex.Width, tex.Height);
        return color2MaterialDic.GetValueOrDefault(Quantize(tex.GetPixel((int)MathF.Round(pixel.X), (int)MathF.Round(pixel.Y))));
    }

    /// <summary>Quantizes a colour, so that similar colours have the same code.</summary>
    private static int Quantize(Color color) => (LevelOf(color.R) * 9) + (LevelOf(color.G) * 3) + LevelOf(color.B);

    private static int LevelOf(float value) => value < 0.25f ? 0 : value < 0.75f ? 1 : 2;

    private static Vector2 Corner(LuaTable table, string key)
    {
        using var corner = table.Get<LuaTable>(key);
        return corner is null ? default : new Vector2(corner.Get(1, 0f), corner.Get(3, 0f));
    }
}
