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

    /// <summary>Removes an element by moving the last one to its index. Returns false if it was the last one, so that nothing moves.</summary>
    /// <param name="length">The number of elements in use. The caller reduces it afterwards, whatever the result.</param>
    public static bool RemoveAtSwapBack<T>(Span<T> array, int index, int length)
    {
        if (index >= length - 1) return false;
        array[index] = array[length - 1];
        return true;
    }
}
