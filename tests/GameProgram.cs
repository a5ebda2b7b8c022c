using System.Reflection;

namespace Velmora.Tests;

/// <summary>The built program that players start.</summary>
internal static class GameProgram
{
    /// <summary>The program's file name without an extension.</summary>
    public static string Name { get; } = typeof(GameProgram).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().Single(static entry => entry.Key == nameof(GameProgram)).Value!;
}
