/*
 * Checks the compression, hash, encryption and XML helpers of Utils. Where .NET implements the
 * same format, its classes produce or read the other side of the data, and the AES helpers are run
 * as pairs of encryption and decryption. Several tests also pass input that is empty, cut off,
 * oversized or too deeply nested, and fix whether the helper then returns null or throws. The
 * tests share no fields. The XML test rewrites one file in the lasting folder for each of its
 * cases and deletes it at the end.
 */
using System.IO.Compression;
using System.Security.Cryptography;
using KX.Utility;
using Scripting;

namespace Client.Tests.Networking;

public sealed class UtilsTests
{
    [Fact]
    public void Compression_and_MD5_use_standard_formats_and_encrypted_data_can_be_decrypted()
    {
        // StreamReader expects UTF-8 by default, so the characters outside ASCII would come back
        // changed if Compress used another encoding.
        string text = string.Concat(Enumerable.Repeat("山谷 valley ", 2000));
        // DeflateStream reads bare deflate data. The packed data for Decompress in the tests below
        // comes from ZLibStream instead, which adds a header and a checksum.
        using var unpacker = new StreamReader(new DeflateStream(new MemoryStream(Utils.Compress(text)), CompressionMode.Decompress));
        Assert.Equal(text, unpacker.ReadToEnd());
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", Utils.GetMD5("abc"));

        string encrypted = Utils.AESEncrypt_WithIv("山谷", "0123456789abcdef", "fedcba9876543210")!;
        Assert.Equal("山谷", Utils.AESDecrypt_WithIv(encrypted, "0123456789abcdef", "fedcba9876543210"));
        Assert.Null(Utils.AESEncrypt_WithIv("", "", ""));
        byte[] secret = Utils.AesEncrypt("secret"u8.ToArray(), "0123456789abcdef");
        Assert.Equal("secret"u8, Utils.AesDecrypt(secret, "0123456789abcdef")!);
        Assert.Null(Utils.AesDecrypt(secret[1..], "0123456789abcdef"));
    }

    [Fact]
    public void A_decompression_bomb_is_refused()
    {
        using var packed = new MemoryStream();
        // 2 << 20 is 2,097,152 zero bytes, which pack into a small fraction of that. The packer
        // must be disposed before ToArray, since that writes its last block.
        using (var packer = new ZLibStream(packed, CompressionLevel.Fastest)) packer.Write(new byte[2 << 20]);
        Assert.Throws<InvalidDataException>(() => Utils.Decompress(packed.ToArray()));
    }

    [Fact]
    public void An_incomplete_compressed_stream_is_refused()
    {
        using var packed = new MemoryStream();
        // Random bytes hardly shrink, so the packed data stays longer than 10,000 bytes and the
        // cut below surely falls inside it.
        byte[] content = RandomNumberGenerator.GetBytes(20_000);
        using (var packer = new ZLibStream(packed, CompressionLevel.Fastest)) packer.Write(content);
        Assert.Equal(content, Utils.Decompress(packed.ToArray()));
        Assert.Throws<InvalidDataException>(() => Utils.Decompress(packed.ToArray()[..10_000]));
        Assert.NotEmpty(Utils.Compress(""));
    }

    [Fact]
    public void RSA_keys_are_read_with_and_without_pem_header_and_footer()
    {
        using var rsa = RSA.Create(1024);
        // A 1024-bit key handles at most 128 bytes at once, so 300 bytes need several blocks.
        byte[] message = RandomNumberGenerator.GetBytes(300);
        // The last argument makes encryption skip the bytes 1 and 2, which is why the decrypted
        // data equals the message alone.
        byte[] encrypted = Utils.RsaEncrypt([1, 2, .. message], rsa.ExportSubjectPublicKeyInfoPem().Replace("\n", "\r\n"), 2);
        Assert.Equal(message, Utils.RsaDecrypt(encrypted, Convert.ToBase64String(rsa.ExportPkcs8PrivateKey()), 0));
    }

    [Fact]
    public void An_xml_file_is_read_into_a_lua_table_unless_it_uses_external_entities_or_nests_too_deeply()
    {
        // If the path were treated as an escaped URI, "%41" would turn into "A" and the file
        // wouldn't be found.
        string file = Path.Combine(Directory.CreateDirectory(Path.Combine(Folders.Lasting, "xml")).FullName, "100%41.xml");
        File.WriteAllText(file, """<!DOCTYPE a [<!ENTITY file SYSTEM "/etc/passwd">]><a x="1"><b/><![CDATA[t]]><!-- note --></a>""");
        using var lua = new LuaState();
        Utils.ReadXmlFile(file, lua.Globals.AddTable("read"));
        // The comment node isn't counted, so the children are the element b and the text t. An
        // element without children has no count.
        Assert.Equal(["a", "1", "b", "t", 2L, null], lua.DoString("return read.name, read.attr.x, read[1].name, read[2], read.count, read[1].count"));
        File.WriteAllText(file, """<!DOCTYPE a [<!ENTITY file SYSTEM "/etc/passwd">]><a>&file;</a>""");
        Assert.Throws<System.Xml.XmlException>(() => Utils.ReadXmlFile(file, lua.Globals));
        // Reading this recursively without a depth limit could overflow the stack, which .NET
        // can't catch and which would end the test run.
        File.WriteAllText(file, string.Concat(Enumerable.Repeat("<a>", 200_000)) + string.Concat(Enumerable.Repeat("</a>", 200_000)));
        Assert.Throws<InvalidDataException>(() => Utils.ReadXmlFile(file, lua.Globals));
        File.Delete(file);
    }
}
