using System.IO.Compression;
using System.Text;

namespace KX.Utility;

/// <summary>Small helpers around bytes: packing, digests, ciphers, texts and files.</summary>
[Exposed]
public static partial class Utils
{
    /// <summary>Whatever claims to be larger once unpacked was made to fill the memory.</summary>
    private const int MaxUnpacked = 1 << 20;

    /// <summary>The address of the folder of files that come with the game.</summary>
    [Exposed] public static string streamingAssetsUrl => PackagedFiles.Address;

    [Exposed] public static string ActiveSceneName() => Scenes.Active.Name;

    // ---- Packing ---------------------------------------------------------------------------------------------

    /// <summary>Packs a text as small as it gets, without a zlib header.</summary>
    [Exposed]
    public static byte[] Compress(string text)
    {
        using var packed = new MemoryStream();
        using (var packer = new DeflateStream(packed, CompressionLevel.SmallestSize)) packer.Write(Encoding.UTF8.GetBytes(text));
        // Of nothing the packer makes nothing, which nobody can unpack.
        return packed.ToArray() is { Length: > 0 } bytes ? bytes : [3, 0];
    }

    [Exposed] public static byte[] Decompress(byte[] bytes) => Decompress(bytes, 0, bytes.Length);

    /// <summary>Unpacks a zlib stream.</summary>
    /// <exception cref="InvalidDataException">It is none, breaks off, or holds too much.</exception>
    public static byte[] Decompress(byte[] bytes, int index, int length)
    {
        using var source = new PackedBytes(bytes, index, length);
        using var unpacker = new ZLibStream(source, CompressionMode.Decompress);
        using var unpacked = new MemoryStream();
        byte[] piece = new byte[4096];
        for (int count; (count = unpacker.Read(piece)) > 0;)
        {
            if (unpacked.Length + count > MaxUnpacked) throw new InvalidDataException($"{length} packed bytes hold more than {MaxUnpacked}.");
            unpacked.Write(piece, 0, count);
        }

        return source.HasRunOut ? throw new InvalidDataException($"{length} packed bytes break off.") : unpacked.ToArray();
    }

    /// <summary>Unpacks a zlib stream into a string of Lua, which may hold any bytes.</summary>
    [Exposed] public static byte[] DecompressLuaString(byte[] buffer, int length) => Decompress(buffer);

    /// <summary>Notices when more is asked for than there is: who unpacks a whole stream knows where it ends.</summary>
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

    /// <summary>Reads a whole file; null when that can't be done.</summary>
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

    /// <summary>Deletes a file, or a folder with all that is in it.</summary>
    public static void DeletePath(string path)
    {
        if (File.Exists(path)) File.Delete(path);
        else Folders.Delete(path);
    }
}
