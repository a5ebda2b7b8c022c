namespace Framework;

/// <summary>Prime numbers for the lengths of hash tables.</summary>
public static class HashPrimeNumbers
{
    private static readonly int[] primeTbl =
    [
        11, 19, 37, 73, 109, 163, 251, 367, 557, 823, 1237, 1861, 2777, 4177, 6247, 9371, 14057, 21089, 31627, 47431, 71143,
        106721, 160073, 240101, 360163, 540217, 810343, 1215497, 1823231, 2734867, 4102283, 6153409, 9230113, 13845163,
    ];

    public static bool TestPrime(int x)
    {
        if ((x & 1) == 0) return x == 2;
        for (int i = 3; (long)i * i <= x; i += 2)
            if (x % i == 0) return false;
        return x > 1;
    }

    /// <summary>Returns the first odd prime from <paramref name="x"/> - 2 on, which can be less than x.</summary>
    public static int CalcPrime(int x)
    {
        for (int candidate = (x & ~1) - 1; candidate < int.MaxValue; candidate += 2)
            if (TestPrime(candidate)) return candidate;
        return x;
    }

    /// <summary>
    /// Returns the smallest prime in <see cref="primeTbl"/> that is at least <paramref name="x"/>; if all are smaller, the result of
    /// <see cref="CalcPrime"/>.
    /// </summary>
    public static int ToPrime(int x)
    {
        int index = primeTbl.AsSpan().BinarySearch(x);
        if (index < 0) index = ~index;
        return index < primeTbl.Length ? primeTbl[index] : CalcPrime(x);
    }
}
