namespace Nimbrel.Vantkit;

/// <summary>The library of the account kit: operations called by name, with asynchronous answers.</summary>
public interface IVantkitAdapter
{
    /// <summary>
    /// Calls an operation by its name. Arguments are strings, integers, booleans and floating-point numbers; the result is a string, a
    /// boolean or null. Most operations return null here, and answer later through the callback of <see cref="setHostCallback"/>.
    /// </summary>
    object? Call(string export, params object?[] arguments);

    /// <summary>
    /// Sets the callback for answers. It gets an id of <see cref="VantkitMethodNameID"/> and a JSON object, on any thread. It returns the text
    /// that the kit asks for, or an empty string.
    /// </summary>
    void setHostCallback(Func<int, string, string> callback);
}
