using System.Text.RegularExpressions;

namespace KX.Profiler;

/// <summary>The kinds of resources that are measured, each in its own way.</summary>
public enum RES_TYPE
{
    RT_EFFECT = 0,
    RT_MODEL = 1,
    RT_SIMPLE_MODEL = 2,
    RT_ANIM_MODEL = 3,
    RT_LEVEL = 4,
}

/// <summary>A group of resources that a run measures one after the other.</summary>
[Record]
public sealed record ProfilerData
{
    public string name { get; set; } = "";

    public RES_TYPE type { get; set; }

    /// <summary>Finds the bundles of the group by their paths.</summary>
    public string pattern { get; set; } = "";

    /// <summary>The file that gets a line for each of them.</summary>
    public string log { get; set; } = "";

    /// <summary>Milliseconds for which each stays to be looked at.</summary>
    public int interval { get; set; } = 3000;

    /// <summary>Whether the run measures them at all.</summary>
    public bool value { get; set; } = true;

    /// <summary>Whether a whole field of copies is set up.</summary>
    public bool press { get; set; }

    public bool IsMath(string path) => Regex.IsMatch(path, pattern);
}

/// <summary>Brings the groups into the scene "profiler", and with them whoever measures.</summary>
public sealed class ProfilerInit : Behaviour
{
    [Stored] public ProfilerData[] data { get; set; } = [];

    protected override void OnAdded() => GameObject.AddComponent<ProfilerStart>().Data = data;
}
