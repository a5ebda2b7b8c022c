using BenchmarkDotNet.Running;

// Benchmarks are built once more, in a place of their own where there is no patcher.
Environment.SetEnvironmentVariable("Weave", "false");
BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args);
