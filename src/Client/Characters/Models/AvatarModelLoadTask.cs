using KX.Manager;

namespace KX.Game;

/// <summary>A part of a modular character: a body part, its skeleton, or an object attached to it.</summary>
/// <param name="key">"physique", "body", "head", "arm", "leg", "foot", "shadow", "eyeball" or "HP_team_info".</param>
/// <param name="physiqueId">The id of the skeleton for which it is made.</param>
public sealed record AvatarPart(string key, int physiqueId, int modelId = 0)
{
    public const string Union = "ModEff_union";

    public int intensifyLv { get; init; }

    public int quality { get; init; }

    public int addCount { get; init; }

    public bool isSpecial { get; init; }

    /// <summary>If this describes an effect on the part, the effect's name; otherwise null.</summary>
    public string? effect { get; init; }

    /// <summary>
    /// Whether the character is simplified because there are many players: no further body parts are loaded, and its shadow is a flat quad without
    /// bones.
    /// </summary>
    public bool isInlimitPlayerNum { get; init; }

    public bool isSceneHaveHigh { get; init; }

    public string assetName => (effect, key) switch
    {
        (Union, _) => Union,
        (not null, _) => $"{effect}_{key}_{modelId}",
        (_, "physique") => $"{physiqueId}_skeleton",
        (_, "shadow") => isInlimitPlayerNum ? "limit_shadow" : $"{physiqueId}_shadow",
        _ => $"{physiqueId}_{modelId}_{RenderManager.getResModelKey(key)}",
    };

    public string bundlePath => effect is null ? $"character/{physiqueId}/prefabs/{assetName}.prefab" : $"effect/prefabs/model/{assetName}.prefab";
}

/// <summary>Loads the model of one part of a modular character.</summary>
public sealed class AvatarModelLoadTask(AvatarPart part) : PrefabLoadTask(part.bundlePath, part.assetName, null)
{
    /// <summary>The part of the character to show. May be replaced by one with the same model and other materials.</summary>
    internal AvatarPart Part { get; set; } = part;

    public override string ToString() => $"ModelInfo {{ key={Part.key}, physiqueId={Part.physiqueId}, modelId={Part.modelId} }}";
}
