/*
 * Times a thousand records on their way through a binary and a text archive. The archive's mode
 * decides the direction, so one Exchange method for each format serves both writing and reading.
 * Write runs before the benchmarks and leaves the two byte arrays that the reading ones parse.
 * Each benchmark returns its archive, which keeps the work from being optimized away.
 */
using BenchmarkDotNet.Attributes;
using Framework;

/// <summary>Writes and reads a thousand records like those of an atlas, in the binary and the text archive.</summary>
[MemoryDiagnoser]
public class ArchiveBenchmarks
{
    private const int Records = 1000;

    /// <summary>
    /// These fields are both source and target: they are passed by ref, so reading stores into them
    /// what Write put into the archive.
    /// </summary>
    private string name = "icon_skill_1";
    private Rect outer = new(0.5f, 10, 64, 32);
    private bool rotated = true;
    private float padding = 1.5f;
    private int atlas = 12345;
    private byte[] binary = [];
    private byte[] text = [];

    [GlobalSetup]
    public void Write()
    {
        binary = Copy(WriteBinary());
        text = Copy(WriteText());
    }

    [Benchmark]
    public CSerialize WriteBinary()
    {
        var archive = CSerialize.WriteStream();
        for (int i = 0; i < Records; i++) Exchange(archive);
        return archive;
    }

    [Benchmark]
    public CSerialize ReadBinary()
    {
        var archive = CSerialize.ReadStream(binary, binary.Length);
        for (int i = 0; i < Records; i++) Exchange(archive);
        return archive;
    }

    [Benchmark]
    public SerializeText WriteText()
    {
        var archive = new SerializeText(SerializeType.write);
        for (int i = 0; i < Records; i++) Exchange(archive);
        return archive;
    }

    [Benchmark]
    public SerializeText ReadText()
    {
        var archive = new SerializeText(SerializeType.read, text, text.Length);
        for (int i = 0; i < Records; i++) Exchange(archive);
        return archive;
    }

    /// <summary>
    /// The binary calls pass no names, so the order of these lines is the record's layout and has
    /// to be the same for writing and reading.
    /// </summary>
    private void Exchange(CSerialize archive)
    {
        archive.ReadWriteValue(ref name);
        archive.ReadWriteValue(ref outer);
        archive.ReadWriteValue(ref rotated);
        archive.ReadWriteValue(ref padding);
        archive.ReadWriteValue(ref atlas);
    }

    private void Exchange(SerializeText archive)
    {
        archive.ReadWriteValue("name", ref name);
        archive.ReadWriteValue("outer", ref outer);
        archive.ReadWriteValue("rotated", ref rotated);
        archive.ReadWriteValue("padding", ref padding);
        archive.ReadWriteValue("atlas", ref atlas);
    }

    /// <summary>
    /// Takes only the first GetBufferSize() bytes, as the buffer may be longer than what was
    /// written.
    /// </summary>
    private static byte[] Copy<T>(Archive<T> archive) where T : Archive<T> => archive.GetBuffer()[..archive.GetBufferSize()];
}
