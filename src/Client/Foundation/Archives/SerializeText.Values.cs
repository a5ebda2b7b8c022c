namespace Framework;

// The value types of the text archive, with methods to read, to write, and to do either by the archive's mode.
public sealed partial class SerializeText
{
    // ---- Reading ---------------------------------------------------------------------------------------------

    public void Read(string szName, ref bool tValue) => arFile.ReadValue(szName, ref tValue);

    public void Read(string szName, ref byte tValue) => arFile.ReadValue(szName, ref tValue);

    public void Read(string szName, ref short tValue) => arFile.ReadValue(szName, ref tValue);

    public void Read(string szName, ref int tValue) => arFile.ReadValue(szName, ref tValue);

    public void Read(string szName, ref float tValue) => arFile.ReadValue(szName, ref tValue);

    public void Read(string szName, ref double tValue) => arFile.ReadValue(szName, ref tValue);

    public void Read(string szName, ref Vector3 tValue) => arFile.ReadValue(szName, ref tValue);

    public void Read(string szName, ref Quaternion tValue) => arFile.ReadValue(szName, ref tValue);

    public void Read(string szName, ref Bounds tValue) => arFile.ReadValue(szName, ref tValue);

    public void Read(string szName, ref string tValue) => arFile.ReadValue(szName, ref tValue);

    public void Read(string szName, ref int[] aValue) => arFile.ReadArray(szName, ref aValue);

    // ---- Writing ---------------------------------------------------------------------------------------------

    public void Write(string szName, bool tValue) => arFile.WriteValue(szName, tValue);

    /// <summary>Writes a byte, short or int as an entry with a name.</summary>
    public void Write(string szName, int tValue) => arFile.WriteValue(szName, tValue);

    /// <summary>Writes a uint or long as an entry with a name. The overload for float would lose digits.</summary>
    public void Write(string szName, long tValue) => arFile.WriteValue(szName, tValue);

    public void Write(string szName, float tValue) => arFile.WriteValue(szName, tValue);

    public void Write(string szName, double tValue) => arFile.WriteValue(szName, tValue);

    public void Write(string szName, Vector3 tValue) => arFile.WriteValue(szName, tValue);

    public void Write(string szName, Quaternion tValue) => arFile.WriteValue(szName, tValue);

    public void Write(string szName, Bounds tValue) => arFile.WriteValue(szName, tValue);

    public void Write(string szName, string? tValue) => arFile.WriteValue(szName, tValue);

    public void Write(string szName, int[]? aValue) => arFile.WriteArray(szName, aValue);

    // ---- Read or write, by mode. One method per type: to share the branch would take delegates, which cost more than the values ----

    public void ReadWriteValue(string szName, ref bool tValue) { if (IsLoading()) Read(szName, ref tValue); else Write(szName, tValue); }
    public void ReadWriteValue(string szName, ref byte tValue) { if (IsLoading()) Read(szName, ref tValue); else Write(szName, tValue); }
    public void ReadWriteValue(string szName, ref short tValue) { if (IsLoading()) Read(szName, ref tValue); else Write(szName, tValue); }
    public void ReadWriteValue(string szName, ref int tValue) { if (IsLoading()) Read(szName, ref tValue); else Write(szName, tValue); }
    public void ReadWriteValue(string szName, ref float tValue) { if (IsLoading()) Read(szName, ref tValue); else Write(szName, tValue); }
    public void ReadWriteValue(string szName, ref double tValue) { if (IsLoading()) Read(szName, ref tValue); else Write(szName, tValue); }
    public void ReadWriteValue(string szName, ref Vector3 tValue) { if (IsLoading()) Read(szName, ref tValue); else Write(szName, tValue); }
    public void ReadWriteValue(string szName, ref Quaternion tValue) { if (IsLoading()) Read(szName, ref tValue); else Write(szName, tValue); }
    public void ReadWriteValue(string szName, ref Rect tValue) { if (IsLoading()) arFile.ReadValue(szName, ref tValue); else arFile.WriteValue(szName, tValue); }
    public void ReadWriteValue(string szName, ref Bounds tValue) { if (IsLoading()) Read(szName, ref tValue); else Write(szName, tValue); }
    public void ReadWriteValue(string szName, ref string tValue) { if (IsLoading()) Read(szName, ref tValue); else Write(szName, tValue); }
    public void ReadWriteValue(string szName, ref int[] aValue) { if (IsLoading()) arFile.ReadArray(szName, ref aValue); else arFile.WriteArray(szName, aValue); }
    public void ReadWriteValue(string szName, ref string[] aValue) { if (IsLoading()) arFile.ReadArray(szName, ref aValue); else arFile.WriteArray(szName, aValue); }
}
