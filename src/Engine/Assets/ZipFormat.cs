using System.Buffers.Binary;
using System.Text;

namespace Engine.Assets;

/// <summary>The parts of the zip format that bundles need. So bundles can be opened with any zip program.</summary>
internal static class ZipFormat
{
    private const int EntryHeaderLength = 30;
    private const uint EntryMark = 0x04034B50;
    private const uint DirectoryMark = 0x02014B50;
    private const uint EndMark = 0x06054B50;

    /// <summary>
    /// The date stored for every file: the earliest that the zip format allows. Fixed, so that the same content gives the same file.
    /// </summary>
    private const int Date = (1 << 5) | 1;

    private static readonly uint[] checksumTable = CreateChecksumTable();

    /// <summary>Returns start and length of the data of the first entry, the bundle's index. It must be uncompressed.</summary>
    public static (int Start, int Length) ReadEntryHeader(ReadOnlySpan<byte> file)
    {
        if (file.Length < EntryHeaderLength || BinaryPrimitives.ReadUInt32LittleEndian(file) != EntryMark
            || BinaryPrimitives.ReadUInt16LittleEndian(file[8..]) != 0)
            throw new InvalidDataException("It is not a bundle.");
        int length = BinaryPrimitives.ReadInt32LittleEndian(file[22..]);
        int start = EntryHeaderLength + BinaryPrimitives.ReadUInt16LittleEndian(file[26..]) + BinaryPrimitives.ReadUInt16LittleEndian(file[28..]);
        return length >= 0 ? (start, length) : throw new InvalidDataException("It is damaged.");
    }

    public static int HeaderLengthOf(string name) => EntryHeaderLength + Encoding.UTF8.GetByteCount(name);

    public static void WriteEntry(Stream to, in ZipEntry entry)
    {
        var header = new DataWriter();
        header.Write(EntryMark);
        WriteSharedFields(header, entry);
        header.Write((ushort)0);
        to.Write(header.Written.Span);
        to.Write(Encoding.UTF8.GetBytes(entry.Name));
        to.Write(entry.Packed.Span);
    }

    public static void WriteDirectory(Stream to, IReadOnlyList<ZipEntry> entries)
    {
        long start = to.Position;
        var directory = new DataWriter();
        foreach (var entry in entries)
        {
            directory.Write(DirectoryMark);
            directory.Write((ushort)20);
            WriteSharedFields(directory, entry);
            directory.Write((ushort)0);
            directory.Write(0L);
            directory.Write((ushort)0);
            directory.Write((uint)entry.Start);
            foreach (byte letter in Encoding.UTF8.GetBytes(entry.Name)) directory.Write(letter);
        }

        int length = directory.Length;
        directory.Write(EndMark);
        directory.Write(0);
        directory.Write((ushort)entries.Count);
        directory.Write((ushort)entries.Count);
        directory.Write(length);
        directory.Write((uint)start);
        directory.Write((ushort)0);
        to.Write(directory.Written.Span);
    }

    public static uint Checksum(ReadOnlySpan<byte> bytes)
    {
        uint sum = uint.MaxValue;
        foreach (byte next in bytes) sum = checksumTable[(byte)(sum ^ next)] ^ (sum >> 8);
        return ~sum;
    }

    /// <summary>Writes the fields that a file's own header shares with its header in the zip directory, from the version to the lengths.</summary>
    private static void WriteSharedFields(DataWriter to, in ZipEntry entry)
    {
        // Version, flags (UTF-8 names), method, time, date, checksum, lengths.
        to.Write((ushort)20);
        to.Write((ushort)0x800);
        to.Write((ushort)(entry.Packed.Length == entry.Length ? 0 : 8));
        to.Write((ushort)0);
        to.Write((ushort)Date);
        to.Write(entry.Checksum);
        to.Write(entry.Packed.Length);
        to.Write(entry.Length);
        to.Write((ushort)Encoding.UTF8.GetByteCount(entry.Name));
    }

    private static uint[] CreateChecksumTable()
    {
        var table = new uint[256];
        for (uint i = 0; i < table.Length; i++)
        {
            uint value = i;
            for (int bit = 0; bit < 8; bit++) value = (value & 1) != 0 ? (value >> 1) ^ 0xEDB88320 : value >> 1;
            table[i] = value;
        }

        return table;
    }
}

/// <summary>A file within a zip file.</summary>
/// <param name="Packed">The data; uncompressed if it is as long as <paramref name="Length"/>.</param>
/// <param name="Length">The uncompressed length in bytes.</param>
/// <param name="Checksum">The CRC-32 of the uncompressed data.</param>
/// <param name="Start">The offset of the entry in the zip file.</param>
internal readonly record struct ZipEntry(string Name, ReadOnlyMemory<byte> Packed, int Length, uint Checksum, long Start = 0);
