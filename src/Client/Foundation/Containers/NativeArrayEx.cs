namespace KX.Utility;

/// <summary>Grows arrays, and removes elements without keeping the order of the others.</summary>
public static class NativeArrayEx
{
    /// <summary>Grows an array. The new elements have the default value. Throws if the new size is smaller.</summary>
    public static void Resize<T>(ref T[] array, int newSize)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(newSize, array.Length);
        Array.Resize(ref array, newSize);
    }

    /// <summary>
    /// Removes an element by moving the last of <paramref name="length"/> elements to its index. Returns false if it is the last itself. The caller
    /// reduces the length in both cases.
    /// </summary>
    public static bool RemoveAtSwapBack<T>(Span<T> array, int index, int length)
    {
        if (index >= length - 1) return false;
        array[index] = array[length - 1];
        return true;
    }
}
