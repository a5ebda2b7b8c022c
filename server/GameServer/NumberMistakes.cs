using Packer.Packing;

namespace GameServer;

/// <summary>What is wrong in a file of numbers. All of it is told at once.</summary>
internal sealed class NumberMistakes(string file)
{
    private readonly List<string> lines = [];

    /// <param name="place">Where in the file, such as "creatures.creeper.homes".</param>
    public void Add(string place, string message) => lines.Add($"{file}: {place}: {message}");

    /// <summary>Each name has to be one of those that there are.</summary>
    public void CheckNames(string place, IEnumerable<string> names, string kind, IReadOnlyCollection<string> known)
    {
        foreach (string name in names)
            if (!known.Contains(name)) Add(place, $"there is no {kind} {name}{NearestName.Hint(name, known)}");
    }

    /// <summary>Messages name things by their id, and mean nothing by 0: each has its own.</summary>
    /// <param name="all">Each with its place in the file.</param>
    public void CheckIds(IEnumerable<(string Place, uint Id)> all)
    {
        foreach (var (place, _) in all.Where(static one => one.Id == 0)) Add($"{place}.id", "0 stands for nothing.");
        foreach (var same in all.GroupBy(static one => one.Id))
            foreach (var (place, id) in same.Skip(1)) Add($"{place}.id", $"{same.First().Place} has {id}, too.");
    }

    public void CheckSpot(string place, float[] spot)
    {
        if (spot.Length != 2) Add(place, $"a place is [x, z], not {spot.Length} numbers.");
    }

    /// <exception cref="InvalidDataException">Something is wrong.</exception>
    public void ThrowIfAny()
    {
        if (lines.Count > 0) throw new InvalidDataException(string.Join('\n', lines));
    }
}
