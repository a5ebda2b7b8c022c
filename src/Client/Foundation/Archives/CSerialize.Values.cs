/*
 * Moves single values and arrays between variables and arFile, which does the actual encoding.
 * Compound values are split into their parts, and the order of the parts is the format, so the
 * Read and Write of a type must be changed together. Read and Write don't look at the archive's
 * mode; the ReadWrite methods do, and pick one of the two, so that a record can list its fields
 * once for loading and saving.
 */
namespace Framework;

// The value types of the binary archive, with methods to read, to write, and to do either by the archive's mode.
public sealed partial class CSerialize
{
    // ---- Reading: numbers past the end of the data keep their value ------------------------------------------

    public void Read<T>(ref T value) where T : unmanaged, INumber<T> => arFile.ReadInt(ref value);

    /// <summary>
    /// The generic overload takes only types that implement INumber. Since bool and the engine's
    /// structs aren't numbers, they have overloads of their own.
    /// </summary>
    public void Read(ref bool value) => arFile.ReadInt(ref value);

    public void Read(ref Color32 value) => arFile.ReadInt(ref value);

    public void Read(ref string value) => arFile.ReadString(ref value);

    /// <summary>
    /// The parts are read one by one into the caller's variable. If the data ends after X, then Y
    /// and Z keep what they held before.
    /// </summary>
    public void Read(ref Vector3 value)
    {
        arFile.ReadInt(ref value.X);
        arFile.ReadInt(ref value.Y);
        arFile.ReadInt(ref value.Z);
    }

    public void Read(ref Quaternion value)
    {
        arFile.ReadInt(ref value.X);
        arFile.ReadInt(ref value.Y);
        arFile.ReadInt(ref value.Z);
        arFile.ReadInt(ref value.W);
    }

    public void Read(ref Rect value)
    {
        // Arguments are evaluated from left to right, which gives the stored order: X, Y, XMax,
        // YMax. A part missing at the end of the data becomes 0 here, the default of ReadFloat,
        // and doesn't keep its old value as in a Vector3.
        var min = new Vector2(ReadFloat(), ReadFloat());
        value = Rect.FromMinMax(min, new Vector2(ReadFloat(), ReadFloat()));
    }

    public void Read(ref Bounds value)
    {
        // The corners start at zero and replace the old value as a whole, so a corner missing from
        // the data is read as zero.
        Vector3 min = default, max = default;
        Read(ref min);
        Read(ref max);
        value = new Bounds(min, max);
    }

    public void Read<T>(ref T[]? value) where T : unmanaged, INumber<T> => arFile.ReadIntArray(ref value);

    public void Read(ref string[]? value) => arFile.ReadIntArray(ref value);

    public void Read(ref Vector3[]? value) => arFile.ReadIntArray(ref value);

    public void Read(ref Color32[]? value) => arFile.ReadIntArray(ref value);

    public void ReadStringUTF8(ref string value, int nLen) => arFile.ReadStringUTF8(ref value, nLen);

    public void ReadStringUTF32(ref string value, int nLen) => arFile.ReadStringUTF32(ref value, nLen);

    public void ReadArray(ref byte[]? value, int nLen) => arFile.ReadArray(ref value, nLen);

    /// <summary>
    /// This and the next methods return the default once the data has ended: ReadByte(5) then gives
    /// 5. A caller can thus choose what a value means that shorter data lacks.
    /// </summary>
    public byte ReadByte(byte yDef = 0) => ReadOr(yDef);

    public short ReadInt16(short nDef = 0) => ReadOr(nDef);

    public int ReadInt32(int nDef = 0) => ReadOr(nDef);

    public float ReadFloat(float fDef = 0) => ReadOr(fDef);

    public bool ReadBool(bool bDef = false)
    {
        // The parameter serves as the variable to read into, so it still holds the default if
        // nothing is left to read. ReadOr does the same, but takes numbers only.
        Read(ref bDef);
        return bDef;
    }

    /// <summary>Reads a string; an empty one if the data ends before it. The default is never returned.</summary>
    public string ReadString(string szDef = "")
    {
        Read(ref szDef);
        return szDef;
    }

    // ---- Writing ---------------------------------------------------------------------------------------------

    public void Write<T>(T value) where T : unmanaged, INumber<T> => arFile.WriteInt(value);

    public void Write(bool value) => arFile.WriteInt(value);

    public void Write(Color32 value) => arFile.WriteInt(value);

    public void Write(string? value) => arFile.WriteString(value);

    public void Write(Vector3 value)
    {
        arFile.WriteInt(value.X);
        arFile.WriteInt(value.Y);
        arFile.WriteInt(value.Z);
    }

    public void Write(Quaternion value)
    {
        arFile.WriteInt(value.X);
        arFile.WriteInt(value.Y);
        arFile.WriteInt(value.Z);
        arFile.WriteInt(value.W);
    }

