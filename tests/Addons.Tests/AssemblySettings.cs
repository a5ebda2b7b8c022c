// The scene, the loop and the drawing device belong to one thread, and so does everything that uses them.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]
