using Packer.Packing;

namespace GameServer;

/// <summary>Collects the validation errors of a configuration file, so that all are reported at once.</summary>
internal sealed class ConfigErrors(string file)
{
    private readonly List<string> lines = [];

    /// <summary>Adds a validation error of the configuration file.</summary>
    /// <param name="place">The path within the file, such as "creatures.creeper.spawnPoints".</param>
    public void Add(string place, string message) => lines.Add($"{file}: {place}: {message}");

    /// <summary>Adds an error for each unknown name, and suggests a similar known one, if any.</summary>
    /// <param name="kind">What the names refer to, such as "skill", for the message.</param>
    public void CheckNames(string place, IEnumerable<string> names, string kind, IReadOnlyCollection<string> known)
    {
        foreach (string name in names)
            if (!known.Contains(name)) Add(place, $"there is no {kind} {name}{NearestName.Hint(name, known)}");
    }

    /// <summary>Adds an error for each id that is used twice, or is 0, which means "none" in messages.</summary>
    /// <param name="all">The ids with their paths within the file.</param>
    public void CheckIds(IEnumerable<(string Place, uint Id)> all)
    {
        foreach (var (place, _) in all.Where(static one => one.Id == 0)) Add($"{place}.id", "0 is not a valid id.");
        foreach (var same in all.GroupBy(static one => one.Id))
            foreach (var (place, id) in same.Skip(1)) Add($"{place}.id", $"{id} is already the id of {same.First().Place}.");
    }

    public void CheckSpot(string place, float[] spot)
    {
        if (spot.Length != 2) Add(place, $"a position is [x, z], not {spot.Length} numbers.");
    }

    /// <exception cref="InvalidDataException">There are errors.</exception>
    public void ThrowIfAny()
    {
        if (lines.Count > 0) throw new InvalidDataException(string.Join('\n', lines));
    }
}