    /// <summary>
    /// Stores two corners, not a corner and a size: a rectangle at (1, 2) that is 3 wide and 4 high
    /// is written as 1, 2, 4, 6. Read relies on this when it calls FromMinMax.
    /// </summary>
    public void Write(Rect value)
    {
        arFile.WriteInt(value.X);
        arFile.WriteInt(value.Y);
        arFile.WriteInt(value.XMax);
        arFile.WriteInt(value.YMax);
    }

    /// <summary>
    /// Min goes first, as Read expects; each corner is written as three numbers.
    /// </summary>
    public void Write(Bounds value)
    {
        Write(value.Min);
        Write(value.Max);
    }

    public void Write<T>(T[]? value) where T : unmanaged, INumber<T> => arFile.WriteIntArray(value);

    public void Write(string[]? value) => arFile.WriteIntArray(value);

    public void Write(Vector3[]? value) => arFile.WriteIntArray(value);

    public void Write(Color32[]? value) => arFile.WriteIntArray(value);

    public void WriteStringUTF8(string? value, int nSize) => arFile.WriteStringUTF8(value, nSize);

    public void WriteStringUTF32(string? value, int nSize) => arFile.WriteStringUTF32(value, nSize);

    public void WriteArray(byte[]? value, int nLen) => arFile.WriteArray(value, nLen);

    public void PushTextString(string? value) => arFile.PushTextString(value);

    public void PushTextString(byte[]? value) => arFile.PushTextString(value);

    // ---- Read or write, by mode. One method per type: to share the branch would take delegates, which cost more than the values ----

    public void ReadWriteValue(ref byte value) => Exchange(ref value);

    /// <summary>
    /// An argument passed by ref must have exactly the type of the parameter. An enum, for example,
    /// has to go through a local variable of one of these number types and be assigned back after
    /// loading.
    /// </summary>
    public void ReadWriteValue(ref short value) => Exchange(ref value);

    public void ReadWriteValue(ref ushort value) => Exchange(ref value);

    public void ReadWriteValue(ref int value) => Exchange(ref value);

    public void ReadWriteValue(ref uint value) => Exchange(ref value);

    public void ReadWriteValue(ref long value) => Exchange(ref value);

    public void ReadWriteValue(ref ulong value) => Exchange(ref value);

    public void ReadWriteValue(ref float value) => Exchange(ref value);

    public void ReadWriteValue(ref double value) => Exchange(ref value);

    /// <summary>
    /// This type and those below can't go through Exchange, which takes numbers only, so each
    /// repeats the branch.
    /// </summary>
    public void ReadWriteValue(ref bool value) { if (IsLoading()) Read(ref value); else Write(value); }
    public void ReadWriteValue(ref Color32 value) { if (IsLoading()) Read(ref value); else Write(value); }
    public void ReadWriteValue(ref string value) { if (IsLoading()) Read(ref value); else Write(value); }
    public void ReadWriteValue(ref Vector3 value) { if (IsLoading()) Read(ref value); else Write(value); }
    public void ReadWriteValue(ref Quaternion value) { if (IsLoading()) Read(ref value); else Write(value); }
    public void ReadWriteValue(ref Rect value) { if (IsLoading()) Read(ref value); else Write(value); }
    public void ReadWriteValue(ref Bounds value) { if (IsLoading()) Read(ref value); else Write(value); }
    /// <summary>
    /// The array is passed by ref because loading can put another array in the variable; saving
    /// only passes on the reference.
    /// </summary>
    public void ReadWriteValue<T>(ref T[]? value) where T : unmanaged, INumber<T> { if (IsLoading()) Read(ref value); else Write(value); }
    public void ReadWriteValue(ref string[]? value) { if (IsLoading()) Read(ref value); else Write(value); }
    public void ReadWriteValue(ref Vector3[]? value) { if (IsLoading()) Read(ref value); else Write(value); }
    public void ReadWriteValue(ref Color32[]? value) { if (IsLoading()) Read(ref value); else Write(value); }
    /// <summary>
    /// The same nSize goes to the reading and the writing side, so a record must pass the same
    /// number when it loads as when it saved.
    /// </summary>
    public void ReadWriteStringUTF32(ref string value, int nSize) { if (IsLoading()) ReadStringUTF32(ref value, nSize); else WriteStringUTF32(value, nSize); }
    public void ReadWriteArray(ref byte[]? value, int nSize) { if (IsLoading()) ReadArray(ref value, nSize); else WriteArray(value, nSize); }

    /// <summary>
    /// Works on its own copy of the default, which Read overwrites only if there is data left.
    /// </summary>
    private T ReadOr<T>(T value) where T : unmanaged, INumber<T>
    {
        Read(ref value);
        return value;
    }

    /// <summary>
    /// The constraint matches that of the generic Read and Write, so both calls resolve to them for
    /// every number type above.
    /// </summary>
    private void Exchange<T>(ref T value) where T : unmanaged, INumber<T> { if (IsLoading()) Read(ref value); else Write(value); }
}
