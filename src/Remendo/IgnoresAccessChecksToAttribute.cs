namespace System.Runtime.CompilerServices;

/// <summary>Gives an assembly access to the internal and private members of another one. The runtime recognises it by this name.</summary>
[AttributeUsage(AttributeTargets.Assembly, AllowMultiple = true)]
internal sealed class IgnoresAccessChecksToAttribute(string assemblyName) : Attribute
{
    public string AssemblyName { get; } = assemblyName;
}
