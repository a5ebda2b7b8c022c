namespace Nimbrel.Vantkit;

/// <summary>The account kit as its library offers it: operations called by name, and answers that come later.</summary>
public interface IVantkitAdapter
{
    /// <summary>
    /// Calls an operation. Arguments are texts, whole numbers, flags and real numbers; the answer is a text, a flag or null.
    /// Most operations answer nothing here, but later through the callback.
    /// </summary>
    object? Call(string export, params object?[] arguments);

    /// <summary>Takes who gets the answers: an id of <see cref="VantkitMethodNameID"/> and a JSON object. They may come on any thread.</summary>
    void setHostCallback(Func<int, string, string> callback);
}
