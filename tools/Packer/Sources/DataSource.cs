using System.Text.Json;
using Engine.Animation;
using Engine.Assets.Kinds;
using Engine.Audio;
using KX.Game;

namespace Packer.Sources;

/// <summary>Data assets: { "type": "SmokeEffectData", and its values }, or a recipe that generates one.</summary>
internal class DataSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".asset"];

    public override IReadOnlyList<string> Kinds => ["data"];

    public override void Pack(Source source)
    {
        var json = source.ReadJson();
        if (json.TryGetProperty("recipe", out _))
        {
            if (source.Make(json, typeof(DataAsset)) is { } made) source.Add(source.Name, made);
            return;
        }

        if (FindType(json, source) is not { } type) return;
        int known = source.ErrorCount;
        var values = new SourceValues(source).ReadMembers(json, type, "type");
        if (source.ErrorCount == known) Check(values, json, source);
        var asset = new AssetWriter();
        DataAssetKind.Write(type, values, asset);
        source.Add(source.Name, "data", asset, StoredTypeNames.Of(type));
    }

    /// <summary>Returns the class of a file's values; null for a recipe, and for an unknown class, which is reported.</summary>
    public Type? FindType(Source source) => source.ReadJson() is var json && json.TryGetProperty("recipe", out _) ? null : FindType(json, source);

    /// <summary>Checks the values of a file, once all of them could be read.</summary>
    protected virtual void Check(Dictionary<StoredMember, object?> values, JsonElement json, Source source)
    {
        foreach (var events in values.Values.OfType<List<SoundEvent>>()) source.RecordSounds(events);
    }

    protected virtual Type? FindType(JsonElement json, Source source)
    {
        if (json.TryGetProperty("type", out var name)) return source.FindType(name.ToString(), typeof(DataAsset));
        source.Report("it needs a \"type\": the class of its values.");
        return null;
    }
}

/// <summary>Animator controllers: parameters, layers and their states.</summary>
internal sealed class ControllerSource : DataSource
{
    public override IReadOnlyList<string> Extensions => [".controller"];

    protected override Type FindType(JsonElement json, Source source) => typeof(AnimatorController);

    protected override void Check(Dictionary<StoredMember, object?> values, JsonElement json, Source source)
    {
        var controller = new AnimatorController();
        foreach (var (member, value) in values) member.SetValue(controller, value);
        foreach (string error in ControllerCheck.FindErrors(controller)) source.Report(error);

        foreach (var (layer, layerJson) in controller.Layers.Zip(ListIn(json, "layers")))
            foreach (var (state, stateJson) in layer.States.Zip(ListIn(layerJson, "states")))
                if (state.SpeedBy == SkillStates.SpeedParameter && stateJson.TryGetProperty("clip", out var clip)) CheckSkill(state.Name, clip, source);
    }

    private static IEnumerable<JsonElement> ListIn(JsonElement json, string name) => json.TryGetProperty(name, out var list) ? list.EnumerateArray() : [];

    /// <summary>Reports the animation events of a skill that would never be raised, because the game skips the start of its clip.</summary>
    private static void CheckSkill(string name, JsonElement json, Source source)
    {
        // References to other files are placeholders without events, so their clips have to be read here.
        var clip = json.ValueKind == JsonValueKind.Object ? (AnimationClip?)source.Make(json, typeof(AnimationClip))
            : json.GetString() is { } path && SourceKinds.Find(path) is ClipSource && source.Open(path) is { } file ? ClipSource.Read(file) : null;
        if (!clip) return;
        float start = clip!.Length * SkillStates.Start;
        foreach (var skipped in clip.Events.Where(skipped => skipped.Time < start))
            source.Report(FormattableString.Invariant($"{name}: skills skip the first {start:0.###} s of this clip, and so its event {skipped.Method} at {skipped.Time:0.###} s."));
    }
}
