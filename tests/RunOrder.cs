using Xunit.Sdk;
using Xunit.v3;

// The scene, the game loop and the graphics device belong to one thread, and so does everything that uses them.
[assembly: Parallelization(Mode = ParallelMode.None)]
[assembly: TestCollectionOrderer(typeof(Velmora.Tests.RunOrder))]
[assembly: TestClassOrderer(typeof(Velmora.Tests.RunOrder))]
[assembly: TestMethodOrderer(typeof(Velmora.Tests.RunOrder))]
[assembly: TestCaseOrderer(typeof(Velmora.Tests.RunOrder))]

namespace Velmora.Tests;

/// <summary>Runs all tests in the order of their names, so that tests which depend on each other behave the same on every machine.</summary>
internal sealed class RunOrder : ITestCollectionOrderer, ITestClassOrderer, ITestMethodOrderer, ITestCaseOrderer
{
    public IReadOnlyCollection<T> OrderTestCollections<T>(IReadOnlyCollection<T> testCollections) where T : ITestCollection =>
        [.. testCollections.OrderBy(static collection => collection.TestCollectionDisplayName, StringComparer.Ordinal)];

    public IReadOnlyCollection<T?> OrderTestClasses<T>(IReadOnlyCollection<T?> testClasses) where T : ITestClass =>
        [.. testClasses.OrderBy(static type => type?.TestClassName, StringComparer.Ordinal)];

    public IReadOnlyCollection<T?> OrderTestMethods<T>(IReadOnlyCollection<T?> testMethods) where T : ITestMethod =>
        [.. testMethods.OrderBy(static method => method?.MethodName, StringComparer.Ordinal)];

    public IReadOnlyCollection<T> OrderTestCases<T>(IReadOnlyCollection<T> testCases) where T : ITestCase =>
        [.. testCases.OrderBy(static test => test.TestCaseDisplayName, StringComparer.Ordinal)];
}
