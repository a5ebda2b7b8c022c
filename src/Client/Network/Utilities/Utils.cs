using System.IO.Compression;
using System.Text;

namespace KX.Utility;

/// <summary>Helper functions for bytes: compression, hashes, encryption, text encodings and files.</summary>
[Exposed]
public static partial class Utils
{
    /// <summary>The maximum decompressed size in bytes, as a protection against decompression bombs.</summary>
    private const int MaxDecompressedSize = 1 << 20;

    /// <summary>The URL of the folder with the packaged files: "packaged://".</summary>
    [Exposed] public static string streamingAssetsUrl => PackagedFiles.Address;

    [Exposed] public static string ActiveSceneName() => Scenes.Active.Name;

    // ---- Compression -----------------------------------------------------------------------------------------

    /// <summary>Compresses a text in UTF-8 with Deflate, without the zlib header that <see cref="Decompress(byte[])"/> requires.</summary>
    [Exposed]
    public static byte[] Compress(string text)
    {
        using var packed = new MemoryStream();
        using (var packer = new DeflateStream(packed, CompressionLevel.SmallestSize)) packer.Write(Encoding.UTF8.GetBytes(text));
        // For an empty text the stream writes nothing, which can't be decompressed. These bytes are an empty Deflate block.
        return packed.ToArray() is { Length: > 0 } bytes ? bytes : [3, 0];
    }

    [Exposed] public static byte[] Decompress(byte[] bytes) => Decompress(bytes, 0, bytes.Length);

    /// <summary>Decompresses a zlib stream that is a part of an array.</summary>
    /// <exception cref="InvalidDataException">The stream is invalid, incomplete, or larger than 1 MiB after decompression.</exception>
    public static byte[] Decompress(byte[] bytes, int index, int length)
    {
        using var source = new PackedBytes(bytes, index, length);
        using var unpacker = new ZLibStream(source, CompressionMode.Decompress);
        using var unpacked = new MemoryStream();
        byte[] piece = new byte[4096];
        for (int count; (count = unpacker.Read(piece)) > 0;)
        {
            if (unpacked.Length + count > MaxDecompressedSize) throw new InvalidDataException($"{length} compressed bytes contain more than the allowed {MaxDecompressedSize}.");
            unpacked.Write(piece, 0, count);
        }

        return source.HasRunOut ? throw new InvalidDataException($"The compressed stream of {length} bytes is incomplete.") : unpacked.ToArray();
    }

    /// <summary>Decompresses a zlib stream into a Lua string, which may contain any bytes.</summary>
    /// <param name="length">Ignored: the whole buffer is decompressed.</param>
    [Exposed] public static byte[] DecompressLuaString(byte[] buffer, int length) => Decompress(buffer);

    /// <summary>A compressed stream that detects whether it is incomplete: only then does the decompressor read past its last byte.</summary>
    private sealed class PackedBytes(byte[] bytes, int index, int length) : MemoryStream(bytes, index, length)
    {
        public bool HasRunOut { get; private set; }

        public override int Read(byte[] buffer, int offset, int count)
        {
            int read = base.Read(buffer, offset, count);
            HasRunOut |= read == 0 && count > 0;
            return read;
        }
    }

    // ---- Texts -----------------------------------------------------------------------------------------------

    public static byte[] StringToBytes(string text) => Encoding.UTF8.GetBytes(text);

    public static string BytesToString(byte[] bytes) => Encoding.UTF8.GetString(bytes);

    [Exposed] public static string Base64ToString(string text) => Encoding.UTF8.GetString(Convert.FromBase64String(text));

    // ---- Files -----------------------------------------------------------------------------------------------

    /// <summary>Reads a whole file; null and a message in the log when it is missing or can't be read.</summary>
    public static byte[]? LoadBytesFromFile(string path)
    {
        if (!File.Exists(path))
        {
            GameLog.LogWarning($"File {path} not exist!");
            return null;
        }

        try
        {
            return File.ReadAllBytes(path);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            GameLog.LogError($"Load file {path} error!");
            return null;
        }
    }

    /// <summary>Deletes a file, or a folder with its contents, if it exists.</summary>
    public static void DeletePath(string path)
    {
        if (File.Exists(path)) File.Delete(path);
        else Folders.Delete(path);
    }
}
