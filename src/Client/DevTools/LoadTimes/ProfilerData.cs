using System.Text.RegularExpressions;

namespace KX.Profiler;

/// <summary>The types of measured resources. Each has a profiler, except <see cref="RT_ANIM_MODEL"/>: its groups are silently skipped.</summary>
public enum RES_TYPE
{
    RT_EFFECT = 0,
    RT_MODEL = 1,
    RT_SIMPLE_MODEL = 2,
    RT_ANIM_MODEL = 3,
    RT_LEVEL = 4,
}

/// <summary>A group of resources that are measured one after the other.</summary>
[Record]
public sealed record ProfilerData
{
    public string name { get; set; } = "";

    public RES_TYPE type { get; set; }

    /// <summary>The regular expression that selects the group's resources by their asset path, such as "effect/1.prefab".</summary>
    public string pattern { get; set; } = "";

    /// <summary>The name of the result file in the folder for persistent data. It gets a line for each resource.</summary>
    public string log { get; set; } = "";

    /// <summary>The time for which each resource stays visible, in milliseconds.</summary>
    public int interval { get; set; } = 3000;

    /// <summary>Whether to measure this group of resources.</summary>
    public bool value { get; set; } = true;

    /// <summary>Whether a grid of copies is created in addition, as a stress test.</summary>
    public bool press { get; set; }

    public bool IsMath(string path) => Regex.IsMatch(path, pattern);
}

/// <summary>Provides the groups of resources to measure in the scene "profiler", and starts the component that measures them.</summary>
public sealed class ProfilerInit : Behaviour
{
    [Stored] public ProfilerData[] data { get; set; } = [];

    protected override void OnAdded() => GameObject.AddComponent<ProfilerStart>().Data = data;
}
