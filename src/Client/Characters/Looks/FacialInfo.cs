using Engine.Graphics;
using Framework;
using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Game;

/// <summary>A face that a player has customized, as its Lua table describes it.</summary>
/// <remarks>Two mask textures define where colours apply. Each of their red, green and blue channels has a colour of its own.</remarks>
internal sealed class FacialInfo : IDisposable
{
    private const string _FACIAL_ON = "_FACIAL_ON";

    private readonly BaseRequest?[] masks = new BaseRequest?[2];
    private readonly Color[] colors = new Color[6];

    public FacialInfo(LuaTable data)
    {
        IsActive = true;
        EyeColor = data.Get("eyeColor", Color.Clear);
        foreach (var (name, weight) in data.Get<LuaTable>("morphs")?.Pairs() ?? [])
            if (weight is IConvertible) Morphs[$"{name}"] = Convert.ToSingle(weight);
        for (int i = 0; i < masks.Length; i++) masks[i] = Load(data.Get("mask" + i, ""));
        for (int i = 0; i < colors.Length; i++) colors[i] = data.Get($"mask{ChannelNameOf(i)}Color", Color.Clear);
    }

    private FacialInfo()
    {
    }

    private FacialInfo(FacialInfo other)
    {
        (IsActive, EyeColor, Morphs) = (other.IsActive, other.EyeColor, new Dictionary<string, float>(other.Morphs));
        other.colors.CopyTo(colors, 0);
        for (int i = 0; i < masks.Length; i++) masks[i] = Load(other.masks[i]?.path ?? "");
    }

    public static FacialInfo None { get; } = new();

    public bool IsActive { get; }

    /// <summary>The weights of blend shapes by their names, in percent. Missing ones are 0.</summary>
    public Dictionary<string, float> Morphs { get; } = [];

    public Color EyeColor { get; }

    public void Paint(Material face)
    {
        face.SetKeyword(_FACIAL_ON, true);
        for (int i = 0; i < masks.Length; i++) face.SetTexture("_FacialMask" + i, masks[i]?.asset as Texture);
        for (int i = 0; i < colors.Length; i++) face.SetColor($"_FacialMask{ChannelNameOf(i)}Color", colors[i]);
    }

    public void Dispose()
    {
        foreach (var mask in masks) mask?.Dispose();
    }

    public FacialInfo Clone() => new(this);

    /// <summary>Returns the name of the mask channel for a colour, such as "0R" for red in the first mask texture.</summary>
    /// <param name="color">The index of the colour, from 0 to 5.</param>
    private static string ChannelNameOf(int color) => $"{color / 3}{"RGB"[color % 3]}";

    private static BaseRequest? Load(string path) => path.Length == 0 ? null : Facade.GetManager<ResourcesManager>().LoadAsset(path);
}
