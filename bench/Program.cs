using BenchmarkDotNet.Running;

// The benchmark library builds the project again in a folder of its own, where the patcher for weaving is missing.
Environment.SetEnvironmentVariable("Weave", "false");
BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args);
