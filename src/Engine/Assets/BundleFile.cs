using System.Buffers.Binary;
using System.IO.Compression;
using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Engine.Assets;

/// <summary>An open bundle file: a zip file whose first entry is the index. Thread-safe.</summary>
internal sealed unsafe class BundleFile : IDisposable
{
    /// <summary>The number of bytes read at first, which contain the whole index of nearly every bundle.</summary>
    private const int FirstRead = 16 * 1024;

    private readonly SafeFileHandle handle;
    private readonly long dataStart;

    private BundleFile(SafeFileHandle handle, BundleIndex index, long dataStart)
    {
        this.handle = handle;
        this.dataStart = dataStart;
        Index = index;
        FileVersion = (RandomAccess.GetLength(handle), File.GetLastWriteTimeUtc(handle));
    }

    public BundleIndex Index { get; }

    /// <summary>The length of the file and the time of its last change, to detect that it was replaced.</summary>
    public (long Length, DateTime Written) FileVersion { get; }

    /// <summary>The length of everything before the first asset, in bytes.</summary>
    public long IndexLength => dataStart;

    /// <summary>Opens a file and reads its index. Throws if the file can't be read or its index is damaged.</summary>
    public static BundleFile Open(string path)
    {
        var handle = File.OpenHandle(path, options: FileOptions.RandomAccess);
        try
        {
            byte[] start = new byte[Math.Min(FirstRead, RandomAccess.GetLength(handle))];
            ReadFully(handle, start, 0);
            var (indexStart, indexLength) = ZipFormat.ReadEntryHeader(start);
            if (indexLength > RandomAccess.GetLength(handle)) throw new InvalidDataException("The file is truncated.");
            byte[] index = new byte[indexLength];
            if (indexStart + indexLength <= start.Length) start.AsSpan(indexStart, indexLength).CopyTo(index);
            else ReadFully(handle, index, indexStart);
            return new BundleFile(handle, BundleIndex.Read(new DataReader(index)), indexStart + indexLength);
        }
        catch
        {
            handle.Dispose();
            throw;
        }
    }

    public byte[] Read(in BundleItem item)
    {
        byte[] bytes = GC.AllocateUninitializedArray<byte>(item.Length);
        if (item.PackedLength == item.Length)
        {
            ReadFully(handle, bytes, dataStart + item.Offset);
            return bytes;
        }

        // Native memory, since pooled arrays of this size would be kept for every loading thread.
        byte* packed = (byte*)NativeMemory.Alloc((nuint)item.PackedLength);
        try
        {
            ReadFully(handle, new Span<byte>(packed, item.PackedLength), dataStart + item.Offset);
            using var unpacking = new DeflateStream(new UnmanagedMemoryStream(packed, item.PackedLength), CompressionMode.Decompress);
            unpacking.ReadExactly(bytes);
            return bytes;
        }
        finally
        {
            NativeMemory.Free(packed);
        }
    }

    public void Dispose() => handle.Dispose();

    private static void ReadFully(SafeFileHandle handle, Span<byte> into, long offset)
    {
        while (into.Length > 0)
        {
            int read = RandomAccess.Read(handle, into, offset);
            if (read == 0) throw new InvalidDataException("The file is truncated.");
            into = into[read..];
            offset += read;
        }
    }
}
