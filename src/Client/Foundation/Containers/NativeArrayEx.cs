namespace KX.Utility;

/// <summary>Grows and shrinks arrays that are refilled every frame.</summary>
public static class NativeArrayEx
{
    /// <summary>Makes an array longer. What comes new is zero.</summary>
    public static void Resize<T>(ref T[] array, int newSize)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(newSize, array.Length);
        Array.Resize(ref array, newSize);
    }

    /// <summary>Closes the gap of an element with the last one. The caller counts one less, whether anything had to move or not.</summary>
    public static bool RemoveAtSwapBack<T>(Span<T> array, int index, int length)
    {
        if (index >= length - 1) return false;
        array[index] = array[length - 1];
        return true;
    }
}
